#pragma once

#include "foundation/upward.h"

namespace zr {

class Offer;

// Which offers the shop has a card for.
class ShopOfferFilter {
 public:
  class Absent;
  virtual ~ShopOfferFilter() = default;
  virtual bool CanShowShopOffer(const Offer& offer) = 0;
};

class ShopOfferFilter::Absent : public ShopOfferFilter {
  bool CanShowShopOffer(const Offer&) override { return false; }
};

}  // namespace zr
