/*
 * Runs the age question and the tracking step as two tabs of one screen, and turns the chosen age
 * into an account type. An answer goes to the game server first; only its success writes the age
 * to the profile and raises AgeGate::onSetAge, for which the rest of the game waits. AskAgain puts
 * the old age aside in world state, so that the reopened question can offer a way back. OpenStep
 * prepares what both tabs share, and OnHide takes off the button handlers that each opening adds.
 */
#include "ui/screens/first_start/age_gate_screen.h"

#include <algorithm>
#include <numeric>

#include "foundation/localization/label_localizator.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/settings/network_settings.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/enumerations/common.h"
#include "schema/types/account.h"
#include "schema/types/prefabs.h"
#include "schema/types/settings.h"
#include "server/calls/account_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/first_run/analytic_event_ftue_funnel.h"
#include "services/events/menus/menu_events.h"
#include "services/upward/age_gate.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/first_start/adult_age.h"

namespace zr {

void CoppaScreenV4::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("acceptAgeAndPrivacyStateGo", &CoppaScreenV4::_acceptAgeAndPrivacyStateGo);
  table.Field("ageDropdown", &CoppaScreenV4::_ageDropdown);
  table.Field("ageDropdownOptionNoneText", &CoppaScreenV4::_ageDropdownOptionNoneText);
  table.Field("ageDropdownOptionFormatText", &CoppaScreenV4::_ageDropdownOptionFormatText);
  table.Field("ageDropdownMax", &CoppaScreenV4::_ageDropdownMax);
  table.Field("descriptionPrivacyLabel", &CoppaScreenV4::_descriptionPrivacyLabel);
  table.Field("acceptAgeAndPrivacyBtn", &CoppaScreenV4::_acceptAgeAndPrivacyBtn);
  table.Field("trackingStateGo", &CoppaScreenV4::_trackingStateGo);
  table.Field("trackingNextBtn", &CoppaScreenV4::_trackingNextBtn);
  table.Field("closeBtn", &CoppaScreenV4::_closeBtn);
}
template struct Registered<CoppaScreenV4>;

namespace {

// Holds the age that AskAgain put aside. Going back and storing a new answer both empty it.
struct AgeBeforeQuestion {
  std::optional<int> age;
};

// An account that was made since then, after the game server had lost the other one, has no answer to go back to.
bool HasOldAnswer() {
  return WorldState<AgeBeforeQuestion>().age && Profile::Server().accountType != schema::TAccountType::None;
}

void AnswerAge(int age, bool isAccepted) {
  Profile::Instance()->profile.playerAge = age;
  Profile::Client().acceptedAccount = isAccepted;
  Profile::Instance()->SaveProfile();
}

void GoBackToOldAnswer() {
  if (!HasOldAnswer()) return;
  // Taking the age out makes a second press end at the check above. The server needs no call,
  // because AskAgain changed just the profile's age and acceptance, not the account's type.
  AnswerAge(*std::exchange(WorldState<AgeBeforeQuestion>().age, std::nullopt), true);
  AgeGate::onSetAge.SafetyInvoke();
}

}  // namespace

void CoppaScreenV4::AskAgain() {
  // Must be read before the next line overwrites the age with 0. It is kept outside the screen
  // because all screens are unloaded below.
  WorldState<AgeBeforeQuestion>().age = Profile::Instance()->profile.playerAge;
  AnswerAge(0, false);
  ScreenController::Instance().UnloadAllScreens();
  LoadingSceneManager::StartLoading(SceneName::Auth);
}

Ref<CoppaScreenV4> CoppaScreenV4::OpenStep(Tab tab) {
  const Ref<CoppaScreenV4> screen = ScreenController::Instance().GetScreen<CoppaScreenV4>();
  screen->_selectedTab = tab;  // analytics read it during the push
  SimpleScreen::Open();
  screen->_acceptAgeAndPrivacyStateGo->SetActive(tab == Tab::AgeAndPrivacy);
  screen->_trackingStateGo->SetActive(tab == Tab::Tracking);
  screen->_closeBtn->Object().SetActive(tab == Tab::AgeAndPrivacy && HasOldAnswer());
  return screen;
}

Ref<CoppaScreenV4> CoppaScreenV4::OpenChooseAgeAndPrivacy() {
  const Ref<CoppaScreenV4> screen = OpenStep(Tab::AgeAndPrivacy);
  screen->InitAgeDropdown();
  const NetworkSettings& links = NetworkSettings::Instance();
  screen->_descriptionPrivacyLabel->SetText(links.privacyPolicyLink, links.eulaLink);
  screen->_acceptAgeAndPrivacyBtn->onClick.Add(screen.Get(), &CoppaScreenV4::AcceptAgeAndPrivacy);
  // Set even if the button is hidden, because OnSelectAge and HandleBackPressed read this flag as
  // "no answer is under way".
  screen->_closeBtn->interactable = true;
  screen->_closeBtn->onClick.Add(screen.Get(), [] { GoBackToOldAnswer(); });
  return screen;
}

Ref<CoppaScreenV4> CoppaScreenV4::OpenTracking(std::function<void()> onClickNext) {
  const Ref<CoppaScreenV4> screen = OpenStep(Tab::Tracking);
  screen->_trackingNextBtn->interactable = true;
  screen->_trackingNextBtn->onClick.Add(screen.Get(), &CoppaScreenV4::AcceptTrackingNext);
  screen->_onClickTrackingNext = std::move(onClickNext);
  return screen;
}

