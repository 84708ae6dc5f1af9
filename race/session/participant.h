#pragma once

#include <string>

#include "platform/core/life.h"
#include "server/cars/car_info.h"

namespace zr {

class CarController;
struct RoadPosition;

// One racer: the local player, another human, a bot or a car that nobody plays. The race session creates and counts.
class Participant : public Living {
 public:
  std::string id, name;
  int team = 0;
  bool isBot = false;
  bool isNotPlayable = false;  // ambient cars, bosses
  bool isNewPlayer = false;    // has had no car in this race
  bool isRaceStarted = false, isRaceEnded = false;
  int energyCapacitiesCount = 0;  // nitro capacities kept from the last car
  int destructTick = -1;
  Ref<CarController> currentCarController;
  CarInfo::DataPtr carData;  // of his car; none when the catalogue doesn't know it

  bool IsHuman() const { return !isBot && !isNotPlayable; }

  virtual void StartRace() {
    isRaceEnded = false;
    isRaceStarted = true;
  }
  virtual void OnCompleteCarInitialization() { isNewPlayer = false; }
  virtual void DestroyCar();  // removes the car from the race
  virtual void AddDriveDistance(float /*metres*/) {}
  virtual void StartDrift() {}
  virtual void FinishDrift() {}
  virtual void AddDriftScore(int /*score*/) {}
  virtual void StartJump() {}
  virtual void AddJumpTime(float /*seconds*/) {}
  virtual void OnTrickPerformed() {}
  virtual void OnJumpPerformed() {}
  virtual void FinishJump() {}
  virtual bool IsTimeToSaveRoadPosition() { return false; }
  virtual void SaveRoadPosition(const RoadPosition& /*position*/) {}
};

// The racer at this device; none on a race server.
struct PlayerContext {
  static inline Ref<Participant> player;
  static Ref<CarController> Car() { return player ? player->currentCarController : Ref<CarController>(); }
};

}  // namespace zr
