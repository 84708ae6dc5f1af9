/*
 * Shows a localised warning as soon as the component is created, and asks the application to quit
 * whichever way the player answers it.
 */
#include "ui/screens/startup/unsupported_device.h"

#include "platform/core/application.h"
#include "ui/framework/popups/warning_popup.h"

namespace zr {

template struct Registered<InitScreen>;

void UnsupportedDevicePopupController::Describe(FieldTable& table) {
  table.Field("header", &UnsupportedDevicePopupController::_header);
  table.Field("content", &UnsupportedDevicePopupController::_content);
  table.Field("okText", &UnsupportedDevicePopupController::_okText);
}
template struct Registered<UnsupportedDevicePopupController>;

void UnsupportedDevicePopupController::OnCreated() {
  // It raises a flag and returns, so the popup can finish handling the click.
  const auto quit = [] { Application::quitRequested = true; };
  WarningPopup::Open(WarningPopup::Desc{_header, _content, _okText}.Localized(), quit, quit);
}

}  // namespace zr
