#pragma once

#include "platform/scene/object.h"

namespace zr {

class CarController;

// Holds a bot's revs in the launch minigame. Stands on the car or below it.
class StartAIProcessor : public Component {
 public:
  Vec2 reactionTime{0.2f, 0.8f};  // shortest and longest, seconds

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnCompleteInitialization(CarController& car);
  Routine Launch();

  Ref<CarController> _car;
};

}  // namespace zr
