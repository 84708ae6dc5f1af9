/*
 * Runs one tutorial step from activation to its end. Activate records the start and sets the step
 * running, and the updates call the feature's action before the subclass hook. Complete, Skip and
 * Abandon end a running step through CompleteInternal. The block type must be set before Activate,
 * since progress is stored under it.
 */
#include "meta/tutorial/blocks/tutorial_step.h"

#include <utility>

#include "meta/tutorial/blocks/tutorial_initializer.h"

namespace zr {

void DynamicTutorialStepSpecification::CompleteStep(const BlockInitializationDescription& desc,
                                                    bool success) const {
  // GetStep may find none, so desc must hold a step with this uid.
  desc.GetStep(uid)->Complete(success);
}

// An action may end its own step, so the hooks that follow one ask again whether the step runs.
void DynamicTutorialStepAbstract::Activate(bool isReturn) {
  IDynamicTutorialManager& manager = IDynamicTutorialManager::Get();
  manager.SaveService().Start(_block, Uid());
  _isRunning = true;
  manager.AnalyticsService().OnStepActivate(_block, Uid());
  if (_desc.behaviour.onActivate) _desc.behaviour.onActivate();
  if (_isRunning) ActivateInternal(isReturn);
}

void DynamicTutorialStepAbstract::Update() {
  if (_isRunning && _desc.behaviour.onUpdate) _desc.behaviour.onUpdate();
  if (_isRunning) UpdateInternal();
}

void DynamicTutorialStepAbstract::FixedUpdate() {
  if (_isRunning && _desc.behaviour.onFixedUpdate) _desc.behaviour.onFixedUpdate();
  if (_isRunning) FixedUpdateInternal();
}

void DynamicTutorialStepAbstract::Complete(bool success) {
  if (!_isRunning) return;
  IDynamicTutorialManager& manager = IDynamicTutorialManager::Get();
  manager.SaveService().Complete(_block, Uid(), success);
  // Cleared before the actions run, so an onComplete that calls Complete again returns at once and
  // CompleteInternal runs a single time.
  _isRunning = false;
  _isFinished = true;
  manager.AnalyticsService().OnStepComplete(_block, Uid(), success);
  if (_desc.behaviour.onComplete) _desc.behaviour.onComplete();
  CompleteInternal();
}

void DynamicTutorialStepAbstract::Skip() {
  // Set first so that onComplete can already see IsSkipped().
  _isSkipped = true;
  Complete(false);
}

void DynamicTutorialStepAbstract::Abandon() {
  if (std::exchange(_isRunning, false)) CompleteInternal();
}

}  // namespace zr
