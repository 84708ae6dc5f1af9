/*
 * Connects the graphics controls to a quality profile and back. The handlers write into whatever
 * `profile` points at, and Repaint sets the controls from it. OnEnabled points it at the current
 * profile, and choosing a preset redirects it to a private copy. OnDisabled applies and saves the
 * one in use, so the pointer must be set before the tab is hidden.
 */
#include "ui/screens/settings/quality_tab.h"

#include "foundation/localization/numbers.h"
#include "platform/controls/dropdown.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/controls/touch_controls.h"

namespace zr {

template struct Registered<FPSToggle>;
template struct Registered<FPSToggleGroup>;

void SettingsPopup_Quality::Describe(FieldTable& table) {
  table.Field("fpsToggleGroup", &SettingsPopup_Quality::fpsToggleGroup);
  table.Field("resolution", &SettingsPopup_Quality::resolution);
  table.Field("resolutionPercentLabel", &SettingsPopup_Quality::resolutionPercentLabel);
  table.Field("autoResolutionPercentBtn", &SettingsPopup_Quality::autoResolutionPercentBtn);
  table.Field("texture", &SettingsPopup_Quality::texture);
  table.Field("vfx", &SettingsPopup_Quality::vfx);
  table.Field("sfx", &SettingsPopup_Quality::sfx);
  table.Field("obsctacles", &SettingsPopup_Quality::obsctacles);
  table.Field("minSettingsBtn", &SettingsPopup_Quality::minSettingsBtn);
  table.Field("minSettings", &SettingsPopup_Quality::minSettings);
  table.Field("maxSettingsBtn", &SettingsPopup_Quality::maxSettingsBtn);
  table.Field("maxSettings", &SettingsPopup_Quality::maxSettings);
}
template struct Registered<SettingsPopup_Quality>;

void SettingsPopup_Quality::OnCreated() {
  // The pointer is null until the tab is first enabled, so a selection reported before that is
  // ignored.
  fpsToggleGroup->onSelectedChanged.Add(this, [this](auto, auto chosen) {
    if (profile) profile->targetFps = chosen;
  });
  resolution->onChanged.Add(this, [this](float share) {
    // Repaint places the slider too. That must not round a multiplier that is in range.
    if (share != InverseLerp(lowestResolution, 1, profile->resolutionMultiplier) ||
        profile->resolutionMultiplier < lowestResolution) {
      // A slider share of 0.5 gives a multiplier of 0.7. A stored 0.3 lies below the range and is
      // raised to 0.4 when the slider stands at 0. A value set by hand no longer follows the
      // window, hence the cleared flag.
      profile->resolutionMultiplier = Lerp(lowestResolution, 1, share);
      profile->fitsResolution = false;
    }
    // The cast cuts off the fraction, so 0.858 is shown as 85%.
    resolutionPercentLabel->text = LocalizeNumber(Format("{0}%", int(profile->resolutionMultiplier * 100)));
    Repaint();
  });
  texture->onValueChanged.Add(this, [this](int entry) { profile->textureResolutionDownsample = entry; });
  // Each handler keeps a pointer to its member, not to a flag of one profile. `profile` is read
  // when the toggle fires, so the same handlers work after a preset has been chosen.
  for (const auto& [toggle, flag] :
       {std::pair{vfx, &Quality::useVfx}, {sfx, &Quality::useSfx}, {obsctacles, &Quality::useObstacles}})
    toggle->OnToggle.Add(this, [this, flag = flag](bool on, const std::any&) { profile->*flag = on; });

  UIHelper::SetAction(minSettingsBtn, this, [this] { UsePreset(minSettings); });
  UIHelper::SetAction(maxSettingsBtn, this, [this] { UsePreset(maxSettings); });
  UIHelper::SetAction(autoResolutionPercentBtn, this, [this] {
    profile->UseAutomaticResolution();
    Repaint();
  });
}

void SettingsPopup_Quality::OnEnabled() {
  // Starts from the current profile again, even if the last visit ended on a preset copy.
  profile = &Quality::Current();
  Repaint();
}

void SettingsPopup_Quality::OnDisabled() {
  // Here a preset reaches the engine and the saved settings; until then it exists just in
  // `_presetCopy`.
  profile->Apply();
  Quality::Save(*profile);
}

void SettingsPopup_Quality::OnFrame() {
  // Compares with the default that the last Repaint stored. A difference means the device's
  // automatic values have changed. Repaint stores the new default, or this branch would run again
  // on every frame.
  if (Quality::GenerateDefault() == defaultProfile) return;
  if (profile->fitsResolution) profile->UseAutomaticResolution();
  Repaint();
}

void SettingsPopup_Quality::UsePreset(const Quality& preset) {
  // Later edits go into the copy, so the preset itself keeps its values for the next press.
  _presetCopy = preset;
  profile = &_presetCopy;
  Repaint();
}

void SettingsPopup_Quality::Repaint() {
  // The default is refreshed first because the last step compares with it: the button for the
  // automatic resolution shows just while the multiplier differs from it.
  defaultProfile = Quality::GenerateDefault();
  fpsToggleGroup->SetActiveEnum(profile->targetFps);
  resolution->SetCurrentValue(InverseLerp(lowestResolution, 1, profile->resolutionMultiplier));
  texture->SetValueSilently(profile->textureResolutionDownsample);
  vfx->SetIsOn(profile->useVfx);
  sfx->SetIsOn(profile->useSfx);
  obsctacles->SetIsOn(profile->useObstacles);
  autoResolutionPercentBtn->Object().SetActive(profile->resolutionMultiplier !=
                                               defaultProfile.resolutionMultiplier);
}

}  // namespace zr
