/*
 * Shows places and scores in three separate forms: a competition table, a table of score
 * standings, and a single "place of total" readout. The two tables repaint on events and use a
 * PlacesToShow function to choose which places fit their lines, while the readout polls its source
 * in each frame. Places are counted from 1, but the standings are indexed from 0, so lookups
 * subtract one. Lines beyond the chosen places are hidden.
 */
#include "ui/hud/standings/standings.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/modes/competition.h"
#include "race/session/modes/competition_manager.h"
#include "race/session/modes/last_standing_mode_manager.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/standings/race_leader_board.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<HUDStandingsLine>;
template struct Registered<HUDStandings>;
template struct Registered<HUDStandingLineV2>;
template struct Registered<HUDStandingsV2>;
template struct Registered<HUDStandingLineV3>;

void HUDStandingsLine::Repaint(const Participant& participant, int placeNumber,
                               const std::string& scoreText) const {
  // The avatar is optional, and a racer without an icon id leaves the picture as it was.
  if (avatar && !participant.avatarIconId.empty())
    IconManager::GetHelmetIconAsync(participant.avatarIconId, avatar);
  score->text = scoreText;
  place->text = std::to_string(placeNumber);
  if (const Ref<Animator> animator = Get<Animator>()) animator->SetBool("on", !participant.isBot);
}

void HUDStandingsLine::Repaint(const Participant& participant, int placeNumber, float gapSeconds) const {
  // The gap is printed for bots alone; anyone else gets the "You" text. The sign is put in front
  // by hand, so the time itself is formatted from the absolute value. A gap of exactly 0 gets a
  // minus.
  Repaint(participant, placeNumber,
          participant.isBot ? (gapSeconds > 0 ? "+" : "-") + GetTimeString(std::fabs(gapSeconds))
                            : Localize("You"));
}

std::string HUDStandingsLine::GetTimeString(float time) {
  // Expects a time that isn't negative. 125.25 seconds gives 2 minutes, 5 seconds and 25
  // hundredths, so "02:05:25"; below one minute that part is left out, and 5.25 becomes "05:25".
  const int minutes = ToInt(time / 60), seconds = ToInt(time) - 60 * minutes;
  return Format(minutes > 0 ? "{0:00}:{1:00}:{2:00}" : "{1:00}:{2:00}", minutes, seconds,
                ToInt((time - std::floor(time)) * 100));
}

// --- HUDStandings ---

static constexpr int topStandings = 3, mostStandings = 5;

std::vector<int> HUDStandings::PlacesToShow(int playerPlace, int racers) {
  // The top three come first, and the remaining lines end at the player's place. For place 8 of 10
  // the count is 5 and the places are 1, 2, 3, 7 and 8; for place 4 they are 1 to 4. With two
  // racers the lower bound drops to 2, so no place beyond the field is listed.
  const int count = std::clamp(playerPlace, std::min(racers, topStandings), mostStandings);
  std::vector<int> places;
  for (int i = 0; i < count; ++i) places.push_back(1 + (i < topStandings ? i : i + playerPlace - count));
  return places;
}

void HUDStandings::OnStarted() {
  // Fills the lines at once, before the first score arrives; a competition that starts later
  // resets them through the same method.
  Init();
  CompetitionManager::Instance()->onScoreChange.Add(this, &HUDStandings::Repaint);
  CompetitionManager::Instance()->onCompetitionStart.Add(this, &HUDStandings::Init);
}

void HUDStandings::Init() const {
  const std::vector<ParticipantPtr>& opponents = Race::Instance()->Opponents();
  for (size_t i = 0; i < lines.size(); ++i) {
    lines[i]->Object().SetActive(i <= opponents.size());
    if (i <= opponents.size())
      lines[i]->Repaint(i == 0 ? PlayerContext::Player() : *opponents[i - 1], int(i) + 1, "0");
  }
  SetActiveSafe(standingsSeparator, false);
}

void HUDStandings::Repaint() const {
  const Competition& contest = *CompetitionManager::Instance()->GetCompetition();
  const std::vector<int> places = PlacesToShow(contest.PlayerStanding(), int(contest.Standings().size()));
  for (size_t i = 0; i < lines.size(); ++i) {
    lines[i]->Object().SetActive(i < places.size());
    if (i >= places.size()) continue;
    const auto& [racer, score] = contest.Standings()[places[i] - 1];
    // An entry whose racer is gone leaves its line with the former text.
    if (racer) lines[i]->Repaint(*racer, places[i], contest.GetNiceScoreString(score));
  }
  // A gap in the places first appears at place 6, where the list reads 1, 2, 3, 5, 6; at place 5
  // it is still unbroken.
  SetActiveSafe(standingsSeparator, contest.PlayerStanding() > mostStandings);
}

// --- HUDStandingsV2 ---

void HUDStandingLineV2::Repaint(int position, int score, bool isPlayer) const {
  positionLabel->text = Format("{0}{1}", position, RaceEndUtils::GetPlacePostfix(position));
  scoreLabel->text = std::to_string(score) + Localize(scorePostfix);
  frame->SetActive(isPlayer);
}

