#pragma once

#include <vector>

#include "platform/physics/physics.h"

namespace zr {

// Marks a thing on the track that bots steer round.
class UtilityAiObstacle : public Component {
 public:
  enum class ObstacleType { Obstalce, Wall };
  ObstacleType type = ObstacleType::Obstalce;

  static const std::vector<UtilityAiObstacle*>& ActiveObstacles() { return _activeObstacles; }
  bool IsActive() const;  // it hasn't been broken
  Vec3 GetClosestPoint(const Vec3& point) const;
  Vec3 GetCenterPoint() const;

  void OnCreated() override;
  void OnEnabled() override { _activeObstacles.push_back(this); }
  void OnDisabled() override { std::erase(_activeObstacles, this); }
  static void Describe(FieldTable& table);

 private:
  static inline std::vector<UtilityAiObstacle*> _activeObstacles;

  Ref<Collider> _collider;
};

}  // namespace zr
