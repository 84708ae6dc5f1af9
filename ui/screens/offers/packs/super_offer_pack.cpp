/*
 * Paints two single-car offers and their bundle on one page, each with its own buy button. The
 * three are looked up through OffersHelper at every repaint, not taken from the pack's own offer,
 * and their parts stay as they were unless all three exist. A purchase through any of these
 * buttons comes back to OnBuy.
 */
#include "ui/screens/offers/packs/super_offer_pack.h"

#include "meta/offers/offers_helper.h"
#include "ui/screens/unpack/screen/unpack_screen.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_labels/stars_view.h"

namespace zr {

template struct Registered<OfferValentinesDay>;

namespace {

OfferPtr FindSuperOffer(OfferPtr (SuperOffers::*which)() const) {
  const Ref<OffersHelper> helper = OffersHelper::Instance();
  return helper ? (helper->GetSuperOffers().*which)() : nullptr;
}

}  // namespace

OfferPtr OfferValentinesDay::CloudpipOffer() { return FindSuperOffer(&SuperOffers::First); }
OfferPtr OfferValentinesDay::VexdrifterOffer() { return FindSuperOffer(&SuperOffers::Second); }
OfferPtr OfferValentinesDay::DuoPackOffer() { return FindSuperOffer(&SuperOffers::Bundle); }

void OfferValentinesDay::Repaint() {
  OfferPack::Repaint();
  const OfferPtr first = CloudpipOffer(), second = VexdrifterOffer(), bundle = DuoPackOffer();
  if (!first || !second || !bundle) return;

  RepaintCarInfo(_cloudpipOfferCarInfo, first);
  RepaintCarInfo(_vexdrifterOfferCarInfo, second);
  // Having taken either car rules out the bundle of both. The mark must be set before the bundle's
  // button is painted, because the button reads IsPurchased at that moment.
  if (first->IsPurchased() || second->IsPurchased()) bundle->MarkPurchased();
  _duoPackBuyButton->Repaint(bundle, std::bind_front(&OfferValentinesDay::OnBuy, this), false);
}

void OfferValentinesDay::RepaintCarInfo(const CarInfo& carInfo, const OfferPtr& offer) {
  // An offer without a car leaves the slot and the stars as they were, and only its button is
  // painted.
  if (!offer->RewardCars().empty()) {
    carInfo.carSlot->Set(offer->RewardCars().front().model);
    carInfo.carStars->Repaint(offer->RewardCars().front().model);
  }
  carInfo.buyButton->Repaint(offer, std::bind_front(&OfferValentinesDay::OnBuy, this), false);
}

void OfferValentinesDay::OnBuy(const OfferPtr& offer, bool isOptional) {
  OnBuySuccess(offer, isOptional);
  // OfferPurchaseView::Take runs this callback before it passes the new cars to
  // UnpackScreen::AddNewCar.
  UnpackScreen::OpenNewCar({});
}

void OfferValentinesDay::CarInfo::Describe(FieldTable& table) {
  table.Field("carSlot", &CarInfo::carSlot)
      .Field("carStars", &CarInfo::carStars)
      .Field("buyButton", &CarInfo::buyButton);
}

void OfferValentinesDay::Describe(FieldTable& table) {
  using Self = OfferValentinesDay;
  OfferPack::Describe(table);
  table.Field("cloudpipOfferCarInfo", &Self::_cloudpipOfferCarInfo);
  table.Field("vexdrifterOfferCarInfo", &Self::_vexdrifterOfferCarInfo);
  table.Field("duoPackBuyButton", &Self::_duoPackBuyButton);
}

}  // namespace zr
