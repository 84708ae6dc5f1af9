/*
 * Compares the interfaces that the program asks with those offered. Asking is registered once per
 * process by static initializers, offering is noted per world, and UnansweredInterfaces reports
 * the difference.
 */
#include "foundation/upward.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <set>
#include <stdexcept>
#include <typeindex>

#include "platform/core/world_state.h"

namespace zr {
namespace {

// A local static exists from the first call on, whatever the order in which static initializers
// run.
std::vector<std::type_index>& AskedInterfaces() {
  static std::vector<std::type_index> asked;  // filled before main begins
  return asked;
}

struct OfferedInterfaces : std::set<std::type_index> {};

std::string InterfaceName(std::type_index interface) {
  const std::unique_ptr<char, decltype(&std::free)> demangled(
      abi::__cxa_demangle(interface.name(), nullptr, nullptr, nullptr), &std::free);
  const std::string name = demangled.get();
  // "zr::AgeGate" becomes "AgeGate". Without a colon, npos + 1 is 0 and the whole name stays.
  return name.substr(name.rfind(':') + 1);
}

}  // namespace

bool detail::RegisterUpward(const std::type_info& interface) {
  AskedInterfaces().push_back(interface);
  return true;
}

void detail::NoteUpwardOffer(const std::type_info& interface, bool hasOtherProvider) {
  // Thrown before anything is noted, so the first provider stays in place.
  if (hasOtherProvider) throw std::logic_error(InterfaceName(interface) + " has a provider already");
  WorldState<OfferedInterfaces>().insert(interface);
}

std::vector<std::string> UnansweredInterfaces() {
  std::vector<std::string> names;
  for (std::type_index interface : AskedInterfaces())
    if (!WorldState<OfferedInterfaces>().contains(interface)) names.push_back(InterfaceName(interface));
  std::ranges::sort(names);
  return names;
}

}  // namespace zr
