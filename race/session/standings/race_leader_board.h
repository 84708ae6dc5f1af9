#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "race/track/road.h"

namespace zr {

class CarController;
class Participant;
class RaceEndCollider;

// The running order of a race and the order in which the racers finish. Cars are ranked by their way along the road to
// the finish, and in the last stretch by their distance to the finish plane. It also measures each racer's progress and
// the team scores of a race cup. Stands on the Race's object.
class RaceLeaderBoard : public Component {
 public:
  // --- settings ---
  float closeToFinishDistance = 75;   // metres: the radius of the last stretch
  float updateNormalInterval = 0.5f;  // seconds

  static inline Notification<> onUpdate;  // the running order has changed
  static inline Notification<> onTeamScoreChanged;

  static Ref<RaceLeaderBoard> Current();  // of the race; none without one

  // --- one racer ---
  static int PositionOf(const Participant& participant) {
    return Current() ? Current()->GetPosition(participant) : -1;
  }
  int GetPosition(const Participant& participant) const;    // 1 leads; -1 when it isn't ranked
  float GetDistance(const Participant& participant) const;  // metres to the finish, as last measured
  float GetTotalDistancePercent(const Participant& participant) const;            // 0..100
  float GetDistanceToFinish(Ref<CarController> car, bool logPath = false) const;  // measured now

  // --- the racers that still drive ---
  Ref<Participant> GetParticipant(int index) const;  // 0 leads; none while it has no living car
  Ref<Participant> GetNotFinishedLeader() const;
  std::vector<Ref<Participant>> SortedParticipants() const;

  // --- all racers ---
  int GetCount() const { return static_cast<int>(_leaderBoard.size()) + _numFinished + _numFailed; }
  int GetPositionFromTheBottom(int position) const { return GetCount() - position + 1; }
  bool AllTeamsFinished() const { return !_finishedPlayers.empty() && _leaderBoard.empty(); }
  int Team1Score() const { return _team1Score; }
  int Team2Score() const { return _team2Score; }

  // --- the finish ---
  void ReplaceFinishCollider(const RaceEndCollider& finish);
  const Vec3& FinishPosition() const { return _finishPosition; }
  int NumFinishLanes() const { return static_cast<int>(_finishLanes.size()); }
  void OnParticipantRaceOver(Participant& participant, bool finishReached);
  void OnCarFailed(Participant& participant);  // failed racers take the places from the bottom up
  void OnReplaceOpponentInRace(const std::string& previousId, Participant& participant);

  void UpdateLeaderboard();
  void Debug_LogLeaderboard() const;

  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  // A racer that still drives. Its progress is measured piece by piece, a piece for each segment that it enters, so that
  // it stays continuous whichever way the racer takes at a fork.
  struct ParticipantDistance {
    Ref<Participant> participant;
    float distance = 0;               // metres along the road to the finish
    float distanceToFinishPlane = 0;  // metres, negative past it
    bool isCloseToFinish = false;     // it has reached the last stretch; stays set
    float totalDistanceCoveredInPercents = 0;

    // Of the current piece.
    RoadSegmentRef previousSegment;
    std::optional<float> distanceLeft;   // metres to the finish at its start; none until first measured
    float coveredDistanceInPercent = 0;  // at its start
    float segmentStartSplineParameter = 0, curSegmentLength = 0;  // metres
    float curSegmentLengthInPercents = 0;
  };

  const ParticipantDistance* Find(const Participant& participant) const;
  void Remove(const Participant& participant);
  void UpdateDistance(ParticipantDistance& entry, const CarController& car) const;
  bool IsCarOnFinishLine(const ParticipantDistance& entry, const CarController& car) const;
  void MeasureToFinishPlane(ParticipantDistance& entry, const CarController& car) const;
  void MeasureAlongRoad(ParticipantDistance& entry, const CarController& car) const;
  void BeginPiece(ParticipantDistance& entry, const RoadPosition& road, float distance, float end) const;
  std::pair<const Road::PositionOnSpline*, float> ClosestFinishLane(const RoadPosition& road,
                                                                    bool logPath) const;
  void UpdateTeamScores();
  void FixStandingsWithEqualTimes();

  std::vector<Road::PositionOnSpline> _finishLanes;  // one on each segment that the line crosses
  Vec3 _finishPosition;
  Vec3 _finishNormal;  // against the direction of travel

  std::vector<ParticipantDistance> _leaderBoard;   // best first
  std::vector<Ref<Participant>> _finishedPlayers;  // in the order in which they left the running order
  int _numFinished = 0, _numFailed = 0;
  int _team1Score = 0, _team2Score = 0;
  float _timeSinceLastUpdate = 0;  // seconds
  bool _firstUpdate = true;
};

}  // namespace zr
