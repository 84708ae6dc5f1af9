#pragma once

#include "foundation/upward.h"

namespace zr {

// Opens the popup in which the player refills tickets.
class FuelPopupOpener {
 public:
  class Absent;
  virtual ~FuelPopupOpener() = default;

  virtual void Open(bool notEnoughTickets) = 0;
};

class FuelPopupOpener::Absent : public FuelPopupOpener {
  void Open(bool) override {}
};

}  // namespace zr
