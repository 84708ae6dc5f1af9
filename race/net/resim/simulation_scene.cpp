/*
 * Keeps a physics scene of its own with stripped copies of the race's colliders, for simulated
 * cars to run into. AddCollidersFromSource makes the copies, FollowSources brings them in line
 * with their sources, and Simulate moves the scene on by one step.
 */
#include "race/net/resim/simulation_scene.h"

#include "foundation/objects/bare_copy.h"
#include "platform/physics/physics.h"
#include "platform/scene/world.h"
#include "race/gameplay/collidables/collidable.h"

namespace zr {

namespace {

// Anything else would act in the race a second time.
bool IsNeededForContacts(Component& component) {
  return dynamic_cast<Collider*>(&component) || dynamic_cast<Wall*>(&component) ||
         (dynamic_cast<Collidable*>(&component) && component.Get<Wall>());
}

}  // namespace

void SimulationScene::Init() {
  _scene = Scene::CreateSeparate("ResimulatePhysic");
  _scene->Physics().autoSyncPoses = false;
  _collisionGO = SceneObject::Create("Collisions");
  _scene->MoveHere(*_collisionGO);
}

void SimulationScene::AddCollidersFromSource(SceneObject& root, bool onlyNetworkColliders) {
  // No hook of a copy may run before it is stripped.
  SceneObject& copies = SceneObject::Create(root.name, _collisionGO);
  copies.SetActive(false);
  for (const Ref<Collider>& collider : root.GetAllInChildren<Collider>()) {
    SceneObject& source = collider->Object();
    // CopyBare takes the whole object along, so a further collider on the same object must not
    // copy it again.
    const bool isCopied =
        !_copies.empty() && _copies.back().source && &_copies.back().source->Object() == &source;
    if (isCopied || collider->isTrigger || (onlyNetworkColliders && source.tag != networkColliderTag))
      continue;
    SceneObject& copy = CopyBare(source, copies);
    // The parent of the copies is unscaled, so the source's world scale becomes the local one.
    copy.SetLocalScale(source.WorldScale());
    // Loops over a copy of the list, because destroying a component changes the original.
    for (Component* component : std::vector(copy.Components()))
      if (!IsNeededForContacts(*component)) DestroyNow(Ref<Component>(component));
    _copies.push_back({collider, copy, source.PoseVersion()});
  }
  copies.SetActive(true);
}

void SimulationScene::FollowSources() {
  for (auto& [source, copy, poseVersion] : _copies) {
    // Debris that flies about is no wall, and the race server doesn't have it in the same place.
    const bool isSolid = source && source->IsActiveAndEnabled() && !source->isTrigger &&
                         (!source->AttachedBody() || source->AttachedBody()->isKinematic);
    copy->SetActive(isSolid);
    // A copy that is switched off keeps its old version number, so it catches up on any movement
    // once its source is solid again.
    if (!isSolid || poseVersion == source->Object().PoseVersion()) continue;
    poseVersion = source->Object().PoseVersion();
    copy->SetPose(source->Object().Position(), source->Object().Rotation());
  }
  // Automatic syncing is off, so the new poses are handed to the physics here, once for all
  // copies.
  _scene->Physics().SyncPoses();
}

void SimulationScene::Simulate(float dt) { _scene->Physics().Step(dt); }

}  // namespace zr
