/*
 * Turns the drop entries of a box into a sorted list with chances in percent. Entries are parsed
 * into weights, vehicle boxes have theirs reshaped by what the player owns, and the weights then
 * become hundredths of a percent and finally text. The order matters: reshaping can change which
 * entry is heaviest, so sorting follows it, and the rounding remainder is handed out after sorting
 * so that it goes to the likeliest entries first.
 */
#include "meta/lootboxes/possible_drop_list.h"

#include <algorithm>
#include <cmath>

#include "foundation/text/reward_entries.h"
#include "platform/core/log.h"
#include "schema/find_record.h"
#include "schema/types/lootboxes.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "server/rules/rewards/material_box.h"

namespace zr {

namespace {

double SumOfDropWeights(const std::vector<PossibleDropList::Item>& items) {
  double sum = 0;
  for (const PossibleDropList::Item& item : items) sum += item.dropWeight;
  return sum;
}

}  // namespace

// One bad entry rejects the whole list, since chances worked out without it would be wrong. A box
// with no entries gives an empty list, not null.
std::optional<std::vector<PossibleDropList::Item>> PossibleDropList::CreateSortedListForDropPreview(
    const schema::LootboxWithUnifiedDrop& box) {
  std::vector<Item> items;
  for (const std::string& entry : GetPossibleDropForLootbox(box)) {
    const std::optional<RewardEntry> item = ParseRewardEntry(entry);
    if (!item || !std::isfinite(item->weight) || item->weight < 0) {
      LogError("There is error while parsing possible drop item: '{0}'", entry);
      return std::nullopt;
    }
    items.push_back({.itemId = item->id, .count = item->count, .dropWeight = item->weight});
  }
  if (box.type == schema::LootboxType::VehicleBox)
    PatchDropWeightForVehicles(items, GetNewCarModelProbabilityForVehicleBox(box));
  // Checked after the patch, which can itself bring the sum to zero: with every listed car owned
  // and a new-car probability of 1, nothing is left. PrepareDropProbability divides by this sum.
  if (!items.empty() && SumOfDropWeights(items) <= 0) {
    LogError("Nothing in the lootbox '{0}' has any weight", *box.boxId);
    return std::nullopt;
  }
  // Stable, so entries of equal weight keep their configured order and the remainder falls on the
  // same one each time.
  std::ranges::stable_sort(items, std::greater(), &Item::dropWeight);
  PrepareDropProbability(items);
  return items;
}

ItemList PossibleDropList::GetPossibleDropForLootbox(const schema::LootboxWithUnifiedDrop& box) {
  return box.type == schema::LootboxType::MaterialBox ? GetPossibleDropForMaterialBox(box) : *box.dropItems;
}

ItemList PossibleDropList::GetPossibleDropForMaterialBox(const schema::LootboxWithUnifiedDrop& box) {
  return GetMaterialBoxDrop(RemotePrefabsManager::Prefabs(), *Profile::Server().materialBoxOpenInfo, box);
}

double PossibleDropList::GetNewCarModelProbabilityForVehicleBox(const schema::LootboxWithUnifiedDrop& box) {
  // The row must match the number of cars exactly; without one the box's own probability applies.
  const auto forNewPlayer =
      FindRecord(RemotePrefabsManager::Prefabs().newPlayerVehicleBoxDropSettings,
                 &schema::VehicleBoxDropSettings::carsCount, Profile::Instance()->CarsCount());
  return forNewPlayer ? *forNewPlayer->probabilityOfNewCarModel : *box.probabilityOfNewCarModel;
}

void PossibleDropList::PatchDropWeightForVehicles(std::vector<Item>& items, double newCarProbability) {
  // Both sums are taken before any weight changes. With a probability of 0.25, new cars weighing
  // 1, 1 and 2 get 0.0625, 0.0625 and 0.125. If one group is empty the weights no longer add up to
  // 1, which the later division by their sum evens out.
  double ownedWeight = 0, newWeight = 0;
  for (const Item& item : items)
    (Profile::GetCarById(item.itemId) ? ownedWeight : newWeight) += item.dropWeight;
  for (Item& item : items) {
    // A group made up of zero weights has a zero sum, and dividing by it would give NaN.
    if (item.dropWeight == 0) continue;
    item.dropWeight =
        float(Profile::GetCarById(item.itemId) ? (1 - newCarProbability) * item.dropWeight / ownedWeight
                                               : newCarProbability * item.dropWeight / newWeight);
  }
}

void PossibleDropList::PrepareDropProbability(std::vector<Item>& items) {
  const double sum = SumOfDropWeights(items);
  for (Item& item : items)
    item.dropProbabilityFixedPoint = ToInteger<int>(item.dropWeight / sum * wholeProbability);
  DistributeDropProbabilityError(items);
  for (Item& item : items)
    item.dropProbabilityStringInPercent = GetDropProbabilityString(item.dropProbabilityFixedPoint);
}

void PossibleDropList::DistributeDropProbabilityError(std::vector<Item>& items) {
  if (items.empty()) return;
  int total = 0;
  for (const Item& item : items) total += item.dropProbabilityFixedPoint;
  // Three equal weights give 3333 each, 9999 together, so the first becomes 3334. The remainder
  // wraps round if it exceeds the number of entries.
  for (int i = 0; i < GetMissingDigitsCount(total); i++)
    items[size_t(i) % items.size()].dropProbabilityFixedPoint++;
}

std::string PossibleDropList::GetDropProbabilityString(int fixedPoint) {
  // 1205 splits into 12 and 5 and needs the padding zero to read 12.05; 1230 becomes 12.3 and 7500
  // just 75.
  const int percent = fixedPoint / 100, hundredths = fixedPoint % 100;
  if (hundredths == 0) return std::to_string(percent);
  return hundredths % 10 == 0 ? Format("{0}.{1}", percent, hundredths / 10)
                              : Format("{0}.{1:00}", percent, hundredths);
}

}  // namespace zr
