/*
 * Answers the calls that build a car from parts and raise the level or stars of a model. Each
 * upgrade looks up what the player owns, works out a price from the prefab tables, charges it, and
 * only then changes the player's state. Levels and stars belong to the model, so all cars of a
 * model share them. Requests that make no sense are mostly thrown as a Refusal, while shortages
 * and limits come back as response codes.
 */
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/calls/shop/shop.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/garage.h"
#include "gameserver/goods/wallet.h"
#include "schema/types/cars_calls.h"
#include "schema/types/economy_calls.h"
#include "server/rules/upgrade_costs.h"

// Building cars from parts, and raising their levels and stars.

namespace zr {
namespace {

using schema::TRpcMethod;

schema::TUnlockCarResponseCode UnlockCar(Player& player, const schema::TUnlockCarRequest& request) {
  using enum schema::TUnlockCarResponseCode;
  auto car = FindRecord(player.prefabs.carsDefault, &schema::TDefaultCar::carBaseId, request.carId);
  // Only cars in the default table can be built, and each only once.
  if (!car || FindOwnedCar(player, request.carId)) throw Refusal("This car can't be built");
  if (!Charge(player, {Amount(*car->carModel, car->carParts)})) return not_enough_parts;
  Grant(player, {ToText(request.carId)});
  return ok;
}

schema::TCarUpgradeResponseCode LevelUpCar(Player& player, const schema::TCarLevelUpRequest& request) {
  using enum schema::TCarUpgradeResponseCode;
  const schema::TCarInfo* named = player.catalogue.FindCar(request.carId);
  if (!named || !OwnsModel(player, named->carModel)) throw Refusal("The player doesn't have this car");
  // The request may name any car of the model, but the price follows the tier and class of the
  // model's base car, so it is the same whichever one is named.
  const schema::TCarInfo& car = *player.catalogue.FindBaseCar(named->carModel);
  int32_t level = UpgradesOf(player, car.carModel).level;
  if (level >= GetMaxCarLevel(player.prefabs)) return max_car_level_reached;

  Items price = GetResourcesToLevelUp(player.prefabs, car.carTier, car.carClass, level);
  // An empty price means that the tables offer no step from this level for the car's tier and
  // class, although the general maximum isn't reached.
  if (price.empty()) return upgrade_cap_reached;
  if (!Charge(player, price)) {
    // Charge only says that something was short. If any currency in the price is, the answer is
    // not_enough_money, even when parts are short too.
    bool lacksMoney = std::ranges::any_of(price, [&](const std::string& cost) {
      Item item = player.catalogue.ItemOf(cost);
      return item.Is<schema::TCashType>() && Held(player, item.id) < item.count;
    });
    return lacksMoney ? not_enough_money : not_enough_parts;
  }
  UpgradesOf(player, car.carModel).level = level + 1;
  // The offers are fitted after the new level is stored, since the call reads it from the player.
  FitOffersToCars(player);
  // The row is looked up by the level before the step: going from 4 to 5 pays the Exp of row 4.
  // Without a row the step still succeeds, with no Exp.
  if (auto row = GetCostCarUpgradeByLevel(player.prefabs, {car.carModel, car.carRarity, car.carTier}, level))
    Grant(player, {Amount(schema::TCashType::Exp, row->expReward)});
  CountForTasks(player, schema::TDailyTaskType::upgrade_car);
  return ok;
}

schema::TCarStarUpResponseCode StarUpCar(Player& player, const schema::TCarStarUpRequest& request) {
  using enum schema::TCarStarUpResponseCode;
  const schema::TCarInfo* car = player.catalogue.FindCar(request.carId);
  if (!car || !OwnsModel(player, car->carModel)) return car_not_unlocked;
  schema::TPlayerModelUpgradeInfo& upgrades = UpgradesOf(player, car->carModel);
  int parts = GetPartsForNextStar(player.prefabs, upgrades.stars);
  // A negative number of parts means that there is no next star, so it must be caught before it
  // becomes a price.
  if (upgrades.stars >= maxStars || parts < 0) return max_car_stars_reached;
  if (!Charge(player, {Amount(*car->carModel, parts)})) return not_enough_parts;
  upgrades.stars.Edit()++;
  FitOffersToCars(player);
  return ok;
}

// This server has only ever kept parts in their present form, so there is nothing to do but note that.
schema::TConvertCarPartsResponseCode ConvertCarParts(Player& player) {
  using enum schema::TConvertCarPartsResponseCode;
  // The exchange sets the flag and returns its old value, so the first call answers ok and later
  // ones already_converted.
  return std::exchange(player.Server().carPartsConverted.Edit(), true) ? already_converted : ok;
}

// Nothing reads this array. Filling it when the program starts runs the Answer calls, which tie
// each method to its handler, so a new handler needs a line here.
[[maybe_unused]] const bool carCalls[] = {
    Answer<TRpcMethod::unlock_car, UnlockCar>(),
    Answer<TRpcMethod::level_up_car, LevelUpCar>(),
    Answer<TRpcMethod::star_up_car, StarUpCar>(),
    Answer<TRpcMethod::convert_car_parts, ConvertCarParts>(),
};

}  // namespace
}  // namespace zr
