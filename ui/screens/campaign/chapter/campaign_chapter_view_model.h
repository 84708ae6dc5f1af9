#pragma once

#include <memory>
#include <string>
#include <vector>

#include "schema/enumerations/common.h"
#include "server/rules/currencies.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class ActiveCampaignChapter;

struct CampaignChapterScreenViewModel : ScreenViewModel {
  struct RaceViewModel {
    std::string raceId;
    bool isMainRace = false;
    int starsCount = 0;
    bool isTricksCompleted = false, isHiddenObjectCompleted = false;
    std::string reward;  // of a main race; may be empty
    bool isNew = false;  // it was never won
    bool isUnlocked = false;
    std::string chapter;     // the race's serial id, such as "3.2"
    bool newVfx = false;     // it was unlocked just now
    bool unlockVfx = false;  // it has unlocked the next race just now
  };
  struct StarRewardProgress {
    float progress = 0;
    std::string reward;
    bool canBeClaimed = false, isClaimed = false;
    int targetCount = 0;  // stars in all
  };
  struct RewardProgress {
    int currentCount = 0, maxCount = 0;
    ItemList rewards;
    bool isClaimed = false, canBeClaimed = false;
  };
  struct ChapterCompletedReward {
    bool isClaimed = false;
    ItemList rewards;
    bool canBeClaimed = false;
  };
  struct ChapterInfo {
    std::string tierComplexityIcon;
    schema::CarClass carClass = schema::CarClass::None;
    int tierProgressInPercents = 0;
    std::string tierBackground;
  };

  int starsCount = 0, starsMaxCount = 0, unlockedRacesCount = 0;
  std::vector<RaceViewModel> races;
  std::vector<StarRewardProgress> starsProgress;  // three; none without a chapter
  RewardProgress hiddenObjectProgress, tricksProgress;
  ChapterCompletedReward completedReward;
  ChapterInfo info;
};

class CampaignChapterScreenViewModelHelper {
 public:
  using Model = CampaignChapterScreenViewModel;

  // Uses up the mark of the race that was unlocked just now. Empty, with an error, when the chapter is null.
  static Model GetViewModel(const std::shared_ptr<ActiveCampaignChapter>& chapter,
                            const std::string& chapterId);
  static int CountChapterProgressPercent(const ActiveCampaignChapter& chapter);
  static bool RewardCanBeClaimed(int index, const ActiveCampaignChapter& chapter);

 private:
  static void FillRaces(Model& model, const ActiveCampaignChapter& chapter);
  static void FillStarReward(Model& model, int index, const ActiveCampaignChapter& chapter);
  static void FillHiddenObjectProgress(Model& model, const ActiveCampaignChapter& chapter);
  static void FillTricksProgress(Model& model, const ActiveCampaignChapter& chapter);
  static void FillChapterCompletedReward(Model& model, const ActiveCampaignChapter& chapter);
  static void FillChapterInfo(Model& model, const ActiveCampaignChapter& chapter);
};

}  // namespace zr
