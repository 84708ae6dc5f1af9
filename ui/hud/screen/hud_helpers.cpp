/*
 * Answers small questions that HUD widgets share: what kind of race is running, where a racer
 * stands, and how times and colours read as text. Most answers are computed afresh from the race
 * and meta managers on each call, so nothing is cached here. HUDRaceFilter uses the same race
 * state to switch its object off in races it isn't meant for.
 */
#include "ui/hud/screen/hud_helpers.h"

#include <algorithm>

#include "foundation/localization/numbers.h"
#include "foundation/text/text.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/campaign/active_campaign_race.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/daily_challenge_table.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/events/active_game_event.h"
#include "meta/events/game_events_manager.h"
#include "platform/core/format.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/definitions/race_goal.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/standings/race_leader_board.h"

namespace zr {

template struct Registered<HUDRaceFilter>;

bool IsKnockoutRace() { return RaceEndController::GetRaceType() == GoalType::LastCoilerStandingGates; }

int KnockoutPlaceOf(const Participant& racer) {
  const RaceScoreManager& scores = *RaceScoreManager::Instance();
  const auto* own = scores.GetStanding(racer);
  if (!own) return -1;
  // Counts the racer too, so the best possible place is 1. With scores 50, 40, 40 and 30, both
  // racers with 40 get place 3.
  return int(std::ranges::count_if(scores.Standings(),
                                   [own](const auto& other) { return other.score >= own->score; }));
}

bool IsPositionGoal(GoalType type) { return IsOneOf(type, GoalType::FinishFirst, GoalType::FinishTopNth); }

bool IsCarAlive(Ref<CarController> car) { return car && car->Destructible()->IsAlive(); }

bool IsPlayersTeam(int team) { return team == PlayerContext::Player().team; }

bool DoRectsMeet(const Rect& a, const Rect& b) {
  // The comparisons are strict, so rectangles that merely share an edge don't meet: 0 to 10 and 10
  // to 20 are apart.
  return a.x < b.Right() && b.x < a.Right() && a.y < b.Top() && b.y < a.Top();
}

float CoveredPercent(const Participant& racer) {
  // The rank is checked first, so the current board is used just for a racer who has a position.
  return RaceLeaderBoard::PositionOf(racer) > 0 ? RaceLeaderBoard::Current()->GetTotalDistancePercent(racer)
                                                : 0;
}

bool IsTutorialIntro() {
  return IsOneOf(Tutorial().CurrentStep(), TutorialStepName::Step1PrepareRace, TutorialStepName::Step1Intro);
}

std::shared_ptr<ActiveGameEvent> RunningEvent() {
  if (const auto weekly = WeeklyChallengeManager::Instance(); weekly && weekly->IsRaceActive())
    return weekly->StartedRace();
  return GameEventsManager::Instance() ? GameEventsManager::Instance()->CurrentEvent() : nullptr;
}

std::shared_ptr<ActiveCampaignRace> RunningCampaignRace() {
  return CampaignManager::Instance() ? CampaignManager::Instance()->CurrentRace() : nullptr;
}

const RaceGoal* RunningDailyChallengeGoal() {
  const auto daily = DailyChallengeManager::Instance();
  const auto race = daily ? daily->CurrentRace() : nullptr;
  // Points into the race's goal and passes on no ownership, so use it while that race lasts.
  return race && race->Goal() ? &race->Goal()->raceGoal : nullptr;
}

static std::string MillisecondsText(int total) {
  // 75250 gives 1 minute, 15 seconds and 250, so 01:15.250. The minutes wrap at 60, so one hour
  // more gives the same text.
  return LocalizeNumber(Get2Digits(total / 60'000 % 60) + ":" + Get2Digits(total / 1000 % 60) + "." +
                        Get3Digits(total % 1000));
}

std::string ClockText(float seconds) {
  // 75.2506 seconds read 01:15.251 here, but 01:15.250 in GoalTimeText.
  return MillisecondsText(ToInteger<int>(std::round(seconds * 1000.0)));
}

std::string GoalTimeText(float seconds) { return MillisecondsText(ToInt(seconds * 1000)); }

std::string HexColor(const Color& color) {
  std::string text;
  for (const float channel : {color.r, color.g, color.b}) {
    // Clamping keeps the value within 0 to 255, which two hex digits can hold. A channel of 0.2
    // becomes 51, that is 3 and 3, so 33; a value of 10 keeps its leading zero as 0A.
    const int value = RoundToInt(Clamp01(channel) * 255);
    text += Format("{0:X}{1:X}", value / 16, value % 16);
  }
  return text;
}

Tween BlinkAlpha(const Living* owner, float& alpha, float secondsPerFade) {
  // The tween writes through a reference, so alpha must live as long as the owner it is tied to. A
  // full cycle takes twice secondsPerFade.
  return Tween::Run(owner, 0.0f, 1.0f, secondsPerFade, [&alpha](float value) { alpha = value; })
      .SetLoops(-1, true);
}

void HUDRaceFilter::OnEnabled() {
  // Both lists must admit the race. With modes holding League and goals empty, the object stays on
  // in league races of any goal.
  const auto admits = [](const auto& list, auto value) {
    return list.empty() || std::ranges::count(list, value) > 0;
  };
  if (!admits(modes, RaceEndController::CurrentMode()) || !admits(goals, RaceEndController::GetRaceType()))
    Object().SetActive(false);
}

void HUDRaceFilter::Describe(FieldTable& table) {
  table.Field("modes", &HUDRaceFilter::modes);
  table.Field("goals", &HUDRaceFilter::goals);
}

}  // namespace zr
