/*
 * Gives the bot states their common decisions: how good the bot is, whether it boosts or attacks,
 * and how it steers. Difficulty feeds these as a chance, a spread of noise or a delay. Steering
 * runs in two stages: ValidateProcessingPeriod says when a state may choose anew and Steer keeps
 * the choice in _strafeValueCached, then ApplyCachedInput writes it to the client input with fresh
 * noise. PredictRoad and LookAhead supply the places ahead from which a state can judge.
 */
#include "race/car/ai/utility/utility_ai_state.h"

#include <cmath>

#include "foundation/upward/tutorial_state.h"
#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"

namespace zr {

void UtilityStateSettings::Describe(FieldTable& table) {
  table.Field("enabled", &UtilityStateSettings::enabled).Field("cooldown", &UtilityStateSettings::cooldown);
}

// Teammates get their own figures only offline; in a connected race a bot takes the common ones
// whatever its team. Without a race event the defaults of AIDifficulty apply.
float UtilityAIState::Difficulty(UtilityAIType type) const {
  const Ref<Participant> own = _car.Player();
  if (own && own->hasAutopilot) return 1;  // it stands for a good player
  const bool isTeammate = !UNetwork::IsConnected() && RaceEndController::IsTeamRace() && own &&
                          PlayerContext::Player().team == own->team;
  const RaceEventPtr& race = RaceEndController::TargetRaceEvent();
  const AIDifficulty difficulty = !race        ? AIDifficulty()
                                  : isTeammate ? race->aiDifficultyTeammate
                                               : race->aiDifficulty;
  return type == UtilityAIType::Gate ? difficulty.gate : difficulty.common;
}

bool UtilityAIState::IsAttackEnabled() { return !Tutorial().EnableTutorial(); }

bool UtilityAIState::IsTeammate(const CarController& other) const {
  const Ref<Participant> own = _car.Player(), theirs = other.Player();
  return RaceEndController::IsTeamRace() && own && theirs && own->team == theirs->team;
}

void UtilityAIState::BeginEstimate() {
  // The random start keeps bots that begin together from all deciding in the same step.
  _currentProcessingStep = Random::Shared().Range(0, ProcessingPeriod());
  _strafeValueCached = 0;
}

float UtilityAIState::Blur(float weight) const {
  if (UNetwork::IsConnected()) return weight;
  const float difficulty = Difficulty();
  // Weights above 0.5 are only lowered and the others only raised. At difficulty 0.5 a weight of
  // 0.8 has a spread of 0.8 * 0.75 = 0.6 and ends in 0.2..0.8, while 0.2 has 0.375 and ends in
  // 0.2..0.575.
  const float spread = Lerp(std::fmax(weight, 0.5f), 0, difficulty * difficulty);
  return Clamp01(weight + Random::Shared().Range(0.0f, weight > 0.5f ? -spread : spread));
}

void UtilityAIState::ApplyBoost() {
  CarBoostInputManager& boost = _car.BoostManager();
  const float difficulty = Difficulty();
  // The chance is the square of the difficulty, drawn anew in each call: 0.5 boosts in about a
  // quarter of them.
  if ((boost.CanActivateCapacity() || boost.CanActivateMinigame()) &&
      Random::Shared().Value() <= difficulty * difficulty)
    boost.Apply(1);
}

void UtilityAIState::ProcessAttack() {
  const float difficulty = Difficulty();
  if (!_car.BoostManager().CanActivateCapacity() || !IsAttackEnabled() ||
      Random::Shared().Value() > difficulty * difficulty)
    return;
  const SceneObject& own = _car.Object();
  const Vec3 position = own.Position(), forward = own.Forward(), right = own.Right();
  // Takes the first car in list order that fits, not the nearest. The bot's own car is in the list
  // too, but is 0 ahead and so falls to the lower limit of 2.
  for (const CarController* other : CarController::Instances()) {
    if (IsTeammate(*other) || other->NetworkProcessor().Boost_HaveAcceleration()) continue;
    const Vec3 offset = other->Object().Position() - position;
    const float ahead = Dot(offset, forward);
    if (ahead < 2 || ahead > 7 || std::fabs(Dot(offset, right)) > 1) continue;
    _car.BoostManager().Apply(1);
    return;
  }
}

bool UtilityAIState::ValidateProcessingPeriod() {
  // A counter of 3 refuses three calls and lets the fourth through.
  if (_currentProcessingStep-- > 0) return false;
  const float period = static_cast<float>(ProcessingPeriod());
  // A weak bot reacts later: with a period of 10 and difficulty 0.5 the slack is 0..10, so the new
  // counter lies in 10..20.
  const float slack = Random::Shared().Range(0.0f, Lerp(2 * period, 0, Difficulty()));
  _currentProcessingStep = ProcessingPeriod() + RoundToInt(slack);
  return true;
}

int8_t UtilityAIState::ToStrafe(float steering) { return ToInteger<int8_t>(Clamp(steering, -1, 1) * 100); }

void UtilityAIState::Steer(float steering) { _strafeValueCached = ToStrafe(steering); }

void UtilityAIState::ApplyCachedInput(bool isBusy) {
  const float wanted = _strafeValueCached;
  // The floor of 20 makes a bot waver even when it wants to go straight: at difficulty 0.5 a
  // wanted 0 gets noise of up to 10 either way, and 60 gets up to 30.
  const float noise = Lerp(std::fmax(std::fabs(wanted), 20), 0, Difficulty());
  const auto strafe = ToInteger<int8_t>(Clamp(wanted + Random::Shared().Range(-noise, noise), -100, 100));
  // A strafe of exactly 0 counts as letting go, just as being idle does.
  if (isBusy && strafe != 0)
    _car.ClientInput().strafeValue = strafe;
  else
    _car.ClientInput().onRelease = true;
}

RoadPositionStatic::Sample UtilityAIState::PredictRoad(const CarController& car, int ticks) const {
  const CarNetworkProcessor& own = _car.NetworkProcessor();
  // At 30 m/s, 10 ticks of 0.02 s give 6 m.
  const float distance = Time::Step() * static_cast<float>(ticks) * _car.CurrentSpeedMs();
  return RoadPositionStatic::TraceExperimental2(
      car.RoadState(), distance, 0, Quat::LookAlong(own.CarPhysics_Forward(), own.CarPhysics_Up()));
}

UtilityAIState::View UtilityAIState::LookAhead() const {
  if (!UNetwork::IsConnected()) {
    const SceneObject& own = _car.Object();
    return {own.Position(), own.Forward(), own.Right(), own.Up()};
  }
  const CarNetworkProcessor& own = _car.NetworkProcessor();
  // Only the position is predicted. The axes are those of the present, so in a bend they do not
  // yet follow the road there.
  return {PredictRoad(_car, UNetwork::serverTickOffsetAI).position, own.CarPhysics_Forward(),
          own.CarPhysics_Right(), own.CarPhysics_Up()};
}

}  // namespace zr
