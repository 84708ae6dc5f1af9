#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/content/resources.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/screens/garage/car_list/car_list_descriptions.h"

namespace zr {

class Button;
class CarCardOfferView;
class CarCardPartsView;
class CarCardProgressView;
class CarRankView;
class TooltipRankView;
class UICarClassIcon;
class UICarSlot;
class UIStarsView;
class UITimer;

// Keys of the text table.
class CarListCardLocalization : public Asset {
 public:
  std::string wayToUnlockGetTrophyText = "Reach {0} trophies";
  std::string wayToUnlockStartsInText = "Starts in {0}";
  std::string wayToUnlockGetEventText = "Win it in {0}";

  static void Describe(FieldTable& table);
};

// Tells how to get a car that the player lacks: on the trophy road, or in an event.
class CarListCardWayToUnlockView : public Component {
 public:
  void Repaint(const CarListCardDesc& desc, std::shared_ptr<CarListCardLocalization> localization);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _iconlessLabel, _iconLabel;
  Ref<Image> _iconImage;
  Ref<UITimer> _uniqueEventTimer;

  CarListCardDesc _carCardDesc;
  std::shared_ptr<CarListCardLocalization> _localization;
};

// One card of the car list: the layout ui/garage/car_list_card. A layout may leave out any part but the button.
class CarListCardView : public Component {
 public:
  enum class State { Normal, Selected, Offer, Locked };
  using OnSelectCar = std::function<void(schema::CarBaseId skin)>;

  // Graphics whose colour tells the card's state. A locked card has the normal colours, in grey.
  struct PaintedElement {
    std::vector<Ref<Graphic>> graphics;
    Color normalColor, selectedColor, offerColor;

    static void Describe(FieldTable& table);
  };

  void Repaint(const CarListCardDesc& desc, OnSelectCar onClickSelectCar);
  schema::CarModel GetCarModel() const { return _carModel; }
  static State StateOf(const CarListCardDesc& desc);

  void OnDisabled() override { _isGrayscaleControllerInitialized = false; }
  static void Describe(FieldTable& table);

 private:
  void RepaintRank(const CarListCardDesc& desc);
  void RepaintState(const CarListCardDesc& desc);
  void SetGrayscale(bool isGray);

  // --- settings ---
  Ref<Button> _button;
  Ref<UIStarsView> _starsView;
  Ref<UICarClassIcon> _classIcon;
  Ref<UICarSlot> _slot;
  Ref<SceneObject> _partsProgressGo;
  Ref<CarCardPartsView> _partsAmountView;
  Ref<CarCardProgressView> _partsProgressView;
  Ref<CarRankView> _rankView;
  Ref<SceneObject> _tooltipRankHandlerGo;
  Ref<TooltipRankView> _tooltipRankView;
  Ref<SceneObject> _notificationNewGo, _notificationUpgradeGo, _claimInTrophyRoadGo;
  Ref<CarCardOfferView> _offerView;
  Ref<CarListCardWayToUnlockView> _wayToUnlockView;
  PaintedElement _backgroundMain, _backgroundClass, _glowTopRight, _glowLeftBottom, _frameMain, _frameRank,
      _frameLevel, _backgroundStars, _backgroundLevel;
  std::shared_ptr<Shader> _grayscaleShader;
  Vec4 _grayscaleSoftness;  // top, bottom, left, right
  std::vector<Ref<Image>> _grayscaleAllImages;
  std::vector<Ref<Label>> _grayscaleAllLabels;
  std::shared_ptr<CarListCardLocalization> _localization;

  UIGrayscaleController _grayscaleController;
  bool _isGrayscaleControllerInitialized = false;
  schema::CarModel _carModel = schema::CarModel::None;
};

// Softens the edges of a group: top, bottom, left and right.
void SetGrayscaleSoftness(UIGrayscaleController& controller, std::string_view group, const Vec4& softness);

}  // namespace zr
