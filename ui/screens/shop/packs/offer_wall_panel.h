#pragma once

#include <memory>

#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/popups/warning_popup.h"

namespace zr {

// Opens the offer wall, an outside service whose rewards arrive by mail, and says so when that fails.
class UIOfferWallPanel : public Component {
 public:
  void OnClick();
  void OpenOfferWall(std::shared_ptr<WaitPopupScreen::Timeout> guard);
  void OnOfferWallOpened(bool wasShown);
  void ShowErrorMessage() { WarningPopup::Open(_errorMessage.Localized()); }

  void OnStarted() override { _button->onClick.Add(this, &UIOfferWallPanel::OnClick); }
  static void Describe(FieldTable& table);

 private:
  Ref<Button> _button;
  WarningPopup::Desc _errorMessage;  // text keys
};

}  // namespace zr
