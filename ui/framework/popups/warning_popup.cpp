/*
 * Asks the player a question and passes the answer on through callbacks, a promise or both.
 * Opening gives up the question before, then sets the texts and the callbacks. The buttons all end
 * in Answer, which runs the callback, resolves the promise and closes the popup. Hiding or
 * destroying the popup resolves an open promise as cancel without running a callback.
 */
#include "ui/framework/popups/warning_popup.h"

#include <utility>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"

namespace zr {

template struct Registered<WarningPopup>;

WarningPopup::Desc WarningPopup::Desc::Localized() const {
  return {Localize(title), Localize(message), Localize(okBtn), Localize(cancelBtn)};
}

void WarningPopup::Desc::Describe(FieldTable& table) {
  table.Field("title", &Desc::title);
  table.Field("message", &Desc::message);
  table.Field("okBtn", &Desc::okBtn);
  table.Field("cancelBtn", &Desc::cancelBtn);
}

void WarningPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("areaClose", &WarningPopup::areaClose, "backdrop");
  table.Field("closeBtn", &WarningPopup::closeBtn, "close");
  table.Field("titleLabel", &WarningPopup::titleLabel, "header, title");
  table.Field("messageLabel", &WarningPopup::messageLabel, "text");
  table.Field("cancelBtn", &WarningPopup::cancelBtn, "footer");
  table.Field("cancelBtnLabel", &WarningPopup::cancelBtnLabel, "of cancelBtn");
  table.Field("okBtn", &WarningPopup::okBtn, "footer, accent");
  table.Field("okBtnLabel", &WarningPopup::okBtnLabel, "of okBtn");
  table.Field("singleOkBtn", &WarningPopup::singleOkBtn, "footer, accent");
  table.Field("singleOkBtnLabel", &WarningPopup::singleOkBtnLabel, "of singleOkBtn");
}

Ref<WarningPopup> WarningPopup::Open(const Desc& desc, std::function<void()> onOK,
                                     std::function<void()> onCancel) {
  Ref<WarningPopup> popup = ScreenController::Instance().GetScreen<WarningPopup>();
  if (!popup) return {};
  // Lets Answer notice that its callback has opened the popup again.
  ++popup->_openings;
  // Whoever asked the question before gets a cancel now, as AskPlayer is about to replace the
  // promise.
  popup->Settle(false);
  SimpleScreen::Open();
  popup->Setup(desc);
  popup->_onOK = std::move(onOK);
  popup->_onCancel = std::move(onCancel);
  return popup;
}

Promise<bool> WarningPopup::AskPlayer(const Desc& desc) {
  Ref<WarningPopup> popup = Open(desc);
  // Without a popup nobody could answer, so the caller gets a cancel instead of waiting forever.
  if (!popup) return Promise<bool>::Resolved(false);
  // Made after Open, whose Settle would otherwise resolve it right away.
  popup->_promise = Promise<bool>();
  return *popup->_promise;
}

void WarningPopup::Setup(const Desc& newDesc) {
  desc = newDesc;
  titleLabel->text = desc.title;
  messageLabel->text = desc.message;
  okBtnLabel->text = desc.okBtn;
  cancelBtnLabel->text = desc.cancelBtn;
  // Two buttons need two texts. With "Yes" and an empty cancel text, the single button shows
  // "Yes"; with just a cancel text, it shows that.
  bool both = !desc.okBtn.empty() && !desc.cancelBtn.empty();
  SetActiveSafe(okBtn, both);
  SetActiveSafe(cancelBtn, both);
  SetActiveSafe(singleOkBtn, !both);
  singleOkBtnLabel->text = desc.okBtn.empty() ? desc.cancelBtn : desc.okBtn;
}

// It is the one whose text was given. Without any text it confirms.
void WarningPopup::AnswerSingle() { Answer(!desc.okBtn.empty() || desc.cancelBtn.empty()); }

void WarningPopup::OnEnabled() {
  // These three may be missing from the layout, while the two confirming buttons below must be
  // there.
  for (const Ref<Button>& button : {closeBtn, areaClose, cancelBtn})
    if (button) button->onClick.Add(this, &WarningPopup::Cancel);
  okBtn->onClick.Add(this, &WarningPopup::Confirm);
  singleOkBtn->onClick.Add(this, &WarningPopup::AnswerSingle);
}

void WarningPopup::OnDisabled() {
  // Matches OnEnabled: without it, a popup enabled twice would answer twice to one click.
  for (const Ref<Button>& button : {closeBtn, areaClose, cancelBtn, okBtn, singleOkBtn})
    if (button) button->onClick.RemoveAll();
}

// Closed by the back key, gone with its scene: whoever asked is waiting.
void WarningPopup::OnHide() { Settle(false); }
void WarningPopup::OnDestroyed() { Settle(false); }

void WarningPopup::Settle(bool confirmed) {
  // The promise is taken out before it is resolved, so a second call finds nothing to do.
  if (auto promise = std::exchange(_promise, std::nullopt)) promise->Resolve(confirmed);
}

void WarningPopup::Answer(bool confirmed) {
  const int opening = _openings;
  // Taken before the callback runs: if that opens the next question, Settle would resolve this
  // promise as cancel even after a confirm.
  const auto promise = std::exchange(_promise, std::nullopt);
  // A copy, because Open replaces the stored callbacks while this one may still be running.
  if (const std::function<void()> action = confirmed ? _onOK : _onCancel) action();
  if (promise) promise->Resolve(confirmed);
  if (_openings == opening) Close();  // unless the answer led to the next question
}

}  // namespace zr
