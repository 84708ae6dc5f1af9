/*
 * Turns the ways to describe a purchase into one record that the approval popup can show and pay.
 * Each constructor with arguments sets the texts, the price and the item list, and then
 * UpdateVariables reads the first item to find its kind, count and, for currencies, picture.
 * Values that the caller knows better are written after that step. CanSpend tests the balance, and
 * Pay goes through the shop's cost if there is one.
 */
#include "ui/screens/purchase/shop_approve_item.h"

#include "foundation/text/reward_strings.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/core/log.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"

namespace zr {

namespace {

using ShopType = ShopApproveItem::ShopType;

ShopType ShopTypeOfCurrency(std::string_view id) {
  // A name that isn't a currency becomes Money, which has no case here and so ends as Unknown.
  switch (CurrencyNameToType::GetTypeByName(id).value_or(schema::TCashType::Money)) {
    case schema::TCashType::Coin: return ShopType::Coins;
    case schema::TCashType::Gear: return ShopType::Gears;
    case schema::TCashType::SteelToken: return ShopType::SteelTokens;
    case schema::TCashType::TarnelToken: return ShopType::TarnelTokens;
    case schema::TCashType::Ticket: return ShopType::Tickets;
    case schema::TCashType::AutoraceTicket: return ShopType::AutoraceTicket;
    default: return ShopType::Unknown;
  }
}

ShopType ShopTypeOfPart(std::string_view id) {
  switch (const UpgradePartType type = GetItemTypeByName(id)) {
    case UpgradePartType::CarModel: return ShopType::CarParts;
    case UpgradePartType::ClassMaterial: return ShopType::ClassMaterials;
    case UpgradePartType::TierBlueprint: return ShopType::Blueprints;
    case UpgradePartType::Tool: return ShopType::Tools;
    default: LogError("Unsupported upgrade part type::{0}", type); return ShopType::Unknown;
  }
}

}  // namespace

// The cost is copied into the record, and its presence later makes Pay charge through it.
ShopApproveItem::ShopApproveItem(const ShopItemCost& cost)
    : cashType(cost.CashType()),
      cashAmount(cost.CostWithDiscount()),
      priceLabel(cost.PriceLabel()),
      shopItemCost(cost) {
  if (const ShopItemPtr& sold = cost.ShopItem()) {
    name = sold->name;
    description = sold->description;
    items = sold->dropItemsIds;
    imageId = sold->imageId;
  }
  UpdateVariables();
}

ShopApproveItem::ShopApproveItem(const std::string& reward, const schema::TFund& price, std::string name,
                                 std::string description)
    : name(std::move(name)), description(std::move(description)) {
  const RewardItem read = TryToParseIdCountString(reward).value_or(RewardItem{});
  // Only the id is kept: "Whiskdash#20" gives the item "Whiskdash" and a count of 20. Text that
  // can't be parsed gives an empty id.
  items = {read.id};
  for (const auto& [type, amount] : price.values) {
    // Amounts below 1 are skipped: with 0 gears and 60 coins the price is 60 coins. If nothing is
    // left, the defaults stay, which are 0 coins.
    if (amount < 1) continue;
    cashType = type;
    cashAmount = CapAmount(amount);
    break;
  }
  UpdateVariables();
  // Must follow UpdateVariables, which has just set a count from the bare id, without the 20 of
  // the example above.
  count = read.count;
}

ShopApproveItem::ShopApproveItem(const std::string& itemId, int count, std::string name,
                                 std::string description, int cost, schema::TCashType cashType,
                                 ShopType shopType, std::string priceLabel)
    : name(std::move(name)),
      description(std::move(description)),
      items{Format("{0}#{1}", itemId, count)},
      imageId(IconManager::GetCurrencyIconId(itemId)),
      cashType(cashType),
      cashAmount(cost),
      priceLabel(std::move(priceLabel)) {
  UpdateVariables();
  // The caller's type wins over the derived one unless it is Unknown. The parameters hide the
  // fields of the same name, hence this->.
  if (shopType != ShopType::Unknown) this->shopType = shopType;
  this->count = count;
}

void ShopApproveItem::UpdateVariables() {
  item = items.empty() ? "" : items.front();
  const std::optional<DropItem> first = DropItemsInfo::GetOneDropItemInfo(item);
  // For an empty list or an item that isn't recognised, the type and count keep the values they
  // had.
  if (!first) return;
  dropType = first->type;
  count = first->count;
  switch (dropType) {
    case DropType::Currency:
      shopType = ShopTypeOfCurrency(first->id);
      // Replaces a picture chosen earlier, but only for currencies; other kinds keep theirs.
      imageId = IconManager::GetCurrencyIconId(item);
      break;
    case DropType::UpgradePart: shopType = ShopTypeOfPart(first->id); break;
    case DropType::Lootbox: shopType = ShopType::Lootbox; break;
    case DropType::Booster: shopType = ShopType::Booster; break;
    default: break;
  }
}

bool ShopApproveItem::CanSpend() const {
  // Money isn't tested against the profile's balance, so it passes for any amount.
  return cashType == schema::TCashType::Money || Profile::CanSpendCash(cashType, cashAmount);
}

void ShopApproveItem::Pay(const std::function<void()>& onBuy) const {
  // Without a shop cost nothing is charged here, so onBuy has to make the payment itself.
  if (shopItemCost)
    shopItemCost->Pay(onBuy);
  else if (onBuy)
    onBuy();
}

}  // namespace zr
