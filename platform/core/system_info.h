#pragma once

#include <string>

namespace zr {

// What the machine tells about itself. A text that can't be found out is empty.
struct SystemInfo {
  static std::string PlatformName();     // "Linux"
  static std::string OperatingSystem();  // its name and version
  static std::string DeviceModel();      // the kind of processor, on a machine that has no model name
  static int SystemMemoryMegabytes();
  static std::string Locale();  // "de_DE.UTF-8"; empty when the player has chosen none
  static std::string Region();  // its country, as two capitals
  // A network other than the machine's own loopback is up. Whether the internet can be reached is not tried.
  static bool IsNetworkReachable();
};

}  // namespace zr
