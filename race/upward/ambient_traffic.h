#pragma once

#include "foundation/upward.h"

namespace zr {

class CarController;
class CarSpawnPoint;
struct RaceEvent;
struct RoadPosition;

// The spawner of the background cars, which are called statists.
class AmbientTraffic {
 public:
  class Absent;
  virtual ~AmbientTraffic() = default;

  virtual void SetSettings(const RaceEvent& race) = 0;
  virtual void OnOpponentsLimitChanged() = 0;
  virtual void OnRaceTurnedOn() = 0;
  virtual void SetupAsStatist(CarController& car) = 0;
  virtual Ref<CarSpawnPoint> SpawnPoint() const = 0;  // where the next one appears
  // On a client.
  virtual void CreateDriveProcessor(CarController& car, const RoadPosition& position, int tick) = 0;
};

class AmbientTraffic::Absent : public AmbientTraffic {
  void SetSettings(const RaceEvent&) override {}
  void OnOpponentsLimitChanged() override {}
  void OnRaceTurnedOn() override {}
  void SetupAsStatist(CarController&) override {}
  Ref<CarSpawnPoint> SpawnPoint() const override { return {}; }
  void CreateDriveProcessor(CarController&, const RoadPosition&, int) override {}
};

}  // namespace zr
