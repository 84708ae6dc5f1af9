/*
 * Tests the lessons from two sides: their content against layouts, reports and prefabs, and their
 * course with a player on a game server. NewPlayer adds the errands of a beginner, and
 * PlayFirstRun, PlayLaterLessons and PlayIntoNextDay play the stages in this order, each building
 * on the one before. The parameterised tests repeat this course or a part of it while onNewStep
 * interrupts the game at chosen steps. What the player has seen, tapped and received gathers over
 * a whole test, and the checks at the end read it.
 */
#include <cstdlib>
#include <filesystem>

#include "foundation/containers/lists.h"
#include "foundation/dev/automatic_popups.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/collections/collections_manager.h"
#include "meta/features/features_locker.h"
#include "meta/leagues/league_manager.h"
#include "meta/lootboxes/lootbox_status.h"
#include "meta/modes/unanswered_reports.h"
#include "meta/seasons/seasons_manager.h"
#include "meta/tutorial/blocks/tutorial_analytics.h"
#include "meta/tutorial/tutorial_manager.h"
#include "meta/tutorial/tutorial_processor.h"
#include "platform/canvas/text/label.h"
#include "platform/content/content_tree.h"
#include "platform/content/storage.h"
#include "platform/core/time.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race.h"
#include "schema/types/campaign.h"
#include "schema/types/campaign_calls.h"
#include "schema/types/leagues.h"
#include "schema/types/prefabs.h"
#include "schema/types/progress_calls.h"
#include "schema/types/settings.h"
#include "schema/types/tutorial.h"
#include "server/calls/developer_calls.h"
#include "server/calls/league_calls.h"
#include "server/calls/lootbox_calls.h"
#include "server/calls/race_calls.h"
#include "server/calls/shop_calls.h"
#include "server/cars/car_info.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/features/feature_handlers.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/campaign/tiers/campaign_main_screen.h"
#include "ui/screens/challenges/hub/event_hub_screen.h"
#include "ui/screens/challenges/weekly/weekly_challenge_screen.h"
#include "ui/screens/collections/main/collections_main_screen.h"
#include "ui/screens/profile/road/roadmap.h"
#include "ui/screens/race_pass/seasons_screen.h"
#include "ui/screens/race_pass/seasons_screen_bar_item.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/screens/social/tests/other_player.h"
#include "ui/screens/unlock/unlock_content_manager.h"
#include "ui/tutorial/items/generic_items.h"
#include "ui/tutorial/lessons/lessons.h"
#include "ui/tutorial/lessons/tests/lesson_player.h"
#include "ui/tutorial/popup/dynamic_tutorial_popup.h"
#include "ui/tutorial/steps/race_steps.h"
#include "ui/tutorial/steps/screen_steps.h"
#include "ui/widgets/reward_data/drop_reward_item_data.h"

