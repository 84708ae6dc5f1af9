#pragma once

#include <memory>
#include <string>

#include "platform/core/life.h"
#include "platform/scene/routine.h"
#include "race/upward/modes/tutorial_league_races.h"

namespace zr::schema {
struct TStartLeagueRaceResponse;
}  // namespace zr::schema

namespace zr {

// League races that the device runs by itself against bots, while the game server grants them and takes their results.
// They are a new player's first league races, those that the server gives in place of an online match, and the one
// that replaces a search which has taken too long. LeagueManager owns it.
class OfflineLeagueRaceManager : public Living, public TutorialLeagueRaces {
 public:
  int TutorialOfflineRaceCompleteCount() const override;
  int TutorialOfflineRaceMaxCount() const override;
  bool CanStartTutorialOfflineRace() const;

  bool IsOfflineRace() const;
  // An offline race is replacing an online search, whose wait screen has to stay up.
  bool IsStartingFakeLeague() const { return _isStartingFakeLeague; }

  void StartRace();  // one of the tutorial's
  // Without an id it asks the server for one and ends the online search.
  void StartRaceEx(const std::string& raceId);
  void CancelRace();  // stops a start that is still waiting
  void EndRace();     // reports the result

 private:
  static Routine StartTutorialRace(Ref<OfflineLeagueRaceManager> self);
  static Routine StartGrantedRace(Ref<OfflineLeagueRaceManager> self, std::string raceId);
  void RestartAsFakeLeague(const schema::TStartLeagueRaceResponse& grant);
  void Launch(const std::string& raceId);
  void OnStartFailed(const std::string& reason);

  std::string _raceId;  // granted and not yet reported
  Routine _startingRace;
  // Counts those for a race without an id, and cancels. Only an answer to the last one changes anything.
  int _request = 0;
  bool _isStartingFakeLeague = false;
};

}  // namespace zr
