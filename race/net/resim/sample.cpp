/*
 * Provides the pooled bodies that stand in for cars while past ticks are simulated again. Setup
 * ties a free sample to a car and copies its colliders; from then on the motion passes back and
 * forth between the sample's state and its body. _isResimulating tells which of the two is
 * current: once it is set, the scene moves the body, and the state has to be read back before use.
 * Free unties the sample but keeps its objects for the next car.
 */
#include "race/net/resim/sample.h"

#include "platform/core/log.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/capsule_copy.h"
#include "race/car/physics/car_physics.h"
#include "race/net/cars/car_sync_protocol_v2.h"
#include "race/net/cars/u_network_car_reconciliation.h"
#include "race/net/resim/u_network_collidable.h"

namespace zr {

namespace UNetworkPhysics {

std::unique_ptr<Sample> Sample::CreateSample(int id, Scene& scene) {
  SceneObject& object = SceneObject::Create(Format("Sample{0}", id));
  scene.MoveHere(object);
  Body& body = object.Add<Body>();
  body.useGravity = false;
  auto sample = std::make_unique<Sample>(body);
  sample->_collider = object.Add<CapsuleCollider>();
  sample->_wallCollider = SceneObject::Create("WallCollider", object).Add<CapsuleCollider>();
  sample->_roadCollider = SceneObject::Create("RoadCollider", object).Add<BoxCollider>();
  object.Add<UNetworkCollidable>().sample = *sample;
  sample->StopResimulating();
  return sample;
}

Sample::Sample(Body& body) : _model(body) {}

SceneObject& Sample::Object() const { return _model.Rigidbody()->Object(); }

void Sample::Setup(CarSyncProtocolV2& protocol) {
  _protocol = protocol;
  _car = protocol.Car();
  _isFree = false;
  // Needs _protocol and _car from above, since the server's state is fetched through them.
  PrepareForSimulating();
  const CarPhysics& physics = _car->Physics();
  _model.Rigidbody()->CopyDynamicsFrom(*physics.Rigidbody());
  CopyCapsuleShape(*physics.CarCollider(), *_collider);
  CopyCapsuleShape(*physics.WallCollider(), *_wallCollider);
  _roadColliderOfCar = _car->Object().Find("RoadCollider")->Get<BoxCollider>();
  _roadCollider->material = _roadColliderOfCar->material;
  _roadCollider->Object().layer = _roadColliderOfCar->Object().layer;
  // The sample's own child object is not moved, so the offset of the car's child goes into the box
  // centre: a child at height 0.2 with a centre at 0.1 gives 0.3.
  _roadCollider->SetBox(_roadColliderOfCar->Object().LocalPosition() + _roadColliderOfCar->center,
                        _roadColliderOfCar->size);
}

void Sample::Free() {
  StopResimulating();
  ClearStates();
  _protocol = {};
  _car = {};
  _isFree = true;
}

void Sample::PrepareForSimulating() {
  CopyStateFromLastServerState();
  ClearStates();
  StopResimulating();
}

void Sample::CopyStateFromLastServerState() {
  if (!_protocol) return;
  _state = _protocol->LastServerState();
  if (_car) _car->UNetReconciliation().RestoreGround(_state);
}

void Sample::WriteInputToRigidbody() {
  _model.ApplyState(_state.physics.rigidbodyInput, _state.physics.rigidbodyInput);
  // From here on the next tick reads the body instead of overwriting it with the state.
  _isResimulating = true;
}

void Sample::ReadInputFromRigidbody() {
  _state.physics.rigidbodyInput = _state.physics.rigidbodyOutput = _model.ReadFromRigidbody();
}

void Sample::EnableColliders(bool body, bool wall) {
  _collider->SetEnabled(body);
  _wallCollider->SetEnabled(wall);
  // It keeps the car from sinking into the road, and the car's tick switches it off in the air.
  _roadCollider->SetEnabled(wall && _roadColliderOfCar && _roadColliderOfCar->IsEnabled());
}

void Sample::StopResimulating() {
  _isResimulating = false;
  if (!_model.Rigidbody()) return;  // the scene has ended
  EnableColliders(false, false);
  // The scene may go on stepping for other samples, and a body that kept its velocity would drift
  // on.
  _model.Rigidbody()->SetVelocity({});
}

void Sample::AddState(const CarState& state) {
  _states.push_back(state);
  // The push that makes it 40 drops the oldest, so at most 39 stay. After 45 ticks from tick 100,
  // GetFirstState gives the state of tick 106.
  if (_states.size() == historyLength) _states.pop_front();
}

}  // namespace UNetworkPhysics

void SimulationSampleStorage::Init(Scene& scene) {
  _simulationScene = &scene;
  for (int id = 0; id < MAX_SAMPLES; ++id)
    _samplesStorage.push_back(UNetworkPhysics::Sample::CreateSample(id, scene));
}

// The sample counts as free until Setup is called, so a second call before that returns the same
// one.
UNetworkPhysics::Sample& SimulationSampleStorage::GetFreeSample() {
  for (const auto& sample : _samplesStorage)
    if (sample->IsFree()) return *sample;
  const int count = static_cast<int>(_samplesStorage.size());
  LogInfo("--- SimulationStorage: need to create new sample! Number of sample = {0}", count);
  // The vector may move its pointers when it grows, but the samples stay where they are, so
  // pointers held by a running simulation remain valid.
  return *_samplesStorage.emplace_back(UNetworkPhysics::Sample::CreateSample(count + 1, *_simulationScene));
}

}  // namespace zr
