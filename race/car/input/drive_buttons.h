#pragma once

#include <array>

#include "platform/core/notification.h"
#include "platform/core/world_state.h"
#include "race/upward/race_screen_buttons.h"

namespace zr {

inline RaceScreenButtons& RaceButtons() { return Upward<RaceScreenButtons>::Get(); }

// The buttons that drive the local player's car, pressed on the race screen or by their keys: the arrows or A, D, S, W
// (down brakes into a drift, up revs before the start and burns nitro after it), space as up, E for the ability.
class DriveButtons {
 public:
  static Notification<bool> onAccelerationButton;  // pressed or released, in the countdown's minigame

  static void Press(DriveButton button) { StateOf(button).isPressed = true; }  // until it is released
  static void Release(DriveButton button) { StateOf(button).isPressed = false; }
  static bool IsDown(DriveButton button) { return StateOf(button).isDown; }
  static void Reset();                                       // releases those on the screen
  static void Clear() { onAccelerationButton.RemoveAll(); }  // with the race scene

  // Held buttons write into the car's input, which each physics step clears: called before every step and in every
  // frame.
  static void Apply(CarController& car, bool isNewFrame);

 private:
  struct State {
    bool isPressed = false;  // on the screen
    bool isHeld = false;     // there or by a key, whether it can be pressed or not
    bool isDown = false;
    double since = 0;  // real seconds
  };
  static constexpr size_t count = 6;
  static State& StateOf(DriveButton button) {
    return WorldState<std::array<State, count>>()[static_cast<size_t>(button)];
  }
  static void OnChange(CarController& car, DriveButton button, bool isDown);
};

}  // namespace zr
