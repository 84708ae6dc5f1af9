#pragma once

#include "server/upward/tutorial_blocks.h"

namespace zr {

// Skips lessons on behalf of the game server, which names them in a push or in the profile, and of the migration of
// old profiles.
class TutorialUnlocker : public Living, public TutorialBlocks {
 public:
  static void FinishIfSkipped();  // see TutorialSkip

  void SkipAll() override;
  void SkipBlocks(const std::vector<std::string>& blockIds) override;  // and tells the server that it has
  void ProcessPendingBlocks() override;
  bool IsUpgradeLessonComplete() const override;
};

}  // namespace zr
