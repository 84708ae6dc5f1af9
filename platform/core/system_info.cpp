/*
 * Answers questions about the machine from uname, sysconf, the locale variables and the list of
 * network interfaces.
 */
#include "platform/core/system_info.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>

namespace zr {

namespace {

utsname SystemNames() {
  // Zeroed first, so that the names read as empty texts if uname fails.
  utsname names{};
  uname(&names);
  return names;
}

}  // namespace

std::string SystemInfo::PlatformName() { return SystemNames().sysname; }
std::string SystemInfo::OperatingSystem() { return PlatformName() + " " + SystemNames().release; }
std::string SystemInfo::DeviceModel() { return SystemNames().machine; }

int SystemInfo::SystemMemoryMegabytes() {
  // Widened before the multiplication: 4,194,304 pages of 4,096 bytes are 17,179,869,184 bytes,
  // too many for 32 bits, and give 16,384.
  return static_cast<int>(static_cast<int64_t>(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) /
                          (1024 * 1024));
}

std::string SystemInfo::Locale() {
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(variable);
    if (!value || !*value) continue;
    const std::string name = value;
    // The first variable that is set and not empty decides: LC_ALL=C gives an empty text even when
    // LANG names a language.
    return name == "C" || name.starts_with("C.") || name == "POSIX" ? "" : name;
  }
  return {};
}

std::string SystemInfo::Region() {
  const std::string locale = Locale();
  const size_t beforeRegion = locale.find('_');
  return beforeRegion == std::string::npos ? "" : locale.substr(beforeRegion + 1, 2);
}

bool SystemInfo::IsNetworkReachable() {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return false;
  bool found = false;
  for (const ifaddrs* entry = all; entry; entry = entry->ifa_next)
    found |= (entry->ifa_flags & IFF_RUNNING) && !(entry->ifa_flags & IFF_LOOPBACK);
  freeifaddrs(all);
  return found;
}

}  // namespace zr
