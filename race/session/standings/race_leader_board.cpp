/*
 * Ranks the cars of a race, measures their progress and gives out the final places. OnFrame calls
 * UpdateLeaderboard at intervals; it measures each driving racer's car, along the road or to the
 * finish plane, sorts the running order and announces a change. A racer leaves that order for
 * _finishedPlayers through OnParticipantRaceOver or OnCarFailed, and from then on its
 * positionOnFinish, which is 0 while it drives, answers for it. ReplaceFinishCollider has to come
 * before the measuring, because without finish lanes no distance can be found.
 */
#include "race/session/standings/race_leader_board.h"

#include "foundation/containers/lists.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/state/car_state.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/flow/race_end_collider.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/modes/last_standing_mode_manager.h"
#include "race/session/scene/race.h"
#include "race/session/spawning/car_spawn_manager.h"

namespace zr {
namespace {

// A piece counts as driven a little before its end, because cars leave a segment early at a crossroad.
constexpr float compensateForCrossroadsCoefficient = 1.2f;
// The last stretch begins with at least this much progress, and what is left up to 100 is spread
// over the way to the finish plane.
constexpr float lastStretchStartPercent = 98;

// A whole of 0, such as a piece without length, gives 0 instead of a division by zero.
float ShareOf(float part, float whole) { return whole == 0 ? 0 : part / whole; }

const Vec3& PhysicsPosition(const CarController& car) { return car.State().physics.rigidbodyOutput.position; }

}  // namespace

template struct Registered<RaceLeaderBoard>;

Ref<RaceLeaderBoard> RaceLeaderBoard::Current() {
  const Ref<Race> race = Race::Instance();
  return race ? race->LeaderBoard() : nullptr;
}

void RaceLeaderBoard::OnStarted() {
  // Without a mediator the board still ranks, but it isn't told when an opponent is replaced.
  if (const Ref<RaceEventsMediator> bus = RaceEventsMediator::Instance())
    bus->onReplaceOpponentInRace.Add(this, &RaceLeaderBoard::OnReplaceOpponentInRace);
}

void RaceLeaderBoard::OnFrame() {
  if (!Race::Instance()) return;  // the search for the next race has removed it, but its scene still runs
  _timeSinceLastUpdate += Time::Delta();
  // The first update runs at once, and later ones when more than the interval has passed.
  // UpdateLeaderboard clears _firstUpdate, so a direct call to it before the first frame also ends
  // the special case.
  if (!_firstUpdate && _timeSinceLastUpdate <= updateNormalInterval) return;
  _timeSinceLastUpdate = 0;
  UpdateLeaderboard();
}

// --- queries ---

const RaceLeaderBoard::ParticipantDistance* RaceLeaderBoard::Find(const Participant& participant) const {
  const auto found = std::ranges::find(_leaderBoard, &participant,
                                       [](const auto& entry) { return entry.participant.Get(); });
  return found == _leaderBoard.end() ? nullptr : &*found;
}

int RaceLeaderBoard::GetPosition(const Participant& participant) const {
  // A final place no longer depends on the running order. The others rank behind those who have
  // finished: with 2 finished, the entry at index 0 gets 2 + 0 + 1 = 3.
  if (participant.positionOnFinish != 0) return participant.positionOnFinish;
  const ParticipantDistance* entry = Find(participant);
  return entry ? _numFinished + static_cast<int>(entry - _leaderBoard.data()) + 1 : -1;
}

float RaceLeaderBoard::GetDistance(const Participant& participant) const {
  if (participant.positionOnFinish != 0) return 0;
  if (const ParticipantDistance* entry = Find(participant)) return entry->distance;
  // An unranked racer gets 0 just as a finished one does, so the log is what tells them apart.
  LogError("GetDistance: NOT FOUND!");
  return 0;
}

float RaceLeaderBoard::GetTotalDistancePercent(const Participant& participant) const {
  if (participant.positionOnFinish != 0) return participant.coveredDistancePercent;
  if (const ParticipantDistance* entry = Find(participant)) return entry->totalDistanceCoveredInPercents;
  LogError("GetTotalDistancePercent: NOT FOUND!");
  return 0;
}

float RaceLeaderBoard::GetDistanceToFinish(Ref<CarController> car, bool logPath) const {
  if (car) return ClosestFinishLane(car->RoadState(), logPath).second;
  LogError("GetDistanceToFinish: carController == null!");
  return Road::unreachable;
}

// The first lane when none can be reached, and null when there is none.
std::pair<const Road::PositionOnSpline*, float> RaceLeaderBoard::ClosestFinishLane(const RoadPosition& road,
                                                                                   bool logPath) const {
  std::pair<const Road::PositionOnSpline*, float> closest{nullptr, Road::unreachable};
  for (const Road::PositionOnSpline& finish : _finishLanes) {
    const float distance = Road::GetDistanceTo(road, *finish.lane, finish.splinePosition, logPath, true);
    if (!closest.first || distance < closest.second) closest = {&finish, distance};
  }
  return closest;
}

Ref<Participant> RaceLeaderBoard::GetParticipant(int index) const {
  const Ref<Participant> participant = At(_leaderBoard, index).participant;
  const Ref<CarController> car = participant ? participant->currentCarController : nullptr;
  // A racer without a living car gives null instead of the next one in the order, so a caller that
  // walks through the indexes can meet gaps.
  return car && car->Destructible()->IsAlive() ? participant : nullptr;
}

Ref<Participant> RaceLeaderBoard::GetNotFinishedLeader() const { return At(_leaderBoard, 0).participant; }

std::vector<Ref<Participant>> RaceLeaderBoard::SortedParticipants() const {
  const auto participants = _leaderBoard | std::views::transform(&ParticipantDistance::participant);
  return {participants.begin(), participants.end()};
}

// --- the running order ---

void RaceLeaderBoard::UpdateLeaderboard() {
  // A racer that is gone leaves a null reference behind. Such entries go first, so that they take
  // up no place in the order or in the team scores.
  std::erase_if(_leaderBoard, [](const ParticipantDistance& entry) { return !entry.participant; });
  // Only racers with a car are measured. One that waits for its respawn keeps its entry with the
  // last distance, and so stays ranked.
  for (const CarController* car : CarController::Instances()) {
    const Ref<Participant> participant = car->Player();
    // A finished racer's car may still be on the track. Entering it again would count the racer
    // twice.
    if (!participant || participant->isNotPlayable || participant->positionOnFinish != 0) continue;
    auto entry = std::ranges::find(_leaderBoard, participant, &ParticipantDistance::participant);
    // The iterator is taken from insert, because adding an entry can move the others and
    // invalidate the old one.
    if (entry == _leaderBoard.end()) entry = _leaderBoard.insert(entry, {participant});
    UpdateDistance(*entry, *car);
  }
  // The sort is stable, so racers with equal distances keep their order and cause no change.
  const bool hasChanged =
      InsertionStableSort(_leaderBoard, [](const ParticipantDistance& a, const ParticipantDistance& b) {
        // A distance to the plane can't be compared with one along the road, so everybody in the
        // last stretch goes before everybody who isn't. Only racers of the same kind are compared
        // by distance.
        if (a.isCloseToFinish != b.isCloseToFinish) return a.isCloseToFinish;
        return a.isCloseToFinish ? a.distanceToFinishPlane < b.distanceToFinishPlane
                                 : a.distance < b.distance;
      });
  if (RaceEndController::IsMultiplayer()) UpdateTeamScores();
  // The exchange stands first because || would skip it after a change, and the flag would then
  // stay set.
  if (std::exchange(_firstUpdate, false) || hasChanged) onUpdate.SafetyInvoke();
}

void RaceLeaderBoard::UpdateDistance(ParticipantDistance& entry, const CarController& car) const {
  if (IsCarOnFinishLine(entry, car))
    MeasureToFinishPlane(entry, car);
  else
    MeasureAlongRoad(entry, car);
}

// A car's way along the road is measured first: on a loop the grid may stand close behind the finish.
bool RaceLeaderBoard::IsCarOnFinishLine(const ParticipantDistance& entry, const CarController& car) const {
  // Once marked, a racer stays marked, so a car that has crossed the line is still measured by the
  // plane instead of along the road.
  if (entry.isCloseToFinish) return true;
  // entry.distance is still that of the previous update, so the last stretch begins with a racer's
  // second measurement at the earliest. With the default radius of 75 m, the way along the road
  // must be no longer than 225 m, which keeps out a car that is near the line but has a long way
  // to go.
  if (!entry.distanceLeft || entry.distance > 3 * closeToFinishDistance) return false;
  const RoadPosition& road = car.RoadState();
  // On a finish segment, a car beyond the line hasn't reached the last stretch: with the finish at
  // 100 m, a car at 120 m is kept out even though it is only 20 m away.
  const bool isFinishBehind = std::ranges::any_of(_finishLanes, [&](const Road::PositionOnSpline& finish) {
    return finish.segmentId == road.segmentId && road.splineParameter > finish.splinePosition;
  });
  return !isFinishBehind && Distance(_finishPosition, PhysicsPosition(car)) <= closeToFinishDistance;
}

void RaceLeaderBoard::MeasureToFinishPlane(ParticipantDistance& entry, const CarController& car) const {
  // The normal points against the direction of travel, so a car 30 m before the line gets 30 and
  // one 5 m past it gets -5.
  entry.distanceToFinishPlane = Dot(PhysicsPosition(car) - _finishPosition, _finishNormal);
  // On the first call the last piece begins here. A racer that enters with 90 percent at 70 m is
  // lifted to 98 and has 70 m left; at 35 m its share is 0.5, which gives 98 + floor(2 * 0.5) =
  // 99.
  if (!std::exchange(entry.isCloseToFinish, true)) {
    entry.coveredDistanceInPercent = std::max(lastStretchStartPercent, entry.totalDistanceCoveredInPercents);
    entry.distanceLeft = entry.distanceToFinishPlane;
  }
  // Clamped, so that a car past the plane stays at 100 percent and one that rolls back doesn't
  // fall below the start of the piece.
  const float share =
      Clamp01(ShareOf(*entry.distanceLeft - entry.distanceToFinishPlane, *entry.distanceLeft));
  entry.totalDistanceCoveredInPercents =
      entry.coveredDistanceInPercent + std::floor((100 - entry.coveredDistanceInPercent) * share);
}

void RaceLeaderBoard::MeasureAlongRoad(ParticipantDistance& entry, const CarController& car) const {
  const RoadPosition& road = car.RoadState();
  const RoadSegment* segment = RoadPositionStatic::GetSegment(road);
  const auto [finish, distance] = ClosestFinishLane(road, false);
  // Also inside a crossroad, where the progress waits: otherwise a car there would lose places to those behind it.
  entry.distance = distance;
  // The ranking distance is stored even when it is unreachable, but the progress then keeps its
  // last value.
  if (!segment || !finish || distance == Road::unreachable) return;

  const bool isOnNewSegment = entry.previousSegment != RoadSegmentRef(segment);
  // The very first piece begins even inside a crossroad, since without one there would be nothing
  // to measure the progress against.
  if (isOnNewSegment && entry.distanceLeft && road.isInsideCrossroad) return;
  // The piece ends at the finish if that lies on this segment, otherwise at the end of the
  // segment's first lane. With the finish at 150 m, a car that enters at 10 m gets a piece of 140
  // m.
  if (isOnNewSegment)
    BeginPiece(
        entry, road, distance,
        finish->segmentId == road.segmentId ? finish->splinePosition : segment->Lanes().front().Length());
  // Halfway through a piece this is 0.5, which the coefficient raises to 0.6. The piece therefore
  // counts as complete after five sixths of its length, and the clamp keeps it from giving more
  // than its share.
  const float driven =
      ShareOf(road.splineParameter - entry.segmentStartSplineParameter, entry.curSegmentLength);
  entry.totalDistanceCoveredInPercents =
      entry.coveredDistanceInPercent +
      Round(entry.curSegmentLengthInPercents * Clamp01(driven * compensateForCrossroadsCoefficient));
}

// The piece from the car to `end` on its segment gets its share of the percent that are left.
void RaceLeaderBoard::BeginPiece(ParticipantDistance& entry, const RoadPosition& road, float distance,
                                 float end) const {
  entry.previousSegment = RoadSegmentRef(road.segmentId);
  // The new piece builds on the percent reached so far, so a change of segment or a detour doesn't
  // make the progress jump.
  entry.coveredDistanceInPercent = entry.totalDistanceCoveredInPercents;
  entry.distanceLeft = distance;
  entry.segmentStartSplineParameter = road.splineParameter;
  entry.curSegmentLength = end - road.splineParameter;
  // With 40 percent covered and 1000 m to go, a piece of 200 m is worth 200 / 1000 * 60 = 12
  // percent.
  entry.curSegmentLengthInPercents =
      ShareOf(entry.curSegmentLength, distance) * (100 - entry.coveredDistanceInPercent);
}

void RaceLeaderBoard::UpdateTeamScores() {
  const TeamCompetitionSettings& points = GameplaySettings::TeamCompetition();
  int team1 = 0, team2 = 0;
  const auto add = [&](Ref<Participant> participant, int place) {
    // Any team number other than 1 scores for the second team.
    if (participant) (participant->team == 1 ? team1 : team2) += points[place];
  };
  for (int place = 0; const Ref<Participant>& participant : _finishedPlayers) add(participant, place++);
  // Places count from 0 here: with 3 racers finished, the first one still driving gets points[3].
  for (int place = _numFinished; const ParticipantDistance& entry : _leaderBoard)
    add(entry.participant, place++);
  if (team1 == _team1Score && team2 == _team2Score) return;
  _team1Score = team1;
  _team2Score = team2;
  onTeamScoreChanged.SafetyInvoke();
}

// --- the finish ---

void RaceLeaderBoard::ReplaceFinishCollider(const RaceEndCollider& finish) {
  _finishPosition = finish.Object().Position();
  _finishLanes.clear();
  for (const RoadSegment* segment : finish.RoadSegments())
    _finishLanes.push_back(Road::FindClosestLaneOnSegment(_finishPosition, *segment));
  // A collider that names no segments takes the closest lane at any distance.
  if (_finishLanes.empty())
    _finishLanes.push_back(Road::FindClosestLane(_finishPosition, std::numeric_limits<float>::max()));
  // Done after the fallback too, because a search may find no lane, and the loop below reads
  // through the lane pointer.
  std::erase_if(_finishLanes, [](const Road::PositionOnSpline& lane) { return !lane; });
  // A car's place is measured along the left lane of the strip that it drives on. In a bend the right lane has another
  // length, so the finish is measured in the same way.
  for (Road::PositionOnSpline& lane : _finishLanes) {
    RoadPosition place;
    // If the finish can't be attached to the segment, the lane stays as it was found.
    if (RoadPositionStatic::TryAttachToSegment(place, _finishPosition, lane.lane->segment))
      lane = {&RoadPositionStatic::GetCurrentLane(place), place.splineParameter, lane.segmentId};
  }
  if (!_finishLanes.empty())
    _finishNormal = -CarSpawnManager::GetRoadSampleByPosition(_finishPosition).forward;
}

void RaceLeaderBoard::Remove(const Participant& participant) {
  std::erase_if(_leaderBoard,
                [&](const ParticipantDistance& entry) { return entry.participant.Get() == &participant; });
}

void RaceLeaderBoard::OnParticipantRaceOver(Participant& participant, bool finishReached) {
  // The time stops before the update, and only for a racer without a place, so a repeated call
  // can't change a final time.
  if (participant.positionOnFinish == 0) participant.StopRaceTime();
  UpdateLeaderboard();
  // Checked after the update, which also refreshes the others. A racer that already has a place
  // isn't given a second one.
  if (participant.positionOnFinish != 0 || participant.isNotPlayable) return;

  // Has to come before Remove, which deletes the entry with the progress.
  if (const ParticipantDistance* entry = Find(participant))
    participant.coveredDistancePercent = finishReached ? 100 : entry->totalDistanceCoveredInPercents;
  if (LastStandingModeManager::IsSelected()) {
    participant.positionOnFinish = GetCount() - _numFailed++;
    Remove(participant);
    return _finishedPlayers.push_back(participant);
  }
  Remove(participant);
  // The racer moves from one count to the other, so GetCount stays the same and so do the places
  // of the rest. With 2 finished, the leader on the road was third and now gets ++2 = 3.
  participant.positionOnFinish = ++_numFinished;
  _finishedPlayers.push_back(participant);
  // When time runs out everybody stops at once, and the places are those of the running order.
  if (!participant.isBot && finishReached) FixStandingsWithEqualTimes();
}

// A human goes before a bot with the same time.
void RaceLeaderBoard::FixStandingsWithEqualTimes() {
  // The comparison below reads through the references, so racers that are gone must be dropped
  // first.
  std::erase(_finishedPlayers, nullptr);
  const bool hasChanged = InsertionStableSort(_finishedPlayers, [](Ref<Participant> a, Ref<Participant> b) {
    // The time decides first. At equal times false sorts before true, which puts the human ahead.
    return std::pair(a->stoppedTime, a->isBot) < std::pair(b->stoppedTime, b->isBot);
  });
  if (!hasChanged) return;
  for (int position = 0; const Ref<Participant>& participant : _finishedPlayers)
    participant->positionOnFinish = ++position;
}

void RaceLeaderBoard::OnCarFailed(Participant& participant) {
  participant.StopRaceTime();
  UpdateLeaderboard();
  if (participant.isNotPlayable) return;
  // Of 8 racers the first to fail gets 8 - 0 = 8 and the second 8 - 1 = 7. GetCount still includes
  // this racer's entry here, so the place has to be read before the failure is counted and the
  // entry removed.
  participant.positionOnFinish = GetCount() - _numFailed;
  _finishedPlayers.push_back(participant);
  ++_numFailed;
  Remove(participant);
}

void RaceLeaderBoard::OnReplaceOpponentInRace(const std::string& previousId, Participant& participant) {
  for (ParticipantDistance& entry : _leaderBoard) {
    if (!entry.participant || entry.participant->id != previousId) continue;
    entry.participant = participant;
    // The newcomer takes over the entry with its progress. Until its own car is measured, this
    // distance ranks it behind the racers on the road whose way is known.
    entry.distance = Road::unreachable;
    return;
  }
  LogInfo("Replace: opponent NOT found!");
}

void RaceLeaderBoard::Debug_LogLeaderboard() const {
  constexpr size_t width = 52;
  if (_leaderBoard.empty()) return;
  LogInfo(std::string(width, '='));
  // Numbers only those who still drive, from 1, so the figures differ from GetPosition once
  // somebody has finished.
  for (int place = 0; const ParticipantDistance& entry : _leaderBoard) {
    const Participant& racer = *entry.participant;
    const RoadSegment* segment = entry.previousSegment.Segment();
    LogInfo("{0}. {1} (distance = {2}) Segment = {3}. (Finished: {4})", ++place,
            racer.currentCarController ? racer.currentCarController->Name() : racer.name, entry.distance,
            segment ? segment->name : "null", racer.positionOnFinish != 0);
  }
  LogInfo(std::string(width, '-'));
}

void RaceLeaderBoard::Describe(FieldTable& table) {
  table.Field("closeToFinishDistance", &RaceLeaderBoard::closeToFinishDistance);
  table.Field("updateNormalInterval", &RaceLeaderBoard::updateNormalInterval);
}

}  // namespace zr
