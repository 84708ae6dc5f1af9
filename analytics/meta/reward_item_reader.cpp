/*
 * Breaks an item string down into id, name, count and types for callers that don't know the reward
 * registry. DropItemsInfo does the parsing, and the two static helpers derive from its result the
 * name and the kind of expense. Nothing is stored between calls.
 */
#include "meta/rewards/drop_items_info.h"
#include "meta/upgrades/upgrade_part_type.h"
#include "platform/scene/object.h"
#include "schema/enumerations/common.h"
#include "services/upward/reward_item_facts.h"

namespace zr {

// Tells the services what the reward registry makes of item strings.
class RewardItemReader : public Component, public RewardItemFacts {
 public:
  void OnCreated() override { Upward<RewardItemFacts>::Offer(this); }

 private:
  Item GetOneDropItemInfo(const std::string& text) const override {
    const std::optional<DropItem> item = DropItemsInfo::GetOneDropItemInfo(text);
    // Text that yields no item gives a default Item, not an error.
    if (!item) return {};
    return {.id = item->id,
            .name = NameOf(*item),
            .count = item->count,
            .dropType = item->type,
            .expenseType = ExpenseTypeOf(*item),
            .isCarSkin = item->type == DropType::Car && DropItemsInfo::IsCarSkin(item->id)};
  }

  Currencies GetCurrencyDrop(const std::vector<std::string>& items) const override {
    return DropItemsInfo::GetCurrencyDrop(items);
  }

  static std::string NameOf(const DropItem& item) {
    const auto cash = CurrencyNameToType::GetTypeByName(item.id);
    // A currency takes its name from its type. For the rest, an id of 5 characters gives the first
    // 5 of the reward, or all of a shorter one.
    return cash ? ToText(*cash) : item.reward.substr(0, item.id.size());
  }

  static ExpenseType ExpenseTypeOf(const DropItem& item) {
    if (item.type == DropType::Currency) {
      const auto cash = CurrencyNameToType::GetTypeByName(item.id);
      // A currency name that isn't found equals neither token and so counts as currency.
      const bool isToken = cash == schema::TCashType::SteelToken || cash == schema::TCashType::TarnelToken;
      return isToken ? ExpenseType::token : ExpenseType::currency;
    }
    if (item.type != DropType::UpgradePart) return ExpenseType::unknown;
    switch (GetItemTypeByName(item.id)) {
      case UpgradePartType::CarModel: return ExpenseType::vehicle_part;
      case UpgradePartType::ClassMaterial: return ExpenseType::gear;
      case UpgradePartType::TierBlueprint: return ExpenseType::blueprint;
      case UpgradePartType::Tool: return ExpenseType::tool;
      default: return ExpenseType::unknown;
    }
  }
};

template struct Registered<RewardItemReader>;

}  // namespace zr
