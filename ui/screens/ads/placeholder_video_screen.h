#pragma once

#include <functional>
#include <string>

#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

// Stands in for a rewarded video where no ad network is connected. It counts down and closes itself with the reward;
// closing it earlier gives none.
class PlaceholderVideoScreen : public SimpleScreen<PlaceholderVideoScreen> {
 public:
  static constexpr float videoSeconds = 3;  // in real time

  // The callbacks run after the screen has gone, `onReward` first. False when there is no such screen.
  static bool Open(std::function<void()> onReward, std::function<void()> onHidden);

  void OnCreated() override;
  void OnFrame() override;
  void OnHide() override { Finish(); }
  void OnDestroyed() override { Finish(); }
  static void Describe(FieldTable& table);

 private:
  void ShowCountdown();
  void Dismiss();
  void Finish();

  Ref<SceneObject> backdrop, titleRoot;
  Ref<Label> titleLabel, noteLabel, countdownLabel, hintLabel;
  Ref<Button> closeBtn;

  float _secondsLeft = 0;
  std::function<void()> _onReward, _onHidden;
};

}  // namespace zr
