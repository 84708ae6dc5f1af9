/*
 * Places a pooled wall behind a car and takes it down in stages, all measured from one activation
 * time. Raise sets the durations and restores the columns, then Launch starts the clock and the
 * sound. OnStep ends wall and smoke independently and returns the whole to the pool.
 */
#include "race/gameplay/fill_abilities/sport_wall_effect.h"

#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "platform/particles/particle_system.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"

namespace zr {

// A pooled wall can come back with columns that were broken in its last use, so each one is
// restored here.
void SportWallColumn::Init() {
  destructionRoot->ResetLocalTransform();
  destructionRoot->Respawn();
  ActivateObstacleCollision(false);
}

// Switches the column's own box collider, which is separate from the obstacle colliders that Init
// turns off.
void SportWallColumn::ActivateColumnCollision(bool on) const {
  SetEnableComponentSafety<BoxCollider>(Object(), on);
}

void SportWallColumn::ActivateObstacleCollision(bool on) const {
  for (const Ref<Collider>& collider : obstacleColliders) collider->SetEnabled(on);
}

void SportWallColumn::Describe(FieldTable& table) {
  table.Field("destructionRoot", &SportWallColumn::destructionRoot)
      .Field("obstacleColliders", &SportWallColumn::obstacleColliders);
}
template struct Registered<SportWallColumn>;

SportWallEffect& SportWallEffect::Raise(CarController& car, float smokeLifeTime, float wallLifeTime,
                                        Ref<SportWallEffect> prefab) {
  constexpr float behindCar = 2;  // metres
  SportWallEffect& wall = *SceneObjectPool::Create(prefab);
  wall._smokeDuration = smokeLifeTime;
  wall._wallDuration = wallLifeTime;
  const SceneObject& body = car.Object();
  const Vec3& size = car.Physics().BodySize();
  // The offsets follow the body's own axes, so the wall tilts with the car. A body 4.4 m long and
  // 1.2 m high puts it 2.2 + 2 = 4.2 m behind and 0.6 m below the car's position.
  wall.Object().SetPose(
      body.Position() - body.Forward() * (size.z / 2 + behindCar) - body.Up() * (size.y / 2),
      body.Rotation());
  for (const Ref<SportWallColumn>& column : wall.walls) column->Init();
  wall.Launch(car);
  return wall;
}

void SportWallEffect::Launch(CarController& car) {
  _activationTime = Time::StepNow();
  _wallIsActive = _smokeIsActive = true;
  _soundEvent.Play(car);
}

void SportWallEffect::OnStep() {
  const double age = Time::StepNow() - _activationTime;
  // The flag is cleared only once the time has passed, so the trigger fires a single time and not
  // on each later step.
  if (age > _wallDuration && std::exchange(_wallIsActive, false)) wallAnim->SetTrigger("Off");
  if (age > _smokeDuration && std::exchange(_smokeIsActive, false) && vfx) vfx->Stop();
  // The longer duration counts. With 2 seconds of smoke, 4 of wall and a delay of 5, the wall goes
  // back after 9.
  if (age > std::fmax(_smokeDuration, _wallDuration) + despawnDelay) Deactivate();
}

void SportWallEffect::Describe(FieldTable& table) {
  table.Field("wallAnim", &SportWallEffect::wallAnim).Field("vfx", &SportWallEffect::vfx);
  table.Field("despawnDelay", &SportWallEffect::despawnDelay).Field("walls", &SportWallEffect::walls);
}
template struct Registered<SportWallEffect>;

}  // namespace zr
