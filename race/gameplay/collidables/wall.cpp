/*
 * Finds the wall layer by name on each call and enters the six fields in the table under the names
 * of their members.
 */
#include "race/gameplay/collidables/wall.h"

#include "platform/physics/physics.h"

namespace zr {

int Wall::WallLayer() { return Layers::Find("Wall"); }

void Wall::Describe(FieldTable& table) {
  table.Field("wallType", &Wall::wallType).Field("surfaceType", &Wall::surfaceType);
  table.Field("isSideWall", &Wall::isSideWall).Field("canDestruct", &Wall::canDestruct);
  table.Field("canSlowDown", &Wall::canSlowDown).Field("id", &Wall::id);
}
template struct Registered<Wall>;

}  // namespace zr
