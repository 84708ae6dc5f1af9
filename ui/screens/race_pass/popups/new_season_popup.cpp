/*
 * Fills and paints the popup that welcomes the player to a season. The helper collects the
 * season's name, dates and cars, and the view shows them, hiding the cards of cars that don't
 * exist. Its two buttons don't merely hide the popup: both run ReloadScreenBelow, which picks a
 * screen and has the DeepLinkManager load it. The model is refilled on every repaint.
 */
#include "ui/screens/race_pass/popups/new_season_popup.h"

#include "foundation/containers/lists.h"
#include "foundation/scenes/deep_link_manager.h"
#include "meta/seasons/seasons_manager.h"
#include "server/cars/car_info.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/reward_cells/base_reward.h"

namespace zr {

template struct Registered<SeasonsDescriptionPopupView>;
template struct Registered<SeasonsDescriptionPopupScreen>;

namespace {

// Hides the card, and gives null, for a name that is no car's.
CarInfo::DataPtr ShowSeasonCar(BaseUIReward& card, const std::string& carId) {
  const CarInfo::DataPtr car = CarInfo::GetDataById(carId);
  // Set in both directions, so a card hidden for one season appears again when a later one has a
  // car for it.
  card.Object().SetActive(car != nullptr);
  if (car) card.SetReward(carId);
  return car;
}

}  // namespace

// For a season that ends on 1 May at 00:00, subtracting 1 from the end stamp falls on 30 April,
// which is the date shown.
void SeasonsDescriptionPopupHelper::UpdateModel(SeasonsDescriptionPopupModel& model) {
  const SeasonsManager& seasons = *SeasonsManager::Instance();
  const CommonScreensManager& dates = *CommonScreensManager::Instance();
  // One id serves two lookups: the view localizes it for the title and passes it to the
  // IconManager for the background.
  model.nameSeason = model.bgImage = seasons.CurrentSeasonName();
  // A season ends at midnight, so its last day is the one before.
  model.timeActiveSeason = dates.GetShortDateText(seasons.StartOfSeasonTimeStamp()) + " - " +
                           dates.GetShortDateText(seasons.EndOfSeasonTimeStamp() - 1);
  model.skinIcon = ToText(seasons.GetUniqueSkinCar());
  // The view pairs these by index with its cards and rank labels, so the order here has to match
  // the order of those lists.
  model.rewardsCarView = {ToText(seasons.GetLastPremiumCar()), ToText(seasons.GetFirstPremiumCar())};
}

void SeasonsDescriptionPopupView::Init(const std::function<void()>& onClose) {
  UIHelper::SetAction(std::vector{_selectOk, _close}, this, onClose);
}

void SeasonsDescriptionPopupView::Repaint(const SeasonsDescriptionPopupModel& model) {
  _timeActiveSeason->SetText(model.timeActiveSeason);
  _nameSeason->text = Localize(model.nameSeason);
  ShowSeasonCar(*_skinIcon, model.skinIcon);
  // The loop is bounded by the cards, so _carRankView needs at least as many entries as
  // _rewardsCarView.
  for (int i = 0; i < std::ssize(_rewardsCarView); i++) {
    const CarInfo::DataPtr car = ShowSeasonCar(*_rewardsCarView[i], At(model.rewardsCarView, i));
    // The rank is taken from the car found by the model, not from the reward's own data. Without
    // such a car the rank label keeps its last content.
    if (const CarInfo::CarPtr baseCar = car ? CarInfo::GetCarByModel(car->model) : nullptr)
      _carRankView[i]->Set(*baseCar);
  }
  ShowIcon(_bgImage, IconManager::GetWelcomeSeasonBack(model.bgImage));
}

void SeasonsDescriptionPopupView::Describe(FieldTable& table) {
  using T = SeasonsDescriptionPopupView;
  table.Field("nameSeason", &T::_nameSeason).Field("timeActiveSeason", &T::_timeActiveSeason);
  table.Field("rewardsCarView", &T::_rewardsCarView).Field("carRankView", &T::_carRankView);
  table.Field("skinIcon", &T::_skinIcon).Field("bgImage", &T::_bgImage);
  table.Field("selectOk", &T::_selectOk).Field("close", &T::_close);
}

void SeasonsDescriptionPopupScreen::OnShow() {
  // The reload takes the place of the usual Hide as the action for closing.
  _popupView->Init(&ReloadScreenBelow);
  if (!IsRepaint()) StartRepaintAsync();
}

Routine SeasonsDescriptionPopupScreen::RepaintAsync() {
  SeasonsDescriptionPopupHelper::UpdateModel(_viewModel);
  _popupView->Repaint(_viewModel);
  co_return;
}

// Another popup may lie between this one and the main menu, and most have no deep link.
void SeasonsDescriptionPopupScreen::ReloadScreenBelow() {
  // Further presses while a load is under way are ignored, so that it isn't started twice.
  if (DeepLinkManager::IsLoading()) return;
  const Ref<BaseScreen> below = ScreenController::Instance().UnderTop();
  // With SeasonsScreen directly below, that screen is loaded again by its type name. With a popup
  // or nothing below, the garage is loaded instead.
  DeepLinkManager::OpenScreenAndScene(below && !below->IsPopUp() ? below->Type().name : "GarageScreen", {},
                                      true);
}

void SeasonsDescriptionPopupScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("popupView", &SeasonsDescriptionPopupScreen::_popupView);
}

}  // namespace zr
