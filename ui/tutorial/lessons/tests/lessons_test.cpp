#include <cstdlib>
#include <filesystem>

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/collections/collections_manager.h"
#include "meta/features/features_locker.h"
#include "meta/tutorial/tutorial_manager.h"
#include "meta/tutorial/tutorial_processor.h"
#include "platform/canvas/label.h"
#include "platform/content/content_tree.h"
#include "platform/core/time.h"
#include "server/calls/developer_calls.h"
#include "server/cars/car_info.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "ui/features/feature_handlers.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/campaign/tiers/campaign_main_screen.h"
#include "ui/screens/challenges/hub/event_hub_screen.h"
#include "ui/screens/challenges/weekly/weekly_challenge_screen.h"
#include "ui/screens/profile/road/roadmap.h"
#include "ui/screens/race_pass/seasons_screen.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"
#include "ui/tutorial/items/generic_items.h"
#include "ui/tutorial/lessons/tests/lesson_player.h"
#include "ui/tutorial/popup/dynamic_tutorial_popup.h"
#include "ui/tutorial/steps/race_steps.h"
#include "ui/tutorial/steps/screen_steps.h"

namespace zr {
namespace {

using LessonContent = ScreenTest;

TEST_F(LessonContent, EveryStepHasItsHintAndEveryTapStepItsZone) {
  std::vector<DynamicTutorialStepReference> hints, zones;
  for (const auto& file : std::filesystem::directory_iterator("content/ui/screens")) {
    if (file.path().extension() != ".layout") continue;
    const Ref<SceneObject> screen = Resources::LoadTemplate("ui/screens/" + file.path().stem().string());
    for (const auto& hint : screen->GetAllInChildren<DynamicTutorialPopupUIItem>(true))
      if (!hint->Object().Find("bubble/words")->Get<Label>()->text.empty())
        hints.push_back(hint->showSettings.at(0));
    for (const auto& zone : screen->GetAllInChildren<DynamicTutorialUITapZoneItem>(true))
      zones.insert(zones.end(), zone->Steps().begin(), zone->Steps().end());
  }
  for (const auto& zone :
       Resources::LoadTemplate("ui/widgets/top_bar")->GetAllInChildren<DynamicTutorialUITapZoneItem>(true))
    zones.insert(zones.end(), zone->Steps().begin(), zone->Steps().end());

  std::vector<DynamicTutorialStepReference> steps;
  const BlockInitializationList lessons = DynamicTutorialInitializer::GetInitializationDataInternal();
  for (const auto& lesson : lessons)
    for (const auto& step : lesson->Steps()) {
      steps.push_back({lesson->block->Type(), step->Uid(), {}});
      const bool isComic = dynamic_cast<DynamicTutorialStepComics*>(step.get());
      const bool waitsForTap = dynamic_cast<DynamicTutorialStepCatchTap*>(step.get()) ||
                               dynamic_cast<DynamicTutorialStepRacePauseAndCatchTap*>(step.get());
      EXPECT_EQ(Contains(hints, steps.back()), !isComic) << step->Uid();
      EXPECT_TRUE(!waitsForTap || Contains(zones, steps.back())) << step->Uid() << " has no tap zone";
    }
  for (const DynamicTutorialStepReference& zone : zones)
    EXPECT_TRUE(Contains(steps, zone)) << zone.ToString();
  EXPECT_EQ(lessons.size(), 18u);
  EXPECT_EQ(steps.size(), 75u);
}

class NewPlayer : public LessonPlayer {
 protected:
  static void GoToGarage() { ScreensByName::PopTo("GarageScreen"); }

  // Opens the first race that is not won yet, and starts it when its popup stands.
  void RaceOnInCampaign() {
    if (CollectionsManager::ModeCanBeUnlocked()) return GoToGarage();
    if (ScreensByName::IsTop("CampaignRaceInfoPopUp")) return Click("CampaignRaceInfoPopUpView.raceButton");
    GoToGarage();
    for (const CampaignRacePtr& race : CampaignManager::Instance()->GetChapterById("chapter_1")->Races())
      if (!race->AlreadyWon()) return CampaignMainScreen::Open(race);
  }

  // Races in the leagues until the trophy road has a reward.
  void RaceOnInLeagues() {
    if (Roadmap::CanCollectTutorialReward()) return GoToGarage();
    if (ScreensByName::IsTop("LeagueScreenV4")) return Click("LeagueScreenV4.playBtn");
    GoToGarage();
    FeaturesManager::leagues.OpenActual();
  }

  void PlayFirstRun() {
    const auto raceOn = [this] { RaceOnInCampaign(); };
    ASSERT_TRUE(PlayLesson(Block::CampaignSimple, GoToGarage));
    ASSERT_TRUE(PlayUntil([] { return FeaturesLocker::IsUnlocked(Feature::Collections); }, raceOn));
    ASSERT_TRUE(PlayLesson(Block::CollectionsUnlock, GoToGarage));
    ASSERT_TRUE(PlayUntil([] { return FeaturesLocker::IsUnlocked(Feature::DailyTasks); }, GoToGarage));
    ASSERT_TRUE(PlayUntil([] { return Tutorial().IsTutorialComplete(); }, [this] { RaceOnInLeagues(); }));
    ASSERT_TRUE(PlayLesson(Block::VehicleBox, GoToGarage));
  }

