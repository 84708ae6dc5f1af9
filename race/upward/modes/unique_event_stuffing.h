#pragma once

#include "foundation/upward.h"

namespace zr {

// The objects of a race scene that belong to a running global event.
class UniqueEventStuffing {
 public:
  class Absent;
  virtual ~UniqueEventStuffing() = default;

  virtual void ActivateEvents() = 0;
};

class UniqueEventStuffing::Absent : public UniqueEventStuffing {
  void ActivateEvents() override {}
};

}  // namespace zr
