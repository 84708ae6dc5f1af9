#pragma once

#include "ui/screens/offers/packs/offer_pack.h"

namespace zr {

// An offer whose rewards come at once and then on each of some more days.
class OfferDaysPack : public OfferPack {
 public:
  void Repaint() override;

  static void Describe(FieldTable& table);

 private:
  void RepaintDaysTitle(const Offer& offer);

  Ref<FormatLabel> _daysTitleLabel;  // {0} is the number of days, today included
};

// Shows the total of all days, and one day's share.
class OfferSeveralDaysPack : public OfferDaysPack {
 public:
  static void Describe(FieldTable& table);

 private:
  void RepaintDropReward(const Offer& offer) override;
  void RepaintWeeklyDropReward(const Offer& offer);
  void RepaintDailyDropReward(const Offer& offer);

  DropLabels _dailyDropLabels;
};

// Can be taken for today alone, or in its optional variant for all the days.
class OfferSeveralDaysOptionPack : public OfferDaysPack {
 public:
  static void Describe(FieldTable& table);

 private:
  void RepaintPrice() override;
  void SetPurchaseViewInteractable(bool value) override;

  Ref<OfferPurchaseView> _severalDaysPurchaseView;
};

}  // namespace zr
