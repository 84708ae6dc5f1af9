#pragma once

#include <memory>

#include "ui/screens/shop/items/shop_pack_bases.h"

// The two sections that only the earlier shops have. Each lasts for as long as its timer.
namespace zr {

class TimerAbstract;

// One special shop item. Its time runs from when it is first shown; then the section goes.
class ShopCustomPack : public Component, public IShopPack {
 public:
  void SetData(std::shared_ptr<schema::CustomPack> data, ShopSection section);

  bool NeedNotificationsUpdate() const override { return false; }
  void Repaint() override;
  void RepaintAvailability() override;
  std::vector<ShopItemPtr> GetItems() const override { return {_shopItem}; }

  void OnStarted() override;
  void OnEnabled() override { SetUpTimer(); }
  void OnDisabled() override { _timerListener = nullptr; }
  static void Describe(FieldTable& table);

 private:
  void SetUpTimer();
  void OnClick();

  // --- settings; each may be missing ---
  Ref<Label> _title, _description, _timeLeft;
  Ref<UIItemCost> _cost;
  Ref<Button> _button;
  Ref<SceneObject> _timerPanel;
  Ref<Animator> _animator;

  // --- state ---
  std::shared_ptr<TimerAbstract> _timer;   // null for a pack without an end
  std::unique_ptr<Living> _timerListener;  // owns the subscriptions to it
  ShopItemPtr _shopItem;
  std::shared_ptr<schema::CustomPack> _data;
  ShopItemCost _itemCost;
};

// The items of this month's pack.
class ShopMonthlyPack : public ShopPackItemsListAbstract<schema::MonthlyPack> {
 public:
  void Repaint() override;
  std::vector<ShopItemPtr> GetItems() const override;

  void OnEnabled() override { SetUpTimer(); }
  void OnDisabled() override { _timerListener = nullptr; }
  static void Describe(FieldTable& table);

 private:
  void SetUpTimer();

  Ref<Label> _timeLeft;
  Ref<Image> _image;
  std::unique_ptr<Living> _timerListener;  // owns the subscriptions to the month's timer
};

}  // namespace zr
