#pragma once

#include <string>

#include "meta/shop/shop_item_cost.h"
#include "platform/canvas/pointer.h"
#include "ui/screens/shop/items/shop_pack.h"

namespace zr {

class Animator;
class Button;
class FormatLabel;
class Image;
class Label;
class UICost;
class UIItemCost;

// A card that sells one shop item, as a rule an amount of a currency. The whole card takes the tap, so its button
// stands on the same object; the approval popup then asks and pays.
class ShopItemBox : public Component, public PointerClickHandler, public IShopItem {
 public:
  void OnPointerClick(PointerEvent& event) override;
  void Repaint(const ShopItemPtr& item, int index) override;
  void Repaint(const ShopItemPtr& item, schema::TCashType rewardType, int rewardAmount, int index);
  void UpdateAvailability() override;
  virtual void OnPaymentComplete();
  virtual void OnShopApproveRequested();
  virtual void SetShopSection(ShopSection section) { _shopSection = section; }

  void ShowBonus(int amount);  // 0 for none
  bool HasBonus() const { return _bonus > 0; }

  static void Describe(FieldTable& table);

 protected:
  ShopItemPtr _pack;
  ShopSection _shopSection = ShopSection::None;

 private:
  void OnPaid(int amount);

  // --- settings; all but the button may be missing ---
  Ref<Label> _name, _value;
  Ref<Image> _image;
  Ref<UIItemCost> _cost;
  Ref<UICost> _costUI;
  Ref<Button> _button;
  Ref<Animator> _animator;
  Ref<SceneObject> _bonusContainer;
  Ref<FormatLabel> _bonusText;

  // --- state ---
  schema::TCashType _rewardType = schema::TCashType::Coin;
  int _rewardAmount = 0;
  ShopItemCost _itemCost;
  int _bonus = 0;  // that comes on top
};

// Does nothing unless the animator exists and is running.
void TriggerIfRunning(Ref<Animator> animator, std::string_view trigger);
// Lets a currency that the player has just got fly to the top bar, over the screen that holds the object.
void FlyToCounter(SceneObject& from, schema::TCashType type, int amount);

}  // namespace zr