namespace zr {
namespace {

using schema::TRpcMethod;

using LessonContent = ScreenTest;

// Compares in both directions. A step with words needs a hint, while a comic or a silent step must
// have none; a step that waits for a tap needs a zone, and each zone must belong to a step that
// exists.
TEST_F(LessonContent, EveryStepHasItsHintAndEveryTapStepItsZone) {
  ASSERT_NO_FATAL_FAILURE(StartGame());
  std::vector<DynamicTutorialStepReference> hints, zones;
  for (const auto& file : std::filesystem::directory_iterator("content/ui/screens")) {
    if (file.path().extension() != ".layout") continue;
    const Ref<SceneObject> screen = Resources::LoadTemplate("ui/screens/" + file.path().stem().string());
    // A bubble without words counts as no hint. Of the settings of a hint, the first one names its
    // step.
    for (const auto& hint : screen->GetAllInChildren<DynamicTutorialPopupUIItem>(true))
      if (!hint->Object().Find("bubble/words")->Get<Label>()->text.empty())
        hints.push_back(hint->showSettings.at(0));
    for (const auto& zone : screen->GetAllInChildren<DynamicTutorialUITapZoneItem>(true))
      zones.insert(zones.end(), zone->Steps().begin(), zone->Steps().end());
  }
  // The top bar is a widget and lies outside the folder searched above, so its zones are added by
  // themselves.
  for (const auto& zone :
       Resources::LoadTemplate("ui/widgets/top_bar")->GetAllInChildren<DynamicTutorialUITapZoneItem>(true))
    zones.insert(zones.end(), zone->Steps().begin(), zone->Steps().end());

  std::vector<DynamicTutorialStepReference> steps;
  const BlockInitializationList lessons = DynamicTutorialInitializer::GetInitializationDataInternal();
  for (const auto& lesson : lessons)
    for (const auto& step : lesson->Steps()) {
      steps.push_back({lesson->block->Type(), step->Uid(), {}});
      const bool hasWords = !dynamic_cast<DynamicTutorialStepComics*>(step.get()) &&
                            !dynamic_cast<DynamicTutorialStepSilent*>(step.get());
      const bool waitsForTap = dynamic_cast<DynamicTutorialStepCatchTap*>(step.get()) ||
                               dynamic_cast<DynamicTutorialStepRacePauseAndCatchTap*>(step.get());
      EXPECT_EQ(Contains(hints, steps.back()), hasWords) << step->Uid();
      // Reads as "if it waits for a tap, it has a zone". A zone for a step of another kind is
      // allowed.
      EXPECT_TRUE(!waitsForTap || Contains(zones, steps.back())) << step->Uid() << " has no tap zone";
    }
  // Catches a zone left behind when its step was renamed or removed.
  for (const DynamicTutorialStepReference& zone : zones)
    EXPECT_TRUE(Contains(steps, zone)) << zone.ToString();
  // The totals keep the loops above from passing on an empty list. A new lesson or step has to
  // raise them, and the 19 stands once more in IsLedThroughEveryLesson.
  EXPECT_EQ(lessons.size(), 19u);
  EXPECT_EQ(steps.size(), 76u);
}

TEST_F(LessonContent, EveryStepIsReportedUnderANameOfItsOwn) {
  ASSERT_NO_FATAL_FAILURE(StartGame());
  const auto reports = Resources::Load<DynamicTutorialAnalyticsData>("settings/tutorial_analytics");
  // With "None" in the list from the start, a step reported under that name fails just like one
  // that shares its name with another.
  std::vector<std::string> names{"None"};
  for (const auto& lesson : DynamicTutorialInitializer::GetInitializationDataInternal())
    for (const auto& step : lesson->Steps())
      EXPECT_TRUE(AddOnce(names, reports->Get(lesson->block->Type(), step->Uid()).name)) << step->Uid();
}

// The race's popup, to which the lessons lead, has no cell for a box.
TEST_F(LessonContent, EveryCampaignPrizeCanBeShownAndEveryOfflineRaceExists) {
  ASSERT_NO_FATAL_FAILURE(StartGame());
  const auto& prefabs = RemotePrefabsManager::Prefabs();
  for (const auto& race : prefabs.campaignRacesPrefab)
    for (const ItemList& prizes :
         {*race->oneStarGoalRewards, *race->oneStarRepeatableRewards, *race->optionalRaceGoalRewards})
      for (const std::string& prize : prizes)
        EXPECT_TRUE(DropRewardItemData::GetRewardItem(prize)) << *race->id;

  const TutorialProcessor& processor = *TutorialProcessor::Instance();
  // The difficulties and the offline races are matched by number, so a race added to one list
  // needs its entry in the other.
  ASSERT_EQ(processor.settings.timeDifficulty.size(), prefabs.leagueOfflineInfo.size());
  // Every index below the limit has to lead to a race other than the one that the leagues' lesson
  // uses.
  for (int i = 0; i < prefabs.settingsGameplay->offlineRaceMaxCount; i++)
    EXPECT_NE(processor.GetOfflineRaceByIndex(i), processor.LeagueRace());
}

TEST_F(LessonContent, TheWayToTheVehicleBoxIsShownOnTheCollectionsPageItself) {
  ASSERT_NO_FATAL_FAILURE(StartGame());
  CollectionsMainScreen::Open();
  // Waits for the lesson's own condition, so the button is looked up at the moment at which the
  // lesson could begin.
  ASSERT_TRUE(FramesUntil(&DynamicTutorialInitializerVehicleBox::IsCollectionScreenReady));
  EXPECT_TRUE(Find("WidgetsTopInfoController.btnStore")->IsChildOf(Stack().Top()->Object()));
}

class NewPlayer : public LessonPlayer {
 protected:
  // Stays true after a restart, since the list belongs to the test and not to the game's world.
  bool HasSeen(const std::string& uid) const { return Contains(shownSteps, uid); }
  static void GoToGarage() { ScreensByName::PopTo("GarageScreen"); }

  // Presses RACE, and then the button that starts what it has led to. New things come one race at a time.
  void RaceOn() {
    // Interrupted again and again, a beginner drives more races than a full tank allows. A new one takes hours.
    if (ScreensByName::IsTop("FuelPopup")) server::CheatAdd("Ticket#20");
    // A league race ends in the league, and a campaign race before the next one, but the lessons wait in the garage.
    const bool isBetweenRaces =
        ScreensByName::IsTop("LeagueScreenV4") || ScreensByName::IsTop("CampaignRaceInfoPopUp");
    // The flag tells a popup that RACE has just opened from one that follows a race. After a press
    // in the garage it is true, so the popup's own button is pressed next. The exchange clears it,
    // so when the same popup comes up after that race, the player goes back to the garage, where a
    // lesson can start.
    if (isBetweenRaces && !std::exchange(_comesFromGarage, false)) return GoToGarage();
    _comesFromGarage = ScreensByName::IsTop("GarageScreen");
    // Each button is pressed only if it can be tapped now. If none can, the garage is the way out
    // of whatever is on top.
    for (const char* button : {"PlayButtonView.button", "CampaignRaceInfoPopUpView.raceButton",
                               "DailyChallengeView.raceButton", "LeagueScreenV4.playBtn"})
      if (Contains(NamedControls::Tappable(), std::string(button))) return Click(button);
    GoToGarage();
  }

