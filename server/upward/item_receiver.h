#pragma once

#include <string_view>

#include "foundation/upward.h"

namespace zr {

// Hands an item to the handler of its kind.
class ItemReceiver {
 public:
  class Absent;
  virtual ~ItemReceiver() = default;

  virtual void Add(std::string_view itemId, int amount, std::string_view productId) = 0;
};

class ItemReceiver::Absent : public ItemReceiver {
  void Add(std::string_view, int, std::string_view) override {}
};

}  // namespace zr
