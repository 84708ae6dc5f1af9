/*
 * Runs a race in which the lowest scores are thrown out at intervals. Each frame counts down, then
 * rebuilds the candidates and the number of racers left from the standings. Only a program that
 * decides the race goes on to end the candidates' races; a pure client just shows the countdown
 * and the candidates. The finish notification closes the circle, as it announces the expulsion and
 * restarts the client's countdown.
 */
#include "race/session/modes/last_standing_mode_manager.h"

#include <ranges>

#include "platform/core/time.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/upward/looks/car_vfx_lifetime.h"

namespace zr {

namespace {

// The view copies nothing and reads the standings as it is walked, so they must outlive it.
auto RacingFromTheBottom(const std::vector<RaceScoreManager::ParticipantScorePair>& standings) {
  return standings | std::views::reverse | std::views::filter([](const auto& entry) {
           return entry.participant && !entry.participant->isRaceEnded;
         });
}

}  // namespace

bool LastStandingModeManager::IsSelected() {
  return RaceEndController::GetRaceType() == schema::TRaceGoalType::LastCoilerStandingGates;
}

// Candidates are stored from the bottom up, so the last one is the best placed of them.
Ref<Participant> LastStandingModeManager::ExpulseCandidate() const {
  return _expulseCandidates.empty() ? nullptr : _expulseCandidates.back();
}

bool LastStandingModeManager::ParticipantIsAboutToGetExpulsed(const Participant& participant) const {
  return std::ranges::find(_expulseCandidates, &participant, &Ref<Participant>::Get) !=
         _expulseCandidates.end();
}

bool LastStandingModeManager::PlayerIsAboutToGetExpulsed() const {
  return ParticipantIsAboutToGetExpulsed(PlayerContext::Player());
}

int LastStandingModeManager::PlayerPosition() const {
  return RaceScoreManager::Instance()->GetStandingIndex(PlayerContext::Player()) + 1;
}

int LastStandingModeManager::GetLowestScore(
    const std::vector<RaceScoreManager::ParticipantScorePair>& standings) {
  auto racing = RacingFromTheBottom(standings);
  // Finished racers are skipped, so this is the lowest score still on the road, or -1 when nobody
  // races.
  return racing.empty() ? -1 : racing.front().score;
}

void LastStandingModeManager::OnEnabled() {
  Reset();
  if (!UNetwork::IsServer())
    RaceEndController::onParticipantReachedFinish.Add(this,
                                                      &LastStandingModeManager::OnParticipantReachedFinish);
}

void LastStandingModeManager::OnDisabled() {
  RaceEndController::onParticipantReachedFinish.Remove(this,
                                                       &LastStandingModeManager::OnParticipantReachedFinish);
}

void LastStandingModeManager::OnFrame() {
  if (!RaceEndController::Instance()) return;
  const bool isRunning = RaceEndController::RaceTime() > 0;
  if (isRunning) _timeLeft -= Time::Delta();
  // A client can't expel anybody, so its countdown waits at 0 until a finish is reported.
  if (UNetwork::IsPureClient()) _timeLeft = std::fmax(_timeLeft, 0);
  UpdateCandidates();
  // Before the start the racers are still joining: the first of them hasn't won.
  if (UNetwork::IsPureClient() || RaceEndController::IsServerLost() || !isRunning) return;
  if (_playersLeft == 1) {
    ExpulseCandidates();  // the winner is the only candidate
    // With the count already at 0, the next update sees no change once the winner has finished,
    // and sends no notification.
    _playersLeft = 0;
  } else if (_playersLeft > 1 && _timeLeft <= 0) {
    // The first interval may have another length; from here on they are all regular.
    _timeLeft = regularExpulsionTime;
    RaceScoreManager::Instance()->UpdateScores();  // a gate taken in the last moment counts
    // The candidates from earlier in this frame rest on the old scores, and the update may have
    // lifted one of them off the bottom.
    UpdateCandidates();
    ExpulseCandidates();
  }
}

// All who share the lowest score are candidates, and so are both of the last two.
void LastStandingModeManager::UpdateCandidates() {
  const auto& standings = RaceScoreManager::Instance()->Standings();
  // The count of the previous update decides whether two are left, since this one is still
  // counting. With scores of 50, 30, 10 and 10, both racers with 10 become candidates.
  const int lowest = GetLowestScore(standings), previousCount = std::exchange(_playersLeft, 0);
  _expulseCandidates.clear();
  for (const auto& entry : RacingFromTheBottom(standings)) {
    if (previousCount == 2 || entry.score == lowest) _expulseCandidates.push_back(entry.participant);
    ++_playersLeft;
  }
  if (_playersLeft != previousCount) onPlayersCountChanged.SafetyInvoke();
}

void LastStandingModeManager::ExpulseCandidates() {
  // Goes from the bottom up, so of several candidates the worst placed finishes first.
  for (const Ref<Participant>& candidate : _expulseCandidates)
    RaceEndController::Instance()->CarEndRace(candidate, false);
}

void LastStandingModeManager::OnParticipantReachedFinish(Participant& participant) {
  onExpulseParticipant.SafetyInvoke(participant);
  // The player's own car doesn't fade out, and a participant may have no car at this moment.
  if (!PlayerContext::IsPlayer(participant) && participant.currentCarController)
    Upward<CarVfxLifetime>::Get().PlayFadeOutFor(*participant.currentCarController);
  if (UNetwork::IsPureClient()) _timeLeft = regularExpulsionTime;
}

void LastStandingModeManager::Describe(FieldTable& table) {
  table.Field("initialExpulsionTime", &LastStandingModeManager::initialExpulsionTime);
  table.Field("regularExpulsionTime", &LastStandingModeManager::regularExpulsionTime);
}
template struct Registered<LastStandingModeManager>;

}  // namespace zr
