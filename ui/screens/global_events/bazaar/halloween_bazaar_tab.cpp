/*
 * Supplies the seasonal event's offers to the shared bazaar tab and buys them directly, without a
 * confirmation. The part cells follow the highest tier among the player's cars and whether the
 * event is still active. Packs and cars have separate entry points, which check the balance in
 * their own ways and meet in Buy.
 */
#include "ui/screens/global_events/bazaar/halloween_bazaar_tab.h"

#include <algorithm>

#include "meta/global_events/bazaar/halloween_bazaar.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "platform/canvas/quick_taps.h"
#include "schema/types/economy_calls.h"
#include "schema/types/prefabs.h"
#include "schema/types/seasonal_event.h"
#include "server/calls/shop_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/behind_wait_popup.h"
#include "server/profile/profile.h"
#include "ui/screens/garage/car_views/car_view_3d_screen.h"
#include "ui/screens/global_events/bazaar/halloween_bazaar_cells.h"
#include "ui/screens/global_events/seasonal/halloween_screen.h"

namespace zr {

template struct Registered<HalloweenBazaarTab>;

EventBazaar<schema::THalloweenBazaarItem>* HalloweenBazaarTab::Bazaar() const {
  return &GlobalEventManager::Halloween().Bazaar();
}

bool HalloweenBazaarTab::NeedReInitTiers() {
  // Tier 1 is the floor, so even a player without a car gets one tier of parts.
  const schema::CarTier highest = std::max(Profile::Instance()->MaxCarTierByCars(), schema::CarTier::Tier1);
  // Kept apart from the return so that both stored values are refreshed on every call; inside the
  // || it could be skipped, and the change would be reported again later.
  const bool hasOtherStock =
      std::exchange(_hasTickets, HalloweenEvent::IsActive()) != HalloweenEvent::IsActive();
  return std::exchange(_curTier, highest) != highest || hasOtherStock;
}

HalloweenBazaarTab::PartsPlan HalloweenBazaarTab::PlanParts(const Offers&) const {
  PartsPlan plan{.otherCount = 2, .hasUVP = true};
  // Runs up to the tier stored by NeedReInitTiers, which must come first. A best car of tier 3
  // gives cells for tiers 1, 2 and 3.
  for (int tier = int(schema::CarTier::Tier1); tier <= int(_curTier); ++tier)
    plan.tiers.push_back(schema::CarTier(tier));
  return plan;
}

void HalloweenBazaarTab::OnBuyItem(const OfferPtr& offer) {
  // Stock comes before balance, so a sold out pack never sends the player to another tab.
  if (int left = 0; _isBuying || !Bazaar()->GetAvailableItems(offer->id, left)) return;
  if (!GlobalEventManager::Halloween().Bazaar().CanAfford(*offer)) {
    if (!HalloweenEvent::IsActive()) return SayNotEnough();
    const schema::THalloweenSettings& settings = *RemotePrefabsManager::Prefabs().halloweenSettings;
    // A copy, since the prizes of the second roulette are appended and the settings are shared.
    std::vector<std::string> prizes = settings.pRouletteRewards;
    std::ranges::copy(*settings.gRouletteRewards, std::back_inserter(prizes));
    return HalloweenScreen::ShowTab(SourceOf(ToText(*offer->currency), prizes));
  }
  // Offers without items are ignored. Buy runs only for what TryBuyUniversalParts declines.
  if (!offer->items.empty() && !TryBuyUniversalParts(*offer)) Buy(offer);
}

void HalloweenBazaarTab::OnBuyCar(const OfferPtr& offer) {
  // A tap on an owned car does nothing; one that is too dear opens in the 3D view instead.
  if (_isBuying || OwnsFirstGood(*offer)) return;
  if (GlobalEventManager::Halloween().Bazaar().CanAfford(*offer))
    Buy(offer);
  else
    CarView3DScreen::Open(CarToView(*offer));
}

// The server charges the offer's own currency, whatever the request names.
void HalloweenBazaarTab::Buy(const OfferPtr& offer) {
  // Set without a test because both callers have already checked it. OnComplete frees it for the
  // next purchase.
  _isBuying = true;
  QuickTaps::End();
  BehindWaitPopup(server::BuyFunds(offer->id, schema::TCashType::Coin, 1))
      .OnResult(this, [this, offer] { OnBought(*offer); })
      .OnComplete(this, [this] { _isBuying = false; });
}

}  // namespace zr
