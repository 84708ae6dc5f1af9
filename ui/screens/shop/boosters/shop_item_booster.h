#pragma once

#include <string>
#include <vector>

#include "meta/shop/shop_item_cost.h"
#include "platform/canvas/pointer.h"
#include "ui/screens/shop/boosters/boosters_helper.h"
#include "ui/screens/shop/items/shop_pack.h"

namespace zr {

class Animator;
class Button;
class Label;
class ShopWeeklyPack;
class UIGrayscale;
class UIItemCost;

// The card that sells one booster, or several as a bundle. While the booster runs it shows the time that is left.
class ShopItemBooster : public Component, public PointerClickHandler, public IShopItem {
 public:
  // Locked: a part of the bundle runs already, or it isn't sold today.
  enum class ButtonState { Normal, Active, Locked };

  void SetParent(Ref<ShopWeeklyPack> parent) { _parent = parent; }
  virtual void SetShopSection(ShopSection section) { _shopSection = section; }

  void Repaint(const ShopItemPtr& item, int /*index*/ = 0) override { RepaintWithOldCost(item, 0); }
  void RepaintWithOldCost(const ShopItemPtr& item, int oldCost);  // in Coin; 0: none
  void UpdateBooster();
  void UpdateItem();
  void UpdateAvailability() override;
  ButtonState GetButtonState() const;
  bool IsBoosterPack() const { return _boosters.size() > 1; }

  void OnPointerClick(PointerEvent& event) override;
  virtual void OnPaymentComplete();

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void RepaintDiscount(int oldCost);
  std::string TimerLine(ButtonState state) const;

  // --- settings ---
  Ref<Label> _name;
  Ref<UIItemCost> _cost, _oldCost;
  Ref<SceneObject> _timerPanel;
  Ref<Label> _timer;
  Ref<Button> _button;
  Ref<Animator> _animator;
  std::string _animatorTrigger = "Start";
  Ref<SceneObject> _activeFrame, _activeBackground;
  Ref<UIGrayscale> _grayscale;
  Ref<SceneObject> _discountTag;
  Ref<Label> _discountTagLabel;
  std::string _discountTemplate = "-{0}%", _activeText = "Active",
              _lockedtext = "Not available";                // text keys
  schema::TCashType _rewardType = schema::TCashType::Coin;  // what flies to the top bar after a purchase
  int _rewardAmount = 0;

  // --- state ---
  ShopItemPtr _pack;
  ShopItemCost _itemCost;
  Ref<ShopWeeklyPack> _parent;
  std::vector<BoosterPtr> _boosters;
  ShopSection _shopSection = ShopSection::None;
  ButtonState _paintedState = ButtonState::Locked;
};

}  // namespace zr
