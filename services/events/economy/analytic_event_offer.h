#pragma once

#include <optional>
#include <string>

#include "services/analytics/base_analytic_event.h"

namespace zr {

// Sends "offer_shown" and "offer_activated", once for each store product that an offer is sold as.
class AnalyticEventOffer : public BaseAnalyticEvent<AnalyticEventOffer> {
 public:
  struct StoreProduct {
    std::string id, currency;
    float price = 0;
  };
  struct Data {
    std::string id;
    bool isFree = false;
    std::optional<float> secondsLeft;  // none for an offer without an active period
    std::optional<StoreProduct> cost, costOptional;
  };

  static void LogServerOfferShownEvent(const Data& offer) { LogServerOfferEvent("offer_shown", offer); }
  static void LogServerOfferActivatedEvent(const Data& offer) {
    LogServerOfferEvent("offer_activated", offer);
  }

 private:
  static void LogServerOfferEvent(std::string_view name, const Data& offer);
};

}  // namespace zr
