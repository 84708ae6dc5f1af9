/*
 * Shows sparks on a car for four causes: collisions, road constraints, walls and damage.
 * Collisions, constraints and damage give bursts, whose strength Power derives from a squared
 * speed. Contacts at the side of a car and along walls give continuous sparks, held as leases in
 * _particlesList and _continuousParticles. The contact and trigger callbacks mostly start sparks
 * or set flags, and OnFrame reads the flags and gives back what is no longer needed. Sparks the
 * player could not see are not started, and OnDisabled returns the leases that are still held.
 */
#include "graphics/car_fx/hits/car_sparks_controller.h"

#include <utility>

#include "foundation/maths/physical_models.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/collision_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "graphics/car_look/paint/car_colors.h"
#include "platform/core/log.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/u_network.h"
#include "race/upward/looks/race_cameras.h"

namespace zr {

template struct Registered<CarSparksController>;

namespace {

// A car's colliders may lie below the object that has its collidable.
Ref<Collidable> CollidableBehind(const Collider& collider) {
  const Ref<Collidable> car = Collidable::GetCarCollidable(collider);
  return car ? car : collider.Get<Collidable>();
}

// Looks only at the collider's own object, unlike CollidableBehind.
bool IsRoadConstraint(const Collider& collider) {
  const Ref<Collidable> collidable = collider.Get<Collidable>();
  return collidable && collidable->type == CollidableType::Road;
}

void DropSparks(CarSparksParticles::Lease& lease) {
  // The lease is emptied before the sparks are stopped, and an empty one is skipped, so dropping
  // twice does no harm.
  if (const CarSparksParticles::Lease sparks = std::exchange(lease, {})) sparks->StopAndDestroy();
}

}  // namespace

bool CarSparksController::IsVisibleForPlayer(const Vec3& point) {
  // The first limit is in square metres and means about 7.1 metres. Within it a point counts as
  // visible even behind the camera.
  constexpr float alwaysWithinSquared = 50, farthest = 100;  // metres
  constexpr float widthMargin = 1.1f;
  const Ref<SceneObject> view = Upward<RaceCameras>::Get().CurrentCameraObject();
  if (!view) return false;
  const Ref<Camera> camera = view->Get<Camera>();
  if (!camera || LengthSquared(point - view->Position()) < alwaysWithinSquared) return true;
  const Vec4 clip = (camera->Projection() * camera->View()).Project({point.x, point.y, point.z, 1});
  // With a perspective projection w is the depth in front of the camera. At a depth of 40 an x of
  // 43 passes, since the limit is 44, and one of 45 does not. Height is not tested, so points
  // above or below the picture count as visible.
  return clip.w >= 0 && clip.w <= farthest && std::fabs(clip.x) <= widthMargin * clip.w;
}

void CarSparksController::OnCreated() {
  _car = Get<CarController>();
  _roadLayer = Layers::Find("Road");
  const std::string& walls = GameplaySettings::CarSparksSettings().collisionEffects;
  if (!walls.empty()) _wallSettings = Resources::Load<WallCollisionEffectSettings>(walls);
  // Also reached when no path is set. Walls then give no sparks, as StartContinuousCollision
  // returns at once.
  if (!_wallSettings) LogError("WallCollisionEffect settings NOT set!");
}

void CarSparksController::OnStarted() {
  if (_useLocalPoints) {
    _left = {_leftSparksPoint->LocalPosition(), _leftSparksPoint->LocalRotation()};
    _right = {_rightSparksPoint->LocalPosition(), _rightSparksPoint->LocalRotation()};
    return;
  }
  const CarSparksSettings& settings = GameplaySettings::CarSparksSettings();
  // The points are derived from the body mesh. Half extents of (1, 0.6, 2.2) with side, height and
  // forward factors of 1, 0.5 and 0.8 put the right point at (1, 0.3, 1.76) and the left one at x
  // = -1, with the opposite yaw.
  const Vec3 half = GetFirstChildByName(Object(), "body")->Get<MeshRenderer>()->mesh->LocalBounds().extents;
  const Vec3 right = Scale(half, {settings.sideFactor, settings.heightFactor, settings.forwardFactor});
  _left = {{-right.x, right.y, right.z}, Quat::Euler(0, settings.yAngleInDegrees, 0)};
  _right = {right, Quat::Euler(0, -settings.yAngleInDegrees, 0)};
}

void CarSparksController::OnDisabled() {
  DeInit();
  DropSparks(_sparkConstrainParticles);
  _isOnConstrain = false;
  for (ParticlesCollisionState& state : std::exchange(_particlesList, {})) DropSparks(state.particles);
}

void CarSparksController::OnFrame() {
  // OnTriggerExit only clears the flag; the sparks end here.
  if (!_isOnConstrain) DropSparks(_sparkConstrainParticles);
  // After EndContinuousCollision the lease is kept until the sparks have died down.
  if (_continuousParticles && !_continuousParticles->IsActive()) DeInit();
  // The flag is used up in each frame, so side sparks last only while contacts keep setting it.
  // This also ends them when no OnContactEnd arrives.
  for (ParticlesCollisionState& state : _particlesList)
    if (!std::exchange(state.collisonStay, false)) DropSparks(state.particles);
  std::erase_if(_particlesList, [](const ParticlesCollisionState& state) { return !state.particles; });
}

// Maps the squared speed linearly, from 0 at the minimum to 1 at the maximum, which must differ.
// With 25 and 225, a squared speed of 125 gives 0.5. The result is not clamped: slower hits give a
// negative value and faster ones more than 1.
float CarSparksController::Power(float speedSquared) const {
  return (speedSquared - _minVelocitySqr) / (_maxVelocitySqr - _minVelocitySqr);
}

CarSparksController::Lease CarSparksController::TakeAt(Ref<CarSparksParticles> prototype,
                                                       const Vec3& point) const {
  const Lease sparks(TakeFromPool(prototype));
  if (!sparks) return {};
  // The sparks become children of the car and travel with it; the pose is then set in the world.
  sparks->Object().SetParent(Object());
  sparks->Object().SetPose(point, Quat::LookAlong(Object().Forward()));
  return sparks;
}

CarSparksController::Lease CarSparksController::PlayBurst(float speedSquared, const Vec3& point,
                                                          bool flash) const {
  const Lease burst = TakeAt(_sparkPrefab, point);
  if (burst) burst->Play(Power(speedSquared), false, flash);
  return burst;
}

// --- contacts ---

void CarSparksController::OnContactBegin(const Contact& contact) {
  // A contact without points has no place for sparks: the mean below would stay at the origin.
  if (UNetwork::IsSimulation() || !contact.other || contact.count == 0) return;
  SceneObject& other = contact.other->Object();
  if (other.tag == "CarFragment") return;
  Vec3 point, normal;
  // Takes the mean of the touching points and normals, so touches at x = 1 and x = 3 put the
  // sparks at x = 2.
  for (const ContactPoint& touch : std::span(contact.points).first(static_cast<size_t>(contact.count))) {
    point += touch.point / static_cast<float>(contact.count);
    normal += touch.normal / static_cast<float>(contact.count);
  }
  if (!IsVisibleForPlayer(point)) return;

  const float speedSquared = LengthSquared(contact.relativeVelocity);
  if (const Ref<Collidable> collidable = CollidableBehind(*contact.other);
      collidable && collidable->type != CollidableType::BounceWall) {
    // A hit at the side makes a burst without flash and goes on as continuous sparks; any other
    // hit flashes once.
    const bool isSideHit = IsSideHit(*collidable, contact);
    PlayBurst(speedSquared, point, !isSideHit);
    if (isSideHit) StartSideContact(other, point, speedSquared);
  }
  // Separate from the burst above: a destroyed car that touches the road throws sparks along its
  // slide, with its velocity flattened onto the surface. They are not attached to the car.
  if (other.layer != _roadLayer || _car->Destructible()->IsAlive()) return;
  if (const auto sparks = TakeFromPool(_destroyedCarSparks))
    sparks->Object().SetPose(
        point, Quat::LookAlong(ProjectOnPlane(_car->Physics().Rigidbody()->Velocity(), normal), normal));
}

// True only between two cars, when either of them is struck at its left or right. A nose driven
// into another car's door therefore counts for both.
bool CarSparksController::IsSideHit(const Collidable& other, const Contact& contact) const {
  const Ref<CollisionProcessor> collisions = CollisionProcessor::Instance();
  if (!collisions || !other.GetCarController()) return false;
  const auto isHitAtSide = [&](const CarController& car) {
    const CarHitDirection direction = collisions->GetHitDirection(car.Physics(), contact);
    return direction == CarHitDirection::Left || direction == CarHitDirection::Right;
  };
  return isHitAtSide(*_car) || isHitAtSide(*other.GetCarController());
}

void CarSparksController::StartSideContact(SceneObject& other, const Vec3& point, float speedSquared) {
  // There is one entry for each touched object, so a repeated contact moves and restarts the
  // sparks already there instead of taking more.
  auto state = std::ranges::find(_particlesList, Ref(other), &ParticlesCollisionState::gameObject);
  if (state == _particlesList.end()) state = _particlesList.insert(state, {other, {}});
  const std::string& prototype = GameplaySettings::CarSparksSettings().continuousSparksWithCarPrefab;
  if (!state->particles && !prototype.empty())
    state->particles = TakeAt(Resources::LoadTemplate<CarSparksParticles>(prototype), point);
  // An entry that got no sparks is left for OnFrame to erase.
  if (!state->particles) return;
  // Without this the next OnFrame would drop the sparks just started.
  state->collisonStay = true;
  state->particles->Object().SetPosition(point);
  state->particles->StartContinuous(Power(speedSquared), false);
}

void CarSparksController::OnContactStay(const Contact& contact) {
  // Only keeps existing sparks alive. Once OnFrame has dropped them, it takes a new OnContactBegin
  // to start others.
  for (ParticlesCollisionState& state : _particlesList)
    if (contact.other && state.gameObject.Get() == &contact.other->Object()) state.collisonStay = true;
}

void CarSparksController::OnContactEnd(const Contact& contact) {
  // The entry itself stays until OnFrame erases it, so the list does not change during this loop.
  for (ParticlesCollisionState& state : _particlesList)
    if (contact.other && state.gameObject.Get() == &contact.other->Object()) DropSparks(state.particles);
}

void CarSparksController::OnTriggerEnter(Collider& other) {
  if (UNetwork::IsSimulation() || !IsRoadConstraint(other) || _sparkConstrainParticles) return;
  _isOnConstrain = true;
  const Ref<BoxCollider> box = _car->Physics().GetCollider();
  // While the box collider is disabled, CarSize stands in for its bounds.
  const auto contact = ContactPointUtil::FindContactPointOnConstrain(
      *_car->Physics().Rigidbody(), box->IsEnabled() ? box->WorldBounds() : _car->CarSize());
  if (contact && IsVisibleForPlayer(contact->point))
    _sparkConstrainParticles = PlayBurst(_maxVelocitySqr, contact->point, true);
}

void CarSparksController::OnTriggerExit(Collider& other) {
  if (IsRoadConstraint(other)) _isOnConstrain = false;
}

// --- walls ---

void CarSparksController::StartContinuousCollision(bool isLeftSide, Wall::SurfaceType surface) {
  if (!_wallSettings || !IsVisibleForPlayer(Object().Position())) return;
  // Sparks of another surface come from another prototype, so a change of surface gives back the
  // old ones first.
  if (std::exchange(_currentWallType, surface) != surface) DeInit();
  // Sparks still held for the same surface are used again, even while they die down, and only move
  // to the side that touches now.
  if (!_continuousParticles) _continuousParticles = TakeAt((*_wallSettings)[surface], Object().Position());
  if (!_continuousParticles) return;
  const Place& place = isLeftSide ? _left : _right;
  _continuousParticles->Object().SetLocalPose(place.position, place.rotation);
  _continuousParticles->StartContinuous(Power(LengthSquared(_car->NetworkProcessor().CarPhysics_Velocity())),
                                        false);
}

void CarSparksController::EndContinuousCollision() {
  if (_continuousParticles) _continuousParticles->StopContinuous();
}

void CarSparksController::DeInit() { DropSparks(_continuousParticles); }

// --- damage ---

void CarSparksController::AddDamageSparks(float damage, const Vec3& point, Ref<Collidable> attacker) {
  if (damage <= 0 || !IsVisibleForPlayer(Object().Position())) return;
  const Lease sparks = TakeAt(_sparkPrefab, point);
  if (!sparks) return;
  // If the attacker is not a car its velocity counts as zero, which leaves the car's own speed.
  // Two cars driving the same way at 20 and 15 give a squared closing speed of 25.
  const Ref<CarController> other = attacker && attacker->IsCar() ? attacker->GetCarController() : nullptr;
  const Vec3 closing = (other ? other->NetworkProcessor().CarPhysics_Velocity() : Vec3()) -
                       _car->NetworkProcessor().CarPhysics_Velocity();
  const Ref<CarColors> colors = Get<CarColors>();
  // The debris count is rounded up: 0.3 pieces for each point of damage and a damage of 12 make
  // 3.6, thus 4. A car without CarColors uses a default gradient.
  sparks->Play(Power(LengthSquared(closing)), colors ? colors->DebrisColor() : Gradient(),
               ToInt(std::ceil(_debrisPerDamage * damage)));
}

void CarSparksController::Describe(FieldTable& table) {
  using T = CarSparksController;
  table.Field("sparkPrefab", &T::_sparkPrefab);
  table.Field("destroyedCarSparks", &T::_destroyedCarSparks);
  // Both limits are compared with squared speeds, so a speed of 5 is entered as 25.
  table.Field("minVelocitySqr", &T::_minVelocitySqr);
  table.Field("maxVelocitySqr", &T::_maxVelocitySqr);
  table.Field("debrisPerDamage", &T::_debrisPerDamage);
  table.Field("leftSparksPoint", &T::_leftSparksPoint);
  table.Field("rightSparksPoint", &T::_rightSparksPoint);
  table.Field("useLocalPoints", &T::_useLocalPoints);
}

}  // namespace zr
