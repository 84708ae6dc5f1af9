#pragma once

#include <algorithm>
#include <array>
#include <optional>
#include <string>
#include <vector>

#include "schema/enumerations/common.h"
#include "ui/screens/collections/common/bonus_views.h"

// What the tabs of the collections screen show. The tabs fill these records, and their views only read them.

namespace zr {

enum class CollectorScreenTabs { Profile, ZR, Skins, Upgrade, Coiler, Explorer, Common };
enum class LeaderboardActions { Profile, Add, Remove };

template <class T>
using ByCarTier = std::array<T, 5>;

struct ProfileTabViewModel {
  struct FriendItem {
    int position = 0;  // from 0
    std::string name;
    float level = 0;  // with the progress towards the next one as its fraction
    int points = 0;
  };

  int selectedLeaderboard = 0;  // 0 friends, 1 world
  int playerLevel = 0;
  // How many bonuses of each category the player has, and how many there are.
  int economyValue = 0, accelerationValue = 0, nitroValue = 0, driftValue = 0, speedValue = 0;
  int economyMaxValue = 0, accelerationMaxValue = 0, nitroMaxValue = 0, driftMaxValue = 0, speedMaxValue = 0;
  float levelProgress = 0;
  bool hasNextLevel = false;  // one is reached and not claimed
  // Both count from the current level's threshold. The second is 0 at the last level.
  int currentCollectorPoints = 0, nextLevelCollectorPoints = 0;
  int selectedLeaderbordItem = -1;  // the player's own row in the list that is shown
  std::vector<FriendItem> friends, world;
};

struct ZRCollectionTabViewModel {
  struct CarIcon {
    schema::CarModel carModel = schema::CarModel::None;
    schema::CarBaseId carBaseId = schema::CarBaseId::None;
    bool canClaimReward = false;
    bool fadeOutAddFrame = false;  // it has just been claimed
    bool hasCar = false;
    float progressToUnlock = 0;
    schema::CarTier carTier = schema::CarTier::None;
    bool notification = false;  // the car can gain a level
  };

  schema::CarTier selectedFilter = schema::CarTier::None;
  std::vector<CarIcon> cars;
  schema::CarBaseId selectedCar = schema::CarBaseId::None;
  std::string carDescription;  // empty: the reward is shown instead
  int collectorPointsForClaim = 0;
  std::optional<BonusViewModel> bonus;
  int scrollTargetItem = 0;
  ByCarTier<bool> tierNotifications{};
};

struct SkinsTabViewModel {
  struct SkinsGroupSkinDesc {
    schema::CarBaseId skinId = schema::CarBaseId::None;
    bool isOwned = false, canClaim = false;
    int collectorPints = 0;  // that its claim brings
  };
  // The skins of one car model.
  struct SkinsGroupViewModel {
    int index = 0;  // the model's value
    std::string name;
    bool isRare = false;
    schema::CarClass groupCarClass = schema::CarClass::None;
    std::vector<SkinsGroupSkinDesc> skins;
    schema::CarTier tier = schema::CarTier::None;

    bool HasSkinToClaim() const { return std::ranges::any_of(skins, &SkinsGroupSkinDesc::canClaim); }
  };
  struct SkinDescriptionViewModel {
    std::string rarity;  // a text key
    schema::CarBaseId car = schema::CarBaseId::None, affectedCar = schema::CarBaseId::None;
    std::string affectedCarName;
    int collectorPointsCount = 0, upgradeParts = 0, price = 0;
    std::optional<BonusViewModel> bonus;
    bool canBuy = false, isClaimed = false;
    std::string collectionLabel;  // an icon's id, or empty
  };

