#pragma once

#include "foundation/startup/singletons.h"
#include "platform/scene/object.h"

namespace zr {

enum class MapName { None, NewYork, London, NewYorkCuted };

// Says which city map belongs to its scene and where things lie on it. Its object's rotation turns the map. Without
// corners the map is as large as the race's course, so it has to be initialised after the road.
class MapPositionLocator : public SingletonDestructible<MapPositionLocator> {
 public:
  struct MapPosition {
    Vec2 position;      // 0 to 1 on both axes within the mapped area
    float heading = 0;  // degrees, clockwise from the map's up
  };

  Ref<SceneObject> bottomLeft, topRight;  // children at opposite corners of the mapped area
  MapName mapName = MapName::None;

  MapPosition GetPositoinOnMap(const Vec3& position, const Vec3& forward = Vec3::Forward()) const;
  MapPosition GetPositoinOnMap(const SceneObject& target) const {
    return GetPositoinOnMap(target.Position(), target.Forward());
  }

  void Init() override;
  static void Describe(FieldTable& table);

 private:
  void CoverRoad();

  Matrix _inverseTransform;  // from the world to the middle of the area
  Vec2 _mapSize;             // metres
};

}  // namespace zr
