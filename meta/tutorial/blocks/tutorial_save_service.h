#pragma once

#include <string>

#include "meta/tutorial/tutorial_block_type.h"

namespace zr {

// What the player has done of the lessons: a record for each block that was ever started, with the records of its steps.
// Questions about a block without a record answer false; changes to one log an error.
class IDynamicTutorialSaveService {
 public:
  using Block = DynamicTutorialBlockType;
  virtual ~IDynamicTutorialSaveService() = default;

  virtual bool IsHaveProgress(Block block) const = 0;
  virtual bool IsHaveProgress(Block block, const std::string& stepId) const = 0;
  virtual bool IsSkipped(Block block) const = 0;
  virtual bool IsComplete(Block block) const = 0;
  virtual bool IsCompleteOrSkipped(Block block) const = 0;
  virtual bool IsClientVersionChanged(Block block) const = 0;  // since the block's last start

  virtual void Start(Block block) = 0;  // makes the record
  virtual void Start(Block block, const std::string& stepId) = 0;
  virtual void Complete(Block block, bool success) = 0;
  virtual void Complete(Block block, const std::string& stepId, bool success) = 0;
  virtual void Skip(Block block) = 0;
  virtual void Clear(Block block) = 0;
};

// Keeps the records in the client half of the profile, and saves it after every change.
class DynamicTutorialSaveService : public IDynamicTutorialSaveService {
 public:
  bool IsHaveProgress(Block block) const override;
  bool IsHaveProgress(Block block, const std::string& stepId) const override;
  bool IsSkipped(Block block) const override;
  bool IsComplete(Block block) const override;
  bool IsCompleteOrSkipped(Block block) const override { return IsComplete(block) || IsSkipped(block); }
  bool IsClientVersionChanged(Block block) const override;

  void Start(Block block) override;
  void Start(Block block, const std::string& stepId) override;
  void Complete(Block block, bool success) override;
  void Complete(Block block, const std::string& stepId, bool success) override;
  void Skip(Block block) override;
  void Clear(Block) override {}  // records are never removed
};

}  // namespace zr
