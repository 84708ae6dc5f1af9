/*
 * Runs the seasonal event on the player's `halloweenInfo`. Calls go through JoinMainPhase or
 * IsInEitherPhase, which also reset a record left by an earlier run, before they rely on it.
 * RenewSeasonalEvent draws the bingo rewards that ClaimSeasonalBingo hands out, and
 * InvestInSeasonalEvent completes the deposits that the two deposit calls pay. Unclaimed rewards
 * have to be mailed before a new run is joined. Once both phases are over, the remaining event
 * currencies can be turned into Gear.
 */
#include <cmath>
#include <map>

#include "gameserver/calls/events/events.h"
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/wallet.h"
#include "schema/enumerations/global_events.h"
#include "schema/types/seasonal_event.h"
#include "schema/types/seasonal_event_calls.h"
#include "schema/types/sync.h"
#include "server/rules/currencies.h"

// The seasonal event. Its main phase has every feature; in the shop phase after it, what was earned can still be spent
// at the roulettes and in the bazaar.

namespace zr {
namespace {

using schema::THalloweenCurrency;
using schema::THalloweenDailyTaskType;
using schema::THalloweenInfo;
using schema::TRpcMethod;

// Until a run is joined, the record may still hold the earlier one's data, which is what the mail
// functions read.
THalloweenInfo& SeasonalInfo(Player& player) { return player.Server().halloweenInfo.Edit(); }
const schema::THalloweenSettings& SeasonalSettings(const Player& player) {
  return *player.prefabs.halloweenSettings;
}

// The first day of the main phase; none outside of it. Balances that were never converted outlive their run.
std::optional<int32_t> JoinMainPhase(Player& player) {
  // The new value is built before it is assigned, so the balances are read while they still exist.
  // All else falls back to its default, `modified` included, which lets RenewSeasonalEvent draw
  // new bingo rewards at once.
  return JoinRun(player, schema::GlobalEvent::halloween2019,
                 [&] { SeasonalInfo(player) = {.cash = SeasonalInfo(player).cash}; });
}

// The shop phase is only looked up and not joined, so the main phase's state goes on through it.
bool IsInEitherPhase(Player& player) {
  return JoinMainPhase(player) || FirstDayOfRun(player, schema::GlobalEvent::halloween2019Shop);
}

schema::TRouletteDrawCode DrawSeasonalRoulette(Player& player, const schema::TDrawRouletteRequest& request,
                                               schema::TDrawRouletteResponse& reply) {
  using enum schema::TRouletteDrawCode;
  if (!IsInEitherPhase(player)) return event_not_active;
  const schema::THalloweenSettings& settings = SeasonalSettings(player);
  THalloweenInfo& info = SeasonalInfo(player);
  bool isPumpkin = request.type == schema::TRouletteType::pumpkin;
  int draws = request.attemptsType == schema::TDrawAttemptType::multi ? *settings.multiDrawAttempts : 1;
  if (request.attemptsType == schema::TDrawAttemptType::free) {
    // The roulette is tested first, so a free request for the ghost roulette doesn't use up the
    // pumpkin's free draw.
    if (!isPumpkin || std::exchange(info.freeAttemptUsed.Edit(), true)) return free_attempts_exhausted;
  } else if (!Charge(
                 player,
                 {ToText(isPumpkin ? THalloweenCurrency::pumpkinTicket : THalloweenCurrency::ghostTicket)},
                 draws)) {
    return not_enough_tickets;
  }
  // Both descriptions below refer to the chosen roulette's counters, which is enough because only
  // the chosen one is spun.
  schema::THalloweenRouletteAttempts& since = (isPumpkin ? info.pAttempts : info.gAttempts).Edit();
  Roulette pumpkin{settings.pRouletteRewards,
                   settings.pRouletteChances,
                   settings.pRouletteGoodGroup,
                   settings.pRouletteBestGroup,
                   settings.pGoodRewardConfirmedAttempts,
                   settings.pBestRewardConfirmedAttempts,
                   since.good,
                   since.best};
  Roulette ghost{settings.gRouletteRewards,
                 settings.gRouletteChances,
                 settings.gRouletteGoodGroup,
                 settings.gRouletteBestGroup,
                 settings.gGoodRewardConfirmedAttempts,
                 settings.gBestRewardConfirmedAttempts,
                 since.good,
                 since.best};
  reply.rewards = SpinRoulette(player, isPumpkin ? pumpkin : ghost, draws);
  return success;
}

// Only the client counts a card's tasks, so the server can only keep each line to once a day.
schema::TBingoCode ClaimSeasonalBingo(Player& player, const schema::TBingoRequest& request,
                                      schema::TBingoResponse& reply) {
  using enum schema::TBingoCode;
  if (!JoinMainPhase(player)) return event_not_active;
  auto line = FindRecord(SeasonalInfo(player).bingoRewards, &schema::THalloweenBingoReward::rewardType,
                         request.rewardType);
  if (!line) return reward_not_found;
  // RenewSeasonalEvent empties this list when it draws the next rewards, and so opens the lines
  // again.
  if (!AddOnce(SeasonalInfo(player).receivedBingoRewards.Edit(), *line->rewardType)) return already_received;
  reply.reward = Grant(player, {line->reward}).ReceivedText();
  return success;
}

// The client keeps the place in the cycle, in its half of the profile.
schema::THalloweenDailyRewardResponseCode ClaimSeasonalDailyReward(Player& player) {
  using enum schema::THalloweenDailyRewardResponseCode;
  if (!JoinMainPhase(player)) return not_a_halloween;
  // Calendar days count and not 24 hours: claims at 23:59 and at 00:01 both pass.
  if (DayOf(std::exchange(SeasonalInfo(player).lastDailyRewardTimestampSec.Edit(), player.timestamp)) >=
      player.today)
    return already_received;
  const Items& cycle = SeasonalSettings(player).dailyRewards;
  // Widened to 64 bits so that adding 1 can't overflow, whatever number the client has saved.
  int64_t next =
      int64_t(player.call.accounts.LoadClientHalf(player.id).halloweenData->lastDailyRewardIdx) + 1;
  // With 7 rewards, a saved 2 gives the one at index 3. A saved 6 gives 7, which is past the end,
  // so the cycle starts again at 0; a negative number leads there too.
  Grant(player, {cycle.at(next >= 0 && next < std::ssize(cycle) ? size_t(next) : 0)});
  return ok;
}

schema::THalloweenRewardAdvResponseCode ClaimSeasonalAdReward(Player& player) {
  using enum schema::THalloweenRewardAdvResponseCode;
  if (!JoinMainPhase(player)) return no_event;
  int32_t last = std::exchange(SeasonalInfo(player).lastAdvRewardTimestampSec.Edit(), player.timestamp);
  if (player.timestamp - last < SeasonalSettings(player).advRewardTimeSec) return not_yet;
  Grant(player, SeasonalSettings(player).advReward);
  CountForTasks(player, schema::TDailyTaskType::watch_ad);
  return ok;
}

schema::ShopItem TokenItemNow(Player& player, const schema::THalloweenShopItem& item) {
  // `discountPerDay` is one number for all items, but its use is counted for each item. With 2 a
  // day and 1 used, 1 is left.
  int32_t discounts = item.discountPrice > 0 ? SeasonalSettings(player).discountPerDay -
                                                   SeasonalInfo(player).discountUsed[*item.id]
                                             : 0;
  // The list and the purchase both take their price from here, so they agree. If more was used
  // than the settings now allow, the negative difference is shown as 0 and the full price holds.
  return {.id = item.id,
          .dropItemsIds = item.rewards,
          .amountItems = std::max(discounts, 0),
          .priceGold = discounts > 0 ? item.discountPrice : item.vaziruruPrice};
}

void GetTokenShop(Player& player, schema::THalloweenShopGetItemsResponse& reply) {
  reply.items.Edit();
  if (!JoinMainPhase(player)) return;
  for (const auto& item : player.prefabs.halloweenShop) AddRow(reply.items, TokenItemNow(player, *item));
}

schema::TBuyResult BuyTokens(Player& player, const schema::THalloweenShopBuyRequest& request) {
  using enum schema::TBuyResult;
  auto item = FindRecord(player.prefabs.halloweenShop, &schema::THalloweenShopItem::id, request.itemId);
  if (!item || !JoinMainPhase(player)) return no_item;
  // Taken once, before the count goes up: `amountItems` is above 0 exactly when the discount price
  // is the one charged.
  schema::ShopItem offer = TokenItemNow(player, *item);
  if (!Charge(player, {Amount(schema::TCashType::Coin, offer.priceGold)})) return not_enough_funds;
  if (offer.amountItems > 0) SeasonalInfo(player).discountUsed.Edit()[item->id]++;
  Grant(player, item->rewards);
  return ok;
}

// Purchases complete their deposits at once, so this only has to make sure that the state is this run's.
void CheckSeasonalInvestment(Player& player) { JoinMainPhase(player); }

schema::THalloweenRewardTaskResponseCode ClaimDeposit(Player& player,
                                                      const schema::THalloweenRewardTaskRequest& request) {
  using enum schema::THalloweenRewardTaskResponseCode;
  std::optional<int32_t> firstDay = JoinMainPhase(player);
  // The table goes by the days of the run: if it began on the 10th, the 12th has index 2. Outside
  // the main phase, or for a day beyond the table, there is no row and the claim is refused.
  auto row =
      firstDay ? At(*player.prefabs.halloweenTaskRewards, EventDayIndex(*firstDay, request.day)) : nullptr;
  auto& deposit = EntryFor(EntryFor(SeasonalInfo(player).investments, *request.day).tasks, *request.type);
  if (!row || !deposit.completed) return not_completed;
  if (std::exchange(deposit.rewarded.Edit(), true)) return reward_already_taken;
  // A day's row holds both rewards, and a type other than big gets the small one.
  Grant(player, request.type == THalloweenDailyTaskType::big ? row->big : row->small, request.carForUVP);
  return ok;
}

schema::THalloweenRewardInvestmentResponseCode ClaimDepositMilestone(
    Player& player, const schema::THalloweenRewardInvestmentRequest& request) {
  using enum schema::THalloweenRewardInvestmentResponseCode;
  auto row =
      FindRecord(player.prefabs.halloweenInvestmentTasks, &schema::THalloweenInvestmentTask::id, request.id);
  // Unlike a single day's deposit, this can be claimed in the shop phase too, so
  // MailSeasonalBonuses waits for the end of that phase.
  if (!row || !IsInEitherPhase(player)) return wrong_id;
  int completedDays = 0;
  // Days needn't follow each other: with a `count` of 3, days 1, 2 and 4 are enough.
  for (const auto& [date, day] : SeasonalInfo(player).investments)
    completedDays += EntryFor(day->tasks, *row->type).completed;
  if (completedDays < row->count) return not_completed;
  if (!AddOnce(SeasonalInfo(player).investmentsRewardReceived.Edit(), *row->id)) return already_received;
  Grant(player, row->rewards, request.carForUVP);
  return ok;
}

// The days' deposits end with the main phase, and what several days earn with the shop phase.
void MailSeasonalBonuses(Player& player) {
  // The run that the deposits belong to. FirstDayOfRun gives none once the main phase is over, so
  // the dates below can be placed only from this day.
  const int32_t firstDay = player.ledger.globalEventRuns[schema::GlobalEvent::halloween2019];
  if (FirstDayOfRun(player, schema::GlobalEvent::halloween2019) == firstDay) return;
  Items bonuses;
  std::map<THalloweenDailyTaskType, int> completedDays;
  for (const auto& [date, day] : SeasonalInfo(player).investments) {
    auto row = At(*player.prefabs.halloweenTaskRewards, EventDayIndex(firstDay, date));
    for (const auto& [type, deposit] : day->tasks) {
      if (!row || !deposit->completed) continue;
      // Counted before `rewarded` is tested, since a day that was already paid still counts
      // towards the rewards for several days.
      completedDays[type]++;
      if (!std::exchange(deposit->rewarded.Edit(), true))
        std::ranges::copy(type == THalloweenDailyTaskType::big ? *row->big : *row->small,
                          std::back_inserter(bonuses));
    }
  }
  if (!FirstDayOfRun(player, schema::GlobalEvent::halloween2019Shop))
    for (const auto& row : player.prefabs.halloweenInvestmentTasks)
      if (completedDays[row->type] >= row->count &&
          AddOnce(SeasonalInfo(player).investmentsRewardReceived.Edit(), *row->id))
        std::ranges::copy(*row->rewards, std::back_inserter(bonuses));
  MailUnclaimed(player, bonuses, "EventBonuses");
}

// The full lines of a card whose day is over. The game shows it no longer.
void MailSeasonalBingo(Player& player) {
  THalloweenInfo& info = SeasonalInfo(player);
  // `modified` tells when the card was drawn. Today's card can still be claimed, so it is left
  // alone.
  if (info.bingoRewards.empty() || DayOf(info.modified) >= player.today) return;
  const schema::ClientProfile client = player.call.accounts.LoadClientHalf(player.id);
  const std::vector<int32_t> finished =
      FinishedCells(client.halloweenBingoTasks, client.halloweenBingoTasksTimeUpdate, DayOf(info.modified),
                    player.prefabs.halloweenBingoTasks);
  Items rewards;
  for (const auto& line : player.prefabs.halloweenBingoRewardCells) {
    const auto reward =
        FindRecord(info.bingoRewards, &schema::THalloweenBingoReward::rewardType, line->reward);
    if (reward && std::ranges::includes(finished, *line->cells) &&
        AddOnce(info.receivedBingoRewards.Edit(), *line->reward))
      rewards.push_back(reward->reward);
  }
  MailUnclaimed(player, rewards, "Bingo");
}

schema::TConvertCashCode ConvertSeasonalCash(Player& player, schema::TConvertCashResponse& reply) {
  using enum THalloweenCurrency;
  if (IsInEitherPhase(player)) return schema::TConvertCashCode::event_not_passed;
  const schema::THalloweenSettings& settings = SeasonalSettings(player);
  double gears = 0;
  for (auto [currency, rate] : {std::pair(candy, *settings.rateCandyToSoft),
                                {pumpkinCandy, settings.ratePumpkinCandyToSoft},
                                {ghostCandy, settings.rateGhostCandyToSoft},
                                {pumpkinTicket, settings.ratePumpkinTicketsToSoft},
                                {ghostTicket, settings.rateGhostTicketsToSoft}}) {
    int32_t balance = SeasonalInfo(player).cash[currency];
    // Only what could be charged is counted. The balance is then gone, so converting again adds
    // nothing for it.
    if (Charge(player, {Amount(currency, balance)})) gears += rate * balance;
  }
  // Rounded once, over the sum: two balances of 1 at a rate of 0.3 make 0.6 and so 1 Gear, where
  // rounding each would give 0.
  reply.softReceived = CapAmount(std::llrint(gears));
  Grant(player, {Amount(schema::TCashType::Gear, reply.softReceived)});
  return schema::TConvertCashCode::success;
}

// halloween_status shares its function with the daily roll-over, which works because the renewal
// in it happens only once a day.
[[maybe_unused]] const bool seasonalEventCalls[] = {
    Answer<TRpcMethod::halloween_status, RenewSeasonalEvent>(),
    Answer<TRpcMethod::halloween_draw_roulette, DrawSeasonalRoulette>(),
    Answer<TRpcMethod::halloween_bingo, ClaimSeasonalBingo>(),
    Answer<TRpcMethod::halloween_get_daily_reward, ClaimSeasonalDailyReward>(),
    Answer<TRpcMethod::halloween_reward_adv, ClaimSeasonalAdReward>(),
    Answer<TRpcMethod::halloween_shop_get_items, GetTokenShop>(),
    Answer<TRpcMethod::halloween_shop_buy, BuyTokens>(),
    Answer<TRpcMethod::halloween_check_investment, CheckSeasonalInvestment>(),
    Answer<TRpcMethod::halloween_reward_task, ClaimDeposit>(),
    Answer<TRpcMethod::halloween_reward_investment, ClaimDepositMilestone>(),
    Answer<TRpcMethod::halloween_convert_cash, ConvertSeasonalCash>(),
};

}  // namespace

std::optional<schema::TBuyResult> BuyInSeasonalBazaar(Player& player,
                                                      const schema::TBuyFundsRequest& request) {
  auto offer =
      FindRecord(player.prefabs.halloweenBazaarItems, &schema::THalloweenBazaarItem::id, request.shopItemId);
  // No value means that the id isn't this bazaar's; no_item below means that it is, but can't be
  // bought now or in that number.
  if (!offer) return std::nullopt;
  if (request.count != 1 || !IsInEitherPhase(player)) return schema::TBuyResult::no_item;
  return BuyInBazaar(player,
                     {offer->id, offer->items, {Amount(*offer->currency, offer->cost)}, offer->available},
                     request.carForUVP);
}

void InvestInSeasonalEvent(Player& player, int64_t coins) {
  if (!JoinMainPhase(player)) return;
  schema::THalloweenInvestment& day = EntryFor(SeasonalInfo(player).investments, ToDateText(player.now));
  day.vaziruruBought = CapAmount(day.vaziruruBought + coins);
  // Both levels go by the day's sum: with 100 for small and 500 for big, purchases of 60 and 50
  // make 110 and complete only small.
  EntryFor(day.tasks, THalloweenDailyTaskType::small).completed =
      day.vaziruruBought >= SeasonalSettings(player).smallVaziruruCount;
  EntryFor(day.tasks, THalloweenDailyTaskType::big).completed =
      day.vaziruruBought >= SeasonalSettings(player).bigVaziruruCount;
}

// Once a day: new bingo rewards and the discounts. The free draw comes back only with the next run.
void RenewSeasonalEvent(Player& player) {
  // Both mails read the state as the last run or day left it, so they come before IsInEitherPhase,
  // which may reset it, and before the bingo rewards are replaced.
  MailSeasonalBonuses(player);
  MailSeasonalBingo(player);
  // IsInEitherPhase goes first, so that `modified` is read after a possible reset.
  if (!IsInEitherPhase(player) || DayOf(SeasonalInfo(player).modified) >= player.today) return;
  THalloweenInfo& info = SeasonalInfo(player);
  info.modified = player.timestamp;
  info.discountUsed.Edit().clear();
  info.receivedBingoRewards.Edit().clear();
  info.bingoRewards.Edit().clear();
  for (const auto& line : player.prefabs.halloweenBingoRewardCells) {
    auto candidates = FindRecords(player.prefabs.halloweenBingoRewards,
                                  &schema::THalloweenBingoReward::rewardType, line->reward);
    AddRow(info.bingoRewards, DrawByProbability(candidates, player.random));
  }
  // Edit makes a field present even when it is empty, so these stand in the record before anything
  // is stored in them.
  auto present = [](auto&... fields) { (fields.Edit(), ...); };
  present(info.cash, info.freeAttemptUsed, info.pAttempts, info.gAttempts, info.investments,
          info.investmentsRewardReceived);
}

}  // namespace zr