  // Races in the leagues until the trophy road has a reward.
  void RaceOnInLeagues() {
    // With a reward waiting, RaceOn takes over, because it leaves the league's screen for the
    // garage instead of starting another race there.
    if (Roadmap::CanCollectTutorialReward()) return RaceOn();
    if (ScreensByName::IsTop("LeagueScreenV4")) return Click("LeagueScreenV4.playBtn");
    GoToGarage();
    FeaturesManager::leagues.OpenActual();
  }

  // The first vehicle box waits for the second collector level.
  void LevelUpAsCollector() {
    // Makes one move per call, like the other errands: race until a level can be taken, open the
    // collections, press the button. PlayUntil calls it again each time the menus rest.
    if (!CollectionsManager::Instance().CollectorLevels().HasNextLevel()) return RaceOn();
    if (!ScreensByName::IsTop("CollectionsMainScreen")) return CollectionsMainScreen::Open();
    Click("CollectionsProfileTabView.levelUpButton");
  }

  // Each line waits for what the next lesson depends on, so their order is that of the game's
  // progress. A failed ASSERT only leaves this method, which is why the tests wrap the call in
  // ASSERT_NO_FATAL_FAILURE.
  void PlayFirstRun() {
    const auto raceOn = [this] { RaceOn(); };
    ASSERT_TRUE(PlayLesson(Block::CampaignSimple, GoToGarage));
    ASSERT_TRUE(PlayUntil([] { return FeaturesLocker::IsUnlocked(Feature::Collections); }, raceOn));
    ASSERT_TRUE(PlayLesson(Block::CollectionsUnlock, raceOn));
    ASSERT_TRUE(PlayUntil([] { return FeaturesLocker::IsUnlocked(Feature::DailyTasks); }, raceOn));
    // The tutorial ends with the trophy road's reward, and the trophies for it come from league
    // races, so the errand changes here.
    ASSERT_TRUE(PlayUntil([] { return Tutorial().IsTutorialComplete(); }, [this] { RaceOnInLeagues(); }));
    ASSERT_TRUE(PlayLesson(Block::VehicleBox, [this] { LevelUpAsCollector(); }));
  }

  // The lessons that begin when the player opens a screen, some weeks later.
  void PlayLaterLessons() {
    ASSERT_TRUE(PlayUntil([] { return ScreensByName::IsTop("GarageScreen"); }, GoToGarage));
    // Stands in for the weeks of play. The sync waits for the cheat's answer, so that the profile
    // it fetches has the new state.
    server::CheatAdd("mid_game").OnResult([] { NetworkServiceManager::Instance()->Sync(); });
    ASSERT_TRUE(PlayLesson(Block::CampaignRequiredClass, [] {
      // Whoever was interrupted often has driven so many races that he has a car for this one.
      Profile::Instance()->Fleets().CurrentFleet().SelectCurrentCar(schema::CarBaseId::Slugward_V02);
      CampaignMainScreen::OpenRace("race_3_1", false);
    }));
    // Broken off after its claim, this lesson only comes back with the next day's portion.
    ASSERT_TRUE(PlayUntil([this] { return HasSeen("description") && !TutorialManager::IsRunning(); },
                          [this] { StartDailyDelivery(); }));
    ASSERT_TRUE(PlayLesson(Block::SeasonsPass, [] { SeasonsScreen::Open(SeasonsScreen::Tab::BattlePass); }));
    ASSERT_TRUE(PlayLesson(Block::DailyTasks, [] { SeasonsScreen::Open(SeasonsScreen::Tab::DailyTasks); }));
    ASSERT_TRUE(PlayLesson(Block::WeeklyChallenge, [this] { RaceOn(); }));
    // The three lessons hang together: the choice of a car and the race come first, and the two
    // tabs are explained after that race.
    ASSERT_TRUE(PlayLesson(Block::WeeklyChallengeBeforeRaceGoRace, &OpenWeeklyChallengeWithFittingCar));
    ASSERT_TRUE(
        PlayLesson(Block::WeeklyChallengeAfterRaceInstantRewards, [this] { OpenWeeklyTab("rewardsTab"); }));
    ASSERT_TRUE(
        PlayLesson(Block::WeeklyChallengeAfterRaceWeeklyScore, [this] { OpenWeeklyTab("scoreTab"); }));
    // Events counts as new until the hub has been opened, which no lesson does for the player.
    ASSERT_TRUE(PlayUntil([] { return !FeaturesLocker::IsNewUnlock(Feature::Events); },
                          [] {
                            GoToGarage();
                            EventHUBScreen::OpenAsync();
                          }));
  }

