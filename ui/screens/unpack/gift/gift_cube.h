#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "foundation/objects/input_wrapper.h"
#include "platform/core/notification.h"
#include "platform/maths/curve.h"
#include "sound/sound_event.h"

namespace zr {

class AnchoredRect;
class AnimationClip;
class Animator;

// The box of the unboxing scene. A car's takes three taps, each of which plays one stage; a material box takes one.
class GiftCube : public Component {
 public:
  static constexpr int clicksToDestroy = 3;

  // A motion of an interface element over the times 0 to 1.
  struct AnimationCurvesRect {
    Curve localPositionZ, anchoredPositionX, anchoredPositionY;
    Curve localEulerAnglesRawX, localEulerAnglesRawY, localEulerAnglesRawZ;
    Curve localScaleX, localScaleY, localScaleZ;
  };

  static inline Notification<> onBoxClick;  // a tap on any box has counted
  Notification<> onDestoyCube;              // it has broken open

  void OnClick();
  void SetOneClickOpen(bool oneClickOpen) { _oneClickOpen = oneClickOpen; }

  static void PlayAnimation(const AnimationCurvesRect& curves, AnchoredRect& rect, float time);
  static void UpdateCurves(AnimationCurvesRect& curves,
                           const AnchoredRect& rect);  // so that they end where it is
  static void SetLastKeyFrameValue(Curve& curve, float value);
  std::shared_ptr<AnimationClip> GetAnimatioClipByStateName(std::string_view state) const;  // may be null
  float GetAnimationStateTime(std::string_view state) const;                                // seconds

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  Routine PlayStage(std::string stage);
  Routine FinalizeOpening();

  // --- settings ---
  Ref<Animator> _animator;
  float _clickCooldownSeconds = 1;
  SoundEvent _tapSound{"menu_unboxing_tap_count"};

  // --- state ---
  int _currentClicks = 0;
  double _nextClickTime = 0;  // game time
  bool _oneClickOpen = false;
};

class IClickListener {
 public:
  virtual ~IClickListener() = default;
  virtual void OnClick() = 0;
};

// Passes every new touch on to the IClickListener of the object in the scene that it hits.
class InputClick : public Component {
 public:
  bool isEnable = true;

  void OnFrame() override;
  static void Describe(FieldTable& table) { table.Field("isEnable", &InputClick::isEnable); }

 private:
  InputWrapper _inputWrapper;
};

}  // namespace zr
