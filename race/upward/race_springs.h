#pragma once

#include <string>

#include "foundation/upward.h"

namespace zr {

// Which of the configured tables balances the bots of the campaign, event or challenge race that is being played.
class RaceSprings {
 public:
  struct Choice {
    std::string springId;
    std::string kind, raceName;  // for the log
  };

  class Absent;
  virtual ~RaceSprings() = default;

  virtual Choice CurrentSpring() const = 0;
};

class RaceSprings::Absent : public RaceSprings {
  Choice CurrentSpring() const override { return {}; }
};

}  // namespace zr
