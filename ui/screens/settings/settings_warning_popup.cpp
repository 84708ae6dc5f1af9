/*
 * Confirms the erasure of the player's account and clears what the game remembers of it. OnOK
 * stores the request in the local profile, asks the server and, on success, resets the profile and
 * loads the initial scene. ForgetAccount empties the caches, services and saves tied to the old
 * account and registers a listener for the next profile update. That update runs
 * InitManagersOnProfileUpdate, which sets the managers up for the new account.
 */
#include "ui/screens/settings/settings_warning_popup.h"

#include "foundation/saves/local_saves.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/collections/collections_manager.h"
#include "meta/features/features_locker.h"
#include "meta/leagues/league_manager.h"
#include "meta/login/daily_reward_service.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/offers/offers_helper.h"
#include "meta/registry/services_manager.h"
#include "meta/seasons/seasons_manager.h"
#include "meta/tutorial/tutorial_manager.h"
#include "meta/upgrades/upgrade_price.h"
#include "platform/core/world_state.h"
#include "schema/types/account.h"
#include "server/calls/account_calls.h"
#include "server/profile/profile.h"
#include "services/events/menus/menu_events.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/leagues/home/league_screen.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/screens/unlock/unlock_content_manager.h"
#include "ui/screens/unpack/screen/unpack_screen.h"

namespace zr {
namespace {

// Waits for the first profile of the new account; the popup is gone by then.
struct NewAccountListener : Living {
  // The listener lives in the WorldState, so adding and removing refer to the same object without
  // needing the popup.
  void OnProfileUpdate() { SettingsWarningPopup::InitManagersOnProfileUpdate(); }
};

}  // namespace

void SettingsWarningPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("closeBtn", &SettingsWarningPopup::closeBtn);
  table.Field("areaClose", &SettingsWarningPopup::areaClose);
  table.Field("message", &SettingsWarningPopup::message);
  table.Field("okBtn", &SettingsWarningPopup::okBtn);
  table.Field("cancelBtn", &SettingsWarningPopup::cancelBtn);
}
template struct Registered<SettingsWarningPopup>;

void SettingsWarningPopup::OnCreated() {
  UIHelper::SetAction({closeBtn, areaClose, cancelBtn}, this, [] { Close(); });
  UIHelper::SetAction(okBtn, this, [this] { OnOK(); });
}

void SettingsWarningPopup::OnOK() {
  // A second press is ignored while a request is running; OnComplete opens the way again after
  // either outcome.
  if (_isForgetMeProcessing) return;
  // Fired before the request, so it also counts erasures that the server then refuses.
  AnalyticEventProgressionReset::onProgressReset.SafetyInvoke();
  _isForgetMeProcessing = true;
  // The flag is set and saved before the call goes out. If the game is closed before the answer
  // comes, the saved profile still shows that an erasure was requested.
  Profile::Client().eraseWasRequested = true;
  Profile::Instance()->ForceSaveProfileLocally();
  WaitPopupScreen::Show();
  server::ForgetMe({})
      .OnResult([] { OnAccountResetActions(); })
      .OnError([](const std::exception& error) {
        // The wait popup is hidden here just for errors, since a success goes on to the loading of
        // the initial scene.
        WaitPopupScreen::Hide();
        // Without an answer the account may be gone all the same, so the flag stays for the next start.
        if (!RefusalOf(error)) return;
        // A refusal is a definite answer: the account still exists, so the request is withdrawn
        // and saved as withdrawn.
        Profile::Client().eraseWasRequested = false;
        Profile::Instance()->ForceSaveProfileLocally();
      })
      .OnComplete(this, [this] { _isForgetMeProcessing = false; });
}

void SettingsWarningPopup::OnAccountResetActions() {
  // The profile and the connection status are reset before loading starts, so the initial scene
  // doesn't begin with the old account's state.
  Profile::Instance()->Reset();
  NetworkServiceManager::ResetConnectionStatus();
  LoadingSceneManager::StartLoading(SceneName::Init);
}

// Covers state kept outside the profile: screens, friends, the current race, services and caches.
// A new cache that holds data of one account needs its own line here, or it would carry over to
// the next account.
void SettingsWarningPopup::ForgetAccount() {
  LeagueScreenV4::ForgetPlayer();
  UnpackScreen::ClearQueueCars();
  FriendList::Clear();
  FriendGroup::Instance()->Clear();
  CampaignManager::Instance()->ForgetCurrentRace();
  ServicesManager::GetDailyRewardService()->MarkUnchecked();
  ServicesManager::GetCollectionsManager()->Reset();
  ServicesManager::GetLootboxService()->Reset();
  OffersHelper::Reset();
  LocalSaves::Saves().ClearDataOnProfileReset();
  // Saving directly after the clearing keeps the old data from coming back at the next start.
  LocalSaves::Save();
  UpgradePriceCache::Reset();
  FeaturesLocker::Reset();
  SeasonsManager::Instance()->Reset();

  // Several accounts may be tried before one has a profile.
  Profile::onProfileUpdate.Remove(&WorldState<NewAccountListener>(), &NewAccountListener::OnProfileUpdate);
  // With the earlier registration removed, two attempts in a row still leave one listener, and the
  // managers are initialised once.
  Profile::onProfileUpdate.Add(&WorldState<NewAccountListener>(), &NewAccountListener::OnProfileUpdate);
}

void SettingsWarningPopup::InitManagersOnProfileUpdate() {
  // The listener removes itself first, so later updates of the same profile don't initialise the
  // managers again.
  Profile::onProfileUpdate.Remove(&WorldState<NewAccountListener>(), &NewAccountListener::OnProfileUpdate);
  ServicesManager::Instance()->LateInit();
  UnlockContentManager::Instance()->LateInit();
  TutorialManager::Instance()->LateInit();
  LeagueManager::Instance()->LateInit();
  SeasonsManager::Instance()->LateInit();
}

}  // namespace zr
