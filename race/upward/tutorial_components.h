#pragma once

#include "foundation/upward/tutorial_state.h"

namespace zr {

// The objects of a race scene that belong to single steps of the scripted tutorial.
class TutorialComponents {
 public:
  class Absent;
  virtual ~TutorialComponents() = default;
  virtual void SwitchOn(TutorialStepName step) = 0;
};

class TutorialComponents::Absent : public TutorialComponents {
  void SwitchOn(TutorialStepName) override {}
};

}  // namespace zr
