/*
 * Keeps the shop's boxes in step with the server's slots. Slots come from a request or a push, and
 * both go through SetSlots, which rebuilds the vehicle boxes, restarts the timer and tells the
 * listeners. The timer's routine asks again when the earliest slot ends, or after a delay if a
 * request failed. A timestamp in the local saves remembers which rotation the player has seen.
 */
#include "meta/lootboxes/lootbox_service.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/rewards/lootbox_item_handler.h"
#include "meta/rewards/rewards_manager.h"
#include "meta/seasons/seasons_manager.h"
#include "meta/upward/lootbox_popups.h"
#include "schema/find_record.h"
#include "schema/types/lootboxes_calls.h"
#include "server/calls/lootbox_calls.h"
#include "server/profile/profile.h"
#include "services/ads/ads_manager.h"

namespace zr {

void LootboxService::Init() {
  _materialBoxes = ShopItems::GetItems({std::string(materialBoxId)});
  // Removed before it is added, so that a repeated Init doesn't leave two subscriptions and handle
  // each push twice.
  NetworkServiceManager::onLootboxSlotsUpdate.Remove(this, &LootboxService::OnSlotsPushed);
  NetworkServiceManager::onLootboxSlotsUpdate.Add(this, &LootboxService::OnSlotsPushed);
  UpdateSeasonLootboxes();
  Upward<LootboxPopups>::Get().Init();
}

void LootboxService::Reset() {
  // Only the popups and the timer are stopped. The slots, the item lists and the subscription to
  // pushes stay.
  Upward<LootboxPopups>::Get().Reset();
  StopUpdate();
}

void LootboxService::UpdateSeasonLootboxes() {
  // Both outcomes keep the updates going: an answer sets the timer through SetSlots, and an error
  // starts a retry in 120 seconds. Meanwhile the old slots remain.
  server::GetLootboxSeasonSlots()
      .OnResult(
          this,
          [this](const schema::TGetLootboxSeasonSlotsResponse& reply) { SetSlots(reply.lootboxSeasonSlots); })
      .OnError(this, [this] {
        constexpr std::chrono::seconds retryDelay(120);
        StopUpdate();
        _updateRoutine = CoroutineStarter::StartCoroutine(UpdateAt(this, UnbiasedTime::Now() + retryDelay));
      });
}

void LootboxService::OnSlotsPushed(schema::TLootboxSlotsUpdateEvent& event) {
  SetSlots(event.lootboxSeasonSlots);
}

void LootboxService::SetSlots(Slots slots) {
  _lootboxSlots = std::move(slots);
  std::vector<std::string> ids;
  for (const auto& slot : _lootboxSlots) ids.push_back(slot->lootboxShopItemId);
  _vehicleBoxes = ShopItems::GetItems(ids);
  // The timer and the notification flag are renewed before the listeners run, so they see the new
  // state as a whole.
  StartUpdate();
  onUpdate.SafetyInvoke();
}

int64_t LootboxService::NextRotationMs() const {
  // The slots may end at different times, and the earliest end counts. Without slots min_element
  // returns end(), which must not be dereferenced.
  const auto first =
      std::ranges::min_element(_lootboxSlots, {}, [](const auto& slot) { return *slot->endTimeMs; });
  return first == _lootboxSlots.end() ? 0 : *(*first)->endTimeMs;
}

void LootboxService::StartUpdate() {
  StopUpdate();
  // The saved value is the rotation that the player last saw. If the slots now end at another
  // time, the boxes count as new.
  _hasVehicleBoxNotification = NextRotationMs() != LocalSaves::Saves().nextUpdateVehicleBoxTimestamp;
  // An end already in the past starts no routine. Otherwise a server that still sends the old
  // slots would be asked again and again without a pause.
  if (NextRotationMs() > UnbiasedTime::ToUnixMiliSeconds())
    _updateRoutine =
        CoroutineStarter::StartCoroutine(UpdateAt(this, FromUnixTimeStampMilliseconds(NextRotationMs())));
}

// The clock is read again on each frame, so a correction of the time while waiting takes effect.
Routine LootboxService::UpdateAt(Ref<LootboxService> self, DateTime time) {
  while (UnbiasedTime::Now() < time) co_await NextFrame();
  // The service may be gone after the wait, which is why the routine is static and holds a Ref.
  if (self) self->UpdateSeasonLootboxes();
}

void LootboxService::ResetVehicleBoxNotification() {
  // If the flag was already off, nothing is written to the saves.
  if (!std::exchange(_hasVehicleBoxNotification, false)) return;
  // StartUpdate compares with this value, so the flag stays off, even after a restart, until the
  // next end time changes.
  LocalSaves::Saves().nextUpdateVehicleBoxTimestamp = NextRotationMs();
  LocalSaves::Save();
}

bool LootboxService::IsVehicleBox(std::string_view lootboxId) const {
  // The id is that of the box inside a shop item, so it is sought among the item's drops and not
  // compared with the item's own id.
  return std::ranges::any_of(_vehicleBoxes, [&](const ShopItemPtr& item) {
    return Contains(*item->dropItemsIds, std::string(lootboxId));
  });
}

// The slots of the next week may come late.
bool LootboxService::IsOnSale(const schema::ShopItem& box) const {
  const auto slot = FindRecord(_lootboxSlots, &schema::LootboxSeasonSlot::lootboxShopItemId, box.id);
  // A material box has no end time and is on sale as long as it is listed. A vehicle box needs a
  // slot that hasn't ended: one left over from the last rotation is refused even though
  // VehicleBoxes still lists it.
  return FindRecord(_materialBoxes, &schema::ShopItem::id, box.id) ||
         (slot && slot->endTimeMs > UnbiasedTime::ToUnixMiliSeconds());
}

std::string LootboxService::SeasonBoxId() const {
  // Found by its slotIndex and not by its place in the list, so the order in which the server
  // sends the slots doesn't matter here.
  const auto slot = FindRecord(_lootboxSlots, &schema::LootboxSeasonSlot::slotIndex, seasonSlot);
  return slot && SeasonsManager::IsSeasonActiveAndUnlocked() ? *slot->lootboxShopItemId : std::string();
}

int LootboxService::GetCurrentVehicleBoxIndex() {
  return SeasonsManager::IsSeasonActiveAndUnlocked() ? seasonSlot : 0;
}

DateTime LootboxService::GetRotationTime(int slotIndex) const {
  const auto slot = FindRecord(_lootboxSlots, &schema::LootboxSeasonSlot::slotIndex, slotIndex);
  return slot ? FromUnixTimeStampMilliseconds(slot->endTimeMs) : UnbiasedTime::Now();
}

LocalSavesData::LootboxIndex LootboxService::GetNextLootboxVehicle() const {
  const auto slot = At(_lootboxSlots, GetCurrentVehicleBoxIndex());
  if (!slot) return {.index = -1};
  return {slot->lootboxShopItemId, slot->slotIndex};
}

bool LootboxService::HasMaterialBoxNotification() {
  return AdsManager::GetRemainingAttempts(AdsManager::ShowFor::MaterialBox) > 0;
}

bool LootboxService::IsHaveInstantLootbox() {
  return !Profile::Server().lootboxInventory->instantBoxes.empty();
}

std::string LootboxService::GetLootboxIdByShopId(std::string_view shopItemId) {
  const ShopItemPtr item = ShopItems::GetItem(shopItemId);
  // Only the first drop of the item is taken as its box.
  return item ? At(*item->dropItemsIds, 0) : std::string();
}

std::vector<schema::CarBaseId> LootboxService::GetCars(std::string_view lootboxId) {
  // A box that isn't found is treated like one without unique items: an empty list is passed on.
  const auto box = LootboxItemHandler::GetUnifiedBox(lootboxId);
  return RewardsManager::TryGetRewardCarBaseIds(box ? *box->uniqueItems : ItemList());
}

}  // namespace zr
