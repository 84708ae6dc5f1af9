#pragma once

#include <optional>
#include <span>

#include "foundation/scenes/race_role.h"
#include "foundation/settings/race_kinds.h"
#include "foundation/upward.h"
#include "platform/maths/maths.h"

namespace zr {

class CarController;
class Participant;

// How well bots drive: 1 decides exactly, 0 blurs everything.
struct AIDifficulty {
  float common = 0.5f;
  float gate = 0.5f;  // for passing gates
};

// What cars ask of the race that is on, and tell it. Until the session answers, an offline race has started in which
// bots drive, nobody competes and nothing is counted.
class RaceSession {
 public:
  virtual ~RaceSession() = default;

  virtual bool IsRaceScene() const { return true; }  // not a garage
  virtual bool IsGameStarted() const { return true; }
  virtual float RaceTime() const { return 1; }       // seconds since the start
  virtual float CountdownTime() const { return 0; }  // seconds left; above 0 inputs are dropped
  virtual CompetitionType CurrentCompetitionType() const { return CompetitionType::Vantor; }
  struct Place {
    Vec3 position;
    Quat rotation;
  };
  virtual Place StartPlace() const { return {}; }  // of the first car
  virtual std::optional<Vec3> FinishPosition() const { return {}; }
  virtual std::span<const Ref<Participant>> Participants() const { return {}; }
  virtual int GetPosition(const Participant&) const { return -1; }             // 1 leads, -1 unknown
  virtual float GetDistanceToFinish(const CarController&) const { return 0; }  // metres along the road

  // Of the player's car, in a campaign, event or daily-challenge race; other races have none.
  virtual std::optional<int> RecommendedRank() const { return {}; }

  virtual bool IsTeamRace() const { return false; }
  virtual AIDifficulty OpponentDifficulty() const { return {}; }
  virtual AIDifficulty TeammateDifficulty() const { return {}; }  // of bots in the player's team
  virtual int OpponentsLimit() const { return 7; }

  virtual void ResetCarPosition(Participant&, bool /*avoidOtherCars*/) {}
  virtual void RespawnCar(Participant&) {}                     // a new car at a respawn point
  virtual void ChangeScore(Participant&, float /*points*/) {}  // of the contest that runs
  virtual void AddRaceStats(const Participant&, RaceStatsType, int /*count*/ = 1) {}
};

inline RaceSession& Session() { return Upward<RaceSession>::Get(); }

// Cars drive: the race has started, or one of them tries the track on its own.
inline bool IsDrivingTime() { return Session().IsGameStarted() || RaceRole::isSimulatingTrack; }

}  // namespace zr
