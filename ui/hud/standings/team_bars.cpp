/*
 * Shows how the two teams of a race compare, in two independent panels that read points or clocks
 * from RaceScoreManager and the goal or time limit from RaceEndController. The V2 panel turns a
 * team's value into a share of the whole and hands it to a bar item, which must be initialised
 * first and then eases towards that share in its own frames. The other panel fixes its kind of
 * race at the start, samples points at intervals and eases its images itself. Blinking follows the
 * manager's critical-state event, except for the V2 clocks, which derive it from the seconds left.
 */
#include "ui/hud/standings/team_bars.h"

#include "foundation/localization/localization.h"
#include "foundation/localization/numbers.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/text/text.h"
#include "meta/timers/timer_manager.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/rectangle.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "platform/core/log.h"
#include "race/session/definitions/race_event.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scoring/race_score_manager.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<HudMultipplayerBarItem>;
template struct Registered<HUDMultiplayerBarV2>;
template struct Registered<HUDMultiplayerBar>;

// A whole of zero or less gives 0, which avoids the division and leaves the bar empty, as in a
// race without a time limit. 45 of 60 gives 0.75, and 70 of 60 is held at 1.
static float TeamShare(float value, float whole) { return whole > 0 ? Clamp01(value / whole) : 0; }

// Must run before the first SetValue, which uses the filter directly; OnFrame merely waits for it.
// The colour of fillIncrease is remembered here because OnFrame overwrites it from then on.
void HudMultipplayerBarItem::Init(Mode mode, float fill) {
  constexpr float integrationStep = 0.005f;  // seconds
  _mode = mode;
  _initialColorIncrease = fillIncrease->color;
  SetActiveSafe(fillIncrease, true);
  SetActiveSafe(flare, false);
  // A Right origin filled from the centre and a Left origin filled from the edge are reversed; the
  // other two pairings are not.
  fillCurent->fillReversed = fillIncrease->fillReversed =
      (origin == Origin::Right) == (mode == Mode::FromCenter);
  // The images and the filter start at the same fill, so nothing moves until a different value
  // arrives.
  fillCurent->fillAmount = fillIncrease->fillAmount = fill;
  _fillCurrentFilt.emplace(fill, tSpend, integrationStep);
}

// Sets only the target; OnFrame does the moving. It may be called in every frame, because an
// unchanged value touches neither the time constant nor the highlight. A rise switches to tAdd and
// restarts the highlight, a fall switches to tSpend.
void HudMultipplayerBarItem::SetValue(float value) {
  ExpFilter& filter = *_fillCurrentFilt;
  value = Clamp01(value);
  if (value < filter.desired && fillCurent->fillAmount <= filter.current) filter.SetT(tSpend);
  if (value > filter.desired) {
    filter.SetT(tAdd);
    _addTimer = addColorDuration;
  }
  filter.desired = value;
}

void HudMultipplayerBarItem::OnFrame() {
  if (!_fillCurrentFilt) return;
  _fillCurrentFilt->Apply(Time::Delta());
  // Has to come before the new fill is written, since UpdateFlare measures the change against the
  // fill drawn last.
  UpdateFlare(_fillCurrentFilt->current);
  fillCurent->fillAmount = _fillCurrentFilt->current;
  _addTimer = Clamp01(_addTimer - Time::Delta());
  // This image jumps to the target while fillCurent eases after it. After a gain from 0.4 to 0.6
  // the part between them stands out and shrinks as the current fill catches up.
  fillIncrease->fillAmount = _fillCurrentFilt->desired;
  // The highlight fades into the colour of the current fill. With a duration of 1, a timer at 0.75
  // still gives three quarters of the remembered colour, and 0 gives none.
  fillIncrease->color =
      Lerp(fillCurent->color, _initialColorIncrease, TeamShare(_addTimer, addColorDuration));
  // The clip is started again whenever it has ended. Switching the blinking off stops the
  // restarts, and a clip that is running plays to its end.
  if (_blink && !blinkAnim->IsPlaying()) blinkAnim->Play();
}

