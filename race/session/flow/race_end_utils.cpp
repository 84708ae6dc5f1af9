/*
 * Works out who won a race and what one racer gets from it: place, points, win, draw and best
 * score. GetPlayerRaceResult picks the path: a fixed win for the player of the intro race,
 * TeamResult in team races and IndividualResult otherwise. Team results rest on
 * IsWinningTeamKnown, which judges a race cup by the points still within reach and the other team
 * cups by their final scores. Nothing is stored here: the line-up, the score manager and the
 * leader board are read afresh at the call, so an answer can change while cars still drive.
 */
#include "race/session/flow/race_end_utils.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/standings/race_leader_board.h"

namespace zr {
namespace {

using LineUp = TeamCompetitionManager;
using Row = LineUp::RewardItemData;

// Stands for a full field of eight. RaceCupPoints counts the worst places back from it, and
// CanSpeedUpFinish takes one less as the sign that a single racer is left.
constexpr int lastPosition = 8;

int EndedCount(const LineUp::Team& team) {
  return static_cast<int>(
      std::ranges::count_if(team, [](const auto& player) { return player->participant->isRaceEnded; }));
}

// The order of the rows matters to the callers: TeamResult turns the index of a row into a place,
// and IndividualResult takes the first row for the best score.
std::vector<Row> RowsOfTeam(int team) {
  const LineUp& lineUp = *LineUp::Instance();
  return lineUp.PopulateListForCurrentRace(lineUp.GetTeam(team));
}

// The points with which a team ends if its racers that still drive take the next places, and if they take the last.
struct PointsRange {
  int best = 0, worst = 0;
};

// Finished racers add the same points to both ends of the range, so it narrows as cars come in.
// With 3 of 8 finished and two of this team driving, the best case takes entries 3 and 4 of the
// table (places 4 and 5), the worst case entries 7 and 6 (places 8 and 7).
PointsRange RaceCupPoints(const LineUp::Team& team, int finished) {
  const TeamCompetitionSettings& points = GameplaySettings::TeamCompetition();
  PointsRange range;
  int driving = 0;
  for (const auto& player : team) {
    const Participant& racer = *player->participant;
    const int earned = racer.isRaceEnded ? RaceScoreManager::Instance()->GetParticipantScore(racer) : 0;
    range.best += racer.isRaceEnded ? earned : points[finished + driving];
    range.worst += racer.isRaceEnded ? earned : points[lastPosition - 1 - driving];
    // Moves on for driving racers alone, so two of them never count on the same place.
    driving += !racer.isRaceEnded;
  }
  return range;
}

// A team has won once its worst case beats the other's best case, whatever the remaining cars do.
// With seven of eight home, the last driver's best and worst place are both entry 7, so the
// outcome is settled before he arrives.
std::optional<RaceEndUtils::WinningTeam> RaceCupWinner(const LineUp::Team& team1, const LineUp::Team& team2) {
  const int finished = EndedCount(team1) + EndedCount(team2);
  const PointsRange first = RaceCupPoints(team1, finished), second = RaceCupPoints(team2, finished);
  if (first.worst > second.best) return {{1}};
  if (second.worst > first.best) return {{2}};
  // Equal points make a draw only when neither range has any room left; until then the answer
  // stays open.
  if (first.worst == second.worst && first.worst == first.best && second.worst == second.best)
    return {{-1, true}};
  return {};
}

// Scores can still change while anybody drives, so there is no answer until both teams have ended
// completely.
std::optional<RaceEndUtils::WinningTeam> WinnerByScore(const LineUp::Team& team1, const LineUp::Team& team2) {
  if (EndedCount(team1) < std::ssize(team1) || EndedCount(team2) < std::ssize(team2)) return {};
  const int first = RaceScoreManager::Instance()->GetTeamScore(1),
            second = RaceScoreManager::Instance()->GetTeamScore(2);
  if (first == second) return {{-1, true}};
  return {{first > second ? 1 : 2}};
}

// The winners take the places 1 to 4 and the losers 5 to 8; in a draw everybody keeps the place of the race.
RaceEndUtils::RaceResult TeamResult(const Participant& participant) {
  // Empty while the outcome is open, for instance in a score cup with one car still driving; the
  // caller then gets an undefined result.
  const std::optional<RaceEndUtils::WinningTeam> winner = RaceEndUtils::IsWinningTeamKnown();
  if (!winner) {
    LogError("winning team undefined!");
    return {};
  }
  std::vector<Row> rows = RowsOfTeam(participant.team);
  const Row* own = FindEntry(rows, &Row::id, participant.id);
  if (!own) return {};

  RaceEndUtils::RaceResult result{.isDefined = true, .isDraw = winner->isDraw, .score = own->pts};
  result.isWinner = RaceEndUtils::IsWinner(participant.team, winner->team);
  // The index in the team's own rows counts from 0, so the second row gives place 2 for the
  // winners and 6 for the losers. A draw has team -1, which matches nobody, and the next line
  // replaces the place.
  result.position = static_cast<int>(own - rows.data()) + (result.isWinner ? 1 : 5);
  if (result.isDraw) result.position = own->place;

  // Appending may move the rows in memory and leave own dangling, so everything needed from it has
  // been read above.
  std::ranges::move(RowsOfTeam(participant.team == 1 ? 2 : 1), std::back_inserter(rows));
  // Measured against both teams. Racers who tie for the highest score all count as best, but a
  // score of 0 never does.
  result.isMvp = result.score != 0 && result.score == std::ranges::max(rows, {}, &Row::pts).pts;
  if (result.isDraw) {
    // In a draw, racers with equal points share the best place among them: with equal points on
    // places 4 and 6, both get 4 and so both count as winners.
    for (const Row& row : rows)
      if (row.pts == result.score) result.position = std::min(result.position, row.place);
    result.isWinner = RaceEndUtils::IsWinner(result.position);
  }
  result.position = RaceEndUtils::ValidatePosition(result.position);
  return result;
}

// Racers who cross the line within one physics step share the better position.
int SharedPosition(const Participant& participant, int position) {
  // Times are compared with this participant's own and not from neighbour to neighbour, so a chain
  // of close finishes doesn't pull everybody to the first place of the chain.
  for (const auto& player : LineUp::Instance()->GetTeam(LineUp::defaultTeamSingle)) {
    const Participant& other = *player->participant;
    if (other.isRaceEnded && std::fabs(other.stoppedTime - participant.stoppedTime) < Time::Step())
      position = std::min(position, RaceLeaderBoard::Current()->GetPosition(other));
  }
  return position;
}

// In multiplayer the place and points come from the line-up's rows, otherwise from the leader
// board and the points table. The win is decided last, from the final place.
RaceEndUtils::RaceResult IndividualResult(const Participant& participant) {
  RaceEndUtils::RaceResult result{.isDefined = true};
  if (RaceEndController::IsMultiplayer()) {
    const std::vector<Row> rows = RowsOfTeam(LineUp::defaultTeamSingle);
    const Row* own = FindEntry(rows, &Row::id, participant.id);
    if (!own) return {};
    result.position = own->place;
    result.score = own->pts;
    result.isMvp = result.score != 0 && result.score == rows.front().pts;
  } else {
    // A race against plain bots has no line-up.
    result.position = RaceLeaderBoard::Current()->GetPosition(participant);
    result.score = GameplaySettings::TeamCompetition()[result.position - 1];
    result.isMvp = result.position == 1;
  }
  // Comes after the points and the best score are settled, so sharing a place changes the position
  // and the win but not those two.
  if (RaceEndController::GetRaceType() == schema::TRaceGoalType::RaceCup)
    result.position = SharedPosition(participant, result.position);
  result.position = RaceEndUtils::ValidatePosition(result.position);
  result.isWinner = RaceEndUtils::IsWinner(result.position);
  return result;
}

}  // namespace

// The intro race is a win for the player without a look at places or points. A racer who hasn't
// ended is logged, but the result is still worked out from how things stand.
RaceEndUtils::RaceResult RaceEndUtils::GetPlayerRaceResult(const Participant& participant) {
  if (RaceEndController::IsIntroRace() && PlayerContext::IsPlayer(participant))
    return {.isDefined = true, .isWinner = true, .isMvp = true, .position = 1, .score = 0};
  if (!participant.isRaceEnded) LogError("participant race not ended!");
  return RaceEndController::IsTeamRace() ? TeamResult(participant) : IndividualResult(participant);
}

// A race cup goes by reachable points and can be decided early, while the other listed cups wait
// for all racers. A team race of any other type yields no winner, which TeamResult reports as
// undefined.
std::optional<RaceEndUtils::WinningTeam> RaceEndUtils::IsWinningTeamKnown() {
  if (!RaceEndController::IsTeamRace()) return {};
  const LineUp& lineUp = *LineUp::Instance();
  switch (RaceEndController::GetRaceType()) {
    case schema::TRaceGoalType::RaceCup_MP: return RaceCupWinner(lineUp.GetTeam(1), lineUp.GetTeam(2));
    case schema::TRaceGoalType::TakedownCup_MP:
    case schema::TRaceGoalType::ScoreCup_MP:
    case schema::TRaceGoalType::GateCup_MP:
    case schema::TRaceGoalType::GateTimeCup_MP: return WinnerByScore(lineUp.GetTeam(1), lineUp.GetTeam(2));
    default: return {};
  }
}

int RaceEndUtils::ValidatePosition(int position) {
  if (position >= 1 && position <= lastPosition) return position;
  LogError("incorrect participant position: {0}, return default", position);
  return lastPosition;
}

std::string RaceEndUtils::GetPlacePostfix(int place) {
  return Localize(place == 1 ? "st" : place == 2 ? "nd" : place == 3 ? "rd" : "th");
}

// Several goals share one statistic, such as the three takedown goals that count destroyed cars.
// Goals that aren't listed, among them the race cups, give Unknown.
RaceStatsType RaceEndUtils::RaceEndTypeToStat(schema::TRaceGoalType type) {
  using enum schema::TRaceGoalType;
  switch (type) {
    case TakedownTrial:
    case TakedownCompetition:
    case TakedownCup_MP: return RaceStatsType::DestroyCar;
    case ScoreTrial:
    case ScoreCompetition:
    case ScoreCup_MP: return RaceStatsType::Score;
    case GateCup_MP:
    case LastCoilerStandingGates:
    case ScoreGate: return RaceStatsType::GateScore;
    case GateTimeCup_MP:
    case GateTimeCup_Single: return RaceStatsType::GateTime;
    case DriftTrial: return RaceStatsType::DriftScore;
    case NitroFlash: return RaceStatsType::NitroFlash;
    case NitroTriple: return RaceStatsType::TripleNitro;
    case AirTrial: return RaceStatsType::JumpDuration;
    case NitroCollect: return RaceStatsType::Nitro;
    case TakedownAvoid: return RaceStatsType::Destroyed;
    case DestructSimpleObstacle: return RaceStatsType::DestructSimpleObstacle;
    case ScoreTakedown: return RaceStatsType::Takedown;
    case DriveThroughVolume: return RaceStatsType::GoalVolume;
    case CollectHiddenObject: return RaceStatsType::HiddenObject;
    case TopSpeed: return RaceStatsType::TopSpeed;
    case NitroTripleCollect: return RaceStatsType::TripleNitroCollect;
    case StartPerfect: return RaceStatsType::StartPerfect;
    default: return RaceStatsType::Unknown;
  }
}

bool RaceEndUtils::CanSpeedUpFinish() {
  // The line-up can be absent, so it is checked before its players are counted. Seven ended racers
  // are the sign, which fits a field of eight.
  return RaceEndController::GetRaceType() == schema::TRaceGoalType::RaceCup_MP && LineUp::Instance() &&
         EndedCount(LineUp::Instance()->Players()) == lastPosition - 1;
}

}  // namespace zr