  // The lessons that begin when the player opens a screen, some weeks later.
  void PlayLaterLessons() {
    ASSERT_TRUE(PlayUntil([] { return ScreensByName::IsTop("GarageScreen"); }, GoToGarage));
    server::CheatAdd("mid_game").OnResult([] { NetworkServiceManager::Instance()->Sync(); });
    ASSERT_TRUE(
        PlayLesson(Block::CampaignRequiredClass, [] { CampaignMainScreen::OpenRace("race_3_1", false); }));
    ASSERT_TRUE(PlayLesson(Block::DailyVaziruru, [this] { StartDailyDelivery(); }));
    ASSERT_TRUE(PlayLesson(Block::SeasonsPass, [] { SeasonsScreen::Open(SeasonsScreen::Tab::BattlePass); }));
    ASSERT_TRUE(PlayLesson(Block::WeeklyChallenge, GoToGarage));
    ASSERT_TRUE(PlayLesson(Block::WeeklyChallengeBeforeRaceGoRace, &OpenWeeklyChallengeWithFittingCar));
    ASSERT_TRUE(
        PlayLesson(Block::WeeklyChallengeAfterRaceInstantRewards, [this] { OpenWeeklyTab("rewardsTab"); }));
    ASSERT_TRUE(
        PlayLesson(Block::WeeklyChallengeAfterRaceWeeklyScore, [this] { OpenWeeklyTab("scoreTab"); }));
    ASSERT_TRUE(PlayLesson(Block::Challenges, [] {
      GoToGarage();
      EventHUBScreen::OpenAsync();
    }));
  }

  // The challenge asks for another tier on every day.
  static void OpenWeeklyChallengeWithFittingCar() {
    const Profile::CarPtr car = *std::ranges::find_if(CarInfo::CarAllList(), [](const auto& each) {
      return each->data->tier == WeeklyChallengeManager::Instance()->ActiveTier();
    });
    if (!Profile::HasCar(car->BaseId())) return void(server::CheatAdd(car->id));
    Profile::Instance()->Fleets().CurrentFleet().SelectCurrentCar(car->BaseId());
    GoToGarage();
    WeeklyChallengeScreen::Open();
  }

  void OpenWeeklyTab(const char* name) {
    if (!Stack().IsTop<WeeklyChallengeScreen>()) return WeeklyChallengeScreen::Open();
    Tap(GetFirstChildByName(Stack().Top()->Object(), name)->Get<AnchoredRect>()->ScreenRect().Center());
  }

  void StartDailyDelivery() {
    if (ScreensByName::IsTop("ShopScreenWithTabs")) return Click("ShopDailyVaziruruView.claimButton");
    GoToGarage();
    ShopScreenWithTabs::Open(ShopScreenWithTabs::CenteredOn::Gold);
  }
};

TEST_F(NewPlayer, IsLedThroughEveryLesson) {
  ASSERT_NO_FATAL_FAILURE(PlayIntroRace());
  ASSERT_NO_FATAL_FAILURE(PlayFirstRun());
  EXPECT_TRUE(TutorialManager::IsBlockComplete(Block::LeaguesTrophies));
  EXPECT_TRUE(Profile::HasCar(schema::CarBaseId::Boxbolter_V01));
  ASSERT_NO_FATAL_FAILURE(PlayLaterLessons());
}

enum class Interruption { Restart, LostConnection };

// Every step is interrupted when it is first shown. Some lessons end for good that way, so that their later steps are
// never seen; the environment variable LESSON_STEP names one step to interrupt alone.
struct InterruptedPlayer : NewPlayer, testing::WithParamInterface<Interruption> {};

TEST_P(InterruptedPlayer, IsNeverLockedOut) {
  log.Allow("offers request is NOT processed");  // the map opens while a request was cut off
  log.Allow("Server(client side issue)");        // calls that were on their way
  const char* onlyStep = std::getenv("LESSON_STEP");
  onNewStep = [&](const std::string& uid) {
    if (onlyStep && uid != onlyStep) return false;
    GetParam() == Interruption::Restart ? Restart() : DropConnection();
    EXPECT_EQ(Time::Scale(), 1) << uid;
    return true;
  };
  ASSERT_NO_FATAL_FAILURE(StartAfterIntroRace());
  ASSERT_NO_FATAL_FAILURE(PlayFirstRun());
}

INSTANTIATE_TEST_SUITE_P(, InterruptedPlayer,
                         testing::Values(Interruption::Restart, Interruption::LostConnection),
                         [](const auto& each) { return ToText(each.param); });

}  // namespace
}  // namespace zr