  // The daily rewards wait for the end of the first day. The server's clock can't be moved, so that moment is.
  void PlayIntoNextDay() {
    const int endOfFirstDay = Preferences::GetInteger("DailyRewards");
    // Zero would mean that the game hasn't stored the moment, and there would be nothing to move.
    ASSERT_GT(endOfFirstDay, 0);
    // Takes off 172800 seconds, two whole days, so that the moment lies in the past even if a full
    // day was left.
    Preferences::Set("DailyRewards", endOfFirstDay - 2 * 24 * 60 * 60);
    // Has to follow the change, so that the manager works with the moved moment.
    UnlockContentManager::Instance()->LateInit();
    ASSERT_TRUE(PlayUntil([] { return FeaturesLocker::IsUnlocked(Feature::DailyRewards); },
                          [] {
                            GoToGarage();
                            // Raised by hand, so that the wait doesn't depend on some real change
                            // of the profile.
                            Profile::onProfileUpdate.SafetyInvoke();
                          }));
  }

  // Within one stage the order depends on when the menus come to rest.
  void ExpectEveryFeatureUnlockedInOrder() {
    using enum Feature;
    // Features in the same braces may come in any order, but no stage may come before an earlier
    // one is through.
    const std::vector<Feature> stages[] = {{InboxButton},
                                           {CarListScreen, CarUpgradeScreen},
                                           {Offers, ShopDailyDeals, AdsButton, ShopSkins, SkinSelectScreen},
                                           {Leagues},
                                           {LeagueBox},
                                           {Collections, DailyTasks, DailyLogin7},
                                           {Events},
                                           {WeeklyChallenges}};
    // Turns each unlock into the number of its stage. InboxButton, Offers, Leagues gives 0, 2, 3,
    // which is sorted; Leagues before Offers gives 3, 2 and fails. The loop takes the stages by
    // reference, as the subtraction of addresses needs. A feature that is in no stage adds nothing
    // and may come at any time.
    std::vector<ptrdiff_t> order;
    for (const Feature feature : unlocked)
      for (const std::vector<Feature>& stage : stages)
        if (Contains(stage, feature)) order.push_back(&stage - stages);
    EXPECT_TRUE(std::ranges::is_sorted(order)) << Join(unlocked, ", ");

    // Runs over the whole enumeration, so a new feature fails here until the course unlocks it for
    // good. UnpackFirstCar is left out; IsLedThroughEveryLesson checks it alone.
    for (const EnumInfo::Member& member : EnumOf<Feature>().Members()) {
      const auto feature = static_cast<Feature>(member.value);
      if (feature == MaxValue || feature == UnpackFirstCar) continue;
      EXPECT_TRUE(Contains(unlocked, feature) && FeaturesLocker::IsUnlockedPersistent(feature))
          << member.name;
    }
  }

  void ExpectEachRewardOnce() {
    EXPECT_EQ(tutorialBoxesGot, 1);
    EXPECT_TRUE(Profile::HasCar(schema::CarBaseId::Boxbolter_V01));
    EXPECT_FALSE(Profile::HasOneTimeReward("tutorial_vehicle_box_with_car"));

    // A lesson that starts over may ask for its rewards again.
    const auto possessions = [] {
      // Covers what a repeated reward could add to: money, trophies, boxes and cars. The tuples
      // are compared as a whole.
      return std::tuple(Profile::GetCashByType(schema::TCashType::Coin),
                        Profile::GetCashByType(schema::TCashType::LeagueTrophies),
                        LootboxStatus::GetFilledSlotsCount(), Profile::Instance()->CarList().size());
    };
    const auto before = possessions();
    // Only rewards that the player has already had are asked for again. One that he hasn't had
    // would be granted and change the count.
    for (const char* id :
         {"tutorial_comics_CarLowRank", "tutorial_comics_CarUpgrade", "tutorial_comics_Collections",
          "tutorial_comics_VehicleBox", "tutorial_vehicle_box_without_car"})
      if (Profile::HasOneTimeReward(id)) server::AddOneTimeReward(id);
    // The same for the lesson's race: its end is reported a second time, but only if its box has
    // been claimed.
    if (TutorialProcessor::Utils::IsTutorialBoxClaimed()) server::EndTutorialRace({.mvp = true});
    ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
    // The comparison has to see what the server holds, since the client might not know of
    // something given twice.
    DropConnection();  // fetches the server's profile
    EXPECT_EQ(possessions(), before);
    // The refusals of the repeated requests are expected, so their message is taken out of the
    // log.
    log.Take("was given before");
  }

