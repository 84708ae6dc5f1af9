/*
 * Builds a snapshot for the weekly challenge screen from the manager's state, the day's race, the
 * prefabs, the current offers and the player's profile. CreateModel first fills what belongs to
 * the week, then what belongs to today's race, and the helpers supply daily scores, bonus cars and
 * rank rewards. Nothing here updates a model later, so a new state needs a new model.
 */
#include "meta/challenges/weekly_challenge_screen_model.h"

#include <ranges>

#include "foundation/containers/lists.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/offers/offers_helper.h"
#include "platform/core/log.h"
#include "schema/rows.h"
#include "schema/types/challenges.h"
#include "schema/types/events.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

using ScreenModel = WeeklyChallengeScreenModel;

constexpr size_t shownCars = 3;  // of a day's best results, and of the bonus cars

std::vector<std::string> GetRankRewards(const std::string& id) {
  const auto& table = RemotePrefabsManager::Prefabs().weeklyChallengeRankRewards;
  // A missing row is logged and gives no rewards, so the screen can still be built.
  if (auto row = FindRow(table, &schema::TWeeklyChallengeRankRewards::id, id)) return row->rewards;
  LogError(table.IsSet() ? "Cannot find reward with id {0} in WeeklyChallengeRankRewards prefab!"
                         : "WeeklyChallengeRankRewards is NULL!",
           id);
  return {};
}

ScreenModel::BestScoreModel BestScoresOfDay(const WeeklyChallengeManager& challenge,
                                            std::chrono::weekday day) {
  ScreenModel::BestScoreModel scores{.dayOfWeek = day, .carTier = ScreenModel::GetTierForDay(day)};
  for (const auto& result : challenge.BestScoresByDay(day)) {
    scores.totalPoints += result->points;
    scores.cars.push_back({result->carId, result->points});
  }
  // The maximum keeps resize from cutting a longer list: two results become three entries, five
  // stay five. That way the cars shown always add up to totalPoints.
  scores.cars.resize(std::max(scores.cars.size(), shownCars));
  return scores;
}

// Only the first offer of the first type that has one is looked at.
std::string TryGetWeeklyOfferForCar(schema::CarBaseId car, schema::CarModel model) {
  // An owned model needs no offer, so the offers aren't searched at all.
  if (Profile::HasCarModel(model)) return {};
  for (schema::TOfferType type : {schema::TOfferType::weekly_pack, schema::TOfferType::weekly_resource_pack})
    for (const auto& offer : OffersHelper::CurrentOffers())
      if (offer->Type() == type)
        return FindEntry(offer->RewardCars(), &RewardCar::baseId, car) ? offer->Id() : std::string();
  return {};
}

std::vector<ScreenModel::OfferCarModel> GetOfferCars(const std::vector<schema::CarModel>& bonusCars) {
  std::vector<ScreenModel::OfferCarModel> cars;
  // The limit applies before the base id is looked up, so a model without one uses up a place: of
  // four bonus models with the second unknown, the first and third are shown.
  for (schema::CarModel model : bonusCars | std::views::take(shownCars)) {
    const schema::CarBaseId car = CarInfo::GetCarBaseId(model);
    if (car == schema::CarBaseId::None)
      LogError("Cannot add bonus car for weekly challenge: base id not found for model {0}", model);
    else
      cars.push_back({car, TryGetWeeklyOfferForCar(car, model)});
  }
  return cars;
}

}  // namespace

