/*
 * Reads each child's local position as road coordinates and replaces it by a pose on the real
 * road, once, at creation.
 */
#include "race/creatures/common/along_road.h"

#include "race/track/road_position_static.h"

namespace zr {

template struct Registered<AlongRoad>;

void AlongRoad::OnCreated() {
  constexpr float middleOfTheRoad = 0.5f;
  RoadPosition origin;
  RoadPositionStatic::AttachToRoad(origin, Object().Position(), Object().Forward(), false, middleOfTheRoad);
  // Without a road the children keep their places.
  if (!RoadPositionStatic::IsValid(origin)) return;
  for (SceneObject* child : Object().Children()) {
    const Vec3 place = child->LocalPosition();
    // A child at (2, 1, 30) is traced 30 metres along the road, then moved 2 to the right and 1
    // up. The trace has used up z, hence the 0 below.
    const RoadPositionStatic::Sample road = RoadPositionStatic::Trace(origin, place.z, 0);
    const Quat axes = Quat::LookAlong(road.forward, road.up);
    child->SetPose(road.position + axes * Vec3{place.x, place.y, 0}, axes * child->LocalRotation());
  }
}

void AlongRoad::Describe(FieldTable& table) {
  table.Priority(-2000);
}  // before anything notes where it stands

}  // namespace zr
