#pragma once

#include <vector>

#include "foundation/startup/singletons.h"

namespace zr {

class CarController;

// Gives every car a nemesis: a car that it is meant to hunt, never one of its own team. At the start that is the closest
// car ahead. Cars that come later, and those whose nemesis has left, get the car with the fewest hunters. On a client the
// cars arrive one by one, its own first, so all are given anew with each of them until the green light.
class NemesisManager : public SingletonDestructible<NemesisManager> {
 public:
  Notification<> onNemesisPotencialChange;

  // While a boss trap is active its car is everybody's nemesis. None in a scene without the manager.
  static Ref<CarController> GetNemesisForCar(Ref<CarController> car);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  struct Hunter {
    Ref<CarController> car, nemesis;
    int persecutorsCount = 0;  // cars that hunt this one
  };

  void OnRaceStart();
  void OnRaceDisable() { _wasRaceStarted = false; }
  void OnAttachParticipant(CarController& car, bool isPitStop);
  void OnCarRelease(CarController& car);
  void DealOut();
  Hunter* Find(Ref<CarController> car);
  Hunter* FindClosestCar(const CarController& car, bool inViewZoneOnly);
  Hunter* FindTargetWithFewerHunters(const CarController& car);
  static void Assign(Hunter& hunter, Hunter* target);

  std::vector<Hunter> _hunters;
  bool _wasRaceStarted = false;
};

}  // namespace zr
