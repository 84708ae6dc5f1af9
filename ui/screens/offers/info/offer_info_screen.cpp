/*
 * Shows an offer's details on the tab for its type. Open stores the offer before Show, because
 * OnShow compares its type with each tab's; a null offer is logged and nothing opens.
 */
#include "ui/screens/offers/info/offer_info_screen.h"

#include "foundation/objects/object_extensions.h"
#include "meta/offers/offer.h"
#include "platform/core/log.h"
#include "ui/screens/offers/info/offer_popup_tabs.h"

namespace zr {

template struct Registered<OfferInfoScreen>;

void OfferInfoScreen::Open(std::shared_ptr<Offer> offer) {
  if (!offer) return LogError("Offer == null!");
  ScreenController::Instance().GetScreen<OfferInfoScreen>()->_offer = std::move(offer);
  Show();
}

void OfferInfoScreen::OnShow(bool) {
  Ref<OfferPopupTab> chosen;
  for (const Ref<OfferPopupTab>& tab : _tabs) {
    const bool matches = _offer && tab->Type() == _offer->Type();
    // Set for each tab, so that the one used for the previous offer is hidden.
    SetActiveSafe(tab, matches);
    if (matches) chosen = tab;
  }

  if (chosen) return chosen->Repaint(_offer.get());
  LogError("Can't find offer tab!");
  Close();
}

void OfferInfoScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("tabs", &OfferInfoScreen::_tabs);
}

}  // namespace zr
