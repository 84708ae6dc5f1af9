#pragma once

#include <cstdint>

#include "schema/enumerations/common.h"

namespace zr::schema {
struct Prefabs;
}

namespace zr {

// Which car tier trophies have opened.
schema::CarTier GetCarTierByTrophy(const schema::Prefabs& prefabs, int64_t trophies);
// The tier that they open next; None beyond the last.
schema::CarTier GetUnlockCarTierByTrophy(const schema::Prefabs& prefabs, int64_t trophies);

}  // namespace zr