void HudMultipplayerBarItem::UpdateFlare(float value) const {
  // Changes of the fill in a frame.
  constexpr float resting = 0.000001f, hideBelow = 0.0001f, showAbove = 0.0002f;
  const float change = std::fabs(value - fillCurent->fillAmount);
  // From the edge, the gap between the two thresholds leaves the flare as it was, so that it
  // doesn't flicker when the change hovers around one limit. From the centre, a single tiny
  // threshold tells moving from resting.
  if (_mode == Mode::FromCenter)
    SetActiveSafe(flare, change > resting);
  else if (change < hideBelow || change > showAbove)
    SetActiveSafe(flare, change > showAbove);
  // The offset is measured from the origin. With a width of 200 and a value of 0.25, the flare
  // sits 50 away when filled from the centre and 150 away when filled from the edge, to the left
  // for a Right origin.
  const float outwards = origin == Origin::Right ? -1 : 1;
  flare->Area().anchoredPosition.x =
      outwards * fillCurent->Area().Size().x * (_mode == Mode::FromCenter ? value : 1 - value);
}

// --- HUDMultiplayerBarV2 ---

void HUDMultiplayerBarV2::OnCreated() {
  const GoalType goal = RaceEndController::GetRaceType();
  // Other goals have neither points nor clocks to show here, so the panel switches itself off
  // before anything is set up.
  if (!IsOneOf(goal, GoalType::GateCup_MP, GoalType::GateTimeCup_MP)) {
    LogError("Game mode {0} not supported by multiplayer bar", goal);
    return Object().SetActive(false);
  }
  const bool isByScore = goal == GoalType::GateCup_MP;
  SetActiveSafe(std::vector{timerBlue, timerOrange}, !isByScore);
  SetActiveSafe(std::vector{scoreBlue, scoreOrange}, isByScore);
  using enum HudMultipplayerBarItem::Mode;
  // Points fill up from nothing, while clocks start full and run down.
  for (const auto& bar : {barBlue, barOrange})
    bar->Init(isByScore ? FromEdge : FromCenter, isByScore ? 0 : 1);
  // Clocks need no subscription, as UpdateTimers decides about the blinking itself. The centre
  // text is fixed for points and is rewritten with the lead for clocks.
  if (!isByScore) return;
  txtCenter->text = Format(Localize(formatScore), RaceEndController::Goal()->need);
  txtCenter->color = {};
  RaceScoreManager::Instance()->onTeamScoreCriticalStateChanged.Add(this, &HUDMultiplayerBarV2::SetTeamBlink);
}

void HUDMultiplayerBarV2::SetTeamBlink(int team, bool blink) const {
  (team == 1 ? barBlue : barOrange)->SetBlink(blink);
}

void HUDMultiplayerBarV2::OnFrame() {
  constexpr float updateStep = 0.1f;  // seconds
  const RaceScoreManager& scores = *RaceScoreManager::Instance();
  const RaceEvent& race = *RaceEndController::TargetRaceEvent();
  const bool isByScore = race.goal.type == GoalType::GateCup_MP;
  const float blue = isByScore ? float(scores.GetTeamScore(1)) : scores.Team1Time();
  const float orange = isByScore ? float(scores.GetTeamScore(2)) : scores.Team2Time();
  const float whole = isByScore ? race.goal.need : race.timeLimitInSeconds;
  // The bars get their targets in each frame and stay smooth, while the texts below are rewritten
  // only every 0.1 seconds.
  barBlue->SetValue(TeamShare(blue, whole));
  barOrange->SetValue(TeamShare(orange, whole));
  if ((_updateTimer += Time::Delta()) < updateStep) return;
  _updateTimer = 0;
  // A team's time can drop below zero. TeamShare already clamps it for the bar, and here it is
  // clamped for the text.
  if (!isByScore) return UpdateTimers(std::max(blue, 0.0f), std::max(orange, 0.0f));
  scoreBlue->text = std::to_string(ToInt(blue));
  scoreOrange->text = std::to_string(ToInt(orange));
}

void HUDMultiplayerBarV2::UpdateTimers(float blue, float orange) const {
  constexpr float criticalSeconds = 10;
  // The sign is passed apart from the digits because a lead of -4 tenths has 0 whole seconds,
  // which can't carry a minus. The result is "-0.4s" in the default format.
  const auto text = [this](const char* sign, int tenths) {
    return LocalizeNumber(
        Format(Localize(formatTime), sign + GetDigits(tenths / 10), GetDigits(tenths % 10)));
  };
  // The lead is taken from the tenths that are shown, so it agrees with both clocks. 75.3 and 70.1
  // seconds give 753 - 701 = 52, shown as "+5.2s" in blue's colour.
  const int blueTenths = ToInt(blue * 10), orangeTenths = ToInt(orange * 10),
            lead = blueTenths - orangeTenths;
  timerBlue->text = text("", blueTenths);
  timerOrange->text = text("", orangeTenths);
  txtCenter->color = lead == 0 ? Color() : lead > 0 ? timerBlue->color : timerOrange->color;
  txtCenter->text =
      lead == 0 ? Format(Localize(formatCenterZeroTime), "0") : text(lead > 0 ? "+" : "-", std::abs(lead));
  const bool isCritical = std::min(blue, orange) < criticalSeconds;
  // On an exact tie below ten seconds neither team is behind, and the blinking stays as it was.
  // Otherwise only the team with less time blinks, and at ten seconds or more both stop.
  if (isCritical && blue == orange) return;
  SetTeamBlink(1, isCritical && blue < orange);
  SetTeamBlink(2, isCritical && orange < blue);
}

