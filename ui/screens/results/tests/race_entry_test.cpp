/*
 * Drives the popups a player meets on the way into a race and the hints he gets after losing one,
 * by tapping named controls and reading their labels back. A typical test brings the profile into
 * a state through cheats or server calls, opens a popup, waits until it is on screen, taps, and
 * then checks both the stack and what the callback was told. AwaitServer has to stand between a
 * server call and whatever reads its outcome.
 */
#include <algorithm>

#include "foundation/dev/automatic_popups.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/leagues/league_manager.h"
#include "meta/registry/services_manager.h"
#include "meta/registry/text_service.h"
#include "meta/rewards/item_handlers.h"
#include "meta/upgrades/upgrade_manager.h"
#include "platform/canvas/canvas.h"
#include "race/car/rating/rating_influence.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_stats.h"
#include "schema/find_record.h"
#include "schema/types/campaign.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"
#include "server/calls/developer_calls.h"
#include "server/calls/lootbox_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "testing/sent_events.h"
#include "ui/screens/daily_cards/daily_difficulty_view.h"
#include "ui/screens/daily_cards/daily_reward_item.h"
#include "ui/screens/race_entry/before_race_popup.h"
#include "ui/screens/race_entry/conversion_popup.h"
#include "ui/screens/race_entry/matching_screen.h"
#include "ui/screens/results/common/gameplay_hint.h"
#include "ui/screens/results/tests/results_test.h"
#include "ui/screens/social/friends/friend_group.h"

