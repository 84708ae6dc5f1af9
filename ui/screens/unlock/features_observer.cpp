/*
 * Decides for each locked feature whether its condition for unlocking holds. Some conditions wait
 * for a lesson named in the settings, and others ask a manager or follow another feature's lock.
 * Two have side effects: daily rewards schedule and store a time, and new user tasks fetch their
 * state from the server.
 */
#include "ui/screens/unlock/features_observer.h"

#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/collections/collections_manager.h"
#include "meta/features/features_locker.h"
#include "meta/leagues/league_manager.h"
#include "meta/login/first_days_login_reward_service.h"
#include "meta/new_user_tasks/new_user_tasks_manager.h"
#include "meta/registry/services_manager.h"
#include "meta/seasons/seasons_manager.h"
#include "meta/tutorial/tutorial_manager.h"
#include "platform/content/storage.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr::FeaturesObserver {

namespace {
// A different key would lose the time that a device has already stored.
constexpr std::string_view dailyRewardsPreference = "DailyRewards";
}

bool UnlockByTutorialStepInSettings::IsContentUnlocked() {
  const std::string block = RemotePrefabsManager::GetCustomSetting(ToText(_feature));
  return !block.empty() && TutorialManager::IsTutorialBlokCompleted(block);
}

bool UnlockDailyLogin7::IsContentUnlocked() {
  return UnlockByTutorialStepInSettings::IsContentUnlocked() &&
         ServicesManager::GetFirstDaysLoginRewardService()->CanShow();
}

// Takes up the time stored by an earlier run, so that a restart doesn't put the unlock off by
// another day.
UnlockDailyRewards::UnlockDailyRewards()
    : UnlockByTutorialStepInSettings(Feature::DailyRewards),
      _timeUnlock(Preferences::GetInteger(dailyRewardsPreference)) {}

// The first look that finds the lesson complete only schedules. Found at 15:00 on a Monday, it
// stores the end of Monday and returns false; looks after that time return true.
bool UnlockDailyRewards::IsContentUnlocked() {
  if (!UnlockByTutorialStepInSettings::IsContentUnlocked()) {
    _timeUnlock = 0;  // what the device has stored belongs to an earlier account
    return false;
  }
  if (_timeUnlock > 0) return _timeUnlock < UnbiasedTime::ToUnixSeconds();
  _timeUnlock = ToUnixTimestamp(EndOfDay(UnbiasedTime::Now()));
  Preferences::Set(dailyRewardsPreference, _timeUnlock);
  return false;
}

// Asks the server each time the condition holds, not just the first time.
bool UnlockNewUserTasks::IsContentUnlocked() {
  if (!NewUserTasksManager::ModeCanBeUnlocked()) return false;
  NewUserTasksManager::Instance()->GetStateFromServer();
  return true;
}

bool UnlockSeasonPass::IsContentUnlocked() { return SeasonsManager::ModeCanBeUnlocked(); }
bool UnlockCollections::IsContentUnlocked() { return CollectionsManager::ModeCanBeUnlocked(); }
bool UnlockLeagues::IsContentUnlocked() { return LeagueManager::ModeCanBeUnlocked(); }
// Depends on the lock of Leagues, not on its condition, so the box can't unlock before Leagues
// has.
bool UnlockLeagueBox::IsContentUnlocked() { return FeaturesLocker::IsUnlocked(Feature::Leagues); }
bool UnlockChallenges::IsContentUnlocked() { return DailyChallengeManager::ModeCanBeUnlocked(); }
bool UnlockWeeklyChallenges::IsContentUnlocked() { return WeeklyChallengeManager::ModeCanBeUnlocked(); }
bool UnlockSkinSelectScreen::IsContentUnlocked() { return FeaturesLocker::IsUnlocked(Feature::ShopSkins); }

}  // namespace zr::FeaturesObserver
