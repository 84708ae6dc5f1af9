#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "meta/shop/shop_item_cost.h"
#include "platform/animation/tween.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class CameraMoverV2;
class CarSkinSwitch;
class FormatLabel;
class Label;
class OwnedCar;
class UICost;

// A look at one car from all sides, and a button to buy its skin if the opener sells it.
class CarView3DScreen : public SimpleScreen<CarView3DScreen> {
 public:
  using CarPtr = std::shared_ptr<OwnedCar>;

  static Ref<CarView3DScreen> Open(CarPtr car, std::function<void()> onBuySkin = {},
                                   std::optional<ShopItemCost> cost = {});
  static Ref<CarView3DScreen> OpenForCustomCost(CarPtr car, std::function<void()> onBuySkin,
                                                const std::string& costText);

  void OnShow(bool backNavigation) override;
  Routine RepaintAsync() override;
  void OnDisabled() override { _settling.Kill(); }
  static void Describe(FieldTable& table);

 private:
  void RepaintPurchase();
  void StartCamera();

  // --- settings ---
  Ref<Button> _btnBack, _btnAr, _btnBuy;
  Ref<CarSkinSwitch> _carSkinSwitch;
  Ref<CameraMoverV2> _cameraMover;
  float _poiHeight = 0.6f;  // metres; the camera circles around the platform at this height
  Ref<Label> _textCost;
  Ref<UICost> _costLabel;
  Ref<FormatLabel> _skinPurchaseText;

  CarPtr _car;
  std::function<void()> _onBuySkin;
  std::optional<ShopItemCost> _skinCost;
  Tween _settling;
};

}  // namespace zr
