/*
 * Defines the texts and the model of the daily challenge, and the helper that fills the model. The
 * helper needs Init before UpdateModel, and Reset before it accepts another Init. In between it
 * keeps a pointer to the data of the race started last, which it reads again at each update.
 */
#pragma once

#include <string>
#include <vector>

#include "foundation/localization/localization.h"
#include "meta/challenges/daily_challenge_table.h"
#include "platform/content/resources.h"
#include "ui/screens/challenges/challenge_views.h"
#include "ui/screens/challenges/daily/daily_challenge_race_data.h"
#include "ui/screens/daily_cards/daily_difficulty_view.h"

namespace zr {

// Text keys.
struct DailyChallengeScreenLocalization : Asset {
  std::string lockedChallengeText = "The {0} challenge opens on {1}";
  std::string lockedDifficultyText = "Win the race before this one to unlock it";
  std::string lockedRaceText = "This race is for {0} cars";
  std::string lockedAutoRaceText = "Win this race once to unlock its auto race";
  LocalizationEnum<DayOfWeek> dayOfWeekLocalization;
  // {0} is the only or the lowest tier and {1} the highest. The finished text then fills {0} of
  // mayDropFormatText.
  std::string mayDropTierFormatText = "tier {0}", mayDropTierRangeFormatText = "tiers {0} to {1}";
  std::string mayDropTiersFormatText = "tiers {0}";  // where one between them is missing
  std::string mayDropFormatText = "Blueprints for {0}";

  static void Describe(FieldTable& table);
};

struct DailyChallengeViewModel : ChallengeViewModel {
  RaceInfoPlayerCarViewModel carViewModel;
  bool isAutoRaceAvaliable = false;
  schema::CarClass selectedClass = schema::CarClass::None;
  bool allClassesAvaliable = false;
  // In the order of the class's races, without those that have no goal.
  std::vector<DifficultyViewModel> difficulties;
  int rewardRacesMaxCount = 0;  // of a day, whose rewards an ad can triple
};

class DailyChallengeViewModelHelper {
 public:
  void Init(
      const DailyChallengeStartRaceData* lastStartedRaceData);  // only the first call after Reset counts
  // Also clears the flag that makes Init ignore later calls.
  void Reset() { *this = {}; }
  void UpdateModel(DailyChallengeViewModel& model, const DailyRacePtr& selectedRace,
                   const DailyChallengeScreenLocalization& texts, bool isTutorial) const;
  static void SetRewards(DifficultyViewModel& row, const std::vector<std::string>& rewards,
                         const DailyChallengeScreenLocalization& texts);

 private:
  std::vector<DifficultyViewModel> GetDifficulties(const ActiveDailyChallengeCarClass& races,
                                                   const std::string& selectedRaceId,
                                                   const DailyChallengeScreenLocalization& texts) const;

  // Not owned: the data must outlive its use here. Changes to it show at the next UpdateModel
  // without another Init.
  const DailyChallengeStartRaceData* _lastStartedRaceData = nullptr;
  // The first tells that Init was called, the second that it was given a pointer.
  bool _isInitialized = false, _isValid = false;
};

}  // namespace zr
