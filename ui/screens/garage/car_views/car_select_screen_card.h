#pragma once

#include <memory>

#include "platform/scene/object.h"

namespace zr {

class Button;
class CarSelectScreen;
class Image;
class Label;
class OwnedCar;
class UICarClass;
class UICarIcon;

// An older card for CarSelectScreen, with a level's parts in place of a star's: the layout ui/garage/car_select_card.
class CarSelectScreenCard : public Component {
 public:
  void Repaint(Ref<CarSelectScreen> screen, std::shared_ptr<OwnedCar> car);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _nameLabel, _tierLabel, _partsLabel;
  Ref<Image> _tierBack, _tierStick, _rarity;
  Ref<UICarIcon> _carIcon;
  Ref<UICarClass> _classWidget;
  Ref<SceneObject> _levelUpArrowHolder;
  Ref<Button> _button;
};

}  // namespace zr
