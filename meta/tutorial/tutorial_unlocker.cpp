#include "meta/tutorial/tutorial_unlocker.h"

#include "meta/tutorial/tutorial_manager.h"
#include "schema/types/tutorial_calls.h"
#include "server/calls/race_calls.h"
#include "server/profile/profile.h"

namespace zr {

void TutorialUnlocker::SkipAll() {
  TutorialManager::InitActiveBlocks();
  TutorialManager::SkipAll();
}

void TutorialUnlocker::SkipBlocks(const std::vector<std::string>& blockIds) {
  if (blockIds.empty()) {
    LogError("TUTOR: TutorialUnlocker.SkipBlocks: blocks list is null or empty!");
    return;
  }
  TutorialManager::InitActiveBlocks();
  for (const std::string& id : blockIds) {
    if (auto type = ParseEnum<DynamicTutorialBlockType>(id))
      TutorialManager::SkipBlock(*type);
    else
      LogError("TUTOR: TutorialUnlocker.SkipBlock: can't parse blockName {0}!", id);
  }
  Profile::Instance()->SaveProfile();
  server::TutorialBlocksToSkipSendAcknowledge({.blockIds = blockIds})
      .OnResult([](const schema::TTutorialBlocksSkippedResponse& reply) {
        Profile::Server().tutorialBlockIdsToSkip = reply.tutorialBlockIdsToSkip;
      });
}

void TutorialUnlocker::ProcessPendingBlocks() {
  const std::vector<std::string> pending = Profile::Server().tutorialBlockIdsToSkip;
  if (!pending.empty()) SkipBlocks(pending);
}

bool TutorialUnlocker::IsUpgradeLessonComplete() const {
  return TutorialManager::IsCarUpgradeBlockCompleted();
}

}  // namespace zr
