#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "platform/maths/maths.h"
#include "race/car/controller/road_position.h"
#include "schema/types/enumerations.h"

namespace zr {

class CarController;
class OwnedCar;
class Participant;

// How a client of a race server makes the cars that the server announces.
struct CarControllerUtils {
  // What the server says about a new car.
  struct AnnouncedCar {
    int serverId = 0;  // of its driver
    int netId = 0, channel = 0;
    int tick = 0;  // in which it was spawned; 0 before the race
    schema::CarBaseId baseCarId = schema::CarBaseId::None;
    bool isAlive = true;
    Vec3 position;
    Quat rotation;
    RoadPosition roadPosition;
    std::vector<float> bonuses;
  };

  static CarController& SpawnCarOnClient(const AnnouncedCar& announced, Participant& driver,
                                         bool resimulateAtOnce);

  // The car of the racer's row in the line-up, or a new one of the base id.
  static std::shared_ptr<OwnedCar> FillProfileCar(int serverId, schema::CarBaseId baseId, bool isAlive);
  // Null when unknown.
  static std::shared_ptr<OwnedCar> FillProfileCar(const Participant& player, std::string_view carId);

  // The local car is hidden from its spawn until it is in step with the server.
  static void HideCarVisualOnRespawn(CarController& car);
  static void ShowCarVisualOnRespawn(CarController& car);
};

}  // namespace zr
