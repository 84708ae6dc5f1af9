/*
 * Shows the skins of a car's model as toggles that fold out of a button. Creation wires the
 * toggles and the two buttons once; each repaint then maps the model's base ids onto the toggles
 * by position. The same position is what onChangeSkin reports, so a listener can look the skin up
 * in the model's list of base ids.
 */
#include "ui/widgets/shared/widget_skins.h"

#include "platform/core/log.h"
#include "server/cars/car_info.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<WidgetSkins>;
template struct Registered<WidgetSkinsController>;

void WidgetSkins::Describe(FieldTable& table) {
  table.Field("skinsPanelHolder", &WidgetSkins::_skinsPanelHolder);
}

void WidgetSkinsController::OnCreated() {
  for (int i = 0; i < std::ssize(_skinToggles); ++i) {
    // The index is captured by value, because the handler outlives the loop.
    _skinToggles[size_t(i)]->ToggleData = i;
    _skinToggles[size_t(i)]->OnToggle.Add(this,
                                          [this, i](bool, const std::any&) { onChangeSkin.SafetyInvoke(i); });
  }
  _openButton->onClick.Add(this, &WidgetSkinsController::Open);
  _backButton->onClick.Add(this, &WidgetSkinsController::Back);
}

void WidgetSkinsController::SetActive(bool isOpen) {
  // The open button and the unfolded row with its back button exclude each other.
  SetActiveSafe(_openButton, !isOpen);
  SetActiveSafe(_backButton, isOpen);
  SetActiveSafe(_togglesHolder, isOpen);
}

void WidgetSkinsController::Repaint(schema::CarBaseId baseId) {
  if (_skinIcons.empty()) return LogError("Skin not found for carId::{0}", baseId);
  const std::vector<schema::CarBaseId>& skins =
      CarInfo::GetBaseIdsByModel(CarInfo::TryGetModelByBaseId(baseId));
  // Toggles, icons and locks are parallel lists. With five toggles and three skins, slots 0 to 2
  // are filled and 3 and 4 hidden. A visible slot without an icon or a lock makes at() throw.
  for (size_t i = 0; i < _skinToggles.size(); ++i) {
    SetActiveSafe(_skinToggles[i], i < skins.size());
    if (i >= skins.size()) continue;
    // The picture arrives through a callback, which therefore holds its own copies of the target
    // and the fallback.
    IconManager::GetCarIconAsync(
        ToText(skins[i]), [show = IconInto(_skinIcons.at(i)), fallback = _defaultSkin](const Icon& icon) {
          show(icon ? icon : fallback);
        });
    // The lock covers skins that the player doesn't have.
    SetActiveSafe(_locks.at(i), !Profile::HasCar(skins[i]));
    _skinToggles[i]->SetIsOn(skins[i] == baseId);
  }
}

void WidgetSkinsController::Describe(FieldTable& table) {
  table.Field("togglesHolder", &WidgetSkinsController::_togglesHolder);
  table.Field("openButton", &WidgetSkinsController::_openButton);
  table.Field("backButton", &WidgetSkinsController::_backButton);
  table.Field("skinToggles", &WidgetSkinsController::_skinToggles);
  table.Field("skinIcons", &WidgetSkinsController::_skinIcons);
  table.Field("locks", &WidgetSkinsController::_locks);
  table.Field("defaultSkin", &WidgetSkinsController::_defaultSkin);
}

}  // namespace zr
