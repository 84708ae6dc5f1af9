/*
 * Narrows several descriptions of a payment down to an item id and an amount, for which the last
 * overload sends the event. The shop section becomes a source, a currency becomes its name, and a
 * list becomes one call per stacked item. BeforeExpense and that last overload share _freeAndPaid,
 * which holds the cash saved before the request.
 */
#include "services/events/economy/analytic_event_expense.h"

#include "schema/types/economy.h"
#include "services/analytics/common_fields.h"
#include "services/upward/reward_item_facts.h"

namespace zr {

void AnalyticEventExpense::BeforeExpense() {
  if (Instance()) Instance()->_freeAndPaid.SaveCash();
}

void AnalyticEventExpense::Expense(ShopSection section, const std::string& sourceId,
                                   schema::TCashType currency, int amount) {
  // A section without a row here sends nothing, so a new one that is paid with game currency needs
  // a row. The two names may differ: Vaziruru is reported as shop_sc.
  static constexpr std::pair<ShopSection, SourceType> sources[] = {
      {ShopSection::DailyDeals, SourceType::shop_dailyDeals},
      {ShopSection::Boxes, SourceType::shop_boxes},
      {ShopSection::Tickets, SourceType::shop_tickets},
      {ShopSection::Vaziruru, SourceType::shop_sc},
      {ShopSection::Tokens, SourceType::shop_token},
      {ShopSection::SeasonPassLevels, SourceType::season_road},
      {ShopSection::Skins, SourceType::shop_skins}};
  for (const auto& [known, source] : sources)
    if (known == section) Expense(source, sourceId, currency, amount);
}

void AnalyticEventExpense::Expense(SourceType source, const std::string& sourceId, schema::TCashType currency,
                                   int amount) {
  // The name of the currency serves as the item id, so currencies and materials take the same path
  // from here on.
  Expense(source, sourceId, ToText(currency), amount);
}

void AnalyticEventExpense::Expense(SourceType source, const std::string& sourceId,
                                   const schema::TFund& price) {
  // An empty price has no first element to read, yet it is still reported, with the amount 0.
  if (price.values.empty()) return Expense(source, sourceId, "", 0);
  const auto& [currency, amount] = *price.values.begin();
  Expense(source, sourceId, currency, static_cast<int>(amount));
}

void AnalyticEventExpense::Expense(SourceType source, const std::string& sourceId,
                                   const std::vector<std::string>& items) {
  if (!Instance()) return;
  for (const RewardItemFacts::Item& item : StackRewardItems(items))
    Expense(source, sourceId, item.name, item.count);
}

void AnalyticEventExpense::Expense(SourceType source, const std::string& sourceId, const std::string& itemId,
                                   int amount) {
  if (!Instance()) return;
  // The event is built from nothing on each call; what lasts from before the request is the cash
  // in _freeAndPaid.
  Json event;
  FillFreeAndPaidBalances(event);
  Instance()->_freeAndPaid.FillAmountExpense(event, itemId, amount);
  UpdateFrom(event,
             {{"source", ToText(source)},
              {"source_id", sourceId},
              {"item_type", ToText(Upward<RewardItemFacts>::Get().GetOneDropItemInfo(itemId).expenseType)},
              {"item", itemId}});
  Analytics::LogEvent("expense", event);
}

template struct Registered<AnalyticEventExpense>;

}  // namespace zr
