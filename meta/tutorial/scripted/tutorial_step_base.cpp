#include "meta/tutorial/scripted/tutorial_step_base.h"

#include "meta/tutorial/tutorial_processor.h"
#include "services/events/first_run/analytic_event_onboarding_step.h"

namespace zr {

template struct Registered<TutorialUIAccentComponent>;

void TutorialUIAccentComponent::Describe(FieldTable& table) {
  table.Field("tutorialSteps", &TutorialUIAccentComponent::tutorialSteps);
}

void TutorialUIAccentComponent::Register() {
  const Ref<TutorialProcessor> processor = TutorialProcessor::Instance();
  if (!processor) return SetShown(false);
  for (const TutorialStepName step : tutorialSteps) processor->RegisterUIAccentComponent(step, *this);
}

void TutorialUIAccentComponent::Unregister() const {
  if (const Ref<TutorialProcessor> processor = TutorialProcessor::Instance())
    for (const TutorialStepName step : tutorialSteps) processor->UnRegisterUIAccentComponent(step);
}

void TutorialStepBase::Describe(FieldTable& table) {
  using Self = TutorialStepBase;
  table.Field("requiredCompleteSteps", &Self::requiredCompleteSteps);
  table.Field("isReturnPoint", &Self::isReturnPoint).Field("isSavePoint", &Self::isSavePoint);
  table.Field("doNotStartAutomatically", &Self::doNotStartAutomatically);
}

void TutorialStepBase::Prepare(Ref<TutorialUIAccentComponent>) { ReportStart(); }

void TutorialStepBase::ReportStart(int part) const {
  AnalyticEventOnboardingStep::StartStep(StepName(), part);
}

void TutorialStepBase::ReportEnd(int part) const {
  AnalyticEventOnboardingStep::EndStep(StepName(), false, part);
}

void TutorialStepBase::SendAnalyticsComplete() {
  AnalyticEventOnboardingStep::EndStep(StepName(), !IsSuccess());
}

// Completing may switch the step's object off, and many steps then complete themselves once more.
void TutorialStepBase::CompleteBase() {
  const bool wasComplete = std::exchange(_isReported, true) || IsComplete();
  Complete();
  Tutorial().CompleteStep(StepName(), false);
  if (!wasComplete) SendAnalyticsComplete();
}

void TutorialStepBase::Register() {
  if (const Ref<TutorialProcessor> processor = TutorialProcessor::Instance())
    processor->RegisterTutorialStep(*this);
  else
    Object().SetActive(false);
}

void TutorialStepBase::UnRegister() {
  if (const Ref<TutorialProcessor> processor = TutorialProcessor::Instance())
    processor->UnRegisterTutorialStep(*this);
}

void TutorialStepBase::OnDestroyed() {
  CleanUp();
  UnRegister();
}

}  // namespace zr
