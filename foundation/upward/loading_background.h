#pragma once

#include "foundation/upward.h"
#include "platform/scene/routine.h"

namespace zr {

// The picture behind the loading screen.
class LoadingBackground {
 public:
  class Absent;
  virtual ~LoadingBackground() = default;

  // Loads the picture that the next loading screen will show, so that it is there in that screen's first frame.
  virtual Routine LoadBackground() = 0;
};

class LoadingBackground::Absent : public LoadingBackground {
  Routine LoadBackground() override { co_return; }
};

}  // namespace zr
