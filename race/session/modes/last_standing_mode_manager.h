#pragma once

#include <vector>

#include "foundation/startup/singletons.h"
#include "race/session/scoring/race_score_manager.h"

namespace zr {

// The knock-out race: on a fixed rhythm, whoever has the lowest score is out. Offline and on the race server it ends
// their races; a client only shows the countdown and the candidates. The race flow activates its object for this goal
// alone.
class LastStandingModeManager : public SingletonDestructible<LastStandingModeManager> {
 public:
  // Of the selected race. Whoever stops first takes the last place.
  static bool IsSelected();

  static constexpr int numberOfWinners = 4;

  // --- settings ---
  float initialExpulsionTime = 15;  // seconds from the start to the first knock-out
  float regularExpulsionTime = 5;   // seconds between two

  Notification<Participant&> onExpulseParticipant;  // not on the race server
  Notification<> onPlayersCountChanged;

  float TimeToExpulsion() const { return _timeLeft; }  // seconds
  int ActivePlayersCount() const { return _playersLeft; }
  int ExpulseCandidatesCount() const { return static_cast<int>(_expulseCandidates.size()); }
  Ref<Participant> ExpulseCandidate() const;  // the best placed of them; none when there is none
  bool ParticipantIsAboutToGetExpulsed(const Participant& participant) const;
  bool PlayerIsAboutToGetExpulsed() const;
  int PlayerPosition() const;  // in the score standings, from 1; 0 without an entry
  // Of those who still race; -1 when nobody does.
  static int GetLowestScore(const std::vector<RaceScoreManager::ParticipantScorePair>& standings);

  void Reset() { _timeLeft = initialExpulsionTime; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void UpdateCandidates();
  void ExpulseCandidates();
  void OnParticipantReachedFinish(Participant& participant);

  std::vector<Ref<Participant>> _expulseCandidates;  // lowest standing first
  float _timeLeft = 0;                               // seconds
  int _playersLeft = 0;
};

}  // namespace zr
