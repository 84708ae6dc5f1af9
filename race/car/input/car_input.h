#pragma once

#include <array>
#include <initializer_list>
#include <memory>

#include "platform/core/notification.h"

namespace zr {

class CarController;

// How the player drives: with the buttons of the race screen, or with gestures. Kept as a preference.
enum class InputType { InputD, InputF };

// The figures that come with a gesture, up to four.
class CarInputDataParams {
 public:
  CarInputDataParams() = default;
  CarInputDataParams(std::initializer_list<float> values);

  int Count() const { return _count; }
  float operator[](int index) const;  // throws std::out_of_range from Count on

 private:
  std::array<float, 4> _values{};
  int _count = 0;
};

class IInput;

// Where a driver's gestures become fields of his car's input record, by the rules of a control scheme. Every car has
// one; gestures reach that of the local player's car.
class CarInput {
 public:
  enum class TypeInput {
    SwipeLeft,
    SwipeRight,
    SwipeUp,
    SwipeDown,
    Hold,
    HoldLeft,
    HoldRight,
    HoldDown,
    HoldUp,
    TurnLeft,
    TurnRight,
    Tap,
    TapLeft,
    TapRight,
    Release,
    ForceStop,
    PushBrakes,
    JoyStick,
    Touch,
    DoubleHold,
    ActivateAbility
  };
  struct InputData {
    TypeInput type;
    CarInputDataParams parameters;
  };

  Notification<const InputData&> onInput;  // after it was carried out

  bool disableBoost = false, disableDrift = false;  // in lessons of the tutorial

  explicit CarInput(CarController& car) : _carController(car) {}
  ~CarInput();
  void InitInput(std::unique_ptr<IInput> scheme, InputType type);
  bool HasScheme() const { return _input != nullptr; }
  InputType Type() const { return _inputType; }

  void SendInput(TypeInput type);  // respects the two switches above
  void SendInput(const InputData& input);

 private:
  CarController& _carController;  // owns this
  std::unique_ptr<IInput> _input;
  InputType _inputType = InputType::InputD;
};

// A control scheme. What it doesn't know changes nothing.
class IInput {
 public:
  virtual ~IInput() = default;
  virtual void Handle(CarController& car, const CarInput::InputData& input) = 0;
};

// A touch steers to its side of the screen, a swipe up burns nitro, a swipe down drifts for as long as it is held.
class InputF : public IInput {
 public:
  void Handle(CarController& car, const CarInput::InputData& input) override;

 private:
  bool _isHoldDrift = false;
};

// The buttons of the race screen drive. Of the gestures, only letting go and the ability count.
class InputD : public InputF {
 public:
  void Handle(CarController& car, const CarInput::InputData& input) override;
};

class InputManager {
 public:
  static InputType CurrentInputType();
  static void SetCurrentInputType(InputType type);
  static std::unique_ptr<IInput> GetInputByType(InputType type);
  static void Setup(CarInput& input, InputType type);  // also shows the scheme's buttons and keeps the choice
  static void InitCurrentInput(CarInput& input) { Setup(input, CurrentInputType()); }
};

// Steers fully to a side, negative left. Whoever holds it long enough also turns quickly.
void SteerToSide(CarController& car, float side, float secondsHeld);

// The tutorial holds the drift for the player until it is worth something.
bool IsDriftKeepStep(const CarController& car);

}  // namespace zr
