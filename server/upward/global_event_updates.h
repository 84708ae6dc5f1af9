#pragma once

#include "foundation/upward.h"

namespace zr {

// The global events read the profile again after every rebuild.
class GlobalEventUpdates {
 public:
  class Absent;
  virtual ~GlobalEventUpdates() = default;

  virtual void Update() = 0;
};

class GlobalEventUpdates::Absent : public GlobalEventUpdates {
  void Update() override {}
};

}  // namespace zr
