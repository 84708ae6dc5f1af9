// Offer and discount calls.

namespace * zr.schema

include "offers.thrift"
include "profile.thrift"
include "shop.thrift"

struct TOfferStatusUpdateEvent {
  1: optional list<offers.TOfferStatus> offerStatusList,
}

struct TAvailableOffersResponse {
  1: optional list<offers.TOfferStatus> offers,
  2: optional profile.ServerProfile serverProfile,
}

struct TDiscountResponse {
  1: optional list<offers.DiscountItem> items,
  2: optional shop.TShopInfo shopInfo,
}
