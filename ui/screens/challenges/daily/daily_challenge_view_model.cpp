/*
 * Turns the selected race and the challenge manager's state into the model that the view draws.
 * Init hands over the data of the race started last, and without it UpdateModel does nothing.
 * UpdateModel fills the general part, GetDifficulties makes a card for each race of the class that
 * has a goal, and SetRewards sums up what that goal can drop. The data of the last start serves to
 * tell whether a difficulty has just been unlocked.
 */
#include "ui/screens/challenges/daily/daily_challenge_view_model.h"

#include <algorithm>
#include <array>
#include <utility>

#include "foundation/containers/lists.h"
#include "meta/bonuses/bonus_manager.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/rewards/rewards_manager.h"
#include "platform/core/log.h"
#include "schema/enumerations/cars.h"
#include "schema/types/events.h"
#include "server/profile/profile.h"
#include "server/rules/daily_lesson.h"
#include "ui/screens/garage/car_list/car_list_descriptions.h"
#include "ui/widgets/reward_data/car_tiers.h"

namespace zr {

template struct Registered<DailyChallengeScreenLocalization>;

// A null race puts the data back to its defaults.
void DailyChallengeRaceData::Set(const ActiveDailyChallengeRace* race) {
  *this = race ? DailyChallengeRaceData{race->Class(), race->difficulty} : DailyChallengeRaceData{};
}

// True when the hardest open difficulty lies exactly one step above the one last started, in the
// same class. Started at order 1 with 2 now open, 2 - 1 = 1 and the unlock is animated. If 1 is
// still the hardest the difference is 0, and after replaying order 0 it is 2, so neither animates.
bool DailyChallengeStartRaceData::HasUnlockedNext(const ActiveDailyChallengeCarClass& races) const {
  constexpr auto orderOf = &DailyChallengeHelper::GetDifficultyOrder;
  return tryShowDifficultyUnlockAnim && data.carClass == races.Class() &&
         orderOf(races.MaxDifficulty()) - orderOf(data.difficulty) == 1;
}

void DailyChallengeViewModelHelper::Init(const DailyChallengeStartRaceData* lastStartedRaceData) {
  // exchange sets the flag and returns its old value. A first call with null counts too, and
  // leaves the helper invalid until Reset.
  if (std::exchange(_isInitialized, true)) return;
  _lastStartedRaceData = lastStartedRaceData;
  _isValid = lastStartedRaceData != nullptr;
  if (!_isValid) LogError("[DailyChallengeViewModelHelper] Init - _lastStartRaceData is null!");
}

void DailyChallengeViewModelHelper::UpdateModel(DailyChallengeViewModel& model,
                                                const DailyRacePtr& selectedRace,
                                                const DailyChallengeScreenLocalization& texts,
                                                bool isTutorial) const {
  if (!_isValid) return;
  // The race refers to its class weakly; the lock keeps the class alive to the end of this method.
  // A null race and an expired class both end in the log line, with the model left as it was.
  const DailyClassPtr classRaces = selectedRace ? selectedRace->classRaces.lock() : nullptr;
  if (!classRaces) return LogError("[DailyChallengeViewModelHelper] UpdateModel - selectedRace is null!");

  const DailyChallengeManager& challenge = *DailyChallengeManager::Instance();
  const schema::TGameEventPrefab& record = *selectedRace->gameEventPrefab;
  RaceInfoPlayerCarViewModelHelper::Set(
      model.carViewModel, {.raceMode = schema::TRaceMode::DailyChallenge,
                           .recommendedCarRank = record.recommendedRank,
                           .recommendedCarRankRaceType = RankDeltaSettings::RaceType::DailyChallenge,
                           .classFilter = selectedRace->Class()});
  model.endsTimestamp = challenge.NextDayTimestamp();
  model.SetPlace(record.scene, record.scene, record.track);
  // The price drops to 0 only if both hold: the tutorial is on and the server's profile still
  // grants the free lesson.
  model.SetTicketsCount(isTutorial && IsDailyLessonFree(Profile::Server()) ? 0 : *record.costInTickets);
  model.autoraceTicketsCount = record.costInAutoTickets;
  // Compares with the price set just above, so the order of the two matters. With a price of 5, 5
  // tickets are enough.
  model.enoughAutoraceTickets =
      Profile::GetCashByType(schema::TCashType::AutoraceTicket) >= model.autoraceTicketsCount;
  model.selectedClass = selectedRace->Class();
  model.allClassesAvaliable = challenge.CanSelectClass();
  model.difficulties = GetDifficulties(*classRaces, selectedRace->id, texts);
  // The limit itself is included: if the hardest auto race has order 1, races of order 0 and 1
  // qualify and order 2 doesn't.
  model.isAutoRaceAvaliable = DailyChallengeHelper::GetDifficultyOrder(classRaces->MaxAutoRaceDifficulty()) >=
                              DailyChallengeHelper::GetDifficultyOrder(selectedRace->difficulty);
  model.rewardRacesMaxCount = challenge.TripleRewardsMaxCount();
}

std::vector<DifficultyViewModel> DailyChallengeViewModelHelper::GetDifficulties(
    const ActiveDailyChallengeCarClass& races, const std::string& selectedRaceId,
    const DailyChallengeScreenLocalization& texts) const {
  constexpr auto orderOf = &DailyChallengeHelper::GetDifficultyOrder;
  const int hardest = orderOf(races.MaxDifficulty());
  // The pointer isn't checked here, because UpdateModel returns before this call when Init was
  // given null.
  const bool hasJustUnlocked = _lastStartedRaceData->HasUnlockedNext(races);

  std::vector<DifficultyViewModel> rows;
  for (const DailyRacePtr& race : races.Races()) {
    const ActiveGameEventGoal* goal = race->Goal();
    // Icon, objective and rewards all come from the goal, so a race without one gets no card.
    if (!goal) continue;
    rows.push_back({.raceId = race->id,
                    .avaliable = hardest >= orderOf(race->difficulty),
                    .animateUnlock = hasJustUnlocked && orderOf(race->difficulty) == hardest,
                    .name = ToText(race->difficulty),
                    .icon = ToText(goal->raceGoal.type),
                    .goal = goal->raceGoal.ObjectiveText(),
                    .isSelected = race->id == selectedRaceId});
    // The reference to the last row holds only until the next push_back, which may move the rows.
    SetRewards(rows.back(), goal->rewards, texts);
  }
  return rows;
}

// Of several blueprints of one grade the smallest count is shown. Rewards that name no tier are listed as they are.
void DailyChallengeViewModelHelper::SetRewards(DifficultyViewModel& row,
                                               const std::vector<std::string>& rewards,
                                               const DailyChallengeScreenLocalization& texts) {
  using Grade = schema::TierBlueprintType;
  // Indexed by the numeric value of the grade, so the order here must follow the enum. The size
  // check below drops grades beyond these three.
  const std::array counts{&row.factoryBlueprintCount, &row.advancedBlueprintCount,
                          &row.prototypeBlueprintCount};
  std::vector<int> tiers;
  for (const auto& [id, count] : DropItemsInfo::GetItemsFromDrop(rewards)) {
    // The id is tried as a tier and as a grade independently, so a single id can supply both.
    if (const auto tier = TryParsePartialEnumFromString<schema::CarTier>(id))
      tiers.push_back(TierNumber(*tier));
    if (const auto grade = TryParsePartialEnumFromString<Grade>(id);
        grade && size_t(*grade) < counts.size()) {
      int& shown = *counts[size_t(*grade)];
      // Below 1 means that nothing has been found yet; a plain min would stay at 0. Counts of 5, 3
      // and 8 give 5, then 3, then 3.
      shown = shown < 1 ? count : std::min(shown, count);
    }
  }
  // The bonus comes after the smallest count is settled, so it is added once per grade: 3 with a
  // bonus of 2 shows 5. A grade that isn't among the rewards stays at 0 and gets no bonus.
  for (size_t grade = 0; grade < counts.size(); grade++)
    if (*counts[grade] > 0)
      *counts[grade] += ToInt(BonusManager::Instance().GetBonusForUpgradePartDrop(ToText(Grade(grade))));

  if (tiers.empty()) {
    // The texts are appended, so the row should arrive with an empty mayDrop, as a new row from
    // GetDifficulties does. Rewards without a text view are left out.
    for (const std::string& reward : rewards)
      if (const auto text = RewardsManager::TryGetRewardTextView(reward))
        row.mayDrop += Format(" {0} {1} ", text->spriteTag, text->count);
    return;
  }
  // Sorting comes first because unique removes only equal neighbours, and because front and back
  // are then the lowest and highest tier.
  std::ranges::sort(tiers);
  tiers.erase(std::ranges::unique(tiers).begin(), tiers.end());
  const int lowest = tiers.front(), highest = tiers.back();
  // Without duplicates, tiers have no gap exactly when their span equals their number. For 2, 3, 4
  // the span is 4 - 2 + 1 = 3 with three tiers, so a range is shown. For 2, 4 it is 3 with two
  // tiers, so they are listed.
  const bool isRange = highest - lowest + 1 == std::ssize(tiers);
  const std::string text = lowest == highest ? Format(Localize(texts.mayDropTierFormatText), lowest)
                           : isRange ? Format(Localize(texts.mayDropTierRangeFormatText), lowest, highest)
                                     : Format(Localize(texts.mayDropTiersFormatText), Join(tiers, ", "));
  // The tier text goes into the outer one: with the default texts, 2 to 4 reads "Blueprints for
  // tiers 2 to 4".
  row.mayDrop = Format(Localize(texts.mayDropFormatText), text);
}

void DailyChallengeScreenLocalization::Describe(FieldTable& table) {
  using T = DailyChallengeScreenLocalization;
  table.Field("lockedChallengeText", &T::lockedChallengeText)
      .Field("lockedDifficultyText", &T::lockedDifficultyText);
  table.Field("lockedRaceText", &T::lockedRaceText).Field("lockedAutoRaceText", &T::lockedAutoRaceText);
  table.Field("dayOfWeekLocalization", &T::dayOfWeekLocalization)
      .Field("mayDropFormatText", &T::mayDropFormatText);
  table.Field("mayDropTierFormatText", &T::mayDropTierFormatText);
  table.Field("mayDropTierRangeFormatText", &T::mayDropTierRangeFormatText);
  table.Field("mayDropTiersFormatText", &T::mayDropTiersFormatText);
}

}  // namespace zr
