/*
 * Turns the progress of a tutorial into analytics events. For a step, the service finds a row by
 * block and step id in the data asset and passes its category, name and numbers to the onboarding
 * event. For a block, it sends the block's type as text to the funnel and needs no row. The
 * Describe functions list the fields of both assets by name.
 */
#include "meta/tutorial/blocks/tutorial_analytics.h"

#include "platform/core/format.h"
#include "services/events/first_run/analytic_event_ftue_funnel.h"
#include "services/events/first_run/analytic_event_onboarding_step.h"

namespace zr {

// Explicit instantiation puts the template's members into this translation unit, although nothing
// else here mentions them.
template struct Registered<DynamicTutorialAnalyticsData>;
template struct Registered<DynamicTutorialLocalData>;

namespace {

AnalyticEventOnboardingStep::AnalyticsData ToEventData(
    const DynamicTutorialAnalyticsData::AnalyticsData& data) {
  // The values go over by position. The two texts share a type and so do the two numbers, so
  // swapping a pair would still compile.
  return {data.onboardingCategory, data.name, data.id, data.uid};
}

}  // namespace

std::string DynamicTutorialAnalyticsData::AnalyticsData::ToString() const {
  return Format("OnboardingCategory: {0}; Name: {1}; Id: {2}; Uid: {3}", onboardingCategory, name, id, uid);
}

// A new field has to be added here as well, or the table won't know of it.
void DynamicTutorialAnalyticsData::AnalyticsData::Describe(FieldTable& table) {
  using Self = AnalyticsData;
  table.Field("onboardingCategory", &Self::onboardingCategory).Field("name", &Self::name);
  table.Field("id", &Self::id).Field("uid", &Self::uid);
}

void DynamicTutorialAnalyticsData::DataWithSearchKeys::Describe(FieldTable& table) {
  using Self = DataWithSearchKeys;
  table.Field("block", &Self::block).Field("step", &Self::step).Field("data", &Self::data);
}

void DynamicTutorialAnalyticsData::Describe(FieldTable& table) {
  table.Field("data", &DynamicTutorialAnalyticsData::data);
}

DynamicTutorialAnalyticsData::AnalyticsData DynamicTutorialAnalyticsData::Get(
    DynamicTutorialBlockType block, const std::string& stepId) const {
  // The first match wins, so a second row with the same block and step is never reached. The
  // default empty stepId finds the row of the block itself.
  for (const DataWithSearchKeys& row : data)
    if (row.block == block && row.step == stepId) return row.data;
  // An unlisted step is still reported, with None as its texts and -1 as its numbers.
  return AnalyticsData::Default();
}

void DynamicTutorialLocalData::StepData::Describe(FieldTable& table) {
  table.Field("step", &StepData::step).Field("isCheckpoint", &StepData::isCheckpoint);
  table.Field("optionalUIIds", &StepData::optionalUIIds);
}

void DynamicTutorialLocalData::LocalBlockData::Describe(FieldTable& table) {
  table.Field("block", &LocalBlockData::block).Field("steps", &LocalBlockData::steps);
}

void DynamicTutorialLocalData::Describe(FieldTable& table) {
  table.Field("blockData", &DynamicTutorialLocalData::blockData);
}

void DynamicTutorialAnalyticsService::OnBlockActivate(Block block) {
  AnalyticEventFtueFunnel::OnBlockActivate(ToText(block));
}

void DynamicTutorialAnalyticsService::OnBlockComplete(Block block, bool success) {
  AnalyticEventFtueFunnel::OnBlockComplete(ToText(block), success);
}

void DynamicTutorialAnalyticsService::OnStepActivate(Block block, const std::string& uid) {
  // Here uid is the step's text key; the number called uid in the event comes from the row found
  // with it.
  AnalyticEventOnboardingStep::StartStep(ToEventData(_analyticsDataStorage->Get(block, uid)));
}

void DynamicTutorialAnalyticsService::OnStepComplete(Block block, const std::string& uid, bool success) {
  // The last argument is the opposite of success: a completed step passes false.
  AnalyticEventOnboardingStep::EndStep(ToEventData(_analyticsDataStorage->Get(block, uid)), !success);
}

}  // namespace zr
