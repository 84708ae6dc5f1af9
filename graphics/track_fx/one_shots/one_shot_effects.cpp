/*
 * Shows short effects in the scene and clears them away again, in two ways. Spawners copy a prefab
 * and add a component to the copy, which polls its particle systems and removes the copy once none
 * of them plays. The obstacle effect works with a pool instead: a break event takes an instance,
 * and the respawn event hands it back.
 */
#include "graphics/track_fx/one_shots/one_shot_effects.h"

#include <algorithm>
#include <utility>

#include "foundation/scenes/destroy_for_server.h"
#include "foundation/time/coroutine_starter.h"
#include "graphics/car_fx/registry/car_pool_vfx.h"
#include "platform/drawing/renderer.h"
#include "platform/particles/particle_system.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/effects/vfx_particles_controller.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/net/u_network.h"

namespace zr {

template struct Registered<VFXAutoDestroy>;
template struct Registered<VFXOnDestruct>;
template struct Registered<VFXOnHit>;
template struct Registered<VFXOnSpawn>;
template struct Registered<VFXOnObstacleBreakController>;
template struct Registered<VFXOnGateEnter>;
template struct Registered<VFXOnObstacleBreak>;

void VFXAutoDestroy::OnCreated() { _particleSystems = Object().GetAllInChildren<ParticleSystem>(true); }

void VFXAutoDestroy::OnFrame() {
  // An object without particle systems counts as finished, so it goes in its first frame.
  if (std::ranges::any_of(_particleSystems, [](const auto& system) { return system->IsPlaying(); })) return;
  if (method == DestructionMethod::Default) return Destroy(Object());
  SceneObjectPool::Destroy(Get<VFXParticlesController>());
  Destroy(Ref<Component>(this));
}

void VFXSpawner::OnCreated() { DestroyForServer(*this); }

void VFXSpawner::Spawn(const Vec3& position, Ref<SceneObject> parent) const {
  // A host that is server and client at once still shows effects; only a pure server leaves here.
  if (!prefab || (UNetwork::IsServer() && !UNetwork::IsClient())) return;
  SceneObject& effect = *Copy(prefab, parent);
  effect.SetPosition(position);
  effect.Add<VFXAutoDestroy>();
}

void VFXOnHit::OnHit(Collidable& sender, float, DamageType) {
  if (const Ref<MeshRenderer> mesh = sender.Object().GetInChildren<MeshRenderer>())
    Spawn(mesh->WorldBounds().center, {});
}

void VFXOnSpawn::OnEnabled() {
  // The exchange returns the old flag, so the first enabling merely sets it and later ones spawn.
  // Without a prefab the flag stays as it is.
  if (prefab && std::exchange(_isRepeatedSpawn, true)) Spawn(Object().Position(), Object().Parent());
}

void VFXOnGateEnter::Deactivate() {
  VFXOnObstacleBreakController::Deactivate();
  CoroutineStarter::InvokeAfterDelay(this, Time::Delta(), [this] { RemoveParents(); });
}

void VFXOnGateEnter::RemoveParents() {
  if (!IsActive()) Object().SetParent({});  // else the pool has handed it out again meanwhile
}

void VFXOnObstacleBreak::OnCreated() { DestroyForServer(*this); }

void VFXOnObstacleBreak::OnStarted() {
  _obstacle->onBreak.Add(this, &VFXOnObstacleBreak::OnBreak);
  _obstacle->onRespawn.Add(this, &VFXOnObstacleBreak::OnRespawn);
}

void VFXOnObstacleBreak::OnBreak() {
  // A second break before the respawn keeps the instance already held, so one obstacle never has
  // two out of the pool.
  if (!_vfxInstance) _vfxInstance = TakeFromPool(_vfxProto);
  if (!_vfxInstance) return;
  _vfxInstance->Object().SetPosition(Object().Position());
  _vfxInstance->Object().SetParent(Object().Parent());
}

// The member is emptied as the instance goes back, so the next break can't move an effect that now
// serves someone else.
void VFXOnObstacleBreak::OnRespawn() { SceneObjectPool::Destroy(std::exchange(_vfxInstance, {})); }

void VFXSpawner::Describe(FieldTable& table) { table.Field("prefab", &VFXSpawner::prefab); }

void VFXOnObstacleBreak::Describe(FieldTable& table) {
  using T = VFXOnObstacleBreak;
  table.Field("vfxProto", &T::_vfxProto);
  table.Field("obstacle", &T::_obstacle);
}

}  // namespace zr
