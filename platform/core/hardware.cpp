#include "platform/core/hardware.h"

#include <unistd.h>

#include <cstdio>
#include <fstream>

#include "platform/core/system_info.h"

namespace zr {
namespace {

int ProcessorMegahertz() {
  if (int kilohertz = 0; std::ifstream("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq") >> kilohertz)
    return kilohertz / 1000;
  std::ifstream info("/proc/cpuinfo");
  for (std::string line; std::getline(info, line);)
    if (int megahertz = 0; std::sscanf(line.c_str(), "cpu MHz : %d", &megahertz) == 1) return megahertz;
  return 0;
}

Hardware AskSystem() {
  const std::string machine = SystemInfo::DeviceModel();
  return {.processorType = machine.starts_with("armv7") ? "ARMv7" : machine,
          .processorFrequency = ProcessorMegahertz(),
          .processorCount = static_cast<int>(sysconf(_SC_NPROCESSORS_CONF)),
          .memoryMegabytes = SystemInfo::SystemMemoryMegabytes()};
}

}  // namespace

const Hardware& Hardware::Current() {
  static const Hardware hardware = AskSystem();
  return hardware;
}

}  // namespace zr
