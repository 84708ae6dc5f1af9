#pragma once

#include "ui/screens/global_events/bazaar/bazaar_tab.h"

namespace zr {

// The bazaar tab of the seasonal event. What the player can afford is bought on the first tap. There is a cell of parts
// for each tier up to that of the player's best car.
class HalloweenBazaarTab
    : public BazaarTab<schema::THalloweenBazaarItem, HalloweenCarItem, HalloweenBazaarItem> {
 public:
  HalloweenBazaarTab() { _exclusiveCarText = "Get Exclusive Halloween T{0} Vehicle"; }

  void OnBuyItem(const OfferPtr& offer) override;
  void OnBuyCar(const OfferPtr& offer);  // only shows a car that is too dear

 private:
  EventBazaar<schema::THalloweenBazaarItem>* Bazaar() const override;
  bool NeedReInitTiers() override;
  PartsPlan PlanParts(const Offers& offers) const override;
  void OnCarClick(const OfferPtr& offer) override { OnBuyCar(offer); }
  void Buy(const OfferPtr& offer);

  schema::CarTier _curTier = schema::CarTier::None;
  bool _hasTickets = false;  // for the roulettes, as long as those are open
};

}  // namespace zr
