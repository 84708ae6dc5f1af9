/*
 * Cycles the main platform through the skins of one car's model on a timer. SetCar finds the place
 * of the car's own skin in the model's list, OnFrame steps on from there, and ShowSkin wraps the
 * chosen skin in a temporary car for the platform.
 */
#include "ui/screens/garage/skins/car_skin_switch.h"

#include <algorithm>

#include "platform/core/time.h"
#include "server/profile/owned_car.h"
#include "ui/screens/garage/platforms/garage_platforms.h"

namespace zr {

template struct Registered<CarSkinSwitch>;

void CarSkinSwitch::SetCar(std::shared_ptr<OwnedCar> car) {
  _car = std::move(car);
  const std::vector<schema::CarBaseId>& skins = CarInfo::GetBaseIdsByModel(_car->ModelId());
  _skin = size_t(std::ranges::find(skins, _car->BaseId()) - skins.begin());
}

void CarSkinSwitch::OnFrame() {
  if (!_car || (_timer += Time::Delta()) <= _switchSkinDelay) return;
  _timer = 0;
  // Only the first five skins take part. After index 4 comes (4 + 1) % 5 = 0, and a car that
  // starts at index 6 of eight goes on with 7 % 5 = 2.
  _skin = (_skin + 1) % std::min(CarInfo::GetBaseIdsByModel(_car->ModelId()).size(), maxSkinsCount);
  ShowSkin();
}

void CarSkinSwitch::ShowSkin() const {
  const Ref<GarageMainPlatform> platform = GarageMainPlatform::Current();
  if (!_car || !platform) return;
  const CarInfo::DataPtr skin = CarInfo::GetDataById(CarInfo::GetBaseIdsByModel(_car->ModelId()).at(_skin));
  platform->SetCar(std::make_shared<OwnedCar>(skin->GetNewThriftModel(), skin));
}

void CarSkinSwitch::Describe(FieldTable& table) {
  table.Field("switchSkinDelay", &CarSkinSwitch::_switchSkinDelay);
}

}  // namespace zr
