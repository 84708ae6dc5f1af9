/*
 * Computes, on each step, an acceleration for every living opponent from its signed distance to
 * the player's car. The first controller is stateless: it rebuilds its results from a curve each
 * time. The second keeps one PID record per opponent, so records have to be dropped and added to
 * match the living cars before they are processed. Both share the distance function and the
 * opponent filter, but pass the two cars in opposite order, which flips the sign.
 */
#include "race/car/ai/follow_player_speed_controller.h"

#include <algorithm>
#include <cmath>

#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/standings/race_leader_board.h"

namespace zr {

template struct Registered<FollowPlayerSpeedController>;
template struct Registered<FollowPlayerSpeedControllerV2>;

float GetStandingDistance(const CarController& from, const CarController& to) {
  auto standing = [](const CarController& car) {
    return car.Player() ? RaceLeaderBoard::PositionOf(*car.Player()) : 0;
  };
  // A car without a participant counts as standing 0, the same as one that is in no standings.
  const int a = standing(from), b = standing(to);
  if (a == 0 || b == 0) return 0;
  const float distance = Distance(from.Object().Position(), to.Object().Position());
  // The smaller standing is ahead. Second against fifth at 30 metres gives 30, and with the
  // arguments swapped -30.
  return a < b ? distance : -distance;
}

static bool IsOpponent(const CarController& car) {
  // A car without any participant passes this test and then gets distance 0; one without a
  // destructible doesn't pass.
  return PlayerContext::Car().Get() != &car && !(car.Player() && car.Player()->isNotPlayable) &&
         car.Destructible() && car.Destructible()->IsAlive();
}

void FollowPlayerSpeedController::Describe(FieldTable& table) {
  table.Field("accelOverDistance", &FollowPlayerSpeedController::_accelOverDistance);
}

void FollowPlayerSpeedController::OnStep() {
  // Cleared before the early return, so that results of an earlier step don't linger when the
  // player stops, dies or goes online.
  _results.clear();
  const Ref<CarController> player = PlayerContext::Car();
  if (UNetwork::IsConnected() || !player || !player->Destructible()->IsAlive() ||
      player->CurrentSpeedMs() < 1)
    return;
  // The opponent comes first here, so the curve is read at positive metres when the opponent leads
  // the player.
  for (CarController* car : CarController::Instances())
    if (IsOpponent(*car))
      _results.push_back({*car, _accelOverDistance.Evaluate(GetStandingDistance(*car, *player))});
}

void FollowPlayerSpeedControllerV2::PidSettings::Describe(FieldTable& table) {
  table.Field("kP", &PidSettings::kP).Field("kI", &PidSettings::kI).Field("kD", &PidSettings::kD);
  table.Field("deadZone", &PidSettings::deadZone);
  table.Field("minAccel", &PidSettings::minAccel).Field("maxAccel", &PidSettings::maxAccel);
  table.Field("minOpponentSpeedKmh", &PidSettings::minOpponentSpeedKmh);
  table.Field("maxOpponentSpeedKmh", &PidSettings::maxOpponentSpeedKmh);
}

void FollowPlayerSpeedControllerV2::Describe(FieldTable& table) {
  table.Field("settings", &FollowPlayerSpeedControllerV2::_settings);
}

float FollowPlayerSpeedControllerV2::PidController::Process(const PidSettings& settings, float input,
                                                            float speedKmh, float dt) {
  // Added before the output is worked out, so the integral part already includes this step.
  sum += input * dt;
  // The exchange stores the new input and yields the old one. From 10 to 12 metres in 0.02 s the
  // change is 100 m/s. dt must not be zero.
  const float change = (input - std::exchange(previousInput, input)) / dt;
  const float output = Clamp(settings.kP * input + settings.kI * sum + settings.kD * change,
                             settings.minAccel, settings.maxAccel);
  // Comes after the output, so a reset of the sum shows only from the next step on.
  if (speedKmh >= settings.minOpponentSpeedKmh && speedKmh <= settings.maxOpponentSpeedKmh &&
      std::fabs(input) < settings.deadZone)
    sum = 0;
  return output;
}

void FollowPlayerSpeedControllerV2::OnStep() {
  if (UNetwork::IsConnected()) return;
  const Ref<CarController> player = PlayerContext::Car();
  if (!player) {
    // Without a player's car there is no distance to follow; the sums start from zero once there
    // is one again.
    _controllers.clear();
    return;
  }
  std::erase_if(_controllers, [](const PidController& controller) {
    return !controller.car || !controller.car->Destructible()->IsAlive();
  });
  // The current distance becomes previousInput, so the first change is 0. Starting from 0 instead,
  // a car 50 metres off would produce a huge derivative at once.
  for (CarController* car : CarController::Instances())
    if (IsOpponent(*car) &&
        std::ranges::find(_controllers, Ref(*car), &PidController::car) == _controllers.end())
      _controllers.push_back({*car, GetStandingDistance(*player, *car)});
  // The player comes first here: a positive input means that the opponent is behind and has to
  // speed up. With the default kP 0.05, 40 metres steady add 2 m/s².
  for (PidController& controller : _controllers)
    controller.Process(_settings, GetStandingDistance(*player, *controller.car),
                       controller.car->CurrentSpeedKmh(), Time::Step());
}

}  // namespace zr
