#pragma once

#include <functional>

#include "meta/shop/shop_items.h"
#include "platform/scene/object.h"

namespace zr {

class Button;
class UICost;

// The buttons that both box widgets have: the drop rates, one box and ten boxes.
class ShopBoxButtons {
 public:
  void Init(const Living* owner, std::function<void()> onPopup, const std::function<void(int count)>& onBuy);
  void Repaint(const ShopItemPtr& box);  // without a box nothing can be tapped

  static void Describe(FieldTable& table);

 private:
  Ref<Button> _popupButton;  // may be missing
  Ref<UICost> _costOneBox, _costTenBox;
  Ref<Button> _buyOneBoxButton, _buyTenBoxButton;
};

}  // namespace zr
