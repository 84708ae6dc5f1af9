#pragma once

#include "foundation/upward.h"

namespace zr {

// The weekly challenge asks for its state after every synchronisation.
class WeeklyChallengeState {
 public:
  class Absent;
  virtual ~WeeklyChallengeState() = default;

  virtual void GetStateFromServer() = 0;
};

class WeeklyChallengeState::Absent : public WeeklyChallengeState {
  void GetStateFromServer() override {}
};

}  // namespace zr
