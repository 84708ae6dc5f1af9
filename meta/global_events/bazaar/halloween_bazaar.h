#pragma once

#include "meta/global_events/bazaar/event_bazaar.h"

namespace zr {

// The bazaar of the seasonal event. Every offer costs one of that event's currencies. After the player has looked, the
// badge stays until the next Update.
class HalloweenBazaar : public EventBazaar<schema::THalloweenBazaarItem> {
 public:
  bool CanAfford(const schema::THalloweenBazaarItem& offer) const override;

 private:
  Offers Section(schema::TGEShopSlotType slot) const override;
  std::optional<schema::GlobalEvent> Event() const override { return std::nullopt; }
  Limits& StoredLimits() const override;
  int32_t StoredRefillTime() const override;
  void StoreRefillTime(int32_t unixSeconds) override;
};

}  // namespace zr