// --- HUDMultiplayerBar ---

static void KeepInState(Animator& animator, const std::string& state, bool isOn) {
  // Plays only on a change of state, since a call in each frame would restart the animation again
  // and again.
  if (const std::string wanted = isOn ? state : state + "_idle"; !animator.IsInState(wanted))
    animator.Play(wanted);
}

void HUDMultiplayerBar::OnStarted() {
  const GoalType goal = RaceEndController::GetRaceType();
  _kind = goal == GoalType::GateTimeCup_MP                         ? Kind::Time
          : IsOneOf(goal, GoalType::RaceCup_MP, GoalType::RaceCup) ? Kind::Place
                                                                   : Kind::Score;
  // A negative start postpones the first sample. With a startDelay of 1 and an updateDelay of 0.2
  // it comes after 1.2 seconds.
  _timer = -startDelay;
  for (Side* side : {&blue, &orange}) {
    SetActiveSafe(std::vector<Ref<Component>>{side->timeTeamLabel, side->timeTeamProgress},
                  _kind == Kind::Time);
    SetActiveSafe(std::vector<Ref<Component>>{side->teamLabel, side->teamProgress}, _kind != Kind::Time);
    side->teamLabel->text = _kind == Kind::Place ? Localize(side->teamText) : "0";
    // In a race cup orange's bar stays full, and only blue's share moves, starting at an even
    // half. For points both start empty.
    side->teamProgress->fillAmount = side->value = _kind != Kind::Place ? 0 : side == &blue ? 0.5f : 1;
  }
  SetActiveSafe(arrow, _kind != Kind::Time);
  SetActiveSafe(commonLabel, _kind == Kind::Score);
  commonLabel->text = ToText(RaceEndController::Goal()->need);
  RaceScoreManager::Instance()->onTeamScoreCriticalStateChanged.Add(
      this, [this](int team, bool isCritical) { (team == 1 ? blue : orange).blink = isCritical; });
  if (!RaceEndController::IsTeamRace()) Object().SetActive(false);
}

void HUDMultiplayerBar::OnFrame() {
  if (_kind == Kind::Time) {
    UpdateTimeSide(blue, "blue", RaceScoreManager::Instance()->Team1Time());
    return UpdateTimeSide(orange, "orange", RaceScoreManager::Instance()->Team2Time());
  }
  // Reached only for places and points; clocks are read afresh in each frame above.
  if ((_timer += Time::Delta()) > updateDelay) Sample();
  if (_kind == Kind::Score) {
    UpdateScoreSide(blue, "blue", orange);
    return UpdateScoreSide(orange, "orange", blue);
  }
  Follow(*blue.teamProgress, blue.value);
  // The arrow follows the drawn fill, not the target, so it stays on the bar's edge. Borders of
  // -100 and 100 with a fill of 0.25 give -100 + 50 = -50. The distance is added without its sign,
  // so x has to be the left end.
  arrow->anchoredPosition.x =
      arrowBorders.x + std::fabs((arrowBorders.x - arrowBorders.y) * blue.teamProgress->fillAmount);
}

void HUDMultiplayerBar::Sample() {
  _timer = 0;
  const int first = RaceScoreManager::Instance()->GetTeamScore(1),
            second = RaceScoreManager::Instance()->GetTeamScore(2);
  if (_kind == Kind::Place) {
    // Without any points the shares would be 0 / 0, so the bar stays in the middle. 30 against 10
    // points gives 0.75.
    blue.value = first + second < 1 ? 0.5f : float(first) / float(first + second);
    return;
  }
  for (const auto& [side, score] : {std::pair{&blue, first}, {&orange, second}}) {
    side->value = TeamShare(float(score), RaceEndController::Goal()->need) / 2;  // each has half of the bar
    side->teamLabel->text = std::to_string(score);
  }
}

void HUDMultiplayerBar::Follow(Image& image, float value) const {
  // Covers a part of the remaining gap in each frame: with lerp at 5 and a frame of 0.02 seconds,
  // a tenth of it.
  image.fillAmount = Lerp(image.fillAmount, Clamp01(value), Time::Delta() * lerp);
}

