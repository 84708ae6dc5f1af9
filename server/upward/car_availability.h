#pragma once

#include "foundation/upward.h"
#include "schema/enumerations/common.h"

namespace zr {

// Cars and skins that can't be had in this season.
class CarAvailability {
 public:
  class Absent;
  virtual ~CarAvailability() = default;

  virtual bool IsDisabledSkin(schema::CarBaseId id) const = 0;
};

class CarAvailability::Absent : public CarAvailability {
  bool IsDisabledSkin(schema::CarBaseId) const override { return false; }
};

}  // namespace zr
