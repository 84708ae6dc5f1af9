#pragma once

#include <memory>
#include <vector>

#include "schema/enumerations/offers.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class BaseShopOfferPack;
class Offer;

// Shows one offer on the card that the shop has for its type. It closes at once for a type without a card.
class OffersPopup : public SimpleScreen<OffersPopup> {
 public:
  static void Open(const std::shared_ptr<Offer>& offer);  // does nothing for null
  static void Open(schema::TOfferType type);              // the first current offer of that type

  void OnCreate() override;
  static void Describe(FieldTable& table);

 private:
  void OpenPopup(const std::shared_ptr<Offer>& offer);

  std::vector<Ref<BaseShopOfferPack>> _listOfShopOffers;
};

}  // namespace zr
