/*
 * Finds the interval of configured days around today, asks the server for the day's reward mails
 * and claims them one after another. Init fills the interval, and a check made on a new day finds
 * it again. CheckDailyLogin stores the waiting mails, which HasReward reports and Collect works
 * through. A granted mail leaves the list; a failed claim stays in it and marks the service
 * unchecked.
 */
#include "meta/login/daily_reward_service.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/time/calendar.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/mail/inbox_manager.h"
#include "meta/mail/mail_wrapper.h"
#include "meta/upward/session_clock.h"
#include "platform/core/log.h"
#include "schema/types/prefabs.h"
#include "schema/types/settings.h"
#include "server/calls/social_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/call_outcome.h"
#include "server/profile/profile.h"
#include "services/events/progress/analytic_event_objective.h"

namespace zr {

void DailyRewardService::Init(bool force) {
  // The flag is set even by a forced call, so a later plain Init does nothing. Force repeats the
  // search, for instance after the date has changed.
  if (std::exchange(_initialized, true) && !force) return;
  FindTodaysInterval();
}

// An interval ends with a marked day, or with the list.
void DailyRewardService::FindTodaysInterval() {
  const std::vector<Day>& days = RemotePrefabsManager::Prefabs().dailyLoginRewards;
  _dailyLoginPrefabs.clear();
  _currentDailyLoginPrefabIndex = 0;
  const auto today =
      std::ranges::find(days, ToDateText(UnbiasedTime::Now()), [](const Day& day) { return *day->date; });
  if (today == days.end()) return LogError("Daily login prefab not found");
  auto endsInterval = [](const Day& day) { return *day->endOfInterval; };
  // The search runs backwards from the day before today, and base() turns the marked day it finds
  // into the day after it. With ends on days 3 and 9 and today day 5, it stops at 3 and gives day
  // 4. Without an earlier end it gives the first day of the list.
  const auto first = std::find_if(std::make_reverse_iterator(today), days.rend(), endsInterval).base();
  // Today itself may be the end. The search leaves out the last day, so finding nothing yields
  // that day and not end(), and last + 1 stays within the list.
  const auto last = std::find_if(today, days.end() - 1, endsInterval);
  _dailyLoginPrefabs.assign(first, last + 1);
  // Counted from the start of the interval: day 5 in an interval of days 4 to 9 has index 1.
  _currentDailyLoginPrefabIndex = int(today - first);
}

DailyRewardService::Day DailyRewardService::CurrentDailyLoginPrefab() const {
  return At(_dailyLoginPrefabs, _currentDailyLoginPrefabIndex);
}

int DailyRewardService::DaysRemain() const {
  // Index 1 of 6 days leaves 4. An empty interval would give -1, which the max turns into 0.
  return std::max(0, int(_dailyLoginPrefabs.size()) - _currentDailyLoginPrefabIndex - 1);
}

// The helper is true for a time on the current day, hence the negation. Before the first check the
// time is 0, which counts as a new day.
bool DailyRewardService::IsNewDay() const { return !IsNewDayTimestamp(_checkTime); }

void DailyRewardService::CheckDailyLogin(std::function<void()> onHaveReward,
                                         std::function<void()> onNoReward) {
  // On an error only the callback runs; the mails, the check time and the checked flag keep their
  // earlier values.
  server::CheckDailyLoginV2()
      .OnResult(this,
                [=, this](const schema::TUnreadMailResponse& reply) {
                  // This must come before _checkTime is set below, because IsNewDay compares with
                  // the previous check.
                  if (IsNewDay()) FindTodaysInterval();
                  _checked = true;
                  _lastRewardedDay = Profile::Server().dailyLogin->lastRewardedDay;
                  _checkTime = UnbiasedTime::ToUnixSeconds();
                  _mails = reply.mails;
                  HasReward() ? onHaveReward() : onNoReward();
                })
      .OnError(this, onNoReward);
}

void DailyRewardService::Collect(std::function<void(const ItemList&)> onComplete, float collectionDelay) {
  // An earlier claim must not go on beside the new one, as both would work on the same mails.
  _markMailsRoutine.Stop();
  const Day today = CurrentDailyLoginPrefab();
  AnalyticEventObjective::CompleteBefore(AnalyticEventObjective::ObjectiveType::DailyReward,
                                         today ? *today->date : std::string(), 0);
  _markMailsRoutine =
      CoroutineStarter::StartCoroutine(ClaimMails(this, std::move(onComplete), collectionDelay));
}

Routine DailyRewardService::ClaimMails(Ref<DailyRewardService> self,
                                       std::function<void(const ItemList&)> onComplete,
                                       float collectionDelay) {
  ItemList collected;
  // A copy, because the loop erases from _mails while it runs. It is reversed, so the last mail is
  // claimed first.
  const std::vector<std::shared_ptr<schema::Mail>> lastFirst(self->_mails.rbegin(), self->_mails.rend());
  for (const std::shared_ptr<schema::Mail>& mail : lastFirst) {
    const auto claim = OutcomeOf(InboxManager::Utils::MarkMailAsRead(mail->id));
    co_await For(claim);
    if (claim->reply && claim->reply->ok) {
      std::ranges::copy(GetRewardsFromMail(*mail), std::back_inserter(collected));
      // Erased as soon as it is granted, so a later Collect doesn't claim it again, even if this
      // routine is stopped halfway.
      std::erase(self->_mails, mail);
    } else {
      // The server may have granted it and the reply was lost. Only a new check can tell.
      self->MarkUnchecked();
    }
  }
  // The delay comes once, after the last answer. The callback follows even when nothing was
  // granted, and then gets an empty list.
  co_await Seconds(collectionDelay);
  onComplete(collected);
  self->onRewardCollected.SafetyInvoke();
  AnalyticEventObjective::Complete(AnalyticEventObjective::ObjectiveType::DailyReward);
}

bool DailyRewardService::HasSecondReward() const {
  const schema::TDailyLogin& state = *Profile::Server().dailyLogin;
  // The last rewarded day must leave another in the interval: with 6 days, 4 passes and 5 doesn't.
  return IsWeekend() && !IsNewDayTimestamp(state.sessionLengthRewardTime) &&
         state.lastRewardedDay + 1 < std::ssize(_dailyLoginPrefabs);
}

int DailyRewardService::TimeToSecondReward() {
  return RemotePrefabsManager::Prefabs().settingsGameplay->weekendLoginTimeSeconds -
         Upward<SessionClock>::Get().SessionLength();
}

}  // namespace zr
