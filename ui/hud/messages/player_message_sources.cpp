/*
 * Filters race events and passes the chosen ones to RegisterNotification. Listeners on the race
 * itself are added once, while those on a car move with FollowCar whenever the player's car
 * changes. The handlers look at the stat type and the race goal, and they also choose the delta: a
 * zero makes the message show its text without an amount and count repeats instead.
 */
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_stats_type.h"
#include "foundation/settings/score_settings.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_drift_manager.h"
#include "race/car/processor/drift_bonus_data.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_score_manager.h"
#include "ui/hud/messages/player_messages.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

// Which events of the race become messages for the player.

void HUDPlayerMessages::AddListeners(GoalType goal) {
  RaceEventsMediator& bus = *RaceEventsMediator::Instance();
  bus.onPlayerScoreChange.Add(this, &HUDPlayerMessages::OnScoreChange);
  bus.onPlayerStatUpdateInProgress.Add(
      this, [this](int delta, RaceStatsType type, const auto& text, const auto& textSingle) {
        // These two stats are reported while they are still growing. OnScoreChange drops the same
        // two, so adding a type here means dropping it there too, or it would be registered twice.
        if (IsOneOf(type, RaceStatsType::DriftScore, RaceStatsType::JumpDuration))
          RegisterNotification(delta, text, textSingle, type);
      });
  bus.onPlayerStatistTakeDown.Add(this,
                                  [this](int, RaceStatsType type, const auto& text, const auto& textSingle) {
                                    if (type == RaceStatsType::StatistTakedown)
                                      RegisterNotification(0, text, textSingle, type);
                                  });
  // The goal is checked only once, when the listeners are added, whereas OnScoreChange asks for it
  // again at each event.
  if (IsOneOf(goal, GoalType::ScoreTrial, GoalType::ScoreCompetition))
    bus.onObstacleHitChain.Add(this, [this](Participant& participant, int hits) {
      if (!participant.isBot)
        RegisterNotification(RaceScoreManager::ObstacleHitChainScoreFormula(hits),
                             GameplaySettings::Score().obstaclesHitChainText, "", RaceStatsType::Score);
    });
  // This event belongs to the class and not to one car, so the handler has to compare the car with
  // the followed one before it lets go.
  CarController::onCarDisabled.Add(this, [this](CarController& car) {
    if (_cachedCarController.Get() == &car) FollowCar(nullptr);
  });
  FollowCar(PlayerContext::Car());
}

void HUDPlayerMessages::FollowCar(Ref<CarController> car) {
  // HUDPlayerMessages::OnFrame calls this every time it runs. Without the early return each call
  // would remove and add the same handlers again.
  if (car == _cachedCarController) return;
  // The old car's handlers go before the new car's are added, so only one car at a time feeds the
  // queue. A null car just ends the following.
  if (const Ref<CarController> old = std::exchange(_cachedCarController, car)) {
    old->BoostManager().onActivate.Remove(this, &HUDPlayerMessages::OnBoostActivated);
    old->DriftBonusManager().onPlayerDriftStop.Remove(this, &HUDPlayerMessages::OnDriftStop);
    old->DriftBonusManager().onPlayerTooLongDrift.Remove(this, &HUDPlayerMessages::OnTooLongDrift);
  }
  if (!car) return;
  car->BoostManager().onActivate.Add(this, &HUDPlayerMessages::OnBoostActivated);
  car->DriftBonusManager().onPlayerDriftStop.Add(this, &HUDPlayerMessages::OnDriftStop);
  car->DriftBonusManager().onPlayerTooLongDrift.Add(this, &HUDPlayerMessages::OnTooLongDrift);
}

void HUDPlayerMessages::OnScoreChange(int delta, RaceStatsType type, const std::string& text,
                                      const std::string& textSingle) {
  // Nitro messages are let through before the goal is looked at, so they appear with their delta
  // in every kind of race.
  if (IsOneOf(type, RaceStatsType::TripleNitro, RaceStatsType::NitroFlash))
    return RegisterNotification(delta, text, textSingle, type);
  if (IsOneOf(type, RaceStatsType::JumpDuration, RaceStatsType::DriftScore)) return;  // told while they grow
  const GoalType goal = RaceEndController::GetRaceType();
  // Points mean nothing for the result in a race for places, so the delta is replaced by 0 and
  // only the text is shown.
  if (IsPositionGoal(goal) || goal == GoalType::RaceCup) {
    // The banner names whom the player took down.
    if (type != RaceStatsType::Takedown) RegisterNotification(0, text, textSingle, type);
    return;
  }
  // Score goals accept all types that get this far, while a gate goal accepts only its own stat.
  // GateTime in a GateCup_MP race, for example, is dropped.
  if (IsOneOf(goal, GoalType::ScoreTrial, GoalType::ScoreCompetition) ||
      (goal == GoalType::GateCup_MP && type == RaceStatsType::GateScore) ||
      (IsOneOf(goal, GoalType::GateTimeCup_MP, GoalType::GateTimeCup_Single) &&
       type == RaceStatsType::GateTime))
    RegisterNotification(delta, text, textSingle, type);
}

void HUDPlayerMessages::RegisterStat(RaceStatsType type) {
  const ScoreSettings::ScoreStatData& stat = GameplaySettings::Score().GetScoreStatData(type);
  RegisterNotification(0, stat.text, stat.textSingle, type);
}

void HUDPlayerMessages::OnDriftStop(const DriftBonusData* bonus, int score) {
  if (!bonus) return;
  const std::string& text = bonus->presentationData.notificationText;
  // In a DriftTrial a score of 250 is passed on as 250 and reads "+250"; under other goals it
  // becomes 0 and the bonus text stands alone.
  RegisterNotification(RaceEndController::GetRaceType() == GoalType::DriftTrial ? score : 0, text, text,
                       RaceStatsType::DriftScore);
}

void HUDPlayerMessages::OnTooLongDrift() {
  RegisterNotification(0, driftTooLongText, driftTooLongText, RaceStatsType::DriftFail);
}

void HUDPlayerMessages::OnBoostActivated(CarController& car) {
  if (car.BoostManager().BoostMode() == CarBoostInputManager::Mode::Triple)
    RegisterStat(RaceStatsType::TripleNitro);
}

}  // namespace zr
