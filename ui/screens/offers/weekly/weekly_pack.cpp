/*
 * Paints the weekly offer in one of two layouts. Init decides between them from the rewards, and
 * Repaint switches the matching holder on and the other one off. The car layout shows the car
 * apart from the remaining rewards, while the supply layout picks the state whose number of places
 * equals the number of rewards. Each layout has its own purchase view.
 */
#include "ui/screens/offers/weekly/weekly_pack.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "foundation/text/enum_parsing.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/offers/offer.h"
#include "platform/core/log.h"
#include "server/profile/owned_car.h"
#include "ui/screens/offers/weekly/weekly_pack_state.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_labels/stars_view.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<OfferWeeklyPack>;

void OfferWeeklyPack::Init(OfferPtr offer) {
  OfferPack::Init(std::move(offer));
  // Reads _offer, because the parameter has been moved from. The layout is settled here and not in
  // Repaint, so a change between the two needs another Init.
  _isCarState = HasWeeklyPackCar(_offer->Rewards());
}

void OfferWeeklyPack::Repaint() {
  // The first call sets the flag and goes on; further calls return here until it is cleared. They
  // are dropped, not queued.
  if (std::exchange(_isRepaint, true)) return;
  // The release is scheduled before the painting starts, so an exception below can't leave the
  // pack locked.
  CoroutineStarter::InvokeAfterFrames(this, repaintLockFrames, [this] { _isRepaint = false; });
  try {
    OfferPack::Repaint();
    SetActiveSafe(std::vector{_newCarIcon, _carStateHolder}, _isCarState);
    SetActiveSafe(_resourcesStateHolder, !_isCarState);
    _isCarState ? RepaintCarState() : RepaintSupplyState();
  } catch (const std::exception& error) {
    LogError("{0}", error.what());
  }
}

void OfferWeeklyPack::SetWeeklyPackDescription(const std::string& text) {
  SetTextSafe(_viewDropDscription, Localize(text));
}

// Both views get the value whichever layout is shown, so the hidden one is never out of step.
void OfferWeeklyPack::SetPurchaseViewInteractable(bool value) {
  OfferPack::SetPurchaseViewInteractable(value);
  _carStatePurchaseView->SetInteractable(value);
  _resourcesPurchaseView->SetInteractable(value);
}

void OfferWeeklyPack::RepaintCarState() {
  SetWeeklyPackDescription(_carStateDescription);
  // Painted before the car is looked up, so that the early returns below still leave the
  // description and the purchase view up to date.
  RepaintPurchaseView(_carStatePurchaseView, false);

  ItemList rewards = _offer->Rewards();
  const auto found = TryFindEnumValue<schema::CarBaseId>(rewards);
  if (!found) return;
  const auto [baseId, index] = *found;
  // Works on a copy, so the offer keeps its full list. With three rewards and the car at index 1,
  // the other two go to the state in their old order, and the car is passed separately.
  rewards.erase(rewards.begin() + index);
  _carState->Set(rewards, baseId);

  const CarInfo::DataPtr data = CarInfo::GetDataById(baseId);
  if (!data) return;
  _carStateCarView->Set(data);
  _carStateStars->Repaint(data->model);

  // The rank view needs a car object and not just its data, so the car is searched for in the full
  // list. The list holds pointers, hence the double dereference below.
  const auto car = std::ranges::find(CarInfo::CarAllList(), baseId, &OwnedCar::BaseId);
  if (car == CarInfo::CarAllList().end()) return LogError("Car not found::{0}", baseId);
  _carRank->Set(**car);
  _classIcon->Set(data->carClass);
}

void OfferWeeklyPack::RepaintSupplyState() {
  SetWeeklyPackDescription(_supplyStateDescription);
  // An earlier repaint may have switched on a state of another size, so all go off before one is
  // chosen.
  DisableResourceStates();
  const int count = int(_offer->Rewards().size());
  // The number of places must match exactly: four rewards need a state with four holders. Without
  // one, every state stays off and the count is logged.
  for (const Ref<OfferWeeklyPackState>& state : _resourceStates)
    if (state->RewardHoldersCount() == count) return ActivateState(*state);
  LogError("Reward prefab not found, count::{0}", count);
}

void OfferWeeklyPack::DisableResourceStates() { SetActiveSafe(_resourceStates, false); }

void OfferWeeklyPack::ActivateState(OfferWeeklyPackState& state) {
  state.Object().SetActive(true);
  const schema::CarBaseId baseId = _offer->Status().carBaseId;
  // The state gets the base id that CarInfo gives for the car's model, not the offer's id itself.
  // If the data is missing, only this step is left out and the purchase view is still painted.
  if (const CarInfo::DataPtr data = CarInfo::GetDataById(baseId))
    state.Set(_offer->Rewards(), CarInfo::GetCarBaseId(data->model));
  else
    LogError("Car data not found::{0}", baseId);
  RepaintPurchaseView(_resourcesPurchaseView, false);
}

void OfferWeeklyPack::Describe(FieldTable& table) {
  using Self = OfferWeeklyPack;
  OfferPack::Describe(table);
  table.Field("resourceStates", &Self::_resourceStates).Field("carState", &Self::_carState);
  table.Field("carStateHolder", &Self::_carStateHolder)
      .Field("resourcesStateHolder", &Self::_resourcesStateHolder);
  table.Field("carStatePurchaseView", &Self::_carStatePurchaseView);
  table.Field("resourcesPurchaseView", &Self::_resourcesPurchaseView);
  table.Field("carStateCarView", &Self::_carStateCarView).Field("carStateStars", &Self::_carStateStars);
  table.Field("carRank", &Self::_carRank)
      .Field("classIcon", &Self::_classIcon)
      .Field("newCarIcon", &Self::_newCarIcon);
  table.Field("carStateDescription", &Self::_carStateDescription);
  table.Field("supplyStateDescription", &Self::_supplyStateDescription);
  table.Field("viewDropDscription", &Self::_viewDropDscription);
}

}  // namespace zr
