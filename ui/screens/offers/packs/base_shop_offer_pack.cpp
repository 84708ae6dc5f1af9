/*
 * Binds an offer to a shop section and reports when it has been viewed. The nested pack lends such
 * a section to the offer scene by passing Init and Repaint on to it.
 */
#include "ui/screens/offers/packs/base_shop_offer_pack.h"

#include "foundation/saves/local_saves.h"
#include "meta/offers/offers_helper.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"
#include "ui/widgets/controls/touch_controls.h"

namespace zr {

template struct Registered<OfferNestedShopPack>;

void BaseShopOfferPack::OnCreated() {
  _shop = Object().GetInParents<ShopScreenWithTabs>();
  if (const auto viewed = Get<UIViewedNotification>())
    viewed->onViewed.Add(this, &BaseShopOfferPack::OnViewed);
}

void BaseShopOfferPack::Init(std::shared_ptr<Offer> offer) {
  _offer = std::move(offer);
  Object().SetActive(true);
}

void BaseShopOfferPack::SetShow(bool show) {
  Object().SetActive(show);
  // The tabs are repainted after the section has changed its state, so that they can take the new
  // one into account.
  if (_shop) _shop->RepaintTabs();
}

void BaseShopOfferPack::OnViewed() {
  // The saves are read before the view is reported, so that the flag reflects the state before
  // this view.
  _needNotificationsUpdate = _offer && !LocalSaves::Saves().IsShopOfferShown(_offer->Id());
  OffersHelper::OnShopOfferViewed(_offer);
}

void BaseShopOfferPack::Describe(FieldTable& table) { table.Field("type", &BaseShopOfferPack::_type); }

void OfferNestedShopPack::Init(std::shared_ptr<Offer> offer) {
  BaseOfferPack::Init(std::move(offer));
  // The parameter has been moved from by now, so the stored member is passed on.
  if (_nestedShopOfferPack) _nestedShopOfferPack->Init(_offer);
}

void OfferNestedShopPack::Repaint() {
  if (_nestedShopOfferPack) _nestedShopOfferPack->Repaint();
}

void OfferNestedShopPack::Describe(FieldTable& table) {
  table.Field("nestedShopOfferPack", &OfferNestedShopPack::_nestedShopOfferPack, "none");
}

}  // namespace zr
