/*
 * Reports a reward by comparing the player's state before and after it arrives. Before opens a
 * pending event under a key, fills in belongings and screen, and takes snapshots in that key's
 * cache; PickUp later takes the event back, adds the differences and sends it. The public entries
 * mostly choose the key, the content type and the extra fields for these two. Both calls of a pair
 * must use the same key, and the snapshot has to be taken before the reward changes the profile.
 * Pick-ups that can overlap have keys of their own, while the others share the default one.
 */
#include "services/events/progress/analytic_event_content_unlock.h"

#include "foundation/containers/lists.h"
#include "platform/core/log.h"
#include "schema/types/analytics.h"
#include "schema/types/lootboxes.h"
#include "schema/types/progress.h"
#include "server/cars/car_info.h"
#include "server/profile/profile.h"
#include "services/analytics/special_currency.h"
#include "services/upward/reward_item_facts.h"
#include "services/upward/screen_facts.h"

namespace zr {

namespace {

// The keys of the events that can be pending beside the default one.
const std::string lootboxKey = "lootbox", trophyRoadKey = "trophy_road",
                  campaignRewardKey = "campaign_reward", eventEndKey = "special_event_end",
                  rouletteKey = "roulette", bingoTaskKey = "bingo_task";

// Lists kinds, not amounts. Upgrade parts can come from two places in a box, hence AddOnce: a box
// with parts in both and 5 coins gives "upgrade_parts" and "hc". Of the other items, just the
// upgrade parts add a kind.
std::string RewardKindsOf(const schema::LootboxInfo& box) {
  Json::Array kinds;
  if (!box.upgradeModelParts.empty()) kinds.push_back("upgrade_parts");
  if (box.tickets > 0) kinds.push_back("tickets");
  if (box.coins > 0) kinds.push_back("hc");
  if (box.gears > 0) kinds.push_back("sc");
  for (const RewardItemFacts::Item& item : StackRewardItems(box.otherItems))
    if (item.dropType == DropType::UpgradePart) AddOnce(kinds, Json("upgrade_parts"));
  return Analytics::JsonArray(kinds);
}

// The currencies are taken from the items as a whole, parts and cars from the stacked items. Two
// base cars and a skin give "car" and "skin", each once.
std::string RewardKindsOf(const std::vector<std::string>& items) {
  const Currencies currencies = Upward<RewardItemFacts>::Get().GetCurrencyDrop(items);
  Json::Array kinds;
  if (currencies.vaziruru > 0) kinds.push_back("hc");
  if (currencies.glintgold > 0) kinds.push_back("sc");
  if (currencies.tickets > 0) kinds.push_back("tickets");
  for (const RewardItemFacts::Item& item : StackRewardItems(items)) {
    if (item.dropType == DropType::UpgradePart) AddOnce(kinds, Json("upgrade_parts"));
    if (item.dropType == DropType::Car) AddOnce(kinds, Json(item.isCarSkin ? "skin" : "car"));
  }
  return Analytics::JsonArray(kinds);
}

// Reading an amount also sets it to 0, so that coins paid for one box aren't reported again for
// the next box in the slot. A slot outside the list, such as -1, or 2 in a list of two, yields 0
// and changes nothing.
int TakeCoinsSpentOnTimer(int slot) {
  std::vector<int32_t>& spent = Profile::Client().analyticsData.Edit().spentCoinsOnBoxTimerSpeedup.Edit();
  return slot >= 0 && slot < std::ssize(spent) ? std::exchange(spent[static_cast<size_t>(slot)], 0) : 0;
}

}  // namespace

// --- what all pick-ups share ---

void AnalyticEventContentUnlock::Before(const Json::Object& fields, const std::string& key) {
  if (!Instance()) return;
  Json& event = Instance()->FillBeforeAndGetEventParams(key);
  FillBelongings(event);
  AnalyticSupportSpecialCurrency::FillOwnedData();
  event.Set("location_from", Upward<ScreenFacts>::Get().UnderTopName());
  event.Set("location", Upward<ScreenFacts>::Get().TopName());
  // The caller's fields go in last, so they are applied on top of the general ones.
  UpdateFrom(event, fields);

  // PickUp reads these snapshots from the cache of the same key. A kind of reward that isn't saved
  // here has nothing to be compared with there.
  EventCache& cache = Instance()->Cache(key);
  cache.SaveCarModels();
  cache.SaveLootboxs();
  cache.SaveCarElements();
  cache.SaveLootboxSlots();
  cache.SaveMaterials();
}

// Needs a pending event from Before with the same key, otherwise it sends nothing. Call it once
// the reward is in the profile, as the obtained amounts are worked out from the current state.
void AnalyticEventContentUnlock::PickUp(const Json& contentType, const Json::Object& fields,
                                        const std::string& key) {
  if (!Instance()) return;
  std::optional<Json> pending = Instance()->TryFillCompleteAndGetEventParams(key);
  if (!pending) return;
  Json& event = *pending;
  UpdateFrom(event, fields);
  // Set after the fields, so the argument replaces a "content_type" that the pending event already
  // holds.
  event.Set("content_type", contentType);
  Analytics::FillCurrencyObtainedData(event);

  EventCache& cache = Instance()->Cache(key);
  cache.FillCarsObtained(event);
  cache.FillLootboxsObtained(event);
  cache.FillCarElementObtained(event);
  cache.FillMaterialsObtained(event);
  // Fills the gap when neither the pending event, the caller nor the currency comparison has set
  // an amount.
  if (!event.Has("hc_spent")) event.Set("hc_spent", 0);
  event.Set("league_id", Upward<ProgressFacts>::Get().CurrentLeagueId());
  // With 12 car models now and 11 in the event's "cars", this gives 1.
  event.Set("car_obtained", Analytics::GetCarModelsNum() - event["cars"].AsInteger());
  // A fall of the balance doesn't show what was paid earlier for a box's timer, so the caller's amount wins.
  if (const Json told = fields; told.Has("hc_spent")) event.Set("hc_spent", told["hc_spent"]);
  Instance()->LogEvent("content_unlock", event, key);
}

// --- lootboxes and the trophy road ---

void AnalyticEventContentUnlock::BeforePickUpLootbox(const schema::LootboxInfo& box) {
  // A box that belongs to a pending milestone adds its contents to that event, so the two are
  // reported once and together. Otherwise the box opens its own event, with its own snapshots.
  if (!Instance()) return;
  const Json::Object fields = {{"reward_type", RewardKindsOf(box)}, {"reward_id", *box.id}};
  if (Json* milestone = Instance()->GetEventParams(trophyRoadKey))
    UpdateFrom(*milestone, fields);
  else
    Before(fields, lootboxKey);
}

void AnalyticEventContentUnlock::PickUpLootbox(const schema::TFund&, int boxIdx) {
  // Makes the same choice of key as BeforePickUpLootbox. The type is "trophy_road_box" if
  // BeforePickUpTrophyRoadLootbox has marked the milestone, and "lootbox" in all other cases.
  const Json* milestone = GetEventParams(trophyRoadKey);
  const std::string& key = milestone ? trophyRoadKey : lootboxKey;
  const Json contentType =
      milestone && milestone->Has("content_type") ? (*milestone)["content_type"] : "lootbox";
  Json fields;
  // An index of -1 means that the box has no slot, so there is neither a timer payment nor a slot
  // to report. For a box in a slot the amount is passed on even when it is 0, and PickUp lets it
  // win over the balance.
  if (boxIdx != -1) {
    fields.Set("hc_spent", TakeCoinsSpentOnTimer(boxIdx));
    Cache(key).FillLootboxSlotObtained(fields);
  }
  PickUp(contentType, fields.Members(), key);
}

void AnalyticEventContentUnlock::BeforePickUpTrophyRoadReward() { Before({}, trophyRoadKey); }

// The kinds cover all award items, but the id is that of the first one.
void AnalyticEventContentUnlock::PickUpTrophyRoadReward(const schema::TTrophyRoadMilestone& milestone) {
  PickUp("trophy_road",
         {{"reward_type", RewardKindsOf(*milestone.awardItemIds)},
          {"reward_id", At(*milestone.awardItemIds, 0)}},
         trophyRoadKey);
}

// Call this after BeforePickUpTrophyRoadReward and before the box is picked up: it marks the
// pending milestone, and PickUpLootbox reads the mark. With no milestone pending it just logs an
// error.
void AnalyticEventContentUnlock::BeforePickUpTrophyRoadLootbox() {
  if (!Instance()) return;
  if (Json* milestone = Instance()->GetEventParams(trophyRoadKey))
    milestone->Set("content_type", "trophy_road_box");
  else
    LogError("Didn't call BeforePickUpTrophyRoadReward()!");
}

// --- cars and their parts ---

void AnalyticEventContentUnlock::BeforePickUpCar() { Before({{"reward_type", "[]"}}); }

// The reward type stays the empty list that BeforePickUpCar has set; the content type tells a
// model from a skin.
void AnalyticEventContentUnlock::PickUpCar(schema::CarBaseId carId, int) {
  PickUp(CarInfo::IsBaseSkin(carId) ? "car_model" : "car_skin", {{"reward_id", ToText(carId)}});
}

// Tiers count from 0 in the code and from 1 in the event, so tier 0 is sent as "wildcard_T1".
void AnalyticEventContentUnlock::BeforePickUpWildcard(int tier) {
  Before({{"reward_type", R"(["upgrade_parts"])"},
          {"reward_id", tier == -1 ? "league_wildcard" : Format("wildcard_T{0}", tier + 1)}});
}

void AnalyticEventContentUnlock::PickUpWildcard(schema::CarBaseId car) {
  const CarInfo::DataPtr data = CarInfo::GetDataById(car);
  // A car without data sends a null tier rather than a wrong number.
  PickUp("wildcard", {{"car_tier_selected", data ? Json(static_cast<int>(data->tier) + 1) : Json()}});
}

void AnalyticEventContentUnlock::PickUpStarCar() {
  // The arguments below are evaluated before PickUp makes its own checks, and they read the cached
  // car snapshot. Without a started event there is no snapshot to read, so this has to be tested
  // first.
  if (!Instance() || !Instance()->TryGetStartedEventParams()) return;
  PickUp("star_car_reward",
         {{"reward_id", Instance()->Cache().ObtainedCarModel()}, {"reward_type", R"(["car"])"}});
}

// --- leagues, campaign and global events ---

void AnalyticEventContentUnlock::BeforePickUpTrophyRestoration() {
  // The trophies lost since the race began, taken before they are given back: a start at 500 and a
  // balance of 470 give 30.
  Before({{"trophies_earned", Upward<ProgressFacts>::Get().LeagueRaceStartTrophies() -
                                  Profile::GetCashByType(schema::TCashType::LeagueTrophies)}});
}

void AnalyticEventContentUnlock::BeforePickUpCampaignChapterReward(const std::optional<Chapter>& chapter,
                                                                   int stageIndex) {
  // Without a chapter the event still opens, so that PickUpCampaignChapterReward finds it, but it
  // lacks the campaign fields. A chapter without a tier sends -1; tier and stage are otherwise
  // shifted by one, so stage index 0 becomes 1.
  if (!chapter) return Before({}, campaignRewardKey);
  Before({{"campaign_tier", chapter->tier ? static_cast<int>(*chapter->tier) + 1 : -1},
          {"campaign_class", ToText(chapter->carClass)},
          {"campaign_chapter", chapter->number},
          {"stage", stageIndex + 1}},
         campaignRewardKey);
}

void AnalyticEventContentUnlock::PickUpCampaignChapterReward() {
  PickUp("campaign_reward", {}, campaignRewardKey);
}

void AnalyticEventContentUnlock::BeforeSpecialEventEnds() { Before({}, eventEndKey); }

// Adds the special currency spent, which PickUp doesn't collect by itself.
void AnalyticEventContentUnlock::PickUpSpacialEventEndReward() {
  Json fields;
  AnalyticSupportSpecialCurrency::FillSpentDict(fields);
  PickUp("special_event_end", fields.Members(), eventEndKey);
}

void AnalyticEventContentUnlock::SpecialEvent::Global::BeforeRoulettePickUp() { Before({}, rouletteKey); }

void AnalyticEventContentUnlock::SpecialEvent::Global::RoulettePickUp(const std::string& name) {
  GlobalPickUp("roulette", name, rouletteKey);
}

void AnalyticEventContentUnlock::SpecialEvent::Global::BeforeBingoTaskPickUp() { Before({}, bingoTaskKey); }

// The prefix is added here, so pass the bare id: "7" is sent as "bingo_task_7".
void AnalyticEventContentUnlock::SpecialEvent::Global::BingoTaskPickUp(const std::string& id) {
  GlobalPickUp("bingo_task", "bingo_task_" + id, bingoTaskKey);
}

// Adds the special event's name and its currency amounts to a pick-up. An empty id leaves
// "content_id" out of the event, and without a key the default pending event is used, the one that
// Global::BeforePickUp opens.
void AnalyticEventContentUnlock::GlobalPickUp(std::string_view contentType, const std::string& contentId,
                                              const std::string& key) {
  Json fields;
  AnalyticSupportSpecialCurrency::FillSpecialEventNameDict(fields);
  if (!contentId.empty()) fields.Set("content_id", contentId);
  AnalyticSupportSpecialCurrency::FillOwnedDict(fields);
  AnalyticSupportSpecialCurrency::FillObtainedDict(fields);
  AnalyticSupportSpecialCurrency::FillSpentDict(fields);
  PickUp(contentType, fields.Members(), key);
}

template struct Registered<AnalyticEventContentUnlock>;

}  // namespace zr
