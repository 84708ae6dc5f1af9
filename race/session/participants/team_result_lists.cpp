/*
 * Turns line-up rows into the sorted lists of the result screens. PopulateListForCurrentRace reads
 * the race's goal once, fills each row with CommonRow, lets RankByScore or RankByPosition set
 * place, points and MVP, and then overrides some of these for single goals before it sorts.
 * Scores, positions and statistics come from the race's shared managers at the moment of the call,
 * so these must still hold the race's results.
 */
#include "foundation/localization/numbers.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/core/log.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/scoring/race_stats.h"
#include "race/session/standings/race_leader_board.h"
#include "race/upward/network/race_network.h"

// The rows of the result screens, ranked as the race's goal asks.

namespace zr {
namespace {

using ResultRow = TeamCompetitionManager::RewardItemData;

int TakedownsOf(const Participant& racer) {
  return RaceStats::GetCountByAllCars(racer.id, RaceStatsType::DestroyCar);
}
int ScoreOf(const Participant& racer) { return RaceScoreManager::Instance()->GetScore(racer.id); }

// Compares by address, so `racer` must be the very object that a row of `lineUp` holds. Equals go
// to the earliest row: with 2, 3 and 3 only the second racer is first.
bool IsFirstWithMost(const Participant& racer, const TeamCompetitionManager::Team& lineUp,
                     int (*measure)(const Participant&)) {
  const auto best =
      std::ranges::max_element(lineUp, {}, [&](const auto& row) { return measure(*row->participant); });
  return best != lineUp.end() && (*best)->participant.get() == &racer;
}

// What a row has whatever the goal.
ResultRow CommonRow(const TeamCompetitionManager::TeamPlayer& player) {
  const Participant& racer = *player.participant;
  const Ref<Participant> networkPlayer = Upward<RaceNetwork>::Get().LocalPlayer();
  return {.name = racer.name,
          .takedown = TakedownsOf(racer),
          .time = FormatRaceTime(racer.stoppedTime),
          .isPlayer = racer.id == (networkPlayer ? networkPlayer->id : PlayerContext::PlayerId()),
          .cups = player.cups,
          .rank = racer.lastCarRank + player.bonusesRankGain,
          .isRaceEnded = racer.positionOnFinish != 0,
          .iconId = racer.avatarIconId,
          .car = racer.carData ? racer.carData->baseId : player.carBaseId,
          .id = racer.id};
}

void RankByPosition(ResultRow& row, const Participant& racer) {
  row.place = RaceLeaderBoard::Current()->GetPosition(racer);
  // Places count from 1 and the table from 0, so the leader takes entry 0.
  row.pts = GameplaySettings::TeamCompetition()[row.place - 1];
  row.isMvp = racer.positionOnFinish == 1;
}

void RankByScore(ResultRow& row, const Participant& racer) {
  const RaceScoreManager& scores = *RaceScoreManager::Instance();
  row.place = scores.GetPosition(racer.id);
  row.pts = ScoreOf(racer);
  // Without the check for 0, everybody would be MVP while the leader has no points. Racers who
  // share the top score are all MVP.
  row.isMvp = row.pts != 0 && row.pts == scores.GetScoreAndPosition(scores.GetLeader()).score;
}

}  // namespace

std::vector<ResultRow> TeamCompetitionManager::PopulateListForCurrentRace(const Team& allPlayers,
                                                                          bool onlyRaceEnded) const {
  using enum schema::TRaceGoalType;
  const schema::TRaceGoalType goal = RaceEndController::GetRaceType();
  const bool isByScore = goal == ScoreCup_MP || goal == GateCup_MP || goal == GateTimeCup_MP ||
                         goal == TakedownCup_MP || goal == LastCoilerStandingGates;
  if (!isByScore && goal != RaceCup_MP && goal != RaceCup)
    LogWarning("Using default populate list reward for race type: {0}!", goal);

  std::vector<ResultRow> rows;
  for (const TeamPlayerPtr& player : allPlayers) {
    const Participant& racer = *player->participant;
    if (onlyRaceEnded && racer.positionOnFinish == 0) continue;
    ResultRow& row = rows.emplace_back(CommonRow(*player));
    (isByScore ? RankByScore : RankByPosition)(row, racer);
    // Measured over the whole line-up and not `allPlayers`, so the list of one team may have no
    // MVP.
    if (goal == TakedownCup_MP) row.isMvp = IsFirstWithMost(racer, _players, TakedownsOf);
    if (goal == LastCoilerStandingGates) row.isMvp = IsFirstWithMost(racer, _players, ScoreOf);
    if (goal == GateTimeCup_MP) {
      // On a pure client the score itself carries the time; elsewhere the statistics have it. 1234
      // becomes 12.3 seconds.
      const int hundredths = UNetwork::IsPureClient()
                                 ? row.pts
                                 : RaceStats::GetValueByAllCars(racer.id, RaceStatsType::GateTime);
      row.time = LocalizeNumber(Format("{0:F1}", static_cast<float>(hundredths) / 100));
    }
  }

  // Smaller keys come first, hence the negated takedowns. In a GateTimeCup_MP the MVP's -1 puts
  // him above place 1, though his row keeps its place.
  std::ranges::stable_sort(rows, {}, [&](const ResultRow& row) {
    if (goal == TakedownCup_MP) return -row.takedown;
    return goal == GateTimeCup_MP && row.isMvp ? -1 : row.place;
  });
  // The places so far came from the score, so they are numbered anew in the sorted order; equals
  // get different places.
  if (goal == TakedownCup_MP)
    for (int place = 0; ResultRow & row : rows) row.place = ++place;
  return rows;
}

}  // namespace zr
