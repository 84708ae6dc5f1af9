/*
 * Answers the calls that sell things in the shop and give out crates and promo rewards. Purchases
 * look up their item with FindItemForSale and charge it with PayFor; BuyFunds then grants the
 * goods, while BuyBoxes opens boxes at once for the calls that buy one or ten. VehicleBoxSlots
 * works out the week's vehicle boxes from the date and the rules alone, so the list shown to
 * clients, the check at purchase and the Monday announcement agree without any stored state.
 * Crates and promo codes instead depend on what the player's records say was given before.
 */
#include "foundation/containers/lists.h"
#include "foundation/text/text.h"
#include "gameserver/calls/events/events.h"
#include "gameserver/calls/progress/seasons.h"
#include "gameserver/calls/shop/shop.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/boxes.h"
#include "gameserver/goods/garage.h"
#include "gameserver/goods/wallet.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/economy_calls.h"
#include "schema/types/lootboxes_calls.h"
#include "schema/types/offers_calls.h"
#include "schema/types/sync.h"
#include "server/rules/shop_prices.h"

// Shop items, boxes for sale, the crate reward and promo codes.

namespace zr {
namespace {

using schema::ShopItem;
using schema::TBuyLootboxResponseCode;
using schema::TBuyResult;
using schema::TCashType;
using schema::TRpcMethod;

constexpr int boxesInBundle = 10;

// Null also for an item that isn't sold for exactly one of the game's currencies.
std::shared_ptr<const ShopItem> FindItemForSale(const Player& player, const std::string& id) {
  // The first list that knows the id decides. If its item has no single price, the result is null
  // and later lists aren't searched.
  for (const auto* list : {&player.prefabs.shopItems, &player.prefabs.goldPacks, &player.prefabs.gearPacks})
    if (auto item = FindRecord(*list, &ShopItem::id, id))
      return GetShopItemPrice(*item).TryExtractSingleCurrency() ? item : nullptr;
  return nullptr;
}

// The item must come from FindItemForSale, which has checked that there is a single price; value()
// would throw without one.
bool PayFor(Player& player, const ShopItem& item, int64_t count) {
  CashAmount price = GetShopItemPrice(item).TryExtractSingleCurrency().value();
  return Charge(player, {Amount(price.type, price.amount)}, count);
}

// Only the first drop is looked at, and it is also the only one that BuyBoxes opens.
bool SellsBox(const Player& player, const ShopItem& item) {
  return !item.dropItemsIds.empty() &&
         player.catalogue.ItemOf(item.dropItemsIds[0]).type == DropType::Lootbox;
}

// The vehicle boxes. They are opened where they are bought, so only buy_lootbox sells them.
bool TakesTurns(const Player& player, const std::string& shopItemId) {
  return Contains(*player.rules.regularBoxShopItems, shopItemId) ||
         Contains(*player.rules.seasonBoxShopItems, shopItemId);
}

// The item's own currency is charged, whichever the request names.
TBuyResult BuyFunds(Player& player, const schema::TBuyFundsRequest& request) {
  // The seasonal bazaar is asked first. An empty result leaves the request to the ordinary shop
  // below.
  if (std::optional<TBuyResult> result = BuyInSeasonalBazaar(player, request)) return *result;
  auto item = FindItemForSale(player, request.shopItemId);
  if (!item || request.count < 1 || TakesTurns(player, item->id)) return TBuyResult::no_item;
  Items goods;
  for (const std::string& text : item->dropItemsIds) {
    Item good = player.catalogue.ItemOf(text);
    // A car can be owned only once, so neither several at a time nor one that the player has is
    // sold. This is checked before anything is charged.
    if (good.type == DropType::Car &&
        (request.count > 1 || FindOwnedCar(player, good.As<schema::CarBaseId>())))
      return TBuyResult::already_has;
    if (good.id == seasonLevelItem && !FindSeasonProgress(player)) return TBuyResult::no_item;
    // The count is multiplied within the item's text, so three packs of 500 become a single entry
    // of 1500, held to the limit of CapAmount.
    good.count = CapAmount(good.count * request.count);
    goods.push_back(good.Text());
  }
  if (goods.empty() && request.count > 1) return TBuyResult::already_has;  // a pass
  if (!PayFor(player, *item, request.count)) return TBuyResult::not_enough_funds;
  if (!ApplySeasonPass(player, item->id)) return TBuyResult::already_has;
  // The bonus adds the item's own drops once, whatever the count: three packs of 100 give 300 +
  // 100 = 400. TakeFirstBuyBonus uses the bonus up, so it must stay behind the test for a gold
  // pack.
  if (FindRecord(player.prefabs.goldPacks, &ShopItem::id, item->id) && TakeFirstBuyBonus(player))
    goods.insert(goods.end(), item->dropItemsIds.begin(), item->dropItemsIds.end());
  Grant(player, goods, request.carForUVP);
  // Counted from the goods as granted, so the coins of a first-buy bonus go towards the events
  // too.
  if (int coins = Currencies::FromItemsList(goods, true).vaziruru) {
    InvestInGlobalEvents(player, coins);
    InvestInSeasonalEvent(player, coins);
  }
  return TBuyResult::ok;
}

// The regular vehicle box, then the season's. Each list of the rules is sold in turn, a week at a time.
Rows<schema::LootboxSeasonSlot> VehicleBoxSlots(const Player& player) {
  // Mondays lie seven days apart, so the quotient below grows by one each week and moves to the
  // next box. In a list of three, quotient 2900 picks index 2 and the next week's 2901 picks index
  // 0. Changing the length of a list in the rules can therefore change the current week's box as
  // well.
  int32_t monday = MondayOf(player.today);
  schema::Field<Rows<schema::LootboxSeasonSlot>> slots;
  // The index is the number of slots so far, so the season's box gets 0 if there is no regular
  // list. A slot ends when the next Monday begins.
  for (const Items& turns : {*player.rules.regularBoxShopItems, *player.rules.seasonBoxShopItems})
    if (!turns.empty())
      AddRow(slots, {.slotIndex = int16_t(slots.size()),
                     .lootboxShopItemId = turns[size_t(monday / daysPerWeek) % turns.size()],
                     .endTimeMs = int64_t(TimestampOfDay(monday + daysPerWeek)) * 1000});
  return slots;
}

void GetLootboxSeasonSlots(Player& player, schema::TGetLootboxSeasonSlotsResponse& reply) {
  reply.lootboxSeasonSlots = VehicleBoxSlots(player);
}

// Adds to boxes only when it returns ok, so callers can loop over them without looking at the code
// first. The count is charged as a whole before any box is opened.
TBuyLootboxResponseCode BuyBoxes(Player& player, const std::string& shopItemId, int count,
                                 std::vector<OpenedBox>& boxes) {
  using enum TBuyLootboxResponseCode;
  auto item = FindItemForSale(player, shopItemId);
  if (!item || !SellsBox(player, *item)) return not_lootbox;
  // Boxes outside the two lists of turns are for sale in any week; those within them only while
  // they hold a slot.
  if (TakesTurns(player, shopItemId) &&
      !FindRecord(VehicleBoxSlots(player), &schema::LootboxSeasonSlot::lootboxShopItemId, shopItemId))
    return lootbox_not_available;
  if (!PayFor(player, *item, count)) return not_enough_funds;
  // The last argument is true only for the tenth box of a bundle. A single purchase stops at
  // number 1 and never sets it.
  for (int number = 1; number <= count; number++)
    boxes.push_back(
        OpenShopBox(player, player.catalogue.ItemOf(item->dropItemsIds[0]).id, number == boxesInBundle));
  return ok;
}

auto BuyLootbox(Player& player, const schema::TBuyLootboxRequest& request,
                schema::TBuyLootboxResponse& reply) {
  std::vector<OpenedBox> boxes;
  auto code = BuyBoxes(player, request.shopItemId, 1, boxes);
  for (const OpenedBox& box : boxes) {
    reply.drop = box.received;
    reply.expectedDrop = box.rolled;
  }
  return code;
}

auto BuyTenLootboxes(Player& player, const schema::TBuyLootboxRequest& request,
                     schema::TBuyLootbox10Response& reply) {
  std::vector<OpenedBox> boxes;
  auto code = BuyBoxes(player, request.shopItemId, boxesInBundle, boxes);
  // Both lists are filled in the same order, so entries with the same index belong to the same
  // box.
  for (const OpenedBox& box : boxes) {
    AddRow(reply.dropList, box.received);
    AddRow(reply.expectedDropList, box.rolled);
  }
  return code;
}

// The crate gives universal parts of the best tier that the player drives. The second crate of a tier instead holds a
// common car of that tier, if the player lacks one. The one-time rewards record which of the two crates were given.
std::string CrateId(const Player& player, std::string_view kind) {
  // The tier is part of the id, so a player who reaches a better tier starts again with that
  // tier's parts crate.
  return Format("crate_{0}_{1}", kind, BestTierOf(player));
}

// Null until the first parts crate of the tier is recorded, again once its car crate is, and also
// when the player has every common base car of the tier. Otherwise it is the first such car, in
// the catalogue's order, that he lacks.
const schema::TCarInfo* FindCrateCar(const Player& player) {
  if (!player.HasTaken(CrateId(player, "parts")) || player.HasTaken(CrateId(player, "car"))) return nullptr;
  for (schema::CarModel model : player.catalogue.ModelsOf(BestTierOf(player)))
    if (const auto* car = player.catalogue.FindBaseCar(model); car->common && !OwnsModel(player, model))
      return car;
  return nullptr;
}

// No item is ever discounted.
void GetDiscounts(Player& player, schema::TDiscountResponse& reply) {
  reply.items.Edit();
  schema::TCrateRewardInfo crate{.carTier = BestTierOf(player)};
  // Uses the same choice as BuyCratesReward, so the client is shown what a request without a named
  // car would get.
  if (const schema::TCarInfo* car = FindCrateCar(player))
    crate.carInfo = *car;
  else
    crate.partsCount = *player.prefabs.cratesReward->universalPartsCount;
  reply.shopInfo.Edit().crateRewardInfo = crate;
}

// A request that names a car gets parts for it, also when the crate has a car by now.
TBuyResult BuyCratesReward(Player& player, const schema::TBuyCratesRewardRequest& request) {
  const schema::CratesReward& crate = *player.prefabs.cratesReward;
  const schema::TCarInfo* car = request.carForUVP == schema::CarModel::None ? FindCrateCar(player) : nullptr;
  const Items reward = {car ? ToText(car->carBaseId)
                            : PartsOfTier(BestTierOf(player), crate.universalPartsCount)};
  // Checked before the charge, so parts that don't fit the named car cost no points.
  if (!PartsFit(player.catalogue, reward, request.carForUVP)) return TBuyResult::no_item;
  if (!Charge(player, {Amount(TCashType::CratePoint, crate.rewardPrice)}))
    return TBuyResult::not_enough_funds;
  // Parts crates can repeat, so the result of TakeOnce doesn't matter here. When a named car leads
  // to parts, only "parts" is recorded and the car crate stays available.
  player.TakeOnce(CrateId(player, car ? "car" : "parts"));
  Grant(player, reward, request.carForUVP);
  return TBuyResult::ok;
}

// Only subscribers earn these points, and this server sells no subscription, so none are ever waiting.
void CollectZodPoints(Player&) { throw Refusal("There are no points to collect"); }

schema::TPromoCodeUseResult UsePromoCode(Player& player, const schema::TPromoCodeRewardRequest& request,
                                         schema::TPromoCodeRewardResponse& reply) {
  using enum schema::TPromoCodeUseResult;
  // The text is trimmed and put in capitals, so " gift " is looked up as "GIFT". Codes in the
  // rules must be written in capitals to be found.
  auto promo = FindRecord(player.rules.promoCodes, &schema::PromoCode::code, ToUpper(Trim(*request.code)));
  if (!promo) return non_exists;
  // Set before the check for earlier use, so a refusal also tells the client which series the code
  // belongs to.
  reply.series = promo->series;
  // One code is remembered for each series. Reading a new series creates an empty entry, which
  // stands for none used; the reference lets the code be stored below.
  std::string& used = player.ledger.promoCodeBySeries.Edit()[promo->series];
  if (!used.empty()) return promo->code == used ? already_used : used_other_same_series;
  used = promo->code;
  Grant(player,
        FindRecord(player.prefabs.promoRewards, &schema::PromoReward::series, promo->series)->rewards);
  return ok;
}

// Nothing reads the array. It exists so that its initialisers run, and a new call needs its own
// entry here.
[[maybe_unused]] const bool shopCalls[] = {
    Answer<TRpcMethod::buy_funds, BuyFunds>(),
    Answer<TRpcMethod::get_lootbox_season_slots, GetLootboxSeasonSlots>(),
    Answer<TRpcMethod::buy_lootbox, BuyLootbox>(),
    Answer<TRpcMethod::buy_lootbox_10, BuyTenLootboxes>(),
    Answer<TRpcMethod::get_discounts, GetDiscounts>(),
    Answer<TRpcMethod::buy_crates_reward, BuyCratesReward>(),
    Answer<TRpcMethod::collect_zod_points, CollectZodPoints>(),
    Answer<TRpcMethod::use_promo_code, UsePromoCode>(),
};

}  // namespace

void AnnounceShopBoxes(Player& player) {
  // The boxes change only on Mondays, so other days push nothing. Clients can still ask for the
  // current slots with get_lootbox_season_slots.
  if (player.today != MondayOf(player.today)) return;
  player.Push(schema::TEventType::lootbox_slots_update,
              schema::TLootboxSlotsUpdateEvent{.lootboxSeasonSlots = VehicleBoxSlots(player)});
}

// Reads and clears the flag in one step, so a caller must be ready to grant the bonus when it
// asks.
bool TakeFirstBuyBonus(Player& player) {
  return std::exchange(player.Server().goldPackFirstBuyBonusAvailable.Edit(), false);
}

}  // namespace zr
