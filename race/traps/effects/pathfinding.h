#pragma once

#include "platform/scene/object.h"

namespace zr {

// Flies its object towards a target at a fireball's speed, and dodges what four short rays find ahead. Cars are not dodged.
class Pathfinding : public Component {
 public:
  void Process(const SceneObject& target, float seconds);

  Vec3 CheckObstacles() const;  // how to turn away; zero when the way is free
  void Turn(const SceneObject& target, float seconds);
  void Move(float seconds);

  void OnCreated() override;

 private:
  static constexpr float rayCastOffset = 0.25f;    // metres from the object's centre to each ray
  static constexpr float detectionDistance = 5;    // metres
  static constexpr float rotationMultiplier = 40;  // degrees for one unit of avoidance
  static constexpr float rotationalSpeed = 20;     // share of the turn towards the target for each second
  static constexpr float minDistanceToFloor = 1;   // metres
  static constexpr float targetOffsetY = 1;        // metres above the target at which it aims

  uint32_t _layerMask = 0;
};

}  // namespace zr
