/*
 * Paints the row of campaign tiers and the campaign's totals from a view model. Init has to run
 * before the first Repaint, because it gives the pool its prefab and stores the two callbacks that
 * every repaint hands on to the blocks. Repaint writes the totals, waits for the pictures, fills
 * one pooled block for each tier and ends by scrolling to what was unlocked just now or, failing
 * that, to the open tier.
 */
#include "ui/screens/campaign/tiers/campaign_main_screen_view.h"

#include "platform/canvas/layout.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/scroll_view.h"
#include "platform/core/log.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/screens/campaign/tiers/campaign_block_view.h"
#include "ui/screens/campaign/tiers/ui_campaign_complexity_label.h"

namespace zr {

template struct Registered<CampaignMainScreenView>;

void CampaignMainScreenView::Init(OnSelectCampaignTier onSelectChapter,
                                  OnSelectCampaignChapter onSelectSmallChapter) {
  _onSelectChapter = std::move(onSelectChapter);
  _onSelectSmallChapter = std::move(onSelectSmallChapter);
  // The prefab stands in the row itself, so its parent is where the blocks go. Repaint finds the
  // row in the same way.
  _chapters.Init(_blockPrefab, _blockPrefab->Object().Parent());
}

Routine CampaignMainScreenView::Repaint(IScreenEntityViewModel* viewModel) {
  const auto* model = dynamic_cast<const CampaignMainScreenViewModel*>(viewModel);
  // The cast gives null both for a null model and for one of another type. Either way the view
  // keeps what it showed before.
  if (!model) co_return LogInfo("campaign view model is null");

  // This comes before the wait, so the totals neither depend on the pictures nor need a tier to
  // exist.
  RepaintTotals(*model);
  if (model->chapters.empty()) co_return;

  // Once they are in memory, a card has them at once. Until then it would show those of another tier.
  std::vector<Routine> pictures;
  for (const CampaignMainScreenViewModel::Block& block : model->chapters) {
    for (const std::string& back : {block.icon, ToText(block.carTier)})
      pictures.push_back(IconManager::GetCampaignBackAsync(back, [](const Icon&) {}));
    pictures.push_back(IconManager::GetCampaignSectionAsync(block.sectionIcon, [](const Icon&) {}));
  }
  // The blocks below read the model after these waits, and only a pointer to it is held. The
  // caller must keep it alive until the routine ends.
  for (const Routine& picture : pictures) co_await picture;

  const Ref<SceneObject> row = _blockPrefab->Object().Parent();
  const auto blocks = _chapters.ReleaseAllExtraAndGetRangeIncludingActive(int(model->chapters.size()), row);
  for (size_t i = 0; i < blocks.size(); ++i) {
    blocks[i]->Object().SetSiblingIndex(int(i));  // the pool doesn't keep the order
    blocks[i]->Init(_onSelectChapter, _onSelectSmallChapter);
    // The blocks repaint on their own, and the scrolling below doesn't wait for them. With
    // openedChapter at -1 no index matches, so every block is painted as closed.
    StartRoutine(blocks[i]->Repaint(model->chapters[i], int(i) == model->openedChapter));
  }
  LayoutGroup::Rebuild(*_scroll->content);

  constexpr int none = CampaignMainScreenViewModel::none;
  // An unlocked chapter goes before an unlocked tier, and that before the open one. If all three
  // are -1, TryCenter gets -1 and the row stays where it is.
  if (model->unlockedChapter != none)
    TryCenter(model->unlockedTier, model->unlockedChapter);
  else
    TryCenter(model->unlockedTier != none ? model->unlockedTier : model->openedChapter);
}

void CampaignMainScreenView::RepaintTotals(const CampaignMainScreenViewModel& model) {
  const bool hasNextTier = model.nextTier != schema::CarTier::None;
  SetActiveSafe(_nextTierProgressObjects, hasNextTier);
  if (hasNextTier) {
    _tierComplexity->SetIcon(model.nextTierComplexityIcon);
    // The bar is clamped but the label isn't: a progress of 1.2 fills the bar, while the text
    // still shows the true star counts.
    _progress->fillAmount = Clamp01(model.progress);
    _starsProgressLabel->text = Format(_progressCountText, model.starsCount, model.startsToNextTier);
  }

  _starsTotalLabel->text = Format(_starsCountText, model.starsCount, model.maxStarsCount);
  _tricksTotalLabel->text = Format(_tricksCountText, model.tricksCount, model.maxTricksCount);
  _hiddenObjectTotalLabel->text =
      Format(_hiddenObjectCountText, model.hiddenObjectCount, model.maxHiddenObjectCount);
}

void CampaignMainScreenView::TryCenter(int tierIndex, int chapterIndex) {
  constexpr int chaptersInARow = 3;
  _openedChapterIndex = tierIndex;
  if (tierIndex < 0) return;

  // The content moves left, hence the minus signs. The remainder picks the chapter's column: with
  // the default sizes, tier 2 and chapter 4 (column 1) give -30 - 1160 - 580 = -1770.
  const float target = _centerOnShift - _cardWidth * float(tierIndex) -
                       _chapterCardWidth * float(chapterIndex % chaptersInARow);
  // A scroll still under way would go on writing the same position as the new one.
  _centerOnTween.Kill();
  _centerOnTween =
      Tween::Run(this, _scroll->content->anchoredPosition.x, target, _centerOnDuration, [this](float x) {
        // Beyond the row's ends the scroll view would spring back.
        const float lowest = std::min(_scroll->Viewport().Size().x - _scroll->content->Size().x, 0.0f);
        // With a viewport of 1920 and a content of 3000 the lowest position is -1080, so a target
        // of -1770 stops there. A row narrower than the viewport has 0 for both limits and doesn't
        // move.
        _scroll->content->anchoredPosition.x = Clamp(x, lowest, 0.0f);
      });
  _centerOnTween.SetDelay(_centerOnDelay).SetEase(Ease::InOutQuad);
}

// Lists the settings only. The pool, the callbacks and the tween are set while the program runs.
void CampaignMainScreenView::Describe(FieldTable& table) {
  using Self = CampaignMainScreenView;
  table.Field("scroll", &Self::_scroll).Field("blockPrefab", &Self::_blockPrefab);
  table.Field("tierComplexity", &Self::_tierComplexity).Field("progress", &Self::_progress);
  table.Field("starsProgressLabel", &Self::_starsProgressLabel)
      .Field("starsTotalLabel", &Self::_starsTotalLabel);
  table.Field("tricksTotalLabel", &Self::_tricksTotalLabel);
  table.Field("hiddenObjectTotalLabel", &Self::_hiddenObjectTotalLabel);
  table.Field("cardWidth", &Self::_cardWidth).Field("chapterCardWidth", &Self::_chapterCardWidth);
  table.Field("centerOnShift", &Self::_centerOnShift).Field("centerOnDuration", &Self::_centerOnDuration);
  table.Field("centerOnDelay", &Self::_centerOnDelay);
  table.Field("nextTierProgressObjects", &Self::_nextTierProgressObjects);
  table.Field("progressCountText", &Self::_progressCountText).Field("starsCountText", &Self::_starsCountText);
  table.Field("hiddenObjectCountText", &Self::_hiddenObjectCountText);
  table.Field("tricksCountText", &Self::_tricksCountText);
}

}  // namespace zr
