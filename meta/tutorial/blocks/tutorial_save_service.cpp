/*
 * Reads and changes the player's tutorial records in the client profile. Each question looks its
 * record up afresh, so no state is kept here between calls. Changes go through ChangeBlockRecord,
 * which finds the record, edits it and saves. A block has to be started before its steps, and a
 * step before it can be completed, because only the two Start methods create records.
 */
#include "meta/tutorial/blocks/tutorial_save_service.h"

#include "platform/core/application.h"
#include "platform/core/log.h"
#include "schema/rows.h"
#include "schema/types/tutorial.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

using schema::TTutorialBlockProgress;
using schema::TTutorialStepProgress;

void SaveProgress() {
  if (Ref<Profile> profile = Profile::Instance()) profile->SaveProfile();
}

std::shared_ptr<TTutorialBlockProgress> BlockRecord(DynamicTutorialBlockType block) {
  auto& records = Profile::Client().tutorialProgress;
  // The profile may have no list yet. Even a question then stores an empty one and saves, so that
  // the search below has a list to read.
  if (!records.IsSet()) {
    records = std::vector<std::shared_ptr<TTutorialBlockProgress>>();
    SaveProgress();
  }
  // Records are keyed by the block's text, so changing that text would leave the saved ones
  // unfound.
  return FindRow(records, &TTutorialBlockProgress::blockName, ToText(block));
}

std::shared_ptr<TTutorialStepProgress> StepRecord(const TTutorialBlockProgress& block,
                                                  const std::string& id) {
  return FindRow(block.stepData, &TTutorialStepProgress::id, id);
}

template <class Change>
void ChangeBlockRecord(DynamicTutorialBlockType block, Change change) {
  const auto record = BlockRecord(block);
  if (!record) return LogError("Block progress missing: {0}", block);
  change(*record);
  SaveProgress();
}

}  // namespace

bool DynamicTutorialSaveService::IsHaveProgress(Block block) const { return BlockRecord(block) != nullptr; }

bool DynamicTutorialSaveService::IsHaveProgress(Block block, const std::string& stepId) const {
  const auto record = BlockRecord(block);
  return record && StepRecord(*record, stepId);
}

bool DynamicTutorialSaveService::IsSkipped(Block block) const {
  const auto record = BlockRecord(block);
  return record && record->isSkipped;
}

bool DynamicTutorialSaveService::IsComplete(Block block) const {
  const auto record = BlockRecord(block);
  return record && record->isComplete;
}

bool DynamicTutorialSaveService::IsClientVersionChanged(Block block) const {
  const auto record = BlockRecord(block);
  return record && *record->clientVersionOnStart != Application::version;
}

void DynamicTutorialSaveService::Start(Block block) {
  // The new record isn't saved here; ChangeBlockRecord below finds it and saves once for both
  // changes.
  if (!BlockRecord(block)) {
    auto record = std::make_shared<TTutorialBlockProgress>();
    record->blockName = ToText(block);
    record->isComplete = false;
    record->stepData.Edit().clear();
    Profile::Client().tutorialProgress.Edit().push_back(record);
  }
  // A restart lifts an earlier skip and takes the current version, but leaves isComplete and the
  // step records as they were.
  ChangeBlockRecord(block, [](TTutorialBlockProgress& record) {
    record.clientVersionOnStart = std::string(Application::version);
    record.isSkipped = false;
    record.startCount.Edit()++;
  });
}

void DynamicTutorialSaveService::Start(Block block, const std::string& stepId) {
  ChangeBlockRecord(block, [&](TTutorialBlockProgress& record) {
    auto step = StepRecord(record, stepId);
    // The list and step share the new record, so the lines below fill in the stored one.
    if (!step) step = record.stepData.Edit().emplace_back(std::make_shared<TTutorialStepProgress>());
    step->id = stepId;
    // A step that was finished in an earlier run counts as incomplete again.
    step->isComplete = false;
    step->startCount.Edit()++;
  });
}

void DynamicTutorialSaveService::Complete(Block block, bool success) {
  ChangeBlockRecord(block, [&](TTutorialBlockProgress& record) { record.isComplete = success; });
}

void DynamicTutorialSaveService::Complete(Block block, const std::string& stepId, bool success) {
  ChangeBlockRecord(block, [&](TTutorialBlockProgress& record) {
    if (const auto step = StepRecord(record, stepId))
      step->isComplete = success;
    else
      LogError("Step progress missing: {0}", stepId);
  });
}

// Clears isComplete too, so a block that was completed and then skipped answers as skipped alone,
// until Start lifts the skip.
void DynamicTutorialSaveService::Skip(Block block) {
  ChangeBlockRecord(block, [](TTutorialBlockProgress& record) {
    record.isSkipped = true;
    record.isComplete = false;
  });
}

}  // namespace zr
