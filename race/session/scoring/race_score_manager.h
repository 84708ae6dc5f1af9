#pragma once

#include <array>
#include <span>
#include <string>
#include <vector>

#include "foundation/settings/race_stats_type.h"
#include "foundation/startup/singletons.h"
#include "schema/enumerations/events.h"

namespace zr {

namespace schema {
struct UPacketUpdateScore;
}
class Participant;

// Turns the race statistics into scores. It keeps the score standings with their leader, the sums and remaining times
// of teams 1 and 2, and tells when a team is close to winning. Offline and on the race server it recalculates eight
// times a second; a client only takes what the server sends. Everything stays readable after the race has ended.
class RaceScoreManager : public SingletonDestructible<RaceScoreManager> {
 public:
  struct ParticipantScorePair {
    Ref<Participant> participant;
    int score = 0;
  };
  struct ScoreAndPosition {
    int score = 0;     // the progress towards the goal
    int position = 8;  // in the race, not in the standings
  };
  struct StatScore {
    int score = 0, actionsCount = 0;
  };

  static constexpr double scoreCalculationCooldown = 0.125;  // seconds

  // --- settings ---
  float criticalValue = 0.75f;  // share of the goal from which the leading team is close to winning

  Notification<Participant&> onLeaderChange;
  Notification<Participant&, int /*score*/> onParticipantScoreChange;
  Notification<> onTeamScoreChange;  // a team's sum changed in a recalculation
  Notification<> onStandingsRecalculate;
  // These two are raised by the physics step, in team cups only.
  Notification<int /*team*/, int /*score*/, int /*delta*/> onTeamScoreChanged;
  Notification<int /*team*/, bool /*isCritical*/> onTeamScoreCriticalStateChanged;

  float playerLastPitStopTime = 0;  // seconds; kept for the pit stop

  // --- the standings: best first, and of equals whoever has finished first; the others keep their order ---
  const std::vector<ParticipantScorePair>& Standings() const { return _standings; }
  Ref<Participant> Leader() const { return _leader; }  // as of the last sort
  Ref<Participant> GetLeader() const;
  Ref<Participant> GetTeamLeader(int team) const;
  Ref<Participant> GetLastBot() const;
  int GetScore(const std::string& participantId) const;     // -1 without an entry
  int GetPosition(const std::string& participantId) const;  // from 1; -1 without an entry
  const ParticipantScorePair* GetStanding(const Participant& participant) const;
  int GetStandingIndex(const Participant& participant) const;  // from 0; -1 without an entry
  Ref<Participant> GetParticipantById(const std::string& participantId) const;

  void AddOpponentStandings(Participant& participant);
  void RemoveOpponentStandings(const Participant& participant);  // also resets its statistics
  void InitStandingsTutorial();  // the player and the race's opponents anew, all with 0

  // --- scores by the race's goal: goal_scores.cpp ---
  int GetParticipantScore(const Participant& participant) const;  // the progress towards the goal
  int GetParticipantPosition(const Participant& participant) const;
  ScoreAndPosition GetScoreAndPosition(Ref<Participant> participant) const;
  ScoreAndPosition GetScoreAndPosition(const std::string& participantId) const;
  // What the standings hold; never negative.
  static int AggregateStats(const std::string& participantId);
  static int AggregateStats(const std::string& participantId, schema::TRaceGoalType goalType);
  static int AggregateStats(const std::string& participantId, std::span<const RaceStatsType> mask);
  static StatScore ScoreForStat(const std::string& participantId, RaceStatsType type);
  static int ObstacleHitChainScoreFormula(int hits);  // 1, 3, 6, 10, ...
  int GetTeamScore(int team) const;
  static int GetCountForTeam(int team, RaceStatsType type);
  static int GetValueForTeam(int team, RaceStatsType type);

  // --- teams ---
  int Team1Score() const { return _teams[0].sum; }
  int Team2Score() const { return _teams[1].sum; }
  void AddTeamPoints(int team, int points);
  float Team1Time() const { return _teams[0].time; }
  float Team2Time() const { return _teams[1].time; }
  void AddTeam1Time(float seconds) { _teams[0].time += seconds; }
  void AddTeam2Time(float seconds) { _teams[1].time += seconds; }
  void SetTeamsTime(float team1Seconds, float team2Seconds);
  bool IsTeam1CloseToWin() const { return IsCloseToWin(_teams[0], _teams[1]); }
  bool IsTeam2CloseToWin() const { return IsCloseToWin(_teams[1], _teams[0]); }

  // --- recalculation ---
  bool UpdateScores();                // at once; tells whether a score changed
  void ForceUpdateAndSendToServer();  // on the race server only: recalculates and sends to all clients
  void ApplyStandings();              // sums, order and leader from the stored scores
  void UpdateClientScoresImpl(const schema::UPacketUpdateScore& packet);

  void LateInit() override;
  void OnFrame() override;
  void OnStep() override;
  static void Describe(FieldTable& table);

 private:
  struct Team {
    int sum = 0;            // of its members' standings scores
    float time = 0;         // seconds left in a gate-time cup
    int previousScore = 0;  // in the last physics step
    float ratio = 0;        // how close it is to the end of the cup, 1 at the end
    bool isCritical = false;
  };

  void OnRaceOn();
  void OnRaceDisable() { _isRaceActive = false; }
  void OnReplaceOpponent(const std::string& previousId, Participant& newParticipant);
  int IndexOf(const std::string& participantId) const;
  bool SetScore(size_t index, int score);
  void SortAndUpdateLeader();
  bool IsCloseToWin(const Team& team, const Team& other) const;
  void UpdateCriticalState(int teamNumber, Team& team, const Team& other);

  std::vector<ParticipantScorePair> _standings;
  Ref<Participant> _leader;
  std::array<Team, 2> _teams;
  bool _isRaceActive = false;
  double _scoreCalculationTime = 0;  // game time of the next recalculation, seconds
};

}  // namespace zr
