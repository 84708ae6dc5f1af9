/*
 * Fills the global event's shop tab and carries a tap through to the purchase. The tab hands item
 * states to its slots by index, and each slot keeps its own copy. OnClick chooses between a video,
 * a confirmed purchase and a way to earn the missing currency; both purchases meet in Purchase.
 * The shop is looked up for each action instead of being kept, because the current event can end
 * in between.
 */
#include "ui/screens/global_events/shop/global_events_shop.h"

#include "foundation/containers/lists.h"
#include "foundation/text/reward_strings.h"
#include "foundation/text/text.h"
#include "foundation/time/late_callback.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "platform/controls/button.h"
#include "schema/find_record.h"
#include "schema/types/global_events.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "services/ads/ads_manager.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/screens/global_events/hub/global_event_screen.h"
#include "ui/screens/purchase/shop_approve_popup.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"

namespace zr {

template struct Registered<UIGlobalEventsShopItem>;
template struct Registered<UIGlobalEventsShop>;

namespace {

// Null when no event is active and current. Callers then do nothing or treat the purchase as
// failed.
GlobalEventShopController* CurrentEventShop() {
  const Ref<UniqueGlobalEvent> event = GlobalEventManager::GlobalEvents().FirstActiveAndCurrentEvent();
  return event ? &event->Shop() : nullptr;
}

}  // namespace

void UIGlobalEventsShop::OnEnabled() {
  // Catches up with the updates that were missed while the tab was disabled and not subscribed.
  Repaint();
  GlobalEventShopController::onUpdate.Add(this, &UIGlobalEventsShop::Repaint);
}

void UIGlobalEventsShop::Repaint() {
  const GlobalEventShopController* shop = CurrentEventShop();
  // The shorter list decides: with five items and three slots, three are painted. Slots beyond the
  // items are left as they are.
  for (int i = 0; shop && i < shop->GetItemsCount() && i < std::ssize(_items); ++i)
    _items[size_t(i)]->Repaint(shop->GetItem(i));
}

const char* UIGlobalEventsShopItem::AdColor() const { return UIColor::White; }

std::string UIGlobalEventsShopItem::PriceIcon() const {
  return _state.priceType == schema::TGEPriceType::EventCurrency
             ? UIFontSprite::GetGESpriteTag(ToLower(ToText(_state.priceCurrency)))
             : UIFontSprite::GetCurrencySpriteTag(_state.commonPriceCurrency);
}

// The state is taken by value, so OnTimerEnd can pass in the slot's own _state.
void UIGlobalEventsShopItem::Repaint(GlobalEventShopController::ItemState state) {
  _state = std::move(state);
  if (IsVideo())
    ShowVideo(At(_state.rewards, 0), _state.timerEndTimeStamp - UnbiasedTime::ToUnixSeconds());
  else
    ShowPrice(At(_state.rewards, 0),
              {_state.price, _state.priceWithoutDiscount, _state.discountAmountLeft, PriceIcon()});
}

void UIGlobalEventsShopItem::OnClick() {
  const GlobalEventShopController* shop = CurrentEventShop();
  if (!shop) return;
  // An item that cannot be bought sends the player to where its currency comes from. A video that
  // is not available does nothing.
  if (shop->IsCanPurchase(_state.id))
    IsVideo() ? PurchaseForVideo() : PurchaseForCurrency();
  else if (_state.priceType == schema::TGEPriceType::EventCurrency)
    OpenShop(_state.priceCurrency);
  else if (_state.priceType == schema::TGEPriceType::CommonCurrency)
    OpenShop(_state.commonPriceCurrency);
}

void UIGlobalEventsShopItem::OpenShop(schema::TCashType currency) {
  if (currency == schema::TCashType::Gear || currency == schema::TCashType::Coin)
    ShopScreenWithTabs::Open(currency);
  else
    ShopScreenWithTabs::Open();
}

void UIGlobalEventsShopItem::OpenShop(schema::TGECurrency currency) {
  using enum schema::TGECurrency;
  // The decorations come from the roulette. For other event currencies the tap has no effect.
  if (currency == Christmax2019_CDecos || currency == Christmax2019_UDecos ||
      currency == Christmax2019_RDecos)
    GlobalEventScreen::ShowTab(EventTab::Roulette);
}

void UIGlobalEventsShopItem::PurchaseForVideo() {
  _button->interactable = false;
  AnalyticEventContentUnlock::SpecialEvent::Global::BeforePickUp();
  const auto onShown = [this](const AdVideoResult& result) {
    // A failed video changes nothing in the state, so painting it again is what enables the
    // button.
    if (!result.isOk) Repaint(_state);
  };
  const auto onWatched = [slot = Ref(this), id = _state.id](AdsManager::Done done) {
    // The slot may be gone by the time the video has been watched. The ads manager still gets its
    // answer then, without an error.
    slot ? slot->Purchase(id, std::move(done)) : done(nullptr);
  };
  const GlobalEventRow event = GlobalEventManager::FirstVisibleEventsData();
  AdsManager::PlayAd(AdsManager::Placement::SpecialEventCurrency,
                     LateCallback<const AdVideoResult&>(this, onShown), onWatched,
                     event ? std::optional(*event->uniqueEvent) : std::nullopt);
}

void UIGlobalEventsShopItem::PurchaseForCurrency() {
  const auto record =
      FindRecord(RemotePrefabsManager::Prefabs().globalEventShop, &schema::TGEShopItem::id, _state.id);
  // Without a record there are no texts for the question, so the item is bought without asking.
  if (!record) return Purchase(_state.id);
  const RewardItem reward = TryToParseIdCountString(At(_state.rewards, 0)).value_or(RewardItem{});
  const bool isCommon = _state.priceType == schema::TGEPriceType::CommonCurrency;
  ShopApprovePopUp::Approve(
      ShopApproveItem(reward.id, reward.count, record->approveName, record->approveDescription, _state.price,
                      isCommon ? _state.commonPriceCurrency : schema::TCashType::Money,
                      ShopApproveItem::ShopType::Unknown, Format("{0} {1}", PriceIcon(), _state.price)),
      LateCallback<>(this, [this, id = _state.id, price = _state.price] {
        // The discount may have been used up on another device while the player was asked.
        const bool isDearer = _state.id == id && _state.price > price;
        // If 80 was agreed to and the item now costs 100, OnClick starts over and asks again with
        // the new price. If the slot has meanwhile been given another item, the ids differ and the
        // one agreed to is bought.
        isDearer ? OnClick() : Purchase(id);
      }));
}

void UIGlobalEventsShopItem::Purchase(const std::string& id,
                                      std::function<void(const std::exception*)> onAnswer) {
  const auto end = [slot = Ref(this), onAnswer](bool success, const std::exception* error) {
    // Runs whether or not the slot still exists, so a video's claim is answered even after the
    // screen has gone.
    if (onAnswer) onAnswer(error);
    if (slot) success ? slot->OnPurchaseSuccess() : slot->OnPurchaseFail();
  };
  GlobalEventShopController* shop = CurrentEventShop();
  if (!shop) return end(false, nullptr);
  // Off until the answer, so that a second tap cannot send the same purchase again.
  _button->interactable = false;
  shop->Purchase(
      id, [end] { end(true, nullptr); }, [end](const std::exception* error) { end(false, error); });
}

void UIGlobalEventsShopItem::OnPurchaseSuccess() {
  FlyReward(At(_state.rewards, 0));
  if (IsVideo()) AnalyticEventContentUnlock::SpecialEvent::Global::AdPickUp();
  // The new list enables the button together with its next price. Coming back from another tab may have done so too early.
  _button->interactable = false;
}

// The state has not changed after a failure, so the button is simply enabled again for another
// try.
void UIGlobalEventsShopItem::OnPurchaseFail() { _button->interactable = true; }

}  // namespace zr
