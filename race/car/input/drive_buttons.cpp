/*
 * Merges the race screen's buttons with their keys and drives the local car with the result. Apply
 * finds out in a new frame which buttons went down or up and hands those changes to OnChange,
 * while steering and braking are written again at every call. The states are kept per world, and a
 * Press or Release takes effect at the next Apply of a new frame.
 */
#include "race/car/input/drive_buttons.h"

#include "platform/core/time.h"
#include "platform/input/input.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/state/car_inputs.h"
#include "race/session/flow/race_end_controller.h"

namespace zr {
namespace {

// Rows are picked by the numeric value of a DriveButton, so their order must follow that enum.
constexpr std::array<std::array<Key, 3>, 6> driveKeys{{{Key::Left, Key::A},
                                                       {Key::Right, Key::D},
                                                       {Key::Down, Key::S},
                                                       {Key::Up, Key::W, Key::Space},
                                                       {Key::Up, Key::W, Key::Space},
                                                       {Key::E}}};

}  // namespace

Notification<bool> DriveButtons::onAccelerationButton;

void DriveButtons::Reset() {
  for (size_t i = 0; i < count; ++i) Release(static_cast<DriveButton>(i));
}

void DriveButtons::Apply(CarController& car, bool isNewFrame) {
  for (size_t i = 0; i < count && isNewFrame; ++i) {
    const auto button = static_cast<DriveButton>(i);
    State& state = StateOf(button);
    // Held is noted even while CanPress refuses. Nitro that is held through such a time has
    // wasHeld set once it is allowed again, and so does not fire without a new press.
    const bool wasHeld =
        std::exchange(state.isHeld, state.isPressed || std::ranges::any_of(driveKeys[i], &Input::IsDown));
    const bool isDown = state.isHeld && RaceButtons().CanPress(button);
    // An unchanged button keeps its since, from which the age of the steering is counted.
    if (std::exchange(state.isDown, isDown) == isDown) continue;
    state.since = Time::RealNow();
    // Steering, drifts and the throttle may be held from before on; whatever happens once needs a new press.
    if (!isDown || !wasHeld || button == DriveButton::Accelerate) OnChange(car, button, isDown);
  }
  for (auto [button, side] : {std::pair{DriveButton::TurnLeft, -1.0f}, {DriveButton::TurnRight, 1.0f}}) {
    const State& state = StateOf(button);
    if (state.isDown) SteerToSide(car, side, static_cast<float>(Time::RealNow() - state.since));
  }
  if (IsDown(DriveButton::Brake) || IsDriftKeepStep(car)) car.ClientInput().onSwipeDown = true;
}

void DriveButtons::OnChange(CarController& car, DriveButton button, bool isDown) {
  switch (button) {
    case DriveButton::Accelerate: return onAccelerationButton.SafetyInvoke(isDown);
    case DriveButton::Brake:
      // While IsDriftKeepStep holds, or the car skids at the start, letting go of the brake sends
      // no release.
      if (!isDown && !IsDriftKeepStep(car) && !car.IsApplyStartupSkidding())
        car.ClientInput().onRelease = true;
      return;
    case DriveButton::Nitro:
      if (isDown && RaceEndController::IsGameStarted()) car.BoostManager().Apply(1);
      return;
    case DriveButton::Ability:
      if (isDown) car.Input().SendInput(CarInput::TypeInput::ActivateAbility);
      return;
    case DriveButton::TurnLeft:
    case DriveButton::TurnRight: return;
  }
}

}  // namespace zr
