/*
 * Prepares what the car list shows, taking cards, filters and conditions from the shared
 * CarListService and writing them to a model. UpdateModel runs before a paint and OnRepainted
 * after it, so that one-time requests do not repeat. SelectTier records a choice of tier in
 * between without asking for new cards. Two private flags carry the state from one call to the
 * next: whether the model was ever filled, and whether its first paint is still to come.
 */
#include "ui/screens/garage/car_list/car_list_view_model.h"

#include <algorithm>

#include "meta/upgrades/upgrade_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

bool HasAnyCard(const CarListService::Groups& groups) {
  return std::ranges::any_of(groups, [](const CarListGroupDesc& group) { return !group.cars.empty(); });
}

// Gives None for a null car, and the base car's id for a car in a skin.
schema::CarBaseId BaseCarIdOf(const Profile::CarPtr& car) {
  return car ? CarInfo::GetBaseIdBySkin(car->BaseId()) : schema::CarBaseId::None;
}

}  // namespace

// The first call forces a full refresh, whatever the model asked for. Later calls describe the
// cards again only if needRepaintCarList is set, but the scroll flags at the end are worked out
// every time.
void CarListViewModelHelper::UpdateModel(CarListViewModel& model, bool isFirstOpenedRepaint) {
  if (!std::exchange(_isModelInitialized, true)) {
    model.needScrollToSelectedTier = false;
    model.needRepaintCarList = _isFirstModelInitedRepaint = true;
  }
  CarListService& service = CarListService::Instance();
  const bool isTutorial = UpgradeManager::Instance()->isTutorial;
  if (model.needRepaintCarList) {
    // The tutorial's filter must be widened before the groups are read below, or they would still
    // follow the earlier filter.
    if (isTutorial) service.SwitchToFilter(CarListFilter::All, schema::CarClass::None);
    service.UpdateCars();
    service.Update();
    model.allCarGroupDesc = service.GetCarListDescFiltered();
    // Whoever comes to change his car would see none that he can take.
    if (isFirstOpenedRepaint && service.ConditionData().focusCar != schema::CarBaseId::None &&
        GetFirstUnlockCarBaseId(model) == schema::CarBaseId::None) {
      service.SwitchToFilter(CarListFilter::All, schema::CarClass::None);
      model.allCarGroupDesc = service.GetCarListDescFiltered();
    }
    // Read after the possible switch of filters above, so that the model's filter values match its
    // groups. UpdateInteractableFilters depends on this copy.
    model.listFilterData = service.FilterData();
    model.focusCarBaseId = isTutorial ? BaseCarIdOf(Profile::Instance()->Fleets().CurrentFleet().CurrentCar())
                                      : GetFocusCarBaseId(model);
    model.listConditionData = service.ConditionData();
    UpdateInteractableFilters(model);
  }
  model.needScrollToFocusCar = isFirstOpenedRepaint && model.focusCarBaseId != schema::CarBaseId::None;
  model.instantScroll = service.InstantScroll() || isTutorial;
  if (model.needScrollToFocusCar) model.selectedTier = CarInfo::GetTierByCarBaseId(model.focusCarBaseId);
  // Stays true over repeated updates until OnRepainted or SelectTier clears the flag.
  model.needSetScrollPos = _isFirstModelInitedRepaint;
}

void CarListViewModelHelper::SelectTier(CarListViewModel& model, schema::CarTier tier, bool scrollThere) {
  model.selectedTier = tier;
  // Unless the model was never filled, the next UpdateModel keeps the groups it already has,
  // because a tier only changes the place in the list.
  model.needRepaintCarList = _isFirstModelInitedRepaint = false;
  model.needScrollToSelectedTier = scrollThere;
}

void CarListViewModelHelper::OnRepainted(CarListViewModel& model) {
  _isFirstModelInitedRepaint = model.needRepaintCarList = model.needScrollToSelectedTier = false;
}

// Cards stand for base cars, so a selected skin is looked for under its base car.
schema::CarBaseId CarListViewModelHelper::GetFocusCarBaseId(const CarListViewModel& model) {
  const CarListService& service = CarListService::Instance();
  const schema::CarBaseId focus = service.FocusCar();
  const schema::CarClass focusClass = CarInfo::GetClassByCarModel(CarInfo::TryGetModelByBaseId(focus));
  const schema::CarClass imposed = service.ConditionData().classFilter;
  // A focus car outside the imposed class gives way to the first owned car in the filtered groups,
  // or to None if they hold none.
  if (imposed != schema::CarClass::None && focusClass != imposed) return GetFirstUnlockCarBaseId(model);
  return focusClass == schema::CarClass::None ? BaseCarIdOf(Profile::Instance()->GetPlayerSelectedCar())
                                              : focus;
}

schema::CarBaseId CarListViewModelHelper::GetFirstUnlockCarBaseId(const CarListViewModel& model) {
  for (const CarListGroupDesc& group : model.allCarGroupDesc)
    for (const CarListCardDesc& card : group.cars)
      if (card.haveCar) return card.baseId;
  return schema::CarBaseId::None;
}

// Tests each filter with the other held at its current value. If the lock filter is Unlocked, a
// class is offered only if GetCarListDesc finds a card for Unlocked with that class.
void CarListViewModelHelper::UpdateInteractableFilters(CarListViewModel& model) {
  const CarListService& service = CarListService::Instance();
  const CarListFilterData& current = model.listFilterData;
  model.interactableCarLockFilterIntTypes.clear();
  for (const CarListFilter lock : {CarListFilter::All, CarListFilter::Unlocked, CarListFilter::Locked})
    if (HasAnyCard(service.GetCarListDesc(lock, current.carClassFilter)))
      model.interactableCarLockFilterIntTypes.push_back(lock);
  model.interactableCarClassFilterIntTypes.clear();
  // Walks the enumeration by number, both ends included, so a class numbered above Gremlet would
  // not be tested.
  for (int value = int(schema::CarClass::None); value <= int(schema::CarClass::Gremlet); value++)
    if (HasAnyCard(service.GetCarListDesc(current.carLockFilter, schema::CarClass(value))))
      model.interactableCarClassFilterIntTypes.push_back(schema::CarClass(value));
}

}  // namespace zr
