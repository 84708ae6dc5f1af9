#pragma once

#include <memory>
#include <string>
#include <vector>

#include "meta/tutorial/blocks/tutorial_block.h"

namespace zr {

// One block under construction. It lives as long as its block is held, so the actions of its steps may keep a plain
// reference to it; a shared pointer there would be a cycle.
class BlockInitializationDescription {
 public:
  struct StepInitializationDescription {
    std::shared_ptr<IDynamicTutorialStep> step;
    std::vector<std::string> optionalUIIds;
  };
  std::vector<StepInitializationDescription> stepsDescription;
  std::unique_ptr<IDynamicTutorialBlock> block;  // assigned last

  void AddStep(std::shared_ptr<IDynamicTutorialStep> step, std::vector<std::string> optionalUIIds = {});
  DynamicTutorialSteps Steps() const;
  Ref<IDynamicTutorialStep> GetStep(std::string_view id) const;  // may be none
};

using BlockInitializationList = std::vector<std::shared_ptr<BlockInitializationDescription>>;
using DynamicTutorialBlocks = std::vector<std::shared_ptr<IDynamicTutorialBlock>>;

// Builds new blocks of all lessons, which the screens' layer describes. Building has no side effects.
class DynamicTutorialInitializer {
 public:
  static IDynamicTutorialManager& Manager() { return IDynamicTutorialManager::Get(); }
  static DynamicTutorialBlocks CreateBlocks();
  // Empty, with an error, when a block is broken or described twice.
  static BlockInitializationList GetInitializationDataInternal();

  static DynamicTutorialBlocks Enabled(DynamicTutorialBlocks blocks);
  static DynamicTutorialBlocks InComplete(DynamicTutorialBlocks blocks);
  static DynamicTutorialBlocks NotSkipped(DynamicTutorialBlocks blocks);
};

}  // namespace zr
