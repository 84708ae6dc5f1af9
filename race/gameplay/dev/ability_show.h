#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/scene/object.h"
#include "race/upward/looks/race_cameras.h"

namespace zr {

class CarController;
class Label;
class Participant;

// The developers' scene for what no race starts: one after the other, it puts a few cars on a straight road and sets off
// an ability, a crash effect or a trap. The first car of each act can be steered; Tab skips to the next act. It stands in for
// the countdown, and drives the fill-and-activate abilities.
class AbilityShow : public Component {
 public:
  enum class Stunt {
    None,        // the cars only drive
    OwnAbility,  // whichever the car's template brings
    Lightning,
    Mines,
    Ghost,
    CrashPieces,  // the car is wrecked
    CrashCoins,
  };

  struct Car {
    Ref<CarController> prefab;
    float side = 0, ahead = 0;  // metres from the act's place
    float speedKmh = 90;        // at the start
    Stunt stunt = Stunt::None;
    static void Describe(FieldTable& table);
  };

  struct Act {
    std::string title;
    float distance = 40;  // metres from the start of the segment
    float extraTime = 0;  // seconds that it lasts longer than others
    std::vector<Car> cars;
    TypeCarCamera camera = TypeCarCamera::Race;
    Ref<SceneObject> prop;  // a template that stands on the road during the act; may be none
    float propAhead = 45;   // metres from the act's place
    static void Describe(FieldTable& table);
  };

  std::string segment;
  std::vector<Act> acts;
  float stuntStart = 0.7f, stuntEnd = 4, actLength = 5;  // seconds into an act
  Ref<Label> title;

  int ActsShown() const { return _actsShown; }  // begun so far

  void OnStarted() override;
  void OnStep() override;
  void OnFrame() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  void NextAct();
  Routine Perform(const Act& act);
  void AddCar(const Act& act, const Car& role);
  static void StartStunt(CarController& car, Stunt stunt);
  static void EndStunt(CarController& car);

  std::vector<std::shared_ptr<Participant>> _drivers;  // in the order of the act's cars
  Ref<SceneObject> _prop;
  Routine _performance;
  int _actsShown = 0;
};

}  // namespace zr
