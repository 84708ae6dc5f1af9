#pragma once

#include <vector>

#include "platform/canvas/pointer.h"
#include "platform/scene/object.h"

namespace zr {

class Animator;
class CanvasGroup;
class CarAbilityController;
class CarController;
class CarPlayerInputUIRaycastReciver;
class Image;
class Slider;
class VerticalLayout;

// Simpler displays of nitro and abilities, for layouts that want no gauge. The game's own layout uses none of them.

// A full bar, and an icon that moves while nitro burns.
class HUDBoostV2 : public Component {
 public:
  Ref<Animator> animatorBar, animatorIcon;

  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);
};

// One charge, always shown as full.
class HUDNitroAbilityBar : public Component {
 public:
  Ref<Slider> sliderTop, sliderBottom, sliderMissed;
  std::vector<Ref<SceneObject>> activations;
  Ref<VerticalLayout> grid;
  Ref<Animator> animator;

  void PlayAbilityFail() const;
  void PlayAbilityApply() const;

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void LayOut() const;

  Ref<CarController> _cachedCarController;
};

// The state of a car's component ability; invisible without one.
class HUDAbilities : public Component {
 public:
  Ref<CarAbilityController> abilityController;
  Ref<CanvasGroup> canvasGroup;
  Ref<Image> image;
  float alphaAvailable = 1, alphaWorking = 0.7f, alphaRecharging = 0.3f;

  void OnFrame() override;
  static void Describe(FieldTable& table);
};

// The button of the abilities that fill up; hidden while those are switched off. Its touches also drive.
class HUDAbilityButton : public Component, public PointerDownHandler, public PointerUpHandler {
 public:
  enum class States { Disabled, Active, Toggled };

  Ref<Animator> animator;
  Ref<CarPlayerInputUIRaycastReciver> raycastPassReceiver;

  void SetState(States state);
  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  States _state = States::Disabled;
};

}  // namespace zr
