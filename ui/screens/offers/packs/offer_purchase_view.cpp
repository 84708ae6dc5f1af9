/*
 * Paints the control that takes an offer and, when it is pressed, runs the exchange with the game
 * server. Repaint stores the offer, the success callback and the variant, and Take later works
 * from those stored values. Two guards hold during a request: PendingPurchase makes the Take of
 * other views return at once, and _isWaitingForServer keeps this button disabled even if Repaint
 * runs before the answer. The badge is repainted along with the button.
 */
#include "ui/screens/offers/packs/offer_purchase_view.h"

#include <cmath>

#include "meta/offers/offers_helper.h"
#include "meta/rewards/rewards_manager.h"
#include "meta/shop/pending_purchase.h"
#include "platform/controls/button.h"
#include "server/calls/shop_calls.h"
#include "server/rules/offer_variants.h"
#include "services/events/economy/analytic_event_income.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/screens/unpack/screen/unpack_screen.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_timer.h"

namespace zr {

template struct Registered<OfferDiscountView>;
template struct Registered<OfferPurchaseView>;

// --- the badge ---

void OfferDiscountView::RepaintPercent(float fraction) {
  // Zero or less means no discount, so the whole badge goes off; SetVisible switches the object on
  // again when a later offer has one.
  if (fraction <= 0) return Object().SetActive(false);
  // Rounds down, so that part of a percent isn't advertised: 0.337 gives 33.7 and shows as 33.
  FormatSafe(_discountPercentLabel, ToInt(std::floor(fraction * 100)));
  SetVisible(true, false);
}

void OfferDiscountView::RepaintValue(int value) {
  if (value < 1) return Object().SetActive(false);
  FormatSafe(_xValueLabel, value);
  SetVisible(false, true);
}

// One badge object serves both modes, so each call also has to turn the other mode's state and
// label off.
void OfferDiscountView::SetVisible(bool percent, bool value) {
  SetActiveSafe(_percentState, percent);
  SetActiveSafe(_discountPercentLabel, percent);
  SetActiveSafe(_valueState, value);
  SetActiveSafe(_xValueLabel, value);
  Object().SetActive(true);
}

void OfferDiscountView::Describe(FieldTable& table) {
  using Self = OfferDiscountView;
  table.Field("percentState", &Self::_percentState).Field("valueState", &Self::_valueState);
  table.Field("discountPercentLabel", &Self::_discountPercentLabel).Field("xValueLabel", &Self::_xValueLabel);
}

// --- the button ---

void OfferPurchaseView::Repaint(std::shared_ptr<Offer> offer, OnBuySuccess onBuySuccess, bool isOptional) {
  _offer = std::move(offer);
  _onBuySuccess = std::move(onBuySuccess);
  _isOptional = isOptional;

  const bool isPurchased = _offer->IsPurchased();
  SetActiveSafe(_notPurchasedStateGo, !isPurchased);
  SetActiveSafe(_purchasedStateGo, isPurchased);
  SetTextSafe(_priceLabel, _offer->PriceLabel());
  // A repaint may come while a request is running. Without the waiting flag here it would make the
  // button pressable before the answer.
  SetInteractable(!_isWaitingForServer && !_offer->IsExpired() && !isPurchased);

  SetActiveSafe(_purchaseCooldownTimer, isPurchased);
  if (isPurchased && _purchaseCooldownTimer)
    _purchaseCooldownTimer->Init(_offer->GetPurchaseCooldownLeftTimeSpan(), {},
                                 [this] { OnEndPurchaseCooldownTimer(); });
  RepaintDiscount(*_offer);
}

void OfferPurchaseView::SetInteractable(bool value) {
  if (_purchaseButton) _purchaseButton->interactable = value;
}

void OfferPurchaseView::RepaintDiscount(const Offer& offer) {
  if (!_offerDiscountView) return;
  // Offers of the B group show a whole-number multiple, the others a percentage. In both cases
  // _isOptional picks the figure for the variant that this button takes.
  offer.IsBGroup() ? _offerDiscountView->RepaintValue(GetValue(offer))
                   : _offerDiscountView->RepaintPercent(GetDicount(offer));
}

float OfferPurchaseView::GetDicount(const Offer& offer) const {
  return _isOptional ? offer.DiscountPercentOptional() : offer.DiscountPercent();
}

int OfferPurchaseView::GetValue(const Offer& offer) const {
  return _isOptional ? offer.DiscountValueOptional() : offer.DiscountValue();
}

void OfferPurchaseView::OnEndPurchaseCooldownTimer() {
  SetActiveSafe(_purchaseCooldownTimer, false);
  OffersHelper::TryUpdateOffers();
}

void OfferPurchaseView::OnEnabled() {
  // Paired with the removal in OnDisabled, so that a view switched off and on again doesn't run
  // Take twice for one press.
  if (_purchaseButton) _purchaseButton->onClick.Add(this, &OfferPurchaseView::Take);
}

void OfferPurchaseView::OnDisabled() {
  if (_purchaseButton) _purchaseButton->onClick.Remove(this, &OfferPurchaseView::Take);
}

// The game server hands an offer out as a one-time reward, and refuses one that isn't free. Offers that are shown together
// may hold the same car, so the next one has to wait for the answer.
void OfferPurchaseView::Take() {
  constexpr float secondsBeforeWaitPopup = 2;
  // This return must come before _isWaitingForServer is set, because only the completion of a
  // request clears the flag.
  if (!_offer || PendingPurchase::Exists()) return;
  _isWaitingForServer = true;
  SetInteractable(false);
  // The optional variant goes by an id of its own, the offer's id plus a suffix. The pending
  // purchase, the server call and the income log all use it.
  const std::string id = _offer->Id() + std::string(_isOptional ? optionalOfferSuffix : "");
  // Both the success and the error handler call this. If an outcome skipped it, the pending
  // purchase would not be ended here and Take would go on refusing.
  const auto done = [endPurchase = PendingPurchase::Begin(id),
                     wait = WaitPopupScreen::TimeoutAware([](auto) {}, secondsBeforeWaitPopup)] {
    wait->Done();
    endPurchase();
  };

  AnalyticEventIncome::BeforeIncome();
  // This list and the one of new cars are taken before the request goes out, so they reflect the
  // state before the rewards arrive.
  const ItemList parts = RewardsManager::PartsForOwnedCars(_offer->Rewards());  // which no page presents
  // The new profile doesn't announce them while the collections lie below this page.
  const std::vector<schema::CarBaseId> newCars = RewardsManager::CarsToUnpack(_offer->Rewards());
  // The handlers that close the wait and write the log capture copies and not the view, so they
  // don't depend on the page still being there.
  server::AddOneTimeReward(id)
      .OnResult([id, done, offer = _offer] {
        done();
        AnalyticEventIncome::LogOnOfferReward(ShopSection::Offer, id, offer->Rewards());
      })
      .OnResult(this,
                [offer = _offer, isOptional = _isOptional, onSuccess = _onBuySuccess, parts, newCars] {
                  onSuccess(offer, isOptional);
                  if (!newCars.empty()) UnpackScreen::AddNewCar(newCars);
                  if (!parts.empty()) RewardsScreen::Open({.rewards = parts});
                })
      .OnError([done, text = _failedText] {
        done();
        NotificationService::Instance()->ShowMessage(text, true);
      })
      .OnComplete(this,
                  [this] {
                    _isWaitingForServer = false;
                    // Reads _offer as it is now: a Repaint during the wait may have put another
                    // offer in place of the one requested.
                    SetInteractable(!_offer->IsExpired() && !_offer->IsPurchased());
                  })
      .OnComplete(OffersHelper::TryUpdateOffers);
}

void OfferPurchaseView::Describe(FieldTable& table) {
  using Self = OfferPurchaseView;
  table.Field("purchaseButton", &Self::_purchaseButton, "none")
      .Field("priceLabel", &Self::_priceLabel, "none");
  table.Field("notPurchasedStateGo", &Self::_notPurchasedStateGo, "none");
  table.Field("purchasedStateGo", &Self::_purchasedStateGo, "none");
  table.Field("purchaseCooldownTimer", &Self::_purchaseCooldownTimer, "none");
  table.Field("offerDiscountView", &Self::_offerDiscountView, "none").Field("failedText", &Self::_failedText);
}

}  // namespace zr
