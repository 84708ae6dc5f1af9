#pragma once

#include <string>

#include "server/profile/profile.h"
#include "ui/framework/rewards/rich_text.h"

namespace zr {

// Fills a format whose {0} is a price and whose {1} is its colour: red while the player has less.
inline std::string PriceText(const std::string& format, int price,
                             schema::TCashType currency = schema::TCashType::Coin) {
  return Format(format, price, Profile::GetCashByType(currency) < price ? UIColor::Red : UIColor::White);
}

}  // namespace zr
