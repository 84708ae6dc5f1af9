#pragma once

#include <string>
#include <string_view>

#include "platform/core/notification.h"

namespace zr {

// The program's identity and its contact with the device.
struct Application {
  // Profiles and caches remember it. A game server refuses games whose first two numbers differ from its own: raise the
  // second one whenever an older game could no longer take part, as one that drives on other roads.
  static constexpr std::string_view version = "1.21.0";
  static constexpr std::string_view identifier = "zoomrails";  // by which stores know it

  // The player has switched to another program, or come back. Raised between two frames.
  static inline Notification<bool> onFocusChanged;
  static inline bool hasFocus = true;  // also where there is no window

  static inline bool quitRequested = false;       // ends the program after the current frame
  static void CopyText(const std::string& text);  // to the clipboard; nothing happens without a window
  // Opens a page in the device's browser. Addresses can come from servers, so only http and https are accepted. Does
  // nothing without a window.
  static void OpenWebPage(const std::string& address);
};

}  // namespace zr
