#pragma once

#include <vector>

#include "platform/core/world_state.h"
#include "platform/physics/physics.h"

namespace zr {

// Marks a thing on the track that bots steer round.
class UtilityAiObstacle : public Component {
 public:
  enum class ObstacleType { Obstalce, Wall };
  ObstacleType type = ObstacleType::Obstalce;

  static const std::vector<UtilityAiObstacle*>& ActiveObstacles() { return WorldState<List>(); }
  bool IsActive() const;  // it hasn't been broken
  Vec3 GetClosestPoint(const Vec3& point) const;
  Vec3 GetCenterPoint() const;

  void OnCreated() override;
  void OnEnabled() override { WorldState<List>().push_back(this); }
  void OnDisabled() override { std::erase(WorldState<List>(), this); }
  static void Describe(FieldTable& table);

 private:
  using List = std::vector<UtilityAiObstacle*>;

  Ref<Collider> _collider;
};

}  // namespace zr
