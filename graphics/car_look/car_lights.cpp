/*
 * Works a car's lights frame by frame from the state of the car. The stop light looks for its
 * flare until one turns up, remembers its tint and writes it back with zero alpha. Both kinds of
 * turn signal end in an animator's "isActive" flag: the first sets it from a state and a deadline
 * that the car's events move, the second straight from the steering angle. The name search at the
 * end is a static helper that shares nothing with the lights.
 */
#include "graphics/car_look/car_lights.h"

#include <algorithm>

#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_events.h"
#include "race/session/scene/race.h"
#include "rendering/flares/pro_flare.h"

namespace zr {

template struct Registered<CarStopLight>;
template struct Registered<CarTurnSignal>;
template struct Registered<CarTurnSignalV2>;
template struct Registered<CarVisibleElementsSelector>;

void CarStopLight::OnStarted() { _carController = Object().GetInParents<CarController>(); }

void CarStopLight::OnFrame() {
  if (!_carController) return;
  // Enabling empties `_flare`, so the tint is read again afterwards. By then this method has
  // changed nothing but its alpha, so the base colour survives.
  if (!_flare) {
    _flare = Object().GetInChildren<ProFlare>();
    if (!_flare) return;
    _baseColor = _flare->globalTintColor;
  }
  _flare->globalTintColor = {_baseColor.r, _baseColor.g, _baseColor.b, 0};
}

void CarTurnSignal::OnEnabled() {
  // The first enabling can come before OnStarted has found the animator, and the pool instance
  // tells the two cases apart.
  if (_flarePoolInstance) SetState(false, true);
}

void CarTurnSignal::OnStarted() {
  const SceneObject& light = Object().Child(0).Child(0);
  _flarePoolInstance = light.Get<ProFlarePoolInstance>();
  _animator = light.Get<Animator>();
  SetState(false, true);
  const float clipLength = _animator->Clips().at(0)->Length();
  _turnTime = clipLength * TurnDurationMultiplier;
  _laneSwitchTime = clipLength * LaneSwitchDurationMultiplier;
  _car->Events().onLaneSwitchLeft.Add(this, &CarTurnSignal::OnLaneSwitchLeft);
  _car->Events().onLaneSwitchRight.Add(this, &CarTurnSignal::OnLaneSwitchRight);
}

void CarTurnSignal::OnFrame() {
  const bool isRacing = _car && Race::IsOn();
  // An expired state must go before SetState below, because IsOwnSide maps None to no side and so
  // turns a left or right signal off.
  if (!isRacing || !IsSignalActiveByTimer()) _state = State::None;
  SetState(isRacing && IsOwnSide(), false);
}

void CarTurnSignal::SetState(bool active, bool force) {
  if (force || active != _isActive) _animator->SetBool("isActive", _isActive = active);
}

bool CarTurnSignal::IsSignalActiveByTimer() const { return _signalLifetimeEnd > Time::Now(); }

void CarTurnSignal::Turn(State state) {
  // A repeated turn adds to the time that is left: with a turn time of 0.5 at second 10, an end of
  // 10.3 becomes 10.8, but a past end of 4 becomes 10.5.
  _signalLifetimeEnd = std::max(_signalLifetimeEnd, Time::Now()) + _turnTime;
  _state = state;
}

void CarTurnSignal::SwitchLane(State state) {
  // This needs the old state, so it comes before the assignment. A lane switch during a turn to
  // this side prolongs it, while any other restarts the clock: at second 10 with an end of 12 and
  // a switch time of 0.5, the new end is 12.5 or 10.5.
  const bool isTurningHere = (_state == State::TurnLeft || _state == State::TurnRight) && IsOwnSide();
  _signalLifetimeEnd = (isTurningHere ? _signalLifetimeEnd : Time::Now()) + _laneSwitchTime;
  _state = state;
}

void CarTurnSignal::Describe(FieldTable& table) {
  table.Field("side", &CarTurnSignal::_side).Field("car", &CarTurnSignal::_car);
}

void CarTurnSignalV2::OnStarted() {
  if (!Race::Instance()) Object().SetActive(false);
  for (size_t i = 0; i < _animators.size(); ++i) _animators[i] = _turnLocators[i]->GetInChildren<Animator>();
}

void CarTurnSignalV2::OnFrame() {
  constexpr float leastStrafeSpeed = 0.1f;
  // Even locators are on the left and odd ones on the right. An angle of -5 gives 5 on the left,
  // which is on, and -5 on the right, which is off. Between -0.1 and 0.1 both sides stay off.
  for (size_t i = 0; i < _animators.size(); ++i)
    if (_animators[i])
      _animators[i]->SetBool("isActive", _car->SteeringAngle() * (i % 2 ? 1.0f : -1.0f) > leastStrafeSpeed);
}

void CarTurnSignalV2::Describe(FieldTable& table) {
  table.Field("turnLocators", &CarTurnSignalV2::_turnLocators).Field("car", &CarTurnSignalV2::_car);
}

void CarVisibleElementsSelector::CollectObjectsWithSuffix(std::vector<Ref<SceneObject>>& found,
                                                          const SceneObject& parent, std::string_view part,
                                                          std::string_view excludedPrefix) {
  // The parent itself isn't tested, and `part` may stand anywhere in a name. The prefix goes
  // first, so it also drops an object that contains `part`.
  for (SceneObject* child : parent.Children()) {
    if (!excludedPrefix.empty() && child->name.starts_with(excludedPrefix)) continue;
    if (child->name.find(part) != std::string::npos)
      found.emplace_back(child);
    else
      CollectObjectsWithSuffix(found, *child, part, excludedPrefix);
  }
}

}  // namespace zr
