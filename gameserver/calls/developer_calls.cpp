#include "gameserver/calls/races/races.h"
#include "gameserver/calls/shop/shop.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/garage.h"
#include "gameserver/goods/wallet.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/cheats.h"
#include "schema/types/lootboxes.h"
#include "schema/types/sync.h"

// The cheat that belongs to no feature. The others stand in the files of theirs.

namespace zr {
namespace {

void ApplyKit(Player& player, const schema::DeveloperKit& kit) {
  Grant(player, kit.items);
  // A kit stands for weeks of play, whose pass levels have long been announced.
  player.call.DropPushes(schema::TEventType::season_progress_update);
  for (const std::string& chapter : kit.completedChapters) CompleteChapter(player, chapter);
  schema::ServerProfile& half = player.Server();
  for (const auto& upgrades : half.modelUpgrades) {
    upgrades->level = std::max(*upgrades->level, *kit.carLevel);
    upgrades->stars = std::max(*upgrades->stars, *kit.carStars);
  }
  half.completedRaces = half.totalCompletedRaces = std::max(*half.completedRaces, *kit.completedRaces);
  half.materialBoxOpenInfo.Edit().newPlayerDropAvailable = false;
}

// Gives an item, takes one with a negative count, or applies one of the configuration's kits, such as "mid_game". On
// request the first Coin counts double, as in a bought pack.
void CheatAdd(Player& player, const schema::TCheatAddRequest& request) {
  if (auto kit = FindRecord(player.rules.developerKits, &schema::DeveloperKit::id, request.itemId))
    return ApplyKit(player, *kit);
  std::optional<Item> item = player.catalogue.FindItem(request.itemId);
  if (!item) throw Refusal("No such item");
  if (item->count < 0) {
    if (!Charge(player, {item->id}, -item->count)) throw Refusal("The player has less than that");
    return;
  }
  Grant(player, {request.itemId});
  bool isPremium = item->Is(schema::TCashType::Coin);
  if (isPremium && request.doublingOnFirstBuy && TakeFirstBuyBonus(player)) Grant(player, {request.itemId});
}

[[maybe_unused]] const bool developerCalls[] = {AnswerDevelopers<schema::TRpcMethod::cheat_add, CheatAdd>()};

}  // namespace
}  // namespace zr
