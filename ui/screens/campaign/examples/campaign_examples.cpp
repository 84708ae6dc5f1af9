/*
 * Registers examples that bring the campaign's screens and popups into a given state. Each entry
 * has a screen name, a variant and a function that returns a Routine. The simple ones open a
 * screen and wait a moment, while the result examples play a real race through to its end and go
 * on from the result screen. Race, chapter and item ids are fixed, so the examples need that
 * content to exist.
 */
#include "meta/campaign/campaign_manager.h"
#include "race/car/controller/car_controller.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "schema/types/campaign_calls.h"
#include "ui/examples/screen_examples.h"
#include "ui/screens/campaign/result/campaign_result_debug_screen.h"
#include "ui/screens/campaign/result/campaign_result_screen.h"
#include "ui/screens/campaign/rewards/campaign_reward_popups.h"
#include "ui/screens/campaign/tiers/campaign_main_screen.h"

namespace zr {
namespace {

// The id is taken by value because a coroutine keeps its parameters in its frame; a reference to
// the caller's temporary would dangle after a suspension.
Routine OpenCampaignRace(std::string raceId, bool selectCar) {
  CampaignMainScreen::OpenRace(raceId, selectCar);
  co_await Seconds(1);
}

// Serves both reward popups, which must accept the same model fields. The target count and the
// tier are the same for each example; callers pass -1 as the index when the reward isn't for
// stars.
template <class Popup>
Routine AnnounceCampaignReward(std::string item, schema::CampaignProgressRewardType type, int starIndex) {
  Popup::Open({.starRewardIndex = starIndex,
               .reward = item,
               .rewardType = type,
               .dropItemType = ItemRegistry::GetDropItemType(item),
               .taskTargetCount = 12,
               .tier = schema::CarTier::Tier2},
              {});
  // Nothing is awaited here; this statement is what makes the function a coroutine, so that it can
  // return a Routine.
  co_return;
}

// Ends the race a moment after its start: at the finish line, or with its time up.
Routine DriveCampaignRace(bool wins) {
  const CampaignRacePtr race = CampaignManager::Instance()->GetActiveRaceById("race_3_1");
  CampaignMainScreen::SelectCarForRace(race);
  CampaignManager::Instance()->StartRace(race);
  // The end of the race needs the player's car, so both the start of the game and the car are
  // awaited.
  co_await While([] { return !RaceEndController::IsGameStarted() || !PlayerContext::Car(); });

  // For a loss the opponents are ended first, with true, and only then the player with false. For
  // a win the opponents are left alone.
  if (wins)
    CampaignManager::CheatWin();
  else
    for (const ParticipantPtr& racer : Race::Instance()->Opponents())
      RaceEndController::Instance()->CarEndRace(*racer, true);
  RaceEndController::Instance()->CarEndRace(PlayerContext::Player(), wins);
  // Returning only once the result screen is active lets callers fetch it or open another screen
  // over it straight away.
  co_await While([] { return !CampaignResultScreen::IsActive(); });
  co_await RealSeconds(1);
}

// The constant exists for its initializer, which adds the examples during static initialization.
const bool campaignExamplesAdded = AddScreenExamples({
    {"CampaignChapterSelectScreen", "",
     []() -> Routine {
       CampaignMainScreen::Open();
       co_await Seconds(1.5f);
     }},
    {"CampaignMap", "",
     []() -> Routine {
       CampaignMainScreen::OpenChapter("chapter_3");
       co_await Seconds(2);
     }},
    {"CampaignRaceInfo_PopUp", "", [] { return OpenCampaignRace("race_3_1", true); }},
    {"CampaignRaceInfo_PopUp", "wrong_car", [] { return OpenCampaignRace("race_3_1", false); }},
    {"CampaignChapterReward_PopUp", "stars",
     [] { return AnnounceCampaignReward<CampaignChapterRewardPopup>("Gear#800", {}, 1); }},
    {"CampaignChapterReward_PopUp", "car",
     [] { return AnnounceCampaignReward<CampaignChapterRewardPopup>("Rattlecrag_V01", {}, -1); }},
    {"CampaignProgressReward_PopUp", "",
     [] {
       return AnnounceCampaignReward<CampaignTierRewardPopup>(
           "Gillrider#20", schema::CampaignProgressRewardType::tier_progress_2, -1);
     }},
    {"CongSc_CampaignResult_Marketing", "won", [] { return DriveCampaignRace(true); }, true},
    {"CongSc_CampaignResult_Marketing", "lost", [] { return DriveCampaignRace(false); }, true},
    {"CongSc_CampaignResult_Marketing", "rewards",
     []() -> Routine {
       co_await DriveCampaignRace(true);
       const auto result = ScreenController::Instance().GetScreen<CampaignResultScreen>();
       // The tab is read again after each click, so the loop passes however many extra goal tabs
       // there are, and none if another tab is current.
       while (result->CurrentTabName() == "extra_goal") {
         result->OnClickNext();
         co_await RealSeconds(0.5f);
       }
       co_await RealSeconds(4);
     },
     true},
    {"CampaignResultDebug", "",
     []() -> Routine {
       co_await DriveCampaignRace(true);
       CampaignResultDebugScreen::Open();
     }},
});

}  // namespace
}  // namespace zr
