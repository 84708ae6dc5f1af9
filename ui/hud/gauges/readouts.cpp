/*
 * Fills small HUD labels and gauges with the player's progress, finds, points, place and score.
 * Some components subscribe in OnStarted and rewrite their text when an event fires; others poll
 * in OnFrame, two of them behind a timer that limits how often the text is rebuilt. Several switch
 * their own object off in races where their value has no meaning. The gauge is passive and shows
 * what its caller passes in.
 */
#include "ui/hud/gauges/readouts.h"

#include "foundation/localization/numbers.h"
#include "foundation/settings/race_stats_type.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/modes/last_standing_mode_manager.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/standings/race_leader_board.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<HUDRaceDistance>;
template struct Registered<HUDFounds>;
template struct Registered<HUDPlayerPoints>;
template struct Registered<HUDPlayerPosition>;
template struct Registered<HUDScoreV2>;
template struct Registered<HUDImageFromToFeel>;
template struct Registered<HUDLastStandingDebug>;
template struct Registered<CarManeuverStatus>;
template struct Registered<HUDFpsCounter>;
template struct Registered<CarDebugStatus>;

void HUDRaceDistance::OnStarted() {
  // The early return also skips the subscription, so a hidden label doesn't react to the finish.
  if (Race::IsLeague() || RaceEndController::GetRaceType() == GoalType::AirTrial)
    return Object().SetActive(false);
  // The finish writes the full share at once, without waiting for the next sample.
  RaceEndController::onParticipantReachedFinish.Add(this, [this](Participant& participant) {
    if (PlayerContext::IsPlayer(participant)) distanceLabel->text = LocalizeNumber("100%");
  });
}

void HUDRaceDistance::OnFrame() {
  // Time adds up over frames and restarts from 0, so the real interval is rounded up to whole
  // frames: with frames of 0.04 s and a delay of 0.1 s, a sample is taken on every third frame,
  // each 0.12 s.
  if ((_timer += Time::Delta()) <= sampleDelay) return;
  _timer = 0;
  distanceLabel->text = LocalizeNumber(Format("{0}%", ToInt(CoveredPercent(PlayerContext::Player()))));
}

void HUDFounds::OnStarted() {
  // The event reports only later changes, so the amounts held at the start have to be painted
  // here.
  Repaint();
  PlayerContext::onFoundsChange.Add(this, &HUDFounds::Repaint);
}

void HUDFounds::Repaint() const {
  coins->text = std::to_string(PlayerContext::Coins());
  cups->text = std::to_string(PlayerContext::Cups());
}

void HUDPlayerPoints::OnStarted() {
  pointsLabel->text = std::to_string(0);
  RaceScoreManager::Instance()->onStandingsRecalculate.Add(this, [this] {
    pointsLabel->text = std::to_string(RaceScoreManager::Instance()->GetScore(PlayerContext::PlayerId()));
  });
}

void HUDPlayerPosition::OnStarted() {
  // Both labels stay blank until the first recalculation, since no place is known before it.
  positionLabel->text = postfixLabel->text = "";
  RaceScoreManager::Instance()->onStandingsRecalculate.Add(this, [this] {
    const int place = RaceScoreManager::Instance()->GetPosition(PlayerContext::PlayerId());
    positionLabel->text = std::to_string(place);
    postfixLabel->text = RaceEndUtils::GetPlacePostfix(place);
  });
}

void HUDScoreV2::OnStarted() {
  Object().SetActive(RaceEndController::IsPointCollectingRace() || RaceEndController::IsCarDestroyingRace() ||
                     RaceEndController::GetRaceType() == GoalType::DriftTrial || Race::IsLeague());
}

