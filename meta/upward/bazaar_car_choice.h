#pragma once

#include <functional>
#include <optional>
#include <string>

#include "foundation/upward.h"
#include "schema/enumerations/common.h"

namespace zr {

// Lets the player choose the car that gets a bazaar's universal parts, and buys them for it.
class BazaarCarChoice {
 public:
  class Absent;
  using OnBought = std::function<void(bool success, schema::CarModel model)>;
  virtual ~BazaarCarChoice() = default;

  // Without an event, the offer is one of the seasonal bazaar.
  virtual void BuyParts(const std::string& bazaarId, std::optional<schema::GlobalEvent> event,
                        const std::string& partId, int count, OnBought onBought) = 0;
};

class BazaarCarChoice::Absent : public BazaarCarChoice {
  void BuyParts(const std::string&, std::optional<schema::GlobalEvent>, const std::string&, int,
                OnBought onBought) override {
    onBought(false, schema::CarModel::None);
  }
};

}  // namespace zr
