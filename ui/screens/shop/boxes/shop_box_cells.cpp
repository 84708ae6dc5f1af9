/*
 * Draws the shop's box cards and supplies the lists of boxes behind them. The shared cell stores
 * the id of the box on each repaint; the material and vehicle cards call it first and then draw
 * from that id. The section picks its list by box type, and for vehicle boxes a viewing also
 * resets the service's notification.
 */
#include "ui/screens/shop/boxes/shop_box_cells.h"

#include "meta/lootboxes/lootbox_service.h"
#include "meta/registry/services_manager.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/rewards/item_handlers.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/screens/boxes/info/drop_rate_screen.h"
#include "ui/screens/boxes/purchase/box_info_popup.h"
#include "ui/screens/boxes/slots/lootbox_platform.h"
#include "ui/widgets/controls/touch_controls.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_timer.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_views/ui_lootbox.h"

namespace zr {

template struct Registered<ShopItemBoxLootbox>;
template struct Registered<ShopItemVehicleLootbox>;
template struct Registered<ShopBoxesPack>;

void ShopLootboxCell::OnCreated() {
  if (_infoButton) _infoButton->onClick.Add(this, &ShopLootboxCell::OnBoxInfo);
}

void ShopLootboxCell::Repaint(const ShopItemPtr& item, int index) {
  ShopItemBox::Repaint(item, index);
  // The first drop of the item is the box itself, so the item must have at least one drop.
  _lootboxId = item->dropItemsIds->at(0);
}

void ShopLootboxCell::OnShopApproveRequested() { BoxInfoPopup::Approve(_pack); }

void ShopLootboxCell::OnBoxInfo() {
  // The id is empty until the first Repaint, and a tap before that does nothing.
  if (!_lootboxId.empty()) DropRateScreen::Open(_lootboxId);
}

void ShopLootboxCell::Describe(FieldTable& table) {
  ShopItemBox::Describe(table);
  table.Field("infoButton", &ShopLootboxCell::_infoButton, "none");
}

// --- a material box ---

void ShopItemBoxLootbox::Repaint(const ShopItemPtr& item, int index) {
  // Has to come first, as it sets the _lootboxId that the icon is drawn from.
  ShopLootboxCell::Repaint(item, index);
  if (_lootboxIcon) _lootboxIcon->RepaintReward(_lootboxId, true, 1);
  if (!_cratePartsLabel) return;

  // Crate points are found among the item's own drops. Without them the label's parent is hidden,
  // which takes whatever surrounds the label with it; with 5 points the text is a plus, the token
  // sprite and 5.
  const DropItemsInfo::Counts counts = DropItemsInfo::GetItemsFromDrop(item->dropItemsIds);
  const int* points = counts.Find(ToText(schema::TCashType::CratePoint));
  SetActiveParent(_cratePartsLabel->Object(), points != nullptr);
  if (points)
    _cratePartsLabel->text = UIColor::GetColoredOswaldString(
        UIColor::White, Format("+{0}{1}", UIFontSprite::GetSpriteTag(UIFontSprite::TokenShop), *points));
}

void ShopItemBoxLootbox::Describe(FieldTable& table) {
  ShopLootboxCell::Describe(table);
  table.Field("lootboxIcon", &ShopItemBoxLootbox::_lootboxIcon, "none");
  table.Field("cratePartsLabel", &ShopItemBoxLootbox::_cratePartsLabel, "none");
}

// --- a vehicle box ---

void ShopItemVehicleLootbox::Repaint(const ShopItemPtr& item, int slotIndex) {
  // Sets _lootboxId, which the icon, the cars, the name and the visual all depend on below.
  ShopLootboxCell::Repaint(item, slotIndex);
  if (_lootboxIcon) _lootboxIcon->Set(_lootboxId, 1, true);
  _animationHelper->FillCarIcons(LootboxService::GetCars(_lootboxId));
  _lootboxName->text = DropItemsInfo::GetHandler(_lootboxId).GetName(_lootboxId);
  // The index is the box's rotation slot and not just a place in the list: a wrong one would show
  // another slot's time. The timer gets what is left, so a change at 12:00 seen at 11:45 gives 15
  // minutes.
  _lootboxTimer->Init(ServicesManager::GetLootboxService()->GetRotationTime(slotIndex) - UnbiasedTime::Now());
  _visualSelector->Select(_lootboxId);
}

void ShopItemVehicleLootbox::Describe(FieldTable& table) {
  using Self = ShopItemVehicleLootbox;
  ShopLootboxCell::Describe(table);
  table.Field("lootboxIcon", &Self::_lootboxIcon, "none").Field("lootboxName", &Self::_lootboxName);
  table.Field("lootboxTimer", &Self::_lootboxTimer).Field("animationHelper", &Self::_animationHelper);
  table.Field("visualSelector", &Self::_visualSelector);
}

// --- the section ---

std::vector<ShopItemPtr> ShopBoxesPack::GetItems() const {
  const Ref<LootboxService> boxes = ServicesManager::GetLootboxService();
  // Without the service the section is simply empty.
  if (!boxes) return {};
  return _type == BoxType::Material ? boxes->MaterialBoxes() : boxes->VehicleBoxes();
}

void ShopBoxesPack::OnViewed() {
  // A material section ignores the viewing, so that it can't clear the notification of the vehicle
  // boxes.
  if (const auto boxes = ServicesManager::GetLootboxService(); boxes && _type == BoxType::Vehicle)
    boxes->ResetVehicleBoxNotification();
}

void ShopBoxesPack::OnCreated() {
  if (const auto viewed = Get<UIViewedNotification>()) viewed->onViewed.Add(this, &ShopBoxesPack::OnViewed);
}

void ShopBoxesPack::Describe(FieldTable& table) {
  // The base adds its fields to the same table; without this call they would not be described for
  // this type.
  ShopPackCustomItems::Describe(table);
  table.Field("type", &ShopBoxesPack::_type);
}

}  // namespace zr
