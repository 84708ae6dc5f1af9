#pragma once

#include <optional>
#include <string>
#include <vector>

#include "meta/bonuses/bonus_lists.h"
#include "server/cars/car_info.h"

namespace zr {

struct OwnableCollectionItem;
struct SkinsCollectionItem;

// The left side of the popup: one group for each category that has bonuses, one row for each bonus.
struct EnhancementInfoPopUpBonusesViewModel {
  struct BonusItem {
    std::string id, name, valueStr;
    float value = 0;                         // of the claimed lines
    int currentCollect = 0, maxCollect = 0;  // lines claimed, and in all

    bool IsMaximum() const { return currentCollect >= maxCollect; }
  };
  struct BonusGroup {
    BonusCategoryType category = BonusCategoryType::None;
    std::vector<BonusItem> bonuses;  // by name
  };

  std::vector<BonusGroup> bonusGroups;
  int selectedGroup = 0, selectedSubGroup = 0;

  void FillBonusGroups(const BonusItems& lines);
  std::optional<BonusItem> GetSelectedBonusItem() const;
};

// The right side: what the player can still do for more of the selected bonus, the best first.
struct EnhancementInfoPopUpWaysToImproveViewModel {
  std::optional<EnhancementInfoPopUpBonusesViewModel::BonusItem> selectedBonusItem;
  BonusItems collectionBonusItemsToImprove;

  void Init(std::optional<EnhancementInfoPopUpBonusesViewModel::BonusItem> selected, const BonusItems& lines);
  void Reset() { *this = {}; }
  static bool CanUnlcokSkin(const SkinsCollectionItem& skin);
  static bool CanUnlockCar(const OwnableCollectionItem& car);

 private:
  // Each of these gets the lines of the selected bonus.
  void FillLevelsToImprove(const BonusItems& lines);
  void FillCarsToImprove(const BonusItems& lines);
  void FillSkinsToImprove(const BonusItems& lines);
  void FillUpgradesToImprove(const BonusItems& lines) {
    FillStageItemsToImprove(lines, BonusTab::UpgradeSets);
  }
  void FiilCoilerAchievementsToImprove(const BonusItems& lines) {
    FillStageItemsToImprove(lines, BonusTab::AchievementsCoiler);
  }
  void FiilCitiesAchievementsToImprove(const BonusItems& lines) {
    FillStageItemsToImprove(lines, BonusTab::AchievemntsCities);
  }
  void FillStageItemsToImprove(const BonusItems& lines, BonusTab tab);
  void SortItemsToImprove();
};

struct EnhancementInfoPopUpViewModel {
  enum class TypeEnhancementPopUp { Vehicles, Economy, City };

  TypeEnhancementPopUp popupType = TypeEnhancementPopUp::Vehicles;
  std::string formatTitleText;  // the car or the city
  EnhancementInfoPopUpBonusesViewModel bonusesViewModel;
  EnhancementInfoPopUpWaysToImproveViewModel waysToImproveViewModel;
  BonusItems collectionBonusItems;

  void Init(TypeEnhancementPopUp type, const CarInfo::DataPtr& car, const std::string& sceneName,
            int selectedGroup, int selectedSubGroup);
};

}  // namespace zr
