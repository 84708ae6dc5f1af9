/*
 * Shows the cars that the pass gives. On each repaint the popup reads three car ids from the
 * SeasonsManager, looks up the titles of two of them and passes the model to the view. The view
 * hides the slot of a car that is None. Its buttons are bound once per showing, as OnHide resets
 * the flag that Init checks.
 */
#include "ui/screens/race_pass/popups/pass_info_popup.h"

#include <utility>

#include "foundation/objects/object_extensions.h"
#include "meta/seasons/seasons_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/car_labels/car_slot.h"

namespace zr {

template struct Registered<SeasonsInfoPopUp>;
template struct Registered<SeasonsInfoPopUpView>;

void SeasonsInfoPopUp::OnShow() { _view->Init(&Hide); }
void SeasonsInfoPopUp::OnHide() { _view->ResetView(); }

Routine SeasonsInfoPopUp::RepaintAsync() {
  // An id without car data gives an empty title, so the repaint goes on without one.
  const auto titleOf = [](schema::CarBaseId id) {
    const CarInfo::DataPtr car = CarInfo::GetDataById(id);
    return car ? Localize(car->title) : "";
  };
  const SeasonsManager& seasons = *SeasonsManager::Instance();
  _viewMode.firstPremCar = seasons.GetFirstPremiumCar();
  _viewMode.lastPremCar = seasons.GetLastPremiumCar();
  _viewMode.vipPremCar = seasons.GetVipPremiumCar();
  // Just the first and the VIP car get a title, because the view has no label for the last one.
  _viewMode.firstCarName = titleOf(_viewMode.firstPremCar);
  _viewMode.vipCarName = titleOf(_viewMode.vipPremCar);
  _view->Repaint(_viewMode);
  co_return;
}

void SeasonsInfoPopUp::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &SeasonsInfoPopUp::_view);
}

void SeasonsInfoPopUpView::Init(const std::function<void()>& onClose) {
  // The exchange returns the old flag while setting it: false on the first call, which binds the
  // buttons, and true on later ones, which do nothing until ResetView.
  if (!std::exchange(_isInitialized, true))
    UIHelper::SetAction(std::vector{_selectOk, _close}, this, onClose);
}

void SeasonsInfoPopUpView::Repaint(const SeasonsInfoPopUp::SeasonInfoModel& model) {
  // The first entry spells out the pair type, which the braced ones after it take over.
  for (const auto& [slot, car] : {std::pair(_firstPremiumCar, model.firstPremCar),
                                  {_lastPremiumCar, model.lastPremCar},
                                  {_vipPremiumCar, model.vipPremCar}}) {
    SetActiveSafe(slot, car != schema::CarBaseId::None);
    // Runs for None as well, after the slot has been hidden, so the slot has to accept that value.
    slot->Set(car);
  }
  _firstTextPremCar->SetText(model.firstCarName);
  _vipTextPremCar->SetText(model.vipCarName);
}

void SeasonsInfoPopUpView::Describe(FieldTable& table) {
  using T = SeasonsInfoPopUpView;
  table.Field("firstPremiumCar", &T::_firstPremiumCar).Field("firstTextPremCar", &T::_firstTextPremCar);
  table.Field("lastPremiumCar", &T::_lastPremiumCar).Field("vipPremiumCar", &T::_vipPremiumCar);
  table.Field("vipTextPremCar", &T::_vipTextPremCar)
      .Field("selectOk", &T::_selectOk)
      .Field("close", &T::_close);
}

}  // namespace zr
