/*
 * Packs for offers that give rewards today and again on later days. The overrides run the base
 * pack's step first and then fill their own label or second button, except RepaintDropReward,
 * which fills both lists of labels itself.
 */
#include "ui/screens/offers/packs/several_days_packs.h"

#include "meta/offers/offer.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<OfferSeveralDaysPack>;
template struct Registered<OfferSeveralDaysOptionPack>;

void OfferDaysPack::Repaint() {
  OfferPack::Repaint();
  RepaintDaysTitle(*_offer);
}

void OfferDaysPack::RepaintDaysTitle(const Offer& offer) {
  // The day of taking isn't part of the duration, so it is added: a duration of 6 shows as 7.
  FormatSafe(_daysTitleLabel, offer.DailyRewardsDurationDays() + 1);
}

void OfferDaysPack::Describe(FieldTable& table) {
  OfferPack::Describe(table);
  table.Field("daysTitleLabel", &OfferDaysPack::_daysTitleLabel, "none");
}

void OfferSeveralDaysPack::RepaintDropReward(const Offer& offer) {
  RepaintWeeklyDropReward(offer);
  RepaintDailyDropReward(offer);
}

void OfferSeveralDaysPack::RepaintWeeklyDropReward(const Offer& offer) {
  ItemList total = offer.Rewards();
  // Each daily item is added once per day: one immediate reward and two daily ones over 6 days
  // give 1 + 2 * 6 = 13 entries. The lower limit of 0 matters, because a negative duration would
  // turn into a huge count when cast to size_t.
  for (const std::string& item : offer.DailyRewards())
    total.insert(total.end(), size_t(std::max(offer.DailyRewardsDurationDays(), 0)), item);
  RepaintDropRewardLabels(_dropLabels, total);
}

void OfferSeveralDaysPack::RepaintDailyDropReward(const Offer& offer) {
  RepaintDropRewardLabels(_dailyDropLabels, offer.DailyRewards());
}

void OfferSeveralDaysPack::Describe(FieldTable& table) {
  OfferDaysPack::Describe(table);
  table.Field("dailyDropLabels", &OfferSeveralDaysPack::_dailyDropLabels, "none");
}

void OfferSeveralDaysOptionPack::RepaintPrice() {
  OfferPack::RepaintPrice();
  RepaintPurchaseView(_severalDaysPurchaseView, true);
}

void OfferSeveralDaysOptionPack::SetPurchaseViewInteractable(bool value) {
  OfferPack::SetPurchaseViewInteractable(value);
  if (_severalDaysPurchaseView) _severalDaysPurchaseView->SetInteractable(value);
}

void OfferSeveralDaysOptionPack::Describe(FieldTable& table) {
  OfferDaysPack::Describe(table);
  table.Field("severalDaysPurchaseView", &OfferSeveralDaysOptionPack::_severalDaysPurchaseView, "none");
}

}  // namespace zr
