#pragma once

#include <vector>

#include "race/gameplay/attack_abilities/car_ability_drone_controller.h"
#include "race/gameplay/component_abilities/component_ability.h"

namespace zr {

// Releases drones that fly in from before the camera and hover over the car, and sends one at each opponent that comes
// into its radar. Apply only fails: drones are released by EmitDrones.
class CarAbilityDroneEmitter : public ComponentAbility {
 public:
  struct DroneSlot {
    Vec3 startPointOnCamera;       // in the camera's frame
    Ref<SceneObject> targetPoint;  // on the car
    static void Describe(FieldTable& table);
  };

  // An egg around the car. With these values it reaches 30 m ahead, 20 m to the sides and 2 m behind.
  struct Radar {
    float forwardDistance = 1.5f, sidewaysDistance = 1, backwardDistance = 0.1f;
    float distanceMultyplier = 20;

    bool IsInReach(Vec3 local) const;
    static void Describe(FieldTable& table);
  };

  Ref<CarAbilityDroneController> dronePrefab;
  std::vector<DroneSlot> droneSlots;     // one drone for each
  float droneStartSpeed = 1;             // m/s away from the camera
  float timeDronesNeedToPrepare = 0.5f;  // seconds from their release until the first is sent
  Radar radar;

  CarAbilityDroneEmitter() { activationCost = consumptionCostPerSecond = 0; }

  bool IsAvailable() const override { return false; }
  void Init() override { RefuseInit(); }
  void Apply() override { onAbilityFailed.SafetyInvoke(); }
  void Stop() override;  // blows up the drones that hover; those that were sent fly on
  Routine EmitDrones();
  void ReleaseTarget(Ref<CarController> car) { std::erase(_takenCars, car); }

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void ForgetLostDrones();

  std::vector<Ref<CarAbilityDroneController>> _availableDroneControllers;
  std::vector<Ref<CarController>> _takenCars;  // a drone is on its way to each
  double _timeWhenDronesCanAttack = 0;         // game time
};

}  // namespace zr
