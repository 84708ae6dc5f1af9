#pragma once

#include <string_view>

#include "foundation/upward/tutorial_state.h"

namespace zr {

// The objects of a race scene that belong to single steps of the scripted tutorial.
class TutorialComponents {
 public:
  class Absent;
  virtual ~TutorialComponents() = default;
  virtual void SwitchOn(TutorialStepName step,
                        std::string_view id = {}) = 0;  // an id names a part of the step
};

class TutorialComponents::Absent : public TutorialComponents {
  void SwitchOn(TutorialStepName, std::string_view) override {}
};

}  // namespace zr
