#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/saves/local_saves.h"
#include "foundation/time/unbiased_time.h"
#include "meta/shop/shop_items.h"
#include "platform/core/notification.h"
#include "platform/scene/routine.h"
#include "server/rules/shop_prices.h"

namespace zr::schema {
struct LootboxSeasonSlot;
struct TLootboxSlotsUpdateEvent;
}  // namespace zr::schema

namespace zr {

// The boxes that the shop sells. The game server rotates the vehicle boxes through a few slots; this keeps those slots
// and asks for new ones when the first of them ends. ServicesManager owns it.
class LootboxService : public Living {
 public:
  static constexpr std::string_view materialBoxId = materialBoxShopItem;
  static constexpr int seasonSlot = 1;

  Notification<> onUpdate;  // the slots were replaced

  void Init();
  void Reset();
  void UpdateSeasonLootboxes();  // asks the server
  void StartUpdate();            // waits for the next rotation
  void StopUpdate() { _updateRoutine.Stop(); }

  const std::vector<ShopItemPtr>& MaterialBoxes() const { return _materialBoxes; }
  const std::vector<ShopItemPtr>& VehicleBoxes() const { return _vehicleBoxes; }
  bool IsVehicleBox(std::string_view lootboxId) const;
  bool IsOnSale(const schema::ShopItem& box) const;
  std::string SeasonBoxId() const;  // of its shop item; empty without a season
  static int GetCurrentVehicleBoxIndex();
  DateTime GetRotationTime(int slotIndex) const;  // now for a slot that the server didn't send
  // The shop item and the slot of the box that the reminder shows next. The index is -1 when there is none.
  LocalSavesData::LootboxIndex GetNextLootboxVehicle() const;

  // The player hasn't seen the boxes yet.
  bool HasVehicleBoxNotification() const { return _hasVehicleBoxNotification; }
  void ResetVehicleBoxNotification();
  static bool HasMaterialBoxNotification();  // an ad can be watched for it
  static bool IsHaveInstantLootbox();

  static std::string GetLootboxIdByShopId(std::string_view shopItemId);       // empty for an unknown item
  static std::vector<schema::CarBaseId> GetCars(std::string_view lootboxId);  // the featured ones
  static std::vector<schema::CarBaseId> GetCarsByShopId(std::string_view id) {
    return GetCars(GetLootboxIdByShopId(id));
  }

 private:
  using Slots = std::vector<std::shared_ptr<schema::LootboxSeasonSlot>>;

  void OnSlotsPushed(schema::TLootboxSlotsUpdateEvent& event);
  void SetSlots(Slots slots);
  int64_t NextRotationMs() const;  // 0 without slots
  static Routine UpdateAt(Ref<LootboxService> self, DateTime time);

  std::vector<ShopItemPtr> _materialBoxes, _vehicleBoxes;
  Slots _lootboxSlots;
  Routine _updateRoutine;
  bool _hasVehicleBoxNotification = false;
};

}  // namespace zr
