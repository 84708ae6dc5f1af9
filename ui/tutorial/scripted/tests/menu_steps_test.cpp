/*
 * Checks the tutorial steps of the menus without playing up to them: a step's object is created
 * directly in the garage, frames run, and the processor is asked which step is current or
 * complete. Client and server profiles are edited in place to put the player into the situation a
 * step expects. Steps may end by themselves, by a tap, by an event or when their object is
 * switched off, and the tests are grouped by that. The last ones cover the helper components that
 * scenes carry and the wait for a lootbox that isn't there.
 */
#include "foundation/time/unbiased_time.h"
#include "meta/tutorial/scripted/tutorial_step_base.h"
#include "meta/tutorial/tutorial_processor.h"
#include "platform/canvas/text/label.h"
#include "platform/content/content_tree.h"
#include "platform/core/format.h"
#include "platform/core/json.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "platform/scene/object_tree.h"
#include "schema/types/lootboxes.h"
#include "schema/types/tutorial.h"
#include "server/profile/profile.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/screens/startup/auth_scene_manager.h"
#include "ui/tests/screen_driver.h"
#include "ui/tutorial/scripted/hints/tutorial_scene_components.h"
#include "ui/tutorial/scripted/hints/tutorial_switches.h"
#include "ui/tutorial/scripted/hints/tutorial_tap_receiver.h"

namespace zr {
namespace {

// Steps that are placed by hand in the garage of a player whose scripted tutorial is still open.
class MenuSteps : public ScreenTest {
 protected:
  using enum TutorialStepName;

