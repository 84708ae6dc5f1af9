#pragma once

#include "gameserver/core/player.h"
#include "schema/enumerations/common.h"
#include "schema/types/cars.h"

// The player's cars. Levels and stars belong to the model, which all its skins share.

namespace zr {

const schema::TPlayerCar* FindOwnedCar(const Player& player, schema::CarBaseId id);
bool OwnsModel(const Player& player, schema::CarModel model);  // its base car, not only a skin
int CountBaseCars(const Player& player);                       // without skins
void AddCar(Player& player, const schema::TCarInfo& car);      // handlers use Grant

// Level and stars of a model that the player has a car of.
schema::TPlayerModelUpgradeInfo& UpgradesOf(Player& player, schema::CarModel model);

// How many more parts the model's remaining stars can use. Unlimited while the player doesn't have the model.
int64_t UsableParts(Player& player, schema::CarModel model);

// Those of the models that can use the most of so many parts. The player's own come before all others.
std::vector<schema::CarModel> ModelsForParts(Player& player, std::vector<schema::CarModel> models,
                                             int64_t count);

// What a model's parts bring: as many as it can use, and Gear for the rest.
struct PartsForModel {
  int64_t parts = 0, gears = 0;
};
PartsForModel ConvertParts(Player& player, schema::CarModel model, int64_t count);

// The car that the player's last upload has selected, if it is really the player's.
const schema::TPlayerCar& CurrentCarOf(Player& player);

schema::CarTier BestTierOf(const Player& player);

const schema::BoosterPrefab* FindActiveBooster(const Player& player, schema::BoosterType type);

}  // namespace zr
