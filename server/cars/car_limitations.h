#pragma once

#include <memory>
#include <string>
#include <vector>

#include "schema/enumerations/common.h"
#include "server/rules/car_limitation.h"

// Car limitations applied to the cars of the catalogue and the profile.
namespace zr {

class OwnedCar;

bool IsCarAllowed(const InternalCarLimitation& rule, const OwnedCar& car);
bool IsCarAllowed(const std::vector<InternalCarLimitation>& rules, const OwnedCar& car);
// The player's car with that id. One that the player doesn't own counts as it would come new.
bool IsCarAllowed(const InternalCarLimitation& rule, schema::CarBaseId baseId);

// The current car if the rule admits it, else the player's best one that it does. None when he owns no such car.
std::shared_ptr<OwnedCar> FindAllowedCar(const InternalCarLimitation& rule);
bool SelectAllowedCar(const InternalCarLimitation& rule);  // puts the player into that car

// What the rule admits, for the player: the titles of the models, or the name of the rarity, class or tier.
std::string DescriptionCarAllowed(const InternalCarLimitation& rule);

}  // namespace zr
