/*
 * Shows the campaign's tiers as a row that scrolls sideways, along with the totals of stars,
 * tricks and hidden objects. Init must come before the first Repaint, which fills the blocks and
 * then scrolls through TryCenter.
 */
#pragma once

#include <string>
#include <vector>

#include "platform/animation/tween.h"
#include "ui/framework/lists/ui_pool.h"
#include "ui/screens/campaign/tiers/campaign_main_view_model.h"

namespace zr {

class CampaignBlockView;
class Image;
class Label;
class ScrollView;
class UICampaignComplexityLabel;

class CampaignMainScreenView : public Component {
 public:
  void Init(OnSelectCampaignTier onSelectChapter, OnSelectCampaignChapter onSelectSmallChapter);
  Routine Repaint(IScreenEntityViewModel* viewModel);

  // Scrolls to a tier after a moment. A negative index scrolls nowhere.
  void TryCenter(int tierIndex, int chapterIndex = 0);

  static void Describe(FieldTable& table);

 private:
  void RepaintTotals(const CampaignMainScreenViewModel& model);

  // --- settings ---
  Ref<ScrollView> _scroll;
  Ref<CampaignBlockView> _blockPrefab;
  Ref<UICampaignComplexityLabel> _tierComplexity;
  Ref<Image> _progress;
  Ref<Label> _starsProgressLabel, _starsTotalLabel, _tricksTotalLabel, _hiddenObjectTotalLabel;
  // TryCenter turns indices into a scroll position with these: tier 1 with chapter 0 lies at -30 -
  // 580 = -610.
  float _cardWidth = 580, _chapterCardWidth = 580, _centerOnShift = -30;  // canvas units
  float _centerOnDuration = 0.5f, _centerOnDelay = 0.5f;                  // seconds
  std::vector<Ref<SceneObject>> _nextTierProgressObjects;
  // {0} is the count reached. {1} is the maximum or, in the progress text, the stars for the next
  // tier.
  std::string _progressCountText = "{0}/{1}", _starsCountText = "{0}/{1}", _hiddenObjectCountText = "{0}/{1}",
              _tricksCountText = "{0}/{1}";

  // --- state ---
  UIPool<CampaignBlockView> _chapters;
  OnSelectCampaignTier _onSelectChapter;
  OnSelectCampaignChapter _onSelectSmallChapter;
  int _openedChapterIndex = -1;  // the tier that was centred last
  Tween _centerOnTween;
};

}  // namespace zr
