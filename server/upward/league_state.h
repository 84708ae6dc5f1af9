#pragma once

#include <string>

#include "foundation/upward.h"

namespace zr {

// The player's league, as the profile and the matchmaking calls need it.
class LeagueState {
 public:
  class Absent;
  virtual ~LeagueState() = default;

  virtual std::string DefaultLeagueId() const = 0;
  virtual int RecordCups() const = 0;
  virtual int GetSelectedSlot() const = 0;  // from 1; -1 before the player has chosen
  virtual void StartOfflineRaceEx(const std::string& raceId) = 0;
  virtual void SetPlayerLeague() = 0;  // gives the local participant the player's current league
};

class LeagueState::Absent : public LeagueState {
  std::string DefaultLeagueId() const override { return {}; }
  int RecordCups() const override { return 0; }
  int GetSelectedSlot() const override { return -1; }
  void StartOfflineRaceEx(const std::string&) override {}
  void SetPlayerLeague() override {}
};

}  // namespace zr
