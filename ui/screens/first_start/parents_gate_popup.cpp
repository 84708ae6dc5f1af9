/*
 * Holds back an action until the player has solved a random addition. Open stores the callbacks
 * and clears what an earlier opening left, Repaint draws the sum, and Accept compares the typed
 * number with it. A right answer closes the popup and runs the action; a wrong one brings a new
 * sum.
 */
#include "ui/screens/first_start/parents_gate_popup.h"

#include "foundation/localization/localization.h"
#include "foundation/text/text.h"
#include "platform/controls/text_input.h"
#include "platform/maths/random.h"
#include "schema/enumerations/common.h"
#include "server/profile/profile.h"
#include "ui/framework/rewards/ui_helper.h"

namespace zr {

void ParentsGatePopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("mathLabel", &ParentsGatePopup::_mathLabel);
  table.Field("wrongLabel", &ParentsGatePopup::_wrongLabel);
  table.Field("range", &ParentsGatePopup::_range);
  table.Field("button", &ParentsGatePopup::_button);
  table.Field("closeButtons", &ParentsGatePopup::_closeButtons);
  table.Field("mathText", &ParentsGatePopup::_mathText);
  table.Field("inputField", &ParentsGatePopup::_inputField);
}
template struct Registered<ParentsGatePopup>;

void ParentsGatePopup::Open(std::function<void()> onSuccess, std::function<void()> onClose) {
  // For an adult the action runs before Open returns, and onClose is not used.
  if (Profile::Server().accountType == schema::TAccountType::Adult) return onSuccess();
  const Ref<ParentsGatePopup> popup = SimpleScreen::Open();
  popup->_onSuccess = std::move(onSuccess);
  popup->_onClose = std::move(onClose);
  popup->_wrongLabel->Object().SetActive(false);
  popup->_inputField->SetText("");
  popup->Repaint();
}

void ParentsGatePopup::OnCreated() {
  UIHelper::SetAction(_button, this, [this] { Accept(); });
  _inputField->enterButton = _button;
  UIHelper::SetAction(_closeButtons, this, [this] { HandleBackPressed({}); });
}

void ParentsGatePopup::HandleBackPressed(OnComplete onComplete) {
  // The callback is optional, and calling an empty std::function would throw.
  if (_onClose) _onClose();
  Close(false, std::move(onComplete));
}

void ParentsGatePopup::Repaint() {
  // With the range 1 to 10 an addend is 1 to 9, so the sum lies between 2 and 18.
  const int a = Random::Shared().Range(int(_range.x), int(_range.y));
  const int b = Random::Shared().Range(int(_range.x), int(_range.y));
  _sum = a + b;
  _mathLabel->text = Format(Localize(_mathText), a, b);
}

void ParentsGatePopup::Accept() {
  const std::optional<int> answer = ParseInt(_inputField->Text());
  // Empty or unreadable input is no wrong answer: the sum stays and no warning appears.
  if (!answer) return;
  if (*answer == _sum) {
    Close();
    // The member is emptied before the call, so the action cannot run twice from one opening, and
    // it may open this popup again without its new callback being lost.
    return std::exchange(_onSuccess, nullptr)();
  }
  _wrongLabel->Object().SetActive(true);
  // A fresh sum keeps the player from trying one number after another on the same one.
  Repaint();
}

}  // namespace zr
