#pragma once

#include <functional>

#include "foundation/upward.h"

namespace zr {

// The league race that is being played.
class LeagueRaces {
 public:
  class Absent;
  virtual ~LeagueRaces() = default;

  virtual bool IsTutorial() const = 0;  // it is the tutorial's first league race
  virtual int LeagueRaceStartTrophies() const = 0;
  virtual int PlayerLeagueIndex() const = 0;
  virtual void EndLeagueRace(bool enhancedBoxAcquired, std::function<void()> onDone) = 0;
};

class LeagueRaces::Absent : public LeagueRaces {
  bool IsTutorial() const override { return false; }
  int LeagueRaceStartTrophies() const override { return 0; }
  int PlayerLeagueIndex() const override { return 0; }
  void EndLeagueRace(bool, std::function<void()> onDone) override { onDone(); }
};

}  // namespace zr
