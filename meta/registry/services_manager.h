#pragma once

#include <memory>

#include "foundation/startup/singletons.h"

namespace zr {

class CollectionsManager;
class DailyRewardService;
class DailyTasksService;
class FirstDaysLoginRewardService;
class LeagueProgressBarService;
class LootboxService;
class MailService;
class PlayerStatsService;
class TextService;
class TrialTasksService;

// Owns the meta-game's plain services and starts them, in a fixed order, after every synchronisation with the game
// server that finds the player's profile loaded. They exist from the second start-up pass on and hold valid data once
// they have been started. Each getter gives null while its service doesn't exist.
//
//   ServicesManager::GetMailService()->GetUnreadMailCount();
class ServicesManager : public SingletonDontdestroy<ServicesManager> {
 public:
  ServicesManager();
  ~ServicesManager() override;

  static Ref<LeagueProgressBarService> GetLeagueProgressBarService();
  static Ref<PlayerStatsService> GetPlayerStatsService();
  static Ref<DailyRewardService> GetDailyRewardService();
  static Ref<DailyTasksService> GetDailyTasksService();
  static Ref<TrialTasksService> GetTrialTasksService();
  static Ref<MailService> GetMailService();
  static Ref<TextService> GetTextService();
  static Ref<CollectionsManager> GetCollectionsManager();
  static Ref<LootboxService> GetLootboxService();
  static Ref<FirstDaysLoginRewardService> GetFirstDaysLoginRewardService();

  void Init() override;
  void LateInit() override;
  void OnDestroyed() override;

 private:
  struct Services;
  template <class Service>
  static Ref<Service> Get(Service Services::*member);

  void OnSync();
  void OnProfileUpdate();
  bool InitAll();

  std::unique_ptr<Services> _services;
};

}  // namespace zr
