/*
 * Fills a car's card by passing an owned car to its four parts, which are used unchecked and so
 * must all be bound.
 */
#include "ui/widgets/car_upgrade/car_card.h"

#include "server/profile/owned_car.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_labels/stars_view.h"

namespace zr {

template struct Registered<CarCard>;

void CarCard::Set(const OwnedCar& car) {
  // No star count is passed, so the slot hides its own stars; _starsView shows them.
  _slot->Set(car.data);
  _slot->SetLevel(car.Level());
  _classIcon->Set(car.data->carClass);
  _starsView->Repaint(car.Stars());
  _rankView->Set(car);
}

void CarCard::Describe(FieldTable& table) {
  table.Field("slot", &CarCard::_slot).Field("classIcon", &CarCard::_classIcon);
  table.Field("starsView", &CarCard::_starsView).Field("rankView", &CarCard::_rankView);
}

}  // namespace zr
