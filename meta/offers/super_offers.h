#pragma once

#include <map>
#include <string>
#include <string_view>

#include "meta/offers/offer.h"
#include "schema/enumerations/common.h"

namespace zr {

// The three super offers that are presented together: two single ones and their bundle, in the order of their groups.
class SuperOffers {
 public:
  void Clear() { _byGroup.clear(); }
  void Add(const OfferPtr& offer);  // a second offer of a group is logged and left out
  bool Contains(std::string_view offerId) const;

  // Null while there are fewer.
  OfferPtr First() const { return AtPosition(0); }
  OfferPtr Second() const { return AtPosition(1); }
  OfferPtr Bundle() const { return AtPosition(2); }

  bool IsSuperOfferAvailable() const;  // one of the single offers can still be had, and brings something new
  OfferPtr GetSuperOffer() const { return IsSuperOfferAvailable() ? First() : nullptr; }
  bool IsSuperOfferContainCar(schema::CarBaseId car) const;

 private:
  OfferPtr AtPosition(int position) const;

  std::map<std::string, OfferPtr> _byGroup;
};

}  // namespace zr
