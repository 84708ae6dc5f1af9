#pragma once

#include <string>

#include "graphics/car_fx/registry/car_pool_vfx.h"

namespace zr {

// The streaks that ride on a car's nose while a speed-up zone drives it, and fade when that stops. Damage ends them.
class CarSpeedUpZoneEffect {
 public:
  struct EffectData {
    Ref<CarPoolVfxWithTimer> frontEffect, rearEffect;
  };

  void Activate(CarController& car) const;  // in every step; prolongs it when it shows already
  static void Describe(FieldTable& table);

 private:
  Ref<CarPoolVfxWithTimer> Create(CarController& car, Ref<CarPoolVfxWithTimer> prototype) const;

  Ref<CarPoolVfxWithTimer> _frontEffectPrototype, _rearEffectPrototype;
  float _effectTimeout = 1;      // seconds
  std::string _fadeOutAnimName;  // a clip of the rear effect
};

// Plays what a trigger of the track asks for on a car. Damage ends the effects that hang on the car.
class CarCustomEffect {
 public:
  enum class Location { Source, BodyCenter, BodyFront, BodyRear };
  enum class Orientation { Source, Front };

  struct CustomVfx {
    Location location = Location::Source;
    Orientation orientation = Orientation::Source;
    Ref<CarPoolVfxWithTimer> vfx;
    float timeout = 0;  // seconds
    bool attachToCar = false;

    static void Describe(FieldTable& table);
  };

  void Activate(const SceneObject& source, CarController& car, const CustomVfx& effect) const;
  static void Deactivate(CarController& car);
  static void Deactivate(CarController& car, const CustomVfx& effect);
};

// Plays its effect on every car that enters.
class CarCustomVfxTrigger : public Component {
 public:
  enum class Condition { OnEnter };

  void OnTriggerEnter(Collider& other) override;
  static void Describe(FieldTable& table);

 private:
  CarCustomEffect::CustomVfx _effect;
  Condition _condition = Condition::OnEnter;
};

// Shows its effect on a car for as long as that is inside, up to the effect's timeout.
class CarCustomVfxOnTriggerStay : public Component {
 public:
  void OnTriggerEnter(Collider& other) override;
  void OnTriggerExit(Collider& other) override;
  static void Describe(FieldTable& table);

 private:
  CarCustomEffect::CustomVfx _effect;
};

}  // namespace zr
