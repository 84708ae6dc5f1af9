#pragma once

#include "platform/scene/object.h"
#include "race/track/road_position_static.h"

// What obstacles that hover along the road have in common.
namespace zr {

// A pose that is worked out in physics steps and shown smoothly between them.
struct SteppedPose {
  Vec3 previousPosition, desiredPosition;
  Quat previousRotation, desiredRotation;

  void Place(SceneObject& object, const Vec3& position, const Quat& rotation);
  void BeginStep();
  void Show(SceneObject& object) const;
};

// Attaches it where it is across the road. Attaching alone snaps to a lane's curve, and those run along the walls.
void AttachInPlace(RoadPosition& road, const Vec3& position, const Vec3& forward);

// Metres by which the object has to rise to be `height` above the road. Without a road below, it is lifted.
float GroundCorrection(const SceneObject& object, const Vec3& up, float height);

// Looks from the position at the road's point, level with the road; `otherwise` from straight above it.
Quat HeadingTowards(const RoadPositionStatic::Sample& road, const Vec3& position, const Quat& otherwise);

}  // namespace zr