// The entry for no age has its place among the ages, so that the list opens there without suggesting an answer.
void CoppaScreenV4::InitAgeDropdown() {
  // With a maximum of 100 this makes 99 entries, the ages 1 to 99. A maximum below 2 still leaves
  // one entry.
  std::vector<int> ages(std::max(_ageDropdownMax - 1, 1));
  std::iota(ages.begin(), ages.end(), 1);
  // The limit is the last index before the prompt is inserted, so an age always follows the
  // prompt. A configured 18 gives the order 1 to 18, prompt, 19 to 99, with the prompt at index
  // 18.
  const int noAge = std::clamp(*RemotePrefabsManager::Prefabs().settingsGameplay->defaultGateChooseAge, 0,
                               int(ages.size()) - 1);
  ages.insert(ages.begin() + noAge, 0);

  std::vector<Dropdown::Option> options;
  for (const int age : ages)
    options.push_back({.text = age < 1 ? Localize(_ageDropdownOptionNoneText)
                                       : Format(Localize(_ageDropdownOptionFormatText), age),
                       .isPrompt = age < 1});
  _ageDropdown->SetOptions(std::move(options));
  _ageDropdown->onValueChanged.RemoveAll();
  // The handler keeps its own copy of the ages, since it is called long after this function has
  // returned. The index alone would not do: behind the prompt it equals the age, before it it is
  // one less.
  _ageDropdown->onValueChanged.Add(this, [this, ages](int index) { OnSelectAge(ages[index]); });
  _ageDropdown->SetValueSilently(noAge);
  // The silent change above raises no event, so the selection is cleared by hand. This also locks
  // the accept button until a real age is picked.
  OnSelectAge(0);
}

void CoppaScreenV4::OnSelectAge(int age) {
  _ageSelected = age;
  // The close button's flag is part of the condition so that picking another age during a pending
  // request does not unlock the accept button.
  _acceptAgeAndPrivacyBtn->interactable = age > 0 && _closeBtn->interactable;
}

// Nobody goes back or answers anew while his answer is under way: the account would change when he is in the garage again.
void CoppaScreenV4::AcceptAgeAndPrivacy() {
  PlayAcceptSound();
  // The lock has to come before the request, which can fail at once when the adult age is unknown.
  // Locking afterwards would undo the release in the callback and leave the screen stuck.
  _acceptAgeAndPrivacyBtn->interactable = _closeBtn->interactable = false;
  SetAccountAgeType(_ageSelected, [self = Ref(this)](bool success) {
    // The screen may be gone when the reply comes, hence the check. A failure frees both buttons
    // for another try; after a success they stay locked.
    if (self) self->_acceptAgeAndPrivacyBtn->interactable = self->_closeBtn->interactable = !success;
    if (success) AgeGate::onSetAge.SafetyInvoke();
  });
}

bool CoppaScreenV4::IsAdultAge(int age) {
  const int adultAge = AdultAge::GetAdultAge();
  // `unknown` is -1, so without the first test every age would pass as adult.
  return adultAge != AdultAge::unknown && age >= adultAge;
}

void CoppaScreenV4::SetAccountAgeType(int age, std::function<void(bool)> onComplete) {
  if (!onComplete) onComplete = [](bool) {};
  const int adultAge = AdultAge::GetAdultAge();
  if (adultAge == AdultAge::unknown) return onComplete(false);  // a guess could take a child for an adult

  // The limit itself counts as adult: with an adult age of 16, 15 gives Child and 16 gives Adult.
  const auto accountType = age < adultAge ? schema::TAccountType::Child : schema::TAccountType::Adult;
  const std::string step = Format("StartEvent: CoppaScreen Set Age -> {0} -> {1}", age, accountType);
  LogInfo("{0}", step);
  server::SetAccountAgeType({.accountType = accountType})
      .OnResult([=] {
        LogInfo("{0} - Success", step);
        // Once the new answer stands, the old one is dropped, so that the close button and the
        // back key can no longer restore it. The profile is written before `onComplete`, whose
        // listeners may read the age.
        WorldState<AgeBeforeQuestion>().age.reset();
        AnswerAge(age, true);
        onComplete(true);
      })
      .OnError([=] {
        LogInfo("{0} - Fail", step);
        onComplete(false);
      });
}

void CoppaScreenV4::AcceptTrackingNext() {
  PlayAcceptSound();
  // Stays locked until OpenTracking is called again, so one opening reports and continues only
  // once.
  _trackingNextBtn->interactable = false;
  AnalyticEventElementInteraction::Log("AcceptTrackingNext");
  AnalyticEventFtueFunnel::FireEvent(AnalyticEventFtueFunnel::Step::CoppaScreenIDFA);
  if (_onClickTrackingNext) _onClickTrackingNext();
}

void CoppaScreenV4::PlayAcceptSound() {
  _ageSound.SetActive(true);
  _ageSound.SetRTPC("age", float(_ageSelected));
}

std::string CoppaScreenV4::CurrentTabName() const {
  return _selectedTab == Tab::AgeAndPrivacy ? "age_gate" : _selectedTab == Tab::Tracking ? "idfa" : "None";
}

void CoppaScreenV4::HandleBackPressed(OnComplete onComplete) {
  // During a pending request, or without an old answer, back changes nothing and the screen stays
  // open.
  if (_closeBtn->interactable) GoBackToOldAnswer();
  if (onComplete) onComplete();
}

void CoppaScreenV4::OnHide() {
  // The screen is reused, and each opening adds its handlers anew. Left in place, they would make
  // one click after a second opening send the answer twice.
  _acceptAgeAndPrivacyBtn->onClick.RemoveAll();
  _closeBtn->onClick.RemoveAll();
  _trackingNextBtn->onClick.RemoveAll();
  _ageSound.Stop();
}

}  // namespace zr
