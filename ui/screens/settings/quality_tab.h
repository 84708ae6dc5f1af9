#pragma once

#include "rendering/quality/quality_profile.h"
#include "ui/framework/lists/toggles.h"

namespace zr {

class Dropdown;
class UISlider;

class FPSToggle : public UIEnumToggle<ZRQualitySettings::TargetFPS> {};
class FPSToggleGroup : public UIEnumToggleGroup<ZRQualitySettings::TargetFPS> {};

// Edits how much the game asks of the device. The edits reach the engine together, when the tab is hidden.
class SettingsPopup_Quality : public Component {
 public:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;  // the automatic resolution follows the window
  static void Describe(FieldTable& table);

 private:
  using Quality = ZRQualitySettings::Profile;

  static constexpr float lowestResolution = 0.4f;  // the multiplier at the slider's left end

  void UsePreset(const Quality& preset);
  void Repaint();

  // --- settings ---
  Ref<FPSToggleGroup> fpsToggleGroup;
  Ref<UISlider> resolution;
  Ref<Label> resolutionPercentLabel;
  Ref<Button> autoResolutionPercentBtn, minSettingsBtn, maxSettingsBtn;
  Ref<Dropdown> texture;  // entry i halves the textures i times
  Ref<ToggleBase> vfx, sfx, obsctacles;
  Quality minSettings, maxSettings;

  // --- state ---
  Quality* profile = nullptr;  // the current profile itself, or `_presetCopy` once a preset was chosen
  Quality _presetCopy;
  Quality defaultProfile;  // of this device
};

}  // namespace zr
