/*
 * Turns entries of the server's progress record into plain values, found by id in the record that
 * CampaignManager holds at the moment of the call. The result is a copy, so it doesn't follow a
 * later record until GetProgress is called again.
 */
#include "meta/campaign/campaign_progress.h"

#include "foundation/time/unbiased_time.h"
#include "meta/campaign/campaign_manager.h"
#include "platform/core/log.h"
#include "schema/types/campaign.h"

namespace zr {

CampaignTierProgress CampaignTierProgress::GetProgress(const std::string& tierId) {
  const auto record = CampaignManager::CampaignProgress().tiersProgress[tierId];
  if (!record) {
    LogInfo("[CampaignTierProgress] GetProgress: progress is null for tier {0}", tierId);
    return {};
  }
  LogInfo("[CampaignTierProgress] GetProgress: progress is NOT null for tier {0}. Unlocked = {1}", tierId,
          record->unlocked);
  // The percentage is forced into its range: 120 becomes 100 and -5 becomes 0.
  return {.isUnlocked = record->unlocked,
          .progressPercent = std::clamp(*record->progress, 0, 100),
          .firstRewardReceived = record->firstRewardReceived,
          .secondRewardReceived = record->secondRewardReceived,
          .thirdRewardReceived = record->thirdRewardReceived};
}

CampaignChapterProgress CampaignChapterProgress::GetProgress(const std::string& chapterId) {
  const auto record = CampaignManager::CampaignProgress().chaptersProgress[chapterId];
  if (!record) return {};
  // Normal and pro are copied as separate flags; neither is derived from the other.
  return {.normalUnlocked = record->unlocked,
          .proUnlocked = record->proDifficultyUnlocked,
          .firstRewardReceived = record->firstRewardReceived,
          .secondRewardReceived = record->secondRewardReceived,
          .thirdRewardReceived = record->thirdRewardReceived,
          .allHiddenObjectRewardClaimed = record->allHiddenObjectsRewardClaimed,
          .allTricksRewardClaimed = record->allTricksRewardClaimed,
          .chapterCompletedRewardClaimed = record->chapterCompletedRewardClaimed};
}

CampaignRaceProgress CampaignRaceProgress::GetProgress(const std::string& raceId) {
  const auto record = CampaignManager::CampaignProgress().racesProgress[raceId];
  if (!record) return {};
  // A last play time of 0 means never played, and then the days below aren't compared.
  const bool wasPlayed = record->lastPlayTime > 0;
  // The stored counter belongs to the day of the last play. With a counter of 99 and a last play
  // yesterday, replaysToday is 0, although the record still says 99.
  const bool wasPlayedToday = wasPlayed && StartOfDay(FromUnixTimeStampSeconds(record->lastPlayTime)) ==
                                               StartOfDay(UnbiasedTime::Now());
  // The flags go out as the server set them, but the count stops at the first gap: one and three
  // without two give 1 + 0 + 0 = 1, and all three give 3.
  const bool one = record->oneStarGoalReached, two = record->twoStarsGoalReached,
             three = record->threeStarsGoalReached;
  return {.isUnlocked = record->unlocked,
          .wasPlayedBefore = wasPlayed,
          .oneStarReached = one,
          .twoStarsReached = two,
          .threeStarsReached = three,
          .hiddenGoalReached = record->hiddenGoalReached,
          .tricksGoalReached = record->tricksGoalReached,
          .additionalGoalReached = record->additionalGoalReached,
          .replaysToday = wasPlayedToday ? *record->replayRewardsReceivedCounter : 0,
          .numStars = one + (one && two) + (one && two && three)};
}

}  // namespace zr
