/*
 * Paints one campaign tier as a card and handles its taps. Repaint stores what later calls need,
 * then either takes the coming-soon path or paints the card, slides it open or shut and starts its
 * tiles. A tap only calls back through the function given to Init; the card changes its width when
 * the next Repaint says so. Slides share _openCloseTween, so a running one is killed before
 * another starts or the width is set at once.
 */
#include "ui/screens/campaign/tiers/campaign_block_view.h"

#include "platform/canvas/layout.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/campaign/tiers/campaign_chapter_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<CampaignBlockView>;

void CampaignBlockView::Init(OnSelectCampaignTier onSelectChapter,
                             const OnSelectCampaignChapter& onSelectSmallChapter) {
  _onSelectChapter = std::move(onSelectChapter);
  UIHelper::SetAction(_button, this, [this] { OnClick(); });
  // Hidden tiles get the callback too, since a later Repaint may show them without another Init.
  for (const Ref<CampaignChapterView>& tile : _chapterSmallViews) tile->Init(onSelectSmallChapter);
}

// The model is taken by value because a coroutine's reference parameters may dangle once it has
// suspended.
Routine CampaignBlockView::Repaint(CampaignMainScreenViewModel::Block model, bool isOpened) {
  _index = model.index;
  // Capped at the number of tiles, and set before Open, which derives the card's width from it.
  _chapterCount = std::min(model.smallChapters.size(), _chapterSmallViews.size());
  _isComingSoon = model.smallChapters.empty();

  // The card that announces a new tier has no tiles, and gets no chapters either.
  const bool showsComingSoon = _isComingSoon && !_chapterSmallViews.empty();
  SetActiveSafe(_comingSoonHolder, showsComingSoon);
  SetActiveSafe(_sectionIcon, !showsComingSoon);
  // Leaves _isUnlocked and _starsToUnlock as they were; OnClick returns on _isComingSoon before
  // reading them.
  if (showsComingSoon) co_return RepaintComingSoon();

  RepaintCard(model);
  // Jumps to the closed width first, so that an Open right after it slides from there and not from
  // the width of an earlier repaint.
  if (model.closedOnStart) SetClosedState();
  isOpened&& _isUnlocked ? Open() : Close();
  RepaintChapters(model.smallChapters);
  SetActiveSafe(_notification, model.notification);
  _starsToUnlock = model.starsToUnlock;
  co_await NextFrame();
}

void CampaignBlockView::RepaintComingSoon() {
  IconManager::GetCampaignBackAsync(_comingSoonBackId, _back);
  SetActiveSafe(_icon, false);
  SetClosedState();
  SetActiveSafe(_carTireView, false);
  SetActiveSafe(std::vector{_lockedStateHolder, _unlockedStateHolder, _notification}, false);
  _animator->SetEnabled(false);
}

void CampaignBlockView::RepaintCard(const CampaignMainScreenViewModel::Block& model) {
  _animator->SetEnabled(model.unlockEffect);
  if (model.unlockEffect) _animator->SetTrigger("Unlocking");

  SetActiveSafe(_icon, true);
  _isUnlocked = model.unlocked;
  IconManager::GetCampaignSectionAsync(model.sectionIcon, _sectionIcon);
  SetActiveSafe(_carTireView, true);
  if (_carTireView) _carTireView->Set(model.carTier);
  // An unlocked tier has a background named after its car tier, while locked ones share a single
  // background.
  IconManager::GetCampaignBackAsync(_isUnlocked ? ToText(model.carTier) : _lockedBackId, _back);

  SetActiveSafe(_lockedStateHolder, !_isUnlocked);
  SetActiveSafe(_unlockedStateHolder, _isUnlocked);
  if (!_isUnlocked)
    _lockedLabel->SetText(model.unlockValue);
  else if (_progressBar)
    _progressBar->fillAmount = model.progress;
  IconManager::GetCampaignBackAsync(model.icon, _icon);
}

