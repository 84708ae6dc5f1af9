#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "platform/scene/object.h"
#include "race/traffic/ambient/statist_spawn_point_processor.h"
#include "server/cars/car_info.h"

namespace zr {

class Participant;

// Keeps ambient traffic, whose cars are called statists, on the road around the racers. New ones appear ahead of a racer,
// more often near the back of the field, and go when no racer is near. It decides only offline and on the race server; a
// client is told of each car and only lists it. Its object has a CarSpawnPoint, and moves to each new place.
class StatistCarSpawner : public Component {
 public:
  using Settings = StatistSpawnSettings;

  // --- settings ---
  Settings settings;  // for races that name no car of their own
  float spawnSpaceRequired = 10,
        spawnSpaceToNearestStatistRequired = 15;  // metres to a racer, and to other traffic
  float despawnDistance = 100;                    // metres to the nearest racer
  float startDelay = 10;                          // seconds after the start
  float destructionDelay = 0.5f;                  // seconds for which a wreck stays

  static Ref<StatistCarSpawner> Instance();  // none in a scene without traffic
  static Ref<CarSpawnPoint> SpawnPoint();    // where the newest car has appeared
  static bool IsStatist(schema::CarBaseId id);
  static bool IsStatist(Ref<CarController> car);
  static void SetupAsStatist(CarController& car);  // when its initialisation is complete, in every role
  static const std::vector<Ref<CarController>>& ActiveCars();
  static int GetActiveCarsCount() { return int(ActiveCars().size()); }
  static bool IsOnTutorialTrack(const RaceEvent* race);
  // The share of the spawns of each place in a field of that size, from the first to the last.
  static std::vector<float> CalculateNormalizedRate(int racers, float rateLastToFirst);

  void SetSettings(const RaceEvent* race);
  void OnOpponentsLimitChanged();
  void OnRaceTurnedOn();

  void OnCreated() override;
  void OnStarted() override { OnOpponentsLimitChanged(); }
  void OnStep() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  void DisableIfTutorialRace(const RaceEvent* race);
  static void UpdateClient();
  void DespawnIfNeeded();
  void Despawn(size_t index);
  bool SetupSpawnPoint();
  int GetSpawnIndex() const;  // -1: none
  Ref<CarController> SelectTargetParticipantCar();
  void SpawnCar();
  static void OnTakedownByCar(Participant& attacker, Participant& victim);

  Settings _settings;  // in force
  CarInfo::DataPtr _car;
  std::optional<StatistSpawnPointProcessor> _spawnPointProcessor;  // not on a client
  std::vector<std::shared_ptr<Participant>>
      _drivers;  // of its cars on the race server, which nobody else keeps
  bool _isEnabled = false;
  double _nextSpawnTime = 0;  // step time

  // By place in the race, from 0.
  int _spawnIndex = -1, _previousSpawnIndex = -1;
  std::vector<int> _spawnCountByCarPosition;
  std::vector<float> _spawnRateByCarPosition;
};

}  // namespace zr
