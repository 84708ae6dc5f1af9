/*
 * Shows a booster item in the shop as buyable, locked or active, and sells it after a
 * confirmation. A repaint stores the item, derives its boosters and paints the state that follows
 * from them. Every frame the state is worked out again, and the parent is asked to repaint when it
 * differs from the painted one, since boosters end and days change by the clock alone.
 */
#include "ui/screens/shop/boosters/shop_item_booster.h"

#include "foundation/time/calendar.h"
#include "platform/controls/button.h"
#include "schema/types/cars.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/screens/purchase/shop_approve_popup.h"
#include "ui/screens/shop/boosters/shop_weekly_pack.h"
#include "ui/screens/shop/items/shop_item_box.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/prices/cost_labels.h"

namespace zr {

template struct Registered<ShopItemBooster>;

ShopItemBooster::ButtonState ShopItemBooster::GetButtonState() const {
  using Rules = BoostersHelper::BoosterManager;
  // Active is tested first, so a pack whose boosters all run isn't shown as locked. A pack of two
  // with one running is locked, and so is an item without boosters, because the day rule refuses
  // an empty list.
  if (Rules::AllBoostersActive(_boosters)) return ButtonState::Active;
  return Rules::AnyBoostersActive(_boosters) || !Rules::CanBuyBoostersByDay(_boosters) ? ButtonState::Locked
                                                                                       : ButtonState::Normal;
}

void ShopItemBooster::RepaintWithOldCost(const ShopItemPtr& item, int oldCost) {
  _pack = item;
  if (item) _itemCost.Set(item, _shopSection);
  // An old cost of 0 stands for no discount. This also keeps RepaintDiscount from dividing by zero
  // and from using a missing label.
  if (oldCost != 0 && _oldCost) RepaintDiscount(oldCost);
  SetTextSafe(_name, item ? Localize(*item->name) : "");
  if (_cost) _cost->Set(_itemCost);
  // The order matters: the boosters come from the pack stored above, and the two calls that follow
  // derive the state from those boosters.
  UpdateBooster();
  UpdateItem();
  UpdateAvailability();
}

void ShopItemBooster::RepaintDiscount(int oldCost) {
  constexpr auto coin = schema::TCashType::Coin;
  _oldCost->Set(ShopItemCost(coin, oldCost));
  const int price = ShopItemPrice::GetPrice(_pack).GetByCashType(coin);
  // An old cost of 400 and a price of 300 give (1 - 0.75) * 100, so the tag says 25.
  const int percent = RoundToInt((1 - float(price) / float(oldCost)) * 100);
  SetTextSafe(_discountTagLabel,
              UIColor::GetColoredOswaldString(UIColor::White, Format(Localize(_discountTemplate), percent)));
}

void ShopItemBooster::UpdateBooster() {
  _boosters = BoostersHelper::BoosterManager::GetBoostersFromShopItem(_pack);
}

void ShopItemBooster::UpdateItem() {
  // Remembered for OnFrame, which compares it with the current state. If it weren't renewed here,
  // the parent would be asked to repaint on every frame.
  _paintedState = GetButtonState();
  const bool isActive = _paintedState == ButtonState::Active;
  SetActiveSafe(_cost, !isActive);
  SetActiveSafe(_timerPanel, true);
  SetActiveSafe(_activeFrame, isActive);
  SetActiveSafe(_activeBackground, isActive);
}

void ShopItemBooster::UpdateAvailability() {
  const ButtonState state = GetButtonState();
  _button->interactable = state == ButtonState::Normal;
  _grayscale->SetGrayscale(state == ButtonState::Locked);
  // Narrows what UpdateItem has set: that shows the cost for a locked item too, and this hides it
  // again. The two must run in this order.
  SetActiveSafe(_cost, state == ButtonState::Normal);
  SetActiveSafe(_discountTag, state == ButtonState::Normal);
}

void ShopItemBooster::OnFrame() {
  // An empty list has to stop here, since TimerLine can read the first booster.
  if (!_timerPanel->IsActive() || _boosters.empty()) return;
  const ButtonState state = GetButtonState();
  _timer->text = TimerLine(state);
  if (state != _paintedState && _parent) _parent->Repaint();  // a booster has run out, or a day has begun
}

std::string ShopItemBooster::TimerLine(ButtonState state) const {
  if (state == ButtonState::Normal) return {};
  if (state == ButtonState::Locked) return Localize(_lockedtext);
  // The boosters of a pack can end at different times, so a pack gets a fixed text and only a
  // single booster shows its time left.
  if (IsBoosterPack()) return Localize(_activeText);
  return UIFontSprite::GetSpriteTag(UIFontSprite::Timer) + " " +
         GetLongTimerText(std::chrono::seconds(Profile::GetBoosterTimeLeft(_boosters.front()->type)));
}

void ShopItemBooster::OnPointerClick(PointerEvent&) {
  // Asks for the state anew rather than using the painted one, which may be a frame old.
  if (GetButtonState() != ButtonState::Normal) return;
  // The approval can come after this item has been destroyed, so the callback holds a Ref and
  // checks it before it touches any member.
  ShopApprovePopUp::Approve(_itemCost, [self = Ref(this)] {
    if (!self) return;
    FlyToCounter(self->Object(), self->_rewardType, self->_rewardAmount);
    self->OnPaymentComplete();
  });
}

void ShopItemBooster::OnPaymentComplete() { TriggerIfRunning(_animator, _animatorTrigger); }

void ShopItemBooster::Describe(FieldTable& table) {
  using Self = ShopItemBooster;
  table.Field("name", &Self::_name, "none").Field("cost", &Self::_cost, "none");
  table.Field("oldCost", &Self::_oldCost, "none");
  table.Field("timerPanel", &Self::_timerPanel).Field("timer", &Self::_timer).Field("button", &Self::_button);
  table.Field("animator", &Self::_animator, "none").Field("animatorTrigger", &Self::_animatorTrigger);
  table.Field("activeFrame", &Self::_activeFrame).Field("activeBackground", &Self::_activeBackground);
  table.Field("grayscale", &Self::_grayscale).Field("discountTag", &Self::_discountTag, "none");
  table.Field("discountTagLabel", &Self::_discountTagLabel, "none");
  table.Field("discountTemplate", &Self::_discountTemplate);
  table.Field("activeText", &Self::_activeText).Field("lockedtext", &Self::_lockedtext);
  table.Field("rewardType", &Self::_rewardType).Field("rewardAmount", &Self::_rewardAmount);
}

}  // namespace zr
