#pragma once

#include "platform/canvas/text/label.h"

namespace zr {

class Animator;
class OwnedCar;
class TooltipTrigger;

// How many parts of a model the player holds, against those of its next level or, for a car not owned yet, of its unlocking.
class UpgradeScreenCarElements : public Component {
 public:
  void Repaint(const OwnedCar& car);
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _elementsCountLabel;
  Ref<Image> _bar;
  Ref<SceneObject> _barFilled;  // takes the bar's place once there are enough
  Color _colorTextFilled, _colorTextNormal;
};

// The bar of one parameter, with what an upgrade would add. Its user fills the bars and the labels.
class UpgradeScreenParameter : public Component {
 public:
  Ref<Image> bar, addBar;
  Ref<Label> parameterNameLabel, parameterValueLabel, parameterAddValueLabel;

  void Repaint(bool showDelta);
  static void Describe(FieldTable& table);

 private:
  Ref<Animator> _animator;
};

// A price in the soft currency, coloured by whether the player can pay it. Its tooltip says how to get more.
class UpgradePriceIcon : public Component {
 public:
  void Repaint(float price, bool enough);
  static void Describe(FieldTable& table);

 private:
  Ref<TooltipTrigger> _tooltipTrigger;
  Ref<Image> _icon;
  Ref<Label> _priceLabel;
  Color _enoughColor{0, 1, 0, 1}, _notEnoughColor{1, 0, 0, 1};
  float _price = 0;
};

// Shows another object's tooltip at this one's place, until the player touches anything.
class UpgradePartInfoTooltip : public Component {
 public:
  void PopupTooltip(SceneObject& target);
  void OnFrame() override;
  static void Describe(FieldTable&) {}
};

}  // namespace zr
