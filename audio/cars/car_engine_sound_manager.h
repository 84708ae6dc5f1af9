#pragma once

#include <memory>
#include <vector>

#include "audio/cars/car_controller_sound.h"
#include "foundation/maths/filters.h"
#include "sound/sound_event.h"

namespace zr {

class GameplayDestructible;
class SFXDoppler;

// Plays a car's engine loop. The simulation has no gearbox, so this one makes up a gear and revs from the car's speed,
// and hands them to the sound with the throttle and the Doppler pitch. Before the start the revs follow the needle of
// the launch minigame.
class CarEngineSoundManager : public Component {
 public:
  // Speeds are on the table's own scale, whose top stands for the car's top speed.
  struct EngineDataSettings {
    struct GearData {
      float startRmp = 0;  // right after shifting into the gear
      float startVelocity = 0;
      float endRmp = 0;  // what the engine aims at in the air
      float endVelocity = 0;

      static void Describe(FieldTable& table);
    };

    std::vector<GearData> gears;  // lowest first; at least one
    float shiftDelay = 1;         // seconds after a change without another
    Curve rmpByVelocity;

    static void Describe(FieldTable& table);
  };

  // --- settings ---
  CarSoundEvent engineSound, shiftGearUpSound, shiftGearDownSound;
  EngineDataSettings engineData;

  // The new source of values takes over the car.
  void SetupCarControllerDecorator(std::shared_ptr<ICarControllerSoundDecorator> decorator);
  void StartEngine();
  void StopEngine();
  int CurrentGear() const { return _currentGear; }
  float CurrentRpm() const { return _currentRpm; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override { StopEngine(); }
  static void Describe(FieldTable& table);

 private:
  static constexpr float integrationStep = 0.005f;  // seconds

  void OnCompleteInitialization(CarController& car);
  void ProcessRpmAndGear(const CarSoundValues& car, float dt);
  void ShiftTo(int gear, const CarSoundValues& car);
  float GetThrottle(const CarSoundValues& car, float dt);

  std::shared_ptr<ICarControllerSoundDecorator> _carEngine = std::make_shared<CarControllerSound>();
  Ref<CarController> _carController;
  Ref<GameplayDestructible> _destructible;
  Ref<SFXDoppler> _sfxDoppler;
  EngineDataSettings _protoEngineData;  // as it was at creation
  float _curveScaleFactor = 1;          // from km/h to the table's scale

  ExpFilter _throttleFilter{0, 0.25f, integrationStep}, _rpmFilter{0, 0.05f, integrationStep};
  int _currentGear = 0;
  float _currentRpm = 0;
  double _nextShiftTime = 0;  // physics time until which the gear stays
};

}  // namespace zr
