#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "foundation/maths/rigidbody_model.h"
#include "platform/scene/object.h"
#include "race/car/state/car_state.h"

namespace zr {

class Body;
class BoxCollider;
class CapsuleCollider;
class CarController;
class CarSyncProtocolV2;

namespace UNetworkPhysics {

// Stands in for one car in the simulation scene: a body with the car's colliders, and the state that it has reached.
// They are on only while it is being simulated.
class Sample : public Living {
 public:
  static constexpr size_t historyLength = 40;

  static std::unique_ptr<Sample> CreateSample(int id, Scene& scene);
  explicit Sample(Body& body);

  void Setup(CarSyncProtocolV2& protocol);
  void Free();
  bool IsFree() const { return _isFree; }

  void PrepareForSimulating();  // back to the newest state of the server
  void CopyStateFromLastServerState();
  void WriteInputToRigidbody();  // starts the re-simulation from the state
  void ReadInputFromRigidbody();
  void EnableColliders(bool body, bool wall);
  void StopResimulating();
  bool IsResimulating() const { return _isResimulating; }

  void AddState(const CarState& state);  // to the history
  void ClearStates() { _states.clear(); }
  const CarState& GetFirstState() const { return _states.empty() ? _state : _states.front(); }

  // Both are null once the network has removed the car.
  Ref<CarSyncProtocolV2> Protocol() const { return _protocol; }
  Ref<CarController> Car() const { return _car; }
  CarState& State() { return _state; }
  RigidbodyModel& Model() { return _model; }
  SceneObject& Object() const;

 private:
  Ref<CarSyncProtocolV2> _protocol;
  Ref<CarController> _car;
  RigidbodyModel _model;
  Ref<CapsuleCollider> _collider, _wallCollider;
  Ref<BoxCollider> _roadCollider, _roadColliderOfCar;
  CarState _state;
  std::deque<CarState> _states;  // that it went through in this run, oldest first
  bool _isResimulating = false;  // the body holds its motion
  bool _isFree = true;
};

}  // namespace UNetworkPhysics

// Owns the samples of a simulation scene and hands out the free ones.
class SimulationSampleStorage {
 public:
  static constexpr int MAX_SAMPLES = 8;  // made in advance

  void Init(Scene& scene);
  UNetworkPhysics::Sample& GetFreeSample();

 private:
  std::vector<std::unique_ptr<UNetworkPhysics::Sample>> _samplesStorage;
  Scene* _simulationScene = nullptr;  // outlives the storage
};

}  // namespace zr
