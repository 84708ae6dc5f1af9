#pragma once

#include <vector>

#include "platform/physics/physics.h"
#include "race/car/jumps/car_tricks_queue.h"
#include "race/car/jumps/jump_spline.h"

namespace zr {

// The box on a ramp in which a car takes off.
class CarJumpVolume : public Component {
 public:
  // Part of the track's data, because it travels. One that is left at 0 gets a number of its own, for offline races.
  int id = 0;
  Ref<JumpSpline> spline;
  bool orientOnSplineDirection = true;  // the flying car looks along its path, not along its own direction
  CarTrick trick = CarTrick::None;
  int tricksCount = 1;
  bool processSplineOffset = true;
  bool isScoringJumpCollider = false;
  Ref<CarJumpVolume> primaryVolume;  // of the ramp, for a secondary volume; those exist only offline

  static const std::vector<CarJumpVolume*>& ActiveInstances();  // in the order in which they were enabled
  static CarJumpVolume* GetVolume(int id);                      // null when there is none
  static int Layer();                                           // of the first one that was created

  // Its box reaches into this one.
  bool Overlaps(const Vec3& center, const Vec3& halfSize, const Quat& rotation) const;
  void ProcessEnter(CarController& car);
  const Vec3& CachedPosition() const { return _position; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override { _position = Object().Position(); }  // by then it has been placed
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Collider> _collider;
  Vec3 _position;
};

// The car's body for landing areas: solid only while it flies towards its landing.
class CarJumpCollision : public Component {
 public:
  void Init(CarController& car, BoxCollider& collider);
  static void UpdateTick();  // all of them, once per physics step

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Process();

  Ref<CarController> _car;
  Ref<BoxCollider> _collider;
};

// Around a landing area: who leaves it in the air while he should land is destroyed.
class CarJumpExitValidationVolume : public Component {
 public:
  void OnTriggerExit(Collider& other) override;
  static void Describe(FieldTable&) {}
};

// Before a ramp's lip: who leaves it on the ground has driven past the ramp.
class CarJumpMissVolume : public Component {
 public:
  void OnTriggerExit(Collider& other) override;
  static void Describe(FieldTable&) {}
};

}  // namespace zr
