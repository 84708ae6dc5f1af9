#pragma once

#include <string>
#include <vector>

#include "platform/animation/tween.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class GaragePlatformsMover;
class Image;

// A mark for something new, which decides for itself whether it shows.
class GarageNewLabel : public Component {
 public:
  virtual void Repaint() = 0;
  void SetActive(bool active) { Object().SetActive(active); }

  void OnEnabled() override { Repaint(); }
};

class GarageNewLabelCollection : public GarageNewLabel {
 public:
  void Repaint() override { SetActive(false); }
};

// The older kind of main menu, in which drags turn the carousel of cars. No feature opens it.
class GarageScreenController : public SimpleScreen<GarageScreenController> {
 public:
  void Fade(bool on);  // darkens the garage, and holds the carousel meanwhile

  void OnShow() override;
  void OnHide() override;
  void OnDisabled() override { _fadeTween.Kill(); }
  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  std::vector<Ref<GarageNewLabel>> _newLabels;
  Ref<Image> _garageFade;
  float _fadeLevel = 0.7f;      // opacity
  float _fadeDuration = 0.35f;  // seconds
  Ref<Animator> _carInfoChangeAnimator;
  std::string _onChangeAnim = "ChangingFX";

  Tween _fadeTween;
  Ref<GaragePlatformsMover> _platformMover;  // while it is shown
};

// Makes the button on its object fire an animator's trigger, unless the state that it leads to is playing.
class GarageEventsPopupButton : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnClick();

  Ref<Animator> _animator;
  std::string _trigger, _activeStateName;
};

}  // namespace zr
