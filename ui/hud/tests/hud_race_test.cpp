/*
 * Runs whole races with the real HUD and compares what its widgets show with what the session
 * knows. A test starts a named race, lets frames pass, then brings about an event through input, a
 * direct call or an invoked callback, and looks at labels, fills, animators or visibility. Widgets
 * react in a later frame, and some only sample their values, so most checks come after a few
 * frames or wait for a condition with a limit. Several tests repeat an event, because a widget
 * that works once may fail to reset itself.
 */
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/score_settings.h"
#include "foundation/upward/current_race.h"
#include "meta/campaign/active_campaign_race.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/events/active_game_event.h"
#include "meta/events/game_event_goals.h"
#include "meta/events/game_events_manager.h"
#include "platform/animation/animator.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/painter.h"
#include "platform/canvas/text/label.h"
#include "platform/core/application.h"
#include "platform/input/input.h"
#include "platform/particles/sprite_renderer.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_drift_manager.h"
#include "race/car/rating/car_tuning.h"
#include "race/gameplay/collisions/collision_fx_manager.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/damage/damage_types.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/nemesis/nemesis_manager.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/scoring/race_stats.h"
#include "race/tests/session_test.h"
#include "race/traps/bosses/boss_trap_controller.h"
#include "race/upward/looks/crash_cameras.h"
#include "rendering/ui_batching/ui_batch.h"
#include "sound/tests/sound_fixture.h"
#include "ui/framework/screens/named_controls.h"
#include "ui/hud/cars/car_marks.h"
#include "ui/hud/cars/car_plate.h"
#include "ui/hud/cars/emotions.h"
#include "ui/hud/cars/health_bar.h"
#include "ui/hud/cars/hit_effects.h"
#include "ui/hud/controls/pause_popup.h"
#include "ui/hud/controls/race_controls.h"
#include "ui/hud/controls/two_sided_buttons.h"
#include "ui/hud/gauges/race_timers.h"
#include "ui/hud/gauges/speedometers.h"
#include "ui/hud/goals/goal_bars.h"
#include "ui/hud/goals/goal_state.h"
#include "ui/hud/goals/instant_tasks.h"
#include "ui/hud/goals/score_bar.h"
#include "ui/hud/map/map_object.h"
#include "ui/hud/map/radar.h"
#include "ui/hud/messages/goal_progress_message.h"
#include "ui/hud/messages/league_messages.h"
#include "ui/hud/messages/main_messages.h"
#include "ui/hud/messages/player_messages.h"
#include "ui/hud/messages/race_end_banners.h"
#include "ui/hud/messages/race_intro.h"
#include "ui/hud/screen/hud_controller.h"
#include "ui/hud/screen/hud_helpers.h"
#include "ui/hud/screen/hud_screen.h"
#include "ui/hud/standings/position_list.h"
#include "ui/hud/standings/standings.h"
#include "ui/hud/standings/team_bars.h"
#include "ui/tests/screen_inspection.h"

#include "foundation/containers/lists.h"
#include "foundation/text/text.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/damage/gameplay_destructible.h"

namespace zr {
namespace {

// The real HUD in the real race scene.
class HudRace : public SessionTest {
 protected:
  // Fixes the layout before a race starts. A test that needs another shape sets it again before
  // its own start.
  HudRace() { Screen::Set(1280, 720); }

  static const HUDContent& Hud() { return HUDScreen::Instance()->content; }
  // Takes a path below the safe area, such as "raceEndBanner/place". A widget counts as shown only
  // if its parents are active, too.
  static bool Shows(std::string_view widget) {
    return HUDScreen::Instance()->Object().Find(Format("safeArea/{0}", widget))->IsActiveInHierarchy();
  }

  // The frame between down and up lets the game see the key held; both in one frame could pass
  // unnoticed.
  void Press(Key key) {
    Input::PushKey(key, true);
    Frames(1);
    Input::PushKey(key, false);
    Frames(1);
  }
  // The point is looked up only when the finger goes down and is kept for the later phases. So a
  // finger can be lifted with an empty name, even when the control has gone by then. The phase
  // type is written with its namespace because this method hides the name Touch.
  void Touch(std::string_view control, zr::Touch::Phase phase) {
    if (phase == zr::Touch::Phase::Began) _finger = NamedControls::TapPoint(control);
    Input::PushTouch(0, phase, _finger);
    Frames(1);
  }
  void Click(std::string_view control) {
    Touch(control, zr::Touch::Phase::Began);
    Touch(control, zr::Touch::Phase::Ended);
  }
  // If the start fails, the helper returns before it runs the race to the given time.
  void StartAndRun(std::string_view name, float raceTime = 1) {
    ASSERT_NO_FATAL_FAILURE(Start(name));
    RunUntil(raceTime);
  }
  // Brings the car through a wreck and back while the test's finger stays where it is. The
  // speedometer serves as the sign: it goes with the wreck and returns with the car, and three
  // more frames let the controls settle.
  void WreckAndComeBack() {
    PlayerContext::Car()->DestroyCar();
    CrashCameras::onActivate.SafetyInvoke();
    ASSERT_FALSE(Shows("speedometer"));
    ASSERT_TRUE(FramesUntil([] { return Shows("speedometer"); }));
    Frames(3);
  }

