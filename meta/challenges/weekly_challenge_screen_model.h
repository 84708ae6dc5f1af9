#pragma once

#include <chrono>
#include <string>
#include <vector>

#include "meta/events/active_game_event.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/events.h"

namespace zr {

class WeeklyChallengeManager;

// Everything that the weekly challenge's screen shows, as it stands when the model is made.
struct WeeklyChallengeScreenModel {
  struct GoalAndPoints {
    schema::TRaceGoalType type = {};
    std::string objective;
    int points = 0;
  };
  // A car that earns a bonus today.
  struct OfferCarModel {
    schema::CarBaseId carBaseId = schema::CarBaseId::None;
    std::string offerId;  // that sells it; empty when there is none or the player owns the model
  };
  struct BestScoreModel {
    struct CarModel {
      schema::CarBaseId carBaseId = schema::CarBaseId::None;
      int points = 0;
    };
    std::chrono::weekday dayOfWeek;
    schema::CarTier carTier = schema::CarTier::None;
    int totalPoints = 0;
    std::vector<CarModel> cars;  // filled up to three with empty ones
  };
  struct RankInfo {
    enum class RankType { Absolute, Percent };
    RankType rankType = RankType::Absolute;
    int rankBracket = -1;  // the worst place or percentage in it; -1: none
    std::vector<std::string> rewards;
  };

  schema::CarTier carTier = schema::CarTier::None;
  std::vector<schema::CarTier> tierFilter;  // that tier alone; empty without one
  int32_t endTimestamp = 0;                 // of the week
  RankInfo currentRankInfo;
  std::vector<BestScoreModel> bestScores;  // Tuesday to Sunday, after Monday if that has results

  // Of today's race.
  std::string cityName, sceneName, trackName;
  int recomendedRank = 0, costInTickets = 0;
  std::vector<GoalAndPoints> currentRaceGoalsAndPoints;
  std::vector<WeeklyChallengeInstantReward> instantRewards;
  std::vector<OfferCarModel> offerCars;  // at most three
  bool carBonus = false;                 // the player's current car earns the bonus

  static WeeklyChallengeScreenModel CreateModel(const WeeklyChallengeManager& challenge);
  const BestScoreModel* GetScoreModelToDay(std::chrono::weekday day) const;  // none for an empty Monday

  static RankInfo GetRankInfo(const schema::TGameEventPrefab& race, int position, int leaderboardSize);
  static schema::CarTier GetTierForDay(std::chrono::weekday day);
};

}  // namespace zr
