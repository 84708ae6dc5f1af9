#pragma once

#include <vector>

#include "ui/framework/screens/base_screen.h"
#include "ui/screens/garage/car_list/car_list_service.h"

namespace zr {

struct CarListViewModel : ScreenViewModel {
  bool needSetScrollPos = false;  // back to where the player left the list
  CarListService::Groups allCarGroupDesc;
  bool needRepaintCarList = false;
  schema::CarBaseId focusCarBaseId = schema::CarBaseId::None;
  bool needScrollToFocusCar = false;
  CarListFilterData listFilterData;
  // The values of each filter that would show at least one card.
  std::vector<CarListFilter> interactableCarLockFilterIntTypes;
  std::vector<schema::CarClass> interactableCarClassFilterIntTypes;
  CarListConditionDesc listConditionData;
  schema::CarTier selectedTier = schema::CarTier::None;
  bool needScrollToSelectedTier = false;
  bool instantScroll = false;
};

// Fills the car list's model from CarListService. The cards are described again only when the model asks for it.
class CarListViewModelHelper {
 public:
  void UpdateModel(CarListViewModel& model, bool isFirstOpenedRepaint);
  void SelectTier(CarListViewModel& model, schema::CarTier tier, bool scrollThere);
  void OnRepainted(CarListViewModel& model);

 private:
  static schema::CarBaseId GetFocusCarBaseId(const CarListViewModel& model);
  static schema::CarBaseId GetFirstUnlockCarBaseId(const CarListViewModel& model);
  static void UpdateInteractableFilters(CarListViewModel& model);

  bool _isModelInitialized = false;
  bool _isFirstModelInitedRepaint = false;
};

}  // namespace zr
