#pragma once

#include <string>

#include "platform/scene/object.h"

namespace zr {

class ClipPlayer;
class Label;

// One place in a stack of short messages: it comes in, stays, goes out and is free again. A new message goes to the top
// of its siblings and a free slot to their end.
class HUDMessageSlot : public Component {
 public:
  enum class State { Inactive, ActivationProcess, Active, DeactivationProcess };

  Ref<Label> text;
  Ref<ClipPlayer> animation;
  std::string animShow, animHide;
  float showDuration = 3, showAnimDuration = 0.5f, hideAnimDuration = 0.5f;  // seconds

  State CurrentState() const { return _state; }
  bool IsFree() const { return !Object().IsActive(); }
  bool IsShowing() const { return _state == State::ActivationProcess || _state == State::Active; }
  void Hide(bool instant);

  void OnFrame() override;
  static void Describe(FieldTable& table);

 protected:
  void Begin(State state);
  void RestartTimer() { _showTimer = showDuration; }

 private:
  State _state = State::Inactive;
  float _showTimer = 0;  // seconds left
};

}  // namespace zr