void HUDScoreV2::OnFrame() {
  if ((_timer += Time::Delta()) <= updateDelay) return;
  _timer = 0;
  // The score has three sources. In a league's gate time cup it is a time: 1234 hundredths become
  // 12.34 before the number is localized, and the cast to float keeps the fraction that an integer
  // division would drop.
  if (Race::IsLeague() && RaceEndController::GetRaceType() == GoalType::GateTimeCup_MP) {
    constexpr RaceStatsType gateTime[] = {RaceStatsType::GateTime};  // hundredths of a second
    const int hundredths = RaceScoreManager::AggregateStats(PlayerContext::PlayerId(), gateTime);
    scoreLabel->text = LocalizeNumber(Format("{0} s", float(hundredths) / 100));
  } else if (IsKnockoutRace()) {
    scoreLabel->text =
        std::to_string(RaceScoreManager::Instance()->GetParticipantScore(PlayerContext::Player()));
  } else {
    scoreLabel->text = std::to_string(RaceEndController::Instance()->PlayerScore());
  }
}

// The mask cuts the gauge off at the upper value, and the image, filling from the other end,
// leaves out the part below the lower one. With the default limits, from 0.2 and to 0.7 give a
// mask fill of 0.7 and an image fill of 0.8, so the stretch between 0.2 and 0.7 is seen. Nothing
// is clamped here, so callers should keep both values between 0 and 1.
void HUDImageFromToFeel::SetFeelNormalized(float from, float to) const {
  mask->fillAmount = LerpUnclamped(maskMinFeel, maskMaxFeel, to);
  image->fillAmount = 1 - LerpUnclamped(imageMinFeel, imageMaxFeel, from);
}

void HUDLastStandingDebug::OnEnabled() {
  Object().SetActive(Race::IsLeague() && IsKnockoutRace() && !RaceEndController::IsTeamRace());
}

void HUDLastStandingDebug::OnFrame() {
  const Ref<LastStandingModeManager> knockout = LastStandingModeManager::Instance();
  if (!knockout) return;
  // This assignment drops the previous frame's text; the rows below are appended to it.
  txt->text = Format("{0:N2}s\n", knockout->TimeToExpulsion());
  // The ended race is tested first, so the player's own row also changes to "expulsed". Names are
  // escaped so that markup in them shows as plain text.
  for (const auto& [racer, score] : RaceScoreManager::Instance()->Standings())
    txt->text += Format("{0}\t{1}\n", score,
                        racer->isRaceEnded                ? "expulsed"
                        : PlayerContext::IsPlayer(*racer) ? "player"
                                                          : EscapeRichText(racer->name));
}

void HUDRaceDistance::Describe(FieldTable& table) {
  table.Field("sampleDelay", &HUDRaceDistance::sampleDelay);
  table.Field("distanceLabel", &HUDRaceDistance::distanceLabel);
}

void HUDFounds::Describe(FieldTable& table) {
  table.Field("coins", &HUDFounds::coins);
  table.Field("cups", &HUDFounds::cups);
}

void HUDPlayerPoints::Describe(FieldTable& table) {
  table.Field("pointsLabel", &HUDPlayerPoints::pointsLabel);
}

void HUDPlayerPosition::Describe(FieldTable& table) {
  table.Field("positionLabel", &HUDPlayerPosition::positionLabel);
  table.Field("postfixLabel", &HUDPlayerPosition::postfixLabel);
}

void HUDScoreV2::Describe(FieldTable& table) {
  table.Field("scoreLabel", &HUDScoreV2::scoreLabel);
  table.Field("updateDelay", &HUDScoreV2::updateDelay);
}

void HUDImageFromToFeel::Describe(FieldTable& table) {
  table.Field("mask", &HUDImageFromToFeel::mask);
  table.Field("image", &HUDImageFromToFeel::image);
  table.Field("maskMinFeel", &HUDImageFromToFeel::maskMinFeel);
  table.Field("maskMaxFeel", &HUDImageFromToFeel::maskMaxFeel);
  table.Field("imageMinFeel", &HUDImageFromToFeel::imageMinFeel);
  table.Field("imageMaxFeel", &HUDImageFromToFeel::imageMaxFeel);
}

void HUDLastStandingDebug::Describe(FieldTable& table) { table.Field("txt", &HUDLastStandingDebug::txt); }

}  // namespace zr
