/*
 * Keeps cars for reuse, so that a spawn can take a waiting one instead of copying a template. Free
 * cars wait inactive in a queue for each base id. GetCar takes the front one or builds a new one,
 * and ReleaseCar cleans a car up and puts it at the back. The pool is created on first use, but
 * once disabled it stays away until AllowCreatingInstance is called.
 */
#include "race/session/spawning/car_pool_temp.h"

#include "foundation/containers/lists.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "race/car/ai/car_ai.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_controller_ref.h"
#include "race/car/input/car_player_input.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_network_processor.h"
#include "server/profile/owned_car.h"

namespace zr {
namespace {

constexpr Vec3 parkingPlace{1000, 1000.2f, 1000};

struct CarPoolState {
  Ref<CarPoolTemp> pool;
  bool forbidCreatingNewInstance = false;
};

Routine DestroyInNextFrame(Ref<SceneObject> object) {
  co_await NextFrame();
  Destroy(object);
}

}  // namespace

template struct Registered<CarPoolTemp>;

Ref<CarPoolTemp> CarPoolTemp::Instance() {
  CarPoolState& state = WorldState<CarPoolState>();
  // Returns null while creation is forbidden, so callers must be ready for that.
  if (!state.pool && !state.forbidCreatingNewInstance)
    state.pool = SceneObject::Create("Car pool").Add<CarPoolTemp>();
  return state.pool;
}

void CarPoolTemp::AllowCreatingInstance() { WorldState<CarPoolState>().forbidCreatingNewInstance = false; }

// The copy is made below an inactive object, so that it has its base id before its first hook runs.
CarController& CarPoolTemp::CreateNewCar(schema::CarBaseId baseId) {
  const CarInfo::DataPtr data = CarInfo::GetDataById(baseId);
  const Ref<CarController> prefab = data ? CarControllerRef(data->prefab).Prefab() : nullptr;
  // Thrown before an object is created, so a failure leaves nothing behind in the scene.
  if (!prefab) throw std::invalid_argument(Format("The car {0} has no template", baseId));

  SceneObject& workshop = SceneObject::Create("New car");
  workshop.SetActive(false);
  CarController& car = *Copy(prefab, workshop);
  car.carBaseId = baseId;
  // Must come before the car leaves its inactive parent. Detached while active itself, it would
  // wake up at once.
  car.Object().SetActive(false);
  car.Object().SetParent({});
  car.Object().SetPosition(parkingPlace);
  // Safe for the car only after SetParent, since destroying an object takes its children along.
  DestroyNow(workshop);
  return car;
}

CarController& CarPoolTemp::GetCar(schema::CarBaseId baseId) {
  const auto [entry, isNewKind] = _freeCars.try_emplace(baseId);
  std::deque<Ref<CarController>>& free = entry->second;
  // Cars destroyed elsewhere leave null references, which must go before the front one is used.
  std::erase(free, nullptr);
  CarController& car = free.empty() ? CreateNewCar(baseId) : *free.front();
  // A newly built car isn't put in the queue, so this test gives the same answer as the one above.
  if (!free.empty()) free.pop_front();
  // The entry is new only if this kind was neither prewarmed nor asked for before.
  if (isNewKind) LogWarning("new instance of {0} car name {1}", car.Name(), baseId);

  _activeCars.push_back(car);
  car.Get<CarPhysics>()->SetEnabled(true);
  car.Object().SetActive(true);
  return car;
}

void CarPoolTemp::ReleaseCar(SceneObject& object) {
  object.SetActive(false);
  const Ref<CarController> car = object.Get<CarController>();
  // Being on the active list is the proof that the car was handed out by this pool. Other objects
  // are destroyed in the next frame instead of being kept.
  if (car && std::erase(_activeCars, car) > 0) {
    _freeCars[car->carBaseId].push_back(car);
    // The car's next driver must inherit neither the player's touches nor a drift.
    if (const Ref<CarPlayerInput> input = CarController::PlayerInput()) input->ForgetCar(*car);
    if (car->IsDrifting()) car->NetworkProcessor().Drift_ForceReset(*car);
    CarAIManager::ReleaseAI(*car);
    car->OnRelease();
    return;
  }
  if (car) car->OnRelease();
  LogWarning("{0} destroyed by pool becouse gameobject created out of pool", object.name);
  StartRoutine(DestroyInNextFrame(object));
}

void CarPoolTemp::PrewarmCar(schema::CarBaseId baseId) { _freeCars[baseId].push_back(CreateNewCar(baseId)); }

void CarPoolTemp::PrewarmCars(std::vector<schema::CarBaseId> cars) {
  StartRoutine(PrewarmOneByOne(std::move(cars)));
}

void CarPoolTemp::PrewarmPlayerCars(const std::vector<std::shared_ptr<OwnedCar>>& cars) {
  std::vector<schema::CarBaseId> ids;
  for (const auto& car : cars) ids.push_back(car->BaseId());
  LogInfo("playerSelectedCars::{0}", Join(ids, ", "));
  PrewarmCars(std::move(ids));
}

// Takes the list by value because the routine runs on over several frames, after the caller's own
// list may be gone. One car per frame spreads the cost of copying.
Routine CarPoolTemp::PrewarmOneByOne(std::vector<schema::CarBaseId> cars) {
  for (const schema::CarBaseId car : cars) {
    PrewarmCar(car);
    co_await NextFrame();
  }
}

int CarPoolTemp::GetInactiveCarsCount() const {
  size_t count = 0;
  for (const auto& [baseId, cars] : _freeCars) count += cars.size();
  return static_cast<int>(count);
}

void CarPoolTemp::UnloadInactiveIfNeeded() {
  // Reaching the threshold isn't enough, but going over it clears out every free car, not just the
  // surplus.
  if (GetInactiveCarsCount() > inactiveCarsThreshold) UnloadInactiveCars();
}

void CarPoolTemp::UnloadInactiveCars() {
  CarControllerRef::UnloadAll();
  DestroyFreeCars();
}

void CarPoolTemp::DestroyInactiveCars() {
  // Looks at the state directly, as Instance() could create a pool merely to empty it.
  if (const Ref<CarPoolTemp> pool = WorldState<CarPoolState>().pool) pool->DestroyFreeCars();
}

void CarPoolTemp::DestroyFreeCars() {
  // Each queue is emptied before its cars are destroyed, so none of them can be handed out again.
  // The base ids stay as keys, so a later GetCar doesn't report them as new kinds.
  for (auto& [baseId, cars] : _freeCars)
    for (const Ref<CarController>& car : std::exchange(cars, {}))
      if (car) Destroy(car->Object());
}

void CarPoolTemp::OnDisabled() {
  CarControllerRef::UnloadAll();
  // Also forgets the pool, so a late call to Instance() during teardown gets null and not a fresh
  // pool.
  WorldState<CarPoolState>() = {.forbidCreatingNewInstance = true};
}

void CarPoolTemp::OnDestroyed() { DestroyFreeCars(); }

}  // namespace zr
