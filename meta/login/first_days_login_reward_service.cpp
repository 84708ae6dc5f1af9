/*
 * Keeps the server's record of the first days' rewards and derives from it what can be claimed and
 * when. Init and a successful claim replace the record, and the other methods compute from it on
 * each call. The conditions build on each other: CanShow, then IsActive with the feature lock,
 * then IsRewardAvailable with the time, which the automatic popup asks.
 */
#include "meta/login/first_days_login_reward_service.h"

#include "foundation/dev/automatic_popups.h"
#include "foundation/time/calendar.h"
#include "foundation/upward/screen_stack.h"
#include "meta/features/features_locker.h"
#include "schema/types/prefabs.h"
#include "server/calls/social_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/rules/currencies.h"

namespace zr {

void FirstDaysLoginRewardService::Init() {
  // Until the answer arrives the service counts as not initialized, and CanShow is false. A failed
  // request leaves it so.
  info = nullptr;
  server::GetFirstDaysLoginInfo().OnResult(
      this, [this](const schema::TGetFirstDayLoginRewardsResponse& reply) { info = reply.info; });
}

void FirstDaysLoginRewardService::ClaimReward(
    std::function<void(const schema::TClaimFirstDayLoginRewardsResponse&)> onSuccess,
    std::function<void()> onFail) {
  server::ClaimFirstDaysLoginReward()
      .OnResult(this,
                [this, onSuccess](const schema::TClaimFirstDayLoginRewardsResponse& reply) {
                  // Stored before the callback, so that onSuccess already sees the new progress.
                  info = reply.info;
                  onSuccess(reply);
                })
      .OnError(this, onFail);
}

const schema::TFirstDayLoginPrefab& FirstDaysLoginRewardService::Prefab() {
  return *RemotePrefabsManager::Prefabs().firstDayLogin;
}

int FirstDaysLoginRewardService::ClaimedDayTimeStamp() const {
  // One second after the end of the claim's day is the next midnight: a claim on 1 March at 15:00
  // makes the next due on 2 March at 00:00.
  return IsStartDayClaimed() ? ToUnixTimestamp(EndOfDay(FromUnixTimeStampSeconds(LastClaimTimestamp()))) + 1
                             : 0;
}

int FirstDaysLoginRewardService::DaysLimitTimeStamp() const {
  // The product and the sum are made in 64 bits and capped only at the end. A start on 1 March at
  // 15:00 with 7 days closes on 8 March at 15:00.
  return IsStartDayClaimed() ? CapAmount(info->startTimestamp + int64_t(Prefab().days) * secondsPerDay) : 0;
}

bool FirstDaysLoginRewardService::CanShow() const {
  // The shorter of the reward list and the day count sets the end: with 7 rewards and 5 days,
  // nothing is left after the fifth claim.
  const bool hasRewardLeft =
      ClaimedDayNumber() < std::ssize(*Prefab().rewards) && ClaimedDayNumber() < Prefab().days;
  // Before the first claim the limit is 0 and would look long past, so it is only compared
  // afterwards. The closing second still counts.
  return IsInitialized() && hasRewardLeft &&
         (!IsStartDayClaimed() || UnbiasedTime::ToUnixSeconds() <= DaysLimitTimeStamp());
}

bool FirstDaysLoginRewardService::IsActive() const {
  return FeaturesLocker::IsUnlocked(Feature::DailyLogin7) && CanShow();
}

bool FirstDaysLoginRewardService::IsRewardAvailable() const {
  return IsActive() && UnbiasedTime::ToUnixSeconds() >= ClaimedDayTimeStamp();
}

void FirstDaysLoginRewardService::ShowPopupIfNeeded() {
  // Taking the turn comes last because it uses the turn up; an earlier condition that fails leaves
  // it for another popup.
  if (!IsRewardAvailable() || IsNewDayTimestamp(_announcedAt) || !AutomaticPopups::TryTakeTurn("Login"))
    return;
  _announcedAt = UnbiasedTime::ToUnixSeconds();
  ShowPopup();
}

void FirstDaysLoginRewardService::ShowPopup() {
  Upward<ScreenStack>::Get().PushScreenAsync("FirstDaysLoginRewardsPopup");
}

}  // namespace zr
