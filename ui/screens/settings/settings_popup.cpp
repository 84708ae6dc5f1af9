/*
 * Fills the settings window and connects its buttons to closing, the legal pages and the ad
 * consent. The handlers are attached once, on creation, while Repaint renews the texts and the
 * consent button on each enabling and each change of language. Both legal pages pass through the
 * parents' gate before the web view opens.
 */
#include "ui/screens/settings/settings_popup.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/network_settings.h"
#include "platform/core/application.h"
#include "server/profile/profile.h"
#include "services/ab_tests/ab_test_service.h"
#include "services/ab_tests/remote_ab_testing.h"
#include "services/ads/ads_consent_service.h"
#include "services/ads/ads_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/first_start/parents_gate_popup.h"

namespace zr {
namespace {

// What the support team asks a player for.
std::string VersionLine() {
  // With version 9.9.9, server type X, group A and split group B the line reads
  // 9.9.9_O/1.240(X)#54090(A)B. The end stays empty when there is no RemoteABTesting instance or
  // no split group.
  constexpr std::string_view graphicsInterface = "O", raceProtocol = "1.240", buildNumber = "54090";
  const Ref<RemoteABTesting> tests = RemoteABTesting::Instance();
  return Format("{0}_{1}/{2}({3})#{4}({5}){6}", Application::version, graphicsInterface, raceProtocol,
                NetworkSettings::Instance().GetServerType(), buildNumber, ABTest::CurrentGroup(),
                tests ? tests->SplitGroup().value_or("") : "");
}

void OpenOutsidePage(const std::string& address) {
  // The address is captured by value, as the gate may call back when the caller's string no longer
  // exists.
  ParentsGatePopup::Open([address] { UILink::OpenWebView(address); });
}

}  // namespace

void SettingsPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("closeBtn", &SettingsPopup::closeBtn);
  table.Field("areaClose", &SettingsPopup::areaClose);
  table.Field("playerId", &SettingsPopup::playerId);
  table.Field("privacyBtn", &SettingsPopup::privacyBtn);
  table.Field("eulaBtn", &SettingsPopup::eulaBtn);
  table.Field("adConsentBtn", &SettingsPopup::adConsentBtn);
  table.Field("adConsentBtnCCPAText", &SettingsPopup::adConsentBtnCCPAText);
  table.Field("adConsentBtnOtherText", &SettingsPopup::adConsentBtnOtherText);
  table.Field("adConsentBtnText", &SettingsPopup::adConsentBtnText);
  table.Field("version", &SettingsPopup::version);
}
template struct Registered<SettingsPopup>;

void SettingsPopup::OnCreated() {
  UIHelper::SetAction({closeBtn, areaClose}, this, [] { Close(); });
  // Both links are read from the settings at the press, so a value that changed after the window
  // was created is still picked up.
  UIHelper::SetAction(privacyBtn, this,
                      [] { OpenOutsidePage(NetworkSettings::Instance().privacyPolicyLink); });
  UIHelper::SetAction(eulaBtn, this, [] { OpenOutsidePage(NetworkSettings::Instance().eulaLink); });
  UIHelper::SetAction(adConsentBtn, this, [] { AdsManager::OpenGdprRelatedConsentPopup(); });
  // Repaint assigns the localised consent text, which would otherwise stay in the old language
  // while the window is open.
  LocaleContainer::onChangeLanguage.Add(this, [this](Lang) { Repaint(); });
}

void SettingsPopup::Repaint() {
  // A child's account doesn't get the consent button, even if the consent service has a question.
  SetActiveSafe(adConsentBtn, !Profile::IsChild() && AdsConsentService::HasQuestion());
  adConsentBtnText->text = Localize(Profile::IsCCPAAccount() ? adConsentBtnCCPAText : adConsentBtnOtherText);
  playerId->text = *Profile::Instance()->profile.playerTag;
  version->text = VersionLine();
}

}  // namespace zr