std::vector<int> HUDStandingsV2::PlacesToShow(int playerPlace, int racers, int rows) {
  const int half = rows / 2;
  // Centres the window on the player and shifts it by one at either end of the field, so that with
  // three rows no line is wasted. Among ten racers, place 5 gives 4 to 6, place 1 gives 1 to 3 and
  // place 10 gives 8 to 10. The limit of first + rows matters for an even number of rows, where
  // half on both sides plus the player would be one too many.
  const int first = std::clamp(playerPlace - 1 - half - (playerPlace == racers ? 1 : 0), 0, racers);
  const int end = std::min({racers, playerPlace + half + (playerPlace == 1 ? 1 : 0), first + rows});
  std::vector<int> places;
  for (int index = first; index < end; ++index) places.push_back(index + 1);
  return places;
}

// Enabling clears the table, and the lines return with the next recalculation of the standings.
void HUDStandingsV2::OnEnabled() { SetActiveSafe(lines, false); }

void HUDStandingsV2::OnStarted() {
  RaceScoreManager::Instance()->onStandingsRecalculate.Add(this, &HUDStandingsV2::Repaint);
}

void HUDStandingsV2::Repaint() const {
  const RaceScoreManager& scores = *RaceScoreManager::Instance();
  const int playerPlace = scores.GetPosition(PlayerContext::PlayerId());
  const std::vector<int> places =
      PlacesToShow(playerPlace, int(scores.Standings().size()), int(lines.size()));
  for (size_t i = 0; i < lines.size(); ++i) {
    lines[i]->Object().SetActive(i < places.size());
    if (i < places.size())
      lines[i]->Repaint(places[i], scores.Standings()[places[i] - 1].score, places[i] == playerPlace);
  }
}

// --- HUDStandingLineV3 ---

bool HUDStandingLineV3::ShouldBeVisible() const {
  using enum schema::TRaceGoalType;
  // Shown just in the kind of race, league or not, that showInLeague asks for, and not for goals
  // where points, wrecks or the listed trials count.
  return showInLeague == Race::IsLeague() && !RaceEndController::IsPointCollectingRace() &&
         !RaceEndController::IsCarDestroyingRace() &&
         !IsOneOf(RaceEndController::GetRaceType(), DriftTrial, NitroFlash, NitroTriple, AirTrial,
                  NitroCollect);
}

void HUDStandingLineV3::OnStarted() {
  // Decided once at the start; a later change of league or goal isn't noticed here.
  if (!ShouldBeVisible()) Object().SetActive(false);
}

void HUDStandingLineV3::OnFrame() {
  const RaceScoreManager& scores = *RaceScoreManager::Instance();
  // Place and total below must choose their source by the same order of tests: knockout first,
  // then scores, then the leader board. If one is changed alone, the readout could mix two
  // rankings, such as a place by score with a total from the leader board.
  const bool isByScore = IsKnockoutRace() || RaceEndController::IsMultiplayer() || Race::IsLeague();
  const int place = IsKnockoutRace() ? KnockoutPlaceOf(PlayerContext::Player())
                    : isByScore      ? scores.GetPosition(PlayerContext::PlayerId())
                                     : RaceLeaderBoard::Current()->GetPosition(PlayerContext::Player());
  // A place of 0 or less means there is none to show yet, so a dash takes its place.
  positionPlayer->text = place > 0 ? std::to_string(place) : "-";
  positionsTotal->text =
      std::to_string(IsKnockoutRace() ? LastStandingModeManager::Instance()->ActivePlayersCount()
                     : isByScore      ? int(scores.Standings().size())
                                      : RaceLeaderBoard::Current()->GetCount());
}

void HUDStandingsLine::Describe(FieldTable& table) {
  table.Field("avatar", &HUDStandingsLine::avatar);
  table.Field("score", &HUDStandingsLine::score);
  table.Field("place", &HUDStandingsLine::place);
}

void HUDStandings::Describe(FieldTable& table) {
  table.Field("standingsSeparator", &HUDStandings::standingsSeparator);
  table.Field("lines", &HUDStandings::lines);
}

void HUDStandingLineV2::Describe(FieldTable& table) {
  table.Field("positionLabel", &HUDStandingLineV2::positionLabel);
  table.Field("scoreLabel", &HUDStandingLineV2::scoreLabel);
  table.Field("frame", &HUDStandingLineV2::frame);
  table.Field("scorePostfix", &HUDStandingLineV2::scorePostfix);
}

void HUDStandingsV2::Describe(FieldTable& table) { table.Field("lines", &HUDStandingsV2::lines); }

void HUDStandingLineV3::Describe(FieldTable& table) {
  table.Field("positionPlayer", &HUDStandingLineV3::positionPlayer);
  table.Field("positionsTotal", &HUDStandingLineV3::positionsTotal);
  table.Field("showInLeague", &HUDStandingLineV3::showInLeague);
}

}  // namespace zr
