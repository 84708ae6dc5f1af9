/*
 * Carries a driver's gestures to his car under the chosen control scheme. SendInput drops what the
 * countdown, the tutorial or its switches forbid, hands the rest to the scheme and then tells the
 * listeners. The schemes set fields of the car's input record, except for nitro, which goes
 * straight to the boost manager. Setup has to give a CarInput its scheme before gestures can move
 * the car; it also stores the choice that CurrentInputType reads back.
 */
#include "race/car/input/car_input.h"

#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/content/storage.h"
#include "platform/core/enumeration.h"
#include "platform/core/format.h"
#include "race/car/controller/car_controller.h"
#include "race/car/input/drive_buttons.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"

namespace zr {
namespace {

constexpr std::string_view savedInputKey = "savedInput";

}  // namespace

// The list may hold four values at most, the size of _values.
CarInputDataParams::CarInputDataParams(std::initializer_list<float> values)
    : _count(static_cast<int>(values.size())) {
  std::copy(values.begin(), values.end(), _values.begin());
}

// Checked against the count, not the array: with one value given, index 1 throws although there is
// room for four.
float CarInputDataParams::operator[](int index) const {
  if (index < 0 || index >= _count)
    throw std::out_of_range(Format("CarInputDataParams[{0}] is called, but count is {1}", index, _count));
  return _values[static_cast<size_t>(index)];
}

CarInput::~CarInput() = default;

void CarInput::InitInput(std::unique_ptr<IInput> scheme, InputType type) {
  _input = std::move(scheme);
  _inputType = type;
}

void CarInput::SendInput(TypeInput type) {
  // A blocked swipe ends here, so the listeners of onInput don't hear of it either.
  if (type == TypeInput::SwipeDown && disableDrift) return;
  if (type == TypeInput::SwipeUp && disableBoost) return;
  SendInput({type, {}});
}

void CarInput::SendInput(const InputData& input) {
  if (RaceEndController::CountdownTime() > 0) return;
  // Drops a release too, so letting go can't end the drift while this lesson holds it.
  if (!UNetwork::IsConnected() && IsDriftKeepStep(_carController)) return;
  if (_input) _input->Handle(_carController, input);
  onInput.SafetyInvoke(input);
}

void InputF::Handle(CarController& car, const CarInput::InputData& input) {
  CarClientInput& record = car.ClientInput();
  switch (input.type) {
    case CarInput::TypeInput::SwipeUp: car.BoostManager().Apply(1); break;
    case CarInput::TypeInput::SwipeDown:
    // Remembered beyond this call: until Release, a later Touch sets onSwipeDown again instead of
    // steering.
    case CarInput::TypeInput::HoldDown: _isHoldDrift = record.onSwipeDown = true; break;
    case CarInput::TypeInput::Release:
      if (!DriveButtons::IsDown(DriveButton::Brake))
        record.onRelease = true;  // or a click would end the key's drift
      _isHoldDrift = false;
      break;
    case CarInput::TypeInput::ActivateAbility: record.activateAbility = true; break;
    // On a screen 1000 wide, x = 300 is below 500 and steers left with -1, while x = 500 steers
    // right.
    case CarInput::TypeInput::Touch: {
      const CarInputDataParams& touch = input.parameters;  // x, y, seconds held, width of the screen
      if (_isHoldDrift)
        record.onSwipeDown = true;
      else if (touch.Count() >= 3)
        SteerToSide(car, touch[0] < touch[3] / 2 ? -1.0f : 1.0f, touch[2]);
      break;
    }
    default: break;
  }
}

void InputD::Handle(CarController& car, const CarInput::InputData& input) {
  if (input.type == CarInput::TypeInput::Release || input.type == CarInput::TypeInput::ActivateAbility)
    InputF::Handle(car, input);
}

InputType InputManager::CurrentInputType() {
  // A choice that is absent or can't be parsed gives InputD.
  return ParseEnum<InputType>(Preferences::GetText(savedInputKey)).value_or(InputType::InputD);
}

void InputManager::SetCurrentInputType(InputType type) { Preferences::Set(savedInputKey, ToText(type)); }

std::unique_ptr<IInput> InputManager::GetInputByType(InputType type) {
  if (type == InputType::InputD) return std::make_unique<InputD>();
  return std::make_unique<InputF>();
}

void InputManager::Setup(CarInput& input, InputType type) {
  // The new scheme starts without a held drift, whatever the old one remembered.
  input.InitInput(GetInputByType(type), type);
  RaceButtons().Setup(type);
  SetCurrentInputType(type);
}

void SteerToSide(CarController& car, float side, float secondsHeld) {
  CarClientInput& record = car.ClientInput();
  record.strafeValue = CarNetworkProcessor::GetStrafeBySensivity(side);
  if (secondsHeld > GameplaySettings::PlayerInput().timeHold)
    (side < 0 ? record.turnLeft : record.turnRight) = true;
}

bool IsDriftKeepStep(const CarController& car) {
  TutorialState& tutorial = Tutorial();
  // Bonus level 2 ends the hold even before the step is marked complete, so input passes again and
  // the player can let go.
  return tutorial.EnableTutorial() && tutorial.IsStepComplete(TutorialStepName::Step2Drift) &&
         !tutorial.IsStepComplete(TutorialStepName::Step2DriftKeep) &&
         car.NetworkProcessor().Drift_BonusLevel(car) != 2;
}

}  // namespace zr
