#include "race/session/scoring/race_score_manager.h"

#include <limits>
#include <ranges>

#include "foundation/containers/lists.h"
#include "platform/core/time.h"
#include "race/net/u_network.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_stats.h"
#include "race/upward/network/race_network.h"
#include "race/upward/network/score_network.h"
#include "schema/types/packets.h"

namespace zr {

namespace {

// The first of the best entries among those that the test lets through.
Ref<Participant> BestOf(const std::vector<RaceScoreManager::ParticipantScorePair>& standings, auto counts) {
  const RaceScoreManager::ParticipantScorePair* best = nullptr;
  for (const auto& entry : standings)
    if (entry.participant && counts(*entry.participant) && (!best || entry.score > best->score))
      best = &entry;
  return best ? best->participant : nullptr;
}

// A racer who still drives comes after all who have finished.
int FinishOf(const RaceScoreManager::ParticipantScorePair& entry) {
  const int place = entry.participant ? entry.participant->positionOnFinish : 0;
  return place > 0 ? place : std::numeric_limits<int>::max();
}

bool IsTeamCup(schema::TRaceGoalType goal) {
  using enum schema::TRaceGoalType;
  return goal == RaceCup_MP || goal == TakedownCup_MP || goal == ScoreCup_MP || goal == GateCup_MP ||
         goal == GateTimeCup_MP;
}

}  // namespace

// --- looking things up ---

int RaceScoreManager::IndexOf(const std::string& participantId) const {
  const auto found = std::ranges::find_if(_standings, [&](const ParticipantScorePair& entry) {
    return entry.participant && entry.participant->id == participantId;
  });
  return found == _standings.end() ? -1 : static_cast<int>(found - _standings.begin());
}

Ref<Participant> RaceScoreManager::GetLeader() const {
  return BestOf(_standings, [](const Participant&) { return true; });
}

Ref<Participant> RaceScoreManager::GetTeamLeader(int team) const {
  return BestOf(_standings, [team](const Participant& participant) { return participant.team == team; });
}

Ref<Participant> RaceScoreManager::GetLastBot() const {
  for (const ParticipantScorePair& entry : _standings | std::views::reverse)
    if (entry.participant && entry.participant->isBot) return entry.participant;
  return {};
}

int RaceScoreManager::GetScore(const std::string& participantId) const {
  return At(_standings, IndexOf(participantId), {.score = -1}).score;
}

int RaceScoreManager::GetPosition(const std::string& participantId) const {
  const int index = IndexOf(participantId);
  return index < 0 ? -1 : index + 1;
}

const RaceScoreManager::ParticipantScorePair* RaceScoreManager::GetStanding(
    const Participant& participant) const {
  const int index = IndexOf(participant.id);
  return index < 0 ? nullptr : &_standings[static_cast<size_t>(index)];
}

int RaceScoreManager::GetStandingIndex(const Participant& participant) const {
  return IndexOf(participant.id);
}

Ref<Participant> RaceScoreManager::GetParticipantById(const std::string& participantId) const {
  return At(_standings, IndexOf(participantId)).participant;
}

// --- who is in the standings ---

void RaceScoreManager::LateInit() {
  const Ref<RaceEventsMediator> bus = RaceEventsMediator::Instance();
  bus->onRaceOn.Add(this, &RaceScoreManager::OnRaceOn);
  bus->onReplaceOpponentInRace.Add(this, &RaceScoreManager::OnReplaceOpponent);
  bus->onRaceDisable.Add(this, &RaceScoreManager::OnRaceDisable);
}

void RaceScoreManager::OnRaceOn() {
  for (Team& team : _teams) team.sum = 0;
  // The player leads until somebody scores, although the opponents have joined already. A race that goes on after a
  // pause has the entry. On the race server every racer is an opponent.
  if (!UNetwork::IsServer() && IndexOf(PlayerContext::PlayerId()) < 0)
    _standings.insert(_standings.begin(), {PlayerContext::Player()});
  _isRaceActive = true;
}

void RaceScoreManager::AddOpponentStandings(Participant& participant) {
  if (IndexOf(participant.id) < 0) _standings.push_back({participant});
}

void RaceScoreManager::RemoveOpponentStandings(const Participant& participant) {
  if (const int index = IndexOf(participant.id); index >= 0) _standings.erase(_standings.begin() + index);
  RaceStats::ResetStatsForParticipant(participant.id);
}

void RaceScoreManager::OnReplaceOpponent(const std::string& previousId, Participant& newParticipant) {
  if (const int index = IndexOf(previousId); index >= 0)
    _standings[static_cast<size_t>(index)] = {newParticipant};
}

void RaceScoreManager::InitStandingsTutorial() {
  _standings = {{PlayerContext::Player()}};
  for (const auto& opponent : Race::Instance()->Opponents()) _standings.push_back({*opponent});
}

// --- recalculation ---

void RaceScoreManager::OnFrame() {
  // What the race server said last holds when it has ended, because the statistics of the others are incomplete here.
  if (UNetwork::IsPureClient() || RaceEndController::IsServerLost()) return;
  if (!_isRaceActive || Time::Now() < _scoreCalculationTime) return;
  const bool hasChanged = UpdateScores();
  _scoreCalculationTime = Time::Now() + scoreCalculationCooldown;
  if (hasChanged && UNetwork::IsServer()) Upward<RaceNetwork>::Get().UpdateScore();
}

bool RaceScoreManager::UpdateScores() {
  bool hasChanged = false;
  for (size_t i = 0; i < _standings.size(); ++i)
    if (const Ref<Participant> participant = _standings[i].participant)
      hasChanged |= SetScore(i, AggregateStats(participant->id));
  ApplyStandings();
  onStandingsRecalculate.SafetyInvoke();
  return hasChanged;
}

void RaceScoreManager::ForceUpdateAndSendToServer() {
  if (!UNetwork::IsServer()) return;
  UpdateScores();
  Upward<RaceNetwork>::Get().UpdateScore();
}

void RaceScoreManager::UpdateClientScoresImpl(const schema::UPacketUpdateScore& packet) {
  // The server lists them in its order, which also holds for equal scores. Until somebody has scored, each player stands
  // first in his own game, or a rival would wear the leader's star.
  const bool hasAnyoneScored =
      std::ranges::any_of(*packet.scores, [](const auto& racer) { return racer.second > 0; });
  for (const auto& [serverId, score] : *packet.scores) {
    auto entry = std::ranges::find_if(_standings, [&](const ParticipantScorePair& known) {
      return known.participant &&
             Upward<ScoreNetwork>::Get().GetServerIdByParticipantId(known.participant->id) == serverId;
    });
    if (entry == _standings.end()) continue;
    if (hasAnyoneScored) entry = std::rotate(entry, entry + 1, _standings.end());
    SetScore(static_cast<size_t>(entry - _standings.begin()), ToInteger<int>(score));
  }
  ApplyStandings();
  // On every client the player's own team is team 1.
  const auto first = static_cast<float>(*packet.team1Time), second = static_cast<float>(*packet.team2Time);
  if (PlayerContext::Player().teamServer == 1)
    SetTeamsTime(first, second);
  else
    SetTeamsTime(second, first);
}

bool RaceScoreManager::SetScore(size_t index, int score) {
  if (std::exchange(_standings[index].score, score) == score) return false;
  onParticipantScoreChange.SafetyInvoke(*_standings[index].participant, score);
  return true;
}

void RaceScoreManager::ApplyStandings() {
  const int team1Before = std::exchange(_teams[0].sum, 0), team2Before = std::exchange(_teams[1].sum, 0);
  for (const ParticipantScorePair& entry : _standings)
    if (entry.participant) AddTeamPoints(entry.participant->team, entry.score);
  if (Team1Score() != team1Before || Team2Score() != team2Before) onTeamScoreChange.SafetyInvoke();
  SortAndUpdateLeader();
}

// Of equals, those who have finished come first, in that order. In a race without scores nobody leads by this.
void RaceScoreManager::SortAndUpdateLeader() {
  const bool isFinishCounted =
      !UNetwork::IsPureClient() && std::ranges::any_of(_standings, &ParticipantScorePair::score);
  InsertionStableSort(_standings, [&](const auto& a, const auto& b) {
    if (a.score != b.score || !isFinishCounted) return a.score > b.score;
    return FinishOf(a) < FinishOf(b);
  });
  if (_standings.empty() || _standings.front().participant == _leader) return;
  _leader = _standings.front().participant;
  if (_leader) onLeaderChange.SafetyInvoke(*_leader);
}

// --- teams ---

void RaceScoreManager::AddTeamPoints(int team, int points) {
  if (team == 1 || team == 2) _teams[static_cast<size_t>(team - 1)].sum += points;
}

void RaceScoreManager::SetTeamsTime(float team1Seconds, float team2Seconds) {
  _teams[0].time = team1Seconds;
  _teams[1].time = team2Seconds;
}

// A running gate-time cup measures the teams by the time that they have used up, every other cup by their scores.
void RaceScoreManager::OnStep() {
  if (!Race::Instance()) return;  // the search for the next race has removed it, but its scene still runs
  if (!RaceEndController::Goal() || !IsTeamCup(RaceEndController::GetRaceType())) return;
  const bool isTimeMode = RaceEndController::GetRaceType() == schema::TRaceGoalType::GateTimeCup_MP &&
                          RaceEndController::IsGameStarted();
  const float whole =
      isTimeMode ? RaceEndController::TargetRaceEvent()->timeLimitInSeconds : RaceEndController::Goal()->need;
  const std::array scores{GetTeamScore(1), GetTeamScore(2)};
  for (size_t i = 0; i < _teams.size(); ++i) {
    Team& team = _teams[i];
    if (isTimeMode) team.time -= Time::Step();
    const float part = isTimeMode ? whole - team.time : static_cast<float>(scores[i]);
    team.ratio = whole > 0 ? part / whole : 0;
  }
  for (size_t i = 0; i < _teams.size(); ++i)
    if (const int change = scores[i] - std::exchange(_teams[i].previousScore, scores[i]); change != 0)
      onTeamScoreChanged.SafetyInvoke(static_cast<int>(i) + 1, scores[i], change);
  UpdateCriticalState(1, _teams[0], _teams[1]);
  UpdateCriticalState(2, _teams[1], _teams[0]);
}

bool RaceScoreManager::IsCloseToWin(const Team& team, const Team& other) const {
  return team.ratio >= criticalValue && team.ratio > other.ratio;
}

// A team that has scored and is still ahead stays critical when it falls below the critical value again.
void RaceScoreManager::UpdateCriticalState(int teamNumber, Team& team, const Team& other) {
  const bool isStillAhead =
      static_cast<float>(team.previousScore) >= criticalValue && team.ratio > other.ratio;
  const bool isCritical = IsCloseToWin(team, other) || (team.isCritical && isStillAhead);
  if (std::exchange(team.isCritical, isCritical) != isCritical)
    onTeamScoreCriticalStateChanged.SafetyInvoke(teamNumber, isCritical);
}

void RaceScoreManager::Describe(FieldTable& table) {
  table.Field("criticalValue", &RaceScoreManager::criticalValue);
}
template struct Registered<RaceScoreManager>;

}  // namespace zr
