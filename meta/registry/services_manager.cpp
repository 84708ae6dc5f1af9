/*
 * Creates the meta-game's services, starts them once the server's data is there, and hands them
 * out through static getters. Init sets up the listeners, then LateInit builds the services and
 * either runs OnSync at once or subscribes it to the next synchronisation. OnSync needs a loaded
 * profile; without one it leaves the start to OnProfileUpdate, which tries on each update until a
 * pass succeeds. OnDestroyed drops the services, and the getters give null again.
 */
#include "meta/registry/services_manager.h"

#include "meta/collections/collections_manager.h"
#include "meta/leagues/league_progress_bar_service.h"
#include "meta/login/daily_reward_service.h"
#include "meta/login/first_days_login_reward_service.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/mail/mail_service.h"
#include "meta/offers/offers_helper.h"
#include "meta/registry/player_stats_service.h"
#include "meta/registry/text_service.h"
#include "meta/shop/buy_skins_manager.h"
#include "meta/tasks/daily_tasks_service.h"
#include "meta/tasks/trial_tasks_service.h"
#include "meta/timers/timer_manager.h"
#include "platform/core/log.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "server/profile/profile_save_load.h"
#include "server/upward/car_list_updates.h"
#include "services/ab_tests/ab_test_service.h"
#include "services/notifications/local_notifications_manager.h"

namespace zr {

template struct Registered<ServicesManager>;

// They are made in this order.
struct ServicesManager::Services {
  // Members are destroyed in the reverse order, so a service outlives those declared below it.
  FirstDaysLoginRewardService firstDaysLoginReward;
  LeagueProgressBarService leagueProgressBar;
  PlayerStatsService playerStats;
  DailyRewardService dailyReward;
  DailyTasksService dailyTasks;
  TrialTasksService trialTasks;
  MailService mail;
  TextService text;
  LootboxService lootboxes;
};

// Both are defaulted here because the unique_ptr can delete Services only where that type is
// complete.
ServicesManager::ServicesManager() = default;
ServicesManager::~ServicesManager() = default;

template <class Service>
Ref<Service> ServicesManager::Get(Service Services::*member) {
  // The manager can exist without its services, before LateInit and after OnDestroyed, so both are
  // checked.
  const Ref<ServicesManager> self = Instance();
  return self && self->_services ? &(*self->_services.*member) : nullptr;
}

Ref<LeagueProgressBarService> ServicesManager::GetLeagueProgressBarService() {
  return Get(&Services::leagueProgressBar);
}
Ref<PlayerStatsService> ServicesManager::GetPlayerStatsService() { return Get(&Services::playerStats); }
Ref<DailyRewardService> ServicesManager::GetDailyRewardService() { return Get(&Services::dailyReward); }
Ref<DailyTasksService> ServicesManager::GetDailyTasksService() { return Get(&Services::dailyTasks); }
Ref<TrialTasksService> ServicesManager::GetTrialTasksService() { return Get(&Services::trialTasks); }
Ref<MailService> ServicesManager::GetMailService() { return Get(&Services::mail); }
Ref<TextService> ServicesManager::GetTextService() { return Get(&Services::text); }
Ref<CollectionsManager> ServicesManager::GetCollectionsManager() {
  // This manager isn't a member of Services. The check makes its getter give null for the same
  // time as the others.
  return Instance() && Instance()->_services ? &CollectionsManager::Instance() : nullptr;
}
Ref<LootboxService> ServicesManager::GetLootboxService() { return Get(&Services::lootboxes); }
Ref<FirstDaysLoginRewardService> ServicesManager::GetFirstDaysLoginRewardService() {
  return Get(&Services::firstDaysLoginReward);
}

// The timers, the offers and the skin shop have to hear from the game server before any scene uses them.
void ServicesManager::Init() {
  SingletonDontdestroy::Init();
  TimerManager::Instance();
  OffersHelper::ListenToServer();
  BuySkinsManager::ListenToServer();
}

void ServicesManager::LateInit() {
  LogInfo("[Collections] ServicesManager: LateInit() - creating CollectionsManager");
  CollectionsManager::Instance();
  // From here on the getters give services, although InitAll may not have started them yet.
  _services = std::make_unique<Services>();
  _services->text.Init();  // a race that is tried on its own never synchronises
  Upward<PlayerName>::Offer(&_services->playerStats);
  // The event of a synchronisation that is already over won't come again, so its work is done
  // directly.
  if (ProfileSaveLoad::wasSync) return OnSync();
  auto& synced = NetworkServiceManager::Instance()->onSyncSuccess;
  synced.Remove(this, &ServicesManager::OnSync);  // another account may follow before the first login
  synced.Add(this, &ServicesManager::OnSync);
}

void ServicesManager::OnSync() {
  // Ends the wait that an earlier synchronisation without a profile may have left, so that the
  // handler isn't added twice and doesn't repeat a start made here.
  Profile::onProfileUpdate.Remove(this, &ServicesManager::OnProfileUpdate);
  if (!Profile::IsServerProfileLoaded()) {
    LogInfo(
        "[Collections] ServicesManager: OnPrefabsUpdate: server profile is NOT loaded - scheduling for later");
    return Profile::onProfileUpdate.Add(this, &ServicesManager::OnProfileUpdate);
  }
  LogInfo("[Collections] ServicesManager: OnPrefabsUpdate: calling InitAll()");
  // The notification is updated only after a pass in which every service started.
  if (InitAll()) LocalNotificationsManager::UpdateDailyTicketsNotification();
}

void ServicesManager::OnProfileUpdate() {
  if (!Profile::IsServerProfileLoaded())
    return LogInfo("[Collections] ServicesManager: OnProfileUpdate: server profile is NOT loaded - skipping");
  LogInfo("[Collections] ServicesManager: OnProfileUpdate: calling InitAll()");
  // After a failed pass the subscription stays, and the next profile update tries again.
  if (InitAll()) Profile::onProfileUpdate.Remove(this, &ServicesManager::OnProfileUpdate);
}

// A service that fails ends the pass. The failure must not reach the synchronisation, which would disconnect over it.
bool ServicesManager::InitAll() try {
  // A new pass begins here again, even if the last one ended half-way, so each Init has to bear
  // repeated calls. If the mail fails, for example, the daily reward and the car list have been
  // started, while everything below the mail waits for the next pass.
  _services->dailyReward.Init(true);
  Upward<CarListUpdates>::Get().Init();
  _services->mail.Init();
  _services->leagueProgressBar.Init();
  _services->text.Init();
  CollectionsManager::Instance().Init();
  ABTestService::Init();
  _services->lootboxes.Init();
  _services->firstDaysLoginReward.Init();
  return true;
} catch (const std::exception& error) {
  LogError("A service of the meta-game failed to start: {0}", error.what());
  return false;
}

// The services' subscriptions end with them.
void ServicesManager::OnDestroyed() {
  LogInfo("[Collections] ServicesManager: OnDestroy");
  SingletonDontdestroy::OnDestroyed();
  // The object can be destroyed before LateInit has made anything to reset.
  if (!_services) return;
  // Dropping the services doesn't end the collections, which live outside them, so they are reset
  // by hand.
  CollectionsManager::Instance().Reset();
  _services->lootboxes.Reset();
  _services = nullptr;
}

}  // namespace zr
