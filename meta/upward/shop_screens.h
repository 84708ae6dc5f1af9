#pragma once

#include "foundation/upward.h"
#include "schema/types/enumerations.h"

namespace zr {

// Opens the shop at one of its tabs.
class ShopScreens {
 public:
  class Absent;
  enum class CenteredOn { MaterialLootbox = 4, Gold = 5, Gears = 6, VehicleLootbox = 10 };

  virtual ~ShopScreens() = default;

  virtual void Open(CenteredOn tab) = 0;
  virtual void OpenAtCurrency(schema::TCashType type) = 0;  // where that currency is sold
};

class ShopScreens::Absent : public ShopScreens {
  void Open(CenteredOn) override {}
  void OpenAtCurrency(schema::TCashType) override {}
};

}  // namespace zr
