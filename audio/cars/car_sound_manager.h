#pragma once

#include <string>
#include <vector>

#include "sound/sound_event.h"

namespace zr {

class CarController;
class CarWheelSound;
class Collidable;

// Turns what happens to the car above it into sounds: spawn, launch, drift, jumps, hits, scraping, nitro, its end, and
// the places with acoustics of their own that it drives through. Most are heard only from the player's car.
class CarSoundManager : public Component {
 public:
  // Plays while the car is inside any AudioEnvironment that names this bus.
  struct EnvironmentSound {
    std::string environment;
    CarSoundEvent sound;
    std::vector<LifeId> volumesIds;  // those that the car is inside

    static void Describe(FieldTable& table);
  };

  static constexpr float minTimeInAir = 0.1f;  // seconds; a shorter hop lands silently

  // --- settings ---
  std::vector<Ref<CarWheelSound>> carWheelSounds;  // the first gets the car's last wheel
  std::vector<EnvironmentSound> environmentSounds;

  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnCompleteInitialization(CarController& car);
  Routine PlayLaunchSound();
  void UpdateLanding();
  void UpdateJump();
  void UpdateBoost();
  void OnStartDrift(CarController& car);
  void OnStopDrift(CarController& car);
  void OnCollisionEnter(const Contact& contact);
  void SetupCollisionWithWall(bool play, const Contact& contact);
  void OnCarTriggerEnter(Collider& other);
  void OnCarTriggerExit(Collider& other);
  EnvironmentSound* EnvironmentOf(const Collider& volume);
  void OnStartDestruct();

  CarSoundEvent _disolveEffect{"car_spawn"}, _driftSound{"car_drift"}, _overRevLaunch{"car_charge_launch"};
  CarSoundEvent _onFinishJump{"car_landing"}, _onSpecialJump{"car_jump", true},
      _onAirFlip{"car_air_flip", true};
  CarSoundEvent _onCarExplosion{"car_explosion"}, _onCarPlayerCrashed{"car_player_crashed", true};
  CarSoundEvent _onCarHitCar{"car_hit_car"}, _onCarHitStayWall{"car_border_friction", true};
  CarSoundEvent _onCarHitWall{"car_collision", true}, _onCarHitRoad{"car_collision", true};
  CarSoundEvent _activateNitro{"nitro_activation", true}, _failNitro{"nitro_fault", true};

  Ref<CarController> _carController;
  Routine _soundLaunchRoutine;
  float _inAirTime = 0;              // seconds with all wheels off the ground
  int _jumpVolumeId = 0;             // of the ramp from which it has taken off
  int _jumpTrickIdx = -1;            // of the last trick heard
  int _carBoostStep = -1;            // the last boost mode sent
  float _carEnergy = -1;             // the last charge sent
  float _fallSpeed = 0;              // metres per second along gravity, in the last frame in the air
  int64_t _carHitStayWallFrame = 0;  // of the last contact with a wall
  double _carHitStayWallTime = 0;    // the same in physics time
};

// Gives a car its sound objects, as children of its own object, and then removes itself. Cars that nobody can hear, on
// the race server and in the track's simulation, get none.
class CarSoundObjectsinstantiator : public Component {
 public:
  std::vector<Ref<SceneObject>> templates;

  void OnEnabled() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
