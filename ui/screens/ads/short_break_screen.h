#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/results/common/gameplay_hint.h"

namespace zr {

// What the player gets to see for a reward where no ad network is connected: one of the cars in a city, with a hint. It
// counts down and goes by itself; closing it earlier gives no reward.
class ShortBreakScreen : public SimpleScreen<ShortBreakScreen> {
 public:
  static constexpr float breakSeconds = 3;  // in real time

  // The callbacks run after the screen has gone, `onReward` first. False when there is no such screen.
  static bool Open(std::function<void()> onReward, std::function<void()> onHidden);

  void OnCreated() override;
  void OnFrame() override;
  void OnPop() override { Finish(); }  // a screen that merely covers it stops the countdown
  void OnDestroyed() override { Finish(); }
  static void Describe(FieldTable& table);

 private:
  void ShowPostcard();
  void ShowCountdown();
  void Dismiss();
  void Finish();

  std::vector<std::string> postcards;  // the names of the cars in the icon folder "Postcards"
  Ref<Image> picture;
  Ref<GameplayHint> hint;
  Ref<Label> carLabel, hintLabel, countdownLabel;
  Ref<Button> closeBtn;

  float _secondsLeft = 0;
  std::function<void()> _onReward, _onHidden;
};

}  // namespace zr
