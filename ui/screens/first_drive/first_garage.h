#pragma once

#include "server/profile/profile.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class Label;

// Shows the player's car on its stage, and starts a race with a button. Until the garage's own screens do.
// It lives in the scene and is the bottom screen of the stack, so it carries the top bar.
class FirstGarage : public BaseScreen {
 public:
  // --- settings ---
  Ref<SceneObject> car;  // wheels that get the shell of the player's car
  Ref<Label> carName;
  Ref<Button> raceButton;
  std::string raceCodeName;  // of the race that the button starts
  float turnSpeed = 10;      // degrees per second

  // The selected car; none while there is no profile.
  static Profile::CarPtr PlayersCar();

  void HandleBackPressed(std::function<void()> onComplete) override;
  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void Race();
};

}  // namespace zr
