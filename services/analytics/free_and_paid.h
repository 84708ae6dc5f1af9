#pragma once

#include <string_view>

#include "platform/core/json.h"
#include "schema/containers.h"
#include "schema/enumerations/common.h"

namespace zr {

// Tells how much of a gain or spend of the two main currencies was free and how much was paid for, by comparing the
// balances with those of the last SaveCash. Any other item counts as free.
class AnalyticFreeAndPaid {
 public:
  void SaveCash();
  void FillAmountIncome(Json& event, std::string_view itemId, int amount) const {
    Fill(event, itemId, amount, 1);
  }
  void FillAmountExpense(Json& event, std::string_view itemId, int amount) const {
    Fill(event, itemId, amount, -1);
  }

 private:
  void Fill(Json& event, std::string_view itemId, int amount, int direction) const;

  schema::Map<schema::TCashType, int> _saved;
};

}  // namespace zr
