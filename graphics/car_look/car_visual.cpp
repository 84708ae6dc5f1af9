/*
 * Ties the parts of a car's look together, with the paint as the keeper of the settings. Changes
 * go into those settings first, and ApplySettings then makes the parts take them up. Enabling just
 * raises a flag that the next OnFrame turns into one such pass. The paint must be linked before
 * the settings are used, while glass and windows are checked.
 */
#include "graphics/car_look/car_visual.h"

#include <utility>

#include "graphics/car_look/car_windows.h"
#include "graphics/car_look/paint/car_paint.h"
#include "graphics/car_look/paint/car_visual_settings.h"
#include "graphics/car_look/wheels/car_wheels.h"

namespace zr {

template struct Registered<CarVisual>;

const std::shared_ptr<CarVisualSettings>& CarVisual::Settings() const { return carPaint->Settings(); }

void CarVisual::SetSettings(std::shared_ptr<CarVisualSettings> settings) const {
  carPaint->SetSettings(std::move(settings));
}

void CarVisual::ApplyPreset(int presetId) const {
  CarVisualSettings& settings = *Settings();
  const CarVisualPreset* preset = settings.GetPresetById(presetId);
  if (!preset) return;
  // Setters are skipped for ids that already match, but the settings are applied below in either
  // case.
  if (settings.PaintId() != preset->paintId) settings.SetPaintId(preset->paintId);
  if (settings.WheelPaintId() != preset->wheelPaintId) settings.SetWheelPaintId(preset->wheelPaintId);
  if (settings.DecalsId() != preset->decalSetId) settings.SetDecalsId(preset->decalSetId);
  ApplySettings();
}

void CarVisual::ApplySettings() const {
  carPaint->Validate();
  if (carGlass) carGlass->Validate();
  if (carWindows) carWindows->ApplySettings();
}

void CarVisual::CopyFrom(const CarVisual& source) {
  // Parts that are already linked are kept, so this can run again without replacing them.
  const auto find = [this]<class T>(Ref<T>& part) {
    if (!part) part = Object().GetInChildren<T>(true);
  };
  find(carPaint);
  find(carWindows);
  find(carWheels);
  find(carGlass);
  if (!carPaint->SettingsShared()) SetSettings(source.carPaint->SettingsShared());
}

void CarVisual::OnFrame() {
  // The flag is cleared before the work, so a request raised during it lasts until the next frame.
  if (std::exchange(forceValidate, false)) ApplySettings();
}

void CarVisual::Describe(FieldTable& table) {
  table.Field("carPaint", &CarVisual::carPaint).Field("carWindows", &CarVisual::carWindows);
  table.Field("carWheels", &CarVisual::carWheels).Field("carGlass", &CarVisual::carGlass);
}

}  // namespace zr
