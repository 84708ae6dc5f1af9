#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "ui/screens/challenges/daily/daily_challenge_race_data.h"

// A feature handler stands for one place at which the player races or collects rewards. It tells whether the place is
// unlocked and has something now, opens it, and searches it for a resource, which is a reward item's id in any letter
// case. The handlers keep no state. What a search doesn't find is null or empty.

namespace zr::schema {
struct LootboxWithUnifiedDrop;
struct ShopItem;
struct TGeneratedDailyItem;
}  // namespace zr::schema

namespace zr {

class ActiveCampaignChapter;
class ActiveCampaignRace;
class ActiveDailyChallengeCarClass;
class CollectionAchievement;
class OwnedCar;
struct ActiveDailyChallengeRace;

enum class FeatureHandlerType {
  Unknown,
  Campaign,
  DailyChallenge,
  WeeklyChallenge,
  Leagues,
  Collections,
  ShopLootbox,
  ShopDailyDeals
};

class BaseFeatureHandler {
 public:
  virtual ~BaseFeatureHandler() = default;

  FeatureHandlerType Type() const { return _type; }
  virtual bool IsUnlocked() const = 0;
  virtual bool IsAvailable() const = 0;
  virtual bool CanRace() const { return false; }  // one of the player's cars may start there now
  void OpenActual() const;                        // only logs an error while the place is locked

 protected:
  BaseFeatureHandler(FeatureHandlerType type, const char* name, const char* screen)
      : _type(type), _name(name), _screen(screen) {}

  virtual void Open() const;  // its screen, with the scene in which that is at home
  const char* ScreenClass() const { return _screen; }

 private:
  FeatureHandlerType _type;
  const char *_name, *_screen;
};

class CampaignFeatureHandler final : public BaseFeatureHandler {
 public:
  using RacePtr = std::shared_ptr<ActiveCampaignRace>;
  using ChapterPtr = std::shared_ptr<ActiveCampaignChapter>;
  using ChapterTest = std::function<bool(const ActiveCampaignChapter&)>;
  using RaceTest = std::function<bool(const ActiveCampaignRace&)>;

  struct ChapterAndStars {
    ChapterPtr chapter;
    int stars = -1;  // that its reward needs
  };

  CampaignFeatureHandler()
      : BaseFeatureHandler(FeatureHandlerType::Campaign, "Campaign", "CampaignMainScreen") {}

  bool IsUnlocked() const override { return true; }
  bool IsAvailable() const override;
  bool CanRace() const override;

  // The newest race that is not won yet, else the first with stars left to win: of those for which the player has a car.
  static RacePtr GetNextRace();
  // The first or the last unlocked race that passes both tests. An empty test passes all.
  static RacePtr FindUnlockedRace(const ChapterTest& chapterTest, const RaceTest& raceTest, bool last);
  static ChapterPtr FindUnlockedChapter(const ChapterTest& chapterTest, bool last);
  static bool IsAnyRaceCanBeStartForCar(const OwnedCar& car);
  static RacePtr GetLastNonPlayedRaceForCar(const OwnedCar& car);
  static RacePtr GetLastWonMainRaceForCar(const OwnedCar& car);
  static RacePtr GetLastRace();
  static RacePtr GetFirstAvailableRaceInChapter(std::string_view chapterId);
  static bool IsAnyOpeningMainRaceWonForResource(std::string_view resourceId);
  static RacePtr GetLastWonMainRaceForResource(std::string_view resourceId);
  static RacePtr GetFirstNonPlayedRaceForResource(std::string_view resourceId);
  static RacePtr GetFirstRaceForResource(std::string_view resourceId);
  static ChapterAndStars GetFirstChapterAndStarsForResource(std::string_view resourceId);

 private:
  void Open() const override;
};

class DailyChallengeFeatureHandler final : public BaseFeatureHandler {
 public:
  using RacePtr = std::shared_ptr<ActiveDailyChallengeRace>;

  DailyChallengeFeatureHandler()
      : BaseFeatureHandler(FeatureHandlerType::DailyChallenge, "Daily Challenge", "DailyChallengeScreen") {}

  bool IsUnlocked() const override;
  bool IsAvailable() const override;
  bool CanRace() const override;

