/*
 * Shows one page of a comic chosen by type and keeps the title, caption, page counter, arrows and
 * the close and OK buttons in step with it. A repaint hides the comics, looks up the one for the
 * model and lets it settle which page is shown. That page number is stored and read by the steps
 * that follow, so their order matters. The arrows only report the stored page to the callbacks
 * from Init; a new page appears with the next Repaint. OK carries its state from one repaint to
 * the next, until ResetView clears it.
 */
#include "ui/tutorial/comics/comics_tutorial_view.h"

#include <algorithm>
#include <utility>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "ui/framework/rewards/ui_helper.h"

namespace zr {

template struct Registered<ComicsTutorialStatePageView>;
template struct Registered<ComicsTutorialStateView>;
template struct Registered<ComicsTutorialView>;

// --- a comic ---

void ComicsTutorialStateView::Init() {
  // The old value of the flag decides, so the children are collected once. Pages added after the
  // first call are not picked up.
  if (!std::exchange(_isInitialized, true))
    _pages = Object().GetAllInChildren<ComicsTutorialStatePageView>(true);
}

int ComicsTutorialStateView::Show(int page) {
  Init();
  if (_pages.empty()) {
    LogError("No state view pages. Requested page number '{0}'", page);
    return 0;
  }
  Object().SetActive(true);
  // Brings any request into range: with 3 pages, 0 becomes 1 and 7 becomes 3. The check for an
  // empty list has to come first, because std::clamp needs a lower bound no greater than the upper
  // one.
  page = std::clamp(page, 1, int(_pages.size()));
  // Indices count from 0 and pages from 1, so page 2 turns on index 1 and turns the rest off.
  for (size_t i = 0; i < _pages.size(); ++i) SetActiveSafe(_pages[i], int(i) + 1 == page);
  return page;
}

// --- the view ---

void ComicsTutorialView::Init(const OnLeaf& onClickLeft, const OnLeaf& onClickRight,
                              const std::function<void()>& onClickOk,
                              const std::function<void()>& onClickClose) {
  // The callback is copied into the lambda, but the page number is read through this at the click,
  // so the listener gets the page shown then.
  UIHelper::SetAction(_btnLeftArrow, this, [this, onClickLeft] { onClickLeft(_actualPageNumber); });
  UIHelper::SetAction(_btnRightArrow, this, [this, onClickRight] { onClickRight(_actualPageNumber); });
  UIHelper::SetAction(_btnOk, this, onClickOk);
  UIHelper::SetAction({_btnClose, _btnFade}, this, onClickClose);
}

void ComicsTutorialView::Repaint(const Model& model) {
  RepaintBtnClose(model);
  RepaintState(model);
}

void ComicsTutorialView::RepaintBtnClose(const Model& model) {
  SetActiveSafe(_btnClose, !model.isTutorialStep);
  // The fade runs the same action as the close button, so it has to be blocked along with it. It
  // stays visible and only stops reacting.
  _btnFade->interactable = !model.isTutorialStep;
}

void ComicsTutorialView::RepaintState(const Model& model) {
  // Has to run before Show, which turns the chosen comic on again. When no comic is found, none
  // stays visible from the last repaint.
  HideAllStatView();
  const StateInfo* info = GetStateInfo(model.comicsType);
  // A type without an entry logs both errors, an entry without a view only the second. Either way
  // the repaint goes on, with page 0 of 0.
  const Ref<ComicsTutorialStateView> comic = info ? info->stateView : nullptr;
  if (!info) LogError("No state info for comics '{0}'", model.comicsType);
  if (!comic) LogError("No state info view for comics '{0}'", model.comicsType);
  RepaintTitle(comic);
  // Show also collects the pages on first use, so the page count can only be read after it.
  _actualPageNumber = comic ? comic->Show(model.pageNumber) : 0;
  const int pageCount = comic ? int(comic->Pages().size()) : 0;
  RepaintDescription(comic);
  RepaintLeaflet(model, pageCount);
  RepaintBtnOk(model, pageCount);
}

void ComicsTutorialView::HideAllStatView() {
  for (const StateInfo& info : _allStateInfo) SetActiveSafe(info.stateView, false);
}

const ComicsTutorialView::StateInfo* ComicsTutorialView::GetStateInfo(DynamicTutorialComicsType type) const {
  // If two entries have the same type, the first one wins. The result points into the vector and
  // holds only while that isn't changed.
  const auto found = std::ranges::find(_allStateInfo, type, &StateInfo::type);
  return found == _allStateInfo.end() ? nullptr : &*found;
}

void ComicsTutorialView::RepaintTitle(Ref<ComicsTutorialStateView> comic) {
  _labelTitle->text = comic ? Localize(comic->TitleText()) : "";
}

void ComicsTutorialView::RepaintDescription(Ref<ComicsTutorialStateView> comic) {
  SetActiveSafe(_labelDescription, _actualPageNumber > 0);
  // A page above 0 can only come from Show, so the comic is set here and the index is within its
  // pages.
  if (_actualPageNumber > 0)
    _labelDescription->text = Localize(comic->Pages()[size_t(_actualPageNumber - 1)]->DescriptionText());
}

void ComicsTutorialView::RepaintLeaflet(const Model& model, int pageCount) {
  // True on page 2 of 3, false on page 3 of 3 and also on 0 of 0.
  const bool hasNextPage = _actualPageNumber < pageCount;
  SetActiveSafe(_labelPageCounter, pageCount > 1);
  _labelPageCounter->text = Format(_pageCounterFormatText, _actualPageNumber, pageCount);
  SetActiveSafe(_btnLeftArrow, !model.isTutorialStep && _actualPageNumber > 1);
  SetActiveSafe(_btnRightArrow, hasNextPage);
  SetActiveSafe(_tutorialFinger, false);
  // A finger still waiting from the previous repaint would otherwise appear on a page that has
  // nothing to leaf to.
  _delayShowTutorialFingerCoroutine.Stop();
  if (hasNextPage && model.isTutorialStep)
    _delayShowTutorialFingerCoroutine = CoroutineStarter::InvokeAfterDelay(
        this, model.delayShowTutorialFingerSeconds, [this] { SetActiveSafe(_tutorialFinger, true); });
}

void ComicsTutorialView::RepaintBtnOk(const Model& model, int pageCount) {
  SetActiveSafe(_btnOk, true);
  // Once OK is shown or its fade is scheduled, further repaints leave it alone, so they neither
  // restart the fade nor hide the button.
  if (_isButtonOkAnimated) return;
  if (!model.isTutorialStep) return CompleteBtnOkAnimate();
  ResetBtnOkAnimate();
  // On page 1 of 3 the button stays transparent and blocked. Without pages 0 < 0 is false, so OK
  // still fades in and the player can leave.
  if (_actualPageNumber < pageCount) return;
  _isButtonOkAnimated = true;
  // The button accepts presses from the start of the fade, not just from its end.
  _btnOkAnimateTween = Tween::Run(this, 0.0f, 1.0f, model.durationButtonOkAnimateSeconds,
                                  [this](float alpha) { _btnOkCanvasGroup->alpha = alpha; })
                           .SetDelay(model.delayButtonOkAnimateSeconds)
                           .OnStart([this] { _btnOk->interactable = true; })
                           .OnComplete([this] { CompleteBtnOkAnimate(); });
}

void ComicsTutorialView::SetBtnOkShown(bool isShown) {
  // A running fade has to end first, or it would go on writing its own alpha over the one set
  // below.
  _btnOkAnimateTween.Kill();
  _isButtonOkAnimated = isShown;
  if (_btnOkCanvasGroup) _btnOkCanvasGroup->alpha = isShown ? 1 : 0;
  if (_btnOk) _btnOk->interactable = isShown;
}

// --- fields ---

void ComicsTutorialStatePageView::Describe(FieldTable& table) {
  table.Field("descriptionText", &ComicsTutorialStatePageView::_descriptionText);
}

void ComicsTutorialStateView::Describe(FieldTable& table) {
  table.Field("titleText", &ComicsTutorialStateView::_titleText);
}

void ComicsTutorialView::StateInfo::Describe(FieldTable& table) {
  table.Field("type", &StateInfo::type).Field("stateView", &StateInfo::stateView);
}

// Lists the settings only. The page number, the routine, the tween and the flag are run-time state
// and stay out.
void ComicsTutorialView::Describe(FieldTable& table) {
  using Self = ComicsTutorialView;
  table.Field("labelTitle", &Self::_labelTitle).Field("labelDescription", &Self::_labelDescription);
  table.Field("labelPageCounter", &Self::_labelPageCounter);
  table.Field("btnLeftArrow", &Self::_btnLeftArrow).Field("btnRightArrow", &Self::_btnRightArrow);
  table.Field("btnOk", &Self::_btnOk).Field("btnOkCanvasGroup", &Self::_btnOkCanvasGroup);
  table.Field("btnClose", &Self::_btnClose).Field("btnFade", &Self::_btnFade);
  table.Field("tutorialFinger", &Self::_tutorialFinger).Field("allStateInfo", &Self::_allStateInfo);
  table.Field("pageCounterFormatText", &Self::_pageCounterFormatText);
}

}  // namespace zr
