/*
 * Fills the seasonal token shop from the server and handles its two kinds of purchase. The first
 * slot holds the video reward, the others the items of the reply. Refresh runs when the tab is
 * enabled, when the screen is shown and at each profile update, with one request at a time. A
 * purchase or a claimed video stores the profile from its answer, and that update leads back to
 * Refresh, which paints the new prices.
 */
#include "ui/screens/global_events/shop/halloween_token_shop_controller.h"

#include <utility>

#include "foundation/containers/lists.h"
#include "foundation/time/late_callback.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "meta/shop/shop_items.h"
#include "platform/canvas/quick_taps.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "schema/enumerations/economy.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "schema/types/seasonal_event.h"
#include "schema/types/seasonal_event_calls.h"
#include "server/calls/event_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/ads/ads_manager.h"
#include "services/events/economy/analytic_event_in_app_purchase.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"

namespace zr {

template struct Registered<HalloweenTokenShopItem>;
template struct Registered<HalloweenTokenShopController>;

namespace {

// Used for both the picture in the slot and the reward that flies, so the two agree.
std::string SeasonalVideoReward() {
  return At(*RemotePrefabsManager::Prefabs().halloweenSettings->advReward, 0);
}

}  // namespace

void HalloweenTokenShopController::OnEnabled() {
  Profile::onProfileUpdate.Add(this, &HalloweenTokenShopController::Refresh);
  Refresh();  // While another tab was shown, the prices may have changed.
}

void HalloweenTokenShopController::OnDisabled() {
  Profile::onProfileUpdate.Remove(this, &HalloweenTokenShopController::Refresh);
}

// The end of the wait shows the screen again, which asks for a refresh once more. The answer that is due knows already what
// any earlier one has changed.
void HalloweenTokenShopController::Refresh() {
  // Calls that come during a request are dropped, not queued.
  if (std::exchange(_isAsking, true)) return;
  constexpr float patience = 0.5f;  // seconds
  WaitPopupScreen::TimeoutAware(
      [this](std::shared_ptr<WaitPopupScreen::Timeout> guard) {
        // The order of the two completion handlers matters. Ending the wait shows the screen and
        // calls Refresh while _isAsking is still true, so that call is dropped. With the flag
        // cleared first, each answer would start the next request. The guard's handler is not
        // bound to this object, so the wait also ends if the tab has gone.
        server::RequestHalloweenShopItems({})
            .OnResult(this, [this](const schema::THalloweenShopGetItemsResponse& reply) { FillSlots(reply); })
            .OnError([] { LogWarning("halloween shop refresh error"); })
            .OnComplete([guard] { guard->Done(); })
            .OnComplete(this, [this] { _isAsking = false; });
      },
      patience);
}

void HalloweenTokenShopController::FillSlots(const schema::THalloweenShopGetItemsResponse& reply) {
  if (!reply.items.IsSet()) return LogError("halloween shop null response");
  _items.at(0)->RepaintAdItem();
  // Item 0 goes to slot 1, because slot 0 is the video's. With four slots, items 0 to 2 are shown
  // and a fourth is left out.
  for (size_t i = 0; i < reply.items.size() && i + 1 < _items.size(); ++i) {
    const ShopItemPtr& item = reply.items[i];
    // The reply has the current price, the prefab the one without discount. An item without a
    // prefab is logged and its slot left alone, and the rest are still filled.
    if (const auto record = FindRecord(RemotePrefabsManager::Prefabs().halloweenShop,
                                       &schema::THalloweenShopItem::id, *item->id))
      _items[i + 1]->RepaintPurchaseItem(item, record->vaziruruPrice);
    else
      LogError("missing remote prefab item");
  }
}

const char* HalloweenTokenShopItem::AdColor() const { return UIColor::Purple; }

int HalloweenTokenShopItem::CoinPrice() const {
  return ShopItemPrice::GetPrice(_shopItem).GetByCashType(schema::TCashType::Coin);
}

void HalloweenTokenShopItem::RepaintAdItem() {
  _isPurchaseItem = false;
  ShowVideo(SeasonalVideoReward(), HalloweenEvent::TimeToNextFreeToken());
}

void HalloweenTokenShopItem::RepaintPurchaseItem(ShopItemPtr item, int defaultPrice) {
  _isPurchaseItem = true;
  // Has to be stored before ShowPrice, since CoinPrice reads it.
  _shopItem = std::move(item);
  ShowPrice(At(*_shopItem->dropItemsIds, 0), {CoinPrice(), defaultPrice, _shopItem->amountItems,
                                              UIFontSprite::GetCurrencySpriteTag(schema::TCashType::Coin)});
}

void HalloweenTokenShopItem::OnEnabled() {
  EventShopSlot::OnEnabled();
  if (!_isPurchaseItem) RepaintAdItem();  // The countdown has stood still while another tab was shown.
}

void HalloweenTokenShopItem::OnTimerEnd() {
  // Priced slots run no timer, and painting one as a video would replace its item.
  if (!_isPurchaseItem) RepaintAdItem();
}

void HalloweenTokenShopItem::Purchase() {
  // The button alone is not enough: a refresh during the purchase paints the slot and enables it
  // again.
  if (_isBuying) return;
  // With too few coins the tap leads to the coin shop. Nothing has been marked as begun yet, so
  // the player can simply tap again later.
  if (Profile::Coins() < CoinPrice()) return ShopScreenWithTabs::Open(ShopScreens::CenteredOn::Gold);
  _isBuying = true;
  QuickTaps::End();
  _button->interactable = false;
  AnalyticEventInAppPurchase::OnBuyBefore();
  // Item and price are captured because a refresh may give the slot another item before the answer
  // arrives. The handler is not bound to the slot, so the profile is stored even if the slot has
  // gone.
  const auto onAnswer = [slot = Ref(this), item = _shopItem,
                         price = CoinPrice()](const schema::THalloweenShopBuyResponse& reply) {
    // Stored before the result is looked at, so a refused purchase also updates the profile if the
    // answer has one.
    if (reply.serverProfile) Profile::Instance()->SetServerProfileFromServer(reply.serverProfile);
    const bool isBought = reply.code == schema::TBuyResult::ok;
    if (slot && isBought) slot->FlyReward(At(*item->dropItemsIds, 0));
    (isBought ? AnalyticEventInAppPurchase::OnBuyComplete : AnalyticEventInAppPurchase::OnBuyFailed)(
        item->id, std::to_string(price), ToText(schema::TCashType::Coin), ShopSection::None, true);
    // A profile brings a refresh, which enables the button together with its new price.
    if (slot) slot->_button->interactable = !reply.serverProfile;
  };
  server::HalloweenShopBuyItem({.itemId = _shopItem->id})
      .OnResult(onAnswer)
      .OnError(this,
               [this] {
                 LogError("halloween shop purchase error");
                 // A failed call brings no profile and so no refresh, which leaves the button to
                 // be enabled here.
                 _button->interactable = true;
               })
      .OnComplete(this, [this] { _isBuying = false; });
}

void HalloweenTokenShopItem::WatchVideo() {
  _button->interactable = false;
  AnalyticEventContentUnlock::SpecialEvent::Global::BeforePickUp();
  const auto onShown = [this](const AdVideoResult& result) {
    // Works out the cooldown again, and enables the button if there is none.
    if (!result.isOk) RepaintAdItem();
  };
  AdsManager::PlayAd(
      AdsManager::Placement::SpecialEventCurrency, LateCallback<const AdVideoResult&>(this, onShown),
      [slot = Ref(this)](const AdsManager::Done& done) {
        // If the slot has gone, nothing is claimed and the ads manager is told that it is done.
        slot ? slot->ClaimVideoReward(done) : done(nullptr);
      },
      schema::UniqueEvent::None);
}

void HalloweenTokenShopItem::ClaimVideoReward(const AdsManager::Done& done) {
  // Whatever the outcome, the slot is painted again at the end. A granted reward shows its new
  // cooldown, and a failed claim gets its button back.
  server::RequestHalloweenShopAdItem({})
      .OnResult([slot = Ref(this), done](const schema::THalloweenRewardAdvResponse& reply) {
        // The ads manager is answered first, before the profile update sets off its listeners.
        done(nullptr);
        if (reply.serverProfile) Profile::Instance()->SetServerProfileFromServer(reply.serverProfile);
        // The profile is kept for any code, but only an accepted claim shows a flying reward and
        // is reported as a pick-up.
        if (reply.code != schema::THalloweenRewardAdvResponseCode::ok) return;
        if (slot) slot->FlyReward(SeasonalVideoReward());
        AnalyticEventContentUnlock::SpecialEvent::Global::AdPickUp();
      })
      .OnError([done](const std::exception& error) {
        done(&error);
        LogError("halloween shop purchase error");
      })
      .OnComplete(this, [this] { RepaintAdItem(); });
}

}  // namespace zr
