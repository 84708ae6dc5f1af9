#pragma once

#include "platform/scene/object.h"

namespace zr {

// Makes what a track file only describes, below its own object when a race scene loads: the road with kerbs, walls and
// ramps, as they are seen and as cars feel them, and the painted finish line. Stands on the Road's object.
class TrackScenery : public Component {
 public:
  void OnCreated() override;
  void OnStarted() override;  // on a race server it keeps only what is solid
};

}  // namespace zr