  void SetUp() override {
    StartGame();
    // Comes after the start of the game, which fills the profile.
    Profile::Client().tutorialComplete = false;
  }
  // The highlight is registered before the step exists, so the step can find it from its first
  // frame. Without a type the class follows from the name: Step4Leagues gives
  // "TutorialStep4Leagues". The cast is unchecked, so a type that is passed must derive from
  // TutorialStepBase.
  static TutorialStepBase& Place(TutorialStepName name, bool hasHighlight = true, std::string type = {}) {
    if (hasHighlight) {
      auto& highlight = SceneObject::Create("highlight").Add<TutorialUIAccentComponent>();
      highlight.tutorialSteps = {name};
      highlight.Register();
    }
    if (type.empty()) type = Format("Tutorial{0}", name);
    return static_cast<TutorialStepBase&>(SceneObject::Create("step").AddComponent(*FindType(type)));
  }
  // Not a plain getter: it runs three frames first, so that a finished step can hand over to the
  // next.
  TutorialStepName Running() {
    Frames(3);
    return Tutorial().CurrentStep();
  }
  TutorialStepName AfterTap() {
    TutorialUITapReceiver::InvokeOnTap();
    Pass(0.2f);
    return Running();
  }
  static std::vector<std::string> Saved() { return *Profile::Client().tutorialCompleteSteps; }
};

// The steps are placed out of order on purpose: Step8WildParts comes before Step4Leagues here but
// has to run after it.
TEST_F(MenuSteps, StartInOrderOnceTheyMayAndAreSavedAtTheirPoints) {
  Place(Step10FinishTutorial).doNotStartAutomatically = true;
  Place(Step8DailyTasksInfo).requiredCompleteSteps = {Step8WildParts};
  Place(Step8WildParts).isReturnPoint = true;
  Place(Step4Leagues);
  // Has no highlight, and is expected not to become current at any point below.
  Place(Step4LeagueSelectTap, false);
  Place(Step8DailyTasksBox).isSavePoint = true;

  EXPECT_EQ(Running(), Step4Leagues);
  EXPECT_EQ(AfterTap(), Step8DailyTasksBox);
  // Step4Leagues is complete by now but is no save point, so nothing has been stored.
  EXPECT_TRUE(Saved().empty());
  EXPECT_EQ(AfterTap(), Step8WildParts);
  // Completing the save point stores the earlier step along with its own.
  EXPECT_EQ(Saved(), (std::vector<std::string>{"Step4Leagues", "Step8DailyTasksBox"}));
  EXPECT_EQ(AfterTap(), Step8DailyTasksInfo);
  // Step10FinishTutorial is still open, but it doesn't start automatically and so has to be
  // forced.
  EXPECT_EQ(AfterTap(), None);

  TutorialProcessor::Instance()->ForceStartStep(Step10FinishTutorial);
  EXPECT_EQ(Running(), Step10FinishTutorial);
  AfterTap();
  EXPECT_FALSE(Tutorial().EnableTutorial());
  EXPECT_TRUE(TutorialProcessor::JustFinishTutorial());
}

TEST_F(MenuSteps, ThoseWithNothingToTeachEndByThemselves) {
  const auto expectToEnd = [this](std::initializer_list<TutorialStepName> steps) {
    for (const TutorialStepName step : steps) {
      Place(step);
      // No tap is sent, so the step must complete on its own within three seconds.
      EXPECT_TRUE(FramesUntil([step] { return Tutorial().IsStepComplete(step); }, 3)) << ToText(step);
    }
  };
  expectToEnd(
      {Step6TimerLootbox, Step6LootboxBack, Step7LeagueProgress, Step8UpgradeBack, Step8DailyTasksPick});
  // This one was not placed; it has been completed along with one of the steps above.
  EXPECT_TRUE(Tutorial().IsStepComplete(Step7LeagueBack));

  // The player has driven the offline races and is opening a box.
  schema::ServerProfile& profile = Profile::Server();
  profile.tutorialProfile.Edit().offlineRacesCounter = 4;
  // The start time is now, so the box counts as being opened but isn't ready.
  profile.lootboxInventory.Edit().slots = {std::make_shared<schema::LootboxSlot>(
      schema::LootboxSlot{.type = "box", .startTime = UnbiasedTime::ToUnixMiliSeconds()})};
  expectToEnd({Step6UnlockLootbox, Step8CheckLootbox, Step8CheckLootboxAgain, Step8DailyTasksGarage});

  // Without a car there is no drift to keep.
  for (const char* type : {"TutorialStep2DriftKeep", "TutorialStep2DriftRelease"}) {
    // Both classes run under the same step name, so the processor is cleared before each is
    // placed.
    Tutorial().Clear();
    Place(Step2DriftKeep, true, type);
    EXPECT_TRUE(FramesUntil([] { return Tutorial().IsStepComplete(Step2DriftKeep); }, 3)) << type;
    EXPECT_EQ(Time::Scale(), 1);
  }

  // Who has been to the tutorial's event has learnt everything.
  profile.achievementRewardReceived.Edit().push_back("tutorial_event_1");
  Place(Step9GarageEvent);
  // The reward ends the whole tutorial, not just the step that was placed.
  EXPECT_TRUE(FramesUntil([] { return !Tutorial().EnableTutorial(); }, 3));
}

TEST_F(MenuSteps, TheOthersEndWithATapOrWithTheScreenThatTheyTeach) {
  for (const TutorialStepName name :
       {Step4LeagueSelectInfo, Step4LeagueSelectTap, Step5Result, Step7LeagueReward, Step7LeagueBack,
        Step8GarageUpgrade, Step8SelectCar, Step8OfflineLeagueReward, Step8OfflineLeagueTapRace,
        Step8OfflineLeagueRewardRace, Step8EventDisabled, Step9EventList, Step9EventDescription,
        Step9LaunchEvent}) {
    TutorialStepBase& step = Place(name);
    AfterTap();
    // Some steps are done after the tap. The others must still be running, and switching off their
    // object stands for the closing of the screen they belong to.
    if (!step.IsComplete()) {
      EXPECT_EQ(Running(), name);
      step.Object().SetActive(false);
    }
    EXPECT_TRUE(step.IsComplete()) << ToText(name);
  }
  TutorialStepBase& first = Place(Step1LaunchFirstRace);
  EXPECT_EQ(Running(), Step1LaunchFirstRace);
  // No frame runs between the event and the check, so the step must complete inside the call.
  AuthSceneManager::onShowNext.SafetyInvoke();
  EXPECT_TRUE(first.IsComplete());
}

TEST_F(MenuSteps, WhatScenesCarryForTheTutorialActsWhileItRuns) {
  std::vector<TutorialStepName> shown;
  const Living listener;
  TutorialElementNotification::onElementEnable.Add(&listener,
                                                   [&](TutorialStepName step) { shown.push_back(step); });
  // The listener above is added before this tree enters the world, because the notification is
  // sent when its element is enabled.
  const Ref<SceneObject> holder = ReadTemplate("holder", Json::Parse(R"({
    "components": { "TutorialContentActivator": {}, "TutorialElementNotification": { "stepName": "Step7LeagueProgress" } },
    "children": [
      { "name": "top", "components": { "TutorialUIChildOrder": {} } },
      { "name": "content", "active": false },
      { "name": "skip", "components": { "TutorialSkipButton": {} } },
      { "name": "lamp", "components": { "TutorialLayerSwitch": { "desiredStep": "Step6TimerLootbox", "target": ".", "layer": "UI" } } },
      { "name": "greeting", "components": { "Label": { "text": "Hi, <playername>!" }, "LabelSetPlayerName": { "label": "." } } }] })"));
  // The template has only been read so far; entering the scene is what brings its components to
  // life.
  ObjectTree::Current().Enter(*holder, nullptr, world.ActiveScene());
  Frames(1);
  EXPECT_EQ(shown, (std::vector{Step7LeagueProgress}));
  // It was the first child and has moved to the end, which on a canvas means that it is drawn over
  // its siblings.
  EXPECT_EQ(holder->Children().back()->name, "top");
  EXPECT_TRUE(holder->Find("content")->IsActive());
  EXPECT_FALSE(holder->Find("skip")->IsActive());
  EXPECT_EQ(holder->GetInChildren<Label>()->text.find("<playername>"), std::string::npos);
  // Remembered so that Return can be checked against the layer the object really had.
  const int layer = holder->Find("lamp")->layer;
  TutorialLayerSwitch::Switch(Step6TimerLootbox);
  EXPECT_EQ(holder->Find("lamp")->layer, Layers::Find("UI"));
  TutorialLayerSwitch::Return(Step6TimerLootbox);
  EXPECT_EQ(holder->Find("lamp")->layer, layer);
}

TEST_F(MenuSteps, AMissingBoxIsAskedForAgainAndSkippedAfterFiveSeconds) {
  // The server already counts the race's reward as received, yet the player has no box.
  Profile::Server().achievementRewardReceived.Edit().push_back("end_tutorial_race");
  TutorialStepBase& step = Place(Step6GarageLootbox);
  ASSERT_TRUE(FramesUntil(WaitPopupScreen::InStack));
  // The popup stays while the box is asked for; once it closes the box must be there, with the
  // step still open to teach it.
  ASSERT_TRUE(FramesUntil([] { return !WaitPopupScreen::InStack(); }));
  EXPECT_TRUE(TutorialProcessor::Utils::IsTutorialBoxAvailable());
  EXPECT_FALSE(step.IsComplete());

  // The first step must be gone at once, so that a second one of the same name can start afresh.
  DestroyNow(Ref<SceneObject>(step.Object()));
  Tutorial().Clear();
  Place(Step6GarageLootbox);
  const auto isSkipped = [] {
    // The condition changes the profile as well: it empties the slots at every check, so that a
    // box that arrives is taken away again.
    Profile::Server().lootboxInventory.Edit().slots.Edit().clear();
    return Tutorial().IsStepComplete(Step6LootboxBack);
  };
  // The two waits bracket the limit: not yet after 4.9 seconds, but by 5.4. A skip shows in
  // Step6LootboxBack, a later step that was not placed.
  EXPECT_FALSE(FramesUntil(isSkipped, 4.9));
  EXPECT_TRUE(FramesUntil(isSkipped, 0.5));
}

}  // namespace
}  // namespace zr
