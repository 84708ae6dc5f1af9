#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "meta/tutorial/blocks/tutorial_step.h"

namespace zr {

using DynamicTutorialSteps = std::vector<std::shared_ptr<IDynamicTutorialStep>>;

// One feature's lesson. A block object runs once; the next time that its lesson may run, a new one is built.
class IDynamicTutorialBlock {
 public:
  virtual ~IDynamicTutorialBlock() = default;

  virtual DynamicTutorialBlockType Type() const = 0;
  virtual bool CanRun() = 0;  // may skip a block that was begun in another version of the program
  virtual bool IsRunning() const = 0;
  virtual bool CanComplete() const = 0;
  virtual void Update() = 0;
  virtual void FixedUpdate() = 0;
  virtual void Activate() = 0;
  virtual void Complete(bool success) = 0;
  virtual void Skip() = 0;
  virtual void SetOnComplete(std::function<void()> action) = 0;  // also runs after a failure or a skip
  virtual Ref<IDynamicTutorialStep> CurrentStep() const = 0;

  // --- from the saved progress and the configuration ---
  bool IsComplete() const;
  bool IsSkipped() const;
  bool IsHaveProgress() const;
  bool IsVersionChanged() const;
  bool IsEnabled() const;
  int Priority() const;
  bool IsRequiredBlocksComplete() const;  // a skipped one doesn't count
};

// Records a block's start and end, and drives its current step.
class DynamicTutorialBlockAbstract : public IDynamicTutorialBlock {
 public:
  DynamicTutorialBlockAbstract(DynamicTutorialBlockType type, DynamicTutorialSteps steps);

  DynamicTutorialBlockType Type() const override { return _type; }
  bool CanRun() override { return IsEnabled() && !IsComplete() && CanRunInternal(); }
  bool IsRunning() const override { return _isRunning; }
  bool CanComplete() const override { return IsEnabled() && !IsComplete() && CanCompleteInternal(); }
  void Update() override;
  void FixedUpdate() override;
  void Activate() override { StartBlock(); }
  void StartBlock();
  void Complete(bool success) override;
  void Skip() override;
  void SetOnComplete(std::function<void()> action) override { _onComplete = std::move(action); }
  Ref<IDynamicTutorialStep> CurrentStep() const override { return StepAt(_currentStepIndex); }

 protected:
  static constexpr int noStep = -1;

  virtual void BeforeUpdateInternal() {}
  virtual void BeforeFixedUpdateInternal() {}
  virtual void AfterActivateInternal() {}
  virtual void AfterCompleteInternal(bool /*success*/) {}
  virtual void AfterSkipInternal() {}
  virtual bool CanRunInternal() = 0;
  virtual bool CanCompleteInternal() const = 0;

  Ref<IDynamicTutorialStep> StepAt(int index) const;  // none out of range
  bool CanCompleteFrom(int index) const;
  bool IsOver(bool skipOnClientVersionChanged);  // complete or skipped, if need be by this call

  DynamicTutorialSteps _tutorialSteps;
  int _currentStepIndex = noStep;

 private:
  void Stop(bool success);

  DynamicTutorialBlockType _type;
  std::function<void()> _onComplete;
  bool _isRunning = false;
};

// Runs its steps one after the other, and only once: an interrupted lesson doesn't come back.
class DynamicTutorialBlockLinear : public DynamicTutorialBlockAbstract {
 public:
  using DynamicTutorialBlockAbstract::DynamicTutorialBlockAbstract;

 protected:
  void BeforeUpdateInternal() override { BeforeUpdate(); }
  void BeforeFixedUpdateInternal() override { BeforeUpdate(); }
  void AfterActivateInternal() override;
  bool CanRunInternal() override { return !IsHaveProgress() && CanBegin(); }
  bool CanCompleteInternal() const override { return CanCompleteFrom(_currentStepIndex); }

  bool CanBegin() const { return StepAt(0)->CanRun() || StepAt(0)->CanSkip(); }
  Ref<IDynamicTutorialStep> LaunchStep() const { return StepAt(_launchStep); }
  Ref<IDynamicTutorialStep> NextStep() const { return StepAt(_currentStepIndex + 1); }
  Ref<IDynamicTutorialStep> LastStep() const { return _tutorialSteps.back().get(); }

  int _launchStep = 0;  // the index of the step to activate next

 private:
  void BeforeUpdate();
  void Launch();
};

// Resumes at the last return step that the player has reached.
class DynamicTutorialBlockLinearWithCheckPoint : public DynamicTutorialBlockLinear {
 public:
  DynamicTutorialBlockLinearWithCheckPoint(DynamicTutorialBlockType type, DynamicTutorialSteps steps,
                                           bool skipOnClientVersionChanged = false)
      : DynamicTutorialBlockLinear(type, std::move(steps)),
        _skipOnClientVersionChanged(skipOnClientVersionChanged) {}

  int ReturnStepIndex() const;  // 0 before the first check point
  Ref<IDynamicTutorialStep> ReturnStep() const { return StepAt(ReturnStepIndex()); }

 private:
  void AfterActivateInternal() override;
  bool CanRunInternal() override { return !IsOver(_skipOnClientVersionChanged) && ReturnStep()->CanRun(); }
  bool CanCompleteInternal() const override { return CanCompleteFrom(ReturnStepIndex()); }

  bool _skipOnClientVersionChanged;
};

// Starts over from its first step after an interruption.
class DynamicTutorialBlockLinearWithRestart : public DynamicTutorialBlockLinear {
 public:
  DynamicTutorialBlockLinearWithRestart(DynamicTutorialBlockType type, DynamicTutorialSteps steps,
                                        bool skipOnClientVersionChanged = false)
      : DynamicTutorialBlockLinear(type, std::move(steps)),
        _skipOnClientVersionChanged(skipOnClientVersionChanged) {}

 private:
  bool CanRunInternal() override { return !IsOver(_skipOnClientVersionChanged) && CanBegin(); }

  bool _skipOnClientVersionChanged;
};

}  // namespace zr
