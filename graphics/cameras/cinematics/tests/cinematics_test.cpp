/*
 * Tests the cinematics by running frames and checking the state they reach. The team intro plays
 * in a loaded race and depends on the times authored in its timeline; the caption and the video
 * run on a timeline built in the test; the shot camera comes from a template in the resources.
 * Race time is negative before the start, so the waits in the first test count up towards zero.
 */
#include "graphics/cameras/car_cameras_asset.h"
#include "graphics/cameras/cinematics/intro_clips.h"
#include "graphics/cameras/cinematics/screen_clips.h"
#include "graphics/cameras/cinematics/shot_target.h"
#include "graphics/car_factory/car_templates.h"
#include "graphics/car_fx/shaders/car_disolve.h"
#include "platform/canvas/text/label.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/video_player.h"
#include "platform/timeline/playable_director.h"
#include "race/tests/session_test.h"
#include "rendering/wireframe/wireframe_post_effect.h"

namespace zr {

namespace {

using CinematicsTest = SessionTest;

TEST_F(CinematicsTest, TheTeamIntroShowsBothTeamsAndHandsOver) {
  CarTemplates::DressUndrawnCars();
  Load(RaceListAsset::AllRaces().GetRaceByCodeName("Beijing_Palace_race_cup_MP"));
  // The teams are null until they are placed, and the lines below dereference them.
  ASSERT_TRUE(FramesUntil([] {
    const auto intro = CarCameraFlyAroundTeamStatic::Instance();
    return intro && intro->GetTeam(1) && RaceEndController::RaceTime() > -8.5f;
  }));
  const SceneObject& director = world.FindAny<PlayableDirector>(false)->Object();
  const auto& ours = *TeamShotPlayableBehaviour::GetTeam(TeamShotPlayableBehaviour::Team::Our);
  const auto& rivals = *TeamShotPlayableBehaviour::GetTeam(TeamShotPlayableBehaviour::Team::Opponent);
  // The player's car must be in our team exactly once, which shows that Our resolves to the
  // player's side.
  EXPECT_EQ(std::ranges::count(ours.controllers, PlayerContext::Car()), 1);
  // Local positions can be compared because director and markers have the same parent.
  EXPECT_EQ(director.LocalPosition(), rivals.position->LocalPosition());
  EXPECT_TRUE(WireframePlayableAsset::GetWireframe()->IsEnabled());
  // Across the viewport, 0.5 give or take 0.4 means from 0.1 to 0.9, so each rival stands clear of
  // the side edges.
  for (const Ref<CarController>& car : rivals.controllers)  // all in the picture
    EXPECT_NEAR(Camera::Main()->WorldToViewport(car->Object().Position()).x, 0.5f, 0.4f);
  // By now the shot has moved on to our team: its first car is dissolving, the rivals' effect is
  // off and the wireframe is over.
  ASSERT_TRUE(FramesUntil([] { return RaceEndController::RaceTime() > -6.45f; }));
  EXPECT_EQ(director.LocalPosition(), ours.position->LocalPosition());
  EXPECT_TRUE(ours.disolves[0]->IsEnabled());
  EXPECT_FALSE(rivals.disolves[0]->IsEnabled() || WireframePlayableAsset::GetWireframe()->IsEnabled());

  // Ten seconds that end three before the start have to begin 13 before it. With 6.4 seconds left,
  // the timeline is entered at 6.6.
  const float left = -RaceEndController::RaceTime();
  EXPECT_FLOAT_EQ(CarCameraFlyAroundTeamStatic::CalculateTime(10), 13 - left);
  // One second would begin 4 before the start, which is still to come: 4 - 6.4 is negative, and 0
  // is expected instead.
  EXPECT_EQ(CarCameraFlyAroundTeamStatic::CalculateTime(1), 0);
  ASSERT_TRUE(
      FramesUntil([] { return CarCamerasAsset::currentCameraType() == TypeCarCamera::CountDown; }, 5));
  // No car of either team may keep the effect once the intro has handed over.
  for (const CarController* car : CarController::Instances())
    EXPECT_FALSE(car->Get<CarDisolve>()->IsEnabled());
}

TEST_F(CinematicsTest, ACaptionShowsItsRangeAndAVideoKeepsInStep) {
  SceneObject& root = SceneObject::Create("director");
  Label& label = SceneObject::Create("caption", root).Add<Label>();
  label.text = "0123456789";
  VideoPlayer& video = SceneObject::Create("film", root).Add<VideoPlayer>();
  video.length = 10;
  const auto caption = std::make_shared<TextAnimationPlayableAsset>();
  caption->label = "caption";
  // Constant curves hold the range still: of ten letters, those from index 2 up to but not
  // including 6 show, which is 2345.
  caption->textStart = Curve::Constant(0.2f);
  caption->textEnd = Curve::Constant(0.6f);
  const auto film = std::make_shared<VideoPlayerPlayableAsset>();
  film->player = "film";
  film->onlyInEditor = false;
  const auto timeline = std::make_shared<Timeline>();
  // Both clips last from 0.5 to 1.5 seconds. The checks fit frames of 0.02 seconds: 50 of them end
  // half a second into the clips, and 30 more, at 1.6 seconds, are past their end.
  timeline->tracks = {{nullptr, {{caption, 0.5f, 1}, {film, 0.5f, 1}}}};

  root.Add<PlayableDirector>().Play(timeline, PlayableDirector::WrapMode::None);
  // Starting the graph hides the caption, although its clip is still to come.
  EXPECT_FALSE(label.IsEnabled());
  Frames(50);
  EXPECT_TRUE(label.IsEnabled());
  EXPECT_EQ(label.text, "<alpha=#00>01<alpha=#FF>2345<alpha=#00>6789");
  EXPECT_NEAR(video.Time(), 0.5f, 0.05f);
  Frames(30);
  EXPECT_TRUE(!label.IsEnabled() && video.IsPaused());
  EXPECT_EQ(label.text, "0123456789");
}

TEST_F(CinematicsTest, AShotPlaysOnOneCopyOfItsTemplate) {
  ShotTargetCamera& prototype = *Resources::LoadTemplate<ShotTargetCamera>("race/cameras/shot/camera");
  SceneObject& target = SceneObject::Create("target");
  target.SetPosition({100, 0, 0});
  prototype.StartShot(target);
  // The second start has to reuse the copy made by the first.
  prototype.StartShot(target);
  Frames(5);
  // This reference doesn't keep the copy alive: it must read as null after StopAllShots and one
  // more frame.
  const Ref<ShotTargetCamera> copy = prototype.GetInstantiatedCamera();
  EXPECT_LT(Distance(copy->Object().Position(), target.Position()), 15);
  EXPECT_EQ(prototype.Duration(), 2);
  ShotTargetCamera::StopAllShots();
  Frames(1);
  EXPECT_FALSE(copy);
}

}  // namespace

}  // namespace zr
