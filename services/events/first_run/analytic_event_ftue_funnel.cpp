/*
 * Translates what happens in a new player's game into named funnel steps. The handlers filter:
 * they pick the tutorial blocks, the offer and the campaign races that count, and pass a Step to
 * FireEvent. That makes the name through GetStepName and hands it to both AppAnalytics and
 * Analytics. No check is made for a step sent before, so a repeated race is handed on again.
 */
#include "services/events/first_run/analytic_event_ftue_funnel.h"

#include <algorithm>

#include "platform/core/format.h"
#include "services/backend/app_analytics.h"
#include "services/upward/age_gate.h"

namespace zr {

namespace {

// Compared as a whole with the block names that arrive in the handlers, so a renamed block would
// silently drop its steps.
constexpr std::string_view campaignBlock = "CampaignSimple",
                           upgradeBlock = "CarUpgradeOnCampaignRaceInfoPopup";

}  // namespace

void AnalyticEventFtueFunnel::OnCreated() {
  AgeGate::onSetAge.Add(this, [] { FireEvent(Step::CoppaScreen); });
}

void AnalyticEventFtueFunnel::FireEvent(Step step, std::string_view argument) {
  const std::string name = GetStepName(step, argument);
  // This receiver gets the step within the event name, as in "ftue_funnel_campaign_race_1.2_win";
  // the other gets one event name with the step as a field.
  AppAnalytics::TrackRichEvent("ftue_funnel_" + name);
  Analytics::LogEvent("ftue_funnel", Json::Object{{"step_name", name}});
}

std::string AnalyticEventFtueFunnel::GetStepName(Step step, std::string_view argument) {
  // Indexed by the value of Step, so the order must follow that enum. The argument shows in the
  // names with {0}.
  constexpr std::array names = {"unknown",
                                "coppa_screen",
                                "idfa_screen",
                                "intro_video",
                                "tutorial_race_loading",
                                "tutorial_race_start",
                                "tutorial_race_end",
                                "after_tutorial_race_loading",
                                "firstcar_view",
                                "firstcar_get",
                                "campaign_tutorial_start",
                                "campaign_race_{0}_start",
                                "campaign_race_{0}_win",
                                "campaign_race_{0}_lose",
                                "upgrade_tutorial_start",
                                "upgrade_tutorial_finish",
                                "firstoffer_view"};
  const auto index = static_cast<size_t>(step);
  // A value outside the table becomes "unknown". A negative one is caught as well, since the cast
  // to size_t makes it very large.
  return Format(names[index < names.size() ? index : 0], argument);
}

void AnalyticEventFtueFunnel::OnBlockActivate(std::string_view block) {
  if (block == campaignBlock) FireEvent(Step::CampaignTutorialStart);
  if (block == upgradeBlock) FireEvent(Step::UpgradeTutorialStart);
}

void AnalyticEventFtueFunnel::OnBlockComplete(std::string_view block, bool) {
  // The end of the campaign block is not a step; its races are reported by themselves.
  if (block == upgradeBlock) FireEvent(Step::UpgradeTutorialFinish);
}

void AnalyticEventFtueFunnel::OnOfferViewed(schema::TOfferType offer) {
  if (offer == schema::TOfferType::beginner_pack1) FireEvent(Step::FirstOfferView);
}

bool AnalyticEventFtueFunnel::IsCampaignRaceToWatch(std::string_view serialId) {
  // Whole ids, not prefixes: "1.1.2" is reported, "1.1.3" is not.
  constexpr std::array campaignRacesToWatch = {"1.1", "1.1.1", "1.1.2", "1.2", "1.2.1"};
  return std::ranges::find(campaignRacesToWatch, serialId) != campaignRacesToWatch.end();
}

void AnalyticEventFtueFunnel::OnCampaignRaceStart(std::string_view serialId) {
  if (IsCampaignRaceToWatch(serialId)) FireEvent(Step::CampaignRaceStart, serialId);
}

void AnalyticEventFtueFunnel::OnCampaignRaceEnd(std::string_view serialId, int stars,
                                                bool additionalGoalReached) {
  if (IsCampaignRaceToWatch(serialId))
    FireEvent(stars > 0 || additionalGoalReached ? Step::CampaignRaceWin : Step::CampaignRaceLose, serialId);
}

template struct Registered<AnalyticEventFtueFunnel>;

}  // namespace zr
