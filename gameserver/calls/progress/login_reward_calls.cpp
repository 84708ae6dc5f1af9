#include "gameserver/calls/progress/mail.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/wallet.h"
#include "schema/types/mail_calls.h"
#include "schema/types/progress_calls.h"

// Rewards for coming back: those of every week, and those of a player's first days.

namespace zr {
namespace {

using schema::TRpcMethod;

constexpr int saturday = 6;

// The rows from the end of the interval before today's to the end of today's. Empty when no row is for today.
Rows<schema::TDailyLoginPrefab> LoginInterval(const Player& player) {
  Rows<schema::TDailyLoginPrefab> interval;
  for (const auto& row : player.prefabs.dailyLoginRewards) {
    interval.push_back(row);
    if (!row->endOfInterval) continue;
    if (FindRecord(interval, &schema::TDailyLoginPrefab::date, ToDateText(player.now))) return interval;
    interval.clear();
  }
  return {};
}

// The interval's rewards go out in their order, one on each day with a login. On weekends, playing for a while brings
// one more. `lastRewardedDay` is the index of the newest one that was mailed.
void CheckDailyLogin(Player& player, schema::TUnreadMailResponse& reply) {
  schema::TDailyLogin& state = player.Server().dailyLogin.Edit();
  Rows<schema::TDailyLoginPrefab> interval = LoginInterval(player);
  auto mailNext = [&] {
    if (state.lastRewardedDay + 1 >= std::ssize(interval)) return;
    SendMail(player,
             {schema::MailType::DailyLoginReward, interval[size_t(++state.lastRewardedDay.Edit())]->rewards});
  };
  if (!interval.empty() && DayOf(state.dailyRewardTime) < player.today) {
    if (DayOf(state.dailyRewardTime) < DayOf(ParseDate(interval.front()->date).value()))
      state.lastRewardedDay = -1;
    state.endIntervalDayOfYear = DayOfYear(DayOf(ParseDate(interval.back()->date).value()));
    state.dailyRewardTime = player.timestamp;
    mailNext();
  }
  if ((state.alwaysWeekend || WeekdayOf(player.today) >= saturday) &&
      DayOf(state.sessionLengthRewardTime) < player.today &&
      player.SessionSeconds() >= player.prefabs.settingsGameplay->weekendLoginTimeSeconds) {
    state.sessionLengthRewardTime = player.timestamp;
    mailNext();
  }
  reply.mails = MailboxOf(player).Unread({schema::MailType::DailyLoginReward});
}

auto GetFirstDayLoginInfo(Player& player, schema::TGetFirstDayLoginRewardsResponse& reply) {
  reply.info = *player.Server().firstDayLoginInfo;
  return schema::TGetFirstDayLoginRewardsResponseCode::ok;
}

// Each UTC day allows one, for some days after the first.
schema::TClaimFirstDayLoginRewardsResponseCode ClaimFirstDayLoginReward(
    Player& player, schema::TClaimFirstDayLoginRewardsResponse& reply) {
  using enum schema::TClaimFirstDayLoginRewardsResponseCode;
  const schema::TFirstDayLoginPrefab& offer = *player.prefabs.firstDayLogin;
  schema::TFirstDayLoginInfo& info = player.Server().firstDayLoginInfo.Edit();
  reply.info = info;
  const int32_t start = info.startTimestamp > 0 ? *info.startTimestamp : player.timestamp;
  const int64_t secondsSinceStart = int64_t(player.timestamp) - start;
  if (info.progress >= std::ssize(*offer.rewards) ||
      secondsSinceStart > int64_t(offer.days) * secondsPerDay ||
      DayOf(info.lastClaimTimestamp) >= player.today)
    return failed;
  reply.rewards = Grant(player, {offer.rewards[size_t(info.progress.Edit()++)]}).Received();
  info.startTimestamp = start;
  info.lastClaimTimestamp = player.timestamp;
  reply.info = info;
  return ok;
}

[[maybe_unused]] const bool loginRewardCalls[] = {
    Answer<TRpcMethod::check_daily_login, CheckDailyLogin>(),
    Answer<TRpcMethod::check_daily_login_v2, CheckDailyLogin>(),
    Answer<TRpcMethod::get_first_day_login_info, GetFirstDayLoginInfo>(),
    Answer<TRpcMethod::claim_first_day_login_rewards, ClaimFirstDayLoginReward>(),
};

}  // namespace
}  // namespace zr
