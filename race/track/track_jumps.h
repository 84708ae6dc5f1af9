#pragma once

#include "platform/object.h"

namespace zr {

// Lets cars take off from the ramps of a track: a jump volume on the upper end of each. Stands on the Road's object.
class TrackJumps : public Component {
 public:
  float minSpeedKmph = 60, maxSpeedKmph = 260;  // that a launch is held to
  float pitch = 9;                              // of a launch, degrees

  void OnCreated() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
