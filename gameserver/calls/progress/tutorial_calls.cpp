#include "schema/types/tutorial_calls.h"
#include "foundation/containers/lists.h"
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/calls/races/races.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/boxes.h"
#include "gameserver/goods/wallet.h"
#include "schema/types/progress_calls.h"

// What the tutorial needs of the server.

namespace zr {
namespace {

using schema::TRpcMethod;

// The box there becomes one that opens by itself in the garage. Nothing of it is lost: a video still raises its Gear.
void FreeFirstBoxSlot(Player& player) {
  constexpr int64_t longAgo = 1;  // however long its timer is
  schema::LootboxInventory& inventory = player.Server().lootboxInventory.Edit();
  schema::LootboxSlot box = std::exchange(*inventory.slots[0], {});
  box.startTime = longAgo;
  box.previewAvailable = true;
  AddRow(inventory.instantBoxes, box);
}

// The first league race is run without the server; this is its only report. A repeated call restores a box that went
// missing before the player opened it.
void EndTutorialRace(Player& player, const schema::TEndTutorialRaceRequest& request,
                     schema::TEndTutorialRaceResponse& reply) {
  const schema::InitialPrefab& start = *player.prefabs.initialPrefab;
  bool isFirst = player.TakeOnce(ToText(TRpcMethod::end_tutorial_race));
  reply.code =
      isFirst ? schema::TEndTutorialRaceResult::success : schema::TEndTutorialRaceResult::already_received;
  if (isFirst) {  // it counts as won, however it ended
    Grant(player, {Amount(schema::TCashType::LeagueTrophies, start.tutorialLeagueTrophies)});
    CountRace(player);
    CountLeagueRace(player, true, request.mvp);
  }
  if (player.ledger.tutorialBoxOpened) return;

  auto& slots = player.Server().lootboxInventory.Edit().slots.Edit();
  auto findBox = [&] {
    return std::ranges::find_if(slots, [&](const auto& slot) { return IsTutorialBox(player, slot->type); });
  };
  if (findBox() == slots.end()) {
    if (!HasFreeBoxSlot(player)) FreeFirstBoxSlot(player);
    Grant(player, {request.mvp ? start.tutorialBoxMVP : start.tutorialBoxStandard});
  }
  if (findBox() != slots.end())
    std::iter_swap(slots.begin(), findBox());  // the lesson points at the first slot
}

void TutorialBlocksSkipped(Player& player, const schema::TTutorialBlocksSkippedRequest& request,
                           schema::TTutorialBlocksSkippedResponse& reply) {
  Items& pending = player.Server().tutorialBlockIdsToSkip.Edit();
  std::erase_if(pending, [&](const std::string& block) { return Contains(*request.blockIds, block); });
  reply.tutorialBlockIdsToSkip = pending;
}

[[maybe_unused]] const bool tutorialCalls[] = {
    Answer<TRpcMethod::end_tutorial_race, EndTutorialRace>(),
    Answer<TRpcMethod::tutorial_blocks_skipped, TutorialBlocksSkipped>(),
};

}  // namespace
}  // namespace zr
