/*
 * Shows a car's parameters as texts and bars. UICarParameterView paints a row whose values are
 * already worked out, while CarStatTxt looks up its own from the car's level and stars. The
 * container passes one car on to its stats, each of which knows its own parameter.
 */
#include "ui/widgets/car_upgrade/car_parameter_views.h"

#include "meta/upgrades/upgrade_display.h"
#include "meta/upgrades/upgrade_manager.h"
#include "server/profile/owned_car.h"

namespace zr {

template struct Registered<UICarParameterView>;
template struct Registered<CarStatTxt>;
template struct Registered<CarStatsTxtContainer>;

void UICarParameterView::Repaint(const ParameterViewModel& row) {
  _nameLabel->text = Localize(row.name);
  _progressBar->fillAmount = row.progress;
  _valueLabel->text = UpgradeDisplay::ValueText(row.type, row.value);
  _upgradeBar->fillAmount = row.addProgress;
  _valueUpgradeLabel->text = UpgradeDisplay::GainText(row.type, row.value, row.addValue);
  // The bar and the text of the gain are filled even when they are hidden, and are switched
  // together so that neither shows alone.
  _upgradeBar->Object().SetActive(row.showUpgradeDelta);
  _valueUpgradeLabel->Object().SetActive(row.showUpgradeDelta);
}

void UICarParameterView::Describe(FieldTable& table) {
  table.Field("nameLabel", &UICarParameterView::_nameLabel);
  table.Field("progressBar", &UICarParameterView::_progressBar);
  table.Field("upgradeBar", &UICarParameterView::_upgradeBar);
  table.Field("valueLabel", &UICarParameterView::_valueLabel);
  table.Field("valueUpgradeLabel", &UICarParameterView::_valueUpgradeLabel);
}

void CarStatTxt::Repaint(const OwnedCar& car) {
  // The stars stay the same for both lookups, so the difference comes from the level alone.
  const auto valueAt = [&](int level) {
    return UpgradeManager::GetBaseParameterByLevel(car.BaseId(), _statType, level, car.Stars());
  };
  // The next label shows the gain, not the next value: 120 now and 126 a level higher give 6.
  const float current = valueAt(car.Level()), gain = valueAt(car.Level() + 1) - current;
  _statCurrent->text = Format(_statCurrentFormat, current);
  // Two equal values subtract to exactly 0, so the comparison is reliable and the label goes
  // blank; a negative gain would still be written.
  _statNext->text = gain == 0 ? std::string() : Format(_statNextFormat, gain);
}

void CarStatTxt::Describe(FieldTable& table) {
  table.Field("statType", &CarStatTxt::_statType);
  table.Field("statCurrent", &CarStatTxt::_statCurrent).Field("statNext", &CarStatTxt::_statNext);
  table.Field("statCurrentFormat", &CarStatTxt::_statCurrentFormat);
  table.Field("statNextFormat", &CarStatTxt::_statNextFormat);
}

void CarStatsTxtContainer::Repaint(const OwnedCar& car) {
  for (const Ref<CarStatTxt>& stat : _stats) stat->Repaint(car);
}

}  // namespace zr
