/*
 * Feeds the time a player has left through a curve into the wireframe effect, frame by frame. Each
 * controller turns itself off at the start unless the race is of its type; otherwise it picks the
 * figure that counts as time left, smooths it with a filter and hands it to the shared Show, which
 * switches the effect on and sets its transition.
 */
#include "graphics/wireframe/wireframe_race_controllers.h"

#include "platform/core/hardware.h"
#include "platform/core/time.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/gates/gate_score.h"
#include "race/session/modes/last_standing_mode_manager.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_score_manager.h"
#include "rendering/wireframe/wireframe_post_effect.h"

namespace zr {

template struct Registered<WireframeGatesRaceController>;
template struct Registered<WireframeLastStandingRaceController>;

void WireframeRaceController::Show(float secondsLeft) const {
  wireframe->SetEnabled(true);
  wireframe->transition = wireframeByTimeLast.Evaluate(secondsLeft);
  wireframe->queue = wireframeQueue;
}

void WireframeRaceController::Describe(FieldTable& table) {
  using C = WireframeRaceController;
  table.Field("wireframe", &C::wireframe).Field("WireframeByTimeLast", &C::wireframeByTimeLast);
  table.Field("WireframeQueue", &C::wireframeQueue);
}

void WireframeGatesRaceController::OnEnabled() {
  if (turnOffOnAndroid && Hardware::isAndroid) SetEnabled(false);
}

void WireframeGatesRaceController::OnStarted() {
  if (!GateScore::IsGateTime()) SetEnabled(false);
}

void WireframeGatesRaceController::OnFrame() {
  if (!wireframe || RaceEndController::RaceTime() < 0) return;
  // In the single race the race timer counts; in other gate races it is the first team's time.
  const bool isSingle = RaceEndController::GetRaceType() == schema::TRaceGoalType::GateTimeCup_Single;
  _filter.desired = isSingle ? RaceEndController::Instance()->Timer().TimeLeft()
                             : RaceScoreManager::Instance()->Team1Time();
  _filter.Apply(Time::Delta());
  Show(_filter.current);
}

void WireframeLastStandingRaceController::OnStarted() {
  if (RaceEndController::GetRaceType() != schema::TRaceGoalType::LastCoilerStandingGates) SetEnabled(false);
}

void WireframeLastStandingRaceController::OnFrame() {
  constexpr float leaderTime = 10000;  // seconds
  const Ref<LastStandingModeManager> mode = LastStandingModeManager::Instance();
  if (!wireframe || !mode) return;
  // The leader bypasses the filter and Show: the curve is read at 10000 seconds, the effect isn't
  // switched on here, and the filter keeps its last value for when the player drops back.
  if (mode->PlayerPosition() == 1) {
    wireframe->transition = wireframeByTimeLast.Evaluate(leaderTime);
    return;
  }
  if (RaceEndController::RaceTime() < 0) return;
  // Expulsion in 4 s makes the filter head from 10 towards 4; without that threat it heads back to
  // 10, and to 0 once the player's race has ended.
  const float timeLeft = mode->PlayerIsAboutToGetExpulsed() ? mode->TimeToExpulsion() : safeTime;
  _timeLeftFilt.desired = PlayerContext::Player().isRaceEnded ? 0 : timeLeft;
  _timeLeftFilt.Apply(Time::Delta());
  Show(_timeLeftFilt.current);
}

}  // namespace zr