void HUDMultiplayerBar::UpdateTimeSide(const Side& side, const std::string& color, float seconds) const {
  side.timeTeamLabel->text =
      TimerManager::GetTimeString(std::max(seconds, 0.0f), TimerManager::ViewType::Min);
  Follow(*side.timeTeamProgress,
         TeamShare(seconds, RaceEndController::TargetRaceEvent()->timeLimitInSeconds));
  KeepInState(*side.barGateBlink, "gate_fill_" + color, side.blink);
}

void HUDMultiplayerBar::UpdateScoreSide(const Side& side, const std::string& color, const Side& other) const {
  constexpr float flareGap = 0.005f;
  Follow(*side.teamProgress, side.value);
  // Doubling undoes the halving in Sample, so a team that has reached its goal passes 1.
  side.barAddBlink->Play("flare_" + color, side.teamProgress->fillAmount * 2);
  if (side.teamBarFlare)
    side.teamBarFlare->SetEnabled(std::fabs(side.teamProgress->fillAmount - side.value) > flareGap);
  // A team that is behind doesn't blink even when its own state is critical; on equal points both
  // may.
  const bool blinks = side.blink && side.value >= other.value;
  KeepInState(*side.barGateBlink, "gate_fill_" + color, blinks);
  KeepInState(*side.barBlink, "bar_" + color + "_back", blinks);
}

void HudMultipplayerBarItem::Describe(FieldTable& table) {
  table.Field("fillCurent", &HudMultipplayerBarItem::fillCurent);
  table.Field("fillIncrease", &HudMultipplayerBarItem::fillIncrease);
  table.Field("flare", &HudMultipplayerBarItem::flare);
  table.Field("origin", &HudMultipplayerBarItem::origin);
  table.Field("blinkAnim", &HudMultipplayerBarItem::blinkAnim);
  table.Field("tSpend", &HudMultipplayerBarItem::tSpend);
  table.Field("tAdd", &HudMultipplayerBarItem::tAdd);
  table.Field("addColorDuration", &HudMultipplayerBarItem::addColorDuration);
}

void HUDMultiplayerBarV2::Describe(FieldTable& table) {
  table.Field("txtCenter", &HUDMultiplayerBarV2::txtCenter);
  table.Field("timerBlue", &HUDMultiplayerBarV2::timerBlue);
  table.Field("scoreBlue", &HUDMultiplayerBarV2::scoreBlue);
  table.Field("timerOrange", &HUDMultiplayerBarV2::timerOrange);
  table.Field("scoreOrange", &HUDMultiplayerBarV2::scoreOrange);
  table.Field("barBlue", &HUDMultiplayerBarV2::barBlue);
  table.Field("barOrange", &HUDMultiplayerBarV2::barOrange);
  table.Field("formatScore", &HUDMultiplayerBarV2::formatScore);
  table.Field("formatTime", &HUDMultiplayerBarV2::formatTime);
  table.Field("formatCenterZeroTime", &HUDMultiplayerBarV2::formatCenterZeroTime);
}

// Only what is set up in advance is listed. value and blink belong to the running race and are
// written by OnStarted, Sample and the critical-state event.
void HUDMultiplayerBar::Side::Describe(FieldTable& table) {
  table.Field("teamProgress", &Side::teamProgress);
  table.Field("timeTeamProgress", &Side::timeTeamProgress);
  table.Field("teamLabel", &Side::teamLabel);
  table.Field("timeTeamLabel", &Side::timeTeamLabel);
  table.Field("teamText", &Side::teamText);
  table.Field("barBlink", &Side::barBlink);
  table.Field("barAddBlink", &Side::barAddBlink);
  table.Field("barGateBlink", &Side::barGateBlink);
  table.Field("teamBarFlare", &Side::teamBarFlare);
}

void HUDMultiplayerBar::Describe(FieldTable& table) {
  table.Field("blue", &HUDMultiplayerBar::blue);
  table.Field("orange", &HUDMultiplayerBar::orange);
  table.Field("arrow", &HUDMultiplayerBar::arrow);
  table.Field("arrowBorders", &HUDMultiplayerBar::arrowBorders);
  table.Field("commonLabel", &HUDMultiplayerBar::commonLabel);
  table.Field("updateDelay", &HUDMultiplayerBar::updateDelay);
  table.Field("startDelay", &HUDMultiplayerBar::startDelay);
  table.Field("lerp", &HUDMultiplayerBar::lerp);
}

}  // namespace zr
