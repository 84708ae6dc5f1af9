/*
 * Translates the challenge's data into what the weekly screen shows: texts, rows and flags.
 * UpdateModel writes into a view model that the screen keeps between repaints, and calls
 * GetRankReward for the panel about the player's place. Both take their texts from the
 * localization asset, so the helper's Init has to come first. ReadRewardText turns reward strings
 * into an icon and a count.
 */
#include "ui/screens/challenges/weekly/weekly_challenge_view_model.h"

#include "foundation/time/unbiased_time.h"
#include "platform/core/log.h"
#include "ui/screens/garage/car_list/car_list_descriptions.h"

namespace zr {

template struct Registered<WeeklyChallengeScreenLocalization>;

// Leaves selectedTab as it was; the caller sets it.
void WeeklyChallengeViewModelHelper::UpdateModel(WeeklyChallengeViewModel& viewModel,
                                                 const WeeklyChallengeScreenModel& model) const {
  RaceInfoPlayerCarViewModel& car = viewModel.playerCarViewModel;
  RaceInfoPlayerCarViewModelHelper::Set(
      car, {.raceMode = schema::TRaceMode::Event,
            .recommendedCarRank = model.recomendedRank,
            .recommendedCarRankRaceType = RankDeltaSettings::RaceType::WeeklyChallenge,
            .tierFilter = model.tierFilter});
  car.requiredTier = model.carTier;
  // A race without a tier takes any car. Otherwise the tiers must be equal: a car of a higher tier
  // is refused just like one of a lower tier.
  car.isAvailable = model.carTier == schema::CarTier::None || car.tier == model.carTier;

  viewModel.endsTimestamp = model.endTimestamp;
  viewModel.SetPlace(model.sceneName, model.cityName, model.trackName);
  viewModel.SetTicketsCount(model.costInTickets);
  viewModel.tier = model.carTier;
  viewModel.bonusForCar = model.carBonus;
  viewModel.carsPanel.cars = model.offerCars;
  viewModel.rankReward = GetRankReward(model.currentRankInfo);

  // The view model is used again and again, so each list is emptied before it is filled; otherwise
  // every repaint would add the same rows once more.
  viewModel.scoreModels.clear();
  for (const auto& goal : model.currentRaceGoalsAndPoints)
    viewModel.scoreModels.push_back(
        {.iconName = ToText(goal.type), .desc = goal.objective, .points = goal.points});

  viewModel.instantRewardsModels.clear();
  for (const WeeklyChallengeInstantReward& reward : model.instantRewards)
    viewModel.instantRewardsModels.push_back({reward.received, reward.points, reward.rewards});

  // floor cuts the time of day off, as a weekday can be made only from whole days. The clock is
  // UnbiasedTime and not the system's.
  const std::chrono::weekday today(std::chrono::floor<std::chrono::days>(UnbiasedTime::Now()));
  viewModel.bestScoreModels.clear();
  for (const WeeklyChallengeScreenModel::BestScoreModel& score : model.bestScores) {
    // c_encoding counts from Sunday as 0 to Saturday as 6, so DayOfWeek has to number its days in
    // the same way.
    const int day = int(score.dayOfWeek.c_encoding());
    viewModel.bestScoreModels.push_back(
        {.isSelected = score.dayOfWeek == today,
         .title = _localization->dayOfWeekLocalization.GetLocalize(DayOfWeek(day)),
         .tier = score.carTier,
         .points = score.totalPoints,
         .cars = score.cars});
  }
}

WeeklyChallengeViewModel::RankRewardViewModel WeeklyChallengeViewModelHelper::GetRankReward(
    const WeeklyChallengeScreenModel::RankInfo& rank) const {
  WeeklyChallengeViewModel::RankRewardViewModel shown;
  const bool isPercent = rank.rankType == WeeklyChallengeScreenModel::RankInfo::RankType::Percent;
  // With the default texts, a bracket of 10 gives "You are in the top 10%" as a percentage and
  // "You are in the top 10" as a place, while place 3 gives "You are in 3rd place".
  const auto& place =
      isPercent ? _localization->beInTopPercent : _localization->AbsolutePlace(rank.rankBracket);
  // A negative bracket leaves the title empty.
  if (rank.rankBracket >= 0) shown.title = Format(Localize(place.playerPlace), rank.rankBracket);
  for (const std::string& reward : rank.rewards)
    if (const auto text = ReadRewardText(reward))
      shown.rewards += Format(_localization->rankRewardTemplate, text->spriteTag, text->count);
  return shown;
}

std::optional<RewardsManager::TextView> ReadRewardText(const std::string& reward) {
  std::optional<RewardsManager::TextView> text = RewardsManager::TryGetRewardTextView(reward);
  if (!text) LogError("Reward to text view conversion error({0})", reward);
  return text;
}

const WeeklyChallengeScreenLocalization::PlaceText& WeeklyChallengeScreenLocalization::AbsolutePlace(
    int place) const {
  // Places 1 to 3 have texts of their own; any other number falls to the general one.
  return place == 1 ? top1StPlace : place == 2 ? top2NdPlace : place == 3 ? top3RdPlace : finishInTop;
}

void WeeklyChallengeScreenLocalization::PlaceText::Describe(FieldTable& table) {
  table.Field("defaultPlace", &PlaceText::defaultPlace).Field("playerPlace", &PlaceText::playerPlace);
}

void WeeklyChallengeScreenLocalization::Describe(FieldTable& table) {
  using T = WeeklyChallengeScreenLocalization;
  table.Field("beInTopPercent", &T::beInTopPercent).Field("finishInTop", &T::finishInTop);
  table.Field("top1StPlace", &T::top1StPlace)
      .Field("top2NdPlace", &T::top2NdPlace)
      .Field("top3RdPlace", &T::top3RdPlace);
  table.Field("lockedRaceText", &T::lockedRaceText).Field("rankRewardTemplate", &T::rankRewardTemplate);
  table.Field("rankRewardInfoTemplate", &T::rankRewardInfoTemplate);
  table.Field("dayOfWeekLocalization", &T::dayOfWeekLocalization);
}

}  // namespace zr
