#pragma once

#include <any>
#include <functional>
#include <string>
#include <string_view>

#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

// Opens a screen from anywhere: loads the scene that hosts it if need be, and builds the stack of screens that leads to
// it. Screens go by their class names.
class DeepLinkManager {
 public:
  // Dropped with an error while another request is under way.
  static void OpenScreenAndScene(std::string_view screen, std::any context = {}, bool forceLoadScene = false);
  static bool IsLoading();
  static bool CanOpen(std::string_view screen);  // it knows the way to that screen

  // Raised once, after the screen has been pushed; its listeners are then removed.
  static Notification<> onScreenLoaded;
};

// Opens the screen that a link to the game names, once for each link on this device: after the next synchronisation
// with the game server, when the tutorial is complete and the start-up scenes are over.
class AttributionDeepLinking : public Component {
 public:
  // What the attribution service tells about the link through which the game was installed or opened, as JSON.
  void ProcessConversionData(std::string_view conversionData);
  // For developers: hands the data of a link to the shop to `receive`, 2 seconds from now.
  void EmulateDeepLink(std::function<void(const std::string&)> receive);

 private:
  void SelectScreen(std::string_view screen);
  Routine _openScreen;
};

}  // namespace zr