  // The challenge asks for another tier on every day.
  static void OpenWeeklyChallengeWithFittingCar() {
    // Counts on at least one car of the active tier in the whole list; the result is used without
    // a check.
    const Profile::CarPtr car = *std::ranges::find_if(CarInfo::CarAllList(), [](const auto& each) {
      return each->data->tier == WeeklyChallengeManager::Instance()->ActiveTier();
    });
    // Takes several calls to get there. Without a fitting car it asks for one and returns, and a
    // later call finds it in the profile.
    if (!Profile::HasCar(car->BaseId())) return void(server::CheatAdd(car->id));
    // Until the lesson about changing the car is complete, the choice is left to that lesson, or
    // its steps would have nothing to teach.
    if (TutorialManager::IsBlockComplete(Block::WeeklyChallengeBeforeRaceChangeCar))
      Profile::Instance()->Fleets().CurrentFleet().SelectCurrentCar(car->BaseId());
    GoToGarage();
    WeeklyChallengeScreen::Open();
  }

  // First opens the screen, then races if no race is on record, and taps the tab only when both
  // are done. Each is a call of its own.
  void OpenWeeklyTab(const char* name) {
    if (!Stack().IsTop<WeeklyChallengeScreen>()) return WeeklyChallengeScreen::Open();
    // The tabs are explained after a race, which a restart forgets.
    if (!WeeklyChallengeManager::Instance()->RaceIsComplete())
      return Click("WeeklyChallengeScreenView.raceButton");
    Tap(GetFirstChildByName(Stack().Top()->Object(), name)->Get<AnchoredRect>()->ScreenRect().Center());
  }

  static void ExpectFirstPremiumRewardInColour() {
    const auto bar = Stack().GetScreen<SeasonsScreen>()->Object().GetAllInChildren<SeasonsScreenBarItem>();
    // Looks for the first level's item with reward index 1. The step that calls this is shown on
    // the race pass screen, so the screen and its bar exist.
    const auto item = std::ranges::find_if(
        bar, [](const auto& each) { return each->Level() == 1 && each->RewardIndex() == 1; });
    const auto card = (*item)->RewardHolder()->GetInChildren<UIGrayscaleWithTint>();
    // An amount of 0 leaves the picture its full colour.
    EXPECT_EQ(card->Object().GetInChildren<Image>()->material->GetNumber("_GrayscaleAmount"), 0);
  }

  // The expected words come from the lesson's race itself, so another goal or language doesn't
  // break the check.
  static void ExpectRaceOfLessonOnCard() {
    const schema::TRaceGoalType goal = TutorialProcessor::Instance()->LeagueRace()->goal.type;
    EXPECT_EQ(Find("UIRaceGoal.titleLabel")->Get<Label>()->PlainText(), Localize(RaceGoal::TypeToText(goal)));
  }

  void StartDailyDelivery() {
    if (ScreensByName::IsTop("ShopScreenWithTabs")) return Click("ShopDailyVaziruruView.claimButton");
    GoToGarage();
    ShopScreenWithTabs::Open(ShopScreenWithTabs::CenteredOn::Gold);
  }

