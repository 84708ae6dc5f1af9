#pragma once

#include <memory>
#include <string>
#include <vector>

#include "meta/tutorial/tutorial_block_type.h"
#include "platform/content/resources.h"

namespace zr {

// How the steps of the lessons are named and numbered in the onboarding events.
class DynamicTutorialAnalyticsData : public Asset {
 public:
  struct AnalyticsData {
    std::string onboardingCategory = "None", name = "None";
    int id = -1, uid = -1;

    static AnalyticsData Default() { return {}; }
    std::string ToString() const;
    static void Describe(FieldTable& table);
  };
  struct DataWithSearchKeys {
    DynamicTutorialBlockType block = DynamicTutorialBlockType::None;
    std::string step;  // empty in the row of the block itself
    AnalyticsData data;
    static void Describe(FieldTable& table);
  };
  std::vector<DataWithSearchKeys> data;

  AnalyticsData Get(DynamicTutorialBlockType block, const std::string& stepId = {}) const;  // or the default
  static void Describe(FieldTable& table);
};

// A list of the blocks' steps for tools. The running game doesn't read it.
class DynamicTutorialLocalData : public Asset {
 public:
  struct StepData {
    std::string step;
    bool isCheckpoint = false;
    std::vector<std::string> optionalUIIds;
    static void Describe(FieldTable& table);
  };
  struct LocalBlockData {
    DynamicTutorialBlockType block = DynamicTutorialBlockType::None;
    std::vector<StepData> steps;
    static void Describe(FieldTable& table);
  };
  std::vector<LocalBlockData> blockData;

  static void Describe(FieldTable& table);
};

class IDynamicTutorialAnalyticsService {
 public:
  using Block = DynamicTutorialBlockType;
  virtual ~IDynamicTutorialAnalyticsService() = default;
  virtual void OnBlockActivate(Block block) = 0;
  virtual void OnBlockComplete(Block block, bool success) = 0;
  virtual void OnBlockSkip(Block block) = 0;
  virtual void OnStepActivate(Block block, const std::string& uid) = 0;
  virtual void OnStepComplete(Block block, const std::string& uid, bool success) = 0;
};

// Reports blocks to the first-run funnel, and steps as onboarding events.
class DynamicTutorialAnalyticsService : public IDynamicTutorialAnalyticsService {
 public:
  explicit DynamicTutorialAnalyticsService(std::shared_ptr<DynamicTutorialAnalyticsData> storage)
      : _analyticsDataStorage(std::move(storage)) {}

  void OnBlockActivate(Block block) override;
  void OnBlockComplete(Block block, bool success) override;
  void OnBlockSkip(Block) override {}
  void OnStepActivate(Block block, const std::string& uid) override;
  void OnStepComplete(Block block, const std::string& uid, bool success) override;

 private:
  std::shared_ptr<DynamicTutorialAnalyticsData> _analyticsDataStorage;
};

}  // namespace zr
