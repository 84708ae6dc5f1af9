/*
 * Turns different kinds of gain into the same four things: a type, a source text, a source id and
 * a list of item strings. The public methods choose these and end in Log, which sends one event
 * per stacked item. A source text comes either from SourceType or from the shop section, through
 * the two IncomeSourceText overloads. BeforeIncome saves the cash in _freeAndPaid, which Log uses
 * again to fill in the amounts, so it belongs before the request.
 */
#include "services/events/economy/analytic_event_income.h"

#include "foundation/text/reward_strings.h"
#include "foundation/text/text.h"
#include "platform/core/log.h"
#include "schema/enumerations/offers.h"
#include "schema/types/campaign_calls.h"
#include "schema/types/common.h"
#include "services/upward/reward_item_facts.h"

namespace zr {

namespace {

// Two types are spelled out because lower case alone would not put an underscore between their
// words; the others, such as Reward, need just that.
std::string IncomeTypeText(AnalyticEventIncome::EventType type) {
  if (type == AnalyticEventIncome::EventType::IngamePurchase) return "ingame_purchase";
  return type == AnalyticEventIncome::EventType::OfferReward ? "offer_reward" : ToLower(ToText(type));
}

std::string IncomeSourceText(AnalyticEventIncome::SourceType source) {
  // Indexed by the value of SourceType, so the order must follow the enum and a new member needs a
  // text at the same place: ShopVaziruru is 3 and gives "shop_hc". at() throws for a value past
  // the end.
  constexpr std::array texts = {
      "undefined",       "shop_offer",  "shop_boxes", "shop_hc", "season_road",
      "season_task",     "season_pass", "tutorial",   "news",    "chapter_task_completed",
      "shop_dailyDeals", "ad_rv"};
  return texts.at(static_cast<size_t>(source));
}

std::string IncomeSourceText(ShopSection section) {
  using Source = AnalyticEventIncome::SourceType;
  switch (section) {
    case ShopSection::Offer: return IncomeSourceText(Source::ShopOffer);
    case ShopSection::Boxes: return IncomeSourceText(Source::ShopBoxes);
    case ShopSection::Vaziruru: return IncomeSourceText(Source::ShopVaziruru);
    case ShopSection::SeasonPass: return IncomeSourceText(Source::SeasonPass);
    // Sections without a case go out under the text of the enum member itself.
    default: return ToText(section);
  }
}

}  // namespace

void AnalyticEventIncome::BeforeIncome() {
  if (Instance()) Instance()->_freeAndPaid.SaveCash();
}

void AnalyticEventIncome::LogOnIncome(EventType type, SourceType source, const std::string& sourceId,
                                      const Items& items) {
  Log(type, IncomeSourceText(source), sourceId, items);
}

void AnalyticEventIncome::LogOnReward(SourceType source, const std::string& sourceId, const Items& items) {
  LogOnIncome(EventType::Reward, source, sourceId, items);
}

void AnalyticEventIncome::LogOnTutorial(const std::string& sourceId, const Items& items) {
  LogOnReward(SourceType::Tutorial, sourceId, items);
}

void AnalyticEventIncome::LogOnSeasonTaskReward(const std::string& taskId, const Items& items) {
  LogOnReward(SourceType::SeasonTask, taskId, items);
}

void AnalyticEventIncome::LogOnSeasonRoadReward(int level, bool isPremium, const Items& items) {
  // Level 7 of the premium road gives "season_road_paid_7", and of the free one
  // "season_road_free_7".
  LogOnReward(SourceType::SeasonRoad, Format("season_road_{0}_{1}", isPremium ? "paid" : "free", level),
              items);
}

void AnalyticEventIncome::LogOnSeasonUpdateExp(int experience, schema::TSeasonProgressUpdateEventType type,
                                               const std::string&, bool isPaid) {
  // The experience is written as a reward item string, so that it passes through Log like other
  // items. Progress other than LevelUp is sent with an undefined type and source, an unpaid
  // LevelUp as a purchase from the season pass, and a paid LevelUp not at all.
  const Items items = {ComposeIdCountString(ToText(schema::TCashType::SeasonExp), experience)};
  if (type != schema::TSeasonProgressUpdateEventType::LevelUp)
    LogOnIncome(EventType::Undefined, SourceType::Undefined, "undefined", items);
  else if (!isPaid)
    LogOnIncome(EventType::IngamePurchase, SourceType::SeasonPass, "level_up", items);
}

void AnalyticEventIncome::LogOnOfferReward(ShopSection section, const std::string& productId,
                                           const Items& items) {
  Log(EventType::OfferReward, IncomeSourceText(section), productId, items);
}

void AnalyticEventIncome::LogOnEndRace(const schema::TCampaignRaceResultResponse& response) {
  // The bonus is credited to the offer that brought it, with its product as the source id. A
  // player who has not bought that offer causes no event.
  if (const auto product =
          Upward<ProgressFacts>::Get().PurchasedOfferProduct(schema::TOfferType::grow_invest_pack))
    LogOnOfferReward(ShopSection::Offer, *product, response.bonusGrowInvestRewards);
}

void AnalyticEventIncome::LogOnPurchase(ShopSection section, const std::string& productId, const Items& items,
                                        int count) {
  // From a count of 2 on, the count becomes part of the source id. The items are not multiplied by
  // it, so they must already be those of the whole purchase.
  Log(EventType::IngamePurchase, IncomeSourceText(section),
      count < 2 ? productId : ComposeIdCountString(productId, count), items);
}

void AnalyticEventIncome::LogOnPurchase(ShopSection section, const std::string& productId,
                                        const std::vector<std::shared_ptr<schema::TItems>>& drops,
                                        int count) {
  Items items;
  // Null drops are skipped. The rest are joined into one list before logging, so that Log stacks
  // the items of the whole purchase and not those of each drop.
  for (const auto& drop : drops)
    if (drop) items.insert(items.end(), drop->ids.begin(), drop->ids.end());
  LogOnPurchase(section, productId, items, count);
}

void AnalyticEventIncome::Log(EventType type, const std::string& source, const std::string& sourceId,
                              const Items& items) {
  if (!Instance()) return;
  if (items.empty())
    return LogInfo("Skip log purchase income event '{0}' with source '{1}' id '{2}' for empty gainItems",
                   IncomeTypeText(type), source, sourceId);
  for (const RewardItemFacts::Item& item : StackRewardItems(items)) {
    // Made anew for each item, so no field of one carries over to the next.
    Json fields;
    // The amounts are looked up by the item's id, while the event names it by item.name.
    Instance()->_freeAndPaid.FillAmountIncome(fields, item.id, item.count);
    UpdateFrom(fields, {{"type", IncomeTypeText(type)},
                        {"source", source},
                        {"source_id", sourceId},
                        {"item_type", ToText(item.dropType)},
                        {"item", item.name},
                        {"amount", item.count}});
    LogAtOnce("income", fields.Members());
  }
}

template struct Registered<AnalyticEventIncome>;

}  // namespace zr