WeeklyChallengeScreenModel WeeklyChallengeScreenModel::CreateModel(const WeeklyChallengeManager& challenge) {
  ScreenModel model{.carTier = challenge.ActiveTier(), .endTimestamp = challenge.EndOfChallengeTimeStamp()};
  if (model.carTier != schema::CarTier::None) model.tierFilter = {model.carTier};
  constexpr unsigned monday = 1, sunday = 7;
  const bool hasMonday = !challenge.BestScoresByDay(std::chrono::Monday).empty();
  // The days run in ISO order so that Sunday comes last; std::chrono::weekday takes 7 as Sunday as
  // well as 0. Monday is left out while it has no results, which makes the list six or seven
  // entries long.
  for (unsigned day = hasMonday ? monday : monday + 1; day <= sunday; day++)
    model.bestScores.push_back(BestScoresOfDay(challenge, std::chrono::weekday(day)));

  const GameEventPtr& today = challenge.TodayRace();
  // Without a race today, the week's part is still returned and the fields of the race keep their
  // defaults.
  if (!today) return model;
  const schema::TGameEventPrefab& race = *today->EventPrefab();
  model.cityName = model.sceneName = race.scene;
  model.trackName = race.track;
  model.costInTickets = race.costInTickets;
  model.recomendedRank = race.recommendedRank;
  for (const ActiveGameEventGoal& goal : today->Goals())
    model.currentRaceGoalsAndPoints.push_back(
        {goal.raceGoal.type, goal.raceGoal.ObjectiveText(), goal.weeklyChallengePoints});
  model.currentRankInfo =
      GetRankInfo(race, challenge.GetPlayerLeaderboardPosition(), challenge.GetLeaderboardPlayersCount());
  model.instantRewards = today->InstantRewards();
  model.offerCars = GetOfferCars(race.weeklyChallengeBonusCars);
  Profile::CarPtr car = Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
  // There may be no current car, which then earns no bonus.
  model.carBonus = car && Contains(*race.weeklyChallengeBonusCars, car->ModelId());
  return model;
}

// The result points into bestScores, so it must not be kept longer than this model.
const ScreenModel::BestScoreModel* WeeklyChallengeScreenModel::GetScoreModelToDay(
    std::chrono::weekday day) const {
  return FindEntry(bestScores, &BestScoreModel::dayOfWeek, day);
}

// The best places have brackets of their own; behind them the brackets are shares of the leader board.
ScreenModel::RankInfo WeeklyChallengeScreenModel::GetRankInfo(const schema::TGameEventPrefab& race,
                                                              int position, int leaderboardSize) {
  // Without a place, or without absolute brackets to compare with, the default stands: bracket -1
  // and no rewards.
  if (position <= 0 || race.placeAbs.empty()) return {};
  // The largest absolute bracket is the border. With placeAbs 1, 3, 10, position 10 is still
  // absolute and position 11 is judged by percentage.
  const bool isPercent = position > std::ranges::max(*race.placeAbs);
  RankInfo info{.rankType = isPercent ? RankInfo::RankType::Percent : RankInfo::RankType::Absolute};
  // Guards the division below; the type is already Percent, but no bracket is given.
  if (isPercent && leaderboardSize <= 0) return info;

  const float standing = isPercent ? float(position) / float(leaderboardSize) * 100 : float(position);
  const std::vector<int32_t>& brackets = isPercent ? race.placePercent : race.placeAbs;
  // Takes the first bracket that reaches the standing, so the brackets have to be in ascending
  // order. Position 30 of 1000 is 3 percent; with brackets 1, 5, 10 it falls into 5, at index 1.
  const auto bracket =
      std::ranges::find_if(brackets, [&](int32_t worst) { return standing <= float(worst); });
  // Behind the last bracket the type is kept, while the bracket stays -1 and the rewards empty.
  if (bracket == brackets.end()) return info;
  info.rankBracket = *bracket;

  // The reward ids run parallel to the brackets: the index of the bracket found picks the id, so
  // both lists must be kept in the same order.
  const std::vector<std::string>& ids =
      isPercent ? race.weeklyChallengeRankPercentRewardIds : race.weeklyChallengeRankAbsRewardIds;
  if (ids.empty())
    LogError("WeeklyChallengeRank{0}RewardIds is NULL or empty (for game event {1})",
             isPercent ? "Percent" : "Abs", race.nameInGame);
  else
    info.rewards = GetRankRewards(At(ids, int(bracket - brackets.begin())));
  return info;
}

schema::CarTier WeeklyChallengeScreenModel::GetTierForDay(std::chrono::weekday day) {
  const auto& configs = RemotePrefabsManager::Prefabs().weeklyChallengeConfig;
  // A weekday that isn't ok would index past the seven tiers below.
  if (configs.empty() || !day.ok()) return schema::CarTier::None;
  const schema::TWeeklyChallengeConfig& week = *configs[0];
  // Sunday stands first because c_encoding counts it as 0 and Saturday as 6, unlike the ISO
  // numbers used for the daily progress.
  return std::array{*week.sundayTier,   *week.mondayTier, *week.tuesdayTier, *week.wednesdayTier,
                    *week.thursdayTier, *week.fridayTier, *week.saturdayTier}[day.c_encoding()];
}

}  // namespace zr
