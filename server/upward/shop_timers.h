#pragma once

#include "foundation/upward.h"

namespace zr {

// The shop's daily and monthly timers, which are checked after every rebuild of the profile.
class ShopTimers {
 public:
  class Absent;
  virtual ~ShopTimers() = default;

  virtual void LoadTimers() = 0;
};

class ShopTimers::Absent : public ShopTimers {
  void LoadTimers() override {}
};

}  // namespace zr
