#pragma once

#include <functional>

#include "platform/animation/animator.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

// A popup that plays its way out before it does what the player has chosen.
template <class T>
class AnimatedPopup : public SimpleScreen<T> {
 public:
  static constexpr const char* outEffect = "out";  // the animator's trigger

  // A closed popup is kept for its next showing, and its animator has stayed at the end of the way out.
  using BaseScreen::OnShow;
  void OnShow() override { AnimateIn(); }

  static void Describe(FieldTable& table) {
    BaseScreen::Describe(table);
    table.Field("animator", &AnimatedPopup::_animator, "none");
    table.Field("effectDuration", &AnimatedPopup::_effectDuration);
  }

 protected:
  // Takes no input until the continuation runs.
  void AnimateOut(std::function<void()> then) {
    this->StartRoutine(this->AnimationBeforeClose(_animator, outEffect, _effectDuration, std::move(then)));
  }

  // Undoes the way out, for a popup that stays after all.
  void ComeBack() {
    AnimateIn();
    this->SetAcceptInput(true);
  }

  Ref<Animator> _animator;
  float _effectDuration = 1;  // seconds

 private:
  void AnimateIn() {
    if (!_animator) return;
    _animator->ResetTrigger(outEffect);
    _animator->SetTrigger("in");
  }
};

}  // namespace zr
