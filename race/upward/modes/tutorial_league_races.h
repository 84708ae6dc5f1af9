#pragma once

#include "foundation/upward.h"

namespace zr {

// The offline league races with which a new player begins.
class TutorialLeagueRaces {
 public:
  class Absent;
  virtual ~TutorialLeagueRaces() = default;

  virtual int TutorialOfflineRaceCompleteCount() const = 0;
  virtual int TutorialOfflineRaceMaxCount() const = 0;
};

class TutorialLeagueRaces::Absent : public TutorialLeagueRaces {
  int TutorialOfflineRaceCompleteCount() const override { return 0; }
  int TutorialOfflineRaceMaxCount() const override { return 0; }
};

}  // namespace zr
