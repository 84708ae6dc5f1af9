#pragma once

#include <string>
#include <vector>

#include "platform/object.h"
#include "race/car/road_position.h"
#include "race/track/road_segment.h"
#include "race/track/road_surface_type.h"

namespace zr {

// Says of a road collider's object what it is made of and to which segments it belongs. Wheels ask for it by the
// object that their ray has hit.
class RoadSurface : public Component {
 public:
  using Type = RoadSurfaceType;

  Type type = Type::Street;
  std::vector<std::string> segments;  // names; at most four

  // None and no segments for an object without a surface.
  struct Info {
    Type type = Type::None;
    RoadPosition::Preferred segments;
  };
  static Info GetSurfaceTypeAndSegmentsByGO(LifeId object);
  static Type GetTypeByGO(LifeId object) { return GetSurfaceTypeAndSegmentsByGO(object).type; }
  static Type GetTypeBySegment(const RoadSegment* segment);                // that of the surface registered last
  static std::vector<Type> GetTypesBySegment(const RoadSegment& segment);
  static void ReplaceSurfaceType(Type from, Type to);                      // for the rest of the race
  static void Clear();                                                     // at the end of a race scene

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
