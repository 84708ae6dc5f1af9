/*
 * Paints one shop item into a cell and starts its purchase. Repaint keeps the item and its price,
 * makes an icon per reward and ends with UpdateAvailability, which can also run alone when a
 * balance changes. A tap asks for approval of the kept price and then drops the item's rewards.
 * SetShopSection has to come before Repaint, because the price is built with the section held at
 * that moment.
 */
#include "ui/screens/shop/items/shop_items_list.h"

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/rewards/item_handlers.h"
#include "platform/controls/button.h"
#include "ui/screens/purchase/shop_approve_popup.h"
#include "ui/widgets/prices/cost_labels.h"

namespace zr {

template struct Registered<ShopItemsList>;

void ShopItemsList::Repaint(const ShopItemPtr& item, int) {
  _pack = item;
  _itemCost.Set(item, _shopSection);

  const ItemList& rewards = *item->dropItemsIds;
  SetActiveSafe(Items(), false);
  Create(int(rewards.size()));
  for (size_t i = 0; i < rewards.size(); ++i) {
    const std::string id = ItemRegistry::GetItemId(rewards[i]);
    Items()[i]->sprite = DropItemsInfo::GetHandler(id).GetIcon(id);
  }

  if (_cost) _cost->Set(_itemCost);
  UpdateAvailability();
}

void ShopItemsList::UpdateAvailability() {
  if (_button && _cost) _button->interactable = _itemCost.CanSpend(1);
}

// The game server grants the rewards. Their handlers only show what the profile has to show at once.
void ShopItemsList::OnBuyClick() {
  if (!_cost || !_pack) return;
  // The lambda holds its own copy of the pointer, so a Repaint with another item while the popup
  // is open doesn't change what is dropped.
  ShopApprovePopUp::Approve(_itemCost, [item = _pack] {
    DropItemsInfo::DropItemsAndLuanch({At(*item->dropItemsIds, 0)}, *item->rndItemsIds);
  });
}

void ShopItemsList::OnEnabled() { _button->onClick.Add(this, &ShopItemsList::OnBuyClick); }

void ShopItemsList::OnDisabled() { _button->onClick.RemoveAll(); }

void ShopItemsList::Describe(FieldTable& table) {
  AutoCreateInstances::Describe(table);
  table.Field("cost", &ShopItemsList::_cost, "none").Field("button", &ShopItemsList::_button);
}

}  // namespace zr
