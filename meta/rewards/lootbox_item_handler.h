#pragma once

#include "meta/rewards/item_handlers.h"
#include "platform/maths/maths.h"
#include "schema/types/lootboxes.h"

namespace zr {

// Names and pictures of lootboxes. The configuration has three lists of them, which share their ids: profiles,
// templates and boxes with a unified drop. The first list whose record has the wanted text answers.
class LootboxItemHandler : public IDropItems {
 public:
  static std::shared_ptr<schema::LootboxWithUnifiedDrop> GetUnifiedBox(std::string_view id);
  static schema::LootboxType GetLootboxType(std::string_view id);  // VehicleBox for an unknown one
  // With `commonVehicleBox`, all boxes that the shop rotates share one picture.
  static std::string GetIconId(std::string_view id, bool commonVehicleBox);
  static Color GetColorBox(std::string_view id);  // white unless the box names a colour

  DropType Type() const override { return DropType::Lootbox; }
  std::string GetName(std::string_view id) const override;
  std::string GetDescription(std::string_view id) const override;  // not localised
  std::shared_ptr<Sprite> GetIcon(std::string_view id) const override;
};

}  // namespace zr