void CampaignBlockView::RepaintChapters(const std::vector<CampaignMainScreenViewModel::Chapter>& chapters) {
  // Chapters beyond the number of tiles are not shown. Each tile's routine is started and not
  // awaited, so the card doesn't wait for the tiles' sprites.
  for (size_t i = 0; i < _chapterSmallViews.size(); ++i) {
    SetActiveSafe(_chapterSmallViews[i], i < chapters.size());
    if (i < chapters.size()) StartRoutine(_chapterSmallViews[i]->Repaint(chapters[i]));
  }
}

void CampaignBlockView::OnClick() {
  if (_isComingSoon || !_onSelectChapter) return;
  // The empty text is what tells the receiver that the tier is unlocked; a locked one sends the
  // message to show.
  _onSelectChapter(_index, _isUnlocked ? "" : Format(Localize(_lockedNotificationText), _starsToUnlock));
}

void CampaignBlockView::Open() {
  SetActiveSafe(_smallChaptersHolder, true);
  // With 3 chapters in 5 tiles the share is 0.6, and the default widths give 440 + 0.6 * 1220 =
  // 1172. A card without tiles opens fully.
  const float usedShare =
      _chapterSmallViews.empty() ? 1 : float(_chapterCount) / float(_chapterSmallViews.size());
  SlideTo(Lerp(_closedWidth, _openedWidth, usedShare));
}

void CampaignBlockView::Close() {
  SlideTo(_closedWidth);
  // Has to follow SlideTo, which replaces the tween. The tiles stay visible until the card has
  // narrowed.
  _openCloseTween.OnComplete([this] { SetActiveSafe(_smallChaptersHolder, false); });
}

void CampaignBlockView::SetClosedState() {
  // A slide still running would overwrite the width set below at its next step.
  _openCloseTween.Kill();
  SetActiveSafe(_smallChaptersHolder, false);
  SetWidth(_closedWidth);
}

// Each step starts from the present width, so most of the way is covered early.
void CampaignBlockView::SlideTo(float width) {
  _openCloseTween.Kill();
  _openCloseTween = Tween::Run(this, 0.0f, 1.0f, _duration, [this, width](float way) {
                      // Going from 440 to 1660, a step at 0.5 gives 1050 and one at 0.6 then gives
                      // 1416, where a fixed start would give 1172. A step at 1 lands exactly on
                      // the target.
                      SetWidth(Lerp(Get<LayoutElement>()->preferred.x, width, way));
                    }).SetEase(_ease);
}

// In a row the layout decides the size, elsewhere the rectangle does.
void CampaignBlockView::SetWidth(float width) {
  // Written even where the rectangle decides, because SlideTo reads the present width back from
  // here.
  Get<LayoutElement>()->preferred.x = width;
  Get<AnchoredRect>()->SetSize(Axis::Horizontal, width);
}

void CampaignBlockView::Describe(FieldTable& table) {
  using Self = CampaignBlockView;
  table.Field("chapterSmallViews", &Self::_chapterSmallViews);
  // The fields given "none" are used only through SetActiveSafe or behind a null check; keep it so
  // when adding uses.
  table.Field("smallChaptersHolder", &Self::_smallChaptersHolder, "none");
  table.Field("carTireView", &Self::_carTireView, "none").Field("progressBar", &Self::_progressBar, "none");
  table.Field("back", &Self::_back).Field("sectionIcon", &Self::_sectionIcon).Field("icon", &Self::_icon);
  table.Field("button", &Self::_button).Field("lockedStateHolder", &Self::_lockedStateHolder);
  table.Field("unlockedStateHolder", &Self::_unlockedStateHolder);
  table.Field("comingSoonHolder", &Self::_comingSoonHolder, "none").Field("lockedLabel", &Self::_lockedLabel);
  table.Field("notification", &Self::_notification).Field("animator", &Self::_animator);
  table.Field("lockedNotificationText", &Self::_lockedNotificationText);
  table.Field("lockedBackId", &Self::_lockedBackId).Field("comingSoonBackId", &Self::_comingSoonBackId);
  table.Field("duration", &Self::_duration).Field("ease", &Self::_ease);
  table.Field("openedWidth", &Self::_openedWidth).Field("closedWidth", &Self::_closedWidth);
}

}  // namespace zr
