/*
 * Plays races and checks which camera is chosen at each stage and what it shows, from the intro to
 * the finish, with wrecks and slow-motion orbits between. The fixture reads the view through the
 * active camera of the PostProcessor, so the checks follow the picture whichever camera draws it.
 * A test starts a race by its name, runs it to a time or until a condition holds, and then
 * measures. Start has to come before View and DistanceToPlayer, which need a running race with the
 * player's car. One test drives the orbit alone, without a race.
 */
#include "graphics/cameras/car_camera_cut_remover.h"
#include "graphics/cameras/car_camera_main.h"
#include "graphics/cameras/car_cameras_asset.h"
#include "graphics/cameras/crash/crash_camera.h"
#include "graphics/cameras/crash/crash_cameras_controller.h"
#include "graphics/cameras/start/animated_car_camera.h"
#include "graphics/car_factory/car_templates.h"
#include "platform/content/resources.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/renderer.h"
#include "platform/input/input.h"
#include "platform/physics/physics.h"
#include "race/gameplay/pickups/power_up.h"
#include "race/tests/session_test.h"
#include "race/track/road.h"
#include "rendering/post/post_processor.h"

namespace zr {
namespace {

class RaceCamerasTest : public SessionTest {
 protected:
  bool Reaches(TypeCarCamera type) {
    return FramesUntil([type] { return CarCamerasAsset::currentCameraType() == type; }, 10);
  }
  // Looked up anew at each call, because a crash puts another PostProcessor in place and each
  // selection may change the camera.
  static SceneObject& View() { return PostProcessor::Instance()->ActiveCamera()->Object(); }
  static float DistanceToPlayer() {
    return Distance(View().Position(), PlayerContext::Car()->Object().Position());
  }
};

TEST_F(RaceCamerasTest, FliesRoundTheGridThenCountsDownThenChases) {
  for (const auto& [race, intro] :
       {std::pair{"finish_first", TypeCarCamera::FlyAround}, {"race_cup_MP", TypeCarCamera::FlyAroundTeam}}) {
    Start(race);
    ASSERT_TRUE(Reaches(intro)) << race;
    // A few frames let the flight get under way, so that the distance below is measured within a
    // move and not from its first frame.
    Frames(10);
    const Vec3 before = View().Position();
    Frames(20);
    EXPECT_GT(Distance(View().Position(), before), 0.2f);
    EXPECT_LT(DistanceToPlayer(), 60);
    ASSERT_TRUE(Reaches(TypeCarCamera::CountDown));
    // The intro has to end as the countdown begins, 3 s before the start at time 0.
    EXPECT_NEAR(RaceEndController::RaceTime(), -3, 0.2f);
    // Just past the start, when the chase camera must have taken over from the countdown.
    RunUntil(0.2f);
    EXPECT_EQ(CarCamerasAsset::currentCameraType(), TypeCarCamera::Race);
    EXPECT_LT(DistanceToPlayer(), 8);
  }
}

TEST_F(RaceCamerasTest, ATapSkipsTheIntro) {
  Start("finish_first");
  ASSERT_TRUE(Reaches(TypeCarCamera::FlyAround));
  Frames(10);
  Input::PushTouch(0, Touch::Phase::Began, {400, 300});
  // The touch has to be read in a frame and the selection carried out.
  Frames(2);
  EXPECT_EQ(CarCamerasAsset::currentCameraType(), TypeCarCamera::CountDown);
}

TEST_F(RaceCamerasTest, TheFinishCameraShowsTheCarFromAllSidesWithoutTheLookOfItsNitro) {
  Start("race_cup");
  // Each poll activates the boost again, so the car is still boosted when the finish camera takes
  // over. Without that, the check for an untinted picture would prove nothing.
  const auto boostUntilFinish = [] {
    if (CarCamerasAsset::currentCameraType() == TypeCarCamera::FinishRace) return true;
    if (const Ref<CarController> car = PlayerContext::Car())
      car->GetPowerUpReceiver()->onPowerUpActivation.SafetyInvoke(PowerUpReward::SpeedUpZone);
    return false;
  };
  ASSERT_TRUE(FramesUntil(boostUntilFinish, 90));
  Frames(5);
  EXPECT_TRUE(View().Get<CarCameraIdle>());
  const CameraContext& picture = PostProcessor::Instance()->Context();
  EXPECT_EQ(picture.colorizeLayer1Factor + picture.vignetteLayer1Factor + picture.speedOffset, 0);
  EXPECT_LT(DistanceToPlayer(), 10);
}

TEST_F(RaceCamerasTest, AWreckIsShownInSlowMotionUntilTheRespawn) {
  Start("race_cup");
  RunUntil(6);
  // Kept to show that the wreck gets a PostProcessor of its own and that this one returns
  // afterwards.
  const Ref<PostProcessor> usual = PostProcessor::Instance();
  CrashCamerasController& crash = *CrashCamerasController::Instance();
  const auto jump =
      std::make_shared<PlayerCameraSloMoRotation>();  // that of a big ramp, which the wreck cuts short
  // Far longer than the wreck is shown. If the crash did not end this effect, its time scale of
  // 0.4 would still hold at the check after the respawn.
  jump->effectDuration = 20;
  jump->timeScale = jump->viewSwitchFactor = Curve::Constant(0.4f);
  View().Get<CarCameraMain>()->AddSloMoRotation(SceneObject::Create("ramp"), SceneObject::Create("aside"),
                                                jump);
  PlayerContext::Car()->DestroyCar();
  ASSERT_TRUE(FramesUntil([&] { return crash.IsActive(); }, 2));
  Frames(3);
  EXPECT_LT(Time::Scale(), 0.5f);
  EXPECT_NE(PostProcessor::Instance(), usual);
  EXPECT_TRUE(View().Get<TakedownCrashCamera>());
  const SceneObject& wreck = crash.victim->Object();
  EXPECT_LT(Angle(View().Forward(), wreck.Position() - View().Position()), 2);

  SceneObject& wall = SceneObject::Create("wall");
  wall.layer = Road::Layer();
  // Midway between wreck and camera and turned like the view, so the thin box stands across the
  // line of sight. On the road's layer it is an obstacle, and the camera has to come in front of
  // it, give or take 1 m.
  wall.SetPose((wreck.Position() + View().Position()) / 2, View().Rotation());
  wall.Add<BoxCollider>().size = {20, 20, 0.2f};
  Frames(2);
  EXPECT_LT(Distance(View().Position(), wreck.Position()), Distance(wall.Position(), wreck.Position()) + 1);
  // Taken away so that it cannot stand in the way after the respawn.
  DestroyNow(wall);

  ASSERT_TRUE(FramesUntil([&] { return !crash.IsActive(); }, 10));
  Frames(2);
  // Exactly 1, so neither the slow motion of the wreck nor that of the ramp is left over.
  EXPECT_EQ(Time::Scale(), 1);
  EXPECT_EQ(PostProcessor::Instance(), usual);
  EXPECT_TRUE(View().Get<CarCameraMain>());
  EXPECT_TRUE(View().Get<Camera>()->IsEnabled());
  EXPECT_LT(DistanceToPlayer(), 15);

  const Ref<SceneObject> coin = Copy(Resources::LoadTemplate("race/pickups/coin"));
  coin->SetPosition(View().Position() + View().Forward() * 60);
  const SceneObject& turning = coin->GetInChildren<PowerUp>()->Object();
  const Quat before = turning.Rotation();
  Frames(10);
  EXPECT_GT(Angle(turning.Rotation(), before), 5);  // the pick-ups turn for this camera again
}

TEST_F(RaceCamerasTest, ASpeedUpZoneTintsThePictureAndACarRoundTheCameraIsHidden) {
  CarTemplates::DressUndrawnCars();
  Start("race_cup");
  RunUntil(1.5f);
  const CameraContext& picture = PostProcessor::Instance()->Context();
  PowerUpReceiver& powerUps = *PlayerContext::Car()->GetPowerUpReceiver();
  powerUps.onPowerUpActivation.SafetyInvoke(PowerUpReward::SpeedUpZone);
  // The effects grow and fade over several frames, so the test waits for a level within a limit
  // instead of reading it at once.
  EXPECT_TRUE(
      FramesUntil([&] { return picture.speedOffset > 60 && picture.vignetteLayer1Factor > 0.8f; }, 2));
  powerUps.onPowerUpDeactivation.SafetyInvoke(PowerUpReward::SpeedUpZone);
  EXPECT_TRUE(FramesUntil([&] { return picture.speedOffset < 20; }, 2));

  const SceneObject& car = PlayerContext::Car()->Object();
  const std::vector<Ref<MeshRenderer>> meshes = car.Find("geometry")->GetAllInChildren<MeshRenderer>();
  // Switched off by hand before the remover runs. It must bring back only what it hid itself, so
  // this mesh has to stay off in both passes.
  meshes.back()->SetEnabled(false);
  for (const bool isInside : {true, false}) {
    // 0.5 m above the first mesh the camera is inside the car and the mesh must vanish; at 3 m it
    // must return. The order matters, since the second pass tests the return.
    View().SetPosition(meshes.front()->Object().Position() + car.Up() * (isInside ? 0.5f : 3));
    car.Get<CarCameraCutRemover>()->OnLateFrame();
    EXPECT_EQ(meshes.front()->IsEnabled(), !isInside);
    EXPECT_FALSE(meshes.back()->IsEnabled());
  }
}

TEST_F(RaceCamerasTest, TheOrbitSwingsToItsViewpointAndEnds) {
  const auto settings = std::make_shared<PlayerCameraSloMoRotation>();
  settings->viewSwitchFactor = settings->colorizeSwitchFactor = Curve::Linear(0, 0, 0.5f, 1);
  settings->rotationMethod = PlayerCameraSloMoRotation::Method::MethodB;
  SceneObject &main = SceneObject::Create("main"), &other = SceneObject::Create("other");
  other.SetPosition({5, 0, 0});
  SloMoRotation orbit;
  orbit.Start(main, other, settings);
  const Vec3 chase{0, 2, -6};
  // With no time gone the switch curve is still at 0, so the orbit begins exactly where the chase
  // camera is.
  orbit.Process(0, {}, chase);
  EXPECT_LT(Distance(orbit.Position(), chase), 1e-3f);
  orbit.Process(2, {}, chase);
  // Well past the 0.5 s of the curve the viewpoint is reached. It lies 15 m from the main object
  // at 30 degrees: 15 * cos 30 = 12.99 and 15 * sin 30 = 7.5, on the side away from the other
  // object at x = 5.
  EXPECT_LT(Distance(orbit.Position(), Vec3{-12.99f, 7.5f, 0}), 0.01f);
  // The main object is at the origin, so the direction to it is the negated position.
  EXPECT_LT(Angle(orbit.Rotation() * Vec3::Forward(), -orbit.Position()), 0.1f);
  orbit.Process(2, {}, chase);
  EXPECT_FALSE(orbit.IsActive());
}

TEST_F(RaceCamerasTest, TheOrbitTintsThePictureAndLeavesTheLocationsTintAlone) {
  Start("race_cup");
  RunUntil(1.5f);
  CameraContext& picture = PostProcessor::Instance()->Context();
  picture.colorize = {1, 1, 1, 0.25f};  // as in a zone that the car is leaving
  const auto settings = std::make_shared<PlayerCameraSloMoRotation>();
  // Constant curves of 1 give the tint its full strength at once and leave time at its normal
  // speed.
  settings->timeScale = settings->colorizeSwitchFactor = Curve::Constant(1);
  settings->colorize = {1, 0, 0, 1};
  SceneObject& car = PlayerContext::Car()->Object();
  View().Get<CarCameraMain>()->AddSloMoRotation(car, SceneObject::Create("other"), settings);
  Frames(2);
  // The orbit tints the first layer, while the location's tint is in colorize.
  EXPECT_EQ(picture.colorizeLayer1, settings->colorize);
  EXPECT_EQ(picture.colorizeLayer1Factor, 1);
  // The zone's tint ends while the orbit still runs. When the orbit is over, the alpha must still
  // be 0 and not the 0.25 from its beginning.
  picture.colorize = {1, 1, 1, 0};
  EXPECT_TRUE(FramesUntil([&] { return picture.colorizeLayer1 != settings->colorize; }, 5));
  EXPECT_EQ(picture.colorize.a, 0);
}

}  // namespace
}  // namespace zr
