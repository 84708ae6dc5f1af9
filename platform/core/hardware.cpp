/*
 * Collects what the system tells about the machine into one Hardware record. Hardware::Current
 * asks once, on its first call, and returns the same record from then on, so later changes to the
 * limits of the process don't show.
 */
#include "platform/core/hardware.h"

#include <sched.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <fstream>

#include "platform/core/system_info.h"

namespace zr {
namespace {

int ProcessorMegahertz() {
  if (int kilohertz = 0; std::ifstream("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq") >> kilohertz)
    return kilohertz / 1000;
  std::ifstream info("/proc/cpuinfo");
  // A space in the sscanf format matches any run of tabs and spaces, and %d stops at the point:
  // 2399.998 gives 2399.
  for (std::string line; std::getline(info, line);)
    if (int megahertz = 0; std::sscanf(line.c_str(), "cpu MHz : %d", &megahertz) == 1) return megahertz;
  return 0;
}

int UsableCores() {
  cpu_set_t allowed;
  const int cores = sched_getaffinity(0, sizeof allowed, &allowed) == 0
                        ? CPU_COUNT(&allowed)
                        : static_cast<int>(sysconf(_SC_NPROCESSORS_ONLN));
  // A container may have a share of the processor's time in place of cores. Without one, the newer file begins with a word, and
  // the older one holds -1.
  double share = 0, period = 0;  // microseconds
  if (!(std::ifstream("/sys/fs/cgroup/cpu.max") >> share >> period)) {
    std::ifstream("/sys/fs/cgroup/cpu/cpu.cfs_quota_us") >> share;
    std::ifstream("/sys/fs/cgroup/cpu/cpu.cfs_period_us") >> period;
  }
  if (share <= 0 || period <= 0) return cores;
  // A share of 150000 in a period of 100000 is 1.5 cores, rounded up to 2. The clamp keeps the
  // result from 1 to the cores that the process may run on.
  return static_cast<int>(std::ceil(std::clamp(share / period, 1.0, static_cast<double>(cores))));
}

Hardware AskSystem() {
  const std::string machine = SystemInfo::DeviceModel();
  return {.processorType = machine.starts_with("armv7") ? "ARMv7" : machine,
          .processorFrequency = ProcessorMegahertz(),
          .processorCount = static_cast<int>(sysconf(_SC_NPROCESSORS_CONF)),
          .memoryMegabytes = SystemInfo::SystemMemoryMegabytes(),
          .usableCores = UsableCores()};
}

}  // namespace

const Hardware& Hardware::Current() {
  static const Hardware hardware = AskSystem();
  return hardware;
}

}  // namespace zr