  std::vector<RacePtr> GetAllRaceForResource(std::string_view resourceId) const;  // one of each class
  static void TakeAllRaceForResourceTo(std::vector<RacePtr>& list, const ActiveDailyChallengeCarClass& races,
                                       std::string_view resourceId);
  static RacePtr GetFirstRaceForResource(const ActiveDailyChallengeCarClass& races,
                                         std::string_view resourceId);

 private:
  void Open() const override;
};

class WeeklyChallengeFeatureHandler final : public BaseFeatureHandler {
 public:
  WeeklyChallengeFeatureHandler()
      : BaseFeatureHandler(FeatureHandlerType::WeeklyChallenge, "Weekly Challenge", "WeeklyChallengeScreen") {
  }

  bool IsUnlocked() const override;
  bool IsAvailable() const override;
  bool CanRace() const override;

  bool IsTodayRaceForResource(std::string_view resourceId) const;
  static bool IsRankRewardsForResource(const std::string& rankRewardsId, std::string_view resourceId);

 private:
  void Open() const override;
};

class LeaguesFeatureHandler final : public BaseFeatureHandler {
 public:
  LeaguesFeatureHandler() : BaseFeatureHandler(FeatureHandlerType::Leagues, "League", "LeagueScreenV4") {}

  bool IsUnlocked() const override;
  bool IsAvailable() const override;
  bool CanRace() const override { return IsUnlocked(); }

  static std::vector<int> GetLeaguesSlots(
      bool hasReward);  // the open ones; with the flag only those with a reward

 private:
  void Open() const override;
};

class CollectionsFeatureHandler final : public BaseFeatureHandler {
 public:
  struct AchievementResourceData {
    std::shared_ptr<CollectionAchievement> achievement;
    std::string resourceId;  // as its drop writes it
    int resourceCount = 0;
  };

  CollectionsFeatureHandler()
      : BaseFeatureHandler(FeatureHandlerType::Collections, "Collections", "CollectionsMainScreen") {}

  bool IsUnlocked() const override;
  bool IsAvailable() const override;

  std::vector<AchievementResourceData> GetAllAchievementResourceData(std::string_view resourceId) const;
};

class ShopLootboxFeatureHandler final : public BaseFeatureHandler {
 public:
  using Boxes = std::vector<std::shared_ptr<schema::LootboxWithUnifiedDrop>>;

  ShopLootboxFeatureHandler()
      : BaseFeatureHandler(FeatureHandlerType::ShopLootbox, "Shop Lootbox", "ShopScreenWithTabs") {}

  bool IsUnlocked() const override { return true; }
  bool IsAvailable() const override { return true; }

  static Boxes FindAllLootboxPrefabForResource(std::string_view resourceId);
  static void AddBoxForResourceTo(Boxes& list, const std::vector<std::shared_ptr<schema::ShopItem>>& boxItems,
                                  std::string_view resourceId);

 private:
  void Open() const override;
};

class ShopDailyDealsFeatureHandler final : public BaseFeatureHandler {
 public:
  ShopDailyDealsFeatureHandler()
      : BaseFeatureHandler(FeatureHandlerType::ShopDailyDeals, "Shop Daily Deals", "ShopScreenWithTabs") {}

  bool IsUnlocked() const override;
  bool IsAvailable() const override { return true; }

  // A model's name also finds a deal that sells the model's car.
  std::shared_ptr<schema::TGeneratedDailyItem> FindDailyItemForResource(std::string_view resourceId) const;

 private:
  void Open() const override;
};

struct FeaturesManager {
  static inline const CampaignFeatureHandler campaign;
  static inline const DailyChallengeFeatureHandler dailyChallenge;
  static inline const WeeklyChallengeFeatureHandler weeklyChallenge;
  static inline const LeaguesFeatureHandler leagues;
  static inline const CollectionsFeatureHandler collections;
  static inline const ShopLootboxFeatureHandler shopLootbox;
  static inline const ShopDailyDealsFeatureHandler shopDailyDeals;

  static const BaseFeatureHandler* GetFeatureHandler(FeatureHandlerType type);  // null for Unknown
};

// The id of the default car of the model that the resource names; empty for any other resource.
std::string DefaultCarOfModelResource(std::string_view resourceId);

}  // namespace zr
