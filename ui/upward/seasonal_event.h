#pragma once

#include "foundation/upward.h"

namespace zr {

// What the garage asks of the seasonal event.
class SeasonalEvent {
 public:
  class Absent;

  virtual ~SeasonalEvent() = default;

  virtual bool IsShopOpen() const = 0;  // its currencies can still be spent
  virtual void SaveBingoToProfile() = 0;
};

class SeasonalEvent::Absent : public SeasonalEvent {
  bool IsShopOpen() const override { return true; }  // so that nobody loses a currency
  void SaveBingoToProfile() override {}
};

}  // namespace zr
