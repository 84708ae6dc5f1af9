/*
 * Turns game values into the flat fields of analytics events and passes finished events on to
 * AnalyticsService. The Fill methods write the player's state into an event that the caller owns.
 * Some work in pairs over time: FillCurrencyData notes the balances at the start, and
 * FillCurrencyObtainedData, called later on the same event, works out the change from them.
 */
#include "services/analytics/analytics.h"

#include <numeric>
#include <set>

#include "foundation/containers/lists.h"
#include "schema/types/collections.h"
#include "schema/types/economy.h"
#include "schema/types/lootboxes.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "server/profile/subscription_state.h"
#include "services/analytics/analytics_service.h"
#include "services/analytics/special_currency.h"
#include "services/attribution/attribution_service.h"
#include "services/upward/reward_item_facts.h"

namespace zr {

void Analytics::LogEvent(std::string_view name, const Json& values, bool isDebug) {
  AnalyticsService::LogEvent(name, values, isDebug);
}

void Analytics::TutorialsComplete() { AttributionService::TrackRichEvent("TutorialsComplete"); }

// --- values ---

std::string Analytics::GetCorrectCurrency(std::string_view name) {
  return std::string(name == "Coin" ? "hard_currency" : name == "Gear" ? "soft_currency" : name);
}

std::string Analytics::GetCorrectSpecialCurrency(std::string_view name) {
  return AnalyticSupportSpecialCurrency::GetCorrectSpecialCurrency(name);
}

// Both texts keep the order of price.values, so the nth name belongs to the nth amount: 10 Coin
// and 200 Gear give "hard_currency, soft_currency" and "10, 200". An empty price gives two empty
// texts.
std::pair<std::string, std::string> Analytics::FundToTupleString(const schema::TFund& price) {
  std::vector<std::string> names;
  std::vector<int64_t> amounts;
  for (const auto& [type, amount] : price.values) {
    names.push_back(GetCorrectCurrency(ToText(type)));
    amounts.push_back(amount);
  }
  return {Join(names, ", "), Join(amounts, ", ")};
}

std::string Analytics::JsonArray(const NamedCounts& counts, std::string_view nameKey,
                                 std::string_view countKey) {
  Json::Array records;
  for (const auto& [name, count] : counts)
    records.push_back(Json::Object{{std::string(nameKey), name}, {std::string(countKey), count}});
  return JsonArray(std::move(records));
}

std::string Analytics::JsonDictionary(const NamedCounts& counts) {
  return Json(Json::Object(counts.begin(), counts.end())).Write();
}

// Texts appear without quotes or escapes and other values as JSON, as in {[name]=start,
// [level]=3}, so the result can't be parsed back.
std::string Analytics::ToStringExt(const Json& values) {
  std::vector<std::string> entries;
  for (const auto& [key, value] : values.Members())
    entries.push_back(Format("[{0}]={1}", key, value.IsText() ? value.AsText() : value.Write()));
  return "{" + Join(entries, ", ") + "}";
}

std::string Analytics::FormatDate(const std::tm& date, const char* strftimePattern) {
  // Room for 63 characters and the terminator; for a longer result strftime returns 0 and the text
  // is empty.
  std::array<char, 64> text;
  return {text.data(), std::strftime(text.data(), text.size(), strftimePattern, &date)};
}

// The detour through text keeps the short form: 0.1f widened directly would be sent as
// 0.10000000149011612.
double Analytics::Float(float value) { return ParseNumber(ToText(value)).value_or(0); }
double Analytics::Round2(double value) { return std::nearbyint(value * 100) / 100; }

// For {1, 2, 3} the total is 6 and the running sums are 1, 3 and 6; 3 is not above 3, so the
// result is index 2, the upper of the two middle entries. An empty or all-zero histogram gives 0,
// which can't be told from a median at index 0.
int Analytics::GetMedian(std::span<const int> histogram) {
  const int64_t total = std::accumulate(histogram.begin(), histogram.end(), int64_t(0));
  int64_t sum = 0;
  for (size_t i = 0; i < histogram.size(); i++) {
    sum += histogram[i];
    if (sum > total / 2) return static_cast<int>(i);
  }
  return 0;
}

// --- the player ---

std::string Analytics::PlayerTag() {
  return Profile::Instance() ? *Profile::Instance()->profile.playerTag : "";
}
// A player who has never reached the game server has no tickets to ask about.
int Analytics::Tickets() {
  return Profile::Instance() && Profile::Server().clientValues ? Profile::Instance()->Tickets().Current() : 0;
}

int Analytics::GetCarModelsNum() {
  std::set<schema::CarModel> models;
  if (const Ref<Profile> profile = Profile::Instance())
    for (const Profile::CarPtr& car : profile->CarList()) models.insert(car->ModelId());
  return static_cast<int>(models.size());
}

std::shared_ptr<OwnedCar> Analytics::SelectedCar() {
  return Profile::Instance() ? Profile::Instance()->Fleets().CurrentFleet().CurrentCar() : nullptr;
}

NamedCounts Analytics::CarElements() {
  NamedCounts parts;
  for (const auto& [model, count] : Profile::Server().upgradeModelParts) parts[ToText(model)] = count;
  return parts;
}

// --- fields ---

void Analytics::FillCurrencyData(Json& event) {
  event.Set("hc_owned", Profile::Coins());
  event.Set("sc_owned", Profile::Gears());
  event.Set("tickets_owned", Tickets());
}

// Reports the net change: with hc_owned at 100 and 70 coins now, hc_obtained is 0 and hc_spent is
// 30, even if coins were also earned in between. A currency without its "_owned" field is skipped.
void Analytics::FillCurrencyObtainedData(Json& event) {
  auto fill = [&event](const std::string& currency, int balance) {
    if (!event.Has(currency + "_owned")) return;
    const int64_t change = balance - event[currency + "_owned"].AsInteger();
    event.Set(currency + "_obtained", std::max<int64_t>(change, 0));
    event.Set(currency + "_spent", std::max<int64_t>(-change, 0));
  };
  fill("hc", Profile::Coins());
  fill("sc", Profile::Gears());
}

void Analytics::FillSelectedCarData(Json& event) {
  const Profile::CarPtr car = SelectedCar();
  if (!car) return;
  event.Set("car_id", car->id);
  event.Set("car_type", ToText(car->data->carClass));
  // The enum counts from 0, the event from 1.
  event.Set("car_tier", static_cast<int>(car->data->tier) + 1);
  event.Set("stars", car->Stars());
  event.Set("car_level", car->Level());
}

void Analytics::FillLootboxStatusData(Json& event) {
  constexpr int slotsNumber = 5;
  int available = 0;
  for (int i = 0; i < slotsNumber; i++) {
    const auto slot = At(*Profile::Server().lootboxInventory->slots, i);
    // A missing slot counts as available, just like one without a type.
    available += !slot || slot->type.empty();
  }
  event.Set("box_slots_available", available);
  event.Set("has_subscription", SubscriptionState::IsActive() ? 1 : 0);
}

void Analytics::FillPlayerProgressData(Json& event) {
  event.Set("trophies", Profile::GetCashByType(schema::TCashType::LeagueTrophies));
  event.Set("profile_level", *Profile::Server().level);
}

// Needs the earlier points in coiler_points_current and does nothing without them. From 120 to 150
// gives 30; a fall gives 0.
void Analytics::FillPlayerCollectionProgressObtainedData(Json& event) {
  if (!event.Has("coiler_points_current")) return;
  const int points = Profile::Server().collectionProgress->collectorData->points;
  event.Set("coiler_points_obtained",
            std::max<int64_t>(points - event["coiler_points_current"].AsInteger(), 0));
}

void Analytics::FillCarElementsData(Json& event) {
  event.Set("car_element_owned", JsonDictionary(CarElements()));
}

// The readers of this field expect the space before the brace.
void Analytics::FillCarElementsObtained(Json& event, const NamedCounts& parts) {
  event.Set("car_element_obtained_list", R"({"elements_array":)" + JsonArray(parts, "part", "qty") + " }");
}

// A reward that is not an upgrade part leaves the event as it was.
void Analytics::FillCarElementsFromRewardId(Json& event, const std::string& rewardItem) {
  const RewardItemFacts::Item item = Upward<RewardItemFacts>::Get().GetOneDropItemInfo(rewardItem);
  if (item.dropType == DropType::UpgradePart) FillCarElementsObtained(event, {{item.id, item.count}});
}

// Writes the same keys as FillCurrencyObtainedData, but from the reward's content and not from
// balances; the "_spent" fields stay untouched.
void Analytics::FillCurrencyFromRewardId(Json& event, const std::string& rewardItem) {
  const Currencies drop = Upward<RewardItemFacts>::Get().GetCurrencyDrop({rewardItem});
  event.Set("hc_obtained", drop.vaziruru);
  event.Set("sc_obtained", drop.glintgold);
}

}  // namespace zr
