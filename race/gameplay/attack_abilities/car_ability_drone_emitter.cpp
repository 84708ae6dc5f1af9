/*
 * Releases one drone for each slot and later matches opponents in the radar with hovering drones.
 * EmitDrones fills the list of available drones and sets the time of the first attack; OnFrame
 * takes drones from that list and marks their victims as taken, until a drone's attack releases
 * the car. A drone that was sent is no longer in the list, so Stop doesn't reach it.
 */
#include "race/gameplay/attack_abilities/car_ability_drone_emitter.h"

#include <algorithm>
#include <ranges>

#include "foundation/maths/math_utils.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/effects/active_camera.h"

namespace zr {

bool CarAbilityDroneEmitter::Radar::IsInReach(Vec3 local) const {
  // Stretches z so that one sphere test serves both halves. With the default values the reach is
  // 20: a car 27 m ahead counts as 18 and is inside, one 3 m behind counts as 30 and is outside.
  local.z *= sidewaysDistance / (local.z > 0 ? forwardDistance : backwardDistance);
  const float reach = distanceMultyplier * sidewaysDistance;
  return LengthSquared(local) < reach * reach;
}

// The first frame measures the car's velocity, with which the drones start.
Routine CarAbilityDroneEmitter::EmitDrones() {
  const Vec3 before = Object().Position();
  co_await NextFrame();
  // Moving 0.5 m in 0.02 s gives 25 m/s. A frame without elapsed time gives zero instead of a
  // division by zero.
  const Vec3 velocity = Time::Delta() > 0 ? (Object().Position() - before) / Time::Delta() : Vec3();
  const Ref<Camera> camera = ActiveRenderingCamera();
  if (!camera) co_return;

  const SceneObject& view = camera->Object();
  for (const DroneSlot& slot : droneSlots) {
    const Ref<CarAbilityDroneController> drone = SceneObjectPool::Create(dronePrefab);
    if (!drone) continue;
    // The car's velocity is added so that the drones keep up with it from the start.
    drone->SetPositionAndVelocity(view.LocalToWorld().Point(slot.startPointOnCamera),
                                  view.Forward() * droneStartSpeed + velocity);
    drone->target = slot.targetPoint;
    // Has to be set before the drone's next OnFrame, which blows up a drone without a target or
    // parent.
    drone->parent = this;
    // The pool may hand back a drone whose old entry is still listed. As its parent is this
    // emitter again, ForgetLostDrones couldn't tell that entry from the new one.
    std::erase(_availableDroneControllers, drone);
    _availableDroneControllers.push_back(drone);
  }
  _timeWhenDronesCanAttack = Time::Now() + timeDronesNeedToPrepare;
}

// A drone that has blown up by itself is back in the pool.
void CarAbilityDroneEmitter::ForgetLostDrones() {
  // BlowUp clears the parent, and a drone reused by another emitter has a different one; both drop
  // out here.
  std::erase_if(_availableDroneControllers,
                [&](const auto& drone) { return !drone || drone->parent != Ref(this); });
}

void CarAbilityDroneEmitter::Stop() {
  ForgetLostDrones();
  // Empties the member before the first drone blows up, so nothing that follows from it can change
  // the list during the loop.
  for (const Ref<CarAbilityDroneController>& drone : std::exchange(_availableDroneControllers, {}))
    drone->BlowUp();
}

void CarAbilityDroneEmitter::OnFrame() {
  ForgetLostDrones();
  if (Time::Now() < _timeWhenDronesCanAttack) return;
  for (CarController* car : CarController::Instances()) {
    // Checked again for each car, since every drone sent shortens the list and the search below
    // needs at least one.
    if (_availableDroneControllers.empty()) return;
    const Vec3 position = car->Object().Position();
    if (car == &Car() || std::ranges::count(_takenCars, Ref(car)) > 0 ||
        !radar.IsInReach(Inverse(Object().Rotation()) * (position - Object().Position())))
      continue;

    // Of equally near drones, the reversed order picks the one released last. The result is a
    // copy, so it stays valid while its entry is erased.
    const Ref<CarAbilityDroneController> nearest =
        std::ranges::min(std::views::reverse(_availableDroneControllers), {},
                         [&](const auto& drone) { return Distance2(drone->Object().Position(), position); });
    _takenCars.emplace_back(car);
    nearest->target = car->Object();
    nearest->ActivateDestroyMode();
    std::erase(_availableDroneControllers, nearest);
  }
}

void CarAbilityDroneEmitter::DroneSlot::Describe(FieldTable& table) {
  table.Field("startPointOnCamera", &DroneSlot::startPointOnCamera)
      .Field("targetPoint", &DroneSlot::targetPoint);
}

void CarAbilityDroneEmitter::Radar::Describe(FieldTable& table) {
  table.Field("forwardDistance", &Radar::forwardDistance).Field("sidewaysDistance", &Radar::sidewaysDistance);
  table.Field("backwardDistance", &Radar::backwardDistance)
      .Field("distanceMultyplier", &Radar::distanceMultyplier);
}

void CarAbilityDroneEmitter::Describe(FieldTable& table) {
  using T = CarAbilityDroneEmitter;
  ComponentAbility::Describe(table);
  table.Field("dronePrefab", &T::dronePrefab)
      .Field("droneSlots", &T::droneSlots)
      .Field("droneStartSpeed", &T::droneStartSpeed);
  table.Field("timeDronesNeedToPrepare", &T::timeDronesNeedToPrepare).Field("radar", &T::radar);
}
template struct Registered<CarAbilityDroneEmitter>;

}  // namespace zr
