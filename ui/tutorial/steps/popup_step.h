#pragma once

#include <memory>

#include "meta/tutorial/blocks/tutorial_step.h"

namespace zr {

// The base of the steps that show the tutorial's popup and switch their items.
//
// An item registers when its object is first shown, which can be after the step began, so the step keeps looking for
// more. The popup takes all taps but those on the items. A step that has offered nothing to tap for some seconds therefore
// fails its lesson, rather than lock the player out.
class DynamicTutorialStepWithPopup : public DynamicTutorialStepAbstract {
 public:
  explicit DynamicTutorialStepWithPopup(DynamicTutorialStepSpecification spec)
      : DynamicTutorialStepAbstract(std::move(spec)) {}
  DynamicTutorialStepWithPopup(std::string uid, bool isReturnStep)
      : DynamicTutorialStepAbstract({std::move(uid), isReturnStep}) {}

  bool CanRun() const override;  // not over a screen that is still arriving

 protected:
  void ActivateInternal(bool isReturn) override;
  void UpdateInternal() override;
  void CompleteInternal() override { HideUI(); }

  virtual void ShowUI();
  virtual void OnItemShown(IDynamicTutorialUIItem&) {}
  virtual void HidePopup();
  void HideUI();  // does nothing unless it is shown

  // The owner for subscriptions that end with the instruction.
  const Living* Listener() const { return _listener.get(); }
  // If the item is a tap zone. `kind` names the step's class in the log.
  void ListenForTap(IDynamicTutorialUIItem& item, const char* kind, std::function<void()> onTap);

 private:
  void ShowNewItems();
  void FailWithoutTarget();

  DynamicTutorialUIItems _uiItems;
  std::unique_ptr<Living> _listener;  // exists while the instruction is shown
  float _secondsWithoutTarget = 0;    // real time
};

}  // namespace zr
