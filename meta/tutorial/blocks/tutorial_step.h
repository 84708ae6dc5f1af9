#pragma once

#include <functional>
#include <string>

#include "meta/tutorial/blocks/tutorial_services.h"

namespace zr {

class BlockInitializationDescription;

// One instruction of a lesson.
class IDynamicTutorialStep : public Living {
 public:
  virtual const std::string& Uid() const = 0;  // unique within its block
  virtual bool CanRun() const = 0;
  virtual bool IsRunning() const = 0;
  virtual bool CanComplete() const = 0;   // false fails the block
  virtual bool IsReturnStep() const = 0;  // a block with check points resumes here
  virtual bool CanSkip() const = 0;       // when it can't run

  virtual void Activate(bool isReturn) = 0;
  virtual void Update() = 0;
  virtual void FixedUpdate() = 0;
  virtual void Complete(bool success) = 0;  // does nothing unless it is running
  virtual void Skip() = 0;

  // For its block: a step records its progress under the block that it belongs to. When that ends around the running
  // step, the step lets go of all that it holds, records nothing and runs no action.
  virtual void SetBlockType(DynamicTutorialBlockType block) = 0;
  virtual void Abandon() = 0;
};

// What is particular to one feature's step.
struct DynamicTutorialStepSpecification {
  struct BehaviourSpecification {
    using Condition = std::function<bool()>;
    using Action = std::function<void()>;

    Condition canRun{}, canComplete{};  // true when missing
    Condition canSkip{};                // false when missing
    Action onComplete{};                // also after a failure or a skip
    Action onForceComplete{};           // only stored
    Action onActivate{}, onUpdate{}, onFixedUpdate{};

    void Set(Condition run, Condition complete, Condition skip, Action completed, Action forced,
             Action activated, Action update, Action fixedUpdate) {
      *this = {run, complete, skip, completed, forced, activated, update, fixedUpdate};
    }
  };

  std::string uid;
  bool isReturnStep = false;
  BehaviourSpecification behaviour{};

  void CompleteStep(const BlockInitializationDescription& desc,
                    bool success) const;  // the step with this uid

  // The first item of exactly that class, or none.
  template <class T>
  static Ref<T> GetTutorialUIItem(DynamicTutorialBlockType block, std::string_view step) {
    const auto items = IDynamicTutorialManager::Get().UIItemService().GetItems<T>(block, step);
    return items.empty() ? Ref<T>() : items.front();
  }
};

// The life of every kind of step: it records its start and end, reports both, and runs the feature's actions.
class DynamicTutorialStepAbstract : public IDynamicTutorialStep {
 public:
  explicit DynamicTutorialStepAbstract(DynamicTutorialStepSpecification desc) : _desc(std::move(desc)) {}

  const std::string& Uid() const override { return _desc.uid; }
  bool CanRun() const override { return !_desc.behaviour.canRun || _desc.behaviour.canRun(); }
  bool IsRunning() const override { return _isRunning; }
  bool CanComplete() const override { return !_desc.behaviour.canComplete || _desc.behaviour.canComplete(); }
  bool IsReturnStep() const override { return _desc.isReturnStep; }
  bool CanSkip() const override { return _desc.behaviour.canSkip && _desc.behaviour.canSkip(); }
  bool IsSkipped() const { return _isSkipped; }
  bool IsFinished() const { return _isFinished; }
  DynamicTutorialBlockType BlockType() const { return _block; }

  void Activate(bool isReturn) override;
  void Update() override;
  void FixedUpdate() override;
  void Complete(bool success) override;
  void Skip() override;
  void SetBlockType(DynamicTutorialBlockType block) override { _block = block; }
  void Abandon() override;

 protected:
  virtual void ActivateInternal(bool /*isReturn*/) {}
  virtual void CompleteInternal() {}  // once after each activation, however the step ends
  virtual void UpdateInternal() {}
  virtual void FixedUpdateInternal() {}

 private:
  DynamicTutorialStepSpecification _desc;
  DynamicTutorialBlockType _block = DynamicTutorialBlockType::None;
  bool _isRunning = false, _isFinished = false, _isSkipped = false;
};

}  // namespace zr
