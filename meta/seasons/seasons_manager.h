#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/startup/singletons.h"
#include "foundation/upward/features.h"
#include "foundation/upward/season_scenes.h"
#include "meta/seasons/new_season_checker.h"
#include "meta/seasons/season_info.h"
#include "meta/seasons/season_levels.h"
#include "meta/seasons/seasons_updates.h"
#include "meta/shop/shop_items.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/seasons.h"
#include "server/upward/season_state.h"

namespace zr {

class BackendActivityEndChecker;
class SeasonsCustomVisual;
class Sprite;

// Mirrors the running season and the player's race pass for the screens. The game server owns both: this asks for the
// status after every synchronisation and when a season ends, follows the profile and the pushes, and claims the
// rewards of pass levels. The static operations also work without the manager, as if no season ran.
class SeasonsManager : public SingletonDontdestroy<SeasonsManager>, public SeasonState, public SeasonScenes {
 public:
  using Config = std::shared_ptr<schema::TSeasonConfig>;

  // The shop items that buy pass levels.
  static constexpr std::string_view oneLevelShopItemId = "addSeasonLevel",
                                    manyLevelsShopItemId = "addSeasonLevels";

  static inline Notification<> onStartNewSeason;
  static inline Notification<const std::string&> onFinishSeason;  // with its id
  static inline Notification<> onUpdateState;                     // a status has arrived
  static inline Notification<> onLevelUp;
  Notification<> onLevelUpdated;  // levels were bought

  // --- the season ---
  static bool IsSeasonActive() { return Instance() && Instance()->_progress.IsActive(); }
  static bool IsSeasonUnlocked();
  static bool IsSeasonActiveAndUnlocked() { return IsSeasonActive() && IsSeasonUnlocked(); }
  static bool IsSeasonTutorialComplete();
  static int GetRacesLeftToUnlock();
  static bool ModeCanBeUnlocked() { return GetRacesLeftToUnlock() < 1; }

  static Config GetConfig(std::string_view seasonId);  // null when there is none
  Config CurrentConfig() const { return GetConfig(_progress.SeasonId()); }
  // Its localisation key; empty for an unknown season.
  static std::string GetSeasonName(std::string_view seasonId);
  std::string CurrentSeasonName() const { return GetSeasonName(_progress.SeasonId()); }
  int StartOfSeasonTimeStamp() const;  // Unix seconds; 0 while none runs
  int EndOfSeasonTimeStamp() const;
  TimeSpan EndOfSeasonTimeSpan() const;
  SeasonInfo GetCurrentSeasonInfo() const;
  static std::optional<SeasonInfo> GetNextSeasonInfo();  // without its end

  // --- the race pass ---
  SeasonProgress& Progress() { return _progress; }
  const SeasonLevels& LevelsInfo() const { return _levels; }
  int PassLevel() const { return _progress.Level(); }
  int MaxLevelBeforePlus() const;
  bool IsPlusLevelPass() const { return PassLevel() > MaxLevelBeforePlus(); }
  schema::TSeasonPassStatus GetSeasonPassStatus() const { return _progress.Status(); }
  int SeasonPassNotificationsCount() const { return _levels.GetSeasonPassNotificationsCount(); }
  bool HasSeasonPassNotification() const { return _levels.HasSeasonPassNotification(); }
  ShopItemPtr GetStandardPassShopItem() const {
    return GetPassShopItem(&schema::TSeasonConfig::standardShopItemId);
  }
  ShopItemPtr GetVipPassShopItem() const { return GetPassShopItem(&schema::TSeasonConfig::vipShopItemId); }
  ShopItemPtr GetUpgradeToVipPassShopItem() const {
    return GetPassShopItem(&schema::TSeasonConfig::upgradeShopItemId);
  }

  // --- the season's cars; None where it has no such car ---
  schema::CarBaseId GetFirstPremiumCar() const;
  schema::CarBaseId GetLastPremiumCar() const;
  schema::CarBaseId GetVipPremiumCar() const;
  schema::CarBaseId GetUniqueSkinCar() const;  // on the free track
  static bool IsCurrentSeasonCar(schema::CarBaseId car);
  static bool IsCarUnavailable(schema::CarBaseId car);  // it belongs to a season that is still to come
  static std::vector<schema::CarBaseId> GetCurrentlyUnavailableCarIds();

  // --- the season's art ---
  static bool IsSeasonsArtUsed();  // stored on the device, so it is known before the server has answered
  static Ref<SeasonsCustomVisual> Visual();
  std::vector<std::string> GetSliderImages(bool small) const;
  static std::vector<std::shared_ptr<Sprite>> GetSliderSprites(const std::vector<std::string>& names);
  SceneName TrySwitchScene(SceneName scene) const override;
  static std::string TrySwitchResourceBySeason(std::string_view seasonId, std::string_view resourceName);

  // --- actions ---
  void GetStateFromServer() override;
  void OnUpdateEvent(const schema::TSeasonProgressUpdateEvent& event) override;
  // `rewardIndex` counts through the level's rewards. Nothing happens when the server refuses.
  static void ClaimSeasonPassLevelRewards(int level, int rewardIndex, std::function<void()> onSuccess);
  static void LevelIsUpdated();  // after levels were bought
  void CheckForNewSeason();      // welcomes the player to one
  void SetSeasonIsSeen() { _newSeasonChecker.ClearNewStatus(); }
  void Reset();  // for another account

  void Init() override;
  void LateInit() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void OnNewUnlock(Feature feature);
  void OnProfileUpdate();
  void UpdateStateFromProfile();
  void UpdateCurrentlyUnavailableCarsList();
  ShopItemPtr GetPassShopItem(schema::Field<std::string> schema::TSeasonConfig::*id) const;

  Ref<BackendActivityEndChecker> _seasonEndChecker;
  Ref<SeasonsCustomVisual> _visual;

  SeasonProgress _progress;
  SeasonLevels _levels{_progress};
  SeasonsUpdates _updates;
  NewSeasonChecker _newSeasonChecker;
  std::optional<std::vector<schema::CarBaseId>> _currentlyUnavailableCarIds;  // null until first needed
  double _nextUpdateTickTime = 0;                                             // game time
};

}  // namespace zr
