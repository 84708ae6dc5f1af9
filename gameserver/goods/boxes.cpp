/*
 * Draws what boxes contain and puts boxes where a player can open them. RollBox looks an id up
 * among the fixed contents, the templates and the unified boxes, and the matching roll fills a
 * LootboxInfo, which ItemsOf turns into a plain list for granting. OpenShopBox goes through all of
 * this at once, while AddBoxes only stores a box. Rolling has effects of its own: vehicle and
 * material boxes raise counters in the profile that later draws depend on, so each roll counts as
 * an opened box.
 */
#include "gameserver/goods/boxes.h"

#include "foundation/containers/lists.h"
#include "gameserver/calls/progress/seasons.h"
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/goods/garage.h"
#include "gameserver/goods/wallet.h"
#include "schema/enumerations/lootboxes.h"
#include "server/rules/lootbox_prices.h"
#include "server/rules/rewards/material_box.h"
#include "server/rules/rewards/vehicle_box.h"

namespace zr {
namespace {

using schema::CarTier;
using schema::TLootbox;

constexpr int64_t mostBoxesAtOnce = 100;

// Range leaves out its upper end, so with the added 1 the bounds 2 and 4 give 2, 3 or 4.
int Between(Random& random, int lowest, int highest) { return random.Range(lowest, highest + 1); }
bool ByChance(Random& random, double probability) {
  return DrawIndex({probability, 1 - probability}, random) == 0;
}

// An empty `type` marks a free slot. The pointer leads into the profile, so a caller fills the
// slot through it; it is null when all slots are taken.
schema::LootboxSlot* FindFreeSlot(const Player& player) {
  return FindRecord(player.Server().lootboxInventory->slots, &schema::LootboxSlot::type, "").get();
}

// A box shows what it brings: parts for a car that can use them, and Gear for those that none can use.
void AddPartsOfTier(Player& player, CarTier tier, int count, schema::LootboxInfo& contents) {
  const std::vector<schema::CarModel> models = ModelsForParts(player, player.catalogue.ModelsOf(tier), count);
  if (count <= 0 || models.empty()) return;
  const schema::CarModel model = DrawOne(models, player.random);
  // Of 10 parts for a car that can use 6, 6 stay parts and 4 become Gear.
  const auto [parts, gears] = ConvertParts(player, model, count);
  if (parts > 0) contents.upgradeModelParts.Edit().push_back(Amount(model, parts));
  contents.gears.Edit() += int32_t(gears);
}

// Each higher tier gets its share by chance, and the first tier the rest. A template's further items are certain,
// but for those with a weight, of which one is drawn.
schema::LootboxInfo RollTemplate(Player& player, const TLootbox& box) {
  Random& random = player.random;
  // The bonus is added only to a currency that the box can hold at all, judged by its maximum.
  const int extra = CollectorBonusOf(player, schema::TCollectionBonusType::ExtraCurrency);
  schema::LootboxInfo contents{
      .id = box.boxId,
      .infoId = box.boxName,
      .gears = Between(random, box.minSoft, box.maxSoft) + (box.maxSoft > 0 ? extra : 0),
      .coins = Between(random, box.minHard, box.maxHard) + (box.maxHard > 0 ? extra : 0),
      .tickets =
          ByChance(random, box.probabilityTickets) ? Between(random, box.minTickets, box.maxTickets) : 0,
      .openingTimeSeconds = box.openingTimeSeconds,
      .iconId = box.iconId,
  };
  const struct {
    CarTier tier;
    double probability;
    int lowest, highest;
  } shares[] = {{CarTier::Tier5, box.probabilityPartsTier5, box.minPartsTier5, box.maxPartsTier5},
                {CarTier::Tier4, box.probabilityPartsTier4, box.minPartsTier4, box.maxPartsTier4},
                {CarTier::Tier3, box.probabilityPartsTier3, box.minPartsTier3, box.maxPartsTier3},
                {CarTier::Tier2, box.probabilityPartsTier2, box.minPartsTier2, box.maxPartsTier2}};
  // With 20 parts in all, 3 drawn for the fifth tier and 30 for the third, the third gets 17 and
  // the first tier none. Going from the highest tier down lets the rarer parts take their share
  // first.
  int rest = box.totalModelParts;
  for (const auto& share : shares) {
    int count = ByChance(random, share.probability)
                    ? std::min(Between(random, share.lowest, share.highest), rest)
                    : 0;
    AddPartsOfTier(player, share.tier, count, contents);
    rest -= count;
  }
  AddPartsOfTier(player, CarTier::Tier1, rest, contents);

  Items weighted;
  for (const std::string& item : box.items)
    (item.find('%') == item.npos ? contents.otherItems.Edit() : weighted).push_back(item);
  // Of "a", "b%1" and "c%3", a is certain, and beside it comes b with a chance of 1 in 4 or c with
  // 3 in 4.
  if (!weighted.empty()) contents.otherItems.Edit().push_back(DrawWeightedItem(weighted, random));
  return contents;
}

// The tier is drawn by its rate, unless the player has waited the promised number of boxes for a higher one.
schema::CarBaseId RollVehicle(Player& player, const schema::LootboxWithUnifiedDrop& box, bool guaranteed) {
  using Config = schema::TVehicleBoxConfig;
  using Opens = schema::TVehicleBoxOpenInfo;
  constexpr schema::Field<int32_t> Opens::*waited[] = {&Opens::tier1OpensCount, &Opens::tier2OpensCount,
                                                       &Opens::tier3OpensCount, &Opens::tier4OpensCount,
                                                       &Opens::tier5OpensCount};
  Random& random = player.random;
  const Config& config = *FindRecord(player.prefabs.vehicleBoxConfigs, &Config::configId, box.configId);
  Opens& opens = EntryFor(player.Server().vehicleBoxOpensInfo, config.configId);

  size_t tier =
      DrawIndex(guaranteed ? config.guaranteedProbabilityByTier : config.baseProbabilityByTier, random);
  // Each box raises all five counters, also those without a promise, which is 0. If the fourth
  // tier is promised at 10 and its counter goes from 9 to 10, a lower draw is lifted to that tier;
  // a higher one stands.
  for (size_t each = 0; each < std::size(waited); each++) {
    int promised = At(*config.guaranteedOpensCountByTier, int(each));
    if (++(opens.*waited[each]).Edit() >= promised && promised > 0) tier = std::max(tier, each);
  }
  // Only the tier that is given starts over. A promise outdone by a higher tier stays due: its
  // counter goes on from 10 to 11, and the next box keeps it.
  opens.*waited[tier] = 0;

  const VehicleBoxPick pick = GetVehicleBoxPick(player.prefabs, player.Server(), box, CarTier(tier));
  if (pick.fresh.empty() && pick.owned.empty())
    throw std::runtime_error(*box.boxId + " has no car of " + ToText(CarTier(tier)));
  // A featured car is tried first; only when that fails does the choice between new and owned cars
  // follow. `promotedOpensCount` is the number of boxes since the last featured car.
  if (ByChance(random, pick.featuredRate)) {
    opens.promotedOpensCount = 0;
    return DrawOne(pick.featured, random);
  }
  opens.promotedOpensCount.Edit()++;
  return DrawOne(ByChance(random, pick.newCarRate) ? pick.fresh : pick.owned, random);
}

// Counts the box, so that a beginner's next one has the next list.
Items DropOfNextMaterialBox(Player& player, const schema::LootboxWithUnifiedDrop& box) {
  schema::LootboxOpenInfo& opened = player.Server().materialBoxOpenInfo.Edit();
  // The list is chosen by the count before this box, so the raise must come after it.
  Items drop = GetMaterialBoxDrop(player.prefabs, opened, box);
  opened.opensCount.Edit()++;
  return drop;
}

schema::LootboxInfo RollUnified(Player& player, const schema::LootboxWithUnifiedDrop& box, bool guaranteed) {
  // Chosen once per box, outside the loop: a material box with five draws still counts as one
  // opening.
  const Items drop =
      box.type == schema::LootboxType::MaterialBox ? DropOfNextMaterialBox(player, box) : *box.dropItems;
  Items items;
  // A count of 0 still draws one item. With a `configId` each draw is a car by its tier, and the
  // drop list goes unused.
  for (int i = 0; i < std::max(*box.dropItemsCount, 1); i++)
    items.push_back(box.configId.empty() ? DrawWeightedItem(drop, player.random)
                                         : ToText(RollVehicle(player, box, guaranteed)));
  items.insert(items.end(), box.guaranteedDropItems.begin(), box.guaranteedDropItems.end());
  if (FindRunningSeason(player))
    items.insert(items.end(), box.seasonDropItems.begin(), box.seasonDropItems.end());
  return {.id = box.boxId, .infoId = box.boxName, .otherItems = items, .iconId = box.iconId};
}

const schema::LootboxWithUnifiedDrop* FindUnifiedBox(const Player& player, const std::string& boxId) {
  return FindRecord(player.prefabs.lootboxesWithUnifiedDrop, &schema::LootboxWithUnifiedDrop::boxId, boxId)
      .get();
}

}  // namespace

void AddMissingBoxSlots(Player& player) {
  auto& slots = player.Server().lootboxInventory.Edit().slots;
  while (std::ssize(*slots) < player.prefabs.settingsGameplay->lootbox_maxSlots) AddRow(slots, {});
}

bool HasFreeBoxSlot(const Player& player) { return FindFreeSlot(player); }

bool IsTutorialBox(const Player& player, const std::string& boxId) {
  const schema::InitialPrefab& start = *player.prefabs.initialPrefab;
  return start.tutorialBoxStandard == boxId || start.tutorialBoxMVP == boxId;
}

void ForgetContents(Player& player, const schema::LootboxSlot& box) {
  std::erase_if(player.ledger.rolledBoxes.Edit(),
                [&](const auto& rolled) { return rolled->seed == box.seed; });
}

void AddBoxes(Player& player, const std::string& boxId, int64_t count) {
  if (count > mostBoxesAtOnce) throw Refusal("Too many boxes at once");
  AddMissingBoxSlots(player);
  schema::LootboxInventory& inventory = player.Server().lootboxInventory.Edit();
  for (int64_t i = 0; i < count; i++) {
    // The seed only tells the box from the player's others.
    schema::LootboxSlot box{.type = boxId,
                            .seed = int64_t(player.random.Bits()) << 31 ^ player.random.Bits()};
    if (GetLootboxTimer(player.prefabs, boxId).seconds <= 0) {
      box.previewAvailable = !FindUnifiedBox(player, boxId);  // the video raises only a box's Gear
      AddRow(inventory.instantBoxes, box);
    } else if (schema::LootboxSlot* slot = FindFreeSlot(player)) {
      *slot = box;
    } else {
      // Must come before the slot is overwritten, as it needs the old box's seed; otherwise the
      // contents drawn for that box would stay in the ledger.
      ForgetContents(player, *inventory.auxiliarySlot);
      inventory.auxiliarySlot = box;
    }
  }
}

schema::LootboxInfo RollBox(Player& player, const std::string& boxId, bool guaranteed) {
  // The first match wins, so a box with fixed contents comes back as it stands, without a draw.
  if (auto fixed = FindRecord(player.prefabs.lootboxProfiles, &schema::LootboxInfo::id, boxId)) return *fixed;
  if (auto box = FindRecord(player.prefabs.lootboxTemplates, &TLootbox::boxId, boxId))
    return RollTemplate(player, *box);
  if (auto box = FindUnifiedBox(player, boxId)) return RollUnified(player, *box, guaranteed);
  return {.id = boxId};  // a kind that the configuration has dropped is empty, so that its slot can be freed
}

Items ItemsOf(const schema::LootboxInfo& contents) {
  Items items;
  for (const auto* list : {&contents.upgradeClassParts, &contents.upgradeModelParts, &contents.otherItems})
    items.insert(items.end(), list->begin(), list->end());
  if (contents.coins > 0) items.push_back(Amount(schema::TCashType::Coin, contents.coins));
  if (contents.gears > 0) items.push_back(Amount(schema::TCashType::Gear, contents.gears));
  if (contents.tickets > 0) items.push_back(Amount(schema::TCashType::Ticket, contents.tickets));
  return items;
}

OpenedBox OpenShopBox(Player& player, const std::string& boxId, bool guaranteed) {
  using enum schema::TDailyTaskType;
  OpenedBox opened;
  // An item A that was kept gives A in both lists. If it became B and C, the rolled list gets A
  // and C and the received one B and C, so both keep the same length.
  for (const auto& [item, instead] : Grant(player, ItemsOf(RollBox(player, boxId, guaranteed))).entries)
    for (size_t i = 0; i < std::max<size_t>(instead.size(), 1); i++) {
      // An item that became two stands at the first one's place; the second stands for itself.
      opened.rolled.ids.Edit().push_back(i == 0 ? item : instead[i]);
      opened.received.ids.Edit().push_back(instead.empty() ? item : instead[i]);
    }
  CountForTasks(player, open_box);
  CountForTasks(player, open_shop_box);
  // A box that isn't a unified one counts only for the two tasks above.
  if (auto box = FindUnifiedBox(player, boxId))
    CountForTasks(player, box->type == schema::LootboxType::VehicleBox ? open_shop_vehicle_box
                                                                       : open_shop_material_box);
  return opened;
}

std::string DrawWeightedItem(const Items& entries, Random& random) {
  if (entries.empty()) throw std::runtime_error("A drop list is empty");
  // Without a percent sign, find gives npos, and npos + 1 is 0, so the whole entry is parsed; if
  // that is no number, the weight is 1. Of "a%3" and "b", a comes with a chance of 3 in 4.
  std::vector<double> weights;
  for (const std::string& entry : entries)
    weights.push_back(ParseNumber(entry.substr(entry.find('%') + 1)).value_or(1));
  const std::string& drawn = entries[DrawIndex(weights, random)];
  return drawn.substr(0, drawn.find('%'));
}

}  // namespace zr
