/*
 * Turns collection bonuses into texts and puts them on labels. The overloads for an item, a set
 * and an achievement each work out a current and a next value, then pass them to the first
 * GetBonusModel, which looks the bonus up by its id and formats both. The views join the two texts
 * through GetImproveBonus.
 */
#include "ui/screens/collections/common/bonus_views.h"

#include "foundation/localization/localization.h"
#include "meta/achievements/collection_achievement.h"
#include "meta/bonuses/bonus_lists.h"
#include "meta/bonuses/bonus_texts.h"
#include "meta/collections/cars_collection.h"
#include "meta/collections/upgrades_collection.h"
#include "schema/types/collections.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/kit/collections_shield.h"

namespace zr {

template struct Registered<CollectionsBonusView>;
template struct Registered<CollectionsBonusChangeView>;

std::string BonusViewModel::GetImproveBonus(bool useOswaldBold) const {
  return BonusTexts::GetUIStringForBonusImproveLabel(currentBonus, nextBonus, useOswaldBold);
}

// A next value of 0 or less means that there is nothing further to gain, and leaves nextBonus
// empty.
BonusViewModel GetBonusModel(std::string_view bonusId, double current, double next) {
  const schema::CollectionBonus& bonus = BonusManager::Instance().GetBonusData(bonusId);
  return {.category = CollectionsUtils::TryParseBonusCategoryType(*bonus.categoryId),
          .name = Localize(bonus.name),
          .currentBonus = BonusTexts::GetUIStringForBonus(bonus, current),
          .nextBonus = next > 0 ? BonusTexts::GetUIStringForBonus(bonus, next) : std::string()};
}

// A car or skin grants its bonus once, in full, so there is no next value.
BonusViewModel GetBonusModel(const OwnableCollectionItem& carOrSkin) {
  return GetBonusModel(carOrSkin.bonus.bonusId, carOrSkin.bonus.bonusValue, 0);
}

// Shows what the levels before the next one add up to, and the sum with it. If the levels grant 2,
// 3 and 5 of one bonus and the next index is 2, the values are 5 and 10.
BonusViewModel GetBonusModel(const CarsSet& set) {
  const auto index = size_t(set.NextIndexLevel());
  // at() throws for an index outside the levels, which is why the set needs at least one. The loop
  // below can then use plain indexing, as it stays under this index.
  const BonusReward& next = set.levels.at(index).bonus;
  float sum = 0;
  // Levels of one set may grant different bonuses, whose values can't be added up, so only those
  // with the id of the next one count.
  for (size_t i = 0; i < index; i++)
    if (set.levels[i].bonus.bonusId == next.bonusId) sum += set.levels[i].bonus.bonusValue;
  return GetBonusModel(next.bonusId, sum, sum + next.bonusValue);
}

BonusViewModel GetBonusModel(const CollectionAchievement& achievement) {
  const BonusReward next = achievement.BonusOfStage(achievement.AvailableStageIndex());
  float sum = 0;
  // The claimed index is included, unlike the next index of a set above. A negative one skips the
  // loop and leaves the sum at 0.
  for (int i = 0; i <= achievement.ClaimedStageIndex(); i++)
    if (const BonusReward claimed = achievement.BonusOfStage(i); claimed.bonusId == next.bonusId)
      sum += claimed.bonusValue;
  // Without a stage to claim, 0 suppresses the next text and only the claimed sum shows. With
  // claimed stages of 1 and 2 and a next one of 3, the values are 3 and 6.
  return GetBonusModel(next.bonusId, sum, achievement.NextStageForClaim() ? sum + next.bonusValue : 0);
}

// The early return also keeps the previous bonus on show when a repaint brings none.
void CollectionsBonusView::Repaint(const std::optional<BonusViewModel>& bonus) {
  if (!bonus) return;
  _bonusIcon->Repaint(bonus->category);
  _bonuseLabel->SetText(Localize(bonus->name), bonus->GetImproveBonus(false));
}

void CollectionsBonusView::Describe(FieldTable& table) {
  using T = CollectionsBonusView;
  table.Field("bonusIcon", &T::_bonusIcon).Field("bonuseLabel", &T::_bonuseLabel);
}

void CollectionsBonusChangeView::Repaint(const std::optional<BonusViewModel>& bonus) {
  if (!bonus) return;
  _bonusLabel->text = bonus->name;
  _bonusIcon->Repaint(bonus->category);
  _bonusChangeText->text = bonus->GetImproveBonus(false);
}

void CollectionsBonusChangeView::Describe(FieldTable& table) {
  using T = CollectionsBonusChangeView;
  table.Field("bonusLabel", &T::_bonusLabel).Field("bonusIcon", &T::_bonusIcon);
  table.Field("bonusChangeText", &T::_bonusChangeText);
}

}  // namespace zr
