#pragma once

#include "foundation/upward.h"

namespace zr {

// The daily challenge asks for its state after every synchronisation.
class DailyChallengeState {
 public:
  class Absent;
  virtual ~DailyChallengeState() = default;

  virtual void GetStateFromServer() = 0;
};

class DailyChallengeState::Absent : public DailyChallengeState {
  void GetStateFromServer() override {}
};

}  // namespace zr
