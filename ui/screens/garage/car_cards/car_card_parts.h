#pragma once

#include <string>

#include "platform/canvas/text/label.h"

// Pieces of the car list's card that other screens use too. Their layouts are in content/ui/garage/.

namespace zr {

class CarRankView;
class OwnedCar;
class UICarIcon;

// The picture of the offer that sells a car.
class CarCardOfferView : public Component {
 public:
  void Repaint(const std::string& offerId);

  static void Describe(FieldTable& table);

 private:
  Ref<Image> _iconImage;
};

// The parts that the player holds, of those needed.
class CarCardPartsView : public Component {
 public:
  void Set(int count, int maxCount, bool arrows);

  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _arrowsHolder;
  Ref<Label> _amountLabel;
  std::string _inProgressAmountText = "{0}/{1}", _doneAmountText = "{0}/{1}";
};

// The same as a bar, which is full when nothing is needed.
class CarCardProgressView : public Component {
 public:
  void Set(int count, int maxCount);

  static void Describe(FieldTable& table);

 private:
  Ref<Image> _progressBar;
  Color _inProgressColor, _doneColor;
};

// A car with its rank before an upgrade, and what that has added.
class CarCardRankUpView : public Component {
 public:
  void Repaint(const OwnedCar& car, int rankDelta);

  static void Describe(FieldTable& table);

 private:
  Ref<UICarIcon> _carIcon;
  Ref<CarRankView> _rankView;
};

}  // namespace zr
