/*
 * Computes scores from the race statistics according to the goal that RaceEndController reports.
 * There are two kinds: AggregateStats gives the score that the standings store, and
 * GetParticipantScore gives the progress towards the goal, which falls back to the first kind for
 * goals without a case of their own. Team scores come from the leader board, from the members'
 * statistics or from the stored team sums, depending on the cup. None of these methods changes the
 * standings, so a caller that wants them updated goes through UpdateScores.
 */
#include <ranges>

#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_settings.h"
#include "foundation/settings/score_settings.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/scoring/race_stats.h"
#include "race/session/standings/race_leader_board.h"

// Which statistics make a participant's and a team's score under each kind of goal.
namespace zr {

namespace {

// Added in single precision from the last record to the first, so that every program rounds alike.
int SumScoredStats(const std::string& participantId, auto counts) {
  const RaceStats::Data& stats = RaceStats::GetStats(participantId);
  float sum = 0;
  // The order can change the result, because a float can't hold every whole number above 16777216.
  // With the records 1, 1 and 16777216, adding from the last gives 16777216, but adding from the
  // first gives 16777218.
  for (const ScoreSettings::ScoreStatData& stat :
       GameplaySettings::Score().statsForScore | std::views::reverse)
    if (counts(stat.statType)) sum += static_cast<float>(stats.GetValue(stat.statType));
  // The limit applies to the total, not to each statistic, so a negative one still counts against
  // the others: 80 and -50 give 30, while 30 and -50 give 0.
  return std::max(ToInt(sum), 0);
}

// The reader passed in decides whether counts or values are added. Members' negative numbers are
// kept, and a team without members has 0.
int SumOverTeam(int team, RaceStatsType type, int (*read)(const std::string&, RaceStatsType)) {
  int sum = 0;
  for (const auto& player : TeamCompetitionManager::Instance()->GetTeam(team))
    sum += read(player->participant->id, type);
  return sum;
}

// Hundredths of a second. The statistic's count has the score multiplier in it.
int AirTime(const std::string& participantId) {
  const float multiplier = GameplaySettings::Score().GetScoreStatData(RaceStatsType::JumpDuration).multiplier;
  const auto count =
      static_cast<float>(RaceStats::GetCountByAllCars(participantId, RaceStatsType::JumpDuration));
  // A count of 600 with a multiplier of 2 is 300 hundredths, or 3 seconds. A multiplier of 0 gives
  // 0 instead of a division by zero.
  return multiplier == 0 ? 0 : RoundToInt(count / multiplier);
}

}  // namespace

int RaceScoreManager::AggregateStats(const std::string& participantId) {
  return AggregateStats(participantId, RaceEndController::GetRaceType());
}

int RaceScoreManager::AggregateStats(const std::string& participantId, schema::TRaceGoalType goalType) {
  const auto valueOf = [&](RaceStatsType type) {
    return std::max(RaceStats::GetValueByAllCars(participantId, type), 0);
  };
  switch (goalType) {
    using enum schema::TRaceGoalType;
    case ScoreTrial:
    // Lets through every statistic that statsForScore lists. SumScoredStats has its own lower
    // limit of 0, so valueOf isn't needed here.
    case ScoreCup_MP: return SumScoredStats(participantId, [](RaceStatsType) { return true; });
    case GateCup_MP:
    case LastCoilerStandingGates:
    case ScoreGate: return valueOf(RaceStatsType::GateScore);
    case GateTimeCup_MP: return valueOf(RaceStatsType::GateTime);
    case ScoreTakedown: return valueOf(RaceStatsType::Takedown);
    // Under the other goals, such as drift or takedown trials, the standings hold 0 for everybody,
    // and the progress has to be read through GetParticipantScore.
    default: return 0;
  }
}

// The mask can only narrow statsForScore: a type that isn't listed there adds nothing, a type
// repeated in the mask isn't added twice, and an empty mask gives 0.
int RaceScoreManager::AggregateStats(const std::string& participantId, std::span<const RaceStatsType> mask) {
  return SumScoredStats(participantId,
                        [mask](RaceStatsType type) { return std::ranges::find(mask, type) != mask.end(); });
}

int RaceScoreManager::GetParticipantScore(const Participant& participant) const {
  // Unlike valueOf in AggregateStats, these two readers pass negative numbers on.
  const auto countOf = [&](RaceStatsType type) { return RaceStats::GetCountByAllCars(participant.id, type); };
  const auto valueOf = [&](RaceStatsType type) { return RaceStats::GetValueByAllCars(participant.id, type); };
  switch (RaceEndController::GetRaceType()) {
    using enum schema::TRaceGoalType;
    case TakedownTrial:
    case TakedownCompetition:
    case TakedownCup_MP: return countOf(RaceStatsType::DestroyCar);
    case DriftTrial: return countOf(RaceStatsType::DriftScore);
    case NitroFlash: return countOf(RaceStatsType::NitroFlash);
    case NitroTriple: return countOf(RaceStatsType::TripleNitro);
    case AirTrial: return AirTime(participant.id);
    case RaceCup_MP:
    // Positions count from 1 and the table from 0, so the winner reads entry 0. The position must
    // lie between 1 and the table's length.
    case RaceCup: return GameplaySettings::TeamCompetition()[GetParticipantPosition(participant) - 1];
    case NitroCollect: return valueOf(RaceStatsType::Nitro);
    case TakedownAvoid: return countOf(RaceStatsType::Destroyed);
    case DestructSimpleObstacle: return countOf(RaceStatsType::DestructSimpleObstacle);
    case DriveThroughVolume: return countOf(RaceStatsType::GoalVolume);
    case CollectHiddenObject: return countOf(RaceStatsType::HiddenObject);
    case TopSpeed: return valueOf(RaceStatsType::TopSpeed);
    case NitroTripleCollect: return countOf(RaceStatsType::TripleNitroCollect);
    case StartPerfect: return countOf(RaceStatsType::StartPerfect);
    // A client's statistics are incomplete; its standings hold the race server's scores.
    default:
      // GetScore returns -1 for a participant without an entry, which becomes 0 here.
      return UNetwork::IsPureClient() ? std::max(GetScore(participant.id), 0)
                                      : AggregateStats(participant.id);
  }
}

// This is the place in the race by the leader board; GetPosition gives the place in the score
// standings, which can differ.
int RaceScoreManager::GetParticipantPosition(const Participant& participant) const {
  return Race::Instance()->LeaderBoard()->GetPosition(participant);
}

RaceScoreManager::ScoreAndPosition RaceScoreManager::GetScoreAndPosition(Ref<Participant> participant) const {
  // Without a participant the defaults apply: score 0 and position 8. An id that isn't in the
  // standings ends here too.
  if (!participant) return {};
  return {GetParticipantScore(*participant), GetParticipantPosition(*participant)};
}

RaceScoreManager::ScoreAndPosition RaceScoreManager::GetScoreAndPosition(
    const std::string& participantId) const {
  return GetScoreAndPosition(GetParticipantById(participantId));
}

RaceScoreManager::StatScore RaceScoreManager::ScoreForStat(const std::string& participantId,
                                                           RaceStatsType type) {
  if (!GameplaySettings::Score().RaceStatAffectScore(type)) return {};  // it earns no points
  return {RaceStats::GetValueByAllCars(participantId, type),
          RaceStats::GetCountByAllCars(participantId, type)};
}

int RaceScoreManager::ObstacleHitChainScoreFormula(int hits) {
  // The sum of 1 to hits, so the last hit of a chain adds as much as its number: 3 hits give 3 *
  // 0.5 * 4 = 6, and a fourth makes it 10.
  return ToInt(static_cast<float>(hits) * 0.5f * static_cast<float>(hits + 1));
}

int RaceScoreManager::GetTeamScore(int team) const {
  if (team != 1 && team != 2) return 0;
  switch (RaceEndController::GetRaceType()) {
    using enum schema::TRaceGoalType;
    case RaceCup_MP: {
      const RaceLeaderBoard& board = *Race::Instance()->LeaderBoard();
      return team == 1 ? board.Team1Score() : board.Team2Score();
    }
    // Counted afresh from the statistics at each call, unlike the cups below.
    case TakedownCup_MP: return GetCountForTeam(team, RaceStatsType::DestroyCar);
    case ScoreCup_MP:
    case GateCup_MP:
    // These sums are as old as the last ApplyStandings, apart from points added since by
    // AddTeamPoints. On a client they follow from the scores that the race server sent.
    case GateTimeCup_MP: return team == 1 ? Team1Score() : Team2Score();
    default: return 0;
  }
}

int RaceScoreManager::GetCountForTeam(int team, RaceStatsType type) {
  return SumOverTeam(team, type, RaceStats::GetCountByAllCars);
}

int RaceScoreManager::GetValueForTeam(int team, RaceStatsType type) {
  return SumOverTeam(team, type, RaceStats::GetValueByAllCars);
}

}  // namespace zr
