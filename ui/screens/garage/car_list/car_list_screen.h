#pragma once

#include <memory>

#include "schema/enumerations/common.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/garage/car_list/car_list_view_model.h"

namespace zr {

class CarListScreenLocalization;
class CarListView;

// Every car as a card, by tier, with filters. A tap on a card leads to the car's upgrade screen, where it can be selected.
// The openers do nothing while the feature is locked.
class CarListScreen : public SimpleScreen<CarListScreen> {
 public:
  static bool CanBeOpened();
  static void OpenCommon(schema::CarBaseId focusCar = schema::CarBaseId::None, bool withoutWaitPopup = false,
                         bool instantScroll = false);
  static void OpenForEvents(schema::CarClass recommendedCarClass, int recommendedCarRank,
                            RankDeltaSettings::RaceType recommendedCarRankRaceType,
                            schema::CarClass classFilter, std::vector<schema::CarTier> tierFilter,
                            std::vector<schema::CarModel> modelsFilter);
  static void Open(CarListConditionDesc condition, bool withoutWaitPopup);

  // The campaign's race popup has sent the player here for another car. Hiding the screen clears it.
  static bool CarChangeRequired();
  static void SetCarChangeRequired(bool isRequired);

  void OnShow() override;
  void OnHide() override;
  Routine RepaintAsync() override;
  IScreenEntityViewModel* GetViewModel() override { return &_model; }
  static void Describe(FieldTable& table);

 private:
  void OnSelectTier(schema::CarTier tier, bool scrollThere);
  void OnSelectCar(schema::CarBaseId skin);

  Ref<CarListView> _view;
  std::shared_ptr<CarListScreenLocalization> _localization;

  CarListConditionDesc _condition;  // with which it was opened last
  CarListViewModelHelper _viewModelHelper;
  CarListViewModel _model;
  bool _waitForClick = false;  // a tap on a card is being handled
  bool _isFirstOpenedRepaint = false;
};

}  // namespace zr
