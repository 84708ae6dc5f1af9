#pragma once

#include "foundation/upward.h"

namespace zr {

// The race that is running or about to start, as scene loads and the server connection need it.
class CurrentRace {
 public:
  class Absent;
  virtual ~CurrentRace() = default;

  virtual bool IsRaceOn() const = 0;  // a race scene exists and its race is on
  virtual bool IsRaceActive()
      const = 0;  // from the request to load it until its result, also while it is paused
  virtual void SetRaceActive(bool active) = 0;
  virtual void ForgetCars() = 0;          // empties the lists of living and destroyed cars
  virtual void CreateOfflineTeams() = 0;  // when the selected race is a multiplayer one
  virtual void CreateFakeMultiplayerTeams() = 0;
};

class CurrentRace::Absent : public CurrentRace {
  bool IsRaceOn() const override { return false; }
  bool IsRaceActive() const override { return false; }
  void SetRaceActive(bool) override {}
  void ForgetCars() override {}
  void CreateOfflineTeams() override {}
  void CreateFakeMultiplayerTeams() override {}
};

}  // namespace zr
