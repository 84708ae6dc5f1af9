/*
 * Flattens the collections into lists with one line for each bonus. Functions for a single source
 * walk collector levels, cars, skins, upgrade sets or achievements, and the combined ones call
 * those in a fixed order and then erase lines by category. The category is looked up in
 * BonusManager as a line is made, so the definitions have to be loaded before a list is built.
 * Nothing is cached here: each call reads the present state of CollectionsManager, and owned and
 * claimed flags are a snapshot of that moment.
 */
#include "meta/bonuses/bonus_lists.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "meta/bonuses/bonus_texts.h"
#include "meta/collections/collections_manager.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/lootboxes/possible_drop_list.h"
#include "meta/registry/services_manager.h"
#include "meta/rewards/drop_items_info.h"
#include "schema/rows.h"
#include "schema/types/achievements.h"
#include "schema/types/collections.h"
#include "schema/types/economy.h"
#include "schema/types/lootboxes.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"

namespace zr {
namespace {

// Goes from the bonus to its definition and then to the enum. An id without a definition gets the
// empty one from GetBonusData, so the lookup needs no check here.
BonusCategoryType CategoryOfBonus(std::string_view bonusId) {
  return CollectionsUtils::TryParseBonusCategoryType(
      BonusManager::Instance().GetBonusData(bonusId).categoryId);
}

// Each line passes through here, which is why the erasing and counting further down can rely on
// its category being set.
BonusItem BonusLine(const BonusReward& bonus, bool isOwned, bool isClaimed, BonusTab tab,
                    BonusCollectionObject source) {
  return {bonus.bonusId, bonus.bonusValue, isOwned, isClaimed, CategoryOfBonus(bonus.bonusId),
          tab,           std::move(source)};
}

// Makes one line for each stage, reached or not. With three stages, an available index of 1 and a
// claimed index of 0, stage 0 is owned and claimed, stage 1 is only owned and stage 2 is neither.
void FillAchievementLines(BonusItems& list, const AchievementList& achievements) {
  for (const auto& achievement : achievements) {
    // The text and the tab belong to the whole achievement, so they are worked out once and shared
    // by its stages.
    const std::string name = BonusTexts::GetUIStringForAchievementDescription(achievement.get());
    const BonusTab tab = CollectionsUtils::DefineAchievementBonusTab(achievement->Prefab().type);
    for (int stage = 0; stage < achievement->StagesCount(); stage++)
      list.push_back(BonusLine(achievement->BonusOfStage(stage), achievement->AvailableStageIndex() >= stage,
                               achievement->ClaimedStageIndex() >= stage, tab, {achievement, name, stage}));
  }
}

// Goes over the whole list, so economy lines that the caller had put in earlier are erased too.
void RemoveEconomyLines(BonusItems& list) {
  std::erase_if(list, [](const BonusItem& line) { return line.category == BonusCategoryType::Economy; });
}

}  // namespace

// --- one source ---

void CollectionsUtils::FillLevelsBonus(BonusItems& list) {
  // FutureLevel decides what is owned and CollectorLevel what is claimed. With a future level of 5
  // and a collector level of 3, levels 1 to 3 are both, 4 and 5 are owned only, and higher ones
  // are neither.
  const CollectorLevelManager& levels = CollectionsManager::Instance().CollectorLevels();
  for (int level = 1; level <= levels.MaxLevel(); level++)
    for (const BonusReward& bonus : CollectorLevelManager::GetBonusesForLevel(level))
      list.push_back(BonusLine(bonus, levels.FutureLevel() >= level, levels.CollectorLevel() >= level,
                               BonusTab::Levels, {nullptr, std::to_string(level), level}));
}

void CollectionsUtils::FillCarsBonuses(BonusItems& list, bool onlyCarsThatCanBeBought) {
  // The boxes are searched only if the filter is on. Without it the set stays empty, and the
  // condition in the loop must test the flag first, or no car would pass.
  const std::set<schema::CarModel> buyable =
      onlyCarsThatCanBeBought ? GetCarsFromLootboxes() : std::set<schema::CarModel>();
  for (const auto& car : CollectionsManager::Instance().Cars().Collection())
    if (!onlyCarsThatCanBeBought || buyable.contains(car->carModel))
      list.push_back(
          BonusLine(car->bonus, car->isOwned, car->isClaimed, BonusTab::Cars, {car, ToText(car->carModel)}));
}

// A skin knows its base id but not its model, so it is matched against all base ids of the model.
// None skips that lookup and takes every skin.
void CollectionsUtils::FillSkinsBonuses(BonusItems& list, schema::CarModel model) {
  for (const auto& skin : CollectionsManager::Instance().Skins().Collection())
    if (model == schema::CarModel::None || Contains(CarInfo::GetBaseIdsByModel(model), skin->carBaseId))
      list.push_back(BonusLine(skin->bonus, skin->isOwned, skin->isClaimed, BonusTab::Skins,
                               {skin, ToText(skin->carBaseId)}));
}

void CollectionsUtils::FillUpgradeSetBonuses(BonusItems& list, schema::CarModel model) {
  for (const auto& set : CollectionsManager::Instance().Upgrades().Sets()) {
    // A set can serve several models. It is listed whole, with all its levels, as soon as one of
    // them is the requested model.
    if (model != schema::CarModel::None && !Contains(set->Models(), model)) continue;
    for (const CarsSet::CarSetLevel& entry : set->levels)
      list.push_back(BonusLine(entry.bonus, set->maxUnlockedLevel > entry.level,
                               set->claimedLevel > entry.level, BonusTab::UpgradeSets,
                               {set, Localize(set->name), entry.level}));
  }
}

void CollectionsUtils::FillCoilerAchievementsBonusesAllStages(BonusItems& list, schema::CarTier tier,
                                                              schema::CarClass carClass) {
  FillAchievementLines(list,
                       CollectionsManager::Instance().Achievements().GetCoilerAchievements(tier, carClass));
}

void CollectionsUtils::FillCityAchievementsBonusesAllStages(BonusItems& list, std::string_view sceneName) {
  FillAchievementLines(list, CollectionsManager::Instance().Achievements().GetCityAchievements(sceneName));
}

// Types other than these two add nothing, and a type given twice adds its lines twice.
void CollectionsUtils::FillAchievementsBonusesAllStages(BonusItems& list, schema::CarTier tier,
                                                        schema::CarClass carClass, std::string_view sceneName,
                                                        std::vector<schema::AchievementType> types) {
  using enum schema::AchievementType;
  if (types.empty()) types = {CAR_MODEL, CITY};
  for (const schema::AchievementType type : types) {
    if (type == CAR_MODEL) FillCoilerAchievementsBonusesAllStages(list, tier, carClass);
    if (type == CITY) FillCityAchievementsBonusesAllStages(list, sceneName);
  }
}

// Passes the "any" value for each filter, and an empty type list that the callee replaces with
// both kinds.
void CollectionsUtils::FillAllAchievementsBonusesAllStages(BonusItems& list) {
  FillAchievementsBonusesAllStages(list, schema::CarTier::None, schema::CarClass::None, {}, {});
}

// --- several ---

void CollectionsUtils::FillBonusesByCar(BonusItems& list, schema::CarBaseId car,
                                        bool onlyCarsThatCanBeBought) {
  // A skin's id is first resolved to its base car, whose model, tier and class drive the filters.
  // If there is none, no lines are added, but the economy lines are still removed below.
  if (CarInfo::CarPtr base = CarInfo::GetBaseCarBySkin(car)) {
    // Levels and cars are not filtered by this car, since their bonuses are taken from the whole
    // collection. City achievements are left to FillBonusesBySceneName.
    FillLevelsBonus(list);
    FillCarsBonuses(list, onlyCarsThatCanBeBought);
    FillSkinsBonuses(list, base->ModelId());
    FillUpgradeSetBonuses(list, base->ModelId());
    FillCoilerAchievementsBonusesAllStages(list, base->data->tier, base->data->carClass);
  }
  RemoveEconomyLines(list);
}

BonusItems CollectionsUtils::GetBonusesByCar(schema::CarBaseId car) {
  BonusItems list;
  FillBonusesByCar(list, car, false);
  return list;
}

void CollectionsUtils::FillBonusesBySceneName(BonusItems& list, std::string_view sceneName) {
  FillCityAchievementsBonusesAllStages(list, sceneName);
  RemoveEconomyLines(list);
}

// The order of these calls is the order of the lines, and it follows the order of the BonusTab
// values.
void CollectionsUtils::FillAllBonuses(BonusItems& list) {
  FillLevelsBonus(list);
  FillCarsBonuses(list, false);
  FillSkinsBonuses(list, schema::CarModel::None);
  FillUpgradeSetBonuses(list, schema::CarModel::None);
  FillAllAchievementsBonusesAllStages(list);
}

BonusItems CollectionsUtils::GetAllBonuses() {
  BonusItems list;
  FillAllBonuses(list);
  return list;
}

// Meant for a list of its own: lines of another category that were in it before the call are
// erased as well.
void CollectionsUtils::FillBonusesByCategory(BonusItems& list, BonusCategoryType category) {
  FillAllBonuses(list);
  std::erase_if(list, [&](const BonusItem& line) { return line.category != category; });
}

// Counts lines, not different bonuses, so a bonus id that three sources give counts three times,
// claimed or not.
int CollectionsUtils::GetCountBonusesByCategory(BonusCategoryType category) {
  return int(std::ranges::count(GetAllBonuses(), category, &BonusItem::category));
}

// Works out the rank gain line by line and adds the results, ignoring the owned and claimed flags.
// Economy bonuses are already gone from the list.
int CollectionsUtils::GetCarMaxBonusesRank(schema::CarBaseId car) {
  int rank = 0;
  for (const BonusItem& line : GetBonusesByCar(car))
    rank += BonusManager::Instance().GetBonusCarRankGain(line.bonusId, line.bonusValue);
  return rank;
}

// Follows each shop item to its box, the box to its possible drops, and each car drop to its
// model. The set keeps a model once, however many boxes or skins lead to it.
std::set<schema::CarModel> CollectionsUtils::GetCarsFromLootboxes() {
  std::set<schema::CarModel> models;
  for (const auto& shopItem : ServicesManager::GetLootboxService()->VehicleBoxes()) {
    auto box =
        FindRow(RemotePrefabsManager::Prefabs().lootboxesWithUnifiedDrop,
                &schema::LootboxWithUnifiedDrop::boxId, LootboxService::GetLootboxIdByShopId(shopItem->id));
    // A shop item without a matching box and a box without a preview end up the same, as an empty
    // optional that is skipped.
    const auto preview = box ? PossibleDropList::CreateSortedListForDropPreview(*box) : std::nullopt;
    if (!preview) continue;
    for (const auto& drop : *preview) {
      if (DropItemsInfo::GetDropItemType(drop.itemId) != DropType::Car) continue;
      const auto car = TryParseIgnoreCase<schema::CarBaseId>(drop.itemId);
      // An id that doesn't parse, or a car without data, is passed over, so one unknown drop
      // doesn't spoil the rest of the box.
      if (CarInfo::DataPtr data = car ? CarInfo::GetDataById(*car) : nullptr) models.insert(data->model);
    }
  }
  return models;
}

// Turns a name that matches no category into None, so callers needn't handle a failed parse.
BonusCategoryType CollectionsUtils::TryParseBonusCategoryType(std::string_view categoryId) {
  return ParseEnum<BonusCategoryType>(categoryId).value_or(BonusCategoryType::None);
}

// Types without a tab of their own go to the common one, and so would a type added to the enum
// later.
BonusTab CollectionsUtils::DefineAchievementBonusTab(schema::AchievementType type) {
  switch (type) {
    case schema::AchievementType::CAR_MODEL: return BonusTab::AchievementsCoiler;
    case schema::AchievementType::CITY: return BonusTab::AchievemntsCities;
    default: return BonusTab::AchievemntsCommon;
  }
}

// --- collector levels ---

std::vector<BonusViewData> CollectionsUtils::GetBonusViewDataAtLevel(int level) {
  const BonusManager& bonuses = BonusManager::Instance();
  std::vector<BonusViewData> views;
  for (const auto& [id, value] : CollectorLevelManager::GetBonusesForLevel(level)) {
    // A level may give the same bonus more than once. Values of 2 and 3 under one id become a
    // single entry of 5, which stays where the id first appeared.
    if (auto known = std::ranges::find(views, id, &BonusViewData::id); known != views.end()) {
      known->value += value;
      continue;
    }
    // Names, descriptions and number formats come from the definition, so they are needed only
    // when an id is met for the first time.
    const schema::CollectionBonus& data = bonuses.GetBonusData(id);
    views.push_back({CategoryOfBonus(id), id, value, bonuses.GetBonusCarRankGain(id, value), data.name,
                     data.description, data.isPercent, data.isUiFloatValue});
  }
  return views;
}

// Merges the levels up to and including this one by bonus id. If level 1 gives 2 of a bonus and
// level 2 gives 3, the total for level 2 shows 5. A negative level gives an empty list.
std::vector<BonusViewData> CollectionsUtils::GetBonusViewDataAtLevelTotal(int level) {
  std::vector<BonusViewData> total;
  for (int each = 0; each <= level; each++) {
    for (const BonusViewData& view : GetBonusViewDataAtLevel(each)) {
      auto known = std::ranges::find(total, view.id, &BonusViewData::id);
      if (known == total.end()) {
        // The first level that has the bonus supplies its texts and flags, and later levels only
        // add their numbers.
        total.push_back(view);
      } else {
        known->value += view.value;
        known->rankGain += view.rankGain;
      }
    }
  }
  return total;
}

}  // namespace zr
