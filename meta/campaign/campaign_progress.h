#pragma once

#include <string>

// The server's flags for one tier, chapter or race, copied from the progress record that CampaignManager holds. What
// the record doesn't mention is locked, and nothing in it is reached or claimed.
namespace zr {

struct CampaignTierProgress {
  bool isUnlocked = false;
  int progressPercent = 0;  // 0 to 100
  bool firstRewardReceived = false, secondRewardReceived = false, thirdRewardReceived = false;

  static CampaignTierProgress GetProgress(const std::string& tierId);
};

struct CampaignChapterProgress {
  bool normalUnlocked = false, proUnlocked = false;
  bool firstRewardReceived = false, secondRewardReceived = false, thirdRewardReceived = false;
  bool allHiddenObjectRewardClaimed = false, allTricksRewardClaimed = false,
       chapterCompletedRewardClaimed = false;

  static CampaignChapterProgress GetProgress(const std::string& chapterId);
};

struct CampaignRaceProgress {
  bool isUnlocked = false;
  bool wasPlayedBefore = false;
  bool oneStarReached = false, twoStarsReached = false, threeStarsReached = false;
  bool hiddenGoalReached = false, tricksGoalReached = false, additionalGoalReached = false;
  int replaysToday = 0;  // by the server's calendar
  int numStars = 0;      // a star counts only with those before it

  static CampaignRaceProgress GetProgress(const std::string& raceId);
};

}  // namespace zr
