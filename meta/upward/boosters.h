#pragma once

#include "foundation/upward.h"
#include "schema/types/enumerations.h"

namespace zr {

// The boosters that the shop sells.
class Boosters {
 public:
  class Absent;
  virtual ~Boosters() = default;

  virtual bool IsBoosterActivated(schema::BoosterType type) const = 0;
  virtual bool IsBoosterCanBePurchased(schema::BoosterType type) const = 0;
};

class Boosters::Absent : public Boosters {
  bool IsBoosterActivated(schema::BoosterType) const override { return false; }
  bool IsBoosterCanBePurchased(schema::BoosterType) const override { return false; }
};

}  // namespace zr
