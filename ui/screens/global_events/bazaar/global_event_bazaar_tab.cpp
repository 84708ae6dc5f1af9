/*
 * Ties the shop tab to the first active global event and carries out its purchases. Whenever the
 * tab is enabled it picks up the current event, from which the base class gets its offers, and the
 * player's car tiers decide which part cells are planned. A tap on a pack passes the stock,
 * balance and parsing checks, then an optional confirmation; a car or skin goes through the 3D
 * view instead. Both paths end in Buy, which lets one request run at a time.
 */
#include "ui/screens/global_events/bazaar/global_event_bazaar_tab.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/text/reward_strings.h"
#include "foundation/time/late_callback.h"
#include "meta/global_events/bazaar/global_event_bazaar.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "platform/canvas/quick_taps.h"
#include "platform/core/log.h"
#include "schema/enumerations/global_events.h"
#include "schema/types/global_events_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/event_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/screens/garage/car_views/car_view_3d_screen.h"
#include "ui/screens/global_events/hub/bazaar_cells.h"
#include "ui/screens/global_events/hub/global_event_screen.h"
#include "ui/screens/purchase/shop_approve_popup.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"

namespace zr {

template struct Registered<UIGlobalEventBazaar>;

void UIGlobalEventBazaar::OnEnabled() {
  // Comes before the base class call, so that whatever that does finds the current event through
  // Bazaar().
  UpdateEvent();
  BazaarTab::OnEnabled();
}

void UIGlobalEventBazaar::UpdateEvent() {
  const Ref<UniqueGlobalEvent> event = GlobalEventManager::GlobalEvents().FirstActiveEvent();
  // With the list empty, the next NeedReInitTiers reports a change, provided that the player owns
  // a car.
  if (event != _event) _curTiers.clear();  // The part cells hold the offers of the former event.
  _event = event;
}

// The pointer leads into the event held by _event, so don't keep it across a call of UpdateEvent.
EventBazaar<schema::TGEShopItem>* UIGlobalEventBazaar::Bazaar() const {
  return _event ? &_event->Bazaar() : nullptr;
}

std::vector<schema::CarTier> UIGlobalEventBazaar::GetCarTiers() {
  std::vector<schema::CarTier> tiers;
  for (const schema::CarBaseId car : Profile::Instance()->OwnedBaseIds())
    AddOnce(tiers, Profile::GetCarById(ToText(car))->data->tier);
  return tiers;
}

bool UIGlobalEventBazaar::NeedReInitTiers() {
  std::vector<schema::CarTier> tiers = GetCarTiers();
  // Order doesn't count: tiers 2, 1 after 1, 2 cause no rebuild, and the old order stays. A real
  // change is stored at once, so asking twice gives true only the first time.
  if (std::ranges::is_permutation(tiers, _curTiers)) return false;
  _curTiers = std::move(tiers);
  return true;
}

// Reads _curTiers as NeedReInitTiers left them, so that has to run first. Two currency packs, cars
// of tiers 1 and 3 and an offer of universal parts give {2, {1, 3}, true}.
UIGlobalEventBazaar::PartsPlan UIGlobalEventBazaar::PlanParts(const Offers& offers) const {
  const auto currencies = std::ranges::count_if(offers, [](const auto& offer) {
    return ItemRegistry::GetDropItemType(At(*offer->rewards, 0)) == DropType::Currency;
  });
  return {int(currencies), _curTiers, FindItemUVP(offers) != nullptr};
}

// The count is demanded by the call but dropped here; only the yes or no matters.
bool UIGlobalEventBazaar::CheckAvailableItems(const schema::TGEShopItem& offer) {
  int count = 0;
  return GlobalEventManager::GetAvailableItems(offer, count);
}

// More than a test: on a short balance it also moves the player on. A price in common currency
// opens the shop, even when only the event's shop is still active. A price in event currency gives
// a message in that phase, and otherwise opens the tab where the currency is earned.
bool UIGlobalEventBazaar::CheckHaveCurrency(const schema::TGEShopItem& offer) const {
  using enum ShopScreens::CenteredOn;
  if (GlobalEventManager::HaveEnoughCurrencyForBuy(offer)) return true;
  if (offer.priceType != schema::TGEPriceType::EventCurrency) {
    ShopScreenWithTabs::Open(offer.commonPriceCurrency == schema::TCashType::Gear ? Gears : Gold);
  } else if (_event && _event->IsActiveOnlyShop()) {
    SayNotEnough();
  } else {
    std::vector<std::string> prizes;
    // Only roulettes of the offer's own event count, as another event's prizes would point to the
    // wrong tab.
    for (const auto& roulette : RemotePrefabsManager::Prefabs().globalEventsRoulette)
      if (roulette->event == offer.event)
        std::ranges::copy(*roulette->commonRewards, std::back_inserter(prizes));
    GlobalEventScreen::ShowTab(SourceOf(ToText(*offer.priceCurrency), prizes));
  }
  return false;
}

void UIGlobalEventBazaar::OnBuyItem(const OfferPtr& offer) {
  // The balance is checked last because a failure there opens another screen; a sold out offer
  // must not send the player away.
  if (!_event || _isBuying || !CheckAvailableItems(*offer) || !CheckHaveCurrency(*offer)) return;
  const auto item = TryToParseIdCountString(At(*offer->rewards, 0));
  // An offer whose first reward can't be parsed is dropped without a purchase. Universal parts are
  // dealt with entirely by TryBuyUniversalParts.
  if (!item || TryBuyUniversalParts(*offer)) return;

  // Holds its own share of the offer, which thus outlives the popup even if the cells are rebuilt.
  const LateCallback<> buy(this, [this, offer] { Buy(offer, [this, offer] { OnBought(*offer); }); });
  if (offer->approveName.empty()) return buy();
  ShopApprovePopUp::Approve(
      ShopApproveItem(item->id, item->count, offer->approveName, offer->approveDescription, offer->price,
                      schema::TCashType::Money, ShopApproveItem::ShopType::Coins,
                      GlobalEventManager::GeCurrencyCost(*offer)),
      buy);
}

void UIGlobalEventBazaar::OnViewCar(const OfferPtr& offer) {
  if (OwnsFirstGood(*offer)) {
    CarView3DScreen::Open(CarToView(*offer));
    return;
  }
  // The balance is looked up when the player taps buy, not when the view opens, since it may have
  // changed meanwhile.
  const LateCallback<> buy(this, [this, offer] {
    // The view closes after the purchase, or it would go on offering the car.
    if (GlobalEventManager::HaveEnoughCurrencyForBuy(*offer))
      return Buy(offer, [this, offer] {
        NoteCarSale(*offer);
        CarView3DScreen::Hide();
      });
    CarView3DScreen::Hide();
    // Called for its side effect alone: the balance is known to be short, and this leads the
    // player on once the view is hidden.
    CheckHaveCurrency(*offer);
  });
  CarView3DScreen::OpenForCustomCost(CarToView(*offer), buy, GlobalEventManager::GeCurrencyCost(*offer));
}

void UIGlobalEventBazaar::Buy(const OfferPtr& offer, std::function<void()> onBought) {
  // Tests and sets the flag in one step. OnBuyItem's own test isn't enough, as this can run much
  // later, from the popup or the 3D view.
  if (std::exchange(_isBuying, true)) return;
  QuickTaps::End();
  server::GEBuy({.item = offer->id, .event = offer->event})
      .OnResult(this,
                [offer, onBought](const schema::TGEBuyResponse& reply) {
                  // A refused purchase skips onBought, so no sale is noted and the 3D view stays
                  // open. The flag is therefore cleared in OnComplete, not here.
                  if (reply.code != schema::TGEBuyResponseCode::ok)
                    return LogError("Can't buy item: {0}, code: {1}", offer->id, reply.code);
                  onBought();
                })
      .OnComplete(this, [this] { _isBuying = false; });
}

}  // namespace zr
