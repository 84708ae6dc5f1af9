/*
 * Keeps one list of deals in the player's state and serves every purchase from it. RenewDailyDeals
 * compares the day of the list's timestamp with today; when it is older, it first settles the old
 * special deal by mail and then has DrawDailyDeals replace the list. BuyDailyItem finds a deal by
 * its index in that list and marks it as purchased, and the same marks decide whether the special
 * deal has been earned.
 */
#include "gameserver/calls/progress/mail.h"
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/calls/races/races.h"
#include "gameserver/calls/shop/shop.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/garage.h"
#include "gameserver/goods/wallet.h"
#include "schema/types/shop_calls.h"
#include "schema/types/sync.h"
#include "server/rules/currencies.h"

// The deals of the day: one for a video, a few for a price, and a special one for taking all the others.

namespace zr {
namespace {

using schema::TGeneratedDailyItem;
using schema::TRpcMethod;

// Parts are for cars that the player has and that can use them all.
bool IsOfUse(Player& player, const std::string& text) {
  // The whole count must be usable: 50 parts for a car that can take only 40 more are not offered.
  // Anything that isn't parts for a model passes.
  const Item item = player.catalogue.ItemOf(text);
  const auto model = item.As<schema::CarModel>();
  return !item.Is<schema::CarModel>() ||
         (OwnsModel(player, model) && UsableParts(player, model) >= item.count);
}

void DrawDailyDeals(Player& player) {
  Rows<schema::DailyDeal> free, paid;
  for (const auto& deal : player.rules.dailyDeals)
    if (deal->minLevel <= player.Server().level && IsOfUse(player, deal->item))
      (deal->price.empty() ? free : paid).push_back(deal);

  schema::TDailySection section{.updateTimestamp = player.timestamp};
  // The free deal is added first, then the paid ones. Clients buy by index, so this order must not
  // change once the list is stored.
  for (const auto& deals :
       {DrawSome(free, 1, player.random), DrawSome(paid, player.rules.paidDailyDeals, player.random)})
    for (const auto& deal : deals) {
      CashAmount price =
          Currencies::FromItemsList(deal->price, false).TryExtractSingleCurrency().value_or(CashAmount());
      AddRow(section.generatedItems, {.item = deal->item,
                                      .price = schema::TFund{.values = {{price.type, price.amount}}},
                                      .purchased = false});
    }
  // Only this entry has info, which is how the other methods recognise it. The tier is fixed here,
  // so a better car got later in the day doesn't change it.
  AddRow(section.generatedItems,
         {.item = "SpecialDailyDeal",
          .price = schema::TFund{.values = {{schema::TCashType::Coin, 0}}},
          .purchased = false,
          .info = schema::TGeneratedDailyItemInfo{.specialDealCarTier = BestTierOf(player)}});
  player.Server().dailyItems = section;
}

// The tier dates from the draw, but the number of parts follows the player's league at the time of
// the call.
Items SpecialDealParts(const Player& player, const TGeneratedDailyItem& deal) {
  return {PartsOfTier(deal.info->specialDealCarTier, LeagueOf(player).specialDailyDealParts)};
}

// Whoever has taken all other deals has earned the special one.
void MailSpecialDeal(Player& player) {
  // With four ordinary deals, all four must be marked, so that exactly one entry is left and it
  // has info. An empty list, or a special deal already taken, mails nothing.
  const auto left =
      FindRecords(player.Server().dailyItems->generatedItems, &TGeneratedDailyItem::purchased, false);
  if (left.size() == 1 && left.front()->info)
    SendMail(player, {.type = schema::MailType::AdminResourcePack,
                      .items = SpecialDealParts(player, *left.front()),
                      .templateKey = "DailyDeals"});
}

schema::TBuyDailyItemResultCode BuyDailyItem(Player& player, const schema::TBuyDailyItemRequest& request) {
  using enum schema::TBuyDailyItemResultCode;
  const Rows<TGeneratedDailyItem>& deals = player.Server().dailyItems->generatedItems;
  auto deal = At(deals, request.itemIdx);
  if (!deal) return item_not_found;
  // The mark is set before the check below, which looks for any unpurchased deal and would
  // otherwise find the special one itself.
  if (std::exchange(deal->purchased.Edit(), true)) return already_purchased;

  if (deal->info) {
    if (FindRecord(deals, &TGeneratedDailyItem::purchased, false)) return prequisites_not_met;
    const Items parts = SpecialDealParts(player, *deal);
    if (!PartsFit(player.catalogue, parts, request.carModel)) return wrong_car_model;
    Grant(player, parts, request.carModel);
    return ok;
  }
  for (const auto& [cash, amount] : deal->price->values) {
    if (!Charge(player, {Amount(cash, amount)})) return not_enough_money;
    // An amount of zero means that the deal was paid for with a video. The special deal also costs
    // zero but has returned above, so it doesn't count for the task.
    if (amount == 0) CountForTasks(player, schema::TDailyTaskType::watch_ad);
  }
  Grant(player, {deal->item});
  return ok;
}

[[maybe_unused]] const bool dailyDealCalls[] = {
    Answer<TRpcMethod::update_daily_items, RenewDailyDeals>(),
    Answer<TRpcMethod::buy_daily_item, BuyDailyItem>(),
    AnswerDevelopers<TRpcMethod::cheat_update_daily_deals, DrawDailyDeals>(),
};

}  // namespace

void RenewDailyDeals(Player& player) {
  if (DayOf(player.Server().dailyItems->updateTimestamp) >= player.today) return;
  // Must come before the draw, which overwrites the list that this reads.
  MailSpecialDeal(player);
  DrawDailyDeals(player);
}

}  // namespace zr
