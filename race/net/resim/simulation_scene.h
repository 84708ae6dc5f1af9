#pragma once

#include <memory>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

// The physics world in which a client runs past ticks again. It holds the samples of the cars and copies of what they can
// run into. Triggers aren't copied: zones, gates and pick-ups must not see a car pass twice.
class SimulationScene {
 public:
  static constexpr std::string_view networkColliderTag = "NetworkCollider";

  void Init();  // with the colliders of the race's track
  void AddCollidersFromSource(SceneObject& root, bool onlyNetworkColliders);
  void FollowSources();  // a copy moves, comes and goes with its original
  void Simulate(float dt);
  Scene& GetScene() const { return *_scene; }

 private:
  struct CopiedCollider {
    Ref<Collider> source;
    Ref<SceneObject> copy;
    uint32_t poseVersion;  // of the source, when the copy last followed it
  };

  std::shared_ptr<Scene> _scene;
  Ref<SceneObject> _collisionGO;  // the parent of the copies
  std::vector<CopiedCollider> _copies;
};

}  // namespace zr
