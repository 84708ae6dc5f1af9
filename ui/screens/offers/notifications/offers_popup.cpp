/*
 * Opens a popup for one offer and finds its card by type. Both static Open calls end in OpenPopup,
 * which binds and shows the matching cards, hides the others and closes the popup if nothing
 * matched.
 */
#include "ui/screens/offers/notifications/offers_popup.h"

#include "foundation/objects/object_extensions.h"
#include "meta/offers/offers_helper.h"
#include "ui/screens/offers/packs/base_shop_offer_pack.h"

namespace zr {

template struct Registered<OffersPopup>;

void OffersPopup::Open(schema::TOfferType type) { Open(OffersHelper::GetOfferByType(type)); }

void OffersPopup::Open(const OfferPtr& offer) {
  if (!offer) return;
  if (const Ref<OffersPopup> popup = SimpleScreen::Open()) popup->OpenPopup(offer);
}

void OffersPopup::OnCreate() {
  SimpleScreen::OnCreate();
  // Cards start hidden, so that only those bound by OpenPopup appear.
  SetActiveSafe(_listOfShopOffers, false);
}

void OffersPopup::OpenPopup(const OfferPtr& offer) {
  bool isShown = false;
  for (const Ref<BaseShopOfferPack>& pack : _listOfShopOffers) {
    if (pack->Type() == offer->Type()) {
      // Init also activates the card, so no SetShow is needed.
      pack->Init(offer);
      pack->Repaint();
      isShown = true;
    } else if (pack->IsActiveAndEnabled()) {
      pack->SetShow(false);
    }
  }
  if (!isShown) Close();
}

void OffersPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("listOfShopOffers", &OffersPopup::_listOfShopOffers);
}

}  // namespace zr
