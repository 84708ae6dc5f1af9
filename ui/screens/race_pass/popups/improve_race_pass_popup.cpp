/*
 * Leads from the popup to the pass offer, or back. The OK button closes this popup and opens
 * SeasonsPopupScreen; the other three buttons just hide it. The buttons are bound in OnShow, which
 * OnEnabled also calls.
 */
#include "ui/screens/race_pass/popups/improve_race_pass_popup.h"

#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/race_pass/popups/pass_offer_popup.h"

namespace zr {

template struct Registered<SeasonsTasksImproveRacePassView>;
template struct Registered<SeasonsTasksImproveRacePassPopup>;

void SeasonsTasksImproveRacePassView::Init(std::function<void()> onImprove,
                                           const std::function<void()>& onCancel) {
  UIHelper::SetAction(_btnOk, this, std::move(onImprove));
  UIHelper::SetAction({_btnCancel, _btnFade, _btnClose}, this, onCancel);
}

void SeasonsTasksImproveRacePassView::Describe(FieldTable& table) {
  using T = SeasonsTasksImproveRacePassView;
  table.Field("btnCancel", &T::_btnCancel).Field("btnClose", &T::_btnClose);
  table.Field("btnFade", &T::_btnFade).Field("btnOk", &T::_btnOk);
}

void SeasonsTasksImproveRacePassPopup::OnShow() {
  // Closing comes first, so that the offer doesn't open on top of this popup. The lambda needs no
  // capture because both calls are static.
  const auto improve = [] {
    Close();
    SeasonsPopupScreen::Open();
  };
  _view->Init(improve, &Hide);
}

void SeasonsTasksImproveRacePassPopup::OnEnabled() {
  // While a repaint runs, nothing is bound or started again. Otherwise the buttons get their
  // actions before the repaint begins.
  if (IsRepaint()) return;
  OnShow();
  StartRepaintAsync();
}

void SeasonsTasksImproveRacePassPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &SeasonsTasksImproveRacePassPopup::_view);
}

}  // namespace zr
