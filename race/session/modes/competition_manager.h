#pragma once

#include <optional>
#include <vector>

#include "race/session/modes/competition.h"

namespace zr {

// Runs a rotation of contests during a race: a cool-down, a contest of a kind that suits the race type, and so on.
// Bots drive only while a contest of the kind Vantor runs, so in ordinary races that one lasts the whole race.
class CompetitionManager : public SingletonDestructible<CompetitionManager> {
 public:
  Notification<> onCompetitionStart;
  Notification<> onCompetitionResultsReady;  // the last results are stored; the contest is still there
  Notification<> onCompetitionFinish;        // the next kind has been chosen
  Notification<> onScoreChange;

  void Activate(float delaySeconds);  // the first contest starts after the delay, and not within a second
  void Deactivate();                  // drops a running contest without results
  bool Active() const { return _isActive; }

  // None during a cool-down, and in a scene without the manager.
  static CompetitionType CurrentCompetitionType();
  const Competition* GetCompetition() const { return _competition ? &*_competition : nullptr; }
  CompetitionType NextCompetitionType() const { return _nextCompetitionType; }
  // Of the contest or the cool-down. A lap-runner race gives its elapsed time instead.
  float GetTimeLeftValueSeconds() const;
  void ChangeScore(Participant& participant, float amount);

  const std::vector<Competition::ParticipantScorePair>& LastCompetitionResults() const {
    return _lastCompetitionResults;
  }
  int LastCompetitionPlayerStanding() const { return _lastCompetitionPlayerStanding; }

  static CompetitionType GenerateNextCompetitionType();

 private:
  Routine RunCompetitions();
  void StartCompetition();
  void FinishCompetition();
  void ApplyEmotions() const;
  void TrackAchievements(float score) const;

  bool _isActive = false;
  Routine _competitionController;
  std::optional<Competition> _competition;
  CompetitionType _nextCompetitionType = CompetitionType::None;
  double _competitionEndTime = 0, _coolDownEndTime = 0;  // seconds of game time
  std::vector<Competition::ParticipantScorePair> _lastCompetitionResults;
  int _lastCompetitionPlayerStanding = -1;
};

}  // namespace zr
