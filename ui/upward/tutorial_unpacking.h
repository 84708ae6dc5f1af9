#pragma once

#include "foundation/upward.h"

namespace zr {

// The unpacking of the player's first car.
class TutorialUnpacking {
 public:
  class Absent;

  virtual ~TutorialUnpacking() = default;

  virtual void OpenTutorialUnpack() = 0;
};

class TutorialUnpacking::Absent : public TutorialUnpacking {
  void OpenTutorialUnpack() override {}
};

}  // namespace zr
