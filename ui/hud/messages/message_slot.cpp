/*
 * Runs a message through its states on one countdown. Begin activates the object and fills the
 * timer; OnFrame then lowers it and moves the state on, and Hide serves both as the animated exit
 * and as the immediate reset.
 */
#include "ui/hud/messages/message_slot.h"

#include "platform/animation/animator.h"
#include "platform/canvas/text/label.h"
#include "platform/core/time.h"

namespace zr {

void HUDMessageSlot::Begin(State state) {
  Object().SetActive(true);
  Object().SetSiblingIndex(0);
  _state = state;
  RestartTimer();
  animation->Play(animShow);
}

void HUDMessageSlot::Hide(bool instant) {
  _state = instant ? State::Inactive : State::DeactivationProcess;
  _showTimer = instant ? 0 : hideAnimDuration;
  if (!instant) return animation->Play(animHide);
  animation->Stop();
  Object().SetSiblingIndex(Object().Parent()->ChildCount());
  Object().SetActive(false);
}

void HUDMessageSlot::OnFrame() {
  _showTimer -= Time::Delta();
  // With the default times the countdown starts at 3, the state turns Active below 2.5, and the
  // exit starts below 0.5 with a fresh 0.5 to run. Inactive then lasts until the next call, where
  // Hide(true) switches the object off and so makes IsFree true.
  if (_state == State::Inactive)
    Hide(true);
  else if (_state == State::ActivationProcess && _showTimer < showDuration - showAnimDuration)
    _state = State::Active;
  else if (_state == State::Active && _showTimer < hideAnimDuration)
    Hide(false);
  else if (_state == State::DeactivationProcess && _showTimer < 0)
    _state = State::Inactive;
}

void HUDMessageSlot::Describe(FieldTable& table) {
  table.Field("text", &HUDMessageSlot::text);
  table.Field("animation", &HUDMessageSlot::animation);
  table.Field("animShow", &HUDMessageSlot::animShow);
  table.Field("animHide", &HUDMessageSlot::animHide);
  table.Field("showDuration", &HUDMessageSlot::showDuration);
  table.Field("showAnimDuration", &HUDMessageSlot::showAnimDuration);
  table.Field("hideAnimDuration", &HUDMessageSlot::hideAnimDuration);
}

}  // namespace zr
