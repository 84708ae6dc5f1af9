#pragma once

#include <string>
#include <vector>

#include "server/rules/car_limitation.h"

// Car limitations applied to the cars of the catalogue and the profile.
namespace zr {

class OwnedCar;

bool IsCarAllowed(const InternalCarLimitation& rule, const OwnedCar& car);
bool IsCarAllowed(const std::vector<InternalCarLimitation>& rules, const OwnedCar& car);
// The player's car with that id. One that the player doesn't own counts as it would come new.
bool IsCarAllowed(const InternalCarLimitation& rule, schema::CarBaseId baseId);

// What the rule admits, for the player: the titles of the models, or the name of the rarity, class or tier.
std::string DescriptionCarAllowed(const InternalCarLimitation& rule);

}  // namespace zr
