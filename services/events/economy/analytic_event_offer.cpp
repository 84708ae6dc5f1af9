/*
 * Sends an offer event once for each product that is set, so an offer with neither sends nothing.
 * Free offers are left out.
 */
#include "services/events/economy/analytic_event_offer.h"

namespace zr {

void AnalyticEventOffer::LogServerOfferEvent(std::string_view name, const Data& offer) {
  if (!Instance() || offer.isFree) return;
  // Rounded up, so 59.2 seconds left are sent as "60".
  const std::string duration =
      offer.secondsLeft ? std::to_string(ToInt(std::ceil(*offer.secondsLeft))) : "custom_rules";
  auto log = [&](const std::string& offerName, const StoreProduct& product) {
    LogAtOnce(name, {{"offer_name", offerName},
                     {"offer_currency", product.currency},
                     {"offer_price", Analytics::Float(product.price)},
                     {"duration", duration},
                     {"bundle_id", product.id}});
  };
  if (offer.cost) log(offer.id, *offer.cost);
  // The suffix tells the two products of one offer apart.
  if (offer.costOptional) log(offer.id + "_optional", *offer.costOptional);
}

template struct Registered<AnalyticEventOffer>;

}  // namespace zr
