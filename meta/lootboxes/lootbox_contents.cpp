#include "meta/lootboxes/lootbox_contents.h"

#include "foundation/containers/lists.h"
#include "foundation/text/reward_strings.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

namespace {

DropRange MakeDropRange(bool isPossible, bool isCertain, int min, int max) {
  if (!isCertain && !isPossible) return {};
  return {isCertain ? DropChance::Certain : DropChance::Possible, min, max};
}

}  // namespace

std::string DropRange::Text() const { return min == max ? std::to_string(max) : Format("{0}-{1}", min, max); }

LootboxContents LootboxContents::Of(const schema::TLootbox& box) {
  auto currency = [](int min, int max) { return MakeDropRange(max > 0, max > 0 && min != 0, min, max); };
  auto tier = [](double probability, int min, int max) {
    return MakeDropRange(probability != 0 && max != 0, probability == 1 && min >= 1, min, max);
  };
  const bool hasTickets = box.maxTickets > 0;
  LootboxContents contents{
      .vaziruru = currency(box.minHard, box.maxHard),
      .glintgold = currency(box.minSoft, box.maxSoft),
      .tickets = MakeDropRange(hasTickets && box.probabilityTickets > 0,
                               hasTickets && box.probabilityTickets >= 1, box.minTickets, box.maxTickets)};
  if (box.totalModelParts < 1 || box.amountTypesModel < 1) return contents;
  const int rest =
      box.totalModelParts - box.maxPartsTier2 - box.maxPartsTier3 - box.maxPartsTier4 - box.maxPartsTier5;
  contents.parts = {currency(rest, rest),
                    tier(box.probabilityPartsTier2, box.minPartsTier2, box.maxPartsTier2),
                    tier(box.probabilityPartsTier3, box.minPartsTier3, box.maxPartsTier3),
                    tier(box.probabilityPartsTier4, box.minPartsTier4, box.maxPartsTier4),
                    tier(box.probabilityPartsTier5, box.minPartsTier5, box.maxPartsTier5)};
  return contents;
}

ItemList GetLootboxRewards(const schema::LootboxInfo& box, bool isCompact) {
  ItemList items;
  for (const auto* list : {&box.upgradeClassParts, &box.upgradeModelParts, &box.otherItems})
    items.insert(items.end(), list->begin(), list->end());
  const Currencies cash{
      .vaziruru = box.coins, .glintgold = box.gears, .tickets = isCompact ? 0 : *box.tickets};
  for (const auto& [type, amount] : cash.ToCurrenciesDictionary())
    items.push_back(ComposeIdCountString(ToText(type), amount));
  return items;
}

VehicleBoxRates VehicleBoxRates::Of(const schema::LootboxWithUnifiedDrop& box) {
  auto config = FindRecord(RemotePrefabsManager::Prefabs().vehicleBoxConfigs,
                           &schema::TVehicleBoxConfig::configId, box.configId);
  if (!config) config = std::make_shared<schema::TVehicleBoxConfig>();
  auto last = [](const std::vector<double>& rates) { return rates.empty() ? 0 : rates.back(); };
  return {config,
          At(*config->promotedVehicleProbabilityByOpensCount, 0),
          {last(config->tier1NewCarProbabilityByCarsCount), last(config->tier2NewCarProbabilityByCarsCount),
           last(config->tier3NewCarProbabilityByCarsCount), last(config->tier4NewCarProbabilityByCarsCount),
           last(config->tier5NewCarProbabilityByCarsCount)}};
}

}  // namespace zr
