#pragma once

#include "foundation/upward.h"
#include "schema/types/enumerations.h"

namespace zr {

// The main menu's popup and widget that present offers by themselves.
class GarageOffers {
 public:
  class Absent;

  virtual ~GarageOffers() = default;

  virtual bool AutoOpenPopupContainsOfferType(schema::TOfferType type) const = 0;
  virtual bool NotificationWidgetContainsOfferType(schema::TOfferType type) const = 0;
};

class GarageOffers::Absent : public GarageOffers {
  bool AutoOpenPopupContainsOfferType(schema::TOfferType) const override { return false; }
  bool NotificationWidgetContainsOfferType(schema::TOfferType) const override { return false; }
};

}  // namespace zr
