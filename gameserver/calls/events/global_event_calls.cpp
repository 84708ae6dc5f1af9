/*
 * Answers the calls of the global events and keeps a player's progress in `geState`. Calls ask
 * RunningState first, which drops what an earlier run left and gives the present entry, and then
 * look up the event's rows in the prefabs; the exchange of cash works only while the event is off.
 * Coin purchases arrive through InvestInGlobalEvents and complete tasks, which the claim calls pay
 * out once. RenewGlobalEvents has to mail what was left unclaimed before RunningState can erase
 * it.
 */
#include <cmath>

#include "gameserver/calls/events/events.h"
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/wallet.h"
#include "schema/enumerations/global_events.h"
#include "schema/types/global_events_calls.h"
#include "schema/types/sync.h"
#include "server/rules/currencies.h"

// Global events: shop and bazaar, roulettes, bingo and investment.

namespace zr {
namespace {

using schema::GlobalEvent;
using schema::TGEInvestmentTask;
using schema::TGEInvestmentTaskRewardResponseCode;
using schema::TGEPriceType;
using schema::TGEShopItem;
using schema::TGEShopSlotType;
using schema::TPlayerEventState;
using schema::TRpcMethod;

// The player's state in the event, or null while the event isn't running.
TPlayerEventState* RunningState(Player& player, GlobalEvent event) {
  // InvestInGlobalEvents goes through all members of the enumeration, so without this test the
  // seasonal event would get an entry in `geState` too.
  if (event == GlobalEvent::halloween2019 || event == GlobalEvent::halloween2019Shop)
    return nullptr;  // the seasonal one
  auto& states = player.Server().geState;
  // JoinRun comes first because it may erase the entry; EntryFor then gives the new one.
  return JoinRun(player, event, [&] { states.Edit().erase(event); }) ? &EntryFor(states, event) : nullptr;
}

template <class Row>
Rows<Row> OfEvent(const schema::Field<Rows<Row>>& rows, GlobalEvent event) {
  return FindRecords(rows, &Row::event, event);
}

// --- shop ---

int32_t DiscountsLeft(const TPlayerEventState& state, const TGEShopItem& item) {
  // With 3 discounts a day and 1 used, 2 are left. If the table's amount falls to 2 when 3 are
  // already used, the difference is -1 and the result 0.
  return std::max(item.discountDailyAmount - state.discountUsed[*item.id], 0);
}

int32_t PriceNow(const TPlayerEventState& state, const TGEShopItem& item) {
  return DiscountsLeft(state, item) > 0 ? *item.discountPrice : *item.price;
}

// Divides the event's rows between two calls: ge_reward hands out those for which this is true,
// and ge_buy refuses them.
bool IsClaimedForFree(const TGEShopItem& item) {
  return item.slot == TGEShopSlotType::DailyReward || item.priceType == TGEPriceType::Advertisement;
}

void GetEventShop(Player& player, const schema::TGEGetShopItemRequest& request,
                  schema::TGEGetShopItemResponse& reply) {
  reply.items.Edit();
  const TPlayerEventState* state = RunningState(player, request.event);
  for (const auto& item : OfEvent(player.prefabs.globalEventShop, request.event))
    if (state && item->slot == TGEShopSlotType::Shop)
      AddRow(reply.items, {.id = item->id,
                           .priceCurrency = item->priceCurrency,
                           .price = PriceNow(*state, *item),
                           .rewards = item->rewards,
                           .commonPriceCurrency = item->commonPriceCurrency,
                           .discountAmountLeft = DiscountsLeft(*state, *item),
                           .priceType = item->priceType});
}

schema::TGEBuyResponseCode BuyEventItem(Player& player, const schema::TGEBuyRequest& request) {
  using enum schema::TGEBuyResponseCode;
  TPlayerEventState* state = RunningState(player, request.event);
  if (!state) return event_not_active;
  auto item =
      FindRecord(OfEvent(player.prefabs.globalEventShop, request.event), &TGEShopItem::id, request.item);
  if (!item || item->slot == TGEShopSlotType::None || IsClaimedForFree(*item)) return no_such_item;
  // The price is fixed before the discount is booked below. With 1 discount left, this purchase
  // pays the discount price and the next one the full price; in the other order this one would
  // already pay in full.
  std::string price = item->priceType == TGEPriceType::EventCurrency
                          ? Amount(*item->priceCurrency, PriceNow(*state, *item))
                          : Amount(*item->commonPriceCurrency, PriceNow(*state, *item));
  if (DiscountsLeft(*state, *item) > 0) state->discountUsed.Edit()[item->id]++;
  schema::TBuyResult result =
      BuyInBazaar(player, {item->id, item->rewards, {price}, item->available}, request.carForUVP);
  return result == schema::TBuyResult::ok                 ? ok
         : result == schema::TBuyResult::not_enough_funds ? not_enough_funds
                                                          : no_such_item;
}

// The daily reward, or the reward for a video.
schema::TGERewardResponseCode ClaimEventReward(Player& player, const schema::TGERewardRequest& request) {
  using enum schema::TGERewardResponseCode;
  TPlayerEventState* state = RunningState(player, request.event);
  if (!state) return no_event;
  auto item =
      FindRecord(OfEvent(player.prefabs.globalEventShop, request.event), &TGEShopItem::id, request.id);
  if (!item || !IsClaimedForFree(*item)) return no_item;
  int32_t last = std::exchange(state->rewardTimestamp.Edit()[item->id], player.timestamp);
  bool isDaily = item->slot == TGEShopSlotType::DailyReward;
  // Such a reward comes back with the new day: claimed at 23:50, it can be claimed again at 00:10,
  // however long `timeoutMinutes` is. Later on the same day the timeout below decides.
  bool renewedByDay =
      isDaily && item->timeoutType == schema::TimeoutType::OnceInTimeSlot && DayOf(last) < player.today;
  if (!renewedByDay && player.timestamp - last < item->timeoutMinutes * 60) return not_ready;
  Grant(player, item->rewards);
  if (!isDaily) CountForTasks(player, schema::TDailyTaskType::watch_ad);
  return ok;
}

// Only after the event's end. The whole balance is exchanged, whatever amount the request names.
schema::TGEBuyResponseCode ExchangeEventCash(Player& player, const schema::TGEExchangeRequest& request) {
  using enum schema::TGEBuyResponseCode;
  auto rate = FindRecord(OfEvent(player.prefabs.globalEventExchange, request.event),
                         &schema::TGEExchangeRate::fromCurrency, request.fromCurrency);
  // While the event runs the exchange is refused. The balance lies in `geCash`, apart from
  // `geState`, so it isn't lost when a new run erases the state.
  if (!rate || FirstDayOfRun(player, request.event)) return no_such_item;
  int64_t balance = player.Server().geCash[*rate->fromCurrency];
  if (balance == 0 || !Charge(player, {Amount(*rate->fromCurrency, balance)})) return not_enough_funds;
  // Rounded to the nearest whole amount: a balance of 7 at a rate of 0.5 makes 3.5 and so 4.
  Grant(player, {Amount(*rate->toCurrency, CapAmount(std::llrint(rate->rate * double(balance))))});
  return ok;
}

// --- roulette ---

// Only the event's first roulette has a free draw, once in 24 hours.
schema::TRouletteDrawCode DrawEventRoulette(Player& player, const schema::TGEDrawRouletteRequest& request,
                                            schema::TGEDrawRouletteResponse& reply) {
  using enum schema::TRouletteDrawCode;
  TPlayerEventState* state = RunningState(player, request.event);
  if (!state) return event_not_active;
  auto roulettes = OfEvent(player.prefabs.globalEventsRoulette, request.event);
  auto settings = FindRecord(roulettes, &schema::TGERouletteSettings::id, request.rouletteId);
  if (!settings) return no_prefab;
  // With `multiDrawAttempts` 10, counts of 1 and 10 pass and 5 doesn't. A free try passes only
  // with 1, so it can't pay for a multi-draw.
  if (request.count != 1 && (request.useFreeTry || request.count != settings->multiDrawAttempts))
    return internal_error;

  schema::TPlayerRouletteState& progress = EntryFor(state->roulette, *settings->id);
  if (request.useFreeTry) {
    // `roulettes` can't be empty here, as `settings` was found in it. Comparing the pointers tells
    // whether it is the first row. The wait runs from the last free draw and doesn't end at
    // midnight.
    if (settings != roulettes.front() ||
        player.timestamp - At(*progress.freeTriesTimestamp, 0) < secondsPerDay)
      return free_attempts_exhausted;
    progress.freeTriesTimestamp = {player.timestamp};
  } else if (!Charge(player, {Amount(*settings->currency, settings->price)}, request.count)) {
    return not_enough_tickets;
  }
  // The values must stand in the order of Roulette's members. The last two refer to the player's
  // own progress, so the counts carry over from one call to the next.
  reply.rewards = SpinRoulette(player,
                               {settings->commonRewards, settings->commonChances, settings->goodRewards,
                                settings->bestRewards, settings->goodAttempts, settings->bestAttempts,
                                progress.attemptsSinceGood, progress.attemptsSinceBest},
                               request.count);
  return success;
}

// --- bingo: only the client counts a card's tasks, so the server limits the claims ---

std::shared_ptr<const schema::TGEBingoReward> FindCellReward(const Player& player, GlobalEvent event,
                                                             const std::string& type) {
  // Rewards of cells and of lines lie in the same table. The prefix keeps a line's type from
  // passing as a cell, which would skip the check of the line's cells.
  if (!type.starts_with("slot_")) return nullptr;
  return FindRecord(OfEvent(player.prefabs.globalEventsBingo, event), &schema::TGEBingoReward::type, type);
}

// Books the reward as claimed and adds what it pays to `goods`.
schema::TGEBingoRewardResponseCode TakeBingoReward(const Player& player, GlobalEvent event,
                                                   schema::TPlayerBingoState& bingo, const std::string& type,
                                                   Items& goods) {
  using enum schema::TGEBingoRewardResponseCode;
  if (auto cell = FindCellReward(player, event, type)) {
    if (bingo.taskRewards[*cell->type] >= cell->maxCount) return already_rewarded;
    bingo.taskRewards.Edit()[cell->type]++;
    std::ranges::copy(*cell->rewards, std::back_inserter(goods));
    return ok;
  }
  auto reward = FindRecord(bingo.generatedRewards, &schema::TPlayerBingoReward::type, type);
  auto line =
      FindRecord(player.prefabs.globalEventsBingoRewardCells, &schema::TGEBingoRewardCells::reward, type);
  if (!reward || !line) return no_such_reward;
  // Each cell must have been claimed in full: for cells 0, 1 and 2, the counts of slot_0, slot_1
  // and slot_2 must all have reached their `maxCount`.
  for (int32_t index : line->cells) {
    auto cell = FindCellReward(player, event, Format("slot_{0}", index));
    if (!cell || bingo.taskRewards[*cell->type] < cell->maxCount) return no_such_reward;
  }
  if (std::exchange(reward->received.Edit(), true)) return already_rewarded;
  std::ranges::copy(*reward->rewards, std::back_inserter(goods));
  return ok;
}

schema::TGEBingoRewardResponseCode ClaimBingoReward(Player& player,
                                                    const schema::TGEBingoRewardRequest& request) {
  using enum schema::TGEBingoRewardResponseCode;
  TPlayerEventState* state = RunningState(player, request.event);
  if (!state) return no_event;
  if (!state->bingo) return no_prefab;
  Items goods;
  const auto code = TakeBingoReward(player, request.event, state->bingo.Edit(), request.type, goods);
  // No test of the code is needed, since TakeBingoReward adds to `goods` only when it returns ok.
  Grant(player, goods);
  return code;
}

// What a card has earned whose day is over. The game shows it no longer.
void MailBingoRewards(Player& player, GlobalEvent event, TPlayerEventState& state) {
  if (!state.bingo || DayOf(state.bingo->timestamp) >= player.today) return;
  schema::TPlayerBingoState& bingo = state.bingo.Edit();
  Items goods;
  // Claims until refused, which pays the rest of a cell: with `maxCount` 3 and 1 claimed, two more
  // are added. It ends because each success raises a count or sets a flag, and these marks also
  // keep a later pass from paying twice.
  auto take = [&](const std::string& type) {
    while (TakeBingoReward(player, event, bingo, type, goods) == schema::TGEBingoRewardResponseCode::ok)
      continue;
  };
  const schema::ClientProfile client = player.call.accounts.LoadClientHalf(player.id);
  for (int32_t cell : FinishedCells(client.GEBingoTasks[event], client.GEBingoTasksTimeUpdate[event],
                                    DayOf(bingo.timestamp), player.prefabs.globalEventsBingoTasks))
    take(Format("slot_{0}", cell));
  // Lines come after the cells, since a line is paid only when its cells are fully claimed, which
  // the loop above may just have done. TakeBingoReward itself refuses the others.
  for (const auto& line : player.prefabs.globalEventsBingoRewardCells) take(line->reward);
  MailUnclaimed(player, goods, "Bingo");
}

// Once a day the cells start again, and each line gets one of the rewards of its type.
schema::TGEUpdateBingoRewardResponseCode UpdateBingo(Player& player,
                                                     const schema::TGEUpdateBingoRewardRequest& request) {
  using enum schema::TGEUpdateBingoRewardResponseCode;
  TPlayerEventState* state = RunningState(player, request.event);
  if (!state) return no_event;
  if (DayOf(state->bingo->timestamp) >= player.today) return ok;
  MailBingoRewards(player, request.event, *state);  // the game may have saved its last tasks since midnight
  // Built apart and stored only at the end, so that a line without candidates returns with the old
  // card still in place.
  schema::TPlayerBingoState bingo{.timestamp = player.timestamp,
                                  .taskRewards = schema::Map<std::string, int32_t>()};
  for (const auto& line : player.prefabs.globalEventsBingoRewardCells) {
    auto candidates = FindRecords(OfEvent(player.prefabs.globalEventsBingo, request.event),
                                  &schema::TGEBingoReward::type, line->reward);
    if (candidates.empty()) return no_prefab;
    AddRow(bingo.generatedRewards, {.type = line->reward,
                                    .rewards = DrawByProbability(candidates, player.random).rewards,
                                    .received = false});
  }
  state->bingo = bingo;
  return ok;
}

// --- investment ---

// A day's row of a task is the one at the day's index in the player's run, among the event's rows with that id.
std::shared_ptr<const TGEInvestmentTask> FindDayTask(const Player& player, GlobalEvent event,
                                                     const std::string& task, const std::string& date) {
  // The rows of an id follow the days of the run: if it began on the 10th, the 12th has index 2
  // and takes the third row.
  auto rows =
      FindRecords(OfEvent(player.prefabs.globalEventsInvestmentTasks, event), &TGEInvestmentTask::id, task);
  // The first day comes from the ledger and not from FirstDayOfRun, so that days of a run that is
  // over can still be looked up for the mail. A text that is no date, or a day past the last row,
  // finds nothing.
  auto row = At(rows, EventDayIndex(player.ledger.globalEventRuns[event], date));
  return row && row->type == schema::TGEInvestmentTaskType::DailyVaziruru ? row : nullptr;
}

// Purchases complete their tasks at once, so this only has to make sure that the state exists.
void CheckEventInvestment(Player& player, const schema::TGECheckInvestmentRequest& request) {
  RunningState(player, request.event);
}

TGEInvestmentTaskRewardResponseCode ClaimInvestmentDay(
    Player& player, const schema::TGEInvestmentDailyTaskRewardRequest& request) {
  using enum TGEInvestmentTaskRewardResponseCode;
  // Joining goes before FindDayTask, which counts from the run in the ledger.
  TPlayerEventState* state = RunningState(player, request.event);
  auto row = FindDayTask(player, request.event, request.task, request.date);
  if (!state || !row) return no_prefab;
  schema::TInvestmentDailyTask& task = EntryFor(EntryFor(state->investments, *request.date).tasks, *row->id);
  if (!task.completed) return not_completed;
  if (std::exchange(task.rewardTaken.Edit(), true)) return already_rewarded;
  Grant(player, row->reward, request.carForUVP);
  return ok;
}

// Days count in any order and with gaps: completed on days 1, 2 and 5 gives 3. Whether a day's own
// reward was taken plays no part.
int CompletedDays(const TPlayerEventState& state, const std::string& task) {
  return int(std::ranges::count_if(
      state.investments, [&](const auto& day) { return *EntryFor(day.second->tasks, task).completed; }));
}

TGEInvestmentTaskRewardResponseCode ClaimInvestmentChain(Player& player,
                                                         const schema::TGEInvestmentRewardRequest& request) {
  using enum TGEInvestmentTaskRewardResponseCode;
  TPlayerEventState* state = RunningState(player, request.event);
  auto row = FindRecord(OfEvent(player.prefabs.globalEventsInvestmentTasks, request.event),
                        &TGEInvestmentTask::id, request.task);
  if (!state || !row || row->type != schema::TGEInvestmentTaskType::MultiDailyTasks) return no_prefab;
  // `dailyTaskId` names the daily task whose days are counted. With a `count` of 5, four completed
  // days are refused.
  if (CompletedDays(*state, row->dailyTaskId) < row->count) return not_completed;
  if (!AddOnce(state->investmentRewards.Edit(), *row->id)) return already_rewarded;
  Grant(player, row->reward, request.carForUVP);
  return ok;
}

// Of a run that is over.
void MailEventBonuses(Player& player, GlobalEvent event, TPlayerEventState& state) {
  // While the ledger's run is the present one, the player can still claim. An event that is over
  // has no first day and a new run has another, so both go on to the mail.
  if (FirstDayOfRun(player, event) == player.ledger.globalEventRuns[event]) return;
  // The last condition below sets the flag, so it must stay last: a day that wasn't completed must
  // not be marked as taken. The state outlives its run until the next is joined, and the marks
  // keep later roll-overs from mailing the same again.
  Items bonuses;
  for (const auto& [date, day] : state.investments)
    for (const auto& [id, task] : day->tasks)
      if (auto row = FindDayTask(player, event, id, date);
          row && task->completed && !std::exchange(task->rewardTaken.Edit(), true))
        std::ranges::copy(*row->reward, std::back_inserter(bonuses));
  for (const auto& row : OfEvent(player.prefabs.globalEventsInvestmentTasks, event))
    if (row->type == schema::TGEInvestmentTaskType::MultiDailyTasks &&
        CompletedDays(state, row->dailyTaskId) >= row->count &&
        AddOnce(state.investmentRewards.Edit(), *row->id))
      std::ranges::copy(*row->reward, std::back_inserter(bonuses));
  MailUnclaimed(player, bonuses, "EventBonuses");
}

void CheatCompleteInvestmentDay(Player& player, const schema::TGEInvestmentDailyTaskRewardRequest& request) {
  TPlayerEventState* state = RunningState(player, request.event);
  auto row = FindDayTask(player, request.event, request.task, request.date);
  if (!state || !row) throw Refusal("No such task");
  schema::TInvestmentDailyState& day = EntryFor(state->investments, *request.date);
  // Raised to the target but not lowered: with a target of 100, 30 becomes 100 and 300 stays 300.
  // The reward still has to be claimed.
  day.vaziruruBought = std::max(*day.vaziruruBought, *row->count);
  EntryFor(day.tasks, *row->id).completed = true;
}

// The array exists so that its initializers run at program start, each tying a method to its
// function.
[[maybe_unused]] const bool globalEventCalls[] = {
    Answer<TRpcMethod::ge_get_shop_item, GetEventShop>(),
    Answer<TRpcMethod::ge_buy, BuyEventItem>(),
    Answer<TRpcMethod::ge_reward, ClaimEventReward>(),
    Answer<TRpcMethod::ge_exchange, ExchangeEventCash>(),
    Answer<TRpcMethod::ge_draw_roulette, DrawEventRoulette>(),
    Answer<TRpcMethod::ge_update_bingo_rewards, UpdateBingo>(),
    Answer<TRpcMethod::ge_bingo_reward, ClaimBingoReward>(),
    Answer<TRpcMethod::ge_check_investment, CheckEventInvestment>(),
    Answer<TRpcMethod::ge_investment_daily_task_reward, ClaimInvestmentDay>(),
    Answer<TRpcMethod::ge_investment_reward, ClaimInvestmentChain>(),
    AnswerDevelopers<TRpcMethod::ge_cheat_complete_daily_task, CheatCompleteInvestmentDay>(),
};

}  // namespace

void InvestInGlobalEvents(Player& player, int64_t coins) {
  std::string date = ToDateText(player.now);
  for (const EnumInfo::Member& member : EnumOf<GlobalEvent>().Members()) {
    auto event = GlobalEvent(member.value);
    TPlayerEventState* state = RunningState(player, event);
    if (!state) continue;
    schema::TInvestmentDailyState& day = EntryFor(state->investments, date);
    day.vaziruruBought = CapAmount(day.vaziruruBought + coins);
    day.tasks.Edit();  // The client expects the map also before a target is reached.
    // FindDayTask gives the row that counts today for an id in this event, and comparing pointers
    // skips that id's other days. With targets of 100 and 500, purchases of 60 and 50 make 110 and
    // complete only the first.
    for (const auto& row : player.prefabs.globalEventsInvestmentTasks)
      if (row == FindDayTask(player, event, row->id, date) && day.vaziruruBought >= row->count)
        EntryFor(day.tasks, *row->id).completed = true;
  }
}

void RenewGlobalEvents(Player& player) {
  player.ledger.bazaarPurchasesToday.Clear();
  // The mail goes out before the loop below, where RunningState erases states of earlier runs.
  // Nothing called here may add or erase entries of `geState`, as the loop is walking through it.
  for (const auto& [event, state] : player.Server().geState) {
    MailBingoRewards(player, event, *state);
    MailEventBonuses(player, event, *state);
  }
  for (const auto& row : player.prefabs.globalEvents)
    if (TPlayerEventState* state = RunningState(player, row->eventId)) state->discountUsed.Edit().clear();
}

}  // namespace zr
