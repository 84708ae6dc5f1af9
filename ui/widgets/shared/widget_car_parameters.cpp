/*
 * Draws a car's title, rank and upgrade stats. Repaint keeps the car, fills the title, shows
 * either the upgrade elements or the holder for the top level, and rebuilds a row for each visible
 * stat in the gameplay settings. RepaintTitle goes on to the rank, which is either the plain one
 * or one adjusted to the class that an open event recommends. LevelUp redraws title and rank
 * alone, from the same stored car.
 */
#include "ui/widgets/shared/widget_car_parameters.h"

#include "foundation/maths/approximately.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "meta/bonuses/bonus_manager.h"
#include "meta/events/active_game_event.h"
#include "meta/upgrades/upgrade_display.h"
#include "meta/upgrades/upgrade_manager.h"
#include "server/cars/rating_manager.h"
#include "server/profile/owned_car.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/screens/menu_selection.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_upgrade/upgrade_screen_widgets.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/kit/tooltip_rank_view.h"
#include "ui/widgets/reward_data/car_tiers.h"

namespace zr {

template struct Registered<WidgetCarParameters>;
template struct Registered<WidgetCarParamController>;

void WidgetCarParameters::Describe(FieldTable& table) {
  table.Field("parametersPanelHolder", &WidgetCarParameters::_parametersPanelHolder);
}

void WidgetCarParamController::Repaint(std::shared_ptr<OwnedCar> car, bool showDelta) {
  // Needs a car: the title can do without one, but the steps after it read it directly.
  _car = std::move(car);
  RepaintTitle(showDelta);
  // The top level itself no longer grows: with a maximum of 10, a car at 9 shows the elements and
  // one at 10 the holder.
  const bool canGrow = _car->Level() < UpgradeManager::MaxCarLevel();
  SetActiveSafe(_carElements, canGrow);
  SetActiveSafe(_maxLevelHolder, !canGrow);
  _carElements->Repaint(*_car);
  // SetupParameter only appends, so without this each repaint would add a second set of rows.
  ClearParameters();
  for (int i = 0; i < std::ssize(GameplaySettings::CarUpgrade().data); ++i)
    SetupParameter(i, *_car, showDelta);
}

void WidgetCarParamController::ClearParameters() {
  // Hidden first, so that an old row can't be seen beside the new ones even if its destruction
  // waits until the end of the frame.
  SetActiveSafe(_parameters, false);
  DestroyAndClear(_parameters);
}

void WidgetCarParamController::SetupParameter(int statIndex, const OwnedCar& car, bool showDelta) {
  const CarUpgradeSettings::CarStatData& stat = GameplaySettings::CarUpgrade().data.at(size_t(statIndex));
  // A hidden stat is skipped but keeps its index, because UpgradeDisplay is asked with the same
  // index as the settings.
  if (!stat.visible) return;
  const Ref<UpgradeScreenParameter> row =
      _parameters.emplace_back(Copy(_upgradeScreenParameter, _upgradeScreenParameter->Object().Parent()));
  // A copy takes over the template's active state, so it is switched on here in case the template
  // is hidden.
  row->Object().SetActive(true);

  const auto [value, gain] = UpgradeDisplay::GetCarUpgradeParameter(statIndex, car);
  // Compared with a tolerance, so that a rounding remainder doesn't count as a gain.
  const bool grows = !Approximately(gain, 0);
  row->bar->fillAmount = UpgradeDisplay::GetBarFill(statIndex, value);
  // Holds the fill of the total after the upgrade, not of the gain alone: a value of 40 with a
  // gain of 5 asks for the fill of 45. Without a gain the second bar is empty.
  row->addBar->fillAmount = grows ? UpgradeDisplay::GetBarFill(statIndex, value + gain) : 0;
  row->parameterNameLabel->text = Localize(stat.stateName);
  row->parameterValueLabel->text = UpgradeDisplay::ValueText(stat.statType, value);
  row->parameterAddValueLabel->text = UpgradeDisplay::GainText(stat.statType, value, gain);
  // The gain appears only if the caller wants it and the stat really changes.
  row->Repaint(showDelta && grows);
}

void WidgetCarParamController::RepaintTitle(bool showDelta) {
  if (!_car) return;
  const CarInfo::Data& data = *_car->data;
  SetTextSafe(_title.carNameLabel, data.title);
  SetTextSafe(_title.carLevelLabel, std::to_string(_car->Level()));
  FormatSafe(_title.carTierLabel, TierNumber(data.tier));
  SetColorSafe(_title.carTierBack, TierColor(data.tier).value_or(Color{}));
  RepaintRank(showDelta);
  _title.carClassView->Set(data.carClass);
  CommonScreensManager::SetCarRarity(_title.rarity, data.rarity);
}

// Relies on RepaintTitle having tested _car. The bonus from collections goes into both forms of
// the tooltip.
void WidgetCarParamController::RepaintRank(bool showDelta) {
  const int collections = BonusManager::Instance().GetOverallBonusCarRankGain(_car->BaseId());
  const int levelGain = showDelta ? CarRankView::LevelGain(*_car) : CarRankView::none;
  const int shownGain = std::max(0, levelGain);  // the tooltip leaves out a line of 0
  const GameEventPtr event = MenuSelection::Current().OpenEvent();
  // The event form needs both an open event and a player who is choosing a car for it. An open
  // event alone still gives the plain rank.
  if (!event || !MenuSelection::Current().isWaitingForEventCar) {
    if (_tooltipRankView)
      _tooltipRankView->SetDefaultRank(*_car, schema::CarClass::None, 0, shownGain, collections);
    if (_carRankView) _carRankView->Set(*_car, true, showDelta);
    return;
  }
  if (!_carRankView) return;
  const schema::CarClass own = _car->data->carClass, needed = event->ClassRecommendation();
  const int delta = RatingManager::GetNormilizeBonusRating(own, needed);
  // The shown rank is a sum: 10 from collections, a rank of 300 and a class bonus of 20 give 330.
  // The delta is a separate, normalized figure for the same pair of classes and is not added
  // again.
  _carRankView->Set({.rank = collections + _car->Rank() + RatingManager::GetBonusRating(own, needed),
                     .delta = delta,
                     .maxRank = CarRankView::MaxRank(*_car),
                     .levelGain = levelGain});
  if (_tooltipRankView) _tooltipRankView->SetDefaultRank(*_car, needed, delta, shownGain, collections);
}

void WidgetCarParamController::LevelUp() {
  // Passes false, so the rank is drawn without a gain. The stat rows stay as they are until the
  // next Repaint.
  if (_car && _car->Level() < UpgradeManager::MaxCarLevel()) RepaintTitle(false);
}

void WidgetCarParamController::Title::Describe(FieldTable& table) {
  table.Field("carNameLabel", &Title::carNameLabel);
  table.Field("carLevelLabel", &Title::carLevelLabel);
  table.Field("carTierLabel", &Title::carTierLabel);
  table.Field("carTierBack", &Title::carTierBack);
  table.Field("rarity", &Title::rarity);
  table.Field("carClassView", &Title::carClassView);
}

void WidgetCarParamController::Describe(FieldTable& table) {
  table.Field("carElements", &WidgetCarParamController::_carElements);
  table.Field("upgradeScreenParameter", &WidgetCarParamController::_upgradeScreenParameter);
  table.Field("maxLevelHolder", &WidgetCarParamController::_maxLevelHolder);
  table.Field("carRankView", &WidgetCarParamController::_carRankView, "none");
  table.Field("tooltipRankView", &WidgetCarParamController::_tooltipRankView, "none");
  table.Field("title", &WidgetCarParamController::_title);
}

}  // namespace zr
