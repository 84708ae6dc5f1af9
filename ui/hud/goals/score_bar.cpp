/*
 * Shows the player's score against the race's goal as text, a two-part slider and marks that light
 * up at set percentages. When the bar is created it subscribes to the source that fits the race
 * type, wreck statistics for takedown races or score changes for score races, while coin pickups
 * arrive through OnCollectPowerUp. These routes meet in UpdateViewForScore, which writes the text
 * and hands the numbers to UpdateView for sliders and marks.
 */
#include "ui/hud/goals/score_bar.h"

#include "platform/animation/animator.h"
#include "platform/canvas/rectangle.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/slider.h"
#include "platform/core/format.h"
#include "race/gameplay/pickups/power_up_data.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/scoring/race_stats.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<HUDScoreLeftMarker>;
template struct Registered<HUDScoreLeft>;

void HUDScoreLeftMarker::Setup(int reward, Vec2 position) const {
  text->text = Format(reward > 0 ? "+{0}" : "{0}", reward);
  Get<AnchoredRect>()->anchoredPosition = position;
}

void HUDScoreLeftMarker::Activate(bool state, bool playAnimation) const {
  // With animation the flag follows the state both ways, so a mark can go dark again. Without it
  // only reaching the mark fires a trigger, and a false state changes nothing.
  if (playAnimation)
    anim->SetBool("Play", state);
  else if (state)
    anim->SetTrigger("CupReady");
}

void HUDScoreLeft::OnCreated() {
  // Has to be read before the first UpdateViewForScore below, which overwrites the label and with
  // it the placeholders.
  if (format.empty()) format = pointsText->text;
  const GoalType goal = RaceEndController::GetRaceType();
  if (IsOneOf(goal, GoalType::TakedownTrial, GoalType::TakedownCompetition))
    RaceStats::onStatsChange.Add(this, [this](const std::string& participantId, RaceStatsType type, int) {
      // The event only tells that the player wrecked a car; the number shown is fetched from the
      // score manager.
      if (type == RaceStatsType::DestroyCar && participantId == PlayerContext::PlayerId())
        UpdateViewForScore(RaceScoreManager::Instance()->GetParticipantScore(PlayerContext::Player()));
    });
  if (IsOneOf(goal, GoalType::ScoreTrial, GoalType::ScoreCompetition))
    RaceScoreManager::Instance()->onParticipantScoreChange.Add(this,
                                                               [this](Participant& participant, int score) {
                                                                 if (PlayerContext::IsPlayer(participant))
                                                                   UpdateViewForScore(score);
                                                               });
  UpdateViewForScore(0);
}

void HUDScoreLeft::UpdateViewForScore(int score) const {
  pointsText->text = Format(format, score, RaceEndController::ScoreGoal());
  UpdateView(score, 0, RaceEndController::ScoreGoal(), true);
}

void HUDScoreLeft::OnCollectPowerUp(Participant& participant, const PowerUpData& data) const {
  if (PlayerContext::IsPlayer(participant) && data.reward == PowerUpReward::Coin)
    UpdateViewForScore(RaceStats::GetValueByAllCars(participant.id, RaceStatsType::Coin));
}

void HUDScoreLeft::UpdateView(int count, int minimum, int maximum, bool playAnimation) const {
  // A minimum below 1 counts as reached, which fills the lower part and avoids dividing by zero.
  // With a minimum of 50 and a count of 20 it is filled to 0.4.
  sliderNegative->SetValue(minimum < 1 ? 1 : float(count) / float(minimum));
  sliderPositive->SetValue(InverseLerp(float(minimum), float(maximum), float(count)));
  for (const Ref<Slider>& slider : {sliderNegative, sliderPositive})
    slider->Object().Child(0).SetActive(slider->Value() > 0);
  // A mark lights at exactly its threshold: 30 percent of a maximum of 200 is reached at 60.
  for (const MarkData& mark : marks)
    mark.marker->Activate(float(count) >= float(mark.scorePercents * maximum) * 0.01f, playAnimation);
}

void HUDScoreLeftMarker::Describe(FieldTable& table) {
  table.Field("text", &HUDScoreLeftMarker::text);
  table.Field("anim", &HUDScoreLeftMarker::anim);
}

void HUDScoreLeft::MarkData::Describe(FieldTable& table) {
  table.Field("scorePercents", &MarkData::scorePercents);
  table.Field("marker", &MarkData::marker);
}

void HUDScoreLeft::Describe(FieldTable& table) {
  table.Field("pointsText", &HUDScoreLeft::pointsText);
  table.Field("sliderNegative", &HUDScoreLeft::sliderNegative);
  table.Field("sliderPositive", &HUDScoreLeft::sliderPositive);
  table.Field("marks", &HUDScoreLeft::marks);
  table.Field("format", &HUDScoreLeft::format);
}

}  // namespace zr
