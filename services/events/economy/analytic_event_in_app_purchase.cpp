/*
 * Brings completed and failed purchases together in Finish, which differ there in the status text
 * alone. Finish takes up the parameters that OnBuyBefore left in the component, adds the product
 * and the shop section, then the currency obtained, and sends the event.
 */
#include "services/events/economy/analytic_event_in_app_purchase.h"

#include "services/analytics/special_currency.h"

namespace zr {

void AnalyticEventInAppPurchase::OnBuyBefore() {
  // The currency data goes straight into the stored parameters, where Finish finds it.
  if (Instance()) Analytics::FillCurrencyData(Instance()->FillBeforeAndGetEventParams());
}

void AnalyticEventInAppPurchase::OnBuyComplete(const std::string& itemName, const std::string& price,
                                               const std::string& currency, ShopSection section,
                                               bool isSpecialEvent) {
  Finish("completed", itemName, price, currency, section, isSpecialEvent);
}

void AnalyticEventInAppPurchase::OnBuyFailed(const std::string& itemName, const std::string& price,
                                             const std::string& currency, ShopSection section,
                                             bool isSpecialEvent) {
  Finish("failed", itemName, price, currency, section, isSpecialEvent);
}

void AnalyticEventInAppPurchase::Finish(std::string_view status, const std::string& itemName,
                                        const std::string& price, const std::string& currency,
                                        ShopSection section, bool isSpecialEvent) {
  const Ref<AnalyticEventInAppPurchase> self = Instance();
  if (!self) return;
  // If OnBuyBefore was not called, the parameters are made now, so that the next line has a value
  // to dereference. The currency data is then from the end of the purchase, not from before it.
  if (!self->GetEventParams()) OnBuyBefore();
  Json event = *self->TryFillCompleteAndGetEventParams();
  UpdateFrom(event, {{"status", status},
                     {"item", itemName},
                     {"price", price},
                     {"currency", Analytics::GetCorrectCurrency(currency)},
                     {"shop_section", ToText(section)}});
  // Other purchases go out without the special event's name.
  if (isSpecialEvent) AnalyticSupportSpecialCurrency::FillSpecialEventNameDict(event);
  Analytics::FillCurrencyObtainedData(event);
  self->LogEvent("in_app_purchase", event);
}

template struct Registered<AnalyticEventInAppPurchase>;

}  // namespace zr
