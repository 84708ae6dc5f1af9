#pragma once

#include "meta/global_events/bazaar/event_bazaar.h"

namespace zr {

// The bazaar of one global event. All events keep their limits in one map, by the ids of their offers.
class GlobalEventBazaar : public EventBazaar<schema::TGEShopItem> {
 public:
  void SetEventType(schema::GlobalEvent event) { _globalEventType = event; }
  void UpdateNotification() override;  // the badge goes off at once

 private:
  Offers Section(schema::TGEShopSlotType slot) const override;
  bool CanAfford(const schema::TGEShopItem& offer) const override;
  std::optional<schema::GlobalEvent> Event() const override { return _globalEventType; }
  Limits& StoredLimits() const override;
  bool IsLimitOfOtherEvent(const std::string& bazaarId) const override;
  int32_t StoredRefillTime() const override;
  void StoreRefillTime(int32_t unixSeconds) override;

  schema::GlobalEvent _globalEventType = {};
};

}  // namespace zr
