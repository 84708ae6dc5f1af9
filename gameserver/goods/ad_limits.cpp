/*
 * Counts rewarded videos against a limit per window of time, kept in the player's profile.
 * WindowOf brings together the configured limit of one kind and references to its two saved
 * values; UseAdAttempt renews the window if it has run out, and then takes an attempt from it or
 * refuses.
 */
#include "gameserver/goods/ad_limits.h"

#include "gameserver/calls/progress/tasks.h"

namespace zr {
namespace {

struct AdWindow {
  int32_t attempts, seconds;
  // These refer into the profile, so writing to them changes what is saved.
  schema::Field<int32_t>&used, &start;
};

AdWindow WindowOf(Player& player, AdLimit limit) {
  const schema::TAdsRewardsSettings& settings = *player.prefabs.adsRewardsSettings;
  schema::TAdsRewards& state = player.Server().adsRewards.Edit();
  switch (limit) {
    case AdLimit::TrophyInsurance:
      return {settings.commonTrophyInsuranceAttempts, settings.trophyInsuranceIntervalRefreshSeconds,
              state.trophyInsuranceAttempts, state.trophyInsuranceIntervalStart};
    case AdLimit::Tickets:
      return {settings.commonTicketsRestoreAttempts, settings.ticketsRestoreIntervalRefreshSeconds,
              state.ticketsRestoreAttempts, state.ticketsRestoreIntervalStart};
    case AdLimit::LootboxSpeedUp:
      return {settings.commonOpeningTimeReduceAttempts, settings.openingTimeReduceIntervalRefreshSeconds,
              state.lootboxBoostAttempts, state.lootboxBoostIntervalStart};
    case AdLimit::DailyTask:
      return {1, settings.dailyTaskIntervalRefreshSeconds, state.dailyTaskAttempts,
              state.dailyTaskIntervalStart};
    case AdLimit::NewUserTask:
      return {1, settings.nutIntervalRefreshSeconds, state.nutAttempts, state.nutIntervalStart};
    case AdLimit::TrialTask:
      return {1, settings.trialTaskIntervalRefreshSeconds, state.trialTaskAttempts,
              state.trialTaskIntervalStart};
    case AdLimit::MaterialBox: break;
  }
  // The views for a material box are counted outside `adsRewards`; only the start of their window
  // lies in it.
  return {settings.materialBoxAdCountToClaim, settings.materialBoxIntervalRefreshSeconds,
          player.Server().materialBoxShopAdViewCount, state.materialBoxIntervalStart};
}

}  // namespace

bool UseAdAttempt(Player& player, AdLimit limit, bool watched) {
  AdWindow window = WindowOf(player, limit);
  // The next window runs from this attempt, not on a fixed grid: with 3600 seconds and a start of
  // 1000, a call at 4599 still belongs to the old window and one at 4600 begins a new one.
  if (player.timestamp - window.start >= window.seconds) {
    window.start = player.timestamp;
    // A box that is not yet earned waits for its last video.
    if (limit != AdLimit::MaterialBox || window.used >= window.attempts) window.used = 0;
  }
  if (window.used >= window.attempts) return false;
  window.used.Edit()++;
  // A paid attempt uses up the limit as well, but doesn't count as a watched video.
  if (watched) CountForTasks(player, schema::TDailyTaskType::watch_ad);
  return true;
}

}  // namespace zr
