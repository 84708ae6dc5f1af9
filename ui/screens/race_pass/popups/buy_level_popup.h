#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "meta/shop/shop_items.h"
#include "ui/screens/race_pass/popups/season_sale_popup.h"

namespace zr {

class Button;
class Label;
class UIItemCost;

struct SeasonsBuyLevelsPopupModel : ScreenViewModel {
  int level = 0, fewLevelsCount = 0, manyLevelsCount = 0;
  bool hasRoomForMany = false;  // the pass has that many levels left
};

struct SeasonBuyLevelPopupModelHelper {
  static void UpdateModel(SeasonsBuyLevelsPopupModel& model);
  static int GetLevelsCount(
      std::string_view shopItemId);  // 0, with an error, for an item that is missing or empty
};

class SeasonsBuyLevelsPopupView : public Component {
 public:
  void Init(const ShopItemPtr& few, const ShopItemPtr& many,
            const std::function<void(const ShopItemPtr&)>& onBuy, const std::function<void()>& onClose);
  void Repaint(const SeasonsBuyLevelsPopupModel& model);

  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<Button>> _close;
  Ref<Button> _buyFewButton, _buyManyButton;
  Ref<Label> _levelText, _fewLevelsCount, _manyLevelsCount;
  Ref<UIItemCost> _buyFewCost, _buyManyCost;
};

// Sells pass levels in a small and a large pack. With too little money it gives way to the shop.
class SeasonsBuyLevelPopup : public SeasonSalePopup<SeasonsBuyLevelPopup> {
 public:
  static void Open(std::function<void()> onBuy);

  using SimpleScreen::OnShow;
  void OnShow() override;
  Routine RepaintAsync() override;
  IScreenEntityViewModel* GetViewModel() override { return &_viewModel; }
  static void Describe(FieldTable& table);

 private:
  void Buy(const ShopItemPtr& item);
  void OnBought();

  Ref<SeasonsBuyLevelsPopupView> _view;
  SeasonsBuyLevelsPopupModel _viewModel;
  ShopItemPtr _itemFew, _itemMany;  // null when the configuration lacks them
  std::function<void()> _onBuy;
};

}  // namespace zr
