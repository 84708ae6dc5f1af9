/*
 * Numbers the placed gates and gives each the nearest gates before it, going back over the
 * branches of the road until it finds some.
 */
#include "race/session/gates/gate_chain.h"

#include <limits>

#include "foundation/containers/lists.h"
#include "race/session/gates/gate_score.h"
#include "race/track/track.h"

namespace zr {

void GateChain::Connect(const Track& track, const std::vector<Placed>& objects) {
  constexpr float wholeSegment = std::numeric_limits<float>::max();
  for (int id = 0; const Placed& placed : objects) {
    GateScore& gate = *placed.object->Get<GateScore>();
    // Numbers start at 1 and follow the order of the objects, so programs that exchange them need
    // the same order.
    gate.SetId(++id);
    // The stretches still to search, each a segment up to a distance. One without gates leads on to those before it.
    std::vector<std::pair<std::string, float>> stretches{{placed.segment, placed.distance}};
    // Runs by index and copies the entry, because the list grows inside the loop. Each stretch is
    // added once, so a closed track ends the search too.
    for (size_t i = 0; i < stretches.size(); ++i) {
      const auto [segment, end] = stretches[i];
      float last = -1;
      for (const Placed& other : objects)
        if (other.segment == segment && other.distance < end) last = std::max(last, other.distance);
      for (const Placed& other : objects)
        if (other.segment == segment && other.distance == last)
          gate.prevGates.push_back(other.object->Get<GateScore>());
      // Still -1 means that no gate was found here, so the segments leading into this one come
      // next.
      if (last >= 0) continue;
      for (const Track::Segment& before : track.segments)
        if (Contains(before.next, segment)) AddOnce(stretches, {before.name, wholeSegment});
    }
  }
}

template struct Registered<GateChain>;

}  // namespace zr
