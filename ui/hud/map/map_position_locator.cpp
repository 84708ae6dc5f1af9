/*
 * Converts world positions into shares of the mapped area, with 0.5 as its middle. Init fixes the
 * area from the two corner objects or, if either is missing, from the bounds of the road mesh, and
 * GetPositoinOnMap relies on the transform and size stored there.
 */
#include "ui/hud/map/map_position_locator.h"

#include <algorithm>

#include "platform/drawing/meshes/mesh.h"
#include "ui/hud/map/roads_from_above.h"

namespace zr {

template struct Registered<MapPositionLocator>;

void MapPositionLocator::Init() {
  SingletonDestructible::Init();
  if (!bottomLeft || !topRight) return CoverRoad();
  _inverseTransform =
      Inverse(Matrix::Pose((bottomLeft->Position() + topRight->Position()) / 2, Object().Rotation()));
  // Measured in local space, so the object's rotation doesn't distort the size.
  const Vec3 across = topRight->LocalPosition() - bottomLeft->LocalPosition();
  _mapSize = {std::fabs(across.x), std::fabs(across.z)};
}

void MapPositionLocator::CoverRoad() {
  constexpr float margin = 60, step = 30;  // metres
  const std::shared_ptr<Mesh> roads = RoadsFromAbove(margin, step);
  const Bounds& area = roads->LocalBounds();
  _inverseTransform = Inverse(Matrix::Pose(area.center, Object().Rotation()));
  // A square keeps both axes at one scale: extents of 400 and 250 give 800 by 800.
  const float side = 2 * std::max(area.extents.x, area.extents.z);
  _mapSize = {side, side};
}

MapPositionLocator::MapPosition MapPositionLocator::GetPositoinOnMap(const Vec3& position,
                                                                     const Vec3& forward) const {
  const Vec3 local = _inverseTransform.Point(position), up = Object().Up();
  // Not clamped, so places outside the area fall below 0 or above 1.
  return {{local.x / _mapSize.x + 0.5f, local.z / _mapSize.y + 0.5f},
          SignedAngle(Object().Forward(), Normalized(ProjectOnPlane(forward, up)), up)};
}

void MapPositionLocator::Describe(FieldTable& table) {
  table.Field("bottomLeft", &MapPositionLocator::bottomLeft, "none");
  table.Field("topRight", &MapPositionLocator::topRight, "none");
  table.Field("mapName", &MapPositionLocator::mapName);
}

}  // namespace zr
