#pragma once

#include "platform/scene/object.h"

namespace zr {

class CarRankView;
class OwnedCar;
class UICarClassIcon;
class UICarSlot;
class UIStarsView;

// The card by which every screen shows a car: ui/cars/car_card. A screen whose own view fills only some of it can bind
// the parts by their names instead.
class CarCard : public Component {
 public:
  void Set(const OwnedCar& car);
  static void Describe(FieldTable& table);

 private:
  Ref<UICarSlot> _slot;
  Ref<UICarClassIcon> _classIcon;
  Ref<UIStarsView> _starsView;
  Ref<CarRankView> _rankView;
};

}  // namespace zr
