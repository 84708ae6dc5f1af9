/*
 * Runs a one-time lesson that slows the whole game around the player's car. The trigger callback
 * starts it and sets the timers; from then on OnFrame counts them down, lets WaitForSwipe decide
 * when the slow part ends, and has UpdateTimeScale write the global time scale. The phase moves
 * only forwards, from Waiting through Slowing and Recovering to Done.
 */
#include "race/track/zones/drift_tutorial_zone.h"

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "race/car/input/car_player_input.h"
#include "race/car/state/car_inputs.h"
#include "race/session/events/car_lookup.h"
#include "race/session/participants/player_context.h"
#include "race/upward/race_controls.h"

namespace zr {

void DriftTutorialZone::OnStarted() {
  constexpr float shortestFade = 0.01f;  // seconds
  Get<Collider>()->SetTrigger(true);
  // UpdateTimeScale divides by this duration, so zero or less can't stay.
  if (slowMoFadeDurationSeconds > 0) return;
  LogError("ILLEGAL value of _slowMoFadeDurationSeconds={0}. Must be greater 0! Fixing.",
           slowMoFadeDurationSeconds);
  slowMoFadeDurationSeconds = shortestFade;
}

void DriftTutorialZone::OnTriggerStay(Collider& other) {
  const Ref<CarController> car = CarOf(other);
  if (_phase != Phase::Waiting || !car || !car->IsPlayer()) return;
  // The lesson has begun and needs no more contacts.
  Get<Collider>()->SetEnabled(false);
  _phase = Phase::Slowing;
  _fadeLeft = slowMoFadeDurationSeconds;
  _slowMoLeft = slowMoDuration;
  _uiAccentDelayLeft = uiAccentDelaySeconds;
}

void DriftTutorialZone::OnFrame() {
  const Ref<CarController> car = PlayerContext::Car();
  // Writing the time scale during a pause would set the game going again.
  const bool isPaused = Time::Scale() == 0;
  if (_phase == Phase::Waiting || _phase == Phase::Done || !car || isPaused) return;
  // Scaled time would stretch the lesson by its own slow motion, up to 100 times at a scale of
  // 0.01.
  const float dt = Time::RealDelta();
  if (_phase == Phase::Slowing) WaitForSwipe(car->ClientInput(), dt);
  CarPlayerInput::Shared().OnFrame();  // physics steps, which would ask for the input, have become rare
  UpdateTimeScale(dt);
}

void DriftTutorialZone::WaitForSwipe(const CarClientInput& input, float dt) {
  // A countdown that already runs isn't started again, or a swipe reported in each frame would
  // never count as held. A release in the same frame wins, because it is looked at afterwards.
  if (input.onSwipeDown && !_tapLeft) _tapLeft = deactivateTapDurationSecconds;
  if (input.onRelease) _tapLeft.reset();
  if (_tapLeft) *_tapLeft -= dt;
  _slowMoLeft -= dt;
  if (_slowMoLeft <= 0 || (_tapLeft && *_tapLeft <= 0)) {
    _phase = Phase::Recovering;
    Upward<RaceControls>::Get().ShowBrakesAccent(false);
  } else if (_uiAccentDelayLeft && (*_uiAccentDelayLeft -= dt) <= 0) {
    _uiAccentDelayLeft.reset();
    Upward<RaceControls>::Get().ShowBrakesAccent(true);
  }
}

void DriftTutorialZone::UpdateTimeScale(float dt) {
  // The fade moves one second per second, so a recovery starts from wherever slowing got to. With
  // a fade of 1 s, a swipe that counts after 0.4 s leaves 0.6, and normal speed is back 0.4 s
  // later.
  _fadeLeft = MoveTowards(_fadeLeft, _phase == Phase::Slowing ? 0 : slowMoFadeDurationSeconds, dt);
  Time::SetScale(Clamp(_fadeLeft / slowMoFadeDurationSeconds, slowMoValue, 1));
  if (_phase == Phase::Recovering && _fadeLeft == slowMoFadeDurationSeconds) _phase = Phase::Done;
}

// A race that is left during the lesson must not leave the game slow.
void DriftTutorialZone::OnDisabled() {
  // A waiting zone keeps its phase and can still start later. The time scale is touched only if
  // this lesson was changing it.
  if (_phase == Phase::Waiting || std::exchange(_phase, Phase::Done) == Phase::Done) return;
  Time::SetScale(1);
}

void DriftTutorialZone::Describe(FieldTable& table) {
  using Self = DriftTutorialZone;
  table.Field("slowMoFadeDurationSeconds", &Self::slowMoFadeDurationSeconds);
  table.Field("slowMoValue", &Self::slowMoValue).Field("slowMoDuration", &Self::slowMoDuration);
  table.Field("uiAccentDelaySeconds", &Self::uiAccentDelaySeconds);
  table.Field("deactivateTapDurationSecconds", &Self::deactivateTapDurationSecconds);
}
template struct Registered<DriftTutorialZone>;

}  // namespace zr
