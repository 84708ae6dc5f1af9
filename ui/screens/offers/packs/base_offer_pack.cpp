/*
 * Reports the bound offer as viewed when its pack is shown.
 */
#include "ui/screens/offers/packs/base_offer_pack.h"

#include "meta/offers/offers_helper.h"

namespace zr {

void BaseOfferPack::OnShow() { OffersHelper::OnOfferViewed(_offer); }

}  // namespace zr
