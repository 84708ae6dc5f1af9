#pragma once

#include "foundation/upward.h"

namespace zr {

// GarageStarter tells whether the start-up is over, so that no video is fetched during it.
class GarageStart {
 public:
  class Absent;
  virtual ~GarageStart() = default;
  virtual bool IsFirstLoaded() const = 0;
};

// Without a garage there is nothing to wait for.
class GarageStart::Absent : public GarageStart {
  bool IsFirstLoaded() const override { return true; }
};

}  // namespace zr
