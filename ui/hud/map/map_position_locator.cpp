#include "ui/hud/map/map_position_locator.h"

namespace zr {

template struct Registered<MapPositionLocator>;

void MapPositionLocator::Init() {
  SingletonDestructible::Init();
  _inverseTransform =
      Inverse(Matrix::Pose((bottomLeft->Position() + topRight->Position()) / 2, Object().Rotation()));
  const Vec3 across = topRight->LocalPosition() - bottomLeft->LocalPosition();
  _mapSize = {std::fabs(across.x), std::fabs(across.z)};
}

MapPositionLocator::MapPosition MapPositionLocator::GetPositoinOnMap(const Vec3& position,
                                                                     const Vec3& forward) const {
  const Vec3 local = _inverseTransform.Point(position), up = Object().Up();
  return {{local.x / _mapSize.x + 0.5f, local.z / _mapSize.y + 0.5f},
          SignedAngle(Object().Forward(), Normalized(ProjectOnPlane(forward, up)), up)};
}

void MapPositionLocator::Describe(FieldTable& table) {
  table.Field("bottomLeft", &MapPositionLocator::bottomLeft);
  table.Field("topRight", &MapPositionLocator::topRight);
  table.Field("mapName", &MapPositionLocator::mapName);
}

}  // namespace zr
