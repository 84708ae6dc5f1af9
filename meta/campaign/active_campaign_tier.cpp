/*
 * Builds a campaign tier with its chapters and keeps track of which of its three rewards can be
 * claimed. Create makes the chapters in the order of the record, then reads the tier's progress.
 * The percentage comes with that progress and isn't computed from the chapters.
 */
#include "meta/campaign/active_campaign_tier.h"

#include <algorithm>

#include "platform/core/log.h"
#include "schema/types/campaign.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

CampaignTierPtr ActiveCampaignTier::Create(std::shared_ptr<schema::TCampaignTier> prefab) {
  auto tier = std::make_shared<ActiveCampaignTier>();
  tier->_prefab = std::move(prefab);
  int number = 0;  // a faulty entry uses up its number, so that the others keep theirs
  for (const std::string& id : tier->_prefab->chapterIds) {
    // Counted before the checks: if the second of three ids is empty, the chapters get the numbers
    // 1 and 3.
    number++;
    if (id.empty())
      LogError("[CAMPAIGN] ActiveCampaignTier.InitChapters(): chapterId is null or empty!");
    else if (CampaignChapterPtr chapter = ActiveCampaignChapter::Create(id, number, tier))
      tier->_chapters.push_back(std::move(chapter));
  }
  tier->UpdateProgress();
  return tier;
}

const std::string& ActiveCampaignTier::Id() const { return _prefab->id; }
const std::string& ActiveCampaignTier::GetComplexityIcon() const { return _prefab->complexityIcon; }
const std::string& ActiveCampaignTier::GetSmallBackgroundIcon() const {
  return _prefab->smallBackgroundSprite;
}

CampaignChapterPtr ActiveCampaignTier::GetChapterById(std::string_view id) const {
  auto found = std::ranges::find(_chapters, id, &ActiveCampaignChapter::Id);
  return found == _chapters.end() ? nullptr : *found;
}

void ActiveCampaignTier::UpdateProgress() {
  _progress = CampaignTierProgress::GetProgress(Id());
  const auto& settings = RemotePrefabsManager::Prefabs().campaignProgressSettings;
  if (settings.empty()) {
    LogError("CampaignProgressSettings prefab is not found or empty!");
    // The progress is already new at this point, but the claim flags keep their former values, at
    // first all false.
    return;
  }
  const int percent = _progress.progressPercent;
  // Only the first settings row counts. Reaching a threshold exactly is enough: at 60 percent, a
  // reward set at 60 can be claimed unless it was already received.
  _rewardCanBeClaimed = {
      percent >= settings[0]->tierProgressFirstRewardPercent && !_progress.firstRewardReceived,
      percent >= settings[0]->tierProgressSecondRewardPercent && !_progress.secondRewardReceived,
      percent >= settings[0]->tierProgressThirdRewardPercent && !_progress.thirdRewardReceived};
}

}  // namespace zr