  int skinsCount = 0, maxSkinsCount = 0;
  schema::CarTier selectedTier = schema::CarTier::Tier1;
  int selectedGroup = 0;
  schema::CarBaseId selectedSkin = schema::CarBaseId::None;
  ByCarTier<int> groupByTier{};  // the index of each tier's first group, 0 without one
  ByCarTier<bool> tierNotifications{};
  bool scrollToTier = false;
  bool newCarScrollPriority = false;  // a skin that can be claimed is scrolled to first
  std::vector<SkinsGroupViewModel> skinGroups;
  SkinDescriptionViewModel skinDescription;
};

struct UpgradeTabViewModel {
  struct SetModel {
    std::string title;      // a text key
    int progressStage = 0;  // the level that is being worked on, from 1
    std::string image;
    float progressTotal = 0, progressAtLevel = 0;
    int currentPoints = 0, countPoints = 0, rewardPoints = 0;
    bool canBeClaimed = false, maxSetReached = false;
    BonusViewModel bonus;
  };
  struct CarViewModel {
    schema::CarModel carModelId = schema::CarModel::None;
    schema::CarBaseId carBaseId = schema::CarBaseId::None;
    int level = 0;
    schema::CarTier tier = schema::CarTier::None;
    bool isNewCar = false, canUpgradeLevel = false, hasCar = false;
  };

  std::vector<SetModel> sets;
  int selectedSet = 0;
  bool scrollToSelectedSet = false;
  std::vector<CarViewModel> carSetModels;  // of the selected set
  int selectedCar = -1;
};

// A group of achievements. Its values count stages: the claimed ones and all.
struct GroupViewModel {
  struct ItemWithProgress {
    int index = 0;
    std::string name;
    int currentValue = 0, targetValue = 0;
    bool notification = false, forceDisable = false;

    bool IsDisabled() const { return currentValue < 0 || forceDisable; }
  };

  ItemWithProgress mainGroup;
  std::vector<ItemWithProgress> subGroups = {};
};

struct AchievementViewModel {
  std::string achievementId, icon, description;
  int currentStage = 0, maxStage = 0;  // from 1
  int currentValue = 0, nextStageValue = 0;
  std::vector<std::string> rewards;
  bool isCollected = false, canCollect = false;
  int collectorPoints = 0;
};

struct CoilerTabViewModel {
  struct DetailsAchievementViewModel {
    schema::CarBaseId carBaseId = schema::CarBaseId::None;
    schema::CarTier carTier = schema::CarTier::None;
    schema::CarClass carClass = schema::CarClass::None;
    BonusViewModel bonusModel;
  };
  struct CoilerAchievementModel {
    AchievementViewModel achievementModel;
    DetailsAchievementViewModel detailsModel;
  };

  int achievementsCount = 0, achievementsClaimedCount = 0;
  std::vector<GroupViewModel> groups;
  std::vector<CoilerAchievementModel> achievements;
  int selectedGroup = 0, selectedSubGroup = -1;
  bool notification = false;
  int selectedItem = 0;
  bool scrollToSelectedItem = false;
};

struct ExplorerTabViewModel {
  struct City {
    std::string id, title;
    float progress = 0;
    bool hasUnclaimedRewards = false;
  };
  struct CityAchievement {
    AchievementViewModel achievement;
    std::string cityId;
    BonusViewModel bonus;
  };

  std::vector<City> cities;
  std::string selectedCity;
  std::vector<CityAchievement> cityAchievements;
  bool hasUnclaimedRewards = false;
  int selectedItem = 0;
  bool scrollToSelectedItem = false;
};

struct CommonTabViewModel {
  int achievementsStageCompletedCount = 0, achievementsStageCount = 0;
  std::vector<GroupViewModel> groups;
  std::vector<AchievementViewModel> achievements;
  int selectedGroup = 0, selectedSubGroup = -1;
  int selectedItem = 0;
  bool scrollToSelectedItem = false;
};

struct CollectionsMainScreenViewModel {
  CollectorScreenTabs selectedMainTab = CollectorScreenTabs::Profile;
  ProfileTabViewModel profile;
  ZRCollectionTabViewModel zrCollection;
  SkinsTabViewModel skins;
  UpgradeTabViewModel upgrade;
  CoilerTabViewModel coiler;
  ExplorerTabViewModel explorer;
  CommonTabViewModel common;
  bool profileNotification = false, carsNotification = false, skinsNotification = false,
       upgradesNotification = false;
  bool coilerNotification = false, explorerNotification = false, commonNotification = false;
  bool ownsCards = false,
       cardsNotification = false;       // of the card collections, which have a screen of their own
  bool milestonesNotification = false;  // likewise
  int notificationsCount = 0;
};

}  // namespace zr
