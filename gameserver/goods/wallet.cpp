/*
 * Turns item strings into changes of a player's stored goods. Grant parses each string and hands
 * it to GrantItem, which picks the way by type and often calls Grant again, for a pack's contents,
 * a replacement or a level's awards. Charge adds up and checks the whole price before it takes
 * anything. Counted items of both end in ChangeBalance, which finds their table through
 * WithBalance but leaves tickets to ChangeTickets.
 */
#include "gameserver/goods/wallet.h"

#include <map>

#include "foundation/containers/lists.h"
#include "gameserver/calls/progress/seasons.h"
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/calls/shop/shop.h"
#include "gameserver/goods/boxes.h"
#include "gameserver/goods/garage.h"
#include "gameserver/goods/tickets.h"
#include "schema/enumerations/cars.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/global_events.h"
#include "schema/types/seasonal_event.h"
#include "server/rules/claimed_bonuses.h"

namespace zr {
namespace {

using schema::TCashType;
using schema::TDailyTaskType;

constexpr int64_t largestBalance = INT32_MAX;  // clients read balances as 32-bit numbers

// Calls `use` with the table of the server half that counts the item, and with the item's key in it.
template <class Half>
int64_t WithBalance(Half& half, const Item& item, const auto& use) {
  // A const half is only read, while a changeable one needs Edit(); so BalanceOf and ChangeBalance
  // can share this list of tables.
  auto open = [](auto& record) -> auto& {
    if constexpr (std::is_const_v<Half>)
      return *record;
    else
      return record.Edit();
  };
  if (item.Is<TCashType>()) return use(open(half.fund).values, item.As<TCashType>());
  if (item.Is<schema::TGECurrency>()) return use(half.geCash, item.As<schema::TGECurrency>());
  if (item.Is<schema::THalloweenCurrency>())
    return use(open(half.halloweenInfo).cash, item.As<schema::THalloweenCurrency>());
  if (item.Is<schema::CarModel>()) return use(half.upgradeModelParts, item.As<schema::CarModel>());
  if (item.Is<schema::CarClass>()) return use(half.upgradeClassParts, item.As<schema::CarClass>());
  if (item.Is<schema::ClassMaterial>()) return use(half.classMaterials, item.As<schema::ClassMaterial>());
  if (item.Is<schema::TierBlueprint>()) return use(half.tierBlueprints, item.As<schema::TierBlueprint>());
  if (item.Is<schema::Tool>()) return use(half.tools, item.As<schema::Tool>());
  if (item.type == DropType::CollectionCard) return use(half.collectionCards, item.id);
  // Uncounted items, such as cars, end here. For a price that names one, Charge therefore throws
  // instead of returning false, before it has taken anything.
  throw Refusal(item.id + " has no balance");
}

int64_t BalanceOf(const Player& player, const Item& item) {
  if (item.Is(TCashType::Ticket)) return TicketsOf(player);
  return WithBalance(player.Server(), item, [](const auto& table, const auto& key) { return table[key]; });
}

// The highest count only rises, but the league also follows the trophies down. The last league in
// the list whose rating is reached wins, so the list must run from low to high: with ratings 0,
// 100 and 300, 150 trophies end at the second.
void FollowTrophies(Player& player) {
  int64_t trophies = Held(player, TCashType::LeagueTrophies);
  schema::TProfileLeagueDetails& details = player.Server().league.Edit();
  details.maxStageTrophies = std::max(*details.maxStageTrophies, trophies);
  for (const auto& league : player.prefabs.leagues)
    if (league->rating <= trophies) details.leagueId = league->id;
}

// Nothing is sold for real money, so the whole of both currencies counts as obtained free.
void FollowFreeShares(Player& player) {
  auto& funds = player.Server().fund.Edit().values.Edit();
  funds[TCashType::CoinFree] = Held(player, TCashType::Coin);
  funds[TCashType::GearFree] = Held(player, TCashType::Gear);
}

// A negative change takes away; Charge has compared it with the balance beforehand, as no lower
// end is tested here. The sum is formed in 64 bits and then cut: 2147483000 and a gain of 1000
// make 2147483647.
void ChangeBalance(Player& player, const Item& item, int64_t change) {
  if (item.Is(TCashType::Ticket)) return ChangeTickets(player, change);
  WithBalance(player.Server(), item, [&](auto& table, const auto& key) {
    auto& balance = table.Edit()[key];
    return balance = int32_t(std::min(balance + change, largestBalance));
  });
  // Comes after the change, because both functions read the new balance back through Held.
  if (item.Is(TCashType::LeagueTrophies)) FollowTrophies(player);
  if (item.Is(TCashType::Coin) || item.Is(TCashType::Gear)) FollowFreeShares(player);
}

// The task types call Coin Vaziruru and Gear Glintgold; the game's texts name them the other way round.
void CountGain(Player& player, const Item& item) {
  auto count = [&](TDailyTaskType type) { CountForTasks(player, type, item.count); };
  if (item.Is(TCashType::Coin)) count(TDailyTaskType::get_vaziruru);
  if (item.Is(TCashType::Gear)) count(TDailyTaskType::get_glintgold);
  if (item.Is(TCashType::LeagueTrophies)) count(TDailyTaskType::get_league_cup);
  if (item.Is<schema::ClassMaterial>()) count(TDailyTaskType::get_class_materials);
  if (item.Is<schema::TierBlueprint>()) count(TDailyTaskType::get_blueprints);
  if (item.Is<schema::Tool>()) count(TDailyTaskType::get_tools);
}

// The experience balance counts from the last level-up.
void RaiseLevels(Player& player) {
  schema::ServerProfile& server = player.Server();
  // One gain can bring several levels: at level 1 with 250 experience, and 100 asked for each of
  // levels 2 and 3, two passes leave 50 at level 3. Without a record for the next level,
  // experience just gathers.
  while (auto next =
             FindRecord(player.prefabs.playerLevels, &schema::PlayerLevel::number, server.level + 1)) {
    if (!Charge(player, {Amount(TCashType::Exp, next->experience)})) return;
    ChangeTickets(player, 0);  // what has refilled so far counts by the old level's limit
    // Set before the awards are given: experience among them calls RaiseLevels again, which would
    // otherwise charge for this same level.
    server.level = next->number;
    Grant(player, next->awardItemIds);
  }
}

const schema::TCarTierSettings& TierSettingsOf(const Player& player, schema::CarTier tier) {
  return *FindRecord(player.prefabs.carTierSettings, &schema::TCarTierSettings::tier, tier);
}

// Of 30 parts with room for 10, the balance grows by 10, ConvertParts names the Gear for the other
// 20, and the result lists both. An empty result means that all were given as parts.
Items GrantModelParts(Player& player, const Item& item) {
  auto model = item.As<schema::CarModel>();
  const auto [parts, gears] = ConvertParts(player, model, item.count);
  ChangeBalance(player, item, parts);
  if (parts == item.count) return {};
  Items instead = {Amount(TCashType::Gear, std::min(gears, largestBalance))};
  Grant(player, instead);
  // Added after Grant has run on the list, or these parts would be granted a second time.
  if (parts > 0) instead.insert(instead.begin(), Amount(model, parts));
  return instead;
}

// The parts for a duplicate go through Grant and may in turn become Gear, which Received() puts
// into one list. The test must precede AddCar, after which the car would count as owned.
Items GrantCar(Player& player, const schema::TCarInfo& car) {
  if (FindOwnedCar(player, car.carBaseId)) return Grant(player, {PartsForDuplicate(player, car)}).Received();
  AddCar(player, car);
  FitOffersToCars(player);
  if (auto base = FindRecord(player.prefabs.carsDefault, &schema::TDefaultCar::carBaseId, car.carBaseId))
    Grant(player, {Amount(TCashType::Exp, base->carExpReward)});
  return {};
}

// Picks one model and grants its parts, so that what it can't use still becomes Gear. A wanted
// model that isn't among the tier's gives way to the first that ModelsForParts returns.
Items GrantUniversalParts(Player& player, const Item& item, schema::CarModel wanted) {
  std::vector<schema::CarModel> fitting = player.catalogue.ModelsOf(item.As<schema::CarTier>());
  if (fitting.empty()) throw std::runtime_error("No car can use " + item.id);
  if (!Contains(fitting, wanted)) wanted = ModelsForParts(player, fitting, item.count).front();
  return Grant(player, {Amount(wanted, item.count)}).Received();
}

void GrantBooster(Player& player, const Item& item) {
  const auto& prefab = *FindRecord(player.prefabs.boosters, &schema::BoosterPrefab::id, item.id);
  ChangeTickets(player, 0);  // what has refilled so far counts at the old speed
  std::shared_ptr<schema::Boosters>& booster = player.Server().boosters.Edit()[prefab.type];
  // Time left is kept and extended, while an ended booster counts from now. With 600 seconds left,
  // two boosters of 60 minutes end 600 + 2 * 60 * 60 = 7800 seconds from now.
  int64_t end =
      std::max(booster ? *booster->endTime : 0, player.timestamp) + item.count * prefab.durationMinutes * 60;
  schema::IntValueWithTimestamp leagueRaces{.timestamp = player.timestamp,
                                            .value = *prefab.leagueRacesPerDayLimit};
  if (booster) leagueRaces = *booster->leftLeagueRacesPerDay;  // a longer booster begins no new day
  booster =
      std::make_shared<schema::Boosters>(schema::Boosters{.id = item.id,
                                                          .endTime = int32_t(std::min(end, largestBalance)),
                                                          .leftLeagueRacesPerDay = leagueRaces});
}

// Returns what was given instead of the item, if anything.
Items GrantItem(Player& player, const Item& item, schema::CarModel carForParts) {
  switch (item.type) {
    case DropType::UniversalPart: return GrantUniversalParts(player, item, carForParts);
    case DropType::Car: return GrantCar(player, *player.catalogue.FindCar(item.As<schema::CarBaseId>()));
    case DropType::CarsPack: {
      Items cars;
      for (schema::CarBaseId car : FindRecord(player.prefabs.carPacks, &schema::CarsPack::id, item.id)->cars)
        cars.push_back(ToText(car));
      return Grant(player, cars).Received();
    }
    case DropType::CashPack: {
      const auto& pack = *FindRecord(player.prefabs.cashPacks, &schema::TCashPack::id, item.id);
      Grant(player, {Amount(*pack.cashType, std::min(pack.count * item.count, largestBalance))});
      break;
    }
    case DropType::Lootbox: AddBoxes(player, item.id, item.count); break;
    case DropType::Booster: GrantBooster(player, item); break;
    case DropType::Event: player.TakeOnce(item.id); break;  // lists the event for the player
    case DropType::ShopItem: AddSeasonLevels(player, item.count); break;
    default:
      // Must come before the general case, which would add all the parts to the balance and turn
      // none into Gear.
      if (item.Is<schema::CarModel>()) return GrantModelParts(player, item);
      // Also a TCashType, so without this branch it would land in the fund and not in the season.
      if (item.Is(TCashType::SeasonExp)) {
        AddSeasonExp(player, item.count);
        break;
      }
      // Asked before ChangeBalance, which enters the card in this table, so that it would no
      // longer look new.
      if (item.type == DropType::CollectionCard && !player.Server().collectionCards->contains(item.id))
        player.Server().notClaimedCards.Edit().insert(item.id);
      ChangeBalance(player, item, item.count);
      CountGain(player, item);
      if (item.Is(TCashType::Exp)) RaiseLevels(player);
  }
  return {};
}

}  // namespace

Items Grants::Received() const {
  Items received;
  for (const auto& [item, instead] : entries) {
    if (instead.empty()) received.push_back(item);
    received.insert(received.end(), instead.begin(), instead.end());
  }
  return received;
}

std::string Grants::ReceivedText() const { return Join(Received(), ","); }

std::string PartsForDuplicate(const Player& player, const schema::TCarInfo& car) {
  return Amount(*car.carModel, TierSettingsOf(player, car.carTier).partsForDuplicate);
}

// Items take effect one after the other, so a car listed twice is given once and then as parts.
// Counts of zero or less leave no entry. The calls from within GrantItem pass no `carForParts`.
Grants Grant(Player& player, const Items& items, schema::CarModel carForParts) {
  Grants grants;
  for (const std::string& text : items) {
    Item item = player.catalogue.ItemOf(text);
    if (item.count > 0) grants.entries.push_back({text, GrantItem(player, item, carForParts)});
  }
  return grants;
}

// Tests everything in a first pass and takes in a second, so a refused price changes nothing.
// Entries of 100 and 50 Coin, two times over, sum to 200 and then 300; with 250 held, the second
// is refused.
bool Charge(Player& player, const Items& price, int64_t times) {
  // The upper bound keeps the product with any 32-bit count within 64 bits.
  if (times < 0 || times > largestBalance) return false;
  std::map<std::string, Item> total;  // a price may name an item twice
  for (const std::string& text : price) {
    Item item = player.catalogue.ItemOf(text);
    // The count is set to 0 before the item starts its sum in the map, otherwise the first entry
    // would be counted twice.
    int64_t count = std::exchange(item.count, 0) * times;
    Item& sum = total.try_emplace(item.id, item).first->second;
    sum.count += count;
    if (count < 0 || sum.count > BalanceOf(player, sum)) return false;
  }
  for (const auto& [id, item] : total) {
    if (item.count == 0) continue;
    ChangeBalance(player, item, -item.count);
    if (item.Is(TCashType::Ticket)) CountForTasks(player, TDailyTaskType::spend_tickets, item.count);
    if (item.Is(TCashType::Gear)) CountForTasks(player, TDailyTaskType::spend_glint_gold, item.count);
  }
  return true;
}

int64_t Held(const Player& player, std::string_view itemId) {
  return BalanceOf(player, player.catalogue.ItemOf(itemId));
}

int64_t Held(const Player& player, TCashType cash) { return Held(player, ToText(cash)); }

int CollectorBonusOf(const Player& player, schema::TCollectionBonusType type) {
  const std::vector<ClaimedBonus> bonuses =
      ClaimedBonusesFor(player.prefabs, *player.Server().collectionProgress, schema::CarModel::None);
  return ToInt(SumOfBonus(player.prefabs, bonuses, ToText(type), {}));
}

// Lets a caller test a model beforehand, because Grant doesn't refuse one that doesn't fit but
// picks another. An empty list passes.
bool PartsFit(const Catalogue& catalogue, const Items& items, schema::CarModel model) {
  return std::ranges::all_of(items, [&](const std::string& text) {
    Item item = catalogue.ItemOf(text);
    return item.type != DropType::UniversalPart ||
           Contains(catalogue.ModelsOf(item.As<schema::CarTier>()), model);
  });
}

}  // namespace zr