 private:
  bool _comesFromGarage = false;
};

TEST_F(NewPlayer, IsLedThroughEveryLesson) {
  isBestOfTeam = true;
  // The return value is false throughout, as nothing here interrupts the game, and the player goes
  // on to tap the step's target.
  onNewStep = [](const std::string& uid) {
    if (uid == "seasons_pass_reward") ExpectFirstPremiumRewardInColour();
    if (uid == "leagues_intro") server::CheatAdd("small_box_1");  // which the boxes' lesson leaves alone
    return false;
  };
  ASSERT_NO_FATAL_FAILURE(PlayIntroRace());
  ASSERT_NO_FATAL_FAILURE(PlayFirstRun());
  EXPECT_TRUE(TutorialManager::IsBlockComplete(Block::LeaguesTrophies));
  EXPECT_TRUE(Profile::HasCar(schema::CarBaseId::Boxbolter_V01));
  EXPECT_EQ(tutorialBoxesGot, 1);
  EXPECT_EQ(LootboxStatus::StatusFor(0).state, LootboxStatus::State::Empty);
  // The box given at leagues_intro must still be new, although the lesson about boxes has been
  // played to its end.
  EXPECT_EQ(LootboxStatus::StatusFor(1).state, LootboxStatus::State::NewBox);
  ASSERT_NO_FATAL_FAILURE(PlayLaterLessons());
  ASSERT_NO_FATAL_FAILURE(PlayIntoNextDay());

  ExpectEveryFeatureUnlockedInOrder();
  EXPECT_TRUE(FeaturesLocker::IsUnlocked(Feature::UnpackFirstCar));
  EXPECT_TRUE(HasSeen("league_race_reward_mvp"));

  // No announcement or offer has broken a lesson off.
  EXPECT_EQ(Profile::Client().tutorialProgress.size(), 19u);
  // A start count of 1 shows that no lesson had to begin again. One that was skipped is as good as
  // a complete one here.
  for (const auto& lesson : Profile::Client().tutorialProgress)
    EXPECT_TRUE(lesson->startCount == 1 && (*lesson->isComplete || *lesson->isSkipped)) << *lesson->blockName;
}

// Plays on by RACE alone. LESSON_TAPS prints what was asked of the player between the races.
TEST_F(NewPlayer, MeetsOneNewThingBetweenTwoRaces) {
  constexpr int races = 12, mostTaps = 7;  // a lesson, and the result of the race before
  const auto raceOn = [this] { RaceOn(); };
  // PlayUntil asks this after every glance, so its expectations watch the menus all the way to the
  // race, and not only at its start.
  const auto isRacing = [] {
    EXPECT_TRUE(SeasonsManager::IsSeasonUnlocked() || !ScreensByName::InStack("SeasonsLevelUpPopup"));
    const Ref<SceneObject> trophyBadge = Find("WidgetsTopInfoController.trophyNotify");
    EXPECT_TRUE(Tutorial().IsTutorialComplete() || !trophyBadge || !trophyBadge->IsActive());
    return bool(Race::Instance());
  };
  // Makes the player follow the announcement of the leagues at once, instead of pressing the
  // button that puts it off.
  putsLeaguesOff = false;
  onNewStep = [](const std::string& uid) {
    if (uid == "leagues_race_unlock") ExpectRaceOfLessonOnCard();
    return false;
  };
  ASSERT_NO_FATAL_FAILURE(StartAfterIntroRace());
  server::CheatAdd("SeasonExp#500");  // as a letter may bring it
  for (int race = 1; race <= races; ++race) {
    ASSERT_TRUE(PlayUntil(isRacing, raceOn));
    // The manager may still hold a campaign race while another mode is played, so both are asked.
    // Outside the campaign the mode serves as the name.
    const std::string name = CampaignManager::Instance()->CurrentRace() && Race::IsCampaign()
                                 ? CampaignManager::Instance()->CurrentRace()->Id()
                                 : ToText(RaceEndController::CurrentMode());
    if (std::getenv("LESSON_TAPS"))
      std::cout << "--- " << forcedTaps.size() << " taps before " << name << "\n  "
                << Join(forcedTaps, "\n  ") << std::endl;
    EXPECT_LE(forcedTaps.size(), size_t(mostTaps)) << Join(forcedTaps, "\n");
    // Emptied at the start of the race, so what its result asks for counts towards the next gap.
    forcedTaps.clear();
    // No errand is needed, because the player finishes a race by himself.
    ASSERT_TRUE(PlayUntil([] { return !Race::Instance(); }));
  }
}

// The leagues' lesson waits while he races with a friend. The trophy road's first reward may come before it, from another
// device even before the leagues are open, and so many boxes that the free one finds no place.
TEST_F(NewPlayer, IsTaughtTheLeaguesAlsoAfterHisFirstTrophiesAndBoxes) {
  const auto raceOn = [this] { RaceOn(); };
  ASSERT_NO_FATAL_FAILURE(StartAfterIntroRace());
  server::CheatAdd("LeagueTrophies#30");
  // Drives one race to its end, so that the trophies are there before any lesson of the leagues.
  ASSERT_TRUE(PlayUntil([] { return bool(Race::Instance()); }, GoToGarage));
  ASSERT_TRUE(PlayUntil([] { return ScreensByName::IsTop("GarageScreen"); }, GoToGarage));
  AutomaticPopups::OnRaceStarted();  // the next lesson needn't wait for its turn
  Pass(3);
  ASSERT_FALSE(TutorialManager::IsRunning()) << "the trophy road's button is off";
  // Goes straight to the server, past the client's trophy road, as a claim on another device
  // would.
  server::GetTrophyRoadReward({.trophyRoadMilestone = 30});
  // A tutorial that has ended also stops the wait, so that this failure is reported below at once
  // and not as a player who is stuck.
  ASSERT_TRUE(PlayUntil(
      [] { return FeaturesLocker::IsNewUnlock(Feature::Leagues) || Tutorial().IsTutorialComplete(); },
      raceOn));
  // Leaves the lesson's box without a free place, and the next call keeps a box unlocking, so
  // there is neither room nor a timer to start.
  server::CheatAdd("small_box_1#5");
  server::StartOpenLootbox(1);
  ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
  ASSERT_FALSE(Tutorial().IsTutorialComplete());
  ASSERT_TRUE(PlayUntil([] { return FeaturesLocker::IsUnlocked(Feature::DailyTasks); }, raceOn));
  EXPECT_TRUE(PlayUntil([] { return Tutorial().IsTutorialComplete(); }, raceOn));
  ASSERT_TRUE(PlayLesson(Block::LeaguesBox, raceOn));
  EXPECT_EQ(tutorialBoxesGot, 1);
  EXPECT_TRUE(FramesUntil([] { return LootboxStatus::StatusFor(0).state == LootboxStatus::State::Empty; }));
  EXPECT_EQ(LootboxStatus::GetFilledSlotsCount(), 4);
  EXPECT_FALSE(HasSeen("leagues_lootbox_unlock")) << "while another box unlocks, there is no timer to start";
}

// The server counts a race of an earlier run of the game, whose report has waited for its answer.
TEST_F(NewPlayer, GoesOnWithALessonWhenALateRaceIsCounted) {
  // The -1 stays if the step below is never shown, and then the expectation of 0 fails.
  int syncs = 0, syncsInLesson = -1;
  const Living listener;
  onNewStep = [&](const std::string& uid) {
    if (uid != "campaign_chapter_select") return false;
    UnansweredReports& reports = UnansweredReports::Current();
    // The server learns of a started race, while its end is only kept as a report to be sent, as
    // an earlier run of the game would have left it.
    server::CampaignStartRace("race_1_1", schema::CarBaseId::Slugward_V02, true);
    const schema::TCampaignRaceResultRequest request{.raceId = "race_1_1"};
    reports.SendLater(reports.Keep(schema::TRpcMethod::campaign_end_race, schema::Encode(request)));
    // Added only now, so the syncs of the start aren't counted.
    GameServerLink::onSyncSuccess.Add(&listener, [&] { syncs++; });
    std::optional<bool> isAnswered;
    reports.Send([&](bool answered) { isAnswered = answered; });
    EXPECT_TRUE(FramesUntil([&] { return isAnswered.has_value(); }));
    EXPECT_FALSE(reports.AreDue());
    Pass(2);
    // By now the report has been answered and two more seconds have passed. A count of 0 shows
    // that the sync is held back while the lesson runs.
    syncsInLesson = syncs;
    return false;
  };
  ASSERT_NO_FATAL_FAILURE(StartAfterIntroRace());
  ASSERT_TRUE(PlayLesson(Block::CampaignSimple, GoToGarage));
  EXPECT_EQ(syncsInLesson, 0);
  // The sync was put off and not dropped: exactly one follows the lesson.
  EXPECT_TRUE(FramesUntil([&] { return syncs == 1; }));
  for (const auto& lesson : Profile::Client().tutorialProgress) EXPECT_EQ(lesson->startCount, 1);
}

// Restarts at all steps take more than a minute, so three tests share them out.
enum class Interruption { RestartAtFirst, RestartInLeagues, RestartLater, LostConnection, Party };

// Every step is interrupted when it is first shown. Some lessons end for good that way, so that their later steps are
// never seen; the environment variable LESSON_STEP names one step to interrupt alone.
struct InterruptedPlayer : NewPlayer, testing::WithParamInterface<Interruption> {
  // A friend answers now whether he may join. The player leaves the party again at once.
  void JoinParty() {
    // The friend is made once and stays for all later steps; only the joining is repeated.
    if (!_friend) {
      _friend = OtherPlayer::Join();
      _friend->Call<TRpcMethod::add_to_friends>({.targetProfileId = FriendList::PlayerId()});
      FriendList::AnswerInvite(_friend->id, true);
      _friend->Call<TRpcMethod::group_create>(
          {.gameServerVersion = "1.240", .groupRace = schema::TGroupRace{.slotIdx = 1}});
    }
    const auto isAnswered = [] { return !NetworkServiceManager::IsAwaitingServer(); };
    ASSERT_TRUE(FramesUntil(isAnswered));
    FriendGroup::AskToJoinTo(_friend->id);
    ASSERT_TRUE(FramesUntil(isAnswered));
    _friend->Call<TRpcMethod::group_accept_request>({.player = FriendList::PlayerId()});
    FriendGroup& party = *FriendGroup::Instance();
    ASSERT_TRUE(FramesUntil([&] { return party.PlayerInTeam(_friend->id); }));
    Pass(1);
    // In the menus, joining a party opens the league's screen. During a race it must not, as that
    // would tear the player out of it.
    EXPECT_EQ(ScreensByName::InStack("LeagueScreenV4"), !Race::Instance());
    party.LeaveGroup();
    ASSERT_TRUE(FramesUntil([&] { return !party.IsCreated(); }));
    // Back where lessons start, so that the one broken off can come again.
    if (!Race::Instance()) GoToGarage();
  }

