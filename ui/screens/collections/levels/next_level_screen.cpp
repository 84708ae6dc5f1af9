/*
 * Shows the player's progress to the next collector level, the bonuses that level raises, and the
 * next level that brings a kind of bonus the player lacks. GetDescription gathers all of it from
 * the level and bonus managers into one model, and the view only paints that. Points are counted
 * from the current level's threshold, not from zero. Each repaint sets up the close buttons and
 * the row pool before it fills the rows.
 */
#include "ui/screens/collections/levels/next_level_screen.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "meta/bonuses/bonus_lists.h"
#include "meta/bonuses/bonus_texts.h"
#include "meta/collections/collections_manager.h"
#include "schema/types/collections.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/collections/common/collections_tab_view.h"
#include "ui/widgets/kit/collections_shield.h"

namespace zr {

template struct Registered<CollectionsProfileNextLevelView>;
template struct Registered<CollectionsProfileNextLevelScreen>;

CollectorLevelPoints CollectorLevelPoints::OfPlayer() {
  const CollectorLevelManager& levels = CollectionsManager::Instance().CollectorLevels();
  const auto record = CollectorLevelManager::GetCollectorLevelByLevel(levels.CollectorLevel());
  // Without a record for the current level, points are counted from zero.
  const int threshold = record ? *record->points : 0;
  // Both numbers are totals less the threshold. With a threshold of 100, 130 points and 180 needed
  // for the next level, this gives 30 of 80. The clamp keeps either from going negative, for
  // instance when there is no higher total to reach.
  return {
      .reached = std::max(0, levels.CollectorPoints() - threshold),
      .needed = std::max(0, CollectorLevelManager::GetPointsForLevelUp(levels.CollectorLevel()) - threshold)};
}

void CollectionsProfileNextLevelView::Init(const std::function<void()>& onClose) {
  UIHelper::SetAction(_closeButtons, this, onClose);
  // Repaint takes its rows from this pool, so Init must come first.
  InitPoolBeside(_items, _bonusPrototype);
}

// By value, so the model outlives the caller's argument while the coroutine is suspended.
Routine CollectionsProfileNextLevelView::Repaint(CollectionsProfileNextLevelViewModel model) {
  _pointsLabel->text = CollectorPointsText(_pointsText, model.points, model.nextLevelPoints);
  _progressBar->fillAmount = model.progress;
  _levelLabel->text = std::to_string(model.level);
  _categoryUnlockLabel->text = Format(Localize(_categoryUnlockText), model.unlockBonusCategoryLevel);
  _categoryUnlockShield->Repaint(model.unlockBonusCategory);
  _categoryDescriptionLabel->text = model.unlockBonusCategoryDescription;
  // Gives one row for each bonus, in the model's order and under the prototype's parent. The loop
  // indexes the bonuses by row, so there may not be more rows than bonuses.
  const auto rows = TakeInOrder(_items, model.bonuses.size(), _bonusPrototype->Object().Parent());
  for (size_t i = 0; i < rows.size(); i++) rows[i]->Repaint(model.bonuses[i]);
  // Exactly one of the two is visible: the note that no new bonus is left, or the details of the
  // next one.
  _noNextBonusLabel->SetActive(!model.hasNextBonus);
  _nextBonusInfoHolder->SetActive(model.hasNextBonus);
  co_await NextFrame();
}

void CollectionsProfileNextLevelView::Describe(FieldTable& table) {
  using T = CollectionsProfileNextLevelView;
  table.Field("closeButtons", &T::_closeButtons).Field("pointsLabel", &T::_pointsLabel);
  table.Field("levelLabel", &T::_levelLabel).Field("progressBar", &T::_progressBar);
  table.Field("bonusPrototype", &T::_bonusPrototype).Field("categoryUnlockLabel", &T::_categoryUnlockLabel);
  table.Field("categoryUnlockShield", &T::_categoryUnlockShield);
  table.Field("categoryDescriptionLabel", &T::_categoryDescriptionLabel);
  table.Field("nextBonusInfoHolder", &T::_nextBonusInfoHolder);
  table.Field("noNextBonusLabel", &T::_noNextBonusLabel);
  table.Field("categoryUnlockText", &T::_categoryUnlockText).Field("pointsText", &T::_pointsText);
}

CollectionsProfileNextLevelViewModel CollectionsProfileNextLevelScreen::GetDescription() {
  const CollectorLevelManager& levels = CollectionsManager::Instance().CollectorLevels();
  const CollectorLevelPoints points = CollectorLevelPoints::OfPlayer();
  CollectionsProfileNextLevelViewModel model;
  model.level = levels.CollectorLevel();
  // Comes from the manager and is not computed from the two point counts, so a change to either
  // count leaves the bar as it is.
  model.progress = levels.ProgressAtCurrentLevel();
  model.points = points.reached;
  model.nextLevelPoints = points.needed;

  // Totals are those of the current level, while the loop goes through what the next level adds.
  const std::vector<BonusViewData> totals = CollectionsUtils::GetBonusViewDataAtLevelTotal(model.level);
  for (const BonusViewData& bonus : CollectionsUtils::GetBonusViewDataAtLevel(model.level + 1)) {
    const BonusViewData* total = FindEntry(totals, &BonusViewData::id, bonus.id);
    // A bonus with no total so far starts at 0. With 4 now and 2 more from the next level, the row
    // shows the texts for 4 and 6.
    const float current = total ? total->value : 0;
    model.bonuses.push_back({.category = bonus.category,
                             .name = bonus.name,
                             .currentBonus = BonusTexts::GetUIStringForBonus(bonus, current),
                             .nextBonus = BonusTexts::GetUIStringForBonus(bonus, current + bonus.value)});
  }

  // May lie several levels ahead. When there is none, hasNextBonus stays false and the other
  // unlock fields keep their defaults.
  if (const auto unlock = levels.TryFindNextLevelWithNewBonus()) {
    const schema::CollectionBonus& bonus = BonusManager::Instance().GetBonusData(unlock->bonusId);
    model.hasNextBonus = true;
    model.unlockBonusCategory = CollectionsUtils::TryParseBonusCategoryType(*bonus.categoryId);
    // Localized here already, so the view puts it in the label as it is.
    model.unlockBonusCategoryDescription = Localize(*bonus.description);
    model.unlockBonusCategoryLevel = unlock->level;
  }
  return model;
}

Routine CollectionsProfileNextLevelScreen::RepaintAsync() {
  // A static function, so the buttons hold no pointer to the screen.
  _view->Init(&OnClose);
  co_await _view->Repaint(GetDescription());
}

void CollectionsProfileNextLevelScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &CollectionsProfileNextLevelScreen::_view);
}

}  // namespace zr
