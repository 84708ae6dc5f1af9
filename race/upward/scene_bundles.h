#pragma once

#include <string>

#include "foundation/upward.h"
#include "platform/scene/routine.h"

namespace zr {

// The content of a scene that is loaded apart from it, in the quality that the device can show.
class SceneBundles {
 public:
  class Absent;
  virtual ~SceneBundles() = default;

  virtual Routine LoadSceneBundlesAsync(std::string scene) = 0;
};

class SceneBundles::Absent : public SceneBundles {
  Routine LoadSceneBundlesAsync(std::string) override { co_return; }
};

}  // namespace zr