 private:
  std::unique_ptr<OtherPlayer> _friend;
};

TEST_P(InterruptedPlayer, IsNeverLockedOut) {
  log.Allow("Server(client side issue)");  // calls that were on their way
  const char* onlyStep = std::getenv("LESSON_STEP");
  // The step of the best player's reward is shown only to the best of the team, so he is made that
  // when such a step is named.
  isBestOfTeam = onlyStep && std::string_view(onlyStep).ends_with("_mvp");
  onNewStep = [&](const std::string& uid) {
    if (onlyStep && uid != onlyStep) return false;
    // Asks for the latest landmark first. Up to leagues_intro the part is RestartAtFirst, from
    // there on RestartInLeagues, and from campaign_required_class on RestartLater. The landmark
    // belongs to the new part itself, as a step is noted before this runs. Each restart test acts
    // in its own part; the lost connection and the party act at every step.
    const auto part = HasSeen("campaign_required_class") ? Interruption::RestartLater
                      : HasSeen("leagues_intro")         ? Interruption::RestartInLeagues
                                                         : Interruption::RestartAtFirst;
    if (GetParam() == Interruption::LostConnection)
      DropConnection();
    else if (GetParam() == Interruption::Party)
      JoinParty();
    else if (GetParam() == part || onlyStep)
      Restart();
    else
      return false;
    // A lesson may slow time down or stop it. Outside a race nothing of that may be left, or the
    // menus would stand still.
    EXPECT_TRUE(Race::Instance() || Time::Scale() == 1) << uid;
    // If the race still goes on after the interruption, the step is followed as usual; in the
    // menus the player first looks at what is shown now.
    return !Race::Instance();
  };
  ASSERT_NO_FATAL_FAILURE(StartAfterIntroRace());
  ASSERT_NO_FATAL_FAILURE(PlayFirstRun());
  EXPECT_TRUE(HasSeen("leagues_trophyroad_reward")) << "a break in the tutorial's last lesson has ended it";
  ASSERT_NO_FATAL_FAILURE(ExpectEachRewardOnce());
  ASSERT_NO_FATAL_FAILURE(PlayLaterLessons());
  ASSERT_NO_FATAL_FAILURE(PlayIntoNextDay());
  ExpectEveryFeatureUnlockedInOrder();
}

INSTANTIATE_TEST_SUITE_P(, InterruptedPlayer,
                         testing::Values(Interruption::RestartAtFirst, Interruption::RestartInLeagues,
                                         Interruption::RestartLater, Interruption::LostConnection,
                                         Interruption::Party),
                         [](const auto& each) { return ToText(each.param); });

// The window was in the background for ten minutes, so that the race goes on without its lesson; or the player gives it up.
struct LeaguesLesson : NewPlayer, testing::WithParamInterface<std::pair<const char*, void (*)()>> {};

TEST_P(LeaguesLesson, GivesWhatItsRaceBringsOnce) {
  log.Allow("Server(client side issue)");  // calls that were on their way
  const auto [step, interrupt] = GetParam();
  // Strikes once, as the hook runs when a step is first seen. Returning true keeps the player from
  // tapping a target that has gone.
  onNewStep = [step, interrupt](const std::string& uid) {
    if (uid != step) return false;
    interrupt();
    return true;
  };
  const auto raceOn = [this] { RaceOn(); };
  ASSERT_NO_FATAL_FAILURE(StartAfterIntroRace());
  ASSERT_TRUE(PlayUntil([] { return FeaturesLocker::IsUnlocked(Feature::DailyTasks); }, raceOn));
  EXPECT_FALSE(LeagueManager::Instance()->IsTutorial());
  // The race's 30 cups show that it was counted once, broken off or not.
  EXPECT_EQ(LeagueManager::Cups(), 30);
  EXPECT_FALSE(FeaturesLocker::IsUnlocked(Feature::Seasons))
      << "the lesson has held up the player for many races";
  ASSERT_TRUE(PlayLesson(Block::LeaguesBox, raceOn));
  EXPECT_EQ(tutorialBoxesGot, 1);
}

TEST_F(NewPlayer, WhoClosesTheGameOnTheLeaguesFirstRewardMeetsItsLessonNoMore) {
  isBestOfTeam = true;
  onNewStep = [this](const std::string& uid) {
    if (uid != "league_race_reward_mvp") return false;
    Restart();
    return true;
  };
  ASSERT_NO_FATAL_FAILURE(StartAfterIntroRace());
  ASSERT_TRUE(PlayUntil([] { return Tutorial().IsTutorialComplete(); }, [this] { RaceOn(); }));
  const auto raceInLeague = [this] {
    if (ScreensByName::IsTop("LeagueScreenV4")) return Click("LeagueScreenV4.playBtn");
    GoToGarage();
    FeaturesManager::leagues.OpenActual();
  };
  // Another league race gives the lesson its chance to come back. The start counts below then show
  // that it hasn't.
  ASSERT_TRUE(PlayUntil([] { return Race::Instance() && Race::IsLeague(); }, raceInLeague));
  ASSERT_TRUE(PlayUntil([] { return !Race::Instance(); }));
  for (const auto& lesson : Profile::Client().tutorialProgress)
    EXPECT_EQ(lesson->startCount, 1) << *lesson->blockName;
}

// Reconnects as a game does that comes back from the background; the other loads the garage
// straight out of the race.
constexpr auto comeBack = [] { NetworkServiceManager::Instance()->ForceReconnect(); };
constexpr auto giveUp = [] { LoadingSceneManager::StartLoading(SceneName::Garage_new); };
// The plus turns each lambda, which captures nothing, into the plain function pointer that the
// parameter's type names.
INSTANTIATE_TEST_SUITE_P(, LeaguesLesson,
                         testing::Values(std::pair("leagues_teamplayer", +comeBack),
                                         std::pair("leagues_race_reward", +comeBack),
                                         std::pair("leagues_gate1", +giveUp),
                                         std::pair("leagues_race_reward", +giveUp)));

}  // namespace
}  // namespace zr
