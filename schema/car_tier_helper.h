/*
 * Makes a car tier's label by adding one to its value: 2 gives "T3".
 */
#pragma once

#include <string>

#include "schema/enumerations/common.h"

namespace zr::schema {

struct CarTierHelper {
  // "T1" for Tier1.
  static std::string GetShortTierNotation(CarTier tier) {
    return "T" + std::to_string(static_cast<int64_t>(tier) + 1);
  }
};

}  // namespace zr::schema
