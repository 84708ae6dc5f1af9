#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "foundation/settings/race_kinds.h"
#include "foundation/startup/singletons.h"

namespace zr {

class Participant;

// One timed contest among all racers within a race, with its standings.
class Competition {
 public:
  struct ParticipantScorePair {
    Ref<Participant> participant;
    float score = 0;
  };

  // A kind without names is logged, and gives an empty contest that is over at once.
  Competition(Participant& player, const std::vector<std::shared_ptr<Participant>>& opponents,
              CompetitionType type);

  CompetitionType GetCompetitionType() const { return _type; }
  const std::string& Name() const { return _name; }
  float DurationSeconds() const { return _durationSeconds; }
  float CoolDownSeconds() const { return _coolDownSeconds; }

  const std::vector<ParticipantScorePair>& Standings() const { return _standings; }  // best first
  int PlayerStanding() const;  // place of the best human, from 1; -1 without one
  std::string GetNiceScoreString(float score) const;
  float AddScore(Participant& participant, float amount);  // gives the new score

 private:
  CompetitionType _type = CompetitionType::CollectCoins;
  std::string _name, _slogan;
  float _durationSeconds = 0, _coolDownSeconds = 0;
  std::vector<ParticipantScorePair> _standings;
};

// The names and slogans under which the HUD shows the kinds of contest.
class CompetitionNameTypeMatcher : public SingletonDestructible<CompetitionNameTypeMatcher> {
 public:
  struct NamesType {
    CompetitionType type = CompetitionType::None;
    std::string name, slogan;
    static void Describe(FieldTable& table);
  };

  std::vector<NamesType> list;

  const NamesType* NameByType(CompetitionType type) const;  // null when it isn't listed
  static void Describe(FieldTable& table);
};

// Tells when the player's score in a contest reaches the stages that the settings list. Each contest starts over.
class CompetitionAchievements : public SingletonDestructible<CompetitionAchievements> {
 public:
  enum class Type { CoinsCount, DistanceTravelled };

  Notification<Type, float /*threshold*/> onGetAchievement;

  void Track(Type type, float amount);  // reaches at most one stage
  void Reset() { _stagesReached = {}; }

  void LateInit() override;

 private:
  std::array<size_t, 2> _stagesReached{};  // by type
};

}  // namespace zr
