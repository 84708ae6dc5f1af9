#pragma once

#include <functional>
#include <optional>

#include "foundation/upward.h"

namespace zr {

// The weekly-challenge race that is being played. It runs in the mode Event.
class WeeklyChallengeRaces {
 public:
  class Absent;
  virtual ~WeeklyChallengeRaces() = default;

  virtual bool IsRaceActive() const = 0;
  virtual bool IsAnyGoalReached() const = 0;
  virtual std::optional<int> RecommendedRank() const = 0;  // of the race that is being played
  virtual void EndRace(std::function<void()> onDone) = 0;  // reports it to the game server
};

class WeeklyChallengeRaces::Absent : public WeeklyChallengeRaces {
  bool IsRaceActive() const override { return false; }
  bool IsAnyGoalReached() const override { return false; }
  std::optional<int> RecommendedRank() const override { return {}; }
  void EndRace(std::function<void()> onDone) override { onDone(); }
};

}  // namespace zr
