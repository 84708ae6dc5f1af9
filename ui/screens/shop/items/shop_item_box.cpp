/*
 * Paints a card for one shop item and carries a tap through approval to the display of the reward.
 * Repaint stores the item, its cost and the reward, and the tap and the payment work from these.
 * The shop section has to be set before Repaint, which works out the cost from it; the section
 * also decides how OnPaid shows the reward.
 */
#include "ui/screens/shop/items/shop_item_box.h"

#include "meta/lootboxes/lootbox_service.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/screens/boxes/opening/lootbox_opening_screen.h"
#include "ui/screens/purchase/shop_approve_popup.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/prices/cost_labels.h"
#include "ui/widgets/resources/item_movement_launcher.h"

namespace zr {

template struct Registered<ShopItemBox>;

void TriggerIfRunning(Ref<Animator> animator, std::string_view trigger) {
  if (animator && animator->IsActiveAndEnabled()) animator->SetTrigger(trigger);
}

void FlyToCounter(SceneObject& from, schema::TCashType type, int amount) {
  ItemMovementLauncher::Launch(from.GetInParents<BaseScreen>(), from, type, amount, {});
}

void ShopItemBox::Repaint(const ShopItemPtr& item, schema::TCashType rewardType, int rewardAmount,
                          int index) {
  // Both values are stored before the shorter overload runs, because it reads them for the text
  // and the icon. Called alone, that overload shows the last ones stored, at first 0 of Coin.
  _rewardType = rewardType;
  _rewardAmount = rewardAmount;
  Repaint(item, index);
}

void ShopItemBox::Repaint(const ShopItemPtr& item, int) {
  _pack = item;
  if (item) _itemCost.Set(item, _shopSection);
  SetTextSafe(_name, item ? Localize(*item->name) : "");
  SetTextSafe(_value, std::to_string(_rewardAmount));
  if (_image) IconManager::GetCurrencyIconAsync(ToText(_rewardType), _rewardAmount, IconInto(_image));
  if (_cost) _cost->Set(_itemCost);
  if (_costUI) _costUI->Set(_itemCost, 1, UICost::PriceFormat::OneVlue);
  UpdateAvailability();
}

// The approval popup shows the way to a currency that is short.
void ShopItemBox::UpdateAvailability() { _button->interactable = true; }

void ShopItemBox::OnPointerClick(PointerEvent&) {
  if (!_button->interactable) return;
  // An instant lootbox that is waiting goes first: the tap opens it and buys nothing.
  if (LootboxService::IsHaveInstantLootbox()) return LootboxOpeningScreen::OpenIfHaveInstantBoxLoop();
  // A card without an item or without either price label does not ask for approval.
  if (_pack && (_cost || _costUI)) OnShopApproveRequested();
}

void ShopItemBox::OnShopApproveRequested() {
  ShopApproveItem goods(_itemCost);
  goods.count += _bonus;
  // The amount is fixed when the approval is asked for: a reward of 100 with a bonus of 20 passes
  // 120 to OnPaid, even if the card is repainted meanwhile. The reference is tested because the
  // card may be gone by then.
  ShopApprovePopUp::Approve(std::move(goods), [self = Ref(this), amount = _rewardAmount + _bonus] {
    if (self) self->OnPaid(amount);
  });
}

void ShopItemBox::OnPaid(int amount) {
  if (_shopSection == ShopSection::Tokens) {
    // Tokens are shown on the rewards screen, and the card's animation waits until the player
    // collects them. The return keeps them from also flying to the counter.
    RewardsScreen::Open({.rewards = *_pack->dropItemsIds, .onCollect = [self = Ref(this)] {
                           if (self) self->OnPaymentComplete();
                         }});
    return;
  }
  LootboxOpeningScreen::OpenIfHaveInstantBox(false);
  FlyToCounter(Object(), _rewardType, amount);
  OnPaymentComplete();
}

void ShopItemBox::OnPaymentComplete() { TriggerIfRunning(_animator, "Start"); }

void ShopItemBox::ShowBonus(int amount) {
  _bonus = amount;
  // HasBonus reads the field set just above, so the order matters. An amount of 0 hides the
  // container.
  SetActiveSafe(_bonusContainer, HasBonus());
  FormatSafe(_bonusText, std::to_string(amount));
}

void ShopItemBox::Describe(FieldTable& table) {
  using Self = ShopItemBox;
  table.Field("name", &Self::_name, "none").Field("value", &Self::_value, "none");
  table.Field("image", &Self::_image, "none");
  table.Field("cost", &Self::_cost, "none").Field("costUI", &Self::_costUI, "none");
  table.Field("button", &Self::_button).Field("animator", &Self::_animator, "none");
  table.Field("bonusContainer", &Self::_bonusContainer, "none").Field("bonusText", &Self::_bonusText, "none");
}

}  // namespace zr
