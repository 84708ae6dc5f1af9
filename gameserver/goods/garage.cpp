/*
 * Tells which cars a player owns and how many parts are still of use to them, and adds cars
 * together with their upgrade row. A model may be a skin, so ownership is decided by its base car.
 * Part handling rests on UsableParts: ModelsForParts narrows a choice of models by it, and
 * ConvertParts splits a number of parts into those kept and Gear. Neither adds parts to the
 * profile; that is left to the caller.
 */
#include "gameserver/goods/garage.h"

#include "schema/types/campaign.h"

namespace zr {

const schema::TPlayerCar* FindOwnedCar(const Player& player, schema::CarBaseId id) {
  return FindRecord(player.Server().cars, &schema::TPlayerCar::baseId, id).get();
}

bool OwnsModel(const Player& player, schema::CarModel model) {
  const schema::TCarInfo* base = player.catalogue.FindBaseCar(model);
  return base && FindOwnedCar(player, base->carBaseId);
}

int CountBaseCars(const Player& player) {
  return int(std::ranges::count_if(*player.Server().cars, [&](const auto& car) {
    // A skin's row has another `baseId` than the base car of its model, so it isn't counted.
    return car->baseId == player.catalogue.FindBaseCar(car->carModel)->carBaseId;
  }));
}

void AddCar(Player& player, const schema::TCarInfo& car) {
  AddRow(player.Server().cars, {.baseId = car.carBaseId,
                                .isAlive = true,
                                .carModel = car.carModel,
                                .carClass = car.carClass,
                                .carRarity = car.carRarity,
                                .carTier = car.carTier,
                                .receivedTime = player.timestamp});
  UpgradesOf(player, car.carModel);
}

schema::TPlayerModelUpgradeInfo& UpgradesOf(Player& player, schema::CarModel model) {
  auto& upgrades = RowFor(player.Server().modelUpgrades, &schema::TPlayerModelUpgradeInfo::carModel, model);
  // A new row has neither value yet, so whoever asks first fills in the starting level and stars.
  if (upgrades.level < 1) upgrades.level = 1;
  if (upgrades.stars < 1) {
    schema::CarTier tier = player.catalogue.FindBaseCar(model)->carTier;
    auto base = FindRecord(player.prefabs.baseStars, &schema::BaseStarsForTier::tier, tier);
    upgrades.stars = base ? *base->baseStars : 1;
  }
  return upgrades;
}

// Parts for a car not yet owned have a limit so high that they stay parts. For an owned one at 2
// stars, with steps of 10, 20 and 40 parts from 1, 2 and 3 stars and 15 parts in hand, 20 + 40 -
// 15 = 45 are of use.
int64_t UsableParts(Player& player, schema::CarModel model) {
  if (!OwnsModel(player, model)) return INT32_MAX;
  int64_t needed = 0;
  for (const auto& step : player.prefabs.starupCosts)
    if (step->stars >= UpgradesOf(player, model).stars) needed += step->starupCost;
  return std::max<int64_t>(needed - player.Server().upgradeModelParts[model], 0);
}

std::vector<schema::CarModel> ModelsForParts(Player& player, std::vector<schema::CarModel> models,
                                             int64_t count) {
  const auto isOwned = [&](schema::CarModel model) { return OwnsModel(player, model); };
  if (std::ranges::any_of(models, isOwned)) std::erase_if(models, std::not_fn(isOwned));
  const auto used = [&](schema::CarModel model) { return std::min(count, UsableParts(player, model)); };
  int64_t most = 0;
  for (schema::CarModel model : models) most = std::max(most, used(model));
  // For 10 parts and cars that can use 4, 10 and 25, the uses are 4, 10 and 10, so the last two
  // stay. If none can use any, all stay.
  std::erase_if(models, [&](schema::CarModel model) { return used(model) < most; });
  return models;
}

PartsForModel ConvertParts(Player& player, schema::CarModel model, int64_t count) {
  const int64_t parts = std::min(count, UsableParts(player, model));
  const schema::CarTier tier = player.catalogue.FindBaseCar(model)->carTier;
  const auto settings = FindRecord(player.prefabs.carTierSettings, &schema::TCarTierSettings::tier, tier);
  // With 10 parts, 6 of them of use, and 5 Gear for a part, this gives 6 parts and 20 Gear.
  return {parts, (count - parts) * ToInt(settings->gearsPerPart)};
}

const schema::TPlayerCar& CurrentCarOf(Player& player) {
  schema::ClientProfile client = player.call.accounts.LoadClientHalf(player.id);
  auto fleet = At(*client.fleet, client.currentFleet);
  auto id = ParseEnum<schema::CarBaseId>(fleet ? At(*fleet->cars, fleet->selectedSlot) : "");
  const schema::TPlayerCar* car = id ? FindOwnedCar(player, *id) : nullptr;
  // Any gap in the client's choice, such as an empty slot or a car the player doesn't own, leads
  // to the first car; without any cars, `at` throws.
  return car ? *car : *player.Server().cars->at(0);
}

schema::CarTier BestTierOf(const Player& player) {
  schema::CarTier best = schema::CarTier::Tier1;
  for (const auto& car : player.Server().cars)  // a skin may be there before its car
    if (OwnsModel(player, car->carModel)) best = std::max(best, *car->carTier);
  return best;
}

const schema::BoosterPrefab* FindActiveBooster(const Player& player, schema::BoosterType type) {
  const auto& booster = player.Server().boosters[type];
  // A booster whose end is the present second is already over.
  if (!booster || booster->endTime <= player.timestamp) return nullptr;
  return FindRecord(player.prefabs.boosters, &schema::BoosterPrefab::id, booster->id).get();
}

}  // namespace zr
