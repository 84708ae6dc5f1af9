/*
 * Turns a campaign chapter into the plain data that the map screen shows: races, star rewards,
 * collected goals, the completion reward and the tier's info. GetViewModel creates the model and
 * passes it through the Fill functions, each of which writes its own part. It is not a pure read:
 * FillRaces also clears the mark of the recently unlocked race, so building a model uses up that
 * race's effect.
 */
#include "ui/screens/campaign/chapter/campaign_chapter_view_model.h"

#include "meta/campaign/campaign_manager.h"
#include "platform/core/log.h"
#include "schema/types/campaign.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

CampaignChapterScreenViewModel CampaignChapterScreenViewModelHelper::GetViewModel(
    const CampaignChapterPtr& chapter, const std::string& chapterId) {
  Model model;
  // The caller gets a default model and not a failure. Its empty starsProgress is what the view
  // takes as the sign of a missing chapter.
  if (!chapter) {
    LogError("Chapter is null: {0}", chapterId);
    return model;
  }

  FillRaces(model, *chapter);
  model.starsCount = chapter->CurrentStars();
  model.starsMaxCount = ActiveCampaignChapter::maxStars;
  // The rewards must be added in ascending order, since each one builds its target on the one
  // before it.
  for (int i = 0; i < std::ssize(chapter->StarRewards()); ++i) FillStarReward(model, i, *chapter);
  FillHiddenObjectProgress(model, *chapter);
  FillTricksProgress(model, *chapter);
  FillChapterCompletedReward(model, *chapter);
  FillChapterInfo(model, *chapter);
  return model;
}

void CampaignChapterScreenViewModelHelper::FillRaces(Model& model, const ActiveCampaignChapter& chapter) {
  CampaignUnlocks& unlocks = CampaignManager::Instance()->Unlocks();
  for (const CampaignRacePtr& race : chapter.Races()) {
    const CampaignRaceProgress& progress = race->Progress();
    Model::RaceViewModel node{.raceId = race->Id(),
                              .isMainRace = race->IsMainRace(),
                              .isNew = !progress.oneStarReached && !progress.additionalGoalReached,
                              .isUnlocked = progress.isUnlocked,
                              .chapter = race->RaceSerialId(),
                              .newVfx = race->Id() == unlocks.RecentlyUnlockedRaceId()};
    // The flag counts as 0 or 1. The view derives the filled roads from this sum alone, which fits
    // as long as races are unlocked in map order.
    model.unlockedRacesCount += node.isUnlocked;

    if (node.newVfx) {
      // Cleared as soon as it has been read, so that the next repaint doesn't play the effect
      // again. The node keeps its own newVfx flag.
      unlocks.ClearUnlockedRace();
      // The current node has not been added yet, so back() is the race before it, whose result is
      // celebrated together with the new road. The first race has none before it.
      if (!model.races.empty()) model.races.back().unlockVfx = true;
    }
    // An optional race keeps the model's defaults for stars, goals and reward, which its node
    // doesn't paint.
    if (node.isMainRace) {
      node.starsCount = progress.numStars;
      node.isHiddenObjectCompleted = progress.hiddenGoalReached;
      node.isTricksCompleted = progress.tricksGoalReached;
      // The node has room for one reward, so only the first is passed on; without rewards the
      // string stays as it is and no icon is painted.
      if (const ItemList rewards = race->GetCurrentRewards(); !rewards.empty()) node.reward = rewards.front();
    }
    model.races.push_back(std::move(node));
  }
}

void CampaignChapterScreenViewModelHelper::FillStarReward(Model& model, int index,
                                                          const ActiveCampaignChapter& chapter) {
  const ActiveCampaignChapter::StarReward& reward = chapter.StarRewards()[size_t(index)];
  // Each reward stores only the stars it needs beyond the one before, while the model holds
  // running totals: steps of 5, 10 and 15 become targets of 5, 15 and 30.
  const int starsBefore = model.starsProgress.empty() ? 0 : model.starsProgress.back().targetCount;
  model.starsProgress.push_back({.progress = reward.progress01,
                                 .reward = reward.reward,
                                 .canBeClaimed = RewardCanBeClaimed(index, chapter),
                                 .isClaimed = reward.isReceived,
                                 .targetCount = starsBefore + reward.stars});
}

