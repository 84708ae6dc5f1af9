/*
 * Opens LootboxPopup at most once between two resets, when the session counter and the offers
 * allow it. Init waits for the offers to update; LateInit then checks the counter, picks the
 * screen to watch and subscribes to its trigger. A trigger may start a short wait, after which the
 * popup opens if the same screen is still on top. The counter and the last chosen box live in the
 * local saves, while the listener doubles as the sign that the popup is still wanted.
 */
#include "ui/screens/boxes/purchase/lootbox_popup_manager.h"

#include "foundation/time/calendar.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/features/features_locker.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/offers/offers_helper.h"
#include "meta/registry/services_manager.h"
#include "platform/core/world_state.h"
#include "schema/types/prefabs.h"
#include "schema/types/profile.h"
#include "schema/types/settings.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "ui/screens/boxes/purchase/lootbox_popup.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"

namespace zr {

LootboxPopupManager& LootboxPopupManager::Instance() { return WorldState<LootboxPopupManager>(); }

void LootboxPopupManager::Init() {
  if (_isInitialized) return;
  // Removing first leaves one subscription when Init is called again before the offers update.
  OffersHelper::onUpdateOffers.Remove(this, &LootboxPopupManager::LateInit);
  OffersHelper::onUpdateOffers.Add(this, &LootboxPopupManager::LateInit);
}

void LootboxPopupManager::LateInit() {
  OffersHelper::onUpdateOffers.Remove(this, &LootboxPopupManager::LateInit);
  if (IsNewDayTimestamp(*Profile::Server().registered)) return;  // a new player has enough to see
  // A quiet session is counted here. One that may show the popup is counted just before it opens,
  // so a missed chance carries over to the next session.
  if (!NeedToShowPopup()) return IncrementNumberInPeriod();
  // The screen comes first, as Subscribe picks its trigger by it. The direct try covers a garage
  // that is already on top, for which no stack change may follow.
  SelectScreenToCheck();
  Subscribe();
  TryToShowPopUp();
  _isInitialized = true;
}

void LootboxPopupManager::Reset() {
  Unsubscribe();
  _isInitialized = false;
}

bool LootboxPopupManager::NeedToShowPopup() {
  constexpr int sessionsWithPopup = 2;
  int& counter = LocalSaves::Saves().lootboxPopupLoginCounter;
  // With a period of 5, counters 0 and 1 show the popup, 2 to 4 do not, and 5 starts again at 0,
  // which shows it.
  if (counter < *RemotePrefabsManager::Prefabs().settingsGameplay->lootbox_popupSessionPeriod)
    return counter < sessionsWithPopup;
  counter = 0;
  LocalSaves::Save();
  return true;
}

void LootboxPopupManager::IncrementNumberInPeriod() {
  LocalSaves::Saves().lootboxPopupLoginCounter++;
  LocalSaves::Save();
}

bool LootboxPopupManager::OffersAreLocked() { return !FeaturesLocker::IsUnlocked(Feature::Offers); }

bool LootboxPopupManager::CanShowPopupOnGarageScreen() {
  if (OffersAreLocked()) return false;
  const Ref<GarageScreen> garage = ScreenController::Instance().GetScreen<GarageScreen>();
  return garage && !garage->HasAutoOpenOffers();
}

void LootboxPopupManager::SelectScreenToCheck() {
  _screenToCheck = CanShowPopupOnGarageScreen() ? ShowPopupScreen::Garage : ShowPopupScreen::ShopWithTabs;
}

void LootboxPopupManager::Subscribe() {
  // Both subscriptions hang on this object, so Unsubscribe ends them together by dropping it.
  _listener = std::make_unique<Living>();
  ServicesManager::GetLootboxService()->onUpdate.Add(_listener.get(),
                                                     [] { ResetTemplateIndexesByLootboxId(); });
  Notification<>& trigger = _screenToCheck == ShowPopupScreen::Garage
                                ? ScreenController::Instance().onScreenStackChanged
                                : ShopScreenWithTabs::onOpenFromTopInfo;
  trigger.Add(_listener.get(), [this] { TryToShowPopUp(); });
}

void LootboxPopupManager::TryToShowPopUp() {
  if (_blockPopupsOnShopScreen && _screenToCheck == ShowPopupScreen::ShopWithTabs) return;
  if (CheckTriggers())
    _waitScreenAndTryShowPopUpRoutine = CoroutineStarter::StartCoroutine(WaitScreenAndTryShowPopup(this));
}

bool LootboxPopupManager::NeededScreenIsOnTop(Ref<BaseScreen> screen) const {
  return _screenToCheck == ShowPopupScreen::Garage && dynamic_cast<GarageScreen*>(screen.Get());
}

Routine LootboxPopupManager::WaitScreenAndTryShowPopup(Ref<LootboxPopupManager> self) {
  constexpr float settleSeconds = 0.1f;
  const Ref<BaseScreen> top = ScreenController::Instance().Top();
  if (!self->NeededScreenIsOnTop(top)) co_return;
  co_await Seconds(settleSeconds);
  // During the wait the manager may have gone, Reset may have dropped the listener, or another
  // screen may have come up; each of these cancels the popup.
  if (!self || !self->_listener || !top || top != ScreenController::Instance().Top()) co_return;
  const LootboxData lootbox = GetLootboxToShow();
  IncrementNumberInPeriod();
  LootboxPopup::Open(lootbox);
  // _isInitialized stays true, so Init starts nothing more until Reset.
  self->Unsubscribe();
}

LootboxData LootboxPopupManager::GetLootboxToShow() {
  LocalSaves::Saves().viewedLootboxPopup = ServicesManager::GetLootboxService()->GetNextLootboxVehicle();
  LocalSaves::Save();
  return LocalSaves::Saves().viewedLootboxPopup;
}

void LootboxPopupManager::ResetTemplateIndexesByLootboxId() {
  // With no entry left, the next repaint picks a new look for the box.
  LocalSaves::Saves().templateIndexesByLootbox.clear();
  LocalSaves::Save();
}

}  // namespace zr
