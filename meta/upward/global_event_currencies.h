#pragma once

#include <string_view>

#include "foundation/upward.h"

namespace zr {

// Knows the currencies of the limited-time global events.
class GlobalEventCurrencies {
 public:
  class Absent;
  virtual ~GlobalEventCurrencies() = default;

  virtual bool IsGlobalEventCurrency(std::string_view id) const = 0;
};

class GlobalEventCurrencies::Absent : public GlobalEventCurrencies {
  bool IsGlobalEventCurrency(std::string_view) const override { return false; }
};

}  // namespace zr