bool CampaignChapterScreenViewModelHelper::RewardCanBeClaimed(int index,
                                                              const ActiveCampaignChapter& chapter) {
  // The conversion to size_t turns a negative index into a very large one, so this single
  // comparison rejects both ends.
  return size_t(index) < chapter.StarRewards().size() && chapter.StarRewards()[size_t(index)].CanBeClaimed();
}

void CampaignChapterScreenViewModelHelper::FillHiddenObjectProgress(Model& model,
                                                                    const ActiveCampaignChapter& chapter) {
  model.hiddenObjectProgress = {.currentCount = chapter.CurrentHiddenObjects(),
                                .maxCount = ActiveCampaignChapter::maxHiddenObjects,
                                .rewards = *chapter.Prefab().allHiddenObjectsReward,
                                .isClaimed = chapter.Progress().allHiddenObjectRewardClaimed,
                                .canBeClaimed = chapter.CanClaimAllHiddenObjectsReward()};
}

void CampaignChapterScreenViewModelHelper::FillTricksProgress(Model& model,
                                                              const ActiveCampaignChapter& chapter) {
  model.tricksProgress = {.currentCount = chapter.CurrentTricks(),
                          .maxCount = ActiveCampaignChapter::maxTricks,
                          .rewards = *chapter.Prefab().allTricksReward,
                          .isClaimed = chapter.Progress().allTricksRewardClaimed,
                          .canBeClaimed = chapter.CanClaimAllTricksReward()};
}

void CampaignChapterScreenViewModelHelper::FillChapterCompletedReward(Model& model,
                                                                      const ActiveCampaignChapter& chapter) {
  model.completedReward = {.isClaimed = chapter.Progress().chapterCompletedRewardClaimed,
                           .rewards = *chapter.Prefab().chapterCompletedReward,
                           .canBeClaimed = chapter.CanClaimChapterCompletedReward()};
}

void CampaignChapterScreenViewModelHelper::FillChapterInfo(Model& model,
                                                           const ActiveCampaignChapter& chapter) {
  model.info.carClass = chapter.Class();
  model.info.tierProgressInPercents = CountChapterProgressPercent(chapter);
  // A chapter may have no tier, and the icon then keeps its default. The background set here
  // remains only if the chapter has no races.
  if (const CampaignTierPtr tier = chapter.Tier()) {
    model.info.tierComplexityIcon = tier->GetComplexityIcon();
    model.info.tierBackground = tier->GetSmallBackgroundIcon();
  }
  // The city in which the chapter ends is its own; on the way there a race may lead elsewhere.
  if (!chapter.Races().empty()) model.info.tierBackground = chapter.Races().back()->Scene();
}

int CampaignChapterScreenViewModelHelper::CountChapterProgressPercent(const ActiveCampaignChapter& chapter) {
  const auto& settings = RemotePrefabsManager::Prefabs().campaignProgressSettings;
  // Guards the access to the first entry below, the only one that is used.
  if (settings.empty()) {
    LogError("CampaignProgressSettings is invalid! (Null or empty)");
    return 0;
  }

  // The weights need not add up to exactly 100.
  if (chapter.CurrentStars() == ActiveCampaignChapter::maxStars && chapter.AllHiddenObjectCollected() &&
      chapter.AllTricksCompleted())
    return 100;

  const schema::CampaignProgressSettings& weights = *settings[0];
  // Each weight is the percentage for a single piece: with weights 2, 1 and 1, a chapter with 10
  // stars, 3 hidden objects and 4 tricks gets 20 + 3 + 4 = 27.
  return ToInteger<int>(*weights.starProgressPercent * chapter.CurrentStars() +
                        *weights.hiddenObjectProgressPercent * chapter.CurrentHiddenObjects() +
                        *weights.trickProgressPercent * chapter.CurrentTricks());
}

}  // namespace zr
