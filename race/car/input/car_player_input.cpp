/*
 * Turns raw touches into gestures and sends them to the car's CarInput. A run starts in OnStep or
 * OnFrame, updates the state of every finger, looks for a double hold, reports the gesture if it
 * changed, and finally sends the free steering. The buttons are applied last, even while gestures
 * are paused or delayed. The runs share the current and the previous gesture, and a Release is
 * sent when the current one falls back to None.
 */
#include "race/car/input/car_player_input.h"

#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "race/car/controller/car_controller.h"
#include "race/car/input/car_player_input_ui_raycast_reciver.h"
#include "race/car/input/drive_buttons.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race.h"

namespace zr {
namespace {

struct LastTap {
  Vec2 position;
};

// The exact middle counts as right: at a width of 1000, x = 499 gives -1 and x = 500 gives 1.
float SideOfScreen(float x) { return x < static_cast<float>(Screen::Width() / 2) ? -1.0f : 1.0f; }

}  // namespace

CarPlayerInput& CarPlayerInput::Shared() {
  if (!_shared) _shared = SceneObject::Create("PlayerInput").Add<CarPlayerInput>();
  return *_shared;
}

Vec2 CarPlayerInput::LastTouchPos() { return WorldState<LastTap>().position; }

void CarPlayerInput::SetCar(CarController& car) { _car = car; }

void CarPlayerInput::ForgetCar(const CarController& car) {
  // Another car may have been set since; that one must stay.
  if (_car.Get() == &car) _car = {};
}

void CarPlayerInput::ResetInput() {
  _currGesture = _prevGesture = Gesture::None;
  // A finger that is still down gets a fresh state in the next ProcessTouches, as if it had just
  // landed.
  _touches.clear();
  _currentState = nullptr;
  // Whoever still holds a button drives on with it, also after a wreck.
  if (!Input::Touches().empty()) return;
  if (Ref<CarPlayerInputUIRaycastReciver> surface = CarPlayerInputUIRaycastReciver::Instance())
    surface->ResetInput();
  DriveButtons::Reset();
}

void CarPlayerInput::StartDelay(float seconds) { _delayEndTime = Time::RealNow() + seconds; }

void CarPlayerInput::OnStep() {
  // Tells OnFrame that a step has passed since its last run, so it runs even if the frame is the
  // same.
  ++_fixedFrameCount;
  OnFrame();
}

void CarPlayerInput::OnFrame() {
  if (!_car) return;
  // With two steps in one frame, the first run sees a new frame, the second runs only because the
  // step count grew, and the frame's own OnFrame finds neither and returns.
  const bool isNewFrame = std::exchange(_lastFrameCount, Time::Frame()) != Time::Frame();
  if (std::exchange(_lastFixedFrameCount, _fixedFrameCount) == _fixedFrameCount && !isNewFrame) return;
  const bool isPaused = Race::IsOn() && !RaceEndController::IsRaceActive();
  if (isPaused)
    _touches.clear();  // they are the pause popup's
  else if (Time::RealNow() > _delayEndTime)
    Recognise(isNewFrame);
  DriveButtons::Apply(*_car, isNewFrame);
}

void CarPlayerInput::Recognise(bool isNewFrame) {
  _currGesture = Gesture::None;
  _currentState = nullptr;
  ProcessTouches(isNewFrame);
  CheckDoubleHold();
  // Only a change is reported, so a lasting gesture is sent once. Left and right holds are the
  // exception: they follow below in every run, because their parameters move with the finger.
  if (_currGesture != _prevGesture) SendGesture();
  _prevGesture = _currGesture;
  if (_currGesture == Gesture::HoldLeft || _currGesture == Gesture::HoldRight)
    _car->Input().SendInput(
        {_currGesture == Gesture::HoldLeft ? CarInput::TypeInput::HoldLeft : CarInput::TypeInput::HoldRight,
         _currentInputParams});
  const Ref<CarPlayerInputUIRaycastReciver> surface = CarPlayerInputUIRaycastReciver::Instance();
  // Without a surface every touch may steer; with one, only while it has been touched in this
  // frame.
  if (!surface || surface->UpdateInputFrame()) SendFreeTurning();
}

// Several steps may see the same touches in one frame: they begin and age once.
void CarPlayerInput::ProcessTouches(bool isNewFrame) {
  if (Input::Touches().empty() && !_touches.empty()) {
    // Lost, not lifted. What they held is let go all the same.
    const Gesture held = _prevGesture;
    ResetInput();
    // ResetInput has set it to None. Put back, it differs from the current None, and SendGesture
    // sends the Release.
    _prevGesture = held;
  }
  for (const Touch& touch : Input::Touches()) {
    const bool isBeginning = touch.phase == Touch::Phase::Began,
               isEnding = touch.phase == Touch::Phase::Ended;
    auto known = _touches.find(touch.finger);
    // The finger is known, yet begins again: its lift was never seen. The old touch is ended
    // first, which may still make it a tap.
    if (known != _touches.end() && isBeginning && isNewFrame) {
      EndTouch(touch.finger);
      known = _touches.end();
    }
    // Unlike a lifted finger, a cancelled one can't become a tap.
    if (touch.phase == Touch::Phase::Cancelled) {
      _touches.erase(touch.finger);
    } else if (known == _touches.end()) {
      // Also one that was put down while input was blocked.
      if (!isEnding) _touches[touch.finger] = std::make_shared<TouchState>(touch.position);
    } else if (!isBeginning) {
      // Shared ownership keeps the state alive after EndTouch erases it from the map, since
      // SendGesture and SendFreeTurning still use it in this run. With several fingers, the last
      // one processed decides.
      _currentState = known->second;
      _currentState->currPos = touch.position;
      UpdateTouch(*_currentState, isNewFrame ? Time::RealDelta() : 0);
      // Comes after UpdateTouch, so that a tap replaces the Move set there.
      if (isEnding) EndTouch(touch.finger);
    }
  }
}

void CarPlayerInput::UpdateTouch(TouchState& touch, float dt) {
  const PlayerInputSettings& settings = GameplaySettings::PlayerInput();
  touch.time += dt;
  _currGesture = Gesture::Move;
  UpdateDirection(touch);
  if (touch.state == State::Initial && touch.direction != Direction::None &&
      touch.time < settings.timeSwipe) {
    // Indexed by Direction, so the order must match that enum.
    constexpr Gesture swipes[] = {Gesture::None, Gesture::SwipeLeft, Gesture::SwipeRight, Gesture::SwipeUp,
                                  Gesture::SwipeDown};
    // Leaving Initial makes the swipe last a single run: the next one gives Move, or a hold once
    // timeHold has passed.
    touch.state = State::Swipe;
    _currGesture = swipes[static_cast<size_t>(touch.direction)];
    return;
  }
  if (touch.time > settings.timeHold) touch.state = State::Hold;
  if (touch.state == State::Hold) UpdateHold(touch);
}

void CarPlayerInput::UpdateDirection(TouchState& touch) {
  const PlayerInputSettings& settings = GameplaySettings::PlayerInput();
  const Vec2 delta = touch.currPos - touch.basePos;
  if (touch.direction == Direction::None) {
    if (Length(delta) * PixelToCm() <= settings.directionThresholdInCm) return;
    // Both origins move to where the direction was recognised, so a hold starts from zero there
    // and not where the finger landed.
    touch.basePos = touch.initialPos = _initInputJoyStick = touch.currPos;
    _deltaInputJoyStick = {};
    if (std::fabs(delta.x) > std::fabs(delta.y))
      touch.direction = delta.x > 0 ? Direction::Right : Direction::Left;
    else
      touch.direction = delta.y > 0 ? Direction::Up : Direction::Down;
    return;
  }
  struct Turns {
    Vec2 along, across;
    Direction back, acrossPositive, acrossNegative;
  };
  // Indexed by the current Direction. "along" points the way the finger is going, "across" at a
  // right angle to it. Reversing a sideways move gives None, while up and down turn into each
  // other.
  static constexpr Turns turns[] = {
      {},
      {{-1, 0}, {0, 1}, Direction::None, Direction::Up, Direction::Down},
      {{1, 0}, {0, 1}, Direction::None, Direction::Up, Direction::Down},
      {{0, 1}, {-1, 0}, Direction::Down, Direction::Left, Direction::Right},
      {{0, -1}, {-1, 0}, Direction::Up, Direction::Left, Direction::Right},
  };
  const Turns& turn = turns[static_cast<size_t>(touch.direction)];
  // 1 is enough to turn.
  const float along = Dot(delta, turn.along) * PixelToCm() / settings.counterDirectionThresholdInCm;
  const float across = Dot(delta, turn.across) * PixelToCm() / settings.orthoDirectionThresholdInCm;
  // The base follows a finger that advances, so a reversal is measured from the farthest point. If
  // it strays more than it advances, only the forward part is taken over and the sideways offset
  // goes on adding up.
  if (along > std::fabs(across))
    touch.basePos = touch.currPos;
  else if (along > 0)
    touch.basePos += turn.along * Dot(delta, turn.along);
  if (along > -1 && std::fabs(across) < 1) return;
  // Going right, along = -1.2 and across = 0.4 give None; along = 0.3 and across = 1.5 give Up.
  touch.direction = std::fabs(across) < -along ? turn.back
                    : across > 0               ? turn.acrossPositive
                                               : turn.acrossNegative;
  touch.basePos = touch.currPos;
}

void CarPlayerInput::UpdateHold(const TouchState& touch) {
  const float side = SideOfScreen(touch.currPos.x);
  const Vec2 way = touch.currPos - touch.initialPos;
  if (touch.direction == Direction::Up || touch.direction == Direction::Down) {
    _currGesture = touch.direction == Direction::Up ? Gesture::HoldUp : Gesture::HoldDown;
  } else {
    const bool isMoved = touch.direction != Direction::None;
    const bool isLeft = isMoved ? touch.direction == Direction::Left : side < 0;
    _currGesture = isLeft ? Gesture::HoldLeft : Gesture::HoldRight;
    // A resting finger has strength 0 and only a side. On a screen 1000 wide, a finger moved 250
    // to the left gives -0.5.
    _currentInputParams = {isMoved ? way.x / (static_cast<float>(Screen::Width()) * 0.5f) : 0, side};
  }
  _initInputJoyStick = touch.initialPos;
  _deltaInputJoyStick = way;
}

// The finger must be in _touches: the result of the search is used unchecked. A tap is a touch
// that neither moved far enough for a direction nor stayed for timeTap.
void CarPlayerInput::EndTouch(int finger) {
  const auto touch = _touches.find(finger);
  const TouchState& state = *touch->second;
  if (state.state == State::Initial && state.time < GameplaySettings::PlayerInput().timeTap) {
    WorldState<LastTap>().position = state.currPos;
    _currGesture = SideOfScreen(state.currPos.x) < 0 ? Gesture::TapLeft : Gesture::TapRight;
  }
  // Last, because state refers to the erased entry.
  _touches.erase(touch);
}

// Two thumbs that rest on either half of the screen.
void CarPlayerInput::CheckDoubleHold() {
  const Ref<CarPlayerInputUIRaycastReciver> surface = CarPlayerInputUIRaycastReciver::Instance();
  const bool areOnSurface = !surface || (surface->UpdateInputFrame() && surface->CountTouch() >= 2);
  const auto first = _touches.find(0), second = _touches.find(1);
  if (areOnSurface && _touches.size() == 2 && first != _touches.end() && second != _touches.end() &&
      first->second->state == State::Hold && second->second->state == State::Hold &&
      SideOfScreen(first->second->initialPos.x) != SideOfScreen(second->second->initialPos.x)) {
    _currGesture = Gesture::DoubleHold;
  } else if (_prevGesture == Gesture::DoubleHold) {
    if (_currentState) {
      _currentState->exitingDoubleHold = true;
      // The finger that stays has to be held for timeHold again before SteerToSide turns quickly.
      _currentState->time = 0;
    }
    // Differs from the previous DoubleHold, so SendGesture sends a Release.
    _currGesture = Gesture::None;
  }
}

void CarPlayerInput::Send(CarInput::TypeInput type) { _car->Input().SendInput(type); }

void CarPlayerInput::SendGesture() {
  using Type = CarInput::TypeInput;
  switch (_currGesture) {
    case Gesture::None: return Send(Type::Release);
    case Gesture::TapLeft:
    case Gesture::TapRight:
      Send(Type::Tap);
      return Send(_currGesture == Gesture::TapLeft ? Type::TapLeft : Type::TapRight);
    case Gesture::SwipeLeft: return Send(Type::SwipeLeft);
    case Gesture::SwipeRight: return Send(Type::SwipeRight);
    case Gesture::SwipeUp:
      // The flag is shared with SendFreeTurning, so a swipe that becomes HoldUp doesn't burn nitro
      // twice.
      if (!std::exchange(_currentState->swipeHappened, true)) Send(Type::SwipeUp);
      return;
    case Gesture::SwipeDown: return Send(Type::SwipeDown);
    case Gesture::HoldUp: return Send(Type::HoldUp);
    case Gesture::HoldDown: return Send(Type::HoldDown);
    case Gesture::DoubleHold: return SendDoubleHold();
    case Gesture::Hold:
    case Gesture::HoldLeft:
    case Gesture::HoldRight:
    // Move must not send a Release: it comes between SwipeDown and HoldDown, and the drift would
    // end there.
    case Gesture::Move: return;
  }
}

void CarPlayerInput::SendDoubleHold() {
  // CheckDoubleHold has made sure that fingers 0 and 1 exist; otherwise at() would throw.
  const TouchState &first = *_touches.at(0), &second = *_touches.at(1);
  const TouchState& longer = second.time > first.time ? second : first;
  _car->Input().SendInput({CarInput::TypeInput::DoubleHold, {longer.currPos.x}});
}

void CarPlayerInput::SendFreeTurning() {
  if (_touches.size() > 1 || !_currentState) return;
  TouchState& touch = *_currentState;
  // Catches a finger that went up too slowly for a swipe: it gets its nitro when it becomes a
  // hold.
  if (_currGesture == Gesture::HoldUp && !std::exchange(touch.swipeHappened, true))
    Send(CarInput::TypeInput::SwipeUp);
  if (!IsSwipe() && !touch.exitingDoubleHold)
    _car->Input().SendInput(
        {CarInput::TypeInput::Touch,
         {touch.currPos.x, touch.currPos.y, touch.time, static_cast<float>(Screen::Width())}});
  // Skips just one Touch, the one in the run where the double hold ended.
  touch.exitingDoubleHold = false;
}

bool CarPlayerInput::IsCurrentGestureHold() const {
  // Relies on the enum's order: everything from Hold to HoldDown must be a hold.
  return _currGesture >= Gesture::Hold && _currGesture <= Gesture::HoldDown;
}

// Before the cars.
void CarPlayerInput::Describe(FieldTable& table) { table.Priority(-100); }
template struct Registered<CarPlayerInput>;

}  // namespace zr
