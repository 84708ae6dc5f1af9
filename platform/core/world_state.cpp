#include "platform/core/world_state.h"

#include <vector>

namespace zr::detail {
namespace {

std::vector<void (*)()>& WorldStateEnds() {
  static std::vector<void (*)()> ends;
  return ends;
}

}  // namespace

void AtWorldEnd(void (*end)()) { WorldStateEnds().push_back(end); }

// The newest state goes first. A destructor may bring another state into being, which then ends here as well.
void EndWorldStates() {
  auto& ends = WorldStateEnds();
  while (!ends.empty()) {
    const auto end = ends.back();
    ends.pop_back();
    end();
  }
}

}  // namespace zr::detail
