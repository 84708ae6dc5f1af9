#pragma once

#include <string>
#include <vector>

#include "ui/screens/campaign/chapter/campaign_chapter_race_view.h"

namespace zr {

class ChapterCompletedRewardView;
class ChapterInfoView;
class ChapterProgressRewardView;
class ChapterStarRewardView;

class CampaignChapterScreenView : public Component {
 public:
  void Init(CampaignChapterRaceView::OnSelect onSelectRace, const std::function<void()>& onSelectReward);
  Routine Repaint(CampaignChapterScreenViewModel model);

  static void Describe(FieldTable& table);

 private:
  void RepaintMap(const CampaignChapterScreenViewModel& model);
  void RepaintRewards(const CampaignChapterScreenViewModel& model);

  // --- settings ---
  Ref<Button> _switchToggle;  // of the pro mode, which doesn't exist yet
  Ref<Label> _starsLabel;
  Color _defaultProgressColor, _rewardProgressColor;
  std::vector<Ref<CampaignChapterRaceView>> _races;  // those beyond the chapter's races are hidden
  std::vector<Ref<Image>> _roads;                    // each leads from the race of its index to the next
  Ref<ChapterInfoView> _infoLabel;
  std::vector<Ref<ChapterStarRewardView>> _starProgressRewards;
  Ref<ChapterProgressRewardView> _hiddenObjectsProgressReward, _tricksProgressReward;
  Ref<ChapterCompletedRewardView> _chapterCompleteReward;
  std::string _countText = "{0}/{1}";
  std::string _comingSoonProModeText = "Pro mode is coming soon";  // a text key

  CampaignChapterRaceView::OnSelect _onSelectRace;
};

}  // namespace zr
