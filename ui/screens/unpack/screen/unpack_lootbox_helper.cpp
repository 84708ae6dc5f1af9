/*
 * Turns the contents of opened boxes into what the unboxing screen shows. Rewards travel as two
 * parallel lists, what was received and what was drawn before conversion, and each step has to
 * keep their indices aligned. FillBoxDescription takes one box or all of them, sets the buttons
 * and the price, and returns the car to present, if there is one. Material boxes are also merged
 * and sorted by priority.
 */
#include "ui/screens/unpack/screen/unpack_lootbox_helper.h"

#include "foundation/containers/lists.h"
#include "meta/rewards/lootbox_item_handler.h"
#include "meta/rewards/rewards_manager.h"
#include "meta/shop/shop_item_cost.h"
#include "platform/core/log.h"
#include "schema/enumerations/cars.h"
#include "server/cars/car_info.h"

namespace zr {

namespace {

// The step for each kind, times the grade or tier from 1.
constexpr int currencyPriorityLimit = 1000, materialPriority = 1000, blueprintPriority = 10'000,
              toolPriority = 100'000, carPartsPriority = 1'000'000, carPriority = 10'000'000;

template <class Grade>
int GradeIn(const std::string& id) {
  // Adding 1 keeps 0 free to mean that the id names no such grade.
  const auto grade = TryParsePartialEnumFromString<Grade>(id);
  return grade ? int(*grade) + 1 : 0;
}

int PartPriority(const DropItem& part) {
  switch (GetItemTypeByName(part.id)) {
    case UpgradePartType::CarModel:
      return (int(CarInfo::GetTierByCarModel(part.IdToEnum(schema::CarModel::None))) + 1) * carPartsPriority;
    case UpgradePartType::ClassMaterial:
      return GradeIn<schema::ClassMaterialType>(part.id) * materialPriority;
    case UpgradePartType::Tool: return GradeIn<schema::ToolType>(part.id) * toolPriority;
    case UpgradePartType::TierBlueprint: {
      const int grade = GradeIn<schema::TierBlueprintType>(part.id);
      // The tier only orders blueprints of equal grade: grade value 1 and tier value 3 give 2 *
      // 10,000 + 3 = 20,003. The max turns a missing tier into 0 instead of -1.
      return grade == 0 ? 0 : grade * blueprintPriority + std::max(GradeIn<schema::CarTier>(part.id) - 1, 0);
    }
    default: return 0;
  }
}

}  // namespace

UnpackLootboxHelper::Rewards UnpackLootboxHelper::GetBoxRewards(const ItemList& received,
                                                                const ItemList& unconverted) {
  Rewards rewards;
  for (size_t i = 0; i < received.size(); i++) {
    // A crate point is left out of both lists at once, so equal indices keep meaning the same
    // reward.
    if (DropItemsInfo::IsRewardEqualItem(received[i], ToText(schema::TCashType::CratePoint))) continue;
    rewards.received.push_back(received[i]);
    rewards.unconverted.push_back(At(unconverted, int(i), received[i]));
  }
  return rewards;
}

UnpackLootboxHelper::Rewards UnpackLootboxHelper::GetAllBoxesRewards(const std::vector<Rewards>& boxes,
                                                                     bool& wasCut) {
  // With a limit of 10 and boxes of 6 and 7, the excess is 3 and the first three Gear entries are
  // dropped. If there are just two, 11 rewards remain, as nothing else is cut.
  int excess = -int(maxRewardsCount);
  for (const Rewards& box : boxes) excess += int(box.received.size());
  wasCut = excess > 0;

  Rewards all;
  for (const Rewards& box : boxes) {
    for (int i = 0; i < int(box.received.size()); i++) {
      const std::string& item = box.received[size_t(i)];
      if (excess > 0 && DropItemsInfo::IsRewardEqualItem(item, ToText(schema::TCashType::Gear))) {
        excess--;
        continue;
      }
      all.received.push_back(item);
      all.unconverted.push_back(box.unconverted[size_t(i)]);
    }
  }
  return all;
}

schema::CarBaseId UnpackLootboxHelper::FillBoxDescription(UnpackScreenViewModel& model,
                                                          const UnpackLootboxInfo& info, bool& wasCut) {
  constexpr size_t smallListSize = 5;
  model.currentBox = info.currentBox;
  model.boxesCount = info.countBoxes;
  model.showBoxCounter = info.countBoxes > 1;
  model.showSkipBitton = info.currentBox < info.countBoxes;

  // Boxes count from 1, hence the minus one. wasCut is written only when all boxes are shown
  // together; otherwise the caller's value stays.
  const Rewards shown =
      info.showAllRewards ? GetAllBoxesRewards(info.boxes, wasCut) : At(info.boxes, info.currentBox - 1);
  model.rewards = shown.received;
  model.unconvertedRewards = shown.unconverted;
  // Decided before SortRewards can merge entries, so a single box of six counts as large even if
  // fewer remain.
  model.is10Rewards = info.showAllRewards ? info.countBoxes > 1 : model.rewards.size() > smallListSize;

  model.lootboxId = At(*info.shopItem->dropItemsIds, 0);
  model.lootboxType = LootboxItemHandler::GetLootboxType(model.lootboxId);
  if (model.lootboxType == schema::LootboxType::MaterialBox) {
    model.showTapToOpen = true;
    model.showNextRewardButton = !info.showAllRewards && info.countBoxes != 1;
    model.showCollectRewardsButton = !model.showNextRewardButton;
    SortRewards(model.rewards, model.unconvertedRewards);
  } else {
    model.showCollectRewardsButton = info.currentBox >= info.countBoxes;
  }
  if (model.showCollectRewardsButton) {
    const ShopItemCost cost(info.shopItem, ShopSection::Boxes);
    model.purchaseId = cost.ProductId();
    model.cashType = cost.CashType();
    // The price covers the whole batch: 10 boxes at 50 ask for 500. The count is widened first, so
    // the product cannot overflow an int before CapAmount.
    model.cashCount = CapAmount(int64_t(info.countBoxes) * cost.CostWithDiscount());
  }

  // Searches the drawn list, since a converted car may no longer appear among the received
  // rewards.
  const std::vector<RewardCar> cars = RewardsManager::TryGetRewardCars(model.unconvertedRewards, false);
  if (info.showAllRewards || cars.empty()) return schema::CarBaseId::None;
  // Only the first car counts. Without a base id it is looked up by its model, and its parameters
  // are not shown.
  model.skipShowParameters = cars.front().baseId == schema::CarBaseId::None;
  return model.skipShowParameters ? CarInfo::GetCarBaseId(cars.front().model) : cars.front().baseId;
}

std::vector<UnpackLootboxHelper::MergedReward> UnpackLootboxHelper::MergedRewards(
    const ItemList& received, const ItemList& unconverted) {
  std::vector<MergedReward> merged;
  for (size_t i = 0; i < received.size(); i++) {
    const std::optional<DropItem> item = DropItemsInfo::GetOneDropItemInfo(received[i]);
    if (!item) continue;
    const std::string drawn = At(unconverted, int(i), received[i]);
    const auto same =
        std::ranges::find(merged, item->id, [](const MergedReward& entry) { return entry.item.id; });
    // A converted reward gets its own entry, so that its drawn text is kept. Others add up by id:
    // 5 and then 3 of one item become a single 8.
    if (drawn != received[i])
      merged.push_back({*item, drawn});
    else if (same != merged.end())
      same->item.count += item->count;
    else
      merged.push_back({*item, ""});
  }
  return merged;
}

void UnpackLootboxHelper::SortRewards(ItemList& received, ItemList& unconverted) {
  std::vector<MergedReward> merged = MergedRewards(received, unconverted);
  // Stable, so rewards of equal priority keep their order.
  std::ranges::stable_sort(merged, SortRewardsAB);
  received.clear();
  unconverted.clear();
  for (const MergedReward& reward : merged) {
    received.push_back(reward.item.ToString());
    unconverted.push_back(reward.unconverted.empty() ? received.back() : reward.unconverted);
  }
}

bool UnpackLootboxHelper::SortRewardsAB(const MergedReward& a, const MergedReward& b) {
  return GetSortPriority(a) > GetSortPriority(b);
}

int UnpackLootboxHelper::GetSortPriority(const MergedReward& reward) {
  const DropItem& item = reward.item;
  // Capped so that a large sum cannot outrank parts: 2,500 counts as 1,000, level with a material
  // of enum value 0.
  if (item.type == DropType::Currency) return std::min(item.count, currencyPriorityLimit);
  if (item.type == DropType::UpgradePart) return PartPriority(item);
  if (item.type != DropType::Car) return 0;
  const CarInfo::DataPtr car = CarInfo::GetDataById(RewardsManager::GetRewardCarBaseId(item.id));
  // An unknown car is logged and gets 0, the lowest priority of a reward.
  if (!car) LogError("Can't find car: {0}", item.id);
  return car ? (int(car->tier) + 1) * carPriority : 0;
}

}  // namespace zr
