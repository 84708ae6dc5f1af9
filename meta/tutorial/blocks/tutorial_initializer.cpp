/*
 * Turns the lesson descriptions supplied by TutorialLessons into a list of tutorial blocks.
 * CreateBlocks takes the list that GetInitializationDataInternal has checked and hands out one
 * shared pointer for each description. The three filters take a list by value and return what
 * remains of it, so they can be chained in any order.
 */
#include "meta/tutorial/blocks/tutorial_initializer.h"

#include "foundation/containers/lists.h"
#include "meta/upward/tutorial_lessons.h"
#include "platform/core/log.h"

namespace zr {

void BlockInitializationDescription::AddStep(std::shared_ptr<IDynamicTutorialStep> step,
                                             std::vector<std::string> optionalUIIds) {
  stepsDescription.push_back({std::move(step), std::move(optionalUIIds)});
}

DynamicTutorialSteps BlockInitializationDescription::Steps() const {
  DynamicTutorialSteps steps;
  for (const StepInitializationDescription& entry : stepsDescription) steps.push_back(entry.step);
  return steps;
}

// Takes the first step with this id. Steps are dereferenced without a check, so AddStep must be
// given a real one.
Ref<IDynamicTutorialStep> BlockInitializationDescription::GetStep(std::string_view id) const {
  for (const StepInitializationDescription& entry : stepsDescription)
    if (entry.step->Uid() == id) return entry.step.get();
  return {};
}

BlockInitializationList DynamicTutorialInitializer::GetInitializationDataInternal() {
  BlockInitializationList list = Upward<TutorialLessons>::Get().GetInitializationLists();
  std::vector<DynamicTutorialBlockType> types;
  for (const auto& desc : list) {
    // The block pointer is tested first because Type() needs it.
    if (!desc->block || desc->stepsDescription.empty() ||
        desc->block->Type() == DynamicTutorialBlockType::None) {
      LogError("Block Initialization error");
      return {};
    }
    // One bad entry discards the whole list: of three lessons, two sharing a type leave none, not
    // one.
    if (!AddOnce(types, desc->block->Type())) {
      LogError("Block duplicates found");
      return {};
    }
  }
  return list;
}

// A caller that holds one block keeps that block's steps alive too, even after the list is gone.
DynamicTutorialBlocks DynamicTutorialInitializer::CreateBlocks() {
  DynamicTutorialBlocks blocks;
  // Each pointer shares the ownership of the block's description.
  for (const auto& desc : GetInitializationDataInternal()) blocks.emplace_back(desc, desc->block.get());
  return blocks;
}

DynamicTutorialBlocks DynamicTutorialInitializer::Enabled(DynamicTutorialBlocks blocks) {
  std::erase_if(blocks, [](const auto& block) { return !block->IsEnabled(); });
  return blocks;
}

DynamicTutorialBlocks DynamicTutorialInitializer::InComplete(DynamicTutorialBlocks blocks) {
  std::erase_if(blocks, [](const auto& block) { return block->IsComplete(); });
  return blocks;
}

DynamicTutorialBlocks DynamicTutorialInitializer::NotSkipped(DynamicTutorialBlocks blocks) {
  std::erase_if(blocks, [](const auto& block) { return block->IsSkipped(); });
  return blocks;
}

}  // namespace zr
