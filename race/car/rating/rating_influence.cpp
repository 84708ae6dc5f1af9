/*
 * Compares the rank of the player's current car with the rank recommended for the selected race
 * and turns the difference into changes for the car and the bots. The race mode decides who
 * recommends the rank, and no recommendation means no influence. Calculate writes the result to
 * the shared Current record, while MissingRank makes the same comparison without touching it.
 */
#include "race/car/rating/rating_influence.h"

#include "race/net/u_network.h"
#include "race/session/definitions/race_event.h"
#include "race/session/flow/race_end_controller.h"
#include "race/upward/modes/campaign_races.h"
#include "race/upward/modes/collection_bonus_source.h"
#include "race/upward/modes/daily_challenge_races.h"
#include "race/upward/modes/weekly_challenge_races.h"
#include "schema/types/campaign.h"
#include "schema/types/prefabs.h"
#include "server/cars/rating_manager.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {

// Opponents that drive cars as good as the player's suit any rank.
static bool HasEqualOpponents() {
  // Without a target race this is false, and the weekly challenge's recommendation counts.
  const RaceEventPtr& race = RaceEndController::TargetRaceEvent();
  return race && race->opponentBotSettings.matchByPlayer;
}

// League races recommend none.
static std::optional<int> RecommendedRank() {
  switch (RaceEndController::CurrentMode()) {
    case schema::TRaceMode::Campaign: return Upward<CampaignRaces>::Get().RecommendedRank();
    case schema::TRaceMode::Event:
      return HasEqualOpponents() ? std::nullopt : Upward<WeeklyChallengeRaces>::Get().RecommendedRank();
    case schema::TRaceMode::DailyChallenge: return Upward<DailyChallengeRaces>::Get().RecommendedRank();
    default: return {};
  }
}

int RatingInfluence::CalculateDeltaRating(int recommendedRank) {
  const Fleet::CarPtr car = Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
  // No car counts as rank 0, so the whole recommended rank is missing.
  if (!car) return -recommendedRank;
  // The rank on the car's card, which counts the player's collections.
  return RatingManager::GetRating(*car) +
         Upward<CollectionBonusSource>::Get().GetOverallBonusCarRankGain(car->ModelId()) - recommendedRank;
}

int RatingInfluence::MissingRank() {
  const std::optional<int> recommendedRank = RecommendedRank();
  // A difference of -10 means 10 ranks are missing; a car above the recommendation gives 0 and not
  // a negative number.
  return recommendedRank ? std::max(0, -CalculateDeltaRating(*recommendedRank)) : 0;
}

void RatingInfluence::Calculate() {
  // Comes before the early returns, so that a race without influence does not inherit the factors
  // of the previous one.
  Reset();
  const std::optional<int> recommendedRank = RecommendedRank();
  if (UNetwork::IsConnected() || !recommendedRank) return;
  const int delta = CalculateDeltaRating(*recommendedRank);
  // The farthest step that the difference has reached.
  std::shared_ptr<schema::DeltaRatingInfluence> step;
  for (const auto& candidate : RemotePrefabsManager::Prefabs().ratingDeltaInfluenceSettings) {
    const int reached = candidate->deltaRating;
    // Positive steps are reached from below and negative ones from above; a step of 0 is never
    // reached. With steps of 10, 20 and 30, a difference of 25 reaches 10 and 20, and the next
    // line keeps 20 in whatever order they are listed.
    const bool isReached = reached > 0 ? delta >= reached : reached < 0 && delta <= reached;
    if (isReached && (!step || std::abs(reached) > std::abs(step->deltaRating))) step = candidate;
  }
  if (!step) return;
  // Only the top speed factor is limited: a configured 2.0 becomes 1.3, while the other values
  // pass unchanged.
  Current() = {true, static_cast<float>(step->engineAccel), static_cast<float>(step->nitroPower),
               Clamp(static_cast<float>(step->maxSpeed), 0.7f, 1.3f), step->botsLevelIncrease};
}

}  // namespace zr
