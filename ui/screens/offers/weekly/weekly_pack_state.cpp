/*
 * Shows a car's picture and a set of rewards in one weekly pack layout. Set hides the picture and
 * loads the render scene when the car or the image differs from the last one rendered; RenderCar
 * then takes the picture, remembers that pair and shows the image.
 */
#include "ui/screens/offers/weekly/weekly_pack_state.h"

#include "foundation/objects/object_extensions.h"
#include "platform/canvas/graphic.h"
#include "platform/core/log.h"

namespace zr {

template struct Registered<WeeklyPackCarRender>;
template struct Registered<OfferWeeklyPackState>;

void OfferWeeklyPackState::Prepare(LateCallback<> onComplete) {
  UICarRender::Prepare(std::string(carRenderScene), std::move(onComplete));
}

void OfferWeeklyPackState::Set(const ItemList& rewards, schema::CarBaseId car) try {
  if (_prevImage != _carIcon || _prevCarBaseId != car) {
    _carIcon->SetEnabled(false);
    Prepare({this, [this, car] { RenderCar(car); }});
  }

  SetActiveSafe(_rewardHolders, false);
  // Counts rewards that CanShow will skip too, so the holder iterator cannot pass the end. Four
  // rewards for three holders leave the holders hidden.
  if (std::ssize(rewards) > RewardHoldersCount())
    return LogError("Incorrect rewards count::{0}", rewards.size());
  _icons.Clear();
  auto holder = _rewardHolders.begin();
  for (const std::string& item : rewards)
    if (WeeklyRewardIcons::CanShow(item)) _icons.Add(item, **holder++, true);
} catch (const std::exception& error) {
  LogError("{0}", error.what());
}

void OfferWeeklyPackState::RenderCar(schema::CarBaseId car) {
  _prevImage = _carIcon;
  _prevCarBaseId = car;
  UICarRender::RenderCar(defaultCameraSlot, car, WheelsOrientation::Left, *_carIcon);
  _carIcon->SetEnabled(true);
}

void OfferWeeklyPackState::Describe(FieldTable& table) {
  using Self = OfferWeeklyPackState;
  table.Field("carIcon", &Self::_carIcon)
      .Field("rewardHolders", &Self::_rewardHolders)
      .Field("icons", &Self::_icons);
}

}  // namespace zr
