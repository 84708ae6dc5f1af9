#pragma once

#include "foundation/scenes/scene_name.h"
#include "foundation/upward.h"

namespace zr {

// A running season may replace a scene with a variant of its own.
class SeasonScenes {
 public:
  class Absent;
  virtual ~SeasonScenes() = default;

  virtual SceneName TrySwitchScene(SceneName scene) const = 0;
};

class SeasonScenes::Absent : public SeasonScenes {
  SceneName TrySwitchScene(SceneName scene) const override { return scene; }
};

}  // namespace zr
