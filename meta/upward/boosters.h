#pragma once

#include <string>

#include "foundation/upward.h"
#include "schema/types/enumerations.h"

namespace zr {

// The boosters that the shop sells.
class Boosters {
 public:
  class Absent;
  enum class BoosterRaceTypes { Leagues, Events };
  virtual ~Boosters() = default;

  virtual bool IsBoosterActivated(schema::BoosterType type) const = 0;
  virtual bool IsBoosterCanBePurchased(schema::BoosterType type) const = 0;
  // What the booster adds to a race's reward. With `forceState` the two other flags count in place of the profile.
  virtual std::string GetBoostersText(schema::BoosterType type, BoosterRaceTypes raceType, bool forceState,
                                      bool isActivated, bool isAvailable) const = 0;
};

class Boosters::Absent : public Boosters {
  bool IsBoosterActivated(schema::BoosterType) const override { return false; }
  bool IsBoosterCanBePurchased(schema::BoosterType) const override { return false; }
  std::string GetBoostersText(schema::BoosterType, BoosterRaceTypes, bool, bool, bool) const override {
    return {};
  }
};

}  // namespace zr
