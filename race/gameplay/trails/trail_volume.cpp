/*
 * Keeps track of which cars are inside which trail volumes, and drops those volumes behind a
 * moving car. Triggers only edit the shared table; the effect on the cars comes later, in one pass
 * per physics step made by whichever volume steps first. Volumes and trails are pooled and reused,
 * so ownership is what tells a trail whether a volume it remembers is still its own.
 */
#include "race/gameplay/trails/trail_volume.h"

#include <algorithm>

#include "foundation/maths/math_utils.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/damage/gameplay_destructible.h"

namespace zr {

void TrailVolume::Setup(CarController& owner, float value, float lifeTime) {
  Object().SetPose(owner.Object().Position(), owner.Object().Rotation());
  _owner = owner;
  _value = value;
  _lifeTime = lifeTime;
}

// It leaves the table at once: it may be handed out again, somewhere else, before the next pass.
void TrailVolume::Deactivate() {
  // The car's row stays even if this was its last volume, so that a later pass can still call
  // Affect with 0.
  for (Table::AffectedCar& affected : SharedTable().cars) std::erase(affected.volumes, Ref(this));
  _owner = {};
  PooledEffect::Deactivate();
}

Ref<CarController> TrailVolume::TargetOf(const Collider& collider) const {
  const Ref<Collidable> touching = Collidable::GetCarCollidable(collider);
  const Ref<CarController> car = touching ? touching->GetCarController() : nullptr;
  // The owner is left out here, for entering and leaving alike, so a trail never acts on its own
  // car.
  return car && car != _owner && IsTarget(*car) ? car : nullptr;
}

void TrailVolume::OnTriggerEnter(Collider& other) {
  const Ref<CarController> car = TargetOf(other);
  if (!car || !car->Destructible()->IsAlive()) return;
  std::vector<Table::AffectedCar>& cars = SharedTable().cars;
  auto affected = std::ranges::find(cars, car, &Table::AffectedCar::car);
  if (affected == cars.end()) affected = cars.insert(affected, {car, {}});
  // A car can touch the trigger with several colliders, so the volume is listed once however often
  // it is entered.
  if (std::ranges::count(affected->volumes, Ref(this)) == 0) affected->volumes.emplace_back(this);
}

void TrailVolume::OnTriggerExit(Collider& other) {
  const Ref<CarController> car = TargetOf(other);
  for (Table::AffectedCar& affected : SharedTable().cars)
    if (affected.car == car) std::erase(affected.volumes, Ref(this));
}

void TrailVolume::OnStep() {
  if ((_lifeTime -= Time::Step()) <= 0) return Deactivate();
  Table& table = SharedTable();
  // The first volume to step stores the step's time and does the work; the others find that time
  // already there and return.
  if (std::exchange(table.lastUpdate, Time::StepNow()) == Time::StepNow()) return;

  // Cars that are gone, disabled or wrecked must go before the loop, which dereferences each car.
  std::erase_if(table.cars, [](const Table::AffectedCar& affected) {
    return !affected.car || !affected.car->IsActiveAndEnabled() || !affected.car->Destructible()->IsAlive();
  });
  for (const Table::AffectedCar& affected : table.cars) {
    // Starts from 0, so a car with no volumes left gets 0, and one inside volumes of 0.2 and 0.5
    // gets 0.5.
    float highest = 0;
    for (const Ref<TrailVolume>& volume : affected.volumes)
      if (volume) highest = std::fmax(highest, volume->_value);
    Affect(*affected.car, highest);
  }
  // Only after Affect has run: erased earlier, a car that has left would keep its last value.
  std::erase_if(table.cars, [](const Table::AffectedCar& affected) { return affected.volumes.empty(); });
}

void VolumeTrail::DropVolumeWhenDue(float value) {
  // Compares squares to save a root: with 4, a move of 1.5 m gives 2.25 and waits, while 2 m gives
  // 4 and drops a volume.
  if (Distance2(Object().Position(), _lastSpawnPosition) < volumeSpawnDistanceDelta) return;
  const Ref<TrailVolume> volume = SceneObjectPool::Create(effectVolumePrefab);
  // Those that have expired serve other trails by now, or this one again.
  std::erase_if(_effectVolumes, [&](const Ref<TrailVolume>& old) { return !old || old->Owner() != _owner; });
  // Setup must follow the clearing above. The pool may hand back a volume still in the list, whose
  // owner is empty until now; set up first, it would pass for a current one and be listed twice.
  volume->Setup(*_owner, value, volumeLifeTime);
  _effectVolumes.push_back(volume);
  _lastSpawnPosition = Object().Position();
}

void VolumeTrail::Deactivate() {
  Stop();
  // A volume that has expired may already belong to another car's trail, so only those still owned
  // by this car are taken back. The owner is therefore cleared after the loop.
  for (const Ref<TrailVolume>& volume : std::exchange(_effectVolumes, {}))
    if (volume && volume->Owner() == _owner) volume->Deactivate();
  _owner = {};
  PooledEffect::Deactivate();
}

void VolumeTrail::Describe(FieldTable& table) {
  table.Field("effectVolumePrefab", &VolumeTrail::effectVolumePrefab);
  table.Field("volumeSpawnDistanceDelta", &VolumeTrail::volumeSpawnDistanceDelta)
      .Field("volumeLifeTime", &VolumeTrail::volumeLifeTime);
}

}  // namespace zr
