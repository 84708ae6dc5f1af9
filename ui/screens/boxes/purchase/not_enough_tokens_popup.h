#pragma once

#include <functional>
#include <string>

#include "meta/shop/shop_item_cost.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class FormatLabel;
class UICost;
class UICurrencyCardHolder;

struct NotEnoughTokensPopupModel : ScreenViewModel {
  schema::TCashType needCash = {};
  std::string spriteId, shopId;
  int needCount = 0, haveCount = 0, totalCount = 0;
};

class NotEnoughTokensPopupView : public Component {
 public:
  void Init(std::function<void()> onBuy);
  void Repaint(const NotEnoughTokensPopupModel& model, const ShopItemCost& cost);

  static void Describe(FieldTable& table);

 private:
  Ref<UICurrencyCardHolder> _icon;
  Ref<FormatLabel> _label, _description;
  Ref<UICost> _cost;
  Ref<Button> _button;
};

// Sells the tokens that a purchase of boxes lacks, and then lets that purchase go on.
class NotEnoughTokensPopup : public SimpleScreen<NotEnoughTokensPopup> {
 public:
  // `totalCount` is the whole price. For a currency that isn't sold singly the shop opens instead. No tokens are sold once
  // `isGone` answers that the boxes have left the shop.
  static void Show(schema::TCashType needCash, int totalCount, std::function<void()> onSuccess,
                   std::function<bool()> isGone = {});

  static std::string GetTokenShopIdByRewardCash(schema::TCashType cash);  // empty when there is none

  IScreenEntityViewModel* GetViewModel() override;
  Routine RepaintAsync() override;
  void OnBecameTopAfterPop() override;
  static void Describe(FieldTable& table);

 private:
  bool HasEnough() const;
  void OnBuy();

  Ref<NotEnoughTokensPopupView> _view;

  std::function<void()> _onSuccess;
  std::function<bool()> _isGone;
  ShopItemCost _itemCost;
  NotEnoughTokensPopupModel _viewModel;
};

}  // namespace zr