namespace zr {

namespace {

using RaceEntry = ResultsTest;

// Each pass shows the popup once, closes it with one button and asks again at once. The second
// request must start the race directly: starts goes from 0 to 1 after the close button, and from 1
// to 2 after the race button.
TEST_F(RaceEntry, ThePopupAdvisesOnceInFiveMinutes) {
  int starts = 0;
  Await(ExampleRaces::FillBoxSlots());
  for (const auto& [button, expectedStarts] : {std::pair("closeBtns[1]", 0), std::pair("raceBtn", 1)}) {
    starts = 0;
    AutomaticPopups::SetOn(true);
    AutomaticPopups::TakeTurn("News");  // holds back mere advice
    BeforeRacePopup::CheckLeagueRace([&] { starts++; });
    AutomaticPopups::SetOn(false);
    AwaitScreen("BeforeRacePopup");
    EXPECT_FLOAT_EQ(Stack().Top()->Get<CanvasGroup>()->alpha, 1);  // also after it has once faded out
    // Looked up before the first tap, because the second one has to land on the same spot even if
    // the popup is already going. A double tap may start one race at most.
    const Vec2 point = NamedControls::TapPoint(std::string("BeforeRacePopup.") + button);
    Tap(point), Tap(point);
    Pass(0.5f);
    EXPECT_FALSE(BeforeRacePopup::InStack());
    EXPECT_EQ(starts, expectedStarts);

    BeforeRacePopup::CheckLeagueRace([&] { starts++; });
    EXPECT_EQ(starts, expectedStarts + 1);
    // Six minutes are past the pause of five, so the next pass gets its popup again.
    UnbiasedTime::SetServerTime(UnbiasedTime::Now() + std::chrono::minutes(6));
  }
}

TEST_F(RaceEntry, AnEventsRaceTellsOfTheLeaguesBoxesOnceInASession) {
  while (LootboxStatus::GetFilledSlotsCount() > 0) {
    const int slot = LootboxStatus::GetCheapLootbox().index;
    ASSERT_GE(slot, 0);
    server::BuyOpenLootbox(slot, false);
    AwaitServer();
    AnalyticEventContentUnlock::BeforePickUpLootbox({});  // as the opening screen does
    server::PickUpLootbox(slot, false, false);
    AwaitServer();
  }
  bool hasStarted = false;
  AutomaticPopups::SetOn(true);
  AutomaticPopups::TakeTurn("LeaguesBox");  // after a lesson it is silent
  BeforeRacePopup::CheckEventRace([&] { hasStarted = true; });
  EXPECT_TRUE(hasStarted);
  // The clock moves on by six minutes after each round, so the pause between two popups can't
  // explain the difference: the second round still gets a popup, but with another title.
  for (const bool isTold : {true, false}) {
    AutomaticPopups::SetOn(true);
    BeforeRacePopup::CheckEventRace([] {});
    AutomaticPopups::SetOn(false);
    AwaitScreen("BeforeRacePopup");  // otherwise it advises to upgrade the car
    EXPECT_EQ(TextOf("BeforeRacePopup.title") == "No boxes", isTold);
    Click("BeforeRacePopup.raceBtn");
    Pass(0.5f);
    UnbiasedTime::SetServerTime(UnbiasedTime::Now() + std::chrono::minutes(6));
  }
}

TEST_F(RaceEntry, ANewBoxCanBeBoughtOpenWhileAnotherOneUnlocks) {
  server::CheatAdd("large_box_3");
  AwaitServer();
  // Taken before the other slots are filled, while the box just granted is still the last one:
  // with three boxes its index is 2. Read later, the count could point at another box.
  const int large = LootboxStatus::GetFilledSlotsCount() - 1;
  Await(ExampleRaces::FillBoxSlots());
  server::StartOpenLootbox(large);
  AwaitServer();
  ASSERT_NE(LootboxStatus::GetCheapLootbox().index, large);
  BeforeRacePopup::CheckLeagueRace([] {});
  AwaitScreen("BeforeRacePopup");
  ClickTo("BeforeRacePopup.firstBtn", "LootboxOpeningScreen");
}

TEST_F(RaceEntry, ABoxThatGetsReadyWhileItIsOfferedOpens) {
  Await(ExampleRaces::FillBoxSlots());
  BeforeRacePopup::CheckLeagueRace([] {});
  AwaitScreen("BeforeRacePopup");
  // The popup was built while this box was still closed. Its button must lead to the opening
  // screen even after the change.
  server::BuyOpenLootbox(LootboxStatus::GetCheapLootbox().index, false);  // as another device does
  AwaitServer();
  ClickTo("BeforeRacePopup.firstBtn", "LootboxOpeningScreen");
}

TEST_F(RaceEntry, ACancelledSearchStartsNoRaceHoweverLateItsAnswerIs) {
  ExampleRaces::SelectLeagueRace(schema::TRaceGoalType::RaceCup);
  RaceEndController::SetMode(schema::TRaceMode::League);
  RaceEndController::SetTargetEvent(LeagueManager::Instance()->GetLeagueSlotManager().GetCurrentRaceEvent());
  FriendGroup::Instance()->CreateGroup([] {});  // nobody has come to it yet
  AwaitServer();
  for (const char* grantedRace : {"granted", ""}) {
    // The hold guarantees that the cancel comes first and the answer after it. Without it the
    // answer could arrive within the two frames and start the race before the tap.
    SetServerOnHold(true);
    LeagueManager::Instance()->StartOfflineRaceEx(grantedRace);
    ASSERT_TRUE(MatchingScreen::IsActive());
    Frames(2);
    Click("LoadingScreenSingle.btnCancel");
    SetServerOnHold(false);
    AwaitServer();
    Pass(8);
    EXPECT_FALSE(MatchingScreen::InStack());
    EXPECT_FALSE(Race::Instance());
  }
}

TEST_F(RaceEntry, SurplusPartsBecomeGearsAndARefusedConversionStaysOpen) {
  server::CheatAdd("CratePoint#30");
  AwaitServer();
  const Profile::CarPtr car =
      Profile::GetCarById("Gillrider_V01");  // of the best tier, as the crate wants it
  const auto tier = FindRecord(RemotePrefabsManager::Prefabs().carTierSettings,
                               &schema::TCarTierSettings::tier, car->data->tier);
  std::vector<bool> answers;
  // The columns are the kind of conversion, whether the player can pay for it, and whether a toast
  // tells of it. Both crate rounds ask for the same thing, but crate points are granted just once
  // above, so the second must be refused.
  for (const auto& [type, isEnough, isAnnounced] : {std::tuple(UvpConversionTypes::Mail, true, false),
                                                    {UvpConversionTypes::Crates, true, true},
                                                    {UvpConversionTypes::Crates, false, true}}) {
    const int needed = UpgradeManager::GetMaxUpgradePartsCount(*car);
    // Offers ten parts more than the car can still use. If it needs 40, the popup opens with 50,
    // shows x40 and turns the other 10 into gears: at 25 gears a part the label reads 250.
    ConversionPopup::Open(car, needed + 10, UniversalPartHandler::GetIdForTier(schema::CarTier::Tier3), type,
                          [&](bool success, schema::CarModel) { answers.push_back(success); });
    Pass(0.5f);
    EXPECT_EQ(TextOf("RewardItemCarParts.countLabel"), Format("x{0}", needed));
    const std::string gears = Format("{0}", 10 * *tier->gearsPerPart);
    EXPECT_EQ(TextOf("RewardItemCurrency.countLabel"), gears);
    Click("ConversionPopup.btnConvert");
    AwaitServer();
    EXPECT_EQ(ConversionPopup::InStack(), !isEnough);
    ASSERT_EQ(IsShown("ToastNotification.label"), isAnnounced);
    if (isAnnounced) {
      EXPECT_TRUE(TextOf("ToastNotification.label").ends_with(gears));
    }
  }
  EXPECT_EQ(answers, (std::vector{true, true, false}));
  EXPECT_EQ(SentEvents("content_unlock").back()["reward_id"].AsText(), "wildcard_T3");
}

TEST_F(RaceEntry, TheDailyCardsShowTheirStates) {
  const auto place = [](const char* layout) {
    return Copy(Resources::LoadTemplate(layout), Stack().Top()->Object());
  };
  const Ref<DailyRewardItem> day = place("ui/daily_cards/reward")->Get<DailyRewardItem>();
  day->Repaint(3, false, "Gear#300", DropType::Currency, true);
  Frames(2);
  EXPECT_EQ(TextOf("DailyRewardItem.dayLabel"), "Day 3");
  EXPECT_TRUE(IsShown("DailyRewardItem.glow") && IsShown("DailyRewardItem.currency"));
  // The same card goes from ready to collected to another day's box, so a repaint must also clear
  // what the one before it switched on, such as the glow.
  day->RepaintAsCollected();
  Frames(2);
  EXPECT_TRUE(IsShown("DailyRewardItem.receivedMark") && !IsShown("DailyRewardItem.glow"));
  day->Repaint(4, false, "supply_box", DropType::Lootbox, false);
  Frames(2);
  Click("DailyRewardItem.btn");
  ASSERT_TRUE(ScreensByName::IsTop("LootboxInfoPopup"));
  // The popup has to be gone before the next layout is placed, since that is hung below the top
  // screen and would otherwise go with the popup.
  ScreensByName::RemoveFromStack("LootboxInfoPopup");
  Frames(2);

  DifficultyViewModel model;
  model.avaliable = model.animateUnlock = true;
  model.factoryBlueprintCount = 2;
  place("ui/daily_cards/difficulty")->Get<DailyChallangeDifficultyView>()->Repaint(model, {}, {}, {});
  EXPECT_TRUE(IsShown("DailyChallangeDifficultyView.lockIcon"));
  Pass(1);
  EXPECT_FALSE(IsShown("DailyChallangeDifficultyView.lockIcon"));
  EXPECT_EQ(TextOf("DailyChallangeDifficultyView.factoryBlueprintsReward.tooltipDescLabel"),
            "Factory blueprint: upgrades cars of its tier from level 9 to 11.");
}

TEST_F(RaceEntry, ALostRaceBringsTheHintThatWouldHaveHelped) {
  using enum RaceStatsType;
  constexpr std::string_view id = "race_3_1";  // the next one of this player
  const auto record =
      FindRecord(RemotePrefabsManager::Prefabs().campaignRacesPrefab, &schema::TCampaignRacePrefab::id, id);
  Await(ExampleRaces::DriveCarOfClass(schema::CarClass::Sport));
  CampaignManager::Instance()->StartRace(CampaignManager::Instance()->GetActiveRaceById(id));
  ASSERT_TRUE(FramesUntil([] { return RaceEndController::IsGameStarted(); }));
  const TextService& texts = *ServicesManager::GetTextService();
  GameplayHint& hint = SceneObject::Create("hint").Add<GameplayHint>();
  const int rank = RatingInfluence::CalculateDeltaRating(0);
  // Stands in for a lost race without driving one: it writes the player's counts and then raises
  // by hand the event that the hints follow. The race itself goes on, so the last step can still
  // win it.
  const auto lose = [&](const std::map<RaceStatsType, int>& counts, int missingRank) {
    // The recommendation is set relative to rank, so missingRank says how far the car falls short:
    // with 0 it just suffices, with 50 it is 50 too weak.
    record->recommendedRank = rank + missingRank;
    RaceStats::ResetStatsForAllParticipants();
    for (const auto& [stat, count] : counts)
      RaceStats::AddStatsForCar(PlayerContext::PlayerId(), stat, count);
    RaceEndController::onResultKnown.SafetyInvoke();
  };

  // Good enough in every respect to bring no hint. The cases below each spoil one count of it, so
  // that a hint can be traced to its cause.
  const std::map<RaceStatsType, int> flawless{
      {SingleNitro, 12}, {NitroFlash, 9}, {DriftPerfect, 5}, {Nitro, 6}, {StartPerfect, 1}};
  lose(flawless, 0);
  EXPECT_TRUE(texts.HintsForLostRace().empty());
  struct Case {
    const char* hint;
    RaceStatsType stat;
    int count = 0, missingRank = 0;
  };
  for (const Case& lost :
       {Case{"Burn your nitro early and often", SingleNitro, 3},
        Case{"Use nitro again just before it runs out", NitroFlash},
        Case{"The longer you drift", DriftPerfect, 1}, Case{"Steer for the bottles", Nitro, 1},
        Case{"Have the needle in the green", StartPerfect}, Case{"Keep clear of traffic", Destroyed, 1},
        Case{"Steer gently", WallCollisions, 2}, Case{"Upgrade your car", Nitro, 4, 50}}) {
    std::map<RaceStatsType, int> counts = flawless;
    // Replaces a count of the flawless race or adds one that it lacks, such as Destroyed. In the
    // last case a Nitro count of 4 and a car 50 too weak must bring the advice to upgrade, not the
    // one about bottles that a count of 1 brings.
    counts[lost.stat] = lost.count;
    lose(counts, lost.missingRank);
    for (const std::string& text : {texts.GetRandomHint(), hint.GetHintText()})
      EXPECT_NE(text.find(lost.hint), std::string::npos) << lost.hint << ": " << text;
  }

  // Whoever steers through the bends, as other games want it, hears of that before a wreck or unused flashes.
  lose({{SingleNitro, 9}, {WallCollisions, 7}, {Destroyed, 1}}, 0);
  EXPECT_TRUE(texts.HintsForLostRace().front().starts_with("Steer gently"));

  // Whoever does nothing hears of the most telling first, and after the next race of another one.
  std::vector<std::string> first;
  for (int race = 0; race < 3; ++race) {
    lose({}, 0);
    first.push_back(texts.HintsForLostRace().front());
  }
  // Three equal races in a row: the hint that led last is passed over once and leads again in the
  // third, so the order is A, B, A.
  EXPECT_TRUE(first[0].starts_with("Burn your nitro") && first[1] != first[0] && first[2] == first[0]);
  Await(ExampleRaces::FinishRace(Outcome::Win, "CampaignResultScreen"));
  EXPECT_TRUE(FramesUntil([&] { return texts.HintsForLostRace().empty(); }));  // when the car has rolled out
}

using Hints = WorldTest;

TEST_F(Hints, TheLatestOnesDoNotComeAgain) {
  GameplayHint& hint = SceneObject::Create("hint").Add<GameplayHint>();
  hint.hintData = {.uniqueShowPeriod = 3, .hints = {"a", "b", "c", "d", "e"}};
  std::vector<std::string> shown;
  for (int i = 0; i < 30; i++) {
    const std::string text = hint.GetHintText();
    // Looks back at three texts at most, and at fewer while the list is short: at i = 1 there is
    // just one. With three of five hints ruled out, two are left to draw from.
    EXPECT_EQ(std::count(shown.end() - std::min(i, 3), shown.end(), text), 0);
    shown.push_back(text);
  }
  // A period as long as the list rules out all five, which must give no text and one log entry
  // rather than a repeat.
  hint.hintData.uniqueShowPeriod = 5;
  EXPECT_EQ(hint.GetHintText(), "");
  EXPECT_EQ(log.Take("not enough hints"), 1);
}

TEST_F(Hints, ThoseAboutALockedFeatureWait) {
  GameplayHint& hint = SceneObject::Create("hint").Add<GameplayHint>();
  hint.hintData = {.hints = {"a", "Daily tasks earn experience for the race pass."}};
  // Just the free hint ends in a; the other one ends in a full stop. A single draw could pass by
  // luck, hence the twenty.
  for (int i = 0; i < 20; i++) EXPECT_TRUE(hint.GetHintText().ends_with("a"));
}

}  // namespace

}  // namespace zr
