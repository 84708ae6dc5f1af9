#pragma once

#include <string>
#include <vector>

#include "platform/scene/object.h"
#include "race/car/controller/road_position.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/track/road_segment.h"
#include "race/track/road_surface_type.h"

namespace zr {

// Says of a road collider's object what it is made of and to which segments it belongs. Wheels ask for it by the
// object that their ray has hit.
class RoadSurface : public Component {
 public:
  using Type = RoadSurfaceType;

  Type type = Type::Street;
  std::vector<std::string> segments;  // names; the first four count

  struct Info {
    Type type = Type::None;
    RoadPosition::Preferred segments;
  };
  // None and no segments for an object without a surface.
  static Info GetSurfaceTypeAndSegmentsByGO(LifeId object);
  static Type GetTypeByGO(LifeId object) { return GetSurfaceTypeAndSegmentsByGO(object).type; }
  static Type GetTypeBySegment(const RoadSegment* segment) {
    return segment ? segment->surfaceType : Type::None;
  }
  static std::vector<Type> GetTypesBySegment(const RoadSegment& segment);
  static void ReplaceSurfaceType(Type from, Type to);  // on all surfaces that are there now

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  RoadPosition::Preferred _segmentIds;
};

// Placed in tracks that take part in the winter event: turns sand into snow there.
class RoadSurfaceTypeReplace : public Component {
 public:
  static bool CheckChristmasEvent();
  void OnStarted() override;
};

// A puddle that the obstacle on its object leaves on the road when it breaks.
class RoadPuddle : public Component, public IOnBrokenObstacleListener {
 public:
  void OnBroken(DestructibleObstacle& obstacle, CarController& car) override;
  void OnStarted() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Routine HideLater();

  Ref<SceneObject> _puddle;
  float _duration = 0;  // seconds; 0 keeps it until this is disabled
};

}  // namespace zr
