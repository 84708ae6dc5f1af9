/*
 * Turns cars that enter a gate's box into collections. An entry must belong to a racer who is
 * still racing, then the tutorial's help may deal with it, and last comes the delay since that
 * racer's previous entry. Entry times are kept per trigger, so one gate's delay doesn't hold up
 * another gate.
 */
#include "race/session/gates/gate_score_trigger.h"

#include <ranges>

#include "foundation/upward/tutorial_state.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "race/session/events/car_lookup.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/upward/modes/tutorial_league_races.h"

namespace zr {

namespace {

bool IsTutorialLeagueRace() {
  const TutorialLeagueRaces& races = Upward<TutorialLeagueRaces>::Get();
  return Tutorial().EnableTutorial() &&
         races.TutorialOfflineRaceCompleteCount() < races.TutorialOfflineRaceMaxCount() &&
         Tutorial().IsStepComplete(TutorialStepName::Step5RpmMinigame) &&
         !Tutorial().IsStepComplete(TutorialStepName::Step8DailyTasksGarage);
}

// The first member's score is worked out anew; those of the others are the standings'.
std::vector<int> ScoresOf(const TeamCompetitionManager::Team& team) {
  // Scores keep the order of the team, so an index into them also finds the member.
  std::vector<int> scores;
  for (const auto& player : team)
    scores.push_back(scores.empty() ? RaceScoreManager::AggregateStats(player->participant->id)
                                    : RaceScoreManager::Instance()->GetScore(player->participant->id));
  return scores;
}

}  // namespace

void GateScoreTrigger::OnTriggerEnter(Collider& other) {
  constexpr double repeatDelay = 2;  // seconds
  const Ref<CarController> car = CarOf(other);
  const Ref<Participant> participant = car ? car->Player() : nullptr;
  if (!participant || participant->isRaceEnded || AssistInTutorial(*participant)) return;
  // The exchange stores the new time even when the entry is refused, so each one restarts the
  // delay: of entries at 10, 11.5 and 13 seconds only the first counts, and the next must come
  // after 15.
  if (Time::Now() - std::exchange(LastEntryTime(*participant), Time::Now()) > repeatDelay)
    onCollectedGate.SafetyInvoke(*participant);
}

// The tutorial's league races are there to be won. True when this has dealt with an opponent's entry:
// 1. Opponents collect nothing unless the player's team is comfortably ahead in time.
// 2. An opponent who comes close to the best score of the player's team leaves the gate to its weakest team mate.
bool GateScoreTrigger::AssistInTutorial(const Participant& participant) {
  constexpr float timeMargin = 2;  // seconds
  constexpr int scoreMargin = 200;
  if (participant.team == PlayerContext::Player().team || !IsTutorialLeagueRace()) return false;
  const RaceScoreManager& scores = *RaceScoreManager::Instance();
  // At 31 seconds against 30 the opponent's entry is swallowed; at 32 against 30 it goes on to the
  // score test.
  if (scores.Team1Time() - timeMargin < scores.Team2Time()) return true;

  const TeamCompetitionManager::Team& opponents = TeamCompetitionManager::Instance()->GetTeam(2);
  const std::vector<int> ours = ScoresOf(TeamCompetitionManager::Instance()->GetTeam(1)),
                         theirs = ScoresOf(opponents);
  // The minimum and maximum below need at least one score.
  if (ours.empty() || theirs.empty()) return false;
  // If the best of the player's team has 1000, an opponent with 799 collects normally and one with
  // 800 doesn't.
  if (RaceScoreManager::AggregateStats(participant.id) + scoreMargin < std::ranges::max(ours)) return false;
  Participant& weakest =
      *opponents[static_cast<size_t>(std::ranges::min_element(theirs) - theirs.begin())]->participant;
  if (&weakest == &participant) return true;
  onCollectedGate.SafetyInvoke(weakest);
  LastEntryTime(weakest) = Time::Now();
  return true;
}

double& GateScoreTrigger::LastEntryTime(Participant& participant) {
  // The reference points into the vector, so it holds only until another racer is added.
  const auto entry = std::ranges::find(_playersPassed, Ref(participant), &Entry::participant);
  return entry != _playersPassed.end() ? entry->time : _playersPassed.emplace_back(participant).time;
}

void GateScoreTrigger::RevalidateTrigger(const Vec3& firstPost, const Vec3& secondPost) {
  const float width = Distance(firstPost, secondPost);
  if (width == 0) return Disable();
  Object().SetPosition(firstPost);
  Object().SetLocalRotation({});
  BoxCollider& box = *Get<BoxCollider>();
  // For posts 8 metres apart and an offset of 1, the centre is at z 4 and the length 10, so the
  // box reaches from -1 to 9 along the line from the first post.
  box.SetBox({box.center.x, box.center.y, width / 2},
             {box.size.x, box.size.y, width + 2 * colliderWidthOffset});
  box.SetEnabled(true);
}

void GateScoreTrigger::Disable() { Get<BoxCollider>()->SetEnabled(false); }

void GateScoreTrigger::Describe(FieldTable& table) {
  table.Field("colliderWidthOffset", &GateScoreTrigger::colliderWidthOffset);
}
template struct Registered<GateScoreTrigger>;

}  // namespace zr
