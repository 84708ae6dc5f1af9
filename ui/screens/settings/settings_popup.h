#pragma once

#include <string>

#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class Label;

// The window of the settings. Its three tabs are components that set themselves up when the layout shows them. The
// window itself shows the player's tag and the version, and leads to the legal pages and the ad consent.
class SettingsPopup : public SimpleScreen<SettingsPopup> {
 public:
  void OnCreated() override;
  void OnEnabled() override { Repaint(); }
  static void Describe(FieldTable& table);

 private:
  void Repaint();

  Ref<Button> closeBtn, areaClose, privacyBtn, eulaBtn, adConsentBtn;
  Ref<Label> playerId, adConsentBtnText, version;
  // Localisation keys: in the United States, elsewhere.
  std::string adConsentBtnCCPAText, adConsentBtnOtherText;
};

}  // namespace zr
