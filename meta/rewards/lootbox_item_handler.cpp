/*
 * Answers questions about a lootbox id by looking it up in the remote configuration on each call,
 * so nothing is cached here. Names and icon ids go through one search over three lists, while
 * type, colour and description come from the unified list alone. GetIcon passes the icon id on to
 * ItemIcons for the sprite. An id without a record gets a fallback value.
 */
#include "meta/rewards/lootbox_item_handler.h"

#include "foundation/localization/localization.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/registry/services_manager.h"
#include "platform/canvas/text/text_layout.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

using schema::LootboxInfo;
using schema::LootboxWithUnifiedDrop;
using schema::TLootbox;

namespace {

// Null when none of the three lists gives the text for this box.
const std::string* FindLootboxText(std::string_view id, schema::Field<std::string> LootboxInfo::*ofProfile,
                                   schema::Field<std::string> TLootbox::*ofTemplate,
                                   schema::Field<std::string> LootboxWithUnifiedDrop::*ofUnified) {
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  // An unset field counts as a miss and lets the search go on to the next list. A field that is
  // set but empty ends it, which is why GetName tests for empty text. The result points into the
  // configuration's record, so callers copy the text at once.
  auto textOf = [](const auto& box, auto field) {
    return box && ((*box).*field).IsSet() ? &*((*box).*field) : nullptr;
  };
  if (auto* text = textOf(FindRecord(prefabs.lootboxProfiles, &LootboxInfo::id, id), ofProfile)) return text;
  if (auto* text = textOf(FindRecord(prefabs.lootboxTemplates, &TLootbox::boxId, id), ofTemplate))
    return text;
  return textOf(LootboxItemHandler::GetUnifiedBox(id), ofUnified);
}

}  // namespace

std::shared_ptr<LootboxWithUnifiedDrop> LootboxItemHandler::GetUnifiedBox(std::string_view id) {
  return FindRecord(RemotePrefabsManager::Prefabs().lootboxesWithUnifiedDrop, &LootboxWithUnifiedDrop::boxId,
                    id);
}

schema::LootboxType LootboxItemHandler::GetLootboxType(std::string_view id) {
  const auto box = GetUnifiedBox(id);
  return box ? *box->type : schema::LootboxType::VehicleBox;
}

std::string LootboxItemHandler::GetIconId(std::string_view id, bool commonVehicleBox) {
  const Ref<LootboxService> shop = ServicesManager::GetLootboxService();
  // Without a shop service the test is skipped and the box's own icon is used.
  if (commonVehicleBox && shop && shop->IsVehicleBox(id)) return "img_box_vehicles";
  const std::string* icon =
      FindLootboxText(id, &LootboxInfo::iconId, &TLootbox::iconId, &LootboxWithUnifiedDrop::iconId);
  return icon ? *icon : unknownName;
}

Color LootboxItemHandler::GetColorBox(std::string_view id) {
  constexpr Color white{1, 1, 1, 1};
  const auto box = GetUnifiedBox(id);
  // A colour text that can't be parsed gives white too, just like a missing box.
  return box ? ParseColor(box->color).value_or(white) : white;
}

std::string LootboxItemHandler::GetName(std::string_view id) const {
  const std::string* name =
      FindLootboxText(id, &LootboxInfo::infoId, &TLootbox::boxName, &LootboxWithUnifiedDrop::boxName);
  // The stored name is a localisation key, whereas the fallback is returned as it stands.
  return name && !name->empty() ? Localize(*name) : unknownName;
}

std::string LootboxItemHandler::GetDescription(std::string_view id) const {
  const auto box = GetUnifiedBox(id);
  return box && box->description.IsSet() ? *box->description : unknownName;
}

std::shared_ptr<Sprite> LootboxItemHandler::GetIcon(std::string_view id) const {
  // A box without an icon text asks for the icon called "Unknown".
  return Upward<ItemIcons>::Get().GetLootboxIcon(GetIconId(id, true));
}

}  // namespace zr
