#pragma once

namespace zr {

// What kind of thing an object is when it collides. Of a pair, the lower kind is handed to its resolution first.
enum class CollidableType {
  None,
  Car,
  Road,
  Obstacle,
  Undestructible,
  BounceWall,    // a road wall that cars scrape along
  TurnWall,      // counts as a wall contact, but has no resolution of its own
  HeavyCar,      // counts as a car when it attacks
  TrapObstacle,  // thrown by a trap of the track
};

// The side of a car that a hit concerns.
enum class CarHitDirection { None, Front, Rear, Left, Right, Up };

// The kind of a prop, as achievements count them.
enum class ObstacleType {
  None = -1,
  Unknown,
  Window,
  Barrier,
  Pillar,
  Furniture,
  ConnectionObject,
  ConstructionObject
};

}  // namespace zr
