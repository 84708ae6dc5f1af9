/*
 * Keeps a car's RoadPosition on the road while the car moves, and follows the road from it. A
 * place consists of a segment, a surface in it, a fraction across that surface from its left lane
 * (0) to its right one (1), and metres along the left lane. UpdateTarget stores where the car is;
 * Validate then derives the place, trying the crossroad's branches or the preferred segments
 * first, the old segment next and the whole road last. The traces copy the place into a TraceState
 * and move only that copy, sideways within the segment and forward across segment ends, where
 * SelectNextLane names the way on.
 */
#include "race/track/road_position_static.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "platform/core/log.h"
#include "race/track/cross_road.h"
#include "race/track/road.h"

namespace zr {
namespace {

using Sample = RoadPositionStatic::Sample;
using TraceState = RoadPositionStatic::TraceState;

Sample ToSample(const CurvePointFast& point) {
  return {point.position, point.Forward(), point.Up(), point.Right()};
}

TraceState StateOf(const RoadPosition& position) {
  return {RoadSegmentRef(position.segmentId), position.laneIndex, position.laneInterpolator,
          position.splineParameter};
}

// Decides for the whole file whether a place is attached: null for an unknown segment and for a
// lane index that has no surface. A segment with n lanes has n - 1 surfaces, so the last lane's
// index fails here although the lane exists.
const SplineSurface* SurfaceOf(const TraceState& state) {
  const RoadSegment* segment = Road::GetSegmentByIndex(state.segment.segmentId);
  const bool exists =
      segment && state.laneIndex >= 0 && state.laneIndex < static_cast<int>(segment->Surfaces().size());
  return exists ? &segment->Surfaces()[state.laneIndex] : nullptr;
}

Sample SampleAt(const TraceState& state) {
  const SplineSurface* surface = SurfaceOf(state);
  return surface ? ToSample(surface->Evaluate(state.splineParameter, state.laneInterpolator)) : Sample{};
}

// Never leaves the segment.
void MoveSideways(TraceState& state, float offset) {
  // May be null here; the SurfaceOf test on the next line also covers that, so it must come before
  // the first use of the segment.
  const RoadSegment* segment = state.segment.Segment();
  if (!SurfaceOf(state)) return;
  const std::vector<SplineSurface>& surfaces = segment->Surfaces();
  const int last = static_cast<int>(surfaces.size()) - 1;
  // Each round crosses one surface at most. With widths of 8 and 4 m, a start at 0.5 and an offset
  // of 6 m, the interpolator becomes 0.5 + 6 / 8 = 1.25; the 0.25 too much is 2 m, which gives 0.5
  // on the next surface. A rest of up to a millimetre is dropped.
  while (std::fabs(offset) > 0.001f) {
    const SplineSurface& surface = surfaces[state.laneIndex];
    const float width = Distance(surface.EvaluatePosition(state.splineParameter, 0),
                                 surface.EvaluatePosition(state.splineParameter, 1));
    state.laneInterpolator += offset / width;
    const bool toRight = offset > 0;
    if (toRight ? state.laneInterpolator <= 1 : state.laneInterpolator >= 0) return;
    // On the outermost surface the place stops at the border and the rest of the offset is lost.
    if (state.laneIndex == (toRight ? last : 0)) {
      state.laneInterpolator = toRight ? 1 : 0;
      return;
    }
    if (toRight) {
      offset = width * (state.laneInterpolator - 1);
      // The parameter counts metres along the surface's left lane, and that lane changes with the
      // surface. Going right, the surface being left knows both lanes, so the conversion comes
      // before the index moves.
      state.splineParameter = surface.ConvertSplineParamFromLeftToRight(state.splineParameter);
      state.laneInterpolator = 0;
      ++state.laneIndex;
    } else {
      offset = width * state.laneInterpolator;
      state.laneInterpolator = 1;
      --state.laneIndex;
      // Going left, it is the surface just entered that has the old left lane as its right border,
      // so here the index has to move first.
      state.splineParameter =
          surfaces[state.laneIndex].ConvertSplineParamFromRightToLeft(state.splineParameter);
    }
  }
}

// Where a lane goes on across the segment end that a trace has reached. `from` chooses the branch that lies most
// straight ahead of it; without it the default one is taken.
const RoadLane* Continuation(const RoadLane* lane, bool isForward, const RoadPosition* from) {
  if (!lane) return nullptr;
  const std::optional<RoadLane::Edge>& edge = isForward ? lane->rightEdge : lane->leftEdge;
  if (!edge) return nullptr;
  // The direction is taken from the trace's starting position, not from the place it has reached.
  // A trace over several segment ends therefore measures every branch against the same point and
  // heading.
  const int link = from ? RoadPositionStatic::GetPrioritySegmentIndex(
                              RoadPositionStatic::GetClosestPoint(*from), *edge, true)
                        : -1;
  return RoadPositionStatic::SelectNextLane(&*edge, link, true);
}

// Puts the state onto the surface to the right of `lane`; the last lane has none and is the right border of the one
// before. False where the segment has no surface.
bool EnterLane(TraceState& state, const RoadLane& lane, float interpolator) {
  const int last = static_cast<int>(lane.segment->Surfaces().size()) - 1;
  if (last < 0) return false;
  state.segment = lane.segment;
  state.laneIndex = std::min(lane.indexInSegment, last);
  state.laneInterpolator = lane.indexInSegment > last ? 1 : interpolator;
  return true;
}

// Moves the state by `offset` metres, crossing as many segment ends as needed. The loop does not
// change the offset itself: it relies on TraceForward to leave the remaining metres in it, and the
// parameter at the end that was reached. On false the state stays at the last place reached.
bool MoveForward(TraceState& state, float offset, const RoadPosition* from) {
  if (!std::isfinite(offset)) return false;
  for (;;) {
    const SplineSurface* surface = SurfaceOf(state);
    if (!surface) return false;
    if (surface->TraceForward(offset, state.splineParameter, state.laneInterpolator)) return true;

    const RoadLane& lane = state.Lane();
    // The trace has stopped at one of the two ends, so the half of the lane it is in tells which
    // one.
    const bool isForward = state.splineParameter > lane.Length() * 0.5f;
    // Both borders of the surface are continued separately, because the next segment may have a
    // different number of lanes between them.
    const RoadLane* left = Continuation(&lane, isForward, from);
    const RoadLane* right = Continuation(lane.RightLaneIgnoreUseful(), isForward, from);
    if (!left && !right) {
      LogWarning("End of the segment is reached: {0}", lane.segment->name);
      return false;
    }
    const RoadLane* next = left ? left : right;
    float interpolator = state.laneInterpolator;
    if (!left || !right)
      LogWarning(left ? "Unusual case 2: {0}" : "Unusual case 1: {0}", lane.segment->name);
    else if (left == right)
      interpolator = 0;  // the road narrows to one line
    else if (interpolator > 0.5f)
      next = right->LeftLaneIgnoreUseful();
    // A void lane ends the trace here too: its segment has a single lane and therefore no surface.
    if (!next || !EnterLane(state, *next, interpolator)) return false;
    // Has to follow EnterLane, since Lane() must already be the left lane of the new surface.
    // Leaving through a right edge enters at the start of the next segment, leaving through a left
    // edge at the end.
    state.splineParameter = isForward ? 0 : state.Lane().Length();
  }
}

// Attaches to the one of several segments that fits best, and leaves out those that are too far away. Failed tries leave
// the position on the last segment that took it: Validate goes on from there.
bool TryAttachToNextSegment(RoadPosition& position, float radius, uint8_t* ids, uint8_t& count) {
  constexpr float attachRadius = 20;
  const Vec3& target = position.targetPosition;
  // The list is filtered in place, and `ids` and `count` belong to the caller: when Validate
  // passes the preferred segments, an id dropped here stays dropped in later steps. A single id is
  // not filtered.
  if (count > 1) {
    auto isTooFar = [&](uint8_t id) {
      const RoadSegment* segment = Road::GetSegmentByIndex(id);
      if (!segment) return true;
      // The current segment and those shorter than 200 m are kept whatever their distance.
      // Disabled ones stay in the list as well, but TryAttachToSegment refuses them.
      if (segment->IsDisabled() || id == position.segmentId || segment->Lanes().front().Length() < 200)
        return false;
      return LengthSquared(segment->GetEdgePosition(Side::Left) - target) > 10000 ||
             LengthSquared(segment->GetEdgePosition(Side::Right) - target) <= 2500;
    };
    uint8_t* end = std::remove_if(ids, ids + count, isTooFar);
    std::fill(end, ids + count, 0);
    count = static_cast<uint8_t>(end - ids);
  }
  auto tryAttach = [&](uint8_t id) {
    return RoadPositionStatic::TryAttachToSegment(position, target, Road::GetSegmentByIndex(id), false, false,
                                                  -1, attachRadius);
  };
  // Valid only right after a successful try, as it reads the place that try has written.
  // TryAttachToSegment uses the first surface only, hence front().
  auto squaredOffset = [&] {
    const SplineSurface& surface = RoadPositionStatic::GetSegment(position)->Surfaces().front();
    return LengthSquared(surface.EvaluatePosition(position.splineParameter, position.laneInterpolator) -
                         target);
  };
  // The search radius of 20 m is wider than the radius a caller accepts, so the distance is tested
  // once more. An empty list passes this line, finds no candidate and gives false.
  if (count == 1) return tryAttach(ids[0]) && squaredOffset() < radius * radius;

  struct Candidate {
    TraceState place;
    float squaredOffset;
  };
  // Every try overwrites the position, so the candidates are kept as copies: the one nearest to
  // the target and the one whose direction fits the target's best.
  std::optional<Candidate> closest, bestAligned;
  float smallestAngle = std::numeric_limits<float>::infinity();
  for (int i = 0; i < count; ++i) {
    if (!tryAttach(ids[i])) continue;
    const Candidate candidate{StateOf(position), squaredOffset()};
    if (candidate.squaredOffset > radius * radius) continue;
    if (!closest || candidate.squaredOffset < closest->squaredOffset) closest = candidate;
    // Without a heading there is no angle to compare, and distance alone decides.
    if (position.targetForward == Vec3::Zero()) continue;
    const Sample sample = SampleAt(candidate.place);
    // The heading is laid into the road's plane first, so that pitch and slope do not count as a
    // difference in direction.
    const float angle = Angle(ProjectOnPlane(position.targetForward, sample.up), sample.forward);
    if (angle >= smallestAngle) continue;
    smallestAngle = angle;
    bestAligned = candidate;
  }
  if (!closest) return false;
  // The aligned candidate may be a little farther away, by less than 2 in squared metres. At 3 m
  // against 2.8 m it wins, as 9 - 2 is less than 7.84; against 2 m it loses, as 7 is not less than
  // 4.
  const bool isAligned = bestAligned && bestAligned->squaredOffset - 2 < closest->squaredOffset;
  const TraceState& place = isAligned ? bestAligned->place : closest->place;
  // Restores the winner, since the position may still be on a segment that was tried later.
  RoadPositionStatic::InitState(position, place.segment.Segment(), place.laneIndex, place.laneInterpolator,
                                place.splineParameter);
  return true;
}

// Offers the enabled segments at the crossroad nearest to the target, out of the two ends of the
// current segment. The list lies on the stack and holds 32 ids; further edges are left out. False
// when detached or where the road ends on that side.
bool TryAttachToCrossSegment(RoadPosition& position, float radius) {
  const RoadSegment* segment = RoadPositionStatic::GetSegment(position);
  if (!segment) return false;
  const bool isRightNearer = LengthSquared(segment->GetEdgePosition(Side::Right) - position.targetPosition) <=
                             LengthSquared(segment->GetEdgePosition(Side::Left) - position.targetPosition);
  const CrossRoad* crossRoad = (isRightNearer ? segment->RightEdge() : segment->LeftEdge()).crossRoad;
  if (!crossRoad) return false;
  std::array<uint8_t, 32> ids;
  uint8_t count = 0;
  for (const RoadSegmentEdge* edge : crossRoad->Edges())
    if (!edge->segment->IsDisabled() && count < ids.size())
      ids[count++] = static_cast<uint8_t>(edge->segment->Id());
  return TryAttachToNextSegment(position, radius, ids.data(), count);
}

// Works on the place of the previous step, so Validate calls it before it attaches anew. The
// nearer of the two crossroads counts; without one at the right end the distance stays unreachable
// and the start can still win.
void UpdateInsideCrossroad(RoadPosition& position) {
  const RoadSegment* segment = RoadPositionStatic::GetSegment(position);
  const CrossRoad* nearest = nullptr;
  float distance = Road::unreachable;
  if (segment) {
    nearest = segment->RightEdge().crossRoad;
    if (nearest) distance = RoadPositionStatic::GetDistanceToSegmentEnd(position);
    if (const CrossRoad* start = segment->LeftEdge().crossRoad;
        start && position.splineParameter < distance) {
      nearest = start;
      distance = position.splineParameter;
    }
  }
  const bool hasRange = nearest && nearest->HaveEntryRange();
  // The old flag selects the range, which keeps it from flickering at the border. With an entry
  // range of 20 m and an exit range of 30 m, a car at 25 m stays inside if it was inside and stays
  // outside otherwise.
  position.isInsideCrossroad =
      hasRange && distance <= (position.isInsideCrossroad ? nearest->ExitRange() : nearest->EntryRange());
  // The chosen branch holds for one crossing only; otherwise it would steer the choice at the next
  // crossroad.
  if (!position.isInsideCrossroad) position.desiredCrossSegmentId = -1;
}

}  // namespace

// Checks nothing: the segment must exist and the index must be in range, which callers here make
// sure of with SurfaceOf.
const RoadLane& TraceState::Lane() const { return segment.Segment()->Lanes()[laneIndex]; }

RoadSegment* RoadPositionStatic::GetSegment(const RoadPosition& position) {
  return Road::GetSegmentByIndex(position.segmentId);
}

// The left border lane of the current surface. The bound is the number of lanes, so the last lane
// is accepted here although IsValid refuses that index.
const RoadLane& RoadPositionStatic::GetCurrentLane(const RoadPosition& position) {
  const RoadSegment* segment = GetSegment(position);
  const bool exists =
      segment && position.laneIndex >= 0 && position.laneIndex < static_cast<int>(segment->Lanes().size());
  return exists ? segment->Lanes()[position.laneIndex] : RoadLane::VoidLane();
}

bool RoadPositionStatic::IsValid(const RoadPosition& position) {
  return SurfaceOf(StateOf(position)) != nullptr;
}

const RoadLane& RoadPositionStatic::GetClosestLane(const RoadPosition& position, bool ignoreUseful) {
  const RoadLane& left = GetCurrentLane(position);
  const RoadLane* right = left.RightLaneIgnoreUseful();
  if (!right) return left;
  // When just one of the two borders is a useful lane, it wins however far to the other side the
  // car is; otherwise the nearer one does.
  if (!ignoreUseful && left.IsUseful() != right->IsUseful()) return left.IsUseful() ? left : *right;
  return position.laneInterpolator < 0.5f ? left : *right;
}

float RoadPositionStatic::GetDistanceToSegmentEdge(const RoadPosition& position) {
  return GetCurrentLane(position).Length() - position.splineParameter;
}

static float DistanceToEnd(const RoadSegment* segment, int laneIndex, float interpolator,
                           float splineParameter) {
  if (!segment || laneIndex < 0 || laneIndex + 1 >= static_cast<int>(segment->Lanes().size())) return 0;
  const float left = segment->Lanes()[laneIndex].Length(), right = segment->Lanes()[laneIndex + 1].Length();
  return Lerp(left, right, interpolator) * (1 - splineParameter / left);
}

float RoadPositionStatic::GetDistanceToSegmentEnd(const RoadPosition& position) {
  return DistanceToEnd(GetSegment(position), position.laneIndex, position.laneInterpolator,
                       position.splineParameter);
}

float RoadPositionStatic::GetDistanceToSegmentEnd(int segmentId, float splineParameter, float lanePosition) {
  return DistanceToEnd(Road::GetSegmentByIndex(segmentId), 0, lanePosition, splineParameter);
}

// Adds up the widths from the place to lane `laneIndex`, surface by surface. With two surfaces of
// 4 m and a place at 0.25 on the first, lane 2 is 3 + 4 = 7 m away, lane 1 is 3 m and lane 0 is -1
// m. Gives 0 when detached.
float RoadPositionStatic::GetSideDistance(const RoadPosition& position, int laneIndex) {
  const RoadSegment* segment = GetSegment(position);
  if (!IsValid(position)) return 0;
  const std::vector<SplineSurface>& surfaces = segment->Surfaces();
  const int count = static_cast<int>(surfaces.size());
  const int desired = std::clamp(laneIndex < 0 ? position.laneIndexDesired : laneIndex, 0, count);
  int lane = position.laneIndex;
  float parameter = position.splineParameter, interpolator = position.laneInterpolator, sum = 0;
  // Metres from the current place to one of the two borders of its surface.
  auto toBorder = [&](float border) {
    return Distance(surfaces[lane].EvaluatePosition(parameter, interpolator),
                    surfaces[lane].EvaluatePosition(parameter, border));
  };
  while (lane < desired) {
    sum += toBorder(1);
    // The last lane has no surface of its own; it is the right border of the last one, so the sum
    // is complete here.
    if (lane + 1 == count) return sum;
    parameter = surfaces[lane].ConvertSplineParamFromLeftToRight(parameter);
    interpolator = 0;
    ++lane;
  }
  while (lane > desired) {
    sum -= toBorder(0);
    --lane;
    parameter = surfaces[lane].ConvertSplineParamFromRightToLeft(parameter);
    interpolator = 1;
  }
  // After steps to the right the place is on the left border and this takes away nothing. After
  // steps to the left it takes away the full width of the surface reached.
  return sum - toBorder(0);
}

// Tests only the end of the current segment. One border without a way on is enough for true,
// whereas MoveForward goes on as long as either border does.
bool RoadPositionStatic::IsEndOfRaceTraceState(const RoadPosition& position, float offset) {
  TraceState state = StateOf(position);
  const SplineSurface* surface = SurfaceOf(state);
  if (!surface || surface->TraceForward(offset, state.splineParameter, state.laneInterpolator)) return false;
  const RoadLane& lane = state.Lane();
  const bool isForward = state.splineParameter > lane.Length() * 0.5f;
  return !Continuation(&lane, isForward, nullptr) ||
         !Continuation(lane.RightLaneIgnoreUseful(), isForward, nullptr);
}

// Evaluates the stored place and does no search.
CurvePointFast RoadPositionStatic::GetClosestPoint(const RoadPosition& position) {
  const SplineSurface* surface = SurfaceOf(StateOf(position));
  return surface ? surface->Evaluate(position.splineParameter, position.laneInterpolator) : CurvePointFast{};
}

Sample RoadPositionStatic::SampleState(const RoadPosition& position) { return SampleAt(StateOf(position)); }

// Sets the place alone; target, desired lane, preferred segments and crossroad flag keep their
// values.
void RoadPositionStatic::InitState(RoadPosition& position, const RoadSegment* segment, int laneIndex,
                                   float laneInterpolator, float splineParameter) {
  position.segmentId = segment ? segment->Id() : -1;
  position.laneIndex = laneIndex;
  position.laneInterpolator = laneInterpolator;
  position.splineParameter = splineParameter;
}

void RoadPositionStatic::InitVoidState(RoadPosition& position) { InitState(position, nullptr, 0, 0, 100); }

void RoadPositionStatic::UpdateTarget(RoadPosition& position, const Vec3& point, const Vec3& forward) {
  position.targetPosition = point;
  position.targetForward = Normalized(forward);
}

void RoadPositionStatic::SetSegments(RoadPosition& position, const RoadPosition::Preferred& segments) {
  position.preferredSegmentIds = segments;
}

// Stores the target first, because the search uses its normalized direction. Finding no lane
// within reach detaches the position.
void RoadPositionStatic::AttachToRoad(RoadPosition& position, const Vec3& point, const Vec3& forward,
                                      bool forceDirectionSnapping, float desiredInterpolation) {
  constexpr float reach = 50, maxAnglePenalty = 3;  // metres
  UpdateTarget(position, point, forward);
  const Road::PositionOnSpline found =
      forceDirectionSnapping
          ? Road::FindClosestLaneWithDirectionSnapping(point, position.targetForward, reach, maxAnglePenalty)
          : Road::FindClosestLane(point, reach);
  if (found)
    TryAttachToSegment(position, point, found.lane->segment, true, false, desiredInterpolation);
  else
    InitVoidState(position);
}

bool RoadPositionStatic::TryAttachToSegment(RoadPosition& position, const Vec3& point,
                                            const RoadSegment* segment, bool snapToLane, bool strictAttach,
                                            float desiredInterpolation, float attachRadius) {
  if (!segment || segment->IsDisabled() || segment->Surfaces().empty()) return false;
  if (attachRadius < 0) attachRadius = 50;
  const SplineSurface& surface = segment->Surfaces().front();
  // The old parameter helps the search only on the same segment; on another one it would mean a
  // different place.
  const float expected = position.segmentId == segment->Id() ? position.splineParameter : -1;
  SplineSurface::Place place;
  if (!surface.GetClosestPoint(point, attachRadius, place, expected)) return false;

  const bool isDesired = desiredInterpolation >= 0 && desiredInterpolation <= 1;
  // Snapping puts the car exactly on a lane, 0.7 becoming 1, unless the caller names a fraction
  // from 0 to 1.
  if (snapToLane) place.interpolation = isDesired ? desiredInterpolation : Round(place.interpolation);
  constexpr float tolerance = 1e-6f;
  // A place on either border of the surface does not count as a strict hit.
  if (strictAttach && (place.interpolation < tolerance || place.interpolation > 1 - tolerance)) return false;
  // The first write to the position, after the last test that can fail; new tests belong above it.
  InitState(position, segment, 0, place.interpolation, place.splineParameter);
  // Reads the place just written, so it has to follow InitState.
  if (snapToLane && !isDesired) position.laneIndexDesired = GetClosestLane(position).indexInSegment;
  return true;
}

// Needs a fresh target from UpdateTarget. Inside a crossroad the caller's segment comes first,
// then the stored choice, then any branch within 10 m, and preferred segments are not looked at.
// Each later fallback runs only if the earlier ones failed, and only AttachToRoad snaps to a lane
// and so changes the desired one.
void RoadPositionStatic::Validate(RoadPosition& position, int desiredInputSegmentId) {
  UpdateInsideCrossroad(position);
  const Vec3 target = position.targetPosition;
  bool isAttached = false;
  if (position.isInsideCrossroad) {
    const RoadSegment* desired = Road::GetSegmentByIndex(desiredInputSegmentId);
    if (!desired) desired = Road::GetSegmentByIndex(position.desiredCrossSegmentId);
    isAttached =
        desired ? TryAttachToSegment(position, target, desired) : TryAttachToCrossSegment(position, 10);
  } else if (RoadPosition::Preferred& preferred = position.preferredSegmentIds; preferred.count > 0) {
    isAttached = TryAttachToNextSegment(position, 5, preferred.ids.data(), preferred.count);
  }
  if (!isAttached) isAttached = TryAttachToSegment(position, target, GetSegment(position));
  if (!isAttached) AttachToRoad(position, target, position.targetForward);
}

Sample RoadPositionStatic::TraceSide(const RoadPosition& position, float sideOffset) {
  TraceState state = StateOf(position);
  MoveSideways(state, sideOffset);
  return SampleAt(state);
}

Sample RoadPositionStatic::Trace(const RoadPosition& position, float forwardOffset, float sideOffset,
                                 TraceState* reached) {
  TraceState state = StateOf(position);
  MoveSideways(state, sideOffset);
  // The result is not needed: at a dead end the state stays there and the sample is taken from it.
  MoveForward(state, forwardOffset, nullptr);
  if (reached) *reached = state;
  return SampleAt(state);
}

bool RoadPositionStatic::TraceForward(const RoadPosition& position, float forwardOffset, Sample& sample,
                                      bool fromCurrentPosition, TraceState* reached) {
  TraceState state = StateOf(position);
  const bool isReached = MoveForward(state, forwardOffset, fromCurrentPosition ? &position : nullptr);
  if (reached) *reached = state;
  sample = SampleAt(state);
  return isReached;
}

bool RoadPositionStatic::TraceForwardOnLane(const RoadPosition& position, float forwardOffset,
                                            Sample& sample) {
  return TraceForward(position, forwardOffset, sample);
}

// The surface index is set to 0 but the interpolator is kept. `start` is copied before `reached`
// is written, so both may be the same object when calls are chained.
bool RoadPositionStatic::TraceForwardOnLane(const RoadPosition& position, float forwardOffset, Sample& sample,
                                            TraceState& reached, const TraceState* start) {
  TraceState state = start ? *start : StateOf(position);
  state.laneIndex = 0;
  const bool isReached = MoveForward(state, forwardOffset, nullptr);
  reached = state;
  sample = SampleAt(state);
  return isReached;
}

// Turns offsets along the given orientation into offsets along the road, leaving out height. On a
// flat road, with the orientation turned 90 degrees to the right of it, 10 m forward become 10 m
// sideways.
Sample RoadPositionStatic::TraceExperimental2(const RoadPosition& position, float forwardOffset,
                                              float sideOffset, const Quat& orientation) {
  const Sample here = SampleState(position);
  const Vec3 way = orientation * Vec3{sideOffset, 0, forwardOffset};
  auto horizontal = [&](const Vec3& axis) { return axis.x * way.x + axis.z * way.z; };
  return Trace(position, horizontal(here.forward), horizontal(here.right));
}

const RoadLane* RoadPositionStatic::SelectNextLane(const RoadLane::Edge* edge, int linkIndex,
                                                   bool onlyUseful) {
  if (!edge || !edge->lane || edge->lane->IsVoid()) return &RoadLane::VoidLane();
  std::span<const RoadSegmentEdge* const> links = edge->segmentEdge->linkSegments;
  // An index out of range, such as -1, leaves all links in the list, and the default one is first.
  // A valid index leaves just that link, so the answer is null if none of its lanes fits.
  if (linkIndex >= 0 && linkIndex < static_cast<int>(links.size())) links = links.subspan(linkIndex, 1);
  for (const RoadSegmentEdge* link : links)
    for (const RoadLane* lane : *edge->node)
      if (lane->segment == link->segment && (lane->IsUseful() || !onlyUseful)) return lane;
  return nullptr;
}

// Scores each link by the cosine between the heading and the direction to its entry point. Equal
// scores keep the earlier link, and index 0, the default way, remains when no link can be used.
int RoadPositionStatic::GetPrioritySegmentIndex(const CurvePointFast& from, const RoadLane::Edge& edge,
                                                bool onlyUseful) {
  int best = 0;
  float bestScore = -1;
  const Vec3 forward = from.Forward();
  const std::vector<const RoadSegmentEdge*>& links = edge.segmentEdge->linkSegments;
  for (size_t i = 0; i < links.size(); ++i) {
    const bool isLinked = std::any_of(edge.node->begin(), edge.node->end(), [&](const RoadLane* lane) {
      return lane->segment == links[i]->segment && (lane->IsUseful() || !onlyUseful);
    });
    const std::vector<SplineSurface>& surfaces = links[i]->segment->Surfaces();
    if (!isLinked || surfaces.empty()) continue;
    const SplineSurface& middle = surfaces[surfaces.size() / 2];
    // A right edge leads into the start of the next segment, a left edge into the end of the one
    // before.
    const int entry = edge.segmentEdge->side == Side::Right ? 0 : middle.GetPatchPointCount() - 1;
    const float score = Dot(Normalized(middle.GetPatchPointByIndex(entry) - from.position), forward);
    if (score <= bestScore) continue;
    bestScore = score;
    best = static_cast<int>(i);
  }
  return best;
}

}  // namespace zr
