#pragma once

#include <string>
#include <string_view>

#include "platform/notification.h"

namespace zr {

// The program as its device and its servers see it.
struct Application {
  static constexpr std::string_view version = "1.20.0";  // profiles and caches remember it

  // The player has switched to another program, or come back. Raised between two frames.
  static inline Notification<bool> onFocusChanged;

  static inline bool quitRequested = false;       // ends the program after the current frame
  static void CopyText(const std::string& text);  // to the clipboard; nothing happens without a window
};

}  // namespace zr
