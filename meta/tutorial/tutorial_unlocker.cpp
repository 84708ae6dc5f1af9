/*
 * Marks tutorial lessons as done without the player taking them. Block names reach SkipBlocks
 * directly or through ProcessPendingBlocks, which reads them from the server's profile; the blocks
 * are skipped in TutorialManager, the profile is saved and the server gets an acknowledgement.
 * FinishIfSkipped is a separate path that completes the whole tutorial and unlocks the features
 * while TutorialSkip is on.
 */
#include "meta/tutorial/tutorial_unlocker.h"

#include "foundation/dev/tutorial_skip.h"
#include "meta/features/features_locker.h"
#include "meta/tutorial/tutorial_manager.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/types/tutorial_calls.h"
#include "server/calls/race_calls.h"
#include "server/profile/profile.h"

namespace zr {

void TutorialUnlocker::FinishIfSkipped() {
  // The flag set below makes later calls return here, so the unlocking runs once per profile.
  if (!WorldState<TutorialSkip>().isOn || Profile::Client().tutorialComplete) return;
  Profile::Client().tutorialComplete = true;
  for (const EnumInfo::Member& feature : EnumOf<Feature>().Members())
    FeaturesLocker::UnlockFeatures(feature.value);
  IDynamicTutorialSaveService& progress = TutorialManager::Instance()->SaveService();
  for (const EnumInfo::Member& member : EnumOf<DynamicTutorialBlockType>().Members()) {
    const auto block = static_cast<DynamicTutorialBlockType>(member.value);
    if (block == DynamicTutorialBlockType::None) continue;
    progress.Start(block);
    progress.Complete(block, true);
  }
}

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
    // A name that doesn't parse is logged and passed over, and the rest are still skipped. The
    // acknowledgement carries the list as it came, such names included.
    if (auto type = ParseEnum<DynamicTutorialBlockType>(id))
      TutorialManager::SkipBlock(*type);
    else
      LogError("TUTOR: TutorialUnlocker.SkipBlock: can't parse blockName {0}!", id);
  }
  Profile::Instance()->SaveProfile();
  server::TutorialBlocksToSkipSendAcknowledge({.blockIds = blockIds})
      .OnResult([](const schema::TTutorialBlocksSkippedResponse& reply) {
        // The reply replaces the pending list, so the next ProcessPendingBlocks works from what
        // the server still asks for.
        Profile::Server().tutorialBlockIdsToSkip = *reply.tutorialBlockIdsToSkip;
      });
}

void TutorialUnlocker::ProcessPendingBlocks() {
  FinishIfSkipped();
  // A copy, because SkipBlocks takes a reference and its reply handler overwrites the profile's
  // list.
  const std::vector<std::string> pending = Profile::Server().tutorialBlockIdsToSkip;
  if (!pending.empty()) SkipBlocks(pending);
}

bool TutorialUnlocker::IsUpgradeLessonComplete() const {
  return TutorialManager::IsCarUpgradeBlockCompleted();
}

}  // namespace zr
