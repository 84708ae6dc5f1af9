/*
 * Runs the car list screen: it opens it under a condition, repaints it and handles the taps. Open
 * stores the condition, and RepaintAsync hands it to CarListService, lets the helper bring the
 * model up to date and gives the model to the view. Filters and tier toggles change the service or
 * the model and then start another repaint, so everything goes round the same loop. OnHide drops
 * the view's contents and the model but keeps the condition.
 */
#include "ui/screens/garage/car_list/car_list_screen.h"

#include "meta/features/features_locker.h"
#include "platform/core/world_state.h"
#include "schema/enumerations/achievements.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/screens/garage/car_list/car_list_view.h"
#include "ui/screens/garage/platforms/garage_platforms.h"
#include "ui/screens/garage/scene/race_garage_manager.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"

namespace zr {

template struct Registered<CarListScreen>;

namespace {

// This lives in the world state and not in the screen, so the static functions can set and read it
// without an open screen.
struct CarChange {
  bool isRequired = false;
};

}  // namespace

bool CarListScreen::CanBeOpened() { return FeaturesLocker::IsUnlocked(Feature::CarListScreen); }

void CarListScreen::OpenCommon(schema::CarBaseId focusCar, bool withoutWaitPopup, bool instantScroll) {
  Open({.focusCar = focusCar, .instantScroll = instantScroll}, withoutWaitPopup);
}

// The list opens at the current car of the current fleet. Without a current car the focus is None.
void CarListScreen::OpenForEvents(schema::CarClass recommendedCarClass, int recommendedCarRank,
                                  RankDeltaSettings::RaceType recommendedCarRankRaceType,
                                  schema::CarClass classFilter, std::vector<schema::CarTier> tierFilter,
                                  std::vector<schema::CarModel> modelsFilter) {
  const Profile::CarPtr current = Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
  Open({.raceMode = schema::TRaceMode::Event,
        .recommendedCarClass = recommendedCarClass,
        .recommendedCarRank = recommendedCarRank,
        .recommendedCarRankRaceType = recommendedCarRankRaceType,
        .focusCar = current ? current->BaseId() : schema::CarBaseId::None,
        .classFilter = classFilter,
        .tierFilter = std::move(tierFilter),
        .modelsFilter = std::move(modelsFilter)},
       false);
}

// The condition is stored only after OpenAsync has given a screen. RepaintAsync waits for a frame
// before it reads it, so the order holds even if the screen is shown within OpenAsync.
void CarListScreen::Open(CarListConditionDesc condition, bool withoutWaitPopup) {
  if (!CanBeOpened()) return;
  const Ref<CarListScreen> screen = OpenAsync({}, false, withoutWaitPopup);
  if (!screen) return;
  screen->_condition = std::move(condition);
  screen->_isFirstOpenedRepaint = true;
}

bool CarListScreen::CarChangeRequired() { return WorldState<CarChange>().isRequired; }

void CarListScreen::SetCarChangeRequired(bool isRequired) { WorldState<CarChange>().isRequired = isRequired; }

// A repaint that is already under way is left to finish, so that two don't work on the same model.
void CarListScreen::OnShow() {
  if (!IsRepaint()) StartRepaintAsync();
}

// The condition isn't cleared, so a screen that is shown again without Open repaints under the
// same one.
void CarListScreen::OnHide() {
  _waitForClick = _isFirstOpenedRepaint = false;
  _view->ResetView();
  _model = {};
  _viewModelHelper = {};
  SetCarChangeRequired(false);
}

Routine CarListScreen::RepaintAsync() {
  co_await NextFrame();
  // The screen may have been hidden during the wait, and OnHide has then already emptied what
  // would be painted.
  if (!Object().IsActive()) co_return;
  _waitForClick = false;
  // One generic lambda serves both filters, and the type of the value picks the overload of
  // SwitchToFilter. Without needRepaintCarList the scroll view would keep its old groups.
  const auto switchFilter = [this](auto value) {
    CarListService::Instance().SwitchToFilter(value);
    _model.needRepaintCarList = true;
    StartRepaintAsync();
  };
  _view->Init(*_localization,
              {.onSelectTier = [this](schema::CarTier tier) { OnSelectTier(tier, true); },
               .onSelectCarLockFilter = switchFilter,
               .onSelectCarClassFilter = switchFilter,
               .scroll = {.onEnterScrollTier = [this](schema::CarTier tier) { OnSelectTier(tier, false); },
                          .onNewCarCardFullyVisible =
                              [](schema::CarBaseId skin) {
                                // The mark belongs to the car and not to its skin, hence the
                                // conversion. No repaint is started here, as the player is still
                                // scrolling.
                                Profile::Instance()->RemoveNewCarMark(CarInfo::GetBaseIdBySkin(skin));
                              },
                          .onSelectCar = [this](schema::CarBaseId skin) { OnSelectCar(skin); }}});
  // Anew each time, because the pages to which this one leads set conditions of their own.
  CarListService::Instance().SetCondition(_condition);
  // The flag is true just for the first repaint after Open and is lowered below, so later
  // repaints, such as those after a filter, pass false.
  _viewModelHelper.UpdateModel(_model, _isFirstOpenedRepaint);
  _view->Repaint(_model);
  _viewModelHelper.OnRepainted(_model);
  _isFirstOpenedRepaint = false;
}

// A tier that the scroll has reached changes only the toggles. A repaint could place the scroll and report it again.
void CarListScreen::OnSelectTier(schema::CarTier tier, bool scrollThere) {
  if (scrollThere) {
    _viewModelHelper.SelectTier(_model, tier, true);
    return StartRepaintAsync();
  }
  _model.selectedTier = tier;
  _view->RepaintTierToggles(_model.allCarGroupDesc, tier);
}

// The flag stops a second tap from opening the upgrade screen twice. It is raised only once that
// screen is known to be open to the player, and the next repaint or OnHide lowers it.
void CarListScreen::OnSelectCar(schema::CarBaseId skin) {
  if (_waitForClick || !UpgradeScreen::CanBeOpened()) return;
  _waitForClick = true;
  if (const Ref<GarageMainPlatform> platform = GarageMainPlatform::Current()) {
    // The platform is looked up by the base id, while the upgrade screen below gets the skin
    // itself. In the Map state the car on the platform is left as it is.
    if (RaceGarageManager::Instance()->GetState() != GarageState::Map)
      platform->ShowOneCar(CarListService::Instance().GetCarByBaseId(CarInfo::GetBaseIdBySkin(skin)));
    platform->CurrentCarPlatform()->SetUpgradeAngle();
  }
  UpgradeScreen::Open(skin);
}

void CarListScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &CarListScreen::_view).Field("localization", &CarListScreen::_localization);
}

}  // namespace zr
