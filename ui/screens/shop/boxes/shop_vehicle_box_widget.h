#pragma once

#include <string>
#include <vector>

#include "foundation/time/unbiased_time.h"
#include "schema/enumerations/common.h"
#include "ui/framework/widgets/base_widget.h"
#include "ui/screens/shop/boxes/shop_box_buttons.h"

namespace zr {

class Image;
class Label;
class UICarClassIcon;
class UICarSlot;
class UIIconLootbox;
class UITimer;
class UIViewedNotification;

struct ShopVehicleBoxViewModel : WidgetViewModel {
  std::string lootboxId, title, subTitle, description;
  Color colorBox;
  TimeSpan timer{};  // until the next box takes its place
  std::string artSpriteId;
  schema::CarClass carClass = schema::CarClass::None;  // of the first car that it can drop
  schema::CarModel carModel = schema::CarModel::None;
  ShopItemPtr shopItem;  // null until the server has named the boxes
  bool isSeasonBox = false;
};

class ShopVehicleBoxViewModelHelper : public WidgetViewModelHelper<ShopVehicleBoxViewModel> {
 public:
  void Init(std::string commonBoxSubtitle, std::string seasonBoxSubtitle);
  void UpdateModel(ShopVehicleBoxViewModel& model) override;

 private:
  std::string _commonBoxSubtitle, _seasonBoxSubtitle;  // text keys
};

class ShopVehicleBoxView : public WidgetViewOf<ShopVehicleBoxViewModel> {
 public:
  void Init(std::function<void()> onPopup, const std::function<void(int count)>& onBuy) {
    _buttons.Init(this, std::move(onPopup), onBuy);
  }
  void Repaint(const ShopVehicleBoxViewModel& model) override;

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _title, _subtitle, _description;
  Ref<UITimer> _timer;
  Ref<UIIconLootbox> _art;
  Ref<UICarClassIcon> _carClass;
  Ref<UICarSlot> _carSlot;
  ShopBoxButtons _buttons;
  Ref<SceneObject> _regularBox;             // stays on sale beside the season's
  std::vector<Ref<Image>> _listImgColored;  // both take the colour of the box
  std::vector<Ref<Label>> _listTextColored;
};

// Sells the current vehicle box, one or ten at a time: the season's while a season runs, else the common one.
class ShopVehicleBoxWidget
    : public BaseAutoInitWidget<ShopVehicleBoxViewModel, ShopVehicleBoxViewModelHelper, ShopVehicleBoxView> {
 public:
  void Setup() override;
  void OnBuy(int count);
  void OnPopup();
  void OnViewed();

  static void Describe(FieldTable& table);

 private:
  std::string _commonBoxSubtitle = "Standart box", _seasonBoxSubtitle = "Exclusive season box";  // text keys
};

// Makes a widget count as unseen again whenever the boxes rotate, so that the next look at it clears their badge.
class LootboxVehicleNotificationHelper : public Component {
 public:
  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  Ref<UIViewedNotification> _viewedNotification;
};

}  // namespace zr
