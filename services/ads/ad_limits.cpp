/*
 * Works out how many rewarded videos the player may still watch and how long the wait for more is.
 * Rewards of an AdsType compare the manager's claim status with the configured count and cooldown.
 * Uses of a ShowFor go through AttemptsOf, which sets the profile's counters beside the configured
 * limits. Nothing here changes a counter: a refresh is only worked out from the clock, and the
 * captions turn the remaining seconds into text.
 */
#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/time/calendar.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/profile/subscription_state.h"
#include "services/ads/ads_manager.h"

// How many videos the player may watch, and when there are more.

namespace zr {

namespace {

// The interval starts at a Unix time in seconds; the used attempts count against the limit until
// it has run out.
struct AdAttempts {
  int limit = 0, used = 0;
  int intervalStart = 0, intervalSeconds = 0;
};

AdAttempts AttemptsOf(AdsManager::ShowFor use) {
  const schema::TAdsRewardsSettings& s = *RemotePrefabsManager::Prefabs().adsRewardsSettings;
  const schema::TAdsRewards& r = *Profile::Server().adsRewards;
  const bool subscribed = SubscriptionState::IsActive();
  // The task videos allow one attempt per interval, with or without a subscription.
  constexpr int taskLimit = 1;
  using enum AdsManager::ShowFor;
  switch (use) {
    case TrophiesInsurance:
      return {subscribed ? s.subscriptionTrophyInsuranceAttempts : s.commonTrophyInsuranceAttempts,
              r.trophyInsuranceAttempts, r.trophyInsuranceIntervalStart,
              s.trophyInsuranceIntervalRefreshSeconds};
    case Tickets:
      return {subscribed ? s.subscriptionTicketsRestoreAttempts : s.commonTicketsRestoreAttempts,
              r.ticketsRestoreAttempts, r.ticketsRestoreIntervalStart,
              s.ticketsRestoreIntervalRefreshSeconds};
    case LootboxSpeedup:
      return {subscribed ? s.subscriptionOpeningTimeReduceAttempts : s.commonOpeningTimeReduceAttempts,
              r.lootboxBoostAttempts, r.lootboxBoostIntervalStart, s.openingTimeReduceIntervalRefreshSeconds};
    case DailyTaskSeason:
      return {taskLimit, r.dailyTaskAttempts, r.dailyTaskIntervalStart, s.dailyTaskIntervalRefreshSeconds};
    case DailyTaskNut: return {taskLimit, r.nutAttempts, r.nutIntervalStart, s.nutIntervalRefreshSeconds};
    case TrialTaskSeason:
      return {taskLimit, r.trialTaskAttempts, r.trialTaskIntervalStart, s.trialTaskIntervalRefreshSeconds};
    case MaterialBox:
      // This count lies in the server profile itself, not among the ad rewards, and the limit is
      // the number of views that a claim takes.
      return {s.materialBoxAdCountToClaim, Profile::Server().materialBoxShopAdViewCount,
              r.materialBoxIntervalStart, s.materialBoxIntervalRefreshSeconds};
  }
  return {};
}

}  // namespace

// --- the rewards that the manager claims itself ---

schema::TAdsInfo AdsManager::GetAdInfo(schema::AdsType type) {
  if (Instance())
    for (const auto& info : Instance()->_adsStatus)
      if (info->type == type) return *info;
  // A type without a status yields a default record, so callers need no null check.
  return {.type = type};
}

// Inactive settings are returned too, so a caller to whom that matters has to check the flag
// itself.
std::shared_ptr<schema::TAdsSettings> AdsManager::GetAdsSettings(schema::AdsType type) {
  for (const auto& settings : RemotePrefabsManager::Prefabs().adsSettings)
    if (settings->type == type) return settings;
  return nullptr;
}

bool AdsManager::CanGetAdReward(schema::AdsType type, bool checkTime) {
  const Progress progress = GetProgressForNextTimeAdRewards(type);
  const auto settings = GetAdsSettings(type);
  return Instance() && settings && settings->active && progress.claims < progress.allowed &&
         (!checkTime || progress.elapsed > progress.needed);
}

AdsManager::Progress AdsManager::GetProgressForNextTimeAdRewards(schema::AdsType type) {
  const auto settings = GetAdsSettings(type);
  if (!settings || !settings->active) return {};
  const schema::TAdsInfo info = GetAdInfo(type);
  const int now = UnbiasedTime::ToUnixSeconds();
  if (info.claimsCount < settings->count)
    return {now - info.lastClaimAt, settings->cooldownMinutes * 60, info.claimsCount, settings->count};
  const int untilEndOfDay = ToUnixTimestamp(EndOfDay(UnbiasedTime::Now())) - now;
  // When the day's claims are used up, the wait lasts until the day ends. With six hours left, 18
  // of 24 hours count as elapsed.
  return {secondsPerDay - untilEndOfDay, secondsPerDay, info.claimsCount, settings->count};
}

std::pair<std::string, std::string> AdsManager::GetAdReward(schema::AdsType type) {
  const auto settings = GetAdsSettings(type);
  if (!settings) return {};
  return {At(*settings->rewards, 0), At(*settings->bonusRewards, 0)};
}

// --- the counted uses ---

int AdsManager::GetAttemptsLimit(ShowFor use) { return AttemptsOf(use).limit; }

int AdsManager::GetAttempts(ShowFor use) {
  const AdAttempts attempts = AttemptsOf(use);
  // A full counter reads as 0 once the interval is over, though the profile still holds the old
  // number.
  return attempts.used == attempts.limit && TimeToAdsRefresh(use) == 0 ? 0 : attempts.used;
}

int AdsManager::GetRemainingAttempts(ShowFor use) {
  const AdAttempts attempts = AttemptsOf(use);
  // With a limit of 5 and 3 used, 2 remain during the interval and 5 after it.
  return TimeToAdsRefresh(use) == 0 ? attempts.limit : attempts.limit - attempts.used;
}

int AdsManager::TimeToAdsRefresh(ShowFor use) {
  const AdAttempts attempts = AttemptsOf(use);
  // The sum is made in 64 bits because start plus length could overflow an int. A start of 1000
  // with 600 seconds leaves 400 at 1200, and 0 from 1600 on.
  const int64_t left =
      int64_t(attempts.intervalStart) + attempts.intervalSeconds - UnbiasedTime::ToUnixSeconds();
  return static_cast<int>(std::clamp<int64_t>(left, 0, std::numeric_limits<int>::max()));
}

// --- captions ---

std::string AdsManager::GetWatchAdTimerText(schema::AdsType type) {
  const Progress progress = GetProgressForNextTimeAdRewards(type);
  // This is negative once the cooldown has passed; the overload for seconds raises it to zero.
  return GetWatchAdTimerText(static_cast<float>(progress.needed - progress.elapsed));
}

std::string AdsManager::GetWatchAdTimerText(ShowFor use) {
  return GetWatchAdTimerText(static_cast<float>(TimeToAdsRefresh(use)));
}

std::string AdsManager::GetWatchAdTimerText(float seconds) {
  const std::string time = GetLongTimerText(FromSeconds(std::max(seconds, 0.0f)));
  // The caption's pattern belongs to the manager, so without one the bare time is shown.
  return Instance() ? Format(Localize(Instance()->_watchAdBtnTimerText), time) : time;
}

}  // namespace zr