 private:
  // Where finger 0 last went down on a control.
  Vec2 _finger;
};

TEST_F(HudRace, ShowsTheSessionsNumbersThroughARaceAndARespawn) {
  StartAndRun("race_cup");
  int placeChangedAt = 0, place = 0;
  bool isWrecked = false;
  for (int frame = 0; !Player().isRaceEnded; ++frame) {
    // Keeps a race that never ends from hanging the test.
    ASSERT_LT(frame, 20'000);
    // The exchange stands last, so the flag is set only when the other conditions hold. The player
    // is wrecked exactly once, after ten seconds and with the car on the road.
    if (RaceEndController::RaceTime() > 10 && Shows("speedometer") && !std::exchange(isWrecked, true)) {
      PlayerContext::Car()->DestroyCar();
      CrashCameras::onActivate.SafetyInvoke();
      EXPECT_FALSE(Shows("speedometer"));
      EXPECT_TRUE(Hud().mainMessages->crashed->IsActive());
      ASSERT_TRUE(FramesUntil([] { return Shows("speedometer"); }));
      // The place may have changed during the wreck, so the waiting time for the label starts
      // anew.
      placeChangedAt = frame;
    }
    Frames(1);
    // The last frame may have ended the race and hidden the widgets; the loop condition then
    // leaves the loop.
    if (Player().isRaceEnded) continue;
    if (!Shows("speedometer")) {  // an opponent may wreck the player, too
      ASSERT_TRUE(FramesUntil([] { return Shows("speedometer") || Player().isRaceEnded; }));
      placeChangedAt = frame;
      continue;
    }
    ASSERT_EQ(Hud().speedometer->speedTxt->text,
              std::to_string(PlayerContext::Car()->CurrentSpeedometerValueMph()));
    // The exchange stores the new place and returns the old one, so the comparison is true just in
    // the frame in which the place changes.
    if (std::exchange(place, Board().GetPosition(Player())) != Board().GetPosition(Player()))
      placeChangedAt = frame;
    // The label may lag behind the board, so it is compared only when the place has been stable
    // for more than 12 frames. Third of eight then has to read "3/8".
    if (frame - placeChangedAt > 12) {  // the place is sampled
      ASSERT_EQ(Hud().goalState->text->PlainText(), Format("{0}/8", place));
    }
  }
  // Makes sure that the race lasted long enough for the wreck, without which the checks of the
  // respawn would have been skipped.
  EXPECT_TRUE(isWrecked);
  Frames(3);
  EXPECT_FALSE(Shows("speedometer"));
  EXPECT_TRUE(Shows("raceEndBanner/place"));
  EXPECT_FALSE(Shows("mainMessages"));  // their banners lie there too
}

TEST_F(HudRace, SaysWhetherTheLineOrATeamsClockHasEndedARaceForTime) {
  for (const auto& [isOutOfTime, reason] :
       {std::pair{false, "The finish line ends the race"}, {true, "A team's time has run out"}}) {
    // Each of the two endings needs a race of its own.
    StartAndRun("gate_time_cup_MP");
    // Taking 1000 seconds pushes the team's clock far below zero, so the race ends by time. In the
    // other case the player's car is reported as finished.
    if (isOutOfTime)
      RaceScoreManager::Instance()->AddTeam2Time(-1000);
    else
      Flow().CarEndRace(Player(), true);
    ASSERT_TRUE(FramesUntil([] { return Player().isRaceEnded; }));
    Frames(3);
    EXPECT_EQ(Hud().raceEndBanner->reasonLabels.at(0)->text, reason);
  }
}

TEST_F(HudRace, TheIntroSaysWhatToDo) {
  // Only started, not run on, because the intro comes before the race time counts.
  ASSERT_NO_FATAL_FAILURE(Start("race_cup"));
  const Label& objective = *HUDScreen::RaceIntro()->city.goalLabel;
  EXPECT_TRUE(FramesUntil([&] { return objective.Object().IsActiveInHierarchy(); }));
  EXPECT_EQ(objective.text, "Finish in the top 4");
}

TEST_F(HudRace, TheScreensOfOtherModesShowTheSessionsNumbers) {
  StartAndRun("score_trial");
  const Ref<SceneObject> lapRunner = HUDVantorRunerController::Open()->Object();
  // With a score of zero an unfilled label or bar could pass by chance, so the test waits for the
  // first points.
  ASSERT_TRUE(FramesUntil([] { return RaceEndController::Instance()->PlayerScore() > 0; }));
  const int score = RaceEndController::Instance()->PlayerScore(), goal = RaceEndController::ScoreGoal();
  // A score of 120 with a goal of 500 would have to read "120 of 500", with the bar filled to
  // 0.24.
  EXPECT_EQ(lapRunner->GetInChildren<HUDScoreLeft>()->pointsText->text, Format("{0} of {1}", score, goal));
  EXPECT_FLOAT_EQ(lapRunner->GetInChildren<HUDGoalBarView>()->goalBarForeground->fillAmount,
                  Clamp01(Clamp01(float(score) / float(goal))));

  // The second screen is opened over the same session. Its map needs one mark for each opponent
  // and one for the player.
  const Ref<SceneObject> contest = HUDController::Open()->Object();
  Frames(2);
  EXPECT_EQ(contest->GetAllInChildren<HudMapObject>().size(), Opponents().size() + 1);

  PlayerContext::Car()->Destructible()->SetUndamageable(true);  // A wreck would hide the map.
  const Ref<SceneObject> place = Copy(Resources::LoadTemplate("traps/boss/trap"));
  const SceneObject& car = PlayerContext::Car()->Object();
  // High up, where nothing wrecks a boss that has just come.
  place->SetPose(car.Position() + Vec3::Up() * 30, car.Rotation());
  BossTrapController& trap = *place->Get<BossTrapController>();
  trap.spawnDelay = 2;
  // Looks for an enabled mark, not just an existing one, since the mark's object may outlast the
  // boss.
  const auto marksBoss = [&] {
    return std::ranges::any_of(contest->GetAllInChildren<HudMapObject>(), [](const auto& mark) {
      return mark->Object().name == "miniMapObject_Boss" && mark->IsActiveAndEnabled();
    });
  };
  // The second round shows that the mark also works for the next boss after the first one's has
  // gone.
  for (int boss = 0; boss < 2; ++boss) {
    ASSERT_TRUE(FramesUntil(marksBoss, 3));
    trap.Car()->DestroyCar();
    ASSERT_TRUE(FramesUntil([&] { return !marksBoss(); }, 5));
  }
  // Stops further bosses from interfering with the health bar below.
  trap.SetEnabled(false);

  CarHealthBarController& health = *contest->GetInChildren<CarHealthBarController>();
  // One element now stands for the whole health, so its fill alone tells the result.
  health.healthBar.healthPerElement = PlayerContext::Car()->Destructible()->maxHp;
  health.SetTarget(*PlayerContext::Car());
  const CarHealthBarElement& bar = *health.healthBar.healthBarElement;
  // Kept because the red layer must still show the health from before the wreck when the base
  // layer has already dropped to 0.
  const float before = bar.baseLayer->fillAmount;
  PlayerContext::Car()->DestroyCar();
  Frames(1);
  EXPECT_EQ(bar.baseLayer->fillAmount, 0);
  EXPECT_EQ(bar.redLayer->fillAmount, before);  // it follows later
  Frames(1);
  EXPECT_TRUE(bar.baseLayerAnimator->IsInState("Low"));
}

TEST_F(HudRace, HoldingOneSideOfAPairLocksTheOther) {
  StartAndRun("time_trial");
  const auto brakes = HUDController::Open()->Object().GetAllInChildren<HUDBrakesButton>();
  ASSERT_EQ(brakes.size(), 2u);
  Frames(2);
  // Uses its own finger numbers and button centres, as the fixture's Touch handles a single finger
  // only.
  const auto touch = [&](int finger, const HUDBrakesButton& brake, zr::Touch::Phase phase) {
    Input::PushTouch(finger, phase, brake.Get<AnchoredRect>()->ScreenRect().Center());
    Frames(2);
  };
  touch(0, *brakes[0], zr::Touch::Phase::Began);
  // The second finger presses the other side while the first is still down. It must have no
  // effect, neither as a brake nor as a fast landing.
  touch(1, *brakes[1], zr::Touch::Phase::Began);
  EXPECT_TRUE(HUDBrakesButton::IsLeftPressed());
  EXPECT_FALSE(HUDBrakesButton::IsRightPressed() || HUDFastLandingsButton::IsAnyPressed());
  touch(1, *brakes[1], zr::Touch::Phase::Ended);
  touch(0, *brakes[0], zr::Touch::Phase::Ended);
  // With both fingers lifted the lock is gone, and the same press on the other side counts.
  touch(1, *brakes[1], zr::Touch::Phase::Began);
  EXPECT_TRUE(HUDBrakesButton::IsRightPressed() && !HUDBrakesButton::IsLeftPressed());
}

TEST_F(HudRace, APickedEmotionShowsAboveTheCarForAMoment) {
  StartAndRun("race_cup", 3);
  const SpriteRenderer& face = *CarEmotionController::Of(Player())->spriteRenderer;
  // The first click opens the panel and the second picks an emotion from it, after which the panel
  // has to close by itself.
  Click("HUDEmotions.button");
  Click("HUDEmotion.button");
  // An enabled renderer without a sprite would draw nothing, so both are checked.
  EXPECT_TRUE(face.IsEnabled() && face.sprite);
  EXPECT_FALSE(Shows("minimap/emotions/panel"));
  EXPECT_TRUE(FramesUntil([&] { return !face.IsEnabled(); }, 2.1));
}

TEST_F(HudRace, TheLapRunnersCrashBannerComesAndGoes) {
  StartAndRun("score_trial");
  const Ref<HUDVantorRunerController> screen = HUDVantorRunerController::Open();
  const CanvasGroup& banner = *screen->crashByCarLabel->Object().GetInParents<CanvasGroup>();
  Frames(2);
  for (int crash = 0; crash < 2; ++crash) {
    // In the second round this also proves that the banner of the first crash has faded out
    // completely.
    EXPECT_EQ(banner.alpha, 0);
    PlayerContext::Car()->DestroyCar();
    ASSERT_TRUE(FramesUntil([&] { return banner.alpha == 1; }, 5));
    EXPECT_EQ(screen->crashByCarLabel->text, "CAR CRASHED");
    // The car has to be back before it can be wrecked again, and the frames after that give the
    // banner time to go.
    ASSERT_TRUE(FramesUntil([] { return IsCarAlive(PlayerContext::Car()); }));
    Frames(150);
  }
}

TEST_F(HudRace, APlateGivesWayToANearerOneAndToATextOfTheScreen) {
  StartAndRun("race_cup", 2);
  // A plate counts if it is active and not fully transparent, because one that gives way may be
  // faded instead of switched off.
  const auto shownPlates = [] {
    return std::ranges::count_if(World::Current().FindAll<CarHUDPlace>(), [](const Ref<CarHUDPlace>& plate) {
      return plate->uiBatch->IsActiveAndEnabled() && plate->uiBatch->color.a > 0;
    });
  };
  for (const Ref<CarHUDPlace>& plate : World::Current().FindAll<CarHUDPlace>())
    plate->fade->Object().SetLocalScale(Vec3::One());  // so large that all of them meet
  Hud().radar->Object().SetActive(false);              // it would enable its texts again
  // Includes inactive labels, so that no text of the screen is left to push plates away. The
  // plates then compete only with each other, and a single one may remain.
  for (const Ref<Label>& label : HUDScreen::Instance()->Object().GetAllInChildren<Label>(true))
    label->SetEnabled(false);
  Frames(8);
  EXPECT_EQ(shownPlates(), 1);

  // One visible text of the screen is enough to make the last plate give way as well.
  Hud().speedometer->speedTxt->SetEnabled(true);
  Frames(8);
  EXPECT_EQ(shownPlates(), 0);
}

TEST_F(HudRace, TheRivalOfThePlayerIsMarkedUntilAnotherTakesHisPlace) {
  StartAndRun("race_cup", 2);
  // Asked anew at each use, since the rival changes during the test.
  const auto rival = [] { return NemesisManager::GetNemesisForCar(PlayerContext::Car()); };
  const auto expectItsMark = [&] {
    ASSERT_TRUE(rival());
    for (const ParticipantPtr& opponent : Race::Instance()->Opponents()) {
      const Ref<CarController> car = opponent->currentCarController;
      // An opponent may be without a car at this moment, and then there is no mark to check.
      if (!car) continue;
      // The search includes inactive objects, because the marks of the other cars are expected to
      // be hidden, not missing.
      const Ref<CarHUDNemesisMark> mark = car->Object().GetInChildren<CarHUDNemesisMark>(true);
      EXPECT_EQ(mark->mark->IsActive(), car == rival()) << opponent->name;
    }
  };
  expectItsMark();
  const Ref<CarController> first = rival();
  // Wrecking the rival forces a new choice. Checking all cars again shows both that the new one is
  // marked and that the old mark is gone.
  first->DestroyCar();
  ASSERT_TRUE(FramesUntil([&] { return rival() != first; }));
  expectItsMark();
}

TEST_F(HudRace, ACarThatFacesBackwardsIsWarned) {
  StartAndRun("time_trial", 2);
  EXPECT_FALSE(PlayerContext::Car()->IsWrongDirection());
  const Ref<Body> body = PlayerContext::Car()->Physics().Rigidbody();
  // Multiplied from the right, the half turn goes about the car's own up axis, so it also fits a
  // sloping road.
  const Quat backwards = PlayerContext::Car()->Object().Rotation() * Quat::AngleAxis(180, Vec3::Up());
  EXPECT_TRUE(FramesUntil(
      [&] {
        // The car is put back and stopped at each check; otherwise it could drive on and turn
        // round before the warning appears.
        body->SetPose(body->Object().Position(), backwards);
        body->SetVelocity({});
        return Shows("playerMessages/wrongWay/holder");
      },
      3));
}

TEST_F(HudRace, TheSpeedometerWarnsOfGroundThatSlowsTheCarDown) {
  StartAndRun("time_trial");
  CarController& car = *PlayerContext::Car();
  HUDSpeedometerV2& speedometer = *Hud().speedometer;
  for (const auto& [ground, isWarned] :
       {std::pair{RoadSurfaceType::Street, false}, {RoadSurfaceType::Sand, true}}) {
    car.State().roadSurfaceType = ground;
    // First confirms that the chosen ground really is on the expected side of the limit. With a
    // surfaceFlotation of 3 the warning belongs to values below 2.
    EXPECT_EQ(car.Flotation() < car.TyreModifiers().surfaceFlotation / 1.5f, isWarned) << ToText(ground);
    // Called directly, so that the speedometer reads the surface just set and no frame of the
    // session can replace it in between.
    speedometer.OnFrame();
    EXPECT_EQ(speedometer.stateIcon->IsEnabled(), isWarned) << ToText(ground);
    // The warning also colours the outline of the speed, which is seen by its red part.
    EXPECT_EQ(speedometer.speedTxt->outlineColor.r > 0.2f, isWarned) << ToText(ground);
  }
}

TEST_F(HudRace, EveryKindOfSideTaskHasItsPicture) {
  StartAndRun("time_trial");
  const HudInstantTasks& widget = *HUDScreen::Instance()->Object().GetInChildren<HudInstantTasks>(true);
  for (const InstantTaskSettings& task : GameplaySettings::InstantTasks().tasksInfoList) {
    // The entry is looked up by task type, so a type added to the settings without a picture fails
    // here with its name.
    const auto* icon = FindEntry(widget.iconsForTasks, &HudInstantTasks::IdSpritePair::type, task.type);
    EXPECT_TRUE(icon && icon->sprite) << ToText(task.type);
  }
}

TEST_F(HudRace, EachLeagueGoalShowsOnlyItsOwnWidgets) {
  StartAndRun("gate_cup_MP");
  for (const char* widget :
       {"speedometer", "nitroBar", "minimap", "timerMultiplayer", "multiplayerBar", "leaguePlayerMessages"})
    EXPECT_TRUE(Shows(widget)) << widget;
  for (const char* widget : {"pauseBtn", "goalState", "raceBar", "knockout", "campaign", "raceIntro"})
    EXPECT_FALSE(Shows(widget)) << widget;
  // Guards the drawing cost: widgets that no longer share a batch would raise this number.
  EXPECT_LE(HUDScreen::Instance()->Get<Canvas>()->Drawing().batches.size(), 6u);
  const auto clock = HUDScreen::Instance()->Object().GetInChildren<HUDTimerMultiplayer>();
  // About a second into the race, a clock that counts up still starts with "00:0".
  EXPECT_TRUE(clock->labelTime->text.starts_with("00:0")) << clock->labelTime->text;  // the race has no limit
}

TEST_F(HudRace, GainsPopUpOverThePlayersCarWherePointsDecide) {
  using enum schema::TRaceGoalType;
  StartAndRun("gate_cup_MP");
  // The order of the rows matters. A cell stays over the car from row to row, so a row whose stat
  // must not pop up repeats the text of the row before it.
  for (const auto& [goal, stat, count, text] :
       {std::tuple{GateCup_MP, RaceStatsType::GateScore, 90, "+90 Gate points"},
        {GateCup_MP, RaceStatsType::Takedown, 1, "+90 Gate points"},  // takedowns don't count there
        {ScoreCup_MP, RaceStatsType::Takedown, 1, "+500 Takedown"},
        {DriftTrial, RaceStatsType::DriftScore, 340, "+340 Drift"},
        {DriftTrial, RaceStatsType::DriftPerfect, 1, "+340 Drift"}}) {
    const RaceEventPtr race = RaceEndController::TargetRaceEvent();
    // Changes the goal within the running race and announces it again, so that one race serves for
    // all rows.
    race->goal.type = goal;
    RaceEndController::SetTargetEvent(race);
    RaceStats::AddStatsForCar(Player().id, stat, count);
    const Ref<HudPointsCell> cell = PlayerContext::Car()->Object().GetInChildren<HudPointsCell>();
    ASSERT_TRUE(cell) << text;
    EXPECT_EQ(Format("{0} {1}", cell->points->text, cell->message->text), text);
  }
}

TEST_F(HudRace, TheFeedTellsOfATakedownBeforeTheGatesThatWait) {
  StartAndRun("gate_cup_MP");
  // Fills the queue with far more gate messages than can be shown in the time allowed below.
  for (int gate = 0; gate < 50; ++gate)
    Hud().leaguePlayerMessages->RegisterMessage(
        {*Opponents()[0], {}, 100, HUDLeaguePlayerMessage::MessageType::CollectScore});
  // Registered last and yet expected soon, which works only if takedowns are put before waiting
  // gates.
  Hud().leaguePlayerMessages->RegisterMessage(
      {*Opponents()[0], *Opponents()[1], 0, HUDLeaguePlayerMessage::MessageType::Kill});
  EXPECT_TRUE(FramesUntil(
      [] {
        return std::ranges::any_of(Hud().leaguePlayerMessages->uiMessages, [](const auto& line) {
          // Only the takedown names the second opponent, so his name identifies its line. It is
          // escaped here because the label holds the escaped form.
          return line->text->text.find(EscapeRichText(Opponents()[1]->name)) != std::string::npos;
        });
      },
      3));
}

TEST_F(HudRace, NewMessagesCoverNoOtherTextWhileTheyPopIn) {
  StartAndRun("gate_time_cup_MP");
  // A long name makes the lines wide, which is where an overlap would show first.
  for (const ParticipantPtr& opponent : Opponents()) opponent->name = "SprocketPiston33";
  // Messages of three widgets are started together so that their animations run at the same time.
  for (const RaceStatsType type : {RaceStatsType::DriftScore, RaceStatsType::AirTrick, RaceStatsType::Coin})
    Hud().playerMessages->RegisterNotification(50, "Perfect " + ToText(type), "", type);
  for (int takedown = 0; takedown < 3; ++takedown)
    Hud().mainMessages->ShowOpponentEliminated(false, Opponents()[0]->name);
  Hud().leaguePlayerMessages->RegisterMessage(
      {*Opponents()[0], *Opponents()[1], 0, HUDLeaguePlayerMessage::MessageType::Kill});
  for (int frame = 0; frame < 120; ++frame) {
    Frames(1);
    // InspectScreen returns its findings as texts, and an empty list means none. Each frame is
    // checked because an overlap may last only for a part of the animation.
    ASSERT_EQ(InspectScreen(HUDScreen::Instance()->Object()), std::vector<std::string>()) << frame;
  }
}

TEST_F(HudRace, MarksOfRivalsBehindCoverNeitherButtonsNorEachOther) {
  // A narrower screen than the fixture's leaves less room between the marks and the buttons. It
  // must be set before the race starts.
  Screen::Set(960, 720, 160, {0, 0, 960, 720});
  StartAndRun("race_cup", 5);
  // Samples every third frame, 600 frames in all, while the cars keep changing their places on the
  // screen.
  for (int round = 0; round < 200; ++round) {
    Frames(3);
    ASSERT_EQ(InspectScreen(HUDScreen::Instance()->Object()), std::vector<std::string>()) << round;
  }
}

TEST_F(HudRace, TheBarOfTheTeamThatIsAboutToWinBlinksForEverybody) {
  StartAndRun("gate_cup_MP");
  const HUDMultiplayerBarV2& bars = *Hud().multiplayerBar;
  for (const int team : {1, 2}) {
    // The critical team is 2 in both rounds, so the player is once its opponent and once its
    // member. Orange has to blink either way.
    Player().team = team;
    RaceScoreManager::Instance()->onTeamScoreCriticalStateChanged.SafetyInvoke(2, true);
    // The event only sets a flag; the bar starts its clip in its next frame.
    Frames(1);
    EXPECT_TRUE(bars.barOrange->blinkAnim->IsPlaying());
    EXPECT_FALSE(bars.barBlue->blinkAnim->IsPlaying());
  }
}

TEST_F(HudRace, TheOwnPlaceInAKnockoutRaceFollowsTheScores) {
  ASSERT_NO_FATAL_FAILURE(Start("last_standing"));
  ASSERT_TRUE(FramesUntil([] { return Shows("positionsList"); }));
  // The place beside the list and the rows of the list are separate widgets, so each step checks
  // that they agree.
  const Label& place = *Hud().positionsList->Object().GetInChildren<HUDStandingLineV3>()->positionPlayer;
  const auto& rows = Hud().positionsList->Object().GetInChildren<HUDPositionList>()->items;
  // The cars still stand on the grid, so their order on the road stays as it is.
  RaceStats::AddStatsForCar(*Opponents().front(), RaceStatsType::GateScore, 100);
  Frames(20);
  // Racers with equal scores share the last place of their group. With one leader, all the others
  // stand at the number of racers, for example 8 of 8.
  EXPECT_EQ(place.text, std::to_string(Opponents().size() + 1)) << "shared with all others";
  EXPECT_EQ(rows[1]->playerPosition->text, place.text);
  RaceStats::AddStatsForCar(Player(), RaceStatsType::GateScore, 100);
  Frames(20);
  // Now two racers have 100 points, and by the same rule both are second, which the top row must
  // show, too.
  EXPECT_EQ(place.text, "2") << "shared with the first";
  EXPECT_EQ(rows[0]->playerPosition->text, place.text);
}

TEST_F(HudRace, AnEventBarWithoutGoalsStaysHiddenWhenTheWidgetsComeBack) {
  StartAndRun("time_trial");
  // The second round stands for the widgets coming back, which must not bring up the empty bar
  // either.
  for (int showing = 0; showing < 2; ++showing) {
    Hud().ActivateEvent(GoalType::TimeTrial);
    ASSERT_FALSE(Shows("hudEventRaceProgress"));
    Frames(1);
  }
}

TEST_F(HudRace, TheLineOfAnEventsGoalsOutlivesAPauseAfterOneWasReached) {
  StartMidGame();
  GameEventsManager& events = *GameEventsManager::Instance();
  // The events arrive some time after the start of the game, so the list may be empty at first.
  ASSERT_TRUE(FramesUntil([&] { return !events.EventsList().empty(); }));
  const GameEventPtr event = events.EventsList().front();
  // The goals can only be read through the event, so the test casts the const away to give them
  // known values before the race starts.
  auto& goals = const_cast<ActiveGameEventGoals&>(event->Goals());
  for (size_t i = 0; i < goals.size(); ++i) {
    goals[i].raceGoal.type = GoalType::TakedownTrial;
    // The first goal is reached by a single takedown, and the next one stays open for the rest of
    // the test.
    goals[i].raceGoal.need = i == 0 ? 1 : 50;
  }
  events.TryToStartRace(event);
  ASSERT_TRUE(FramesUntil([] { return RaceEndController::RaceTime() > 1; }));
  const Ref<HUDGoalBarViewV3> line = HUDScreen::Instance()->Object().GetInChildren<HUDGoalBarViewV3>();
  // The line starts with the first goal; without this check the later change of text would prove
  // nothing.
  ASSERT_TRUE(FramesUntil([&] { return line->goalLabel->PlainText() == "Take down a car 0/1"; }));

  PausePopupViewModel pause;
  PausePopupViewModelHelper::UpdateModel(pause);
  // The pause popup lists every goal of the event, not just the one in the line.
  EXPECT_EQ(pause.weeklyChallenge.goalDescription.size(), goals.size());

  RaceStats::AddStatsForCar(Player(), RaceStatsType::DestroyCar, 1);
  Frames(5);
  // The pause falls into the moment in which the reached goal is being replaced by the next one.
  HUDScreen::Pause(true);
  Frames(2);
  HUDScreen::Pause(false);
  Frames(1);
  // The takedown that completed the first goal counts for the second as well, hence 1 of 50.
  EXPECT_EQ(line->goalLabel->PlainText(), "Take down 50 cars 1/50");
  const double resumed = Time::Now();
  // Waits long enough for a colour animation left over from the reached goal to show itself on the
  // new text.
  ASSERT_TRUE(FramesUntil([&] { return Time::Now() > resumed + 2; }));
  EXPECT_EQ(line->goalLabel->color.r, 1);  // a reached goal turns green and fades
}

TEST_F(HudRace, TouchButtonsSteerOnlyWhileTheyAreShown) {
  ASSERT_NO_FATAL_FAILURE(Start("time_trial"));
  Frames(5);
  Press(Key::Space);  // skips the fly-around
  Frames(5);
  // TapPoint throws for a control that can't be tapped, which proves that the steering button
  // isn't shown yet.
  EXPECT_THROW(NamedControls::TapPoint("HUDRaceControls.buttonTurnLeft"), std::runtime_error);
  Touch("HUDRaceControls.buttonAccelerate", zr::Touch::Phase::Began);
  // Hands the car over to the player's input. SetupInput has to follow, as the car chooses its
  // input there.
  PlayerContext::Player().hasAutopilot = false;
  PlayerContext::Car()->SetupInput();
  // The empty name is enough, since lifting uses the point at which the finger went down.
  Touch({}, zr::Touch::Phase::Ended);
  RunUntil(2);
  // Reads the input that the car last received, so the whole way from the button to the car is
  // covered.
  const auto steersLeft = [] { return PlayerContext::Car()->LastClientInput().strafeValue == -100; };
  const Vec2 left = NamedControls::TapPoint("HUDRaceControls.buttonTurnLeft");
  Touch("HUDRaceControls.buttonTurnLeft", zr::Touch::Phase::Began);
  Frames(3);
  EXPECT_TRUE(steersLeft());
  // A second finger comes and goes on the same button. Neither step may end the steering, as the
  // first finger still holds it.
  for (const auto phase : {zr::Touch::Phase::Began, zr::Touch::Phase::Ended}) {
    Input::PushTouch(1, phase, left);
    Frames(3);
    EXPECT_TRUE(steersLeft());  // one of two fingers is left
  }
  // A finger that stays down through a pause goes on steering afterwards, and the same holds for
  // the wreck below.
  HUDScreen::Pause(true);
  Frames(3);
  HUDScreen::Pause(false);
  Frames(3);
  EXPECT_TRUE(steersLeft());
  WreckAndComeBack();
  EXPECT_TRUE(steersLeft());
  Touch({}, zr::Touch::Phase::Ended);
  Frames(3);
  EXPECT_FALSE(steersLeft());
  Touch("HUDRaceControls.buttonTurnLeft", zr::Touch::Phase::Began);
  EXPECT_TRUE(steersLeft());
  // It pauses the race, and the finger is lifted in another program.
  Application::onFocusChanged.SafetyInvoke(false);
  Frames(3);
  HUDScreen::Pause(false);
  Frames(3);
  // No end of the touch was reported, so the HUD has to forget the finger when the focus is lost;
  // otherwise the car would keep turning.
  EXPECT_FALSE(steersLeft());
  Touch("HUDRaceControls.buttonTurnLeft", zr::Touch::Phase::Began);
  EXPECT_TRUE(steersLeft());
  // Hiding the controls has to release them as well, though the finger is still down.
  HUDScreen::DeactivateRaceContent();
  Frames(3);
  EXPECT_FALSE(steersLeft());
}

TEST_F(HudRace, WithGesturesARingShowsTheHeldFinger) {
  // Chosen before the start, so that the HUD of this race comes up with the controls for gestures.
  InputManager::SetCurrentInputType(InputType::InputF);
  StartAndRun("time_trial");
  PlayerContext::Player().hasAutopilot = false;
  PlayerContext::Car()->SetupInput();
  const Ref<HUDJoyStick> indicator = HUDScreen::Instance()->Object().GetInChildren<HUDJoyStick>();
  ASSERT_TRUE(indicator);
  const Vec2 finger{300, 200};
  Input::PushTouch(0, zr::Touch::Phase::Began, finger);
  ASSERT_TRUE(FramesUntil([&] { return indicator->bgImage->IsEnabled(); }, 1));
  Frames(1);
  // The stick has to lie under the finger, within one unit of the screen.
  EXPECT_LT(Length(indicator->stickImage->Area().ScreenRect().Center() - finger), 1);
  // A thumb that stays steers the car that comes back after a wreck, too.
  const auto steersLeft = [] { return PlayerContext::Car()->LastClientInput().turnLeft; };
  WreckAndComeBack();
  // No new touch is sent after the wreck; the finger that is still down has to be enough.
  EXPECT_TRUE(FramesUntil(steersLeft, 1));
  Input::PushTouch(0, zr::Touch::Phase::Ended, finger);
  Frames(2);
  EXPECT_FALSE(indicator->bgImage->IsEnabled());

  // With a charge the boost could start, so the last check can't pass merely for lack of one.
  PlayerContext::Car()->AddBoostCharge(1);
  HUDScreen::Pause(true);
  Frames(2);
  // The first point puts the finger down, and the two others move it by 200 and hold it there,
  // which makes a flick. It is sent while the popup is open.
  for (const Vec2 point : {finger, finger + Vec2{0, 200}, finger + Vec2{0, 200}})
    Input::PushTouch(0, point == finger ? zr::Touch::Phase::Began : zr::Touch::Phase::Moved, point);
  Frames(4);
  EXPECT_FALSE(PlayerContext::Car()->BoostManager().IsActive());  // a flick on the popup is no gesture
}

TEST_F(HudRace, PauseStopsTheRaceUntilItIsResumedRestartedOrLeft) {
  StartAndRun("time_trial");
  // The two ways to pause and the two ways to resume are paired by index: button with button, lost
  // focus with the back key.
  const std::function<void()> resumes[] = {[&] { Click("PausePopupBackgroundView.continueBtn"); },
                                           [&] { Press(Key::Back); }};
  const std::function<void()> pauses[] = {[&] { Click("HUDPauseButton.canvas"); },
                                          [] { Application::onFocusChanged.SafetyInvoke(false); }};
  for (size_t way = 0; way < std::size(resumes); ++way) {
    pauses[way]();
    EXPECT_TRUE(way != 0 || Heard("menu_small_popup_appear"));  // nothing is heard without the focus
    const float time = RaceEndController::RaceTime();
    Frames(20);
    // The time must stand perfectly still for 20 frames, and further below it has to move on
    // again.
    EXPECT_EQ(RaceEndController::RaceTime(), time);
    EXPECT_FALSE(RaceEndController::IsRaceActive());
    EXPECT_TRUE(Upward<CurrentRace>::Get().IsRaceActive());  // so a lost connection doesn't end it
    resumes[way]();
    Frames(20);
    EXPECT_GT(RaceEndController::RaceTime(), time);
    EXPECT_TRUE(RaceEndController::IsRaceActive());
    EXPECT_TRUE(Shows("speedometer") && !Shows("pausePopup"));
  }

  // Holds the old race without keeping it alive: the reference turns empty when a restart has
  // destroyed it. That tells the new race apart from the old one, which had started, too.
  const Ref<Race> first = Race::Instance();
  Press(Key::Back);
  Click("PausePopupBackgroundView.restartBtn");
  ASSERT_TRUE(FramesUntil([&] { return !first && RaceEndController::IsGameStarted(); }));
  EXPECT_TRUE(Shows("speedometer"));

  Press(Key::Back);
  Click("PausePopupBackgroundView.quitRaceBtn");
  EXPECT_TRUE(ReachesGarage());
  EXPECT_FALSE(RaceEndController::IsRaceActive());
  // The pause must not leave its time scale behind, or the garage would stand still.
  EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(HudRace, MarkupInANameShowsAsPlainText) {
  // If the tags took effect, the text would be huge and bold, and its plain form would be just
  // "Big".
  const std::string name = "<size=900><b>Big";
  ASSERT_NO_FATAL_FAILURE(Start("race_cup"));
  for (const ParticipantPtr& opponent : Opponents()) opponent->name = name;
  RunUntil(6);
  // Both announcements are triggered by hand, since a takedown between bots can't be relied on in
  // this time.
  RaceEventsMediator::Instance()->onBotTakedownByBot.SafetyInvoke(*Opponents()[0], *Opponents()[1]);
  Hud().mainMessages->ShowOpponentEliminated(false, name);
  Frames(2);
  int shown = 0;
  for (const Ref<Label>& label : HUDScreen::Instance()->Object().GetAllInChildren<Label>()) {
    // Zero-width spaces are taken out so that the text can be compared with the name as it was
    // given.
    const std::string text = ReplaceAll(label->PlainText(), "\u200B", "");
    if (text.find("Big") == std::string::npos) continue;
    // An announcement may name two racers.
    EXPECT_EQ(ReplaceAll(text, name, "").find("Big"), std::string::npos)
        << GetFullPath(label->Object()) << ": " << text;
    ++shown;
  }
  // Without a minimum the loop would also pass if the name appeared nowhere.
  EXPECT_GE(shown, 2);  // the banner and the standings
}

TEST_F(HudRace, MessagesMergeByKindAndLeaveOneSlotFree) {
  ASSERT_NO_FATAL_FAILURE(Start("time_trial"));
  Frames(5);
  Press(Key::Space);  // skips the fly-around
  Frames(5);
  HUDPlayerMessages& messages = *Hud().playerMessages;
  const auto texts = [&] {
    std::vector<std::string> shown;
    // Slots are reused, so those that aren't showing may still hold an old text and are left out.
    for (const auto& slot : messages.uiMessages)
      if (slot->IsShowing()) shown.emplace_back(Trim(slot->text->PlainText()));
    return shown;
  };
  using enum RaceStatsType;
  // Only what is worth one point each can be several.
  for (const RaceStatsType type : {Takedown, Takedown, DriftScore, Coin, AirTrick}) {
    const ScoreSettings::ScoreStatData& stat = GameplaySettings::Score().GetScoreStatData(type);
    messages.RegisterNotification(50, stat.text, stat.textSingle, type);
  }
  const double start = Time::Now();
  ASSERT_TRUE(FramesUntil([&] { return Time::Now() > start + 1.6; }));
  EXPECT_EQ(texts(), (std::vector<std::string>{"Takedown +100", "Drift +50", "Coins +50"}));

  // A failed drift takes back the praise for the drift, so the line with its points has to leave
  // before its time.
  messages.RegisterNotification(0, "Too long", "Too long", DriftFail);
  Frames(12);
  EXPECT_FALSE(Contains(texts(), std::string("Drift +50")));
}

TEST_F(HudRace, TheGoalsBannerTellsOnlyNewsAndRoundsNothingUp) {
  StartMidGame();
  const CampaignRacePtr race = CampaignManager::Instance()->GetActiveRaceById("race_1_1");
  auto& tricks = const_cast<ActiveCampaignRaceGoal&>(*race->TricksGoal());
  // The goal is set up before the race starts, open and far from done, so the banner has nothing
  // new to tell at first.
  tricks.isCompleted = false;
  tricks.raceGoal.type = GoalType::TimeTrial;
  tricks.raceGoal.need = 600;
  CampaignManager::Instance()->StartRace(race);
  ASSERT_TRUE(FramesUntil([] { return RaceEndController::RaceTime() > 1; }));
  const HUDPlayerGoalProgressMessage& banner = *Hud().playerMessages->goalProgressMessage;
  // The banner is busy with the goal and yet plays no animation, which is the difference between
  // knowing a goal and announcing it.
  EXPECT_TRUE(banner.IsBusy());
  EXPECT_FALSE(banner.animation->IsPlaying());

  tricks.raceGoal.type = GoalType::AirTrial;
  tricks.raceGoal.need = 1;
  Player().StartJump();
  // The jump stays short of the single second that is needed. Rounded up, the text would wrongly
  // read 1/1.
  Player().AddJumpTime(0.6f);
  Player().FinishJump();
  Frames(2);
  EXPECT_EQ(banner.txt->PlainText(), "Fly for a second 0.6/1");

  // The goal changes to one that can no longer be reached, so there is no progress left to tell.
  tricks.raceGoal.type = GoalType::StartPerfect;  // which was missed by then
  EXPECT_TRUE(FramesUntil([&] { return !banner.IsBusy(); }, 6));
  // Switching the object off and on may start its content again; the old message must not
  // reappear.
  banner.Object().SetActive(false);
  banner.Object().SetActive(true);  // as after each wreck
  Frames(2);
  EXPECT_FALSE(banner.contentRoot->IsActiveInHierarchy());
}

TEST_F(HudRace, ATakedownAndADriftBoostAreNamed) {
  ASSERT_NO_FATAL_FAILURE(StartAndRun("race_cup", 3));
  CarController& car = *PlayerContext::Car();
  const Ref<CarController> victim = Opponents().front()->currentCarController;
  const auto shows = [](std::string_view text) {
    // An empty text would match an empty slot, so it never counts as shown.
    return !text.empty() && std::ranges::any_of(Hud().playerMessages->uiMessages, [&](const auto& slot) {
      return slot->IsShowing() && Trim(slot->text->PlainText()) == text;
    });
  };
  // Ten times the victim's full health makes sure that one hit wrecks it, whatever reduces the
  // damage. The line with the name comes from the normal handling of a collision.
  CollisionProcessor::Instance()->DoDamage(car.GetCollidable(), *victim->GetCollidable(),
                                           DamageType::BooostCollision, victim->Destructible()->maxHp * 10);
  const HUDMainMessages::EliminateOpponentMessage& banner = Hud().mainMessages->eliminateOpponent;
  EXPECT_TRUE(FramesUntil(  // the player may have taken down another one just before
      [&] { return banner.root->IsActive() && banner.name->PlainText() == Opponents().front()->name; }, 3));
  // The banner has already announced the takedown, so the list of player messages must not repeat
  // it.
  EXPECT_FALSE(shows("Takedown"));  // told once
  // The stage is passed by pointer, so it refers to the manager's own entry and not to a copy.
  const DriftBonusData& stage = CarDriftManager::Instance()->allBaseBonusData.back();
  car.DriftBonusManager().onPlayerDriftStop.SafetyInvoke(&stage, 100);
  EXPECT_TRUE(FramesUntil([&] { return shows(stage.presentationData.notificationText); }, 3));
}

TEST_F(HudRace, OnlyHardHitsFlash) {
  StartAndRun("time_trial");
  const Animator& flash = *HUDScreen::Instance()->Object().GetInChildren<HUDDamageFXController>()->animator;
  // The weak hit comes first, because a flash from the strong one could still be playing and spoil
  // the check.
  for (const auto& [strength, flashes] : {std::pair{0.05f, false}, {0.35f, true}}) {
    CollisionFxManager::onDented.SafetyInvoke(*PlayerContext::Car(), strength);
    Frames(2);
    EXPECT_EQ(flash.IsInState("Flash"), flashes) << strength;
  }
}

TEST_F(HudRace, TheHintToReleaseADriftGoesWithAWreck) {
  StartAndRun("race_cup", 3);
  CarController& car = *PlayerContext::Car();
  Player().hasAutopilot = false;
  car.SetupInput();
  car.Destructible()->SetUndamageable(true);  // until it is wrecked on purpose
  // The hint appears only for a player who has failed repeatedly, so three failed drifts by input
  // are reported first.
  for (int failures = 0; failures < 3; ++failures)
    CarDriftManager::onStopDrift.SafetyInvoke(car, {.time = 100, .isByInput = true});
  const auto isShown = [] { return Shows("hint/banner"); };
  // Starts a drift regardless of the car's speed, as the hint is shown during a drift.
  car.NetworkProcessor().Drift_Start(car, {.restart = true, .checkSpeed = false});
  ASSERT_TRUE(FramesUntil(isShown, 10));
  car.DestroyCar();
  Frames(2);
  EXPECT_FALSE(isShown());
}

TEST_F(HudRace, TheGoalBarCountsATakedownAtOnce) {
  StartAndRun("takedown_trial");
  const HUDGoalBarViewV2& bar = *HUDScreen::Instance()->Object().GetInChildren<HUDGoalBarViewV2>();
  const Ref<CarController> victim = Opponents().front()->currentCarController;
  CollisionProcessor::Instance()->DoDamage(PlayerContext::Car()->GetCollidable(), *victim->GetCollidable(),
                                           DamageType::BooostCollision, victim->Destructible()->maxHp * 10);
  // A single frame is allowed here, as the count must not wait for a sampling interval.
  Frames(1);
  EXPECT_EQ(bar.barSingle.count->text, "1/2");
}

}  // namespace
}  // namespace zr
