#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "meta/campaign/active_campaign_chapter.h"

namespace zr::schema {
struct TCampaignTier;
}

namespace zr {

// One tier of the campaign: its chapters, and three rewards for the share of their goals that the player has reached.
class ActiveCampaignTier {
 public:
  static std::shared_ptr<ActiveCampaignTier> Create(std::shared_ptr<schema::TCampaignTier> prefab);

  const schema::TCampaignTier& Prefab() const { return *_prefab; }
  const std::string& Id() const;
  const std::string& GetComplexityIcon() const;
  const std::string& GetSmallBackgroundIcon() const;

  const std::vector<CampaignChapterPtr>& Chapters() const { return _chapters; }
  CampaignChapterPtr GetChapterById(std::string_view id) const;  // may be none

  void UpdateProgress();  // its own, not that of its chapters
  const CampaignTierProgress& Progress() const { return _progress; }
  bool IsUnlocked() const { return _progress.isUnlocked; }
  int ProgressPercent() const { return _progress.progressPercent; }
  const std::array<bool, 3>& RewardCanBeClaimed() const { return _rewardCanBeClaimed; }

 private:
  std::shared_ptr<schema::TCampaignTier> _prefab;
  std::vector<CampaignChapterPtr> _chapters;
  CampaignTierProgress _progress;
  std::array<bool, 3> _rewardCanBeClaimed{};
};

using CampaignTierPtr = std::shared_ptr<ActiveCampaignTier>;

}  // namespace zr
