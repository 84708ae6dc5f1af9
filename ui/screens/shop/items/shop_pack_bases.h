#pragma once

#include <algorithm>
#include <memory>
#include <type_traits>
#include <vector>

#include "foundation/startup/singleton_instantiator.h"
#include "ui/screens/shop/items/shop_item_box.h"
#include "ui/screens/shop/items/shop_items_list.h"

namespace zr {

class BaseWidget;

// What the two generic sections share: the configuration's record that a section presents, and the price of the shop
// item behind that record.
template <class TData>
class ShopPackData : public IShopPack {
 public:
  const ShopItemCost& ItemCost() const { return _itemCost; }

  void SetData(std::shared_ptr<TData> data, ShopSection section) {
    _data = std::move(data);
    if (const ShopItemPtr item = GetShopItem()) _itemCost.Set(item, section);
    OnUpdateData();
  }

  // The record itself, or the first item of a custom pack. Null for any other record.
  ShopItemPtr GetShopItem() const {
    if constexpr (std::is_same_v<TData, schema::ShopItem>)
      return _data;
    else if constexpr (std::is_same_v<TData, schema::CustomPack>)
      return _data && !_data->shopItemsIds.empty() ? ShopItems::GetItem(_data->shopItemsIds[0]) : nullptr;
    else
      return nullptr;
  }

  bool NeedNotificationsUpdate() const override { return false; }
  virtual void OnUpdateData() {}

 protected:
  std::shared_ptr<TData> _data;  // null until it is set

 private:
  ShopItemCost _itemCost;
};

// A section that makes a copy of its one cell for each of its items.
template <class TData, class TItem>
class ShopPackAbstract : public AutoCreateInstances<TItem>, public ShopPackData<TData> {
 public:
  void Repaint() override {
    const std::vector<ShopItemPtr> items = this->GetItems();
    this->Create(int(items.size()));
    for (int i = 0; i < std::ssize(items); ++i) (*this)[i].Repaint(items[size_t(i)], i);
  }

  void RepaintAvailability() override {
    for (const Ref<TItem>& cell : this->Items()) cell->UpdateAvailability();
  }
};

// A section whose cells stand in its template. Items and cells that have no partner are left alone.
template <class TData, class TItem>
class ShopPackCustomItems : public Component, public ShopPackData<TData> {
 public:
  void Repaint() override {
    const std::vector<ShopItemPtr> items = this->GetItems();
    for (size_t i = 0; i < std::min(items.size(), _items.size()); ++i) _items[i]->Repaint(items[i], int(i));
  }

  void RepaintAvailability() override {
    for (const Ref<TItem>& cell : _items) cell->UpdateAvailability();
  }

  static void Describe(FieldTable& table) { table.Field("items", &ShopPackCustomItems::_items); }

 private:
  std::vector<Ref<TItem>> _items;
};

template <class TData>
using ShopPackItemBoxAbstract = ShopPackAbstract<TData, ShopItemBox>;
template <class TData>
using ShopPackItemsListAbstract = ShopPackAbstract<TData, ShopItemsList>;

// Lets a widget be a section of the shop.
class ShopWidgetPack : public Component, public IShopPack {
 public:
  bool NeedNotificationsUpdate() const override { return false; }
  void Repaint() override;
  void RepaintAvailability() override { Repaint(); }
  std::vector<ShopItemPtr> GetItems() const override { return {}; }

  static void Describe(FieldTable& table);

 private:
  Ref<BaseWidget> _widget;
};

}  // namespace zr
