/*
 * Sends a pooled bomb along an arc by physics alone: Throw works out one launch velocity, and
 * gravity bends the path from there. Activate has to come before Throw, because it fetches the
 * body that Throw moves. Contact with the road stops the bomb, takes a blast from the pool and
 * passes the landing point to the listeners of onBombHitTheGround. The blast then times itself and
 * goes back to the pool.
 */
#include "race/creatures/ape/gorvak_bomb.h"

#include "platform/core/time.h"
#include "platform/particles/particle_system.h"
#include "platform/physics/physics.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/track/road.h"

namespace zr {

template struct Registered<GorvakBombExplosion>;
template struct Registered<GorvakBomb>;

// --- GorvakBombExplosion ---

void GorvakBombExplosion::OnCreated() {
  _particleSystemMain = Object().GetInChildren<ParticleSystem>(true);
  Play();
}

void GorvakBombExplosion::Play() { _particleSystemMain->Play(); }

void GorvakBombExplosion::Activate() {
  // The end is fixed here in game time, and OnFrame returns the blast to the pool once that moment
  // has come.
  _deadTime = Time::Now() + lifeTime;
  Object().SetActive(true);
}

void GorvakBombExplosion::OnFrame() {
  if (!IsActive()) SceneObjectPool::Destroy(this);
}

void GorvakBombExplosion::Deactivate() {
  // Landing detached the blast from its parent, so it is put below the pool's object again.
  Object().SetParent(SceneObjectPool::Instance()->Object());
  _particleSystemMain->Stop();
  Object().SetActive(false);
  _deadTime = 0;
}

bool GorvakBombExplosion::IsActive() const { return _deadTime > Time::Now(); }

void GorvakBombExplosion::Describe(FieldTable& table) {
  table.Field("lifeTime", &GorvakBombExplosion::lifeTime);
}

// --- GorvakBomb ---

void GorvakBomb::Activate() {
  Object().SetActive(true);
  Object().layer = Layers::Find("Bombs");  // as an obstacle it would bounce off the walls from outside
  SetEnabled(true);
  if (const Ref<DestructibleObstacle> obstacle = Get<DestructibleObstacle>()) {
    obstacle->ResetMaxHP(obstacle->maxHp);  // enables it, and makes a smashed bomb whole
    obstacle->ValidateRigidbody();
  }
  _rigidBody = Get<Body>();
}

void GorvakBomb::Throw(Ref<Collidable> activator, const Vec3& from, const Vec3& to, float timeFlying) {
  constexpr int fastestSpin = 90;  // radians per second
  constexpr float noTime = 1e-8f, shortestFlight = 0.001f;
  _activator = activator;
  _rigidBody->SetPose(from, Object().Rotation());
  _fromPos = from;
  _toPos = to;
  // The flight time is a divisor below, so one close to zero is replaced by a millisecond.
  _timeFlying = std::fabs(timeFlying) < noTime ? shortestFlight : timeFlying;
  _rigidBody->useGravity = true;
  _rigidBody->SetKinematic(false);

  const auto spin = [] { return static_cast<float>(Random::Shared().Range(-fastestSpin, +fastestSpin)); };
  _rigidBody->SetAngularVelocity({spin(), spin(), spin()});
  _velocity = (_toPos - _fromPos) / _timeFlying;
  // Adds the climb that gravity takes back during the flight. With gravity 10 and a level target
  // 20 metres away in 2 seconds, the bomb starts at 10 along the ground and 10 upwards, and its
  // height 10t - 5t² is zero again at t = 2.
  _velocity.y += Length(PhysicsWorld::Main().gravity) * _timeFlying / 2;
  _rigidBody->SetVelocity(_velocity);
}

void GorvakBomb::OnContactBegin(const Contact& contact) {
  // Touching anything else leaves the bomb in flight.
  if (contact.other->Object().layer != Road::Layer()) return;
  // The bomb now stays where it landed. Throw undoes the first two settings and Activate the third
  // when the bomb is used again.
  _rigidBody->useGravity = false;
  _rigidBody->SetKinematic(true);
  SetEnabled(false);

  const Vec3 point = contact.points.front().point;
  GorvakBombExplosion& explosion = *SceneObjectPool::Create(explosionParticle);
  explosion.Object().SetPosition(point);
  explosion.Object().SetParent({});
  explosion.Play();
  onBombHitTheGround.SafetyInvoke(point);
}

void GorvakBomb::Describe(FieldTable& table) {
  table.Field("explosionParticle", &GorvakBomb::explosionParticle);
}

}  // namespace zr
