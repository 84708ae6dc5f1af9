/*
 * Extends a timed route ahead of a traffic car and turns the car's offset from the point that is
 * due now into a forward and a sideways speed. The constructor lays the first point and fixes a
 * seed. UpdateSpline then appends points, each worked out from the one before, and the two
 * Validate methods only read the route. Programs that agree on the start, the seed and the road
 * therefore get the same points and due times. UpdateSpline has to keep running, because the
 * Validate methods change nothing once the route isn't valid for the current time.
 */
#include "race/traffic/ambient/statist_drive_processor.h"

#include <algorithm>
#include <ranges>

#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/track/road.h"

namespace zr {
namespace {

// FNV-1a. The standard library's hash may differ between the race server and a client.
uint32_t FixedHash(std::string_view text) {
  uint32_t hash = 2166136261u;
  // The bytes have to be unsigned: a signed char above 127 would be sign-extended and give another
  // hash. The product wraps at 32 bits, which unsigned arithmetic defines.
  for (const unsigned char byte : text) hash = (hash ^ byte) * 16777619u;
  return hash;
}

// Each program makes up its own id for a traffic car's driver, but all know the one that the race server has given.
std::string SharedIdOf(const Participant& driver) {
  // Without a car, or before the car has its server id, this falls back to the local id, and the
  // seeds of two programs would differ. The driver must have its car before the route is
  // constructed.
  const auto serverId = driver.currentCarController ? driver.currentCarController->ServerId() : std::nullopt;
  return serverId ? std::to_string(*serverId) : driver.id;
}

float WidthAtStart(const RoadSegment& segment) {
  return Distance(segment.Lanes()[0].LeftEdgePosition(), segment.Lanes()[1].LeftEdgePosition());
}

float LaneNear(const RoadSegment& segment, const Vec3& position, float otherwise) {
  constexpr float reach = 10;  // metres
  SplineSurface::Place found;
  return segment.Surfaces()[0].GetClosestPoint(position, reach, found) ? found.interpolation : otherwise;
}

}  // namespace

// Later due times add up from the first point, so a client has to pass the spawn tick; its own
// current time would shift the whole route. An unknown segment leaves the route empty.
StatistDriveProcessor::StatistDriveProcessor(const Participant& participant, int segmentId,
                                             float splineParameter, float fLane, std::optional<int> tick)
    : _seed(UNetwork::IsConnected() ? uint32_t(segmentId) + FixedHash(SharedIdOf(participant))
                                    : uint32_t(Random::Shared().Range(0, 10))) {
  if (const RoadSegment* segment = Road::GetSegmentByIndex(segmentId))
    _driveSpline.AddPoint(segmentId, splineParameter, fLane,
                          tick ? float(*tick) * Time::Step() : CurrentTime(),
                          segment->Surfaces()[0].Evaluate(splineParameter, fLane));
}

// Due times and this clock must share one base: race time when offline, ticks times the step
// length when connected.
float StatistDriveProcessor::CurrentTime() {
  if (!UNetwork::IsConnected()) return RaceEndController::RaceTime();
  if (UNetwork::IsClient()) return float(UNetwork::ClientTick()) * Time::Step();
  return UNetwork::IsServer() ? float(UNetwork::ServerTick()) * Time::Step() : -1;
}

void StatistDriveProcessor::UpdateSpline() {
  constexpr float shortestLeg = 0.5f;  // metres; the route refuses two points with one time
  // Tops the route up to its capacity of 50 * 1 / 10 = 5 points. If 3 are still available, 2 are
  // added.
  for (int missing = predictionPointsCapacity - _driveSpline.GetCapacityAvailable(CurrentTime()); missing > 0;
       --missing) {
    const CarDriveSpline::SplinePoint last = _driveSpline.GetLastSplinePoint();
    const Place next = PlaceAfter(last);
    if (!next.segment) return;
    const CurvePointFast point = next.segment->Surfaces()[0].Evaluate(next.splineParam, next.fLane);
    // Due times come from the straight distance at route speed: a leg of 10 metres adds 10 / 25 =
    // 0.4 seconds, and the shortest leg still adds 0.02.
    const float leg = std::max(Distance(last.position, point.position), shortestLeg);
    _driveSpline.AddPoint(next.segment->Id(), next.splineParam, next.fLane, last.time + leg / routeSpeed,
                          point);
  }
}

StatistDriveProcessor::Place StatistDriveProcessor::PlaceAfter(
    const CarDriveSpline::SplinePoint& last) const {
  const RoadSegment* segment = Road::GetSegmentByIndex(last.segmentId);
  if (!segment) return {};
  // The end must be near both in a straight line and along the road. From there the next point is
  // already the start of an exit, so no point is laid in the last stretch. On a straight segment
  // of 100 metres, a point at 75 is followed by one at 0 on the next segment.
  if (Distance(last.position, segment->GetEdgePosition(Side::Right)) <= predictionPointsCrossRoadGap &&
      RoadPositionStatic::GetDistanceToSegmentEnd(last.segmentId, last.splineParam, last.fLane) <=
          predictionPointsCrossRoadGap)
    return PlaceAcrossCrossRoad(*segment, last.fLane);

  const float further = last.splineParam + predictionPointsDistance, length = segment->Lanes()[0].Length();
  if (further <= length) return {segment, further, last.fLane};
  const RoadSegmentEdge* link = segment->RightEdge().defaultSegment;
  if (!link) return {};
  return {link->segment, further - length, LaneNear(*link->segment, last.position, last.fLane)};
}

StatistDriveProcessor::Place StatistDriveProcessor::PlaceAcrossCrossRoad(const RoadSegment& segment,
                                                                         float fLane) const {
  constexpr float muchWider = 1.5f, outermostLane = 0.2f;
  const CrossRoad* crossRoad = segment.RightEdge().crossRoad;
  if (!crossRoad) return {};
  // An exit is a segment that touches the crossroad with its left edge, its start, since routes
  // run from left to right.
  auto exits = crossRoad->Edges() | std::views::filter([](const RoadSegmentEdge* edge) {
                 return edge->side == Side::Left && !edge->segment->IsDisabled();
               });
  const auto count = uint32_t(std::ranges::distance(exits));
  if (count == 0) return {};
  // The choice must not draw a new random number, or the programs would part here. With segment 7,
  // seed 4 and 3 exits, 11 % 3 = 2 picks the third. This relies on the same order of edges and the
  // same disabled segments everywhere.
  const RoadSegment& next =
      *(*std::ranges::next(exits.begin(), (uint32_t(segment.Id()) + _seed) % count))->segment;
  // On a much wider road the same lane fraction would lie far aside, so the lane nearest to the
  // end of the old segment is taken and kept within 0.2 to 0.8. Otherwise the fraction carries
  // over unchanged.
  if (WidthAtStart(next) > muchWider * WidthAtStart(segment)) {
    const float end = std::max(segment.Lanes()[0].Length(), segment.Lanes()[1].Length());
    fLane = Clamp(LaneNear(next, segment.Surfaces()[0].EvaluatePosition(end, fLane), fLane), outermostLane,
                  1 - outermostLane);
  }
  return {&next, 0, fLane};
}

void StatistDriveProcessor::ValidateSpeed(CarState& state) const {
  constexpr float catchUpRate = 2, fastestCatchUp = 5;  // per second, and metres per second
  const float now = CurrentTime();
  if (!_driveSpline.IsValid(now)) return;
  // Positive when the car lags behind its due place, measured along the route. At a due speed of
  // 25, a lag of 2 metres gives 29, and a lag of 10 gives 30 because of the limit.
  const float behind = Dot(_driveSpline.GetPosition(now) - state.physics.rigidbodyInput.position,
                           _driveSpline.GetRotation(now) * Vec3::Forward());
  state.physics.forwardSpeed =
      _driveSpline.GetSpeed(now) + Clamp(catchUpRate * behind, -fastestCatchUp, fastestCatchUp);
}

void StatistDriveProcessor::ValidateSteering(CarState::Physics& physics) const {
  constexpr float perDegreeOff = 0.5f, perMetreAside = 2;  // degrees of steering
  const float now = CurrentTime();
  if (!_driveSpline.IsValid(now)) return;
  const RigidbodyState& body = physics.rigidbodyInput;
  const float off = SignedAngle(body.rotation * Vec3::Forward(), _driveSpline.GetTangentSmooth(now),
                                body.rotation * Vec3::Up());
  const float aside = Dot(_driveSpline.GetNormalDistance(now, body.position), body.rotation * Vec3::Right());
  physics.autoSteering = 0;
  // The heading error and the sideways offset add up: 10 degrees off and 1 metre aside give 5 - 2
  // = 3.
  physics.strafeSpeed = perDegreeOff * off - perMetreAside * aside;
}

}  // namespace zr
