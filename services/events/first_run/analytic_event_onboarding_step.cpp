/*
 * Counts the starts of tutorial steps in the profile and turns them into a failure count and a
 * duration when a step ends. The overloads that take a TutorialStepName look the step up in
 * stepToCategory, those that take a Category pack their arguments, and both lead to the
 * AnalyticsData overloads, which do the work. Counters are kept by step name, so two steps with
 * the same name share one.
 */
#include "services/events/first_run/analytic_event_onboarding_step.h"

#include "platform/core/log.h"
#include "schema/types/analytics.h"
#include "server/profile/profile.h"

namespace zr {

namespace {

// The profile counts ticks from the year 1.
TimeSpan TimeSinceYearOne() {
  // StartStep stores a time on this origin and EndStep subtracts it from a new one, so a changed
  // origin would distort the duration of a step that is already in the profile.
  constexpr std::chrono::sys_days yearOne = std::chrono::year(1) / 1 / 1;
  return UnbiasedTime::Now() - yearOne;
}

}  // namespace

const AnalyticEventOnboardingStep::TutorialStepData* AnalyticEventOnboardingStep::Find(TutorialStepName step,
                                                                                       int stepPart) {
  if (!Instance()) return nullptr;
  for (const TutorialStepData& entry : Instance()->stepToCategory)
    if (entry.step == step && entry.stepPart == stepPart) return &entry;
  return nullptr;
}

void AnalyticEventOnboardingStep::StartStep(TutorialStepName step, int stepPart) {
  if (const TutorialStepData* entry = Find(step, stepPart))
    StartStep(entry->category, entry->stepName, entry->stepIndex, entry->uid);
}

void AnalyticEventOnboardingStep::StartStep(Category category, const std::string& name, int stepIndex,
                                            int uid) {
  StartStep({ToText(category), name, stepIndex, uid});
}

// The first start stores 0 and a later one adds 1, so the counter holds restarts: three starts
// leave 2. The profile is saved here because the game may be closed before the step ends.
void AnalyticEventOnboardingStep::StartStep(const AnalyticsData& data) {
  if (!Instance()) return;
  schema::TAnalyticsData& saved = Profile::Client().analyticsData.Edit();
  auto& restarts = saved.tutorialStepWasStatrted.Edit();
  const int count = restarts.contains(data.name) ? restarts[data.name] + 1 : 0;
  restarts[data.name] = count;
  saved.lastVisitedTutorialStep = data.name;
  saved.lastVisitedTutorialStepStartTime = TimeSinceYearOne().count();
  Profile::Instance()->SaveProfile();
}

// A step without an entry returns before the closing check, so the step that EndAllStep names
// needs one for TutorialsComplete to be called.
void AnalyticEventOnboardingStep::EndStep(TutorialStepName step, bool fail, int stepPart) {
  const TutorialStepData* entry = Find(step, stepPart);
  if (!entry) return;
  EndStep(entry->category, entry->stepName, entry->stepIndex, entry->uid, fail);
  if (step == Tutorial().EndAllStep()) Analytics::TutorialsComplete();
}

void AnalyticEventOnboardingStep::EndStep(Category category, const std::string& name, int stepIndex, int uid,
                                          bool fail) {
  EndStep({ToText(category), name, stepIndex, uid}, fail);
}

void AnalyticEventOnboardingStep::EndStep(const AnalyticsData& data, bool fail) {
  if (!Instance()) return;
  if (!Profile::Client().analyticsData) return LogError("Analytics data not found");
  schema::TAnalyticsData& saved = Profile::Client().analyticsData.Edit();
  auto& restarts = saved.tutorialStepWasStatrted.Edit();
  if (!restarts.contains(data.name)) restarts[data.name] = 0;
  // Failures and time come from the step that was started last, not from the one that ends: if "a"
  // was started and "b" ends, "b" reports the counter and the time of "a".
  const std::string& visited =
      saved.lastVisitedTutorialStep.empty() ? data.name : *saved.lastVisitedTutorialStep;
  const TimeSpan spent = saved.lastVisitedTutorialStepStartTime == 0
                             ? TimeSpan(0)  // no step has ever been started
                             : TimeSinceYearOne() - TimeSpan(*saved.lastVisitedTutorialStepStartTime);
  Profile::Instance()->SaveProfile();
  // With a counter of 1, a failed end reports 2 and a successful one 1. The cast drops fractions,
  // so 7.9 seconds are sent as 7.
  LogAtOnce("onboarding_step",
            {{"step_name", data.name},
             {"fail_count", (fail ? 1 : 0) + std::as_const(restarts)[visited]},
             {"time_spent", std::chrono::duration_cast<std::chrono::seconds>(spent).count()},
             {"step_id", data.id},
             {"onboarding_category", data.onboardingCategory},
             {"step_uid", data.uid}});
}

void AnalyticEventOnboardingStep::TutorialStepData::Describe(FieldTable& table) {
  table.Field("uid", &TutorialStepData::uid)
      .Field("step", &TutorialStepData::step)
      .Field("stepPart", &TutorialStepData::stepPart)
      .Field("category", &TutorialStepData::category)
      .Field("stepIndex", &TutorialStepData::stepIndex)
      .Field("stepName", &TutorialStepData::stepName);
}

void AnalyticEventOnboardingStep::Describe(FieldTable& table) {
  table.Field("stepToCategory", &AnalyticEventOnboardingStep::stepToCategory);
}
template struct Registered<AnalyticEventOnboardingStep>;

}  // namespace zr
