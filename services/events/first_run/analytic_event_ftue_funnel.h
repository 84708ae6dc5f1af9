#pragma once

#include <string>
#include <string_view>

#include "schema/enumerations/offers.h"
#include "services/analytics/base_analytic_event.h"

namespace zr {

// Marks the steps of a new player's first minutes as "ftue_funnel" events, in our analytics and in the app analytics of
// the back-end suite. The entries also work without the component, which only listens to the age gate.
class AnalyticEventFtueFunnel : public BaseAnalyticEvent<AnalyticEventFtueFunnel> {
 public:
  // clang-format off
  enum class Step {
    None, CoppaScreen, CoppaScreenIDFA, IntroVideo, TutorialRaceLoading, TutorialRaceStart, TutorialRaceEnd,
    AfterTutorialRaceLoading, FirstCarView, FirstCarGet, CampaignTutorialStart, CampaignRaceStart, CampaignRaceWin,
    CampaignRaceLose, UpgradeTutorialStart, UpgradeTutorialFinish, FirstOfferView,
  };
  // clang-format on

  // The argument of the campaign race steps is the race's serial id.
  static void FireEvent(Step step, std::string_view argument = {});
  static std::string GetStepName(Step step, std::string_view argument);

  // `block` is the name of a DynamicTutorialBlockType.
  static void OnBlockActivate(std::string_view block);
  static void OnBlockComplete(std::string_view block, bool success);
  static void OnOfferViewed(schema::TOfferType offer);

  static bool IsCampaignRaceToWatch(std::string_view serialId);
  static void OnCampaignRaceStart(std::string_view serialId);
  static void OnCampaignRaceEnd(std::string_view serialId, int stars, bool additionalGoalReached);

  void OnCreated() override;
};

}  // namespace zr
