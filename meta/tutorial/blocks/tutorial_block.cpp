/*
 * Drives a lesson from its start to its end and reports both to the saved progress and the
 * analytics. The abstract block holds the steps and fixes the order of the bookkeeping; the linear
 * block uses the hooks before Update and FixedUpdate to decide which step is current, so that a
 * new step gets its first update in the same call. _currentStepIndex names the step at work and
 * _launchStep the one to try next. Completion, failure and skip all pass through Stop, which
 * abandons the current step and calls the action given to SetOnComplete.
 */
#include "meta/tutorial/blocks/tutorial_block.h"

#include <ranges>
#include <utility>

#include "foundation/containers/lists.h"
#include "platform/core/log.h"
#include "race/session/flow/race_end_controller.h"

namespace zr {
namespace {

IDynamicTutorialSaveService& SavedLessons() { return IDynamicTutorialManager::Get().SaveService(); }
IDynamicTutorialAnalyticsService& LessonAnalytics() {
  return IDynamicTutorialManager::Get().AnalyticsService();
}

const RemoteSettings& SettingsOf(const IDynamicTutorialBlock& block) {
  return IDynamicTutorialManager::Get().RemoteSettingsService().GetRemoteSettings(block.Type());
}

}  // namespace

bool IDynamicTutorialBlock::IsComplete() const { return SavedLessons().IsComplete(Type()); }
bool IDynamicTutorialBlock::IsSkipped() const { return SavedLessons().IsSkipped(Type()); }
bool IDynamicTutorialBlock::IsHaveProgress() const { return SavedLessons().IsHaveProgress(Type()); }
bool IDynamicTutorialBlock::IsEnabled() const { return SettingsOf(*this).isEnabled; }
int IDynamicTutorialBlock::Priority() const { return SettingsOf(*this).priority; }

bool IDynamicTutorialBlock::IsVersionChanged() const {
  return !IsComplete() && SavedLessons().IsClientVersionChanged(Type());
}

bool IDynamicTutorialBlock::IsRequiredBlocksComplete() const {
  // An empty list of required blocks counts as fulfilled.
  return std::ranges::all_of(SettingsOf(*this).requiredCompleteBlocks,
                             [](DynamicTutorialBlockType type) { return SavedLessons().IsComplete(type); });
}

// --- every block ---

DynamicTutorialBlockAbstract::DynamicTutorialBlockAbstract(DynamicTutorialBlockType type,
                                                           DynamicTutorialSteps steps)
    : _tutorialSteps(std::move(steps)), _type(type) {
  for (const auto& step : _tutorialSteps) step->SetBlockType(type);
}

Ref<IDynamicTutorialStep> DynamicTutorialBlockAbstract::StepAt(int index) const {
  return At(_tutorialSteps, index).get();
}

bool DynamicTutorialBlockAbstract::CanCompleteFrom(int index) const {
  // Steps before the index no longer matter. While no step is current the index is noStep, -1, and
  // is raised to 0, so that all steps are asked.
  return std::ranges::all_of(_tutorialSteps | std::views::drop(std::max(index, 0)),
                             &IDynamicTutorialStep::CanComplete);
}

bool DynamicTutorialBlockAbstract::IsOver(bool skipOnClientVersionChanged) {
  // This skip happens inside a question: through it, CanRun() may write to the saved progress and
  // call the completion action. Testing IsSkipped() first keeps a skipped block from going through
  // it again.
  if (!IsSkipped() && skipOnClientVersionChanged && IsVersionChanged()) Skip();
  return IsComplete() || IsSkipped();
}

void DynamicTutorialBlockAbstract::StartBlock() {
  // Set before AfterActivateInternal, since the linear block's loop does nothing while the block
  // isn't running.
  _isRunning = true;
  SavedLessons().Start(_type);
  LessonAnalytics().OnBlockActivate(_type);
  AfterActivateInternal();
}

void DynamicTutorialBlockAbstract::Update() {
  // The hook may end the block or change the step, so both are looked at only afterwards.
  BeforeUpdateInternal();
  if (_isRunning && CurrentStep()) CurrentStep()->Update();
}

void DynamicTutorialBlockAbstract::FixedUpdate() {
  BeforeFixedUpdateInternal();
  if (_isRunning && CurrentStep()) CurrentStep()->FixedUpdate();
}

void DynamicTutorialBlockAbstract::Complete(bool success) {
  // The step has to hear of the failure before Stop abandons it.
  if (!success && CurrentStep()) CurrentStep()->Complete(false);
  // Recorded before Stop, whose completion action may ask whether this block is complete.
  SavedLessons().Complete(_type, success);
  Stop(success);
  LogInfo("TUTOR: Block complete: {0}", _type);
  LessonAnalytics().OnBlockComplete(_type, success);
  AfterCompleteInternal(success);
}

void DynamicTutorialBlockAbstract::Skip() {
  SavedLessons().Skip(_type);
  Stop(false);
  LessonAnalytics().OnBlockSkip(_type);
  AfterSkipInternal();
}

// The race settings are reset only if the block was running, so skipping one that never started,
// as IsOver() can, leaves them alone. The current step is abandoned after a success too, and
// before the action runs.
void DynamicTutorialBlockAbstract::Stop(bool success) {
  // What a lesson has set for its own race is not for the player's next one.
  if (std::exchange(_isRunning, false) && !success) RaceEndController::GetAdditionalRaceSettings().Reset();
  if (CurrentStep()) CurrentStep()->Abandon();
  if (_onComplete) _onComplete();
}

// --- linear blocks ---

void DynamicTutorialBlockLinear::AfterActivateInternal() {
  // From noStep this gives -1 + 1 = 0, the first step, which the call below tries to start at once
  // instead of on the next update.
  _launchStep = _currentStepIndex + 1;
  BeforeUpdate();
}

// Moves on for as long as steps are over at once:
// 1. A block that can no longer complete fails.
// 2. The next step starts when it can run or be skipped; until then the block waits.
// 3. After a finished step comes the next one, or the block's end.
void DynamicTutorialBlockLinear::BeforeUpdate() {
  while (IsRunning()) {
    // CanComplete() also asks the settings, so a lesson that is disabled while it runs fails here.
    if (!CanComplete()) return Complete(false);
    if (!CurrentStep() && LaunchStep()) Launch();
    // IsRunning() is asked again because launching a step may end the block. A step that was
    // skipped or finished at once falls through, and the loop goes on in the same call.
    if (!IsRunning() || !CurrentStep() || CurrentStep()->IsRunning()) return;
    if (CurrentStep() == LastStep()) return Complete(true);
    // After step 2 the current index becomes noStep and _launchStep becomes 3.
    _launchStep = std::exchange(_currentStepIndex, noStep) + 1;
  }
}

void DynamicTutorialBlockLinear::Launch() {
  IDynamicTutorialStep& step = *LaunchStep();
  // Both are asked before Activate(), which could change the answers. A step that allows both is
  // run, not skipped.
  const bool canSkip = step.CanSkip(), canRun = step.CanRun();
  if (!canSkip && !canRun) return;
  _currentStepIndex = std::exchange(_launchStep, noStep);
  LogInfo("TUTOR: BlockLinear.BeforeUpdate(). Current step: {0}", step.Uid());
  step.Activate(false);
  if (canRun) return;
  LogInfo("TUTOR: BlockLinear.BeforeUpdate(). Skip step: {0}", step.Uid());
  step.Skip();
}

int DynamicTutorialBlockLinearWithCheckPoint::ReturnStepIndex() const {
  // Searches from the back for a return step with saved progress: with return steps 1 and 3 and
  // progress only at 1, the result is 1. Index 0 is left out because it is the answer anyway.
  for (int index = int(_tutorialSteps.size()) - 1; index > 0; index--)
    if (StepAt(index)->IsReturnStep() && SavedLessons().IsHaveProgress(Type(), StepAt(index)->Uid()))
      return index;
  return 0;
}

void DynamicTutorialBlockLinearWithCheckPoint::AfterActivateInternal() {
  // Sets the current step without going through Launch(), since CanRunInternal() has already asked
  // this step whether it can run. The inherited loop brings the later ones.
  _currentStepIndex = ReturnStepIndex();
  LogInfo("TUTOR: BlockLinearWithCP.AfterActivateInternal(). Current step: {0}", CurrentStep()->Uid());
  // The argument is true only when the lesson resumes past its first step: index 3 gives true, 0
  // gives false.
  CurrentStep()->Activate(_currentStepIndex != 0);
}

}  // namespace zr
