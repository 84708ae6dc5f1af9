#pragma once

#include <cstdint>

#include "platform/scene/object.h"
#include "race/gameplay/collidables/collidable_types.h"

namespace zr {

// Describes a road wall. Stands beside the wall's collider and its Collidable.
class Wall : public Component {
 public:
  enum class SurfaceType { None, Air, Bushes, Concrete, Metal };
  static constexpr int highestId = 255;  // a car's state keeps ids as bytes, and 0 marks an empty slot

  CollidableType wallType = CollidableType::BounceWall;  // informative: the Collidable's type decides
  SurfaceType surfaceType = SurfaceType::Air;
  bool isSideWall = false;  // runs along the road; any touch of a column or front wall destroys a car
  bool canDestruct = true;  // a hard enough hit destroys a car
  bool canSlowDown = true;
  int id = 0;

  static int WallLayer();
  static uint32_t LayerMask() { return 1u << WallLayer(); }
  static void Describe(FieldTable& table);
};

}  // namespace zr
