#pragma once

#include <vector>

#include "platform/scene/object.h"

namespace zr {

class BoxCollider;
class CarController;

// A box on the road that changes how the cars inside it drive. Zones act at the start of each of a car's simulation
// steps and only through its inputs for that step, so that the race server, an offline race and a client that runs past
// steps again all apply them alike. They don't move while they are active.
class MutatorZoneAbstract : public Component {
 public:
  struct ApplyFilter {
    bool applyToHuman = true, applyToBot = true;
    bool applyToNotPlayable = false;  // traffic and other cars that don't race
    static void Describe(FieldTable& table);
  };

  ApplyFilter applyFilter;

  // In the order in which they became active: changes of speed add up, and of the steering values the last one counts.
  static void UpdateTickForSingleCar(CarController& car, float dt);
  static std::vector<Ref<MutatorZoneAbstract>> ActiveInstances();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 protected:
  virtual void Process(CarController& car, float dt) = 0;

 private:
  bool AppliesTo(const CarController& car) const;
  bool Contains(const Vec3& position) const;

  Ref<BoxCollider> _collider;
};

class SpeedUpZone : public MutatorZoneAbstract {
 public:
  float accel = 0;  // m/s², before the car's bonus; 0: that of the nitro settings
  static void Describe(FieldTable& table);

 protected:
  void Process(CarController& car, float dt) override;
};

// Brakes as the nitro settings say for the car's speed.
class SpeedDownZone : public MutatorZoneAbstract {
 protected:
  void Process(CarController& car, float dt) override;
};

class OverrideSteeringZone : public MutatorZoneAbstract {
 public:
  float steeringValue = 0;  // -1 fully left to 1 fully right
  static void Describe(FieldTable& table);

 protected:
  void Process(CarController& car, float dt) override;
};

// Turns cars along the road while nobody steers them.
class AutoSteeringZone : public MutatorZoneAbstract {
 public:
  float autoSteeringDps = 50;  // degrees per second
  static void Describe(FieldTable& table);

 protected:
  void Process(CarController& car, float dt) override;
};

// Steers fully to one side. Assistance steers on to the side to which the car points already, as seen along the zone.
// Where it doesn't act, bouncing steers away from the zone's centre line, or towards it with a negative dead zone.
class SteeringAmplifyZone : public MutatorZoneAbstract {
 public:
  bool flipDirection = false;  // cars drive against the object's forward axis
  bool assistanceBehaviour = true;
  float assistanceBehaviourDeadZoneAngle = 5;  // degrees
  bool stopAssistanceAfterCenter = true;       // assists only cars that head for the centre line
  bool bouncingBehaviour = false;
  float bouncingBehaviourDeadZoneAngle = 0;  // degrees
  static void Describe(FieldTable& table);

 protected:
  void Process(CarController& car, float dt) override;
};

}  // namespace zr
