#pragma once

#include <string>
#include <vector>

#include "foundation/upward.h"
#include "server/items/item_registry.h"
#include "server/rules/currencies.h"

namespace zr {

// What the reward registry makes of reward item strings, as far as analytics report it.
class RewardItemFacts {
 public:
  // The members' names are the texts of an expense's "item_type".
  enum class ExpenseType { unknown, currency, gear, blueprint, tool, vehicle_part, token };

  struct Item {
    std::string id;    // in lower case
    std::string name;  // the id as the string spells it; a currency has the name of its cash type
    int count = 0;
    DropType dropType = DropType::Unknown;
    ExpenseType expenseType = ExpenseType::unknown;
    bool isCarSkin = false;
  };

  class Absent;
  virtual ~RewardItemFacts() = default;
  virtual Item GetOneDropItemInfo(const std::string& item) const = 0;
  virtual Currencies GetCurrencyDrop(const std::vector<std::string>& items) const = 0;
};

class RewardItemFacts::Absent : public RewardItemFacts {
  Item GetOneDropItemInfo(const std::string&) const override { return {}; }
  Currencies GetCurrencyDrop(const std::vector<std::string>&) const override { return {}; }
};

// The items of the strings in their order, with the counts of equal ones added up.
std::vector<RewardItemFacts::Item> StackRewardItems(const std::vector<std::string>& items);

}  // namespace zr
