#pragma once

#include "graphics/car_fx/registry/car_pool_vfx.h"

namespace zr {

class VfxData;

// The flames at a car's exhausts while its nitro burns. Every change also takes the flames off wrecks.
class CarBoostEffect {
 public:
  void SetActive(CarController& car, bool active) const { active ? Activate(car) : Deactivate(car); }
  void Activate(CarController& car) const;
  void Deactivate(CarController& car) const;
  void SetFailed(CarController& car) const;  // a short flash

  const std::vector<Ref<CarPoolVfx>>& GetVfx(CarController& car) const;  // takes them when it has none
  static void RemoveVfx(CarController& car);
  static void Validate(CarController& car);
  static void Validate();  // all cars
  static void Describe(FieldTable& table);

 private:
  static void Prepare(CarController& car);
  static Routine RemoveAfter(Ref<CarController> car, float seconds);

  Ref<CarPoolVfx> _boostVfxPrototype;
  float _failDuration = 0.25f;  // seconds
};

// Base of the two effects that show for a fixed time at a car's nitro locator.
class CarNitroBurstEffect {
 public:
  Ref<CarPoolVfx> GetVfx(CarController& car) const;  // takes one when it has none; none without a locator
  void RemoveVfx(CarController& car) const;
  void Validate(CarController& car) const;
  void Validate() const;  // all cars

 protected:
  using Entry = Ref<CarPoolVfx> VfxData::*;
  using PendingEnd = Routine VfxData::*;

  CarNitroBurstEffect(Entry entry, PendingEnd pendingEnd, float seconds)
      : _entry(entry), _pendingEnd(pendingEnd), _seconds(seconds) {}
  void Restart(CarController& car, bool show) const;

  Ref<CarPoolVfx> _prototype;

 private:
  static Routine RemoveAfter(Ref<VfxData> data, Entry entry, float seconds);

  Entry _entry;
  PendingEnd _pendingEnd;
  float _seconds;
};

class CarNitroCollectEffect : public CarNitroBurstEffect {
 public:
  CarNitroCollectEffect();
  void Activate(CarController& car) const { Restart(car, true); }
  static void Describe(FieldTable& table);
};

class CarNitroMinigameEffect : public CarNitroBurstEffect {
 public:
  CarNitroMinigameEffect();
  void Activate(CarController& car, bool show) const { Restart(car, show); }
  static void Describe(FieldTable& table);
};

}  // namespace zr
