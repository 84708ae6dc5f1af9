#pragma once

#include <memory>

#include "foundation/saves/local_saves.h"
#include "meta/upward/lootbox_popups.h"
#include "platform/core/notification.h"
#include "platform/scene/routine.h"

namespace zr {

class BaseScreen;

// Decides when LootboxPopup reminds the player of the vehicle box: in the first two sessions of every period, once, and
// only when the garage has been on top for a moment. Never on a player's first day. The lootbox service starts it after each login.
class LootboxPopupManager : public Living, public LootboxPopups {
 public:
  enum class ShowPopupScreen { ShopWithTabs = 1, Garage = 2 };

  static LootboxPopupManager& Instance();

  void Init() override;  // the check follows with the next update of the offers
  void Reset() override;

  // For the lessons that take place in the shop.
  static void BlockPopupsOnShopScreen() { Instance()._blockPopupsOnShopScreen = true; }
  static void UnblockPopupsOnShopScreen() { Instance()._blockPopupsOnShopScreen = false; }

  static bool NeedToShowPopup();  // starts a new period when the last is over
  static void IncrementNumberInPeriod();

 private:
  void LateInit();
  void SelectScreenToCheck();
  static bool OffersAreLocked();
  static bool CanShowPopupOnGarageScreen();
  bool CheckTriggers() const { return !OffersAreLocked() && !_waitScreenAndTryShowPopUpRoutine.IsRunning(); }
  void Subscribe();
  void Unsubscribe() { _listener = nullptr; }
  void TryToShowPopUp();
  static Routine WaitScreenAndTryShowPopup(Ref<LootboxPopupManager> self);
  bool NeededScreenIsOnTop(Ref<BaseScreen> screen) const;
  static LocalSavesData::LootboxIndex GetLootboxToShow();
  static void ResetTemplateIndexesByLootboxId();

  ShowPopupScreen _screenToCheck = ShowPopupScreen::ShopWithTabs;
  Routine _waitScreenAndTryShowPopUpRoutine;
  bool _isInitialized = false, _blockPopupsOnShopScreen = false;
  std::unique_ptr<Living> _listener;  // owns the subscriptions while the popup is wanted
};

}  // namespace zr
