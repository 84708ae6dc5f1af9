#pragma once

#include <optional>
#include <string>

#include "foundation/upward.h"
#include "schema/types/enumerations.h"

namespace zr {

// What the garage asks of the limited-time global events.
class GarageGlobalEvents {
 public:
  class Absent;

  virtual ~GarageGlobalEvents() = default;

  virtual std::optional<schema::GlobalEvent> FirstActiveEvent() const = 0;
  virtual bool IsActiveOnlyShop(schema::GlobalEvent event) const = 0;
  virtual void ShowGlobalEventScreen() = 0;
  virtual void AutoConvertCurrency() = 0;  // of the events that have ended
  // The running event's variant of the resource, or the name itself.
  virtual std::string TrySwitchResourceByEvent(const std::string& resource) const = 0;
};

class GarageGlobalEvents::Absent : public GarageGlobalEvents {
  std::optional<schema::GlobalEvent> FirstActiveEvent() const override { return {}; }
  bool IsActiveOnlyShop(schema::GlobalEvent) const override { return false; }
  void ShowGlobalEventScreen() override {}
  void AutoConvertCurrency() override {}
  std::string TrySwitchResourceByEvent(const std::string& resource) const override { return resource; }
};

}  // namespace zr
