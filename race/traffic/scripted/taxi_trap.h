#pragma once

#include <vector>

#include "race/session/events/track_events.h"
#include "race/traffic/scripted/drive_curve.h"
#include "race/traffic/scripted/taxi_car.h"

namespace zr {

class GameplayTaxi;

// A breakable object that sets the taxi trap off while it is armed, and the streams of taxis that then pour out.
class TaxiTrigger : public Component, public IOnBrokenObstacleListener {
 public:
  struct TaxiSpawnOptions {
    std::vector<DriveCurve> curves;
    int count = 1;
    float delay = 0, interval = 0;  // seconds to the first taxi, and between two
    static void Describe(FieldTable& table);
  };

  std::vector<Ref<TaxiCar>> taxis;  // templates
  std::vector<TaxiSpawnOptions> options;

  float TimeLife() const;  // seconds until its last taxi is due
  Ref<CarController> Author() const { return _author; }
  Ref<TaxiCar> GetRandomTaxi() const;

  void Activate(GameplayTaxi& taxi);  // arms and shows it
  void Deactivate();
  void OnBroken(DestructibleObstacle& obstacle, CarController& author) override;
  static void Describe(FieldTable& table);

 private:
  Ref<GameplayTaxi> _taxi;  // the trap, while this is armed
  Ref<CarController> _author;
};

// The taxi trap. One of its triggers at a time is armed; whoever smashes that sends taxis down the road and is credited
// with their hits. It reports through TaxiEvents and TrapStates, and starts no event in a race on a race server.
class GameplayTaxi : public Component {
 public:
  std::vector<Ref<TaxiTrigger>> triggers;
  float timeToStart = 0;  // seconds before a trigger is armed

  void StartEvent(TaxiTrigger& trigger);

  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  Routine ArmTrigger();
  Routine SpawnStream(const TaxiTrigger::TaxiSpawnOptions& stream);
  Routine EndEvent(float delay);
  void StopEvent();
  static void Credit(TrapHit& event, Collidable& victim, const Collidable& obstacle);

  Ref<TaxiTrigger> _activeTrigger;  // whose event runs
  std::vector<Ref<TaxiCar>> _respawnedCars;
};

}  // namespace zr
