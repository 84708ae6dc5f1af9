/*
 * Shows the consent question with any stored answer, and turns each way out of the popup into one
 * call of the callback given to Open. The yes and no buttons store an answer and then show a
 * message box, whose closing completes the popup. The close buttons and the back key go through
 * Dismiss, which either keeps an earlier answer or records a no. Steps that may throw run inside
 * LogErrorsOf, so that control still reaches the completion.
 */
#include "ui/screens/first_start/ads_data_popup.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/network_settings.h"
#include "platform/core/log.h"
#include "server/profile/profile.h"
#include "services/events/menus/menu_events.h"
#include "ui/framework/rewards/ui_helper.h"

namespace zr {

using schema::TBoolWithNone;

namespace {

// The start of the game waits for this popup, so no error may keep it from completing.
void LogErrorsOf(const std::function<void()>& step) {
  // An exception skips the rest of the step and is logged, and the caller goes on after it.
  try {
    step();
  } catch (const std::exception& error) {
    LogError("{0}", error.what());
  }
}

}  // namespace

void AdsDataPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("noBtn", &AdsDataPopup::_noBtn);
  table.Field("okBtn", &AdsDataPopup::_okBtn);
  table.Field("closeBtns", &AdsDataPopup::_closeBtns);
  table.Field("statusLabel", &AdsDataPopup::_statusLabel);
  table.Field("backHolder", &AdsDataPopup::_backHolder, "none");
  table.Field("linkLabel", &AdsDataPopup::_linkLabel);
  table.Field("descriptionText", &AdsDataPopup::_descriptionText);
  table.Field("statusText", &AdsDataPopup::_statusText);
  table.Field("enabledText", &AdsDataPopup::_enabledText);
  table.Field("disabledText", &AdsDataPopup::_disabledText);
  table.Field("linkText", &AdsDataPopup::_linkText);
  table.Field("descriptionCCPAText", &AdsDataPopup::_descriptionCCPAText);
  table.Field("yesBtnBox", &AdsDataPopup::yesBtnBox);
  table.Field("noBtnBox", &AdsDataPopup::noBtnBox);
}
template struct Registered<AdsDataPopup>;

void AdsDataPopup::Open(std::function<void(bool)> onComplete) {
  const Ref<AdsDataPopup> popup = SimpleScreen::Open();
  SetActiveSafe(popup->_backHolder, false);
  popup->_onComplete = std::move(onComplete);
}

void AdsDataPopup::OnCreated() {
  UIHelper::SetAction(_okBtn, this, [this] { Answer(true); });
  UIHelper::SetAction(_noBtn, this, [this] { Answer(false); });
  UIHelper::SetAction(_closeBtns, this, [this] { Dismiss(); });
}

void AdsDataPopup::OnShow() {
  LogErrorsOf([this] {
    if (Profile::IsCCPAAccount()) _descriptionText->text = _descriptionCCPAText;  // its label translates it
    _linkLabel->text = Format(Localize(_linkText), NetworkSettings::Instance().privacyPolicyLink);
    const TBoolWithNone stored = Profile::Client().gdprConsent;
    // The status line appears only if there is an answer to report, so the "disabled" text chosen
    // below for None is not seen.
    _statusLabel->Object().SetActive(stored != TBoolWithNone::None);
    _statusLabel->text =
        Format(Localize(_statusText), Localize(stored == TBoolWithNone::True ? _enabledText : _disabledText));
  });
  AnalyticEventCCPA::OnBeforeSelectGdpr();
}

// The start of the game waits for this popup, so the back key has to complete it too.
void AdsDataPopup::HandleBackPressed(OnComplete onComplete) {
  // Two callbacks are at work. Dismiss takes care of the one given to Open, while `onComplete`
  // here just tells the caller that the key press was handled.
  Dismiss();
  if (onComplete) onComplete();
}

void AdsDataPopup::Dismiss() {
  // With nothing stored yet, this takes the same way as the no button, so the callback gets true
  // after the message box. With an earlier answer it gets false at once.
  if (Profile::Client().gdprConsent == TBoolWithNone::None) return Answer(false);
  Close();
  // The member is emptied before the call, so a second dismissal finds nothing left to call.
  if (_onComplete) std::exchange(_onComplete, nullptr)(false);
}

void AdsDataPopup::Answer(bool consent) {
  Close();
  const TBoolWithNone answer = consent ? TBoolWithNone::True : TBoolWithNone::False;
  // The order matters: the answer has to be in the profile before it is saved, and analytics come
  // last, so that an error there cannot cost the player's choice.
  LogErrorsOf([answer] {
    Profile::Client().gdprConsent = answer;
    Profile::Instance()->SaveProfile();
    AnalyticEventCCPA::OnSelectGdprConsent(answer);
  });
  // The callback moves out of the popup into the message box, which completes it later without
  // needing the closed popup.
  MessageBox::Open(consent ? yesBtnBox : noBtnBox, [onComplete = std::exchange(_onComplete, nullptr)] {
    if (onComplete) onComplete(true);
  });
}

}  // namespace zr
