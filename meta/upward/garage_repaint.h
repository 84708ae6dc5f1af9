#pragma once

#include "foundation/upward.h"

namespace zr {

// The main menu, which shows more once the tutorial has ended.
class GarageRepaint {
 public:
  class Absent;
  virtual ~GarageRepaint() = default;
  virtual void StartRepaintAsync() = 0;  // if the screen exists
};

class GarageRepaint::Absent : public GarageRepaint {
  void StartRepaintAsync() override {}
};

}  // namespace zr
