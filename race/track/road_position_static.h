#pragma once

#include "platform/maths/maths.h"
#include "race/car/controller/road_position.h"
#include "race/track/road_segment.h"

namespace zr {

// Everything that is done with a RoadPosition: attach it to the road, keep it there while the car moves, look along the
// road from it. Nothing here allocates, and nothing but the position is changed.
class RoadPositionStatic {
 public:
  // A place on the road with the road's axes there.
  struct Sample {
    Vec3 position;
    Vec3 forward = Vec3::Forward();
    Vec3 up = Vec3::Up();
    Vec3 right = Vec3::Right();
  };

  // A place that a trace has reached.
  struct TraceState {
    RoadSegmentRef segment;
    int laneIndex = 0;
    float laneInterpolator = 0;
    float splineParameter = 0;

    const RoadLane& Lane() const;
  };

  // --- what a position says ---
  static RoadSegment* GetSegment(const RoadPosition& position);         // null when detached
  static const RoadLane& GetCurrentLane(const RoadPosition& position);  // VoidLane when detached
  static bool IsValid(const RoadPosition& position);
  static const RoadLane& GetClosestLane(const RoadPosition& position, bool ignoreUseful = false);
  static float GetDistanceToSegmentEdge(const RoadPosition& position);  // metres along the lane
  static float GetDistanceToSegmentEnd(const RoadPosition& position);   // metres along its own line
  static float GetDistanceToSegmentEnd(int segmentId, float splineParameter, float lanePosition);
  // To the right positive; -1: desired.
  static float GetSideDistance(const RoadPosition& position, int laneIndex = -1);
  // A dead end within the offset.
  static bool IsEndOfRaceTraceState(const RoadPosition& position, float offset);
  // These need a segment.
  static CurvePointFast GetClosestPoint(const RoadPosition& position);
  static Sample SampleState(const RoadPosition& position);

  // --- changes ---
  static void InitState(RoadPosition& position, const RoadSegment* segment, int laneIndex,
                        float laneInterpolator, float splineParameter);
  static void InitVoidState(RoadPosition& position);
  // Where the car is now. The next Validate derives the rest from it.
  static void UpdateTarget(RoadPosition& position, const Vec3& point, const Vec3& forward);
  static void SetSegments(RoadPosition& position, const RoadPosition::Preferred& segments);
  // To the nearest lane within 50 m, or detached. `desiredInterpolation` of 0..1 replaces the snap to a lane.
  static void AttachToRoad(RoadPosition& position, const Vec3& point, const Vec3& forward,
                           bool forceDirectionSnapping = false, float desiredInterpolation = -1);
  // False leaves the position as it was.
  static bool TryAttachToSegment(RoadPosition& position, const Vec3& point, const RoadSegment* segment,
                                 bool snapToLane = false, bool strictAttach = false,
                                 float desiredInterpolation = -1, float attachRadius = -1);
  // Once per car and physics step.
  static void Validate(RoadPosition& position, int desiredInputSegmentId = -1);

  // --- looking along the road ---
  static Sample TraceSide(const RoadPosition& position, float sideOffset);
  // Sideways first, then forward, by the default branches.
  static Sample Trace(const RoadPosition& position, float forwardOffset, float sideOffset,
                      TraceState* reached = nullptr);
  // False at a dead end; the sample is then at that end. `fromCurrentPosition` takes the branch that lies most straight
  // ahead in place of the default one.
  static bool TraceForward(const RoadPosition& position, float forwardOffset, Sample& sample,
                           bool fromCurrentPosition = false, TraceState* reached = nullptr);
  static bool TraceForwardOnLane(const RoadPosition& position, float forwardOffset, Sample& sample);
  // On the segment's first surface. Starts at `start` when given, so that calls chain.
  static bool TraceForwardOnLane(const RoadPosition& position, float forwardOffset, Sample& sample,
                                 TraceState& reached, const TraceState* start);
  // The offsets are along the axes of `orientation`.
  static Sample TraceExperimental2(const RoadPosition& position, float forwardOffset, float sideOffset,
                                   const Quat& orientation);

  // The lane on which a trace goes on across a segment end; `linkIndex` names one of the ways on, -1 the default.
  // VoidLane without an edge, null when no lane leads on.
  static const RoadLane* SelectNextLane(const RoadLane::Edge* edge, int linkIndex, bool onlyUseful);
  static int GetPrioritySegmentIndex(const CurvePointFast& from, const RoadLane::Edge& edge, bool onlyUseful);
};

}  // namespace zr
