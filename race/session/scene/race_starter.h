#pragma once

#include <memory>

namespace zr {

class OwnedCar;
class Race;
struct RaceEvent;

// Starts the race of a scene for the role that the program plays: offline it turns the race on and spawns the player's
// car, the race server only turns it on, and a client waits for the race server. A race that the scene can't run is
// refused with an error, and the player returns to the garage.
class RaceStarter {
 public:
  static std::shared_ptr<OwnedCar> PlayersCar();  // in which the local player starts; none without a profile
  // Selects the race and loads its scene, for a race without a race server.
  static void StartLocalRace(const std::shared_ptr<RaceEvent>& race);

  // The AI drives the player's car in all races from now on, to try races without a player.
  static void SetAutopilot(bool isOn);

  // The scene's RaceGarageManager calls it, once everything that listens to the race has started.
  static void StartRaceOfScene(Race& race);

 private:
  static void StartOffline(Race& race);
};

}  // namespace zr
