#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "meta/shop/shop_items.h"
#include "schema/enumerations/lootboxes_calls.h"
#include "sound/sound_event.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/widgets/buttons/watch_ad_action_button.h"

namespace zr {

namespace schema {
struct LootboxInfo;
}
class UILootbox;
class UIRewardList;

// Opens one box: asks the server what is in it, turns the items over one by one, and collects them. A box with a video
// offer goes on to LootboxSelectRewardScreen instead. The server keeps the contents from the first look until the
// pick-up, so a game that ends in between loses nothing.
class LootboxOpeningScreen : public SimpleScreen<LootboxOpeningScreen> {
 public:
  static inline Notification<> onShowAllItems;

  // `onPickupComplete` runs as soon as the player collects; `onOpenError` when the server shows no contents.
  static void Open(int boxIdx, schema::TLootboxSlotType slotType, bool disableBuyMore,
                   std::function<void()> onPickupComplete = {}, std::function<void()> onOpenError = {});

  // Does nothing unless the player has a box that opens at once and the top screen allows it.
  static void OpenIfHaveInstantBox(bool disableBuyMore, std::function<void()> onPickupComplete = {});
  static void OpenIfHaveInstantBoxLoop();  // until none is left

  bool IsBoxOpened() const { return _openedState->IsActiveInHierarchy(); }

  void OnCreate() override;
  void OnShow(bool backNavigation) override;
  void HandleBackPressed(OnComplete onComplete) override;  // shows all first, then collects
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void Setup(int boxIdx, schema::TLootboxSlotType slotType);
  void Repaint();
  void RepaintPrice(const std::string& boxId);
  void ShowState(Ref<SceneObject> state);
  Routine Reveal();
  void Collect(std::function<void()> afterwards);
  void CollectAndHide() { Collect(Hide); }
  void OnBackKey();
  void BuyMore();
  void WatchAd();

  // --- settings ---
  Ref<SceneObject> _bkg, _boxState, _openingState, _openedState, _adsArea, _bottomSingleBtn, _bottomTwoBtns;
  Ref<Button> _openBtn, _takeBtn, _proceedBtn, _showAdBtn, _btnMore;
  std::vector<Ref<Button>> _collectBtn;
  Ref<Label> _btnMoreLabel;
  std::string _btnMoreInfoText =
      "One more <sprite=\"Atlas_for_tags\" name=\"gold_currency\"> <color={0}>{1}</color>";  // a text key
  Ref<UIRewardList> _rewardCard, _lootboxReward;
  Ref<UILootbox> _icons;
  SoundEvent _itemAppearSound{"menu_unboxing_item_appear"};

  // --- state ---
  std::shared_ptr<schema::LootboxInfo> _lootboxInfo;
  int _boxIdx = 0;
  schema::TLootboxSlotType _slotType = {};
  bool _takeBtnPressed = false, _hasAd = false, _enoughMoney = false;
  bool _showsAllAtOnce = false;  // no card by itself
  bool _isInterrupted = false;   // by a screen that hid this one
  bool _isCollected = false;     // a second pick-up would take the next instant box unseen
  ShopItemPtr _shopItem;
  AdClickGuard _adClicks;
};

}  // namespace zr
