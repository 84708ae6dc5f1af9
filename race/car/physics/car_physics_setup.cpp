/*
 * Turns a car as it stands in the scene into one that the physics step can drive: it wires the
 * wheels to the suspension, sets up the rigid body and derives the other colliders from the box
 * collider. The order in OnCreated is fixed, because moving the pivot needs wheels that the
 * suspension already knows, while attach points, wheel base and colliders have to be measured
 * after the move. The later methods hand state, steering and speed on to the wheels for display.
 */
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/car_settings.h"
#include "foundation/settings/collision_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "race/car/controller/car_controller.h"
#include "race/car/jumps/car_jump_volume.h"
#include "race/car/physics/car_physics.h"
#include "race/car/state/car_persistent_state.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/session/scene/race.h"

// Prepares a car's body and colliders once, and places its wheels between the steps.

namespace zr {
namespace {

// Made with its values, so that its hooks see them.
template <class T>
T& AddChildCollider(SceneObject& car, const char* name, const char* layer, const Vec3& position) {
  // The child comes back still inactive. The caller fills in the collider's values and then calls
  // SetActive(true).
  SceneObject& child = SceneObject::Create(name, car);
  child.SetActive(false);
  child.layer = Layers::Find(layer);
  child.SetLocalPose(position, {});
  return child.Add<T>();
}

}  // namespace

void CarPhysics::OnCreated() {
  SceneObject& car = Object();
  _collider = Get<BoxCollider>();
  _initialMaterial = _collider->material;
  _collider->SetEnabled(true);
  _rb = Get<Body>();
  _collidable = Get<Collidable>();
  _model.emplace(_rb);
  _throwProcessor.Init(_rb);

  CarSuspension::Wheels four;
  for (size_t i = 0; i < four.size(); ++i) {
    // The order is front left, front right, rear left, rear right. The i < 2 test and the wheel
    // base, taken between wheels 0 and 2, rely on it.
    four[i] = wheels.at(i);
    if (wheelSettings)
      four[i]->SetupWheelParams(i < 2 ? wheelSettings->frontWheelSettings : wheelSettings->rearWheelSettings);
    four[i]->SetupLocalAttachPoint(car);
  }
  _suspension.Init(four, weightTransferSettings);
  CarController& controller = *Get<CarController>();
  _suspension.Bind(controller.State(), controller.PersistentState());
  ResetSuspension(controller.State());

  bool isRace = static_cast<bool>(Race::Instance());
  if (isRace) MoveRotationCenter();
  // In a race the car's origin has just moved, so the points taken in the loop above would be off
  // by the old centre of mass.
  for (Ref<CarWheelPhysics> wheel : four) wheel->SetupLocalAttachPoint(car);
  float wheelBase = Distance(four[0]->LocalAttachPointPosition(), four[2]->LocalAttachPointPosition());
  controller.PersistentState().wheelBaseForWheelOffset = wheelBase;
  _rb->linearDamping = _rb->angularDamping = 0;
  _rb->canSleep = false;
  _rb->interpolate = true;
  // MoveRotationCenter read the old value and put the origin there, so in a race the centre of
  // mass is now zero in the car's frame.
  _rb->SetCenterOfMass(isRace ? Vec3() : _rb->CenterOfMass());
  _rb->ResetInertia();

  auto slippery = GameplaySettings::CarDestructionSettings().slipperyCarMaterial;
  Vec3 size = _collider->size;
  auto shape = [&](CapsuleCollider& capsule, float radius) {
    capsule.center = _collider->center;
    capsule.axis = CapsuleCollider::Axis::Z;
    capsule.radius = radius;
    // A box 2 m wide and 4 m long gives a body capsule of radius 1 and height 5. The wall capsule
    // keeps that height with radius 1.15.
    capsule.height = size.z + size.x / 2;
    capsule.material = slippery;
  };
  CapsuleCollider& body = car.Add<CapsuleCollider>();
  shape(body, size.x / 2);
  body.SetSeenByTriggers(true);  // a ghost car still triggers what it drives through
  body.Rebuild();
  _capsuleCarCollider = body;
  _collidable->RegisterCarCollider(body);
  if (!isRace) return;

  CapsuleCollider& wall = AddChildCollider<CapsuleCollider>(car, "WallCollider", "CarWall", {});
  shape(wall, size.x / 2 + 0.15f);
  wall.Object().SetActive(true);
  _capsuleCollider = wall;
  CreateBoxes(controller, wheelBase);
}

// The pivot goes to the centre of mass, and nothing that is seen moves.
void CarPhysics::MoveRotationCenter() {
  SceneObject& car = Object();
  Vec3 local = _rb->CenterOfMass();
  _physicsCarBodyShift = car.Rotation() * local;
  // Take an unrotated car at the origin with its centre of mass at (0, 0.5, 0.2). A child at (1,
  // 0, 1) goes to (1, -0.5, 0.8), then the car moves by (0, 0.5, 0.2), and in the world the child
  // is at (1, 0, 1) again.
  for (SceneObject* child : car.Children()) child->SetLocalPosition(child->LocalPosition() - local);
  _collider->SetBox(_collider->center - local, _collider->size);
  car.SetPosition(car.Position() + _physicsCarBodyShift);
  Vec3 front = (_suspension.Wheel(0).Object().Position() + _suspension.Wheel(1).Object().Position()) / 2;
  Vec3 toFront = car.WorldToLocal().Point(front);
  toFront.y = 0;
  _distanceToFrontWheels = Length(toFront);
}

// One for landing areas, and one above the wheels that keeps the car from sinking into the road.
void CarPhysics::CreateBoxes(CarController& controller, float wheelBase) {
  SceneObject& car = Object();
  Vec3 middle;
  for (size_t i = 0; i < 4; ++i) middle += _suspension.Wheel(i).LocalAttachPointPosition() / 4;
  Ref<SceneObject> geometry = car.Find("geometry");
  float lift = geometry ? geometry->LocalPosition().y : 0;
  // Heights here are relative to "geometry", and addBox adds the lift back. This box serves only
  // when there is no "body" child with a mesh.
  Bounds looks{_collider->center - Vec3::Up() * lift, _collider->size / 2};  // below "geometry"
  if (Ref<SceneObject> body = GetFirstChildByName(car, "body"))
    if (Ref<MeshRenderer> renderer = body->GetInChildren<MeshRenderer>(true); renderer && renderer->mesh)
      looks = renderer->mesh->LocalBounds();

  constexpr float thinnest = 0.05f, overWheels = 0.5f;  // metres
  auto addBox = [&](const char* name, const char* layer, float low, float high, float width) -> BoxCollider& {
    BoxCollider& box =
        AddChildCollider<BoxCollider>(car, name, layer, {middle.x, (low + high) / 2 + lift, middle.z});
    box.size = {width, std::fmax(high - low, thinnest), wheelBase};
    return box;
  };
  BoxCollider& jump =
      addBox("JumpCollider", "CarsJump", looks.Min().y + 0.1f, looks.Max().y, looks.extents.x * 2);
  jump.Object().Add<CarJumpCollision>().Init(controller, jump);
  jump.Object().SetActive(true);
  BoxCollider& road =
      addBox("RoadCollider", "CarRoad", middle.y + overWheels, looks.Max().y, looks.extents.x * 2 * 0.6f);
  // With no lift and a body top at 1.2, the box spans 0.5 to 1.2. Shrinking its height from 0.7 to
  // 0.56 about the same centre raises its underside to 0.57.
  road.size.y = std::fmax(road.size.y * 0.8f, thinnest);
  road.Object().SetActive(true);
  _roadCollider = road;
}

void CarPhysics::OnStarted() { _collider->SetEnabled(false); }

void CarPhysics::OnDisabled() { _participant = {}; }

void CarPhysics::ApplyStateForVisual(const CarState& state) {
  for (size_t i = 0; i < 4; ++i) _suspension.Wheel(i).ApplyState(state);
}

void CarPhysics::UpdateWheelsVisiblePosition(float factor, const Matrix& networkError) {
  // Blends the last two steps: from 10 to 20 degrees, a factor of 0.25 gives 12.5. Only the front
  // wheels, 0 and 1, receive it.
  float steering = Clamp(Lerp(_prevWheelSteering, _currWheelSteering, factor), -45, 45);
  for (size_t i = 0; i < 4; ++i)
    _suspension.Wheel(i).UpdateVisiblePosition(networkError, factor, i < 2 ? steering : 0);
}

void CarPhysics::UpdateWheelRollSpeed(float speed) {
  for (size_t i = 0; i < 4; ++i) _suspension.Wheel(i).UpdateRollSpeed(speed);
}

void CarPhysics::Describe(FieldTable& table) {
  table.Field("wheels", &CarPhysics::wheels).Field("wheelSettings", &CarPhysics::wheelSettings);
  table.Field("weightTransferSettings", &CarPhysics::weightTransferSettings);
}
template struct Registered<CarPhysics>;

}  // namespace zr
