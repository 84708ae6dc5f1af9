// How the scripted tutorial queues its steps and runs them one at a time.

#include <algorithm>
#include <utility>

#include "meta/tutorial/scripted/tutorial_step_base.h"
#include "meta/tutorial/tutorial_processor.h"
#include "platform/core/log.h"
#include "platform/core/time.h"

namespace zr {

void TutorialProcessor::RegisterTutorialStep(TutorialStepBase& step) {
  if (IsTutorialEnabledAndStepNotComplete(step.StepName())) {
    // References to destroyed steps have to go before the sort, which dereferences each entry to
    // read its name.
    std::erase(_waitedSteps, nullptr);
    _waitedSteps.emplace_back(step);
    // Check starts the first step that is ready, so this order is the priority: the lower enum
    // value goes first, and steps with equal names keep the order in which they registered.
    std::ranges::stable_sort(_waitedSteps, {}, [](const auto& waiting) { return waiting->StepName(); });
  }
  // Switched off even if it wasn't queued, so a step that is already complete stays hidden. Start
  // switches a queued one on again.
  step.Object().SetActive(false);
}

void TutorialProcessor::UnRegisterTutorialStep(TutorialStepBase& step) {
  // Compares addresses, so another waiting step with the same name stays in the queue. Dead
  // references are swept out on the way.
  std::erase_if(_waitedSteps, [&](const auto& waiting) { return !waiting || waiting.Get() == &step; });
}

void TutorialProcessor::RegisterUIAccentComponent(TutorialStepName step,
                                                  TutorialUIAccentComponent& component) {
  // A later highlight for the same step replaces the earlier one.
  if (EnableTutorial()) _tutorialUIAccentComponentByStepName[step] = component;
  component.SetShown(false);
}

void TutorialProcessor::UnRegisterUIAccentComponent(TutorialStepName step) {
  _tutorialUIAccentComponentByStepName.erase(step);
}

Ref<TutorialUIAccentComponent> TutorialProcessor::HighlightOf(TutorialStepName step) const {
  const auto found = _tutorialUIAccentComponentByStepName.find(step);
  return found == _tutorialUIAccentComponentByStepName.end() ? nullptr : found->second;
}

TutorialStepName TutorialProcessor::CurrentStep() const {
  return _processedStep ? _processedStep->StepName() : TutorialStepName::None;
}

void TutorialProcessor::OnFrame() {
  // The intro race runs without a league manager; elsewhere the queue stands still until there is
  // one.
  if (!EnableTutorial() || (!IsIntroRace() && !Utils::IsLeagueManagerExists())) return;
  if (_processedStep) _processedStep->UpdateTutorial(Time::RealDelta());
  // Tested again because the update above may itself have dropped the step, for instance through
  // ResetStepQueue.
  if (_processedStep) {
    if (!_processedStep->IsComplete()) return;
    // The highlight is hidden before the release, since CurrentStep answers None afterwards and
    // the highlight could no longer be found.
    if (const Ref<TutorialUIAccentComponent> highlight = HighlightOf(CurrentStep()))
      highlight->SetShown(false);
    ReleaseProcessedStep();
  }
  // Reached when no step runs, or in the very frame in which one has finished, so the next can
  // start without a gap. It gets its first update a frame later.
  Check();
}

void TutorialProcessor::Check() {
  const auto isComplete = [this](TutorialStepName step) { return IsStepComplete(step); };
  for (const Ref<TutorialStepBase>& step : _waitedSteps) {
    if (!step || step->doNotStartAutomatically ||
        !std::ranges::all_of(step->requiredCompleteSteps, isComplete))
      continue;
    // Comes before the highlight test, so the steps completed so far are saved even if the return
    // point itself can't start yet.
    if (step->isReturnPoint) SaveCompletedSteps();
    if (!HighlightOf(step->StepName())) continue;
    LogInfo("TUTOR: (old): start step: {0}", step->StepName());
    // The loop has to end here: Start removes the step from _waitedSteps, which invalidates the
    // iterators.
    return Start(*step);
  }
}

void TutorialProcessor::ForceStartStep(TutorialStepName name) {
  const auto refuse = [name](std::string_view reason) {
    LogInfo("TUTOR: (old) Can't ForceStartStep <{0}>! {1}", name, reason);
  };
  if (_processedStep) refuse("current processed step is not NULL!");
  const auto found = std::ranges::find_if(
      _waitedSteps, [name](const auto& step) { return step && step->StepName() == name; });
  if (found == _waitedSteps.end()) return refuse("No such step in waitedSteps!");
  // Refers to the step itself and not to its queue entry, so it stays valid when Start erases that
  // entry.
  TutorialStepBase& step = **found;
  if (!step.doNotStartAutomatically) return refuse("This step is not marked as DoNotStarAutomatically!");
  if (step.isReturnPoint) SaveCompletedSteps();
  if (!HighlightOf(name)) return refuse("_tutorialUIAccentComponentByStepName doesn't contains step name!");
  LogInfo("TUTOR: (old): (Force) start step: {0}", name);
  Start(step);
}

// A step that finds nothing to teach may have been released by the time that it is prepared.
void TutorialProcessor::Start(TutorialStepBase& step) {
  UnRegisterTutorialStep(step);
  // Set before Prepare, so that CurrentStep already names this step meanwhile and a release during
  // the preparation shows in the comparison below.
  _processedStep = step;
  step.Prepare(HighlightOf(step.StepName()));
  if (_processedStep.Get() == &step) step.Object().SetActive(true);
}

void TutorialProcessor::ReleaseProcessedStep() {
  // The member is emptied before the object goes off, so code that runs on the switch sees no
  // current step. There must be a step, as the result is dereferenced without a test.
  std::exchange(_processedStep, nullptr)->Object().SetActive(false);
}

void TutorialProcessor::Clear() {
  _stepsToSave.clear();
  ResetStepQueue();
}

// The dropped step gets no further update, so it has to give the time scale back now.
void TutorialProcessor::ResetStepQueue() {
  _waitedSteps.clear();
  _tutorialUIAccentComponentByStepName.clear();
  if (const Ref<TutorialStepBase> step = std::exchange(_processedStep, nullptr)) step->CleanUp();
}

}  // namespace zr
