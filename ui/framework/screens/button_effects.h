#pragma once

#include <string>
#include <vector>

#include "platform/animation/animator.h"
#include "platform/animation/tween.h"
#include "platform/controls/button.h"

// What gives buttons their feel, and lets templates act on objects without code of their own.

namespace zr {

// Shows an effect and a short pulse when it is tapped; its listeners hear of the click after a delay. Taps meanwhile are
// ignored.
class ButtonWithVFX : public Button {
 public:
  static void Describe(FieldTable& table);

  void SetChildImagesColor(const Color& color);  // of every image of the effect

  void OnCreated() override;
  void OnEnabled() override;
  void OnPointerClick(PointerEvent& event) override;

 private:
  Routine ShowEffect();
  Routine ClickLater(PointerEvent event);

  Ref<SceneObject> _vfxObject;
  float _vfxDuration = 0.25f;  // seconds, like the others
  float _clickDelay = 0.25f;
  Ref<SceneObject> _tweenTarget;
  float _tweenScale = 0.95f;
  float _tweenScaleDuration = 0.2f;

  Vec3 _initialScale = Vec3::One();
  Routine _effect, _click;
  Tween _pulse;
};

// Plays the press animation when the finger is lifted. The animator has the states "Pressed", "Normal" and "Disabled".
class UIButtonPressedOnUpAnimation : public Component, public PointerDownHandler, public PointerUpHandler {
 public:
  static void Describe(FieldTable&) {}

  void OnCreated() override;
  void OnFrame() override;
  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;

 private:
  Routine PlayPressed();

  Ref<Selectable> _selectable;
  Ref<Animator> _animator;
  bool _isPressed = false;
  bool _lastInteractable = true;
  Routine _press;  // plays the animation
};

// Tells of press and release in place of a click.
class HoldButton : public Button {
 public:
  static void Describe(FieldTable& table) { Button::Describe(table); }

  Notification<PointerEvent&> OnHold, OnRelease;

  void OnPointerDown(PointerEvent& event) override { OnHold.SafetyInvoke(event); }
  void OnPointerUp(PointerEvent& event) override { OnRelease.SafetyInvoke(event); }
};

// Switches other buttons off while its own is held.
class DisableOnButtonHold : public Component, public PointerDownHandler, public PointerUpHandler {
 public:
  static void Describe(FieldTable& table);

  void OnCreated() override { SetInteractable(true); }
  void OnDisabled() override { SetInteractable(true); }
  void OnPointerDown(PointerEvent&) override { SetInteractable(false); }
  void OnPointerUp(PointerEvent&) override { SetInteractable(true); }

 private:
  void SetInteractable(bool interactable);
  std::vector<Ref<Button>> _targets;
};

// Tells when the animator has come back to its "Idle" state.
class AnimatorFinishClipListenerComponent : public Component {
 public:
  static void Describe(FieldTable&) {}

  Ref<Animator> animator;
  void StartDefaultAnimationOnEnable(std::function<void()> onIdle);
  void OnCreated() override { animator = Get<Animator>(); }

 private:
  Routine WaitForIdle(std::function<void()> onIdle);
};

class AnimationTriggerAfterRandomDelay : public Component {
 public:
  static void Describe(FieldTable& table);

  void Restart();
  void OnCreated() override { _animator = Get<Animator>(); }
  void OnStarted() override { Restart(); }

 private:
  Routine TriggerLater();
  float _minDelaySeconds = 0, _maxDelaySeconds = 0;
  std::string _triggerName = "on";
  Ref<Animator> _animator;
};

// Effects of rewards, found by their kind.
class UIVfxHolder : public Component {
 public:
  enum class VfxTypes { ReadyToCollectReward, CollectReward, ExclusiveReward };
  struct UIVfx {
    VfxTypes VfxType = VfxTypes::ReadyToCollectReward;
    Ref<SceneObject> VfxObject;
    Ref<ClipPlayer> Animation;  // may be missing
    std::string Clip;           // empty: the default one
    static void Describe(FieldTable& table);
  };
  static void Describe(FieldTable& table);

  std::vector<UIVfx> Vfxs;
  void VfxSetActive(VfxTypes type, bool active);
  void DisableAllVfxs();
};

class DestroyOnCondition : public Component {
 public:
  enum class Condition { None, CompleteTutorial, DestroyScreenOnCloseAfterRaceEnd };
  static void Describe(FieldTable& table);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Condition _destroyCondition = Condition::None;
};

// Hides its object when an animation's event "SetDisableFromAnimation" comes.
class UIDisableGameObject : public Component {
 public:
  static void Describe(FieldTable&) {}
  void SetDisableFromAnimation() { Object().SetActive(false); }
  void OnCreated() override;
};

}  // namespace zr
