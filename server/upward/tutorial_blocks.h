#pragma once

#include <string>
#include <vector>

#include "foundation/upward.h"

namespace zr {

// The lessons that are taught in blocks, as the game server and the profile's migration steer them.
class TutorialBlocks {
 public:
  class Absent;
  virtual ~TutorialBlocks() = default;

  virtual void SkipAll() = 0;
  virtual void SkipBlocks(const std::vector<std::string>& blockIds) = 0;
  virtual void ProcessPendingBlocks() = 0;  // skips those that the profile's server half lists
  virtual bool IsUpgradeLessonComplete() const = 0;
};

class TutorialBlocks::Absent : public TutorialBlocks {
  void SkipAll() override {}
  void SkipBlocks(const std::vector<std::string>&) override {}
  void ProcessPendingBlocks() override {}
  bool IsUpgradeLessonComplete() const override { return false; }
};

}  // namespace zr
