#pragma once

#include "race/track/track_objects.h"

namespace zr {

// Makes the score gates of the track file, numbers them for the network and links them for combos. A gate continues the
// combo of the gates that come right before it along the road, on whichever branch.
class GateChain : public TrackObjects {
 protected:
  void Connect(const Track& track, const std::vector<Placed>& objects) override;
};

}  // namespace zr
