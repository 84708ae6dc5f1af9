#pragma once

#include <vector>

#include "platform/scene/object.h"

namespace zr {

// Swims from point to point: always straight ahead, while it turns towards the next one.
class MoveToPoint : public Component {
 public:
  enum class MovingType { Circle, PingPong, Random };

  // --- settings ---
  std::vector<Ref<SceneObject>> points;
  MovingType movingType = MovingType::Circle;
  float moveSpeed = 10;         // metres per second
  float rotationSpeed = 1;      // share of the remaining turn per second
  float distanceThreshold = 1;  // metres within which a point is reached
  int nextPointNumber = 0;

  Ref<SceneObject> nextPointTransform;
  bool pingPongDirect = true;  // forwards
  Vec3 direction;              // to the next point
  float currentDistance = 0;   // metres

  Ref<SceneObject> GetNextPoint(Ref<SceneObject> point);  // that one, until it is reached
  void MoveToNextPoint(const SceneObject& point);
  float CheckDistance(const SceneObject& point);
  Ref<SceneObject> MoveType(Ref<SceneObject> point, MovingType type);  // the one that follows it

  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
