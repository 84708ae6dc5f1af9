#pragma once

#include <optional>

#include "schema/enumerations/common.h"

namespace zr::schema {
struct PlayerLevel;
}

namespace zr {

// The car that reaching the player level awards: its first award that is exactly a base id's name.
std::optional<schema::CarBaseId> LevelUpRewardCar(const schema::PlayerLevel& level);

}  // namespace zr
