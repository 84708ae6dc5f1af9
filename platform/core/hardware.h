#pragma once

#include <string>

namespace zr {

// How strong the machine is, as a record that tests can make up. What the system doesn't tell is 0 or empty.
struct Hardware {
#ifdef __ANDROID__
  static constexpr bool isAndroid = true;
#else
  static constexpr bool isAndroid = false;
#endif

  static const Hardware& Current();

  std::string processorType;   // "ARMv7", "aarch64", "x86_64"
  int processorFrequency = 0;  // megahertz
  int processorCount = 0;
  int memoryMegabytes = 0;
  int usableCores = 0;  // by this process, which may be held to some of them
};

}  // namespace zr
