/*
 * Runs a box from its slot to the player's goods: a delayed box is started, may be hurried along
 * by payment or a video, can be looked into, and is then picked up. Instant and auxiliary boxes
 * need no start call. Time is never counted down; whether a box is opening or ready is worked out
 * from its start time, so the calls that hurry it move that time back. All ways of taking a box
 * end in TakeBox, which uses the contents that a preview has already drawn, or draws them then.
 */
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/ad_limits.h"
#include "gameserver/goods/boxes.h"
#include "gameserver/goods/wallet.h"
#include "schema/types/lootboxes_calls.h"
#include "schema/types/sync.h"
#include "server/rules/lootbox_prices.h"

// Opening the boxes that a player holds. A box's contents are drawn when the player first looks into it, and are kept
// in the ledger until it is picked up.

namespace zr {
namespace {

using schema::LootboxSlot;
using schema::TCashType;
using schema::TLootboxPickUpResultCode;
using schema::TLootboxSlotType;
using schema::TRpcMethod;

// Clients show a box as ready one second early, and their clocks are not exact.
constexpr double readySeconds = 3;

// Null when there is no box at that place.
std::shared_ptr<LootboxSlot> FindBox(const Player& player, TLootboxSlotType place, int32_t index) {
  // The pointer returned shares the slot with the inventory, so callers that set startTime through
  // it change the player's own box. The index is ignored for the auxiliary slot, which holds a
  // single box.
  const schema::LootboxInventory& inventory = *player.Server().lootboxInventory;
  std::shared_ptr<LootboxSlot> box = inventory.auxiliarySlot;
  if (place != TLootboxSlotType::auxiliary)
    box = At(place == TLootboxSlotType::instant ? *inventory.instantBoxes : *inventory.slots, index);
  // An emptied slot stays in the list with an empty type, so it has to be treated like a missing
  // one.
  return box && !box->type.empty() ? box : nullptr;
}

// A box that hasn't been started has its whole timer left. A timer of 3600 seconds started 600000
// ms ago leaves 3600 - 600 = 3000, and the result never falls below 0.
double SecondsLeft(const Player& player, const LootboxSlot& box) {
  double seconds = GetLootboxTimer(player.prefabs, box.type).seconds;
  if (box.startTime > 0) seconds -= double(ToUnixTimestampMilliseconds(player.now) - box.startTime) / 1000;
  return std::max(seconds, 0.0);
}

// For a started box this is the exact opposite of IsReady: with 3 seconds left it is ready and no
// longer opening, with 4 it is still opening.
bool IsOpening(const Player& player, const LootboxSlot& box) {
  return box.startTime > 0 && SecondsLeft(player, box) > readySeconds;
}

bool IsReady(const Player& player, const LootboxSlot& box) {
  // The tolerance applies only to a started box. One that was never started is ready only if its
  // timer is 0.
  return SecondsLeft(player, box) <= (box.startTime > 0 ? readySeconds : 0);
}

// Contents are stored under the box's seed and drawn only if none are there yet, so repeated
// previews and the final pick-up all see the same draw.
schema::RolledBox& Rolled(Player& player, const LootboxSlot& box) {
  auto& rolled = RowFor(player.ledger.rolledBoxes, &schema::RolledBox::seed, *box.seed);
  if (!rolled.contents) rolled.contents = RollBox(player, box.type);
  return rolled;
}

// The caller must have checked that the box exists, as FindBox's result is used here without a
// test.
void TakeBox(Player& player, TLootboxSlotType place, int32_t index, bool withAd) {
  // The box is copied, because its type is still needed after the slot has been emptied.
  LootboxSlot box = *FindBox(player, place, index);
  const schema::RolledBox& rolled = Rolled(player, box);
  // The items are copied out before the ledger forgets the contents that they come from. If no
  // video preview was made, withAd falls back to the plain contents.
  Items items = ItemsOf(withAd && rolled.contentsAfterAd ? *rolled.contentsAfterAd : *rolled.contents);
  ForgetContents(player, box);

  schema::LootboxInventory& inventory = player.Server().lootboxInventory.Edit();
  if (place == TLootboxSlotType::auxiliary) inventory.auxiliarySlot.Clear();
  // Erasing an instant box moves the later ones down, so box 2 becomes box 1. A delayed slot is
  // blanked in place, and the other slots keep their numbers.
  if (place == TLootboxSlotType::instant)
    inventory.instantBoxes.Edit().erase(inventory.instantBoxes.begin() + index);
  if (place == TLootboxSlotType::delayed) *inventory.slots[size_t(index)] = {};
  if (IsTutorialBox(player, box.type)) player.ledger.tutorialBoxOpened = true;
  Grant(player, items);
  CountForTasks(player, schema::TDailyTaskType::open_box);
}

// The price is noted in the reply only if the charge went through.
bool PayForOpening(Player& player, TCashType cash, int price, schema::TPickUpLootboxResponse& reply) {
  if (!Charge(player, {Amount(cash, price)})) return false;
  reply.paid.Edit().values.Edit()[cash] = price;
  return true;
}

void StartOpenLootbox(Player& player, const schema::TStartOpenLootboxRequest& request) {
  auto box = FindBox(player, TLootboxSlotType::delayed, request.boxIdx);
  if (!box || box->startTime > 0) throw Refusal("No box waits in this slot");
  // Only one box may be opening at a time. One that has become ready but wasn't picked up doesn't
  // stand in the way.
  for (const auto& other : player.Server().lootboxInventory->slots)
    if (IsOpening(player, *other)) throw Refusal("Another box is opening");
  box->startTime = ToUnixTimestampMilliseconds(player.now);
}

TLootboxPickUpResultCode BuyOpenLootbox(Player& player, const schema::TPickUpLootboxRequest& request,
                                        schema::TPickUpLootboxResponse& reply) {
  using enum TLootboxPickUpResultCode;
  if (request.payWith != TCashType::Coin && request.payWith != TCashType::ZODPoint)
    throw Refusal("Not this currency");
  auto box = FindBox(player, TLootboxSlotType::delayed, request.boxIdx);
  if (!box) return no_lootbox;
  LootboxOpeningTime timer = GetLootboxTimer(player.prefabs, box->type);
  // The price follows the time left, and a box that was never started has its full timer to pay
  // for. A ready one costs 0.
  int price = IsReady(player, *box)
                  ? 0
                  : GetLootboxSpeedUpPrice(player.prefabs, timer, SecondsLeft(player, *box), request.payWith);
  if (!PayForOpening(player, request.payWith, price, reply)) return not_enough_money;
  // Paying doesn't hand out the box but makes it ready for pick-up. With a timer of 3600 seconds
  // the start is set 3603 seconds back, which leaves 0 seconds.
  box->startTime = ToUnixTimestampMilliseconds(player.now - FromSeconds(timer.seconds + readySeconds));
  return ok;
}

schema::TSpeedUpLootboxResultCode SpeedUpLootbox(Player& player,
                                                 const schema::TSpeedUpLootboxRequest& request) {
  using enum schema::TSpeedUpLootboxResultCode;
  auto box = FindBox(player, TLootboxSlotType::delayed, request.boxIdx);
  if (!box || !IsOpening(player, *box)) return no_lootbox;
  // The attempt is used only after the box has been checked, so a request for a wrong box doesn't
  // cost one.
  if (!UseAdAttempt(player, AdLimit::LootboxSpeedUp)) return attempts_exhausted;
  // startTime is in milliseconds and the setting in seconds. Moving the start back shortens the
  // wait by that much.
  box->startTime.Edit() -= int64_t(player.prefabs.adsRewardsSettings->lootboxReduceTimeSecondsDelta) * 1000;
  return ok;
}

// Attempt 1 follows a video, which multiplies the box's Gear.
schema::TGetLootboxPreviewResultCode GetLootboxPreview(Player& player,
                                                       const schema::TGetLootboxPreviewRequest& request,
                                                       schema::TGetLootboxPreviewResponse& reply) {
  using enum schema::TGetLootboxPreviewResultCode;
  auto box = FindBox(player, request.slotType, request.boxIdx);
  if (!box) return no_lootbox;
  if (request.slotType != TLootboxSlotType::auxiliary && !IsReady(player, *box)) return not_ready_yet;
  if (request.attemptIndex != 0 && request.attemptIndex != 1) return attempts_exhausted;
  bool afterAd = request.attemptIndex == 1;
  // Only instant boxes can be closed to the video preview; for the other slots the flag isn't
  // looked at.
  if (afterAd && request.slotType == TLootboxSlotType::instant && !box->previewAvailable)
    return preview_not_available;

  schema::RolledBox& rolled = Rolled(player, *box);
  reply.firstLootbox = rolled.contents;
  if (!afterAd) return ok;
  // The better contents are missing only until the first video preview, so asking again doesn't
  // count another video for the tasks.
  if (!rolled.contentsAfterAd) CountForTasks(player, schema::TDailyTaskType::watch_ad);
  // The bonus is worked out from the plain contents each time, so it can't pile up: with 100 gears
  // and a multiplier of 2, a second request gives 200 again and not 400.
  rolled.contentsAfterAd = *rolled.contents;
  rolled.contentsAfterAd.Edit().gears =
      ToInt(rolled.contents->gears * player.prefabs.adsRewardsSettings->bonusLootboxSoftMultiplier);
  reply.secondLootbox = rolled.contentsAfterAd;
  return ok;
}

TLootboxPickUpResultCode PickUpLootbox(Player& player, const schema::TPickUpLootboxRequest& request,
                                       schema::TPickUpLootboxResponse& reply) {
  using enum TLootboxPickUpResultCode;
  TLootboxSlotType place = request.instant ? TLootboxSlotType::instant : TLootboxSlotType::delayed;
  auto box = FindBox(player, place, request.boxIdx);
  if (!box) return no_lootbox;
  if (!IsReady(player, *box)) return not_ready_yet;
  // withAds brings the better contents only if a video preview has stored them before.
  TakeBox(player, place, request.boxIdx, request.withAds);
  reply.paid.Edit().values.Edit();
  return ok;
}

// This request can't say that a video was watched, so the better contents count whenever they were shown.
TLootboxPickUpResultCode OpenAuxiliaryLootbox(Player& player, schema::TPickUpLootboxResponse& reply) {
  using enum TLootboxPickUpResultCode;
  auto box = FindBox(player, TLootboxSlotType::auxiliary, 0);
  if (!box) return no_lootbox;
  int price = GetAuxiliaryLootboxPrice(player.prefabs, GetLootboxTimer(player.prefabs, box->type));
  // Payment comes before the box is taken, so a player who can't pay keeps both the box and its
  // drawn contents.
  if (!PayForOpening(player, TCashType::Coin, price, reply)) return not_enough_money;
  TakeBox(player, TLootboxSlotType::auxiliary, 0, true);
  return ok;
}

void OpenInstantLootbox(Player& player, const schema::TPickUpLootboxRequest& request) {
  if (!FindBox(player, TLootboxSlotType::instant, request.boxIdx)) throw Refusal("No such box");
  TakeBox(player, TLootboxSlotType::instant, request.boxIdx, request.withAds);
}

void TestAddLootbox(Player& player, const schema::TAddLootboxRequest& request) {
  std::optional<Item> box = player.catalogue.FindItem(request.boxType);
  // The catalogue knows other kinds of goods too, and this call must grant nothing but boxes.
  if (!box || box->type != DropType::Lootbox) throw Refusal("No such box");
  Grant(player, {box->id});
}

[[maybe_unused]] const bool lootboxCalls[] = {
    Answer<TRpcMethod::start_open_lootbox, StartOpenLootbox>(),
    Answer<TRpcMethod::buy_open_lootbox, BuyOpenLootbox>(),
    Answer<TRpcMethod::speed_up_lootbox, SpeedUpLootbox>(),
    Answer<TRpcMethod::get_lootbox_preview, GetLootboxPreview>(),
    Answer<TRpcMethod::pick_up_lootbox, PickUpLootbox>(),
    Answer<TRpcMethod::open_auxiliary_lootbox, OpenAuxiliaryLootbox>(),
    Answer<TRpcMethod::open_instant_lootbox, OpenInstantLootbox>(),
    AnswerDevelopers<TRpcMethod::test_add_lootbox, TestAddLootbox>(),
};

}  // namespace
}  // namespace zr
