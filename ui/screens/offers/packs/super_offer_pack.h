#pragma once

#include "ui/screens/offers/packs/offer_pack.h"

namespace zr {

class UICarSlot;
class UIStarsView;

// The three super offers side by side: two cars, and the bundle of both.
class OfferValentinesDay : public OfferPack {
 public:
  struct CarInfo {
    Ref<UICarSlot> carSlot;
    Ref<UIStarsView> carStars;
    Ref<OfferPurchaseView> buyButton;

    static void Describe(FieldTable& table);
  };

  // Null while there is none.
  static OfferPtr CloudpipOffer();
  static OfferPtr VexdrifterOffer();
  static OfferPtr DuoPackOffer();

  void Repaint() override;

  static void Describe(FieldTable& table);

 private:
  void RepaintCarInfo(const CarInfo& carInfo, const OfferPtr& offer);
  void OnBuy(const OfferPtr& offer, bool isOptional);

  CarInfo _cloudpipOfferCarInfo, _vexdrifterOfferCarInfo;
  Ref<OfferPurchaseView> _duoPackBuyButton;
};

}  // namespace zr
