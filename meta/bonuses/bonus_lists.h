#pragma once

#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "meta/bonuses/bonus_manager.h"
#include "schema/enumerations/achievements.h"
#include "schema/enumerations/common.h"

namespace zr {

class IClaimable;

// Where a bonus comes from. Popups sort by these values.
enum class BonusTab {
  Levels,
  Cars,
  Skins,
  UpgradeSets,
  AchievementsCoiler,
  AchievemntsCities,
  AchievemntsCommon
};

struct BonusCollectionObject {
  // The same for all lines of a set or an achievement; none for a collector level.
  std::shared_ptr<IClaimable> item;
  std::string name;
  int level = 0;  // the collector level, the set's entry from 1, or the achievement's stage from 0
};

// One line of a list of bonuses.
struct BonusItem {
  std::string bonusId;
  float bonusValue = 0;
  bool isOwned = false;  // its source is reached
  bool isClaimed = false;
  BonusCategoryType category = BonusCategoryType::None;
  BonusTab tab = BonusTab::Levels;
  BonusCollectionObject collectionObject;
};
using BonusItems = std::vector<BonusItem>;

// One bonus of a collector level.
struct BonusViewData {
  BonusCategoryType category = BonusCategoryType::None;
  std::string id;
  float value = 0;
  int rankGain = 0;
  std::string name, description;  // text keys
  bool isPercent = false, isUiFloatValue = false;
};

// Turns the collections into flat lists of bonuses for the screens, claimed or not. The Fill functions append to their
// list. None as a model, tier or class, and an empty scene name, mean any. The texts are in bonus_texts.h.
struct CollectionsUtils {
  // --- one source ---
  static void FillLevelsBonus(BonusItems& list);
  static void FillCarsBonuses(BonusItems& list, bool onlyCarsThatCanBeBought);
  static void FillSkinsBonuses(BonusItems& list, schema::CarModel model);
  static void FillUpgradeSetBonuses(BonusItems& list, schema::CarModel model);
  static void FillCoilerAchievementsBonusesAllStages(BonusItems& list, schema::CarTier tier,
                                                     schema::CarClass carClass);
  static void FillCityAchievementsBonusesAllStages(BonusItems& list, std::string_view sceneName);
  // Of those two kinds, in the order of `types`; both when that is empty.
  static void FillAchievementsBonusesAllStages(BonusItems& list, schema::CarTier tier,
                                               schema::CarClass carClass, std::string_view sceneName,
                                               std::vector<schema::AchievementType> types);
  static void FillAllAchievementsBonusesAllStages(BonusItems& list);

  // --- several; lists for a car or a scene leave the economy's bonuses out ---
  static void FillBonusesByCar(BonusItems& list, schema::CarBaseId car, bool onlyCarsThatCanBeBought);
  static BonusItems GetBonusesByCar(schema::CarBaseId car);
  static void FillBonusesBySceneName(BonusItems& list, std::string_view sceneName);
  static void FillAllBonuses(BonusItems& list);
  static BonusItems GetAllBonuses();
  static void FillBonusesByCategory(BonusItems& list, BonusCategoryType category);  // removes the other lines
  static int GetCountBonusesByCategory(BonusCategoryType category);

  static int GetCarMaxBonusesRank(schema::CarBaseId car);    // with everything claimed
  static std::set<schema::CarModel> GetCarsFromLootboxes();  // that the vehicle boxes on offer can drop
  static BonusCategoryType TryParseBonusCategoryType(std::string_view categoryId);
  static BonusTab DefineAchievementBonusTab(schema::AchievementType type);

  // --- collector levels: one entry for each bonus id ---
  static std::vector<BonusViewData> GetBonusViewDataAtLevel(int level);
  static std::vector<BonusViewData> GetBonusViewDataAtLevelTotal(int level);  // with all levels before it
};

}  // namespace zr
