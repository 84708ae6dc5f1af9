/*
 * Turns reward item strings into drop records that cells can show. GetRewardItem picks the record
 * class by the item's drop type, and the constructors parse the string and copy id, probability
 * and count range through TakeDrop. Text that doesn't parse leaves those fields at their defaults.
 * GetRewardItemsData does this for a list and can merge fixed amounts of the same id.
 */
#include "ui/widgets/reward_data/drop_reward_item_data.h"

#include <algorithm>

#include "foundation/text/reward_strings.h"
#include "meta/rewards/item_handlers.h"
#include "meta/rewards/rewards_manager.h"
#include "platform/core/log.h"
#include "ui/framework/rewards/rich_text.h"

namespace zr {

namespace {

template <class What>
void TakeDrop(DropRewardItemData& record, const RandomDrop<What>& drop) {
  // Formatting turns any kind of `what`, such as a car model, into text, so ids can be compared as
  // strings.
  record.id = Format("{0}", drop.what);
  record.probability = drop.probability;
  record.minCount = drop.minCount;
  record.maxCount = drop.maxCount;
}

}  // namespace

// A drop whose probability isn't guaranteed shows a question mark instead of an amount. For a
// guaranteed one, limits of 2 and 5 give both amounts joined by a dash, and a fixed count gives
// just the maximum.
std::string DropRewardItemData::CountText() const {
  if (!IsProbabilityGuaranty()) return "?";
  return IsProbabilistic() ? AmountText(minCount) + "-" + AmountText(maxCount) : AmountText(maxCount);
}

DropRewardItemData::Ptr DropRewardItemData::GetRewardItem(const std::string& item) {
  switch (const DropType type = DropItemsInfo::GetDropItemType(item)) {
    case DropType::Currency: return std::make_shared<DropRewardItemCurrencyData>(item);
    case DropType::UpgradePart: return std::make_shared<DropRewardItemUpgradePartData>(item);
    case DropType::Car: return std::make_shared<DropRewardItemCarData>(item);
    case DropType::UniversalPart: return std::make_shared<DropRewardItemUVPData>(item);
    // Lootboxes end up here as well, as no case covers them.
    default: LogUnsupported(type, item); return nullptr;
  }
}

DropRewardItemData::List DropRewardItemData::GetRewardItemsData(const ItemList& items, bool doStack) {
  List list;
  for (const std::string& item : items) {
    const Ptr record = GetRewardItem(item);
    if (!record) continue;
    // Finds only records with a fixed count, so an amount is never added to a range.
    const auto equal = std::ranges::find_if(
        list, [&](const Ptr& known) { return known->id == record->id && !known->IsProbabilistic(); });
    // Fixed amounts of 100 and 50 become one record of 150, if the cap allows it, at the place of
    // the first. The sum is made in 64 bits so that it can't overflow before CapAmount limits it,
    // and both limits receive it so that the count stays fixed.
    if (doStack && !record->IsProbabilistic() && equal != list.end())
      (*equal)->minCount = (*equal)->maxCount = CapAmount(int64_t((*equal)->maxCount) + record->maxCount);
    else
      list.push_back(record);
  }
  return list;
}

DropRewardItemCurrencyData::DropRewardItemCurrencyData(const std::string& item)
    : DropRewardItemData(DropType::Currency) {
  if (const auto drops = RewardsManager::TryGetDropRewardCurrency({item}); !drops.empty())
    TakeDrop(*this, drops.front());
}

DropRewardItemUpgradePartData::DropRewardItemUpgradePartData(const std::string& item)
    : DropRewardItemData(DropType::UpgradePart) {
  if (const auto drops = RewardsManager::TryGetDropRewardUpgradeParts({item}); !drops.empty())
    TakeDrop(*this, drops.front());
  // Needs the id that TakeDrop has just stored. Only parts of a car model go on to look up
  // carData.
  if (GetItemTypeByName(id) != UpgradePartType::CarModel) return;
  if (const auto model = TryParseIgnoreCase<schema::CarModel>(id)) carData = CarInfo::GetDataByModel(*model);
}

DropRewardItemCarData::DropRewardItemCarData(const std::string& item) : DropRewardItemData(DropType::Car) {
  if (const auto drop = RewardsManager::TryGetDropRewardCar(item)) {
    TakeDrop(*this, *drop);
    carData = CarInfo::GetDataByModel(drop->what);
  }
}

// Shows the view just when there is car data. A null item hides it quietly, an item without car
// data hides it and logs an error, and a probabilistic car is logged but still shown and returned.
CarInfo::DataPtr DropRewardItemCarData::ShowFor(const DropRewardItemData* item, SceneObject& view) {
  const auto* car = dynamic_cast<const DropRewardItemCarData*>(item);
  const CarInfo::DataPtr data = car ? car->carData : nullptr;
  view.SetActive(data != nullptr);
  if (data && car->IsProbabilistic()) LogError("Invalid Car '{0}' Item Data - probabilistic!", car->id);
  if (!data && item) LogError("Invalid '{0}' item data - null!", item->TypeName());
  return data;
}

DropRewardItemUVPData::DropRewardItemUVPData(const std::string& item)
    : DropRewardItemData(DropType::UniversalPart) {
  if (const auto drop = TryToParseIdProbabilityCountString(item))
    TakeDrop(*this, RandomDrop<std::string>{drop->id, drop->probability, drop->min.count, drop->max.count});
  // Comes last because the tier is derived from the id that TakeDrop stored.
  tier = UniversalPartHandler::UniversalPartsTierToRegular(id);
}

}  // namespace zr
