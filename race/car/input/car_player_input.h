#pragma once

#include <map>
#include <memory>

#include "platform/input/input.h"
#include "platform/scene/object.h"
#include "race/car/input/car_input.h"

namespace zr {

// Recognises gestures in the touches on the race screen and feeds them, with the pressed buttons and keys, to the local
// player's car: before every physics step, and in frames without one. Positions are pixels, y up.
class CarPlayerInput : public Component {
 public:
  static CarPlayerInput& Shared();  // made on first use, and anew in every race scene

  static Ref<CarPlayerInput> Existing() { return _shared; }

  void SetCar(CarController& car);
  void ForgetCar(const CarController& car);  // if it is the one that it drives
  void ResetInput();                         // forgets gestures, and presses that nobody holds
  void StartDelay(float seconds);            // ignores everything for so long, real time

  // --- for the finger's indicator on the screen ---
  bool IsCurrentGestureHold() const;
  bool IsSwipe() const { return _currGesture == Gesture::SwipeUp || _currGesture == Gesture::SwipeDown; }
  bool IsSwipeOrHold() const {
    return IsSwipe() || _currGesture == Gesture::HoldUp || _currGesture == Gesture::HoldDown;
  }
  Vec2 InitJoyStickPosition() const { return _initInputJoyStick; }
  Vec2 DeltaJoyStickPosition() const { return _deltaInputJoyStick; }
  static float PixelToCm() { return 1 / CmToPixel(); }
  static float CmToPixel() { return Screen::Dpi() / 2.54f; }
  static Vec2 LastTouchPos();  // of the last tap

  void OnCreated() override { ResetInput(); }
  void OnEnabled() override { ResetInput(); }
  void OnDisabled() override { ResetInput(); }
  void OnStep() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  enum class State { Initial, Swipe, Hold };
  enum class Direction { None, Left, Right, Up, Down };
  enum class Gesture {
    None,
    TapLeft,
    TapRight,
    SwipeLeft,
    SwipeRight,
    SwipeUp,
    SwipeDown,
    Hold,
    HoldLeft,
    HoldRight,
    HoldUp,
    HoldDown,
    Move,
    DoubleHold
  };
  struct TouchState {
    explicit TouchState(Vec2 position) : basePos(position), initialPos(position), currPos(position) {}
    State state = State::Initial;
    Direction direction = Direction::None;
    float time = 0;   // real seconds on the screen
    Vec2 basePos;     // from which changes of direction are measured
    Vec2 initialPos;  // from which a hold is measured
    Vec2 currPos;
    bool swipeHappened = false;      // has asked for nitro, which one touch does once
    bool exitingDoubleHold = false;  // its partner has just gone
  };

  void Recognise(bool isNewFrame);
  void ProcessTouches(bool isNewFrame);
  void UpdateTouch(TouchState& touch, float dt);
  void UpdateDirection(TouchState& touch);
  void UpdateHold(const TouchState& touch);
  void EndTouch(int finger);
  void CheckDoubleHold();
  void SendGesture();
  void SendDoubleHold();
  void SendFreeTurning();
  void Send(CarInput::TypeInput type);

  static inline Ref<CarPlayerInput> _shared;

  Ref<CarController> _car;
  int64_t _lastFrameCount = -1, _lastFixedFrameCount = -1, _fixedFrameCount = -1;
  std::map<int, std::shared_ptr<TouchState>> _touches;  // by finger
  std::shared_ptr<TouchState> _currentState;            // processed last in this run, perhaps ended in it
  Gesture _currGesture = Gesture::None, _prevGesture = Gesture::None;
  CarInputDataParams _currentInputParams;  // of a hold: share of half the screen, side
  Vec2 _initInputJoyStick, _deltaInputJoyStick;
  double _delayEndTime = 0;  // real seconds
};

}  // namespace zr
