#pragma once

#include <functional>
#include <optional>

#include "foundation/upward.h"

namespace zr {

// The daily-challenge race that is being played.
class DailyChallengeRaces {
 public:
  class Absent;
  virtual ~DailyChallengeRaces() = default;

  virtual bool IsAnyGoalReached() const = 0;
  virtual std::optional<int> RecommendedRank() const = 0;  // of the race that is being played
  virtual void EndRace(std::function<void()> onDone) = 0;  // reports it to the game server
};

class DailyChallengeRaces::Absent : public DailyChallengeRaces {
  bool IsAnyGoalReached() const override { return false; }
  std::optional<int> RecommendedRank() const override { return {}; }
  void EndRace(std::function<void()> onDone) override { onDone(); }
};

}  // namespace zr
