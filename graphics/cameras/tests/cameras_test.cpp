/*
 * Tests the parts that the race cameras share: jitter, blends, cropping, the replacement of one
 * camera by another, and how the chase camera frames its car. Select takes a camera from the
 * cameras asset, while AddStill builds a bare one whose pose the test dictates, so that a blend
 * can be measured exactly. The tests move the world on by frames or steps and compare poses
 * between them, so the order of the calls is part of each test. Time scale and the freeze are
 * global, and a test that changes them sets them back.
 */
#include <gtest/gtest.h>

#include "graphics/cameras/car_camera_main.h"
#include "graphics/cameras/car_camera_random_wobbler.h"
#include "graphics/cameras/car_cameras_asset.h"
#include "graphics/cameras/jitter.h"
#include "platform/drawing/camera.h"
#include "platform/input/input.h"
#include "race/tests/car_fixture.h"
#include "testing/log_watcher.h"

namespace zr {

// Stands where it is told.
class StillCamera : public CarCamera {
 public:
  // Static, so a test moves the camera without holding it; all cameras of this class share the
  // place.
  static inline Vec3 place;
  static void Describe(FieldTable&) {}

 protected:
  // Writes only the state. The pose of the object is left to the base class, which lets a test
  // tell the blended pose from the camera's own.
  void UpdateCamera(float, float) override { _cameraState.position = place; }
  void OnCarAttach() override {}
  void OnCarSwitch() override {}
  void OnCarDetach() override {}
};

namespace {

class CameraTest : public CarTest {
 protected:
  std::shared_ptr<CarCamerasAsset> cameras = Resources::Load<CarCamerasAsset>("race/cameras");

  CarCamera& Select(TypeCarCamera type, CarController& car, bool fade = false) {
    cameras->SelectCamera(type, fade);
    CarCamera& camera = *CarCamerasAsset::CurrentCamera();
    // SelectCamera hands over a new camera switched off, so it is attached to its car first and
    // then activated.
    camera.AttachToCar(car);
    camera.Object().SetActive(true);
    return camera;
  }
  StillCamera& AddStill(CarController& car) {
    SceneObject& object = SceneObject::Create("still");
    object.Add<Camera>();
    StillCamera& camera = object.Add<StillCamera>();
    camera.AttachToCar(car);
    return camera;
  }
};

TEST(CameraJitter, WalksAtMostSoManyLines) {
  Jitter jitter;
  jitter.Init();
  jitter.Update(0.01f, 5);
  const Vec2 before = jitter.Position();
  // No time passes here, so the position must be exactly the same.
  jitter.Update(0, 5);
  EXPECT_EQ(jitter.Position(), before);
  EXPECT_LT(Length(before), 1);
  for (int i = 0; i < 50; ++i) {
    jitter.Update(1000, 5);  // to the start of a line: on the circle
    EXPECT_NEAR(Length(jitter.Position()), 1, 1e-4f);
  }
  CarCameraRandomWobbler wobbler;  // without a range of targets
  // 200 updates of 0.05 s make 10 s, in which the offsets must not leave 0 at all.
  for (int i = 0; i < 200; ++i) wobbler.FixedUpdate(0.05f);
  EXPECT_EQ(wobbler.OffsetX(), 0);
  EXPECT_EQ(wobbler.OffsetY(), 0);
}

TEST_F(CameraTest, BlendsOverFromAnotherPose) {
  StillCamera& camera = AddStill(AddCar());
  StillCamera::place = {10, 0, 0};
  CarCameraState from;
  auto shown = [&] { return camera.Object().Position().x; };

  camera.FadeIn(from, Curve::Linear(0.2f, 0, 0.6f, 1));  // runs for 0.4 s, and is read from 0 on
  world.Frame(0.2);
  EXPECT_NEAR(shown(), 0, 1e-3f);
  // A pause must hold the blend. If this second counted, the blend of 0.4 s would be over.
  Time::SetScale(0);
  world.Frame(1);
  EXPECT_NEAR(shown(), 0, 1e-3f);
  Time::SetScale(1);
  EXPECT_TRUE(camera.IsFadeEffect());
  // 0.2 and 0.3 s pass the length of 0.4 s, so the curve is read at its end: (0.4 - 0.2) / 0.4 =
  // 0.5, and half of the way to 10 is 5.
  world.Frame(0.3);
  EXPECT_NEAR(shown(), 5, 1e-3f);  // at 0.4 s exactly
  EXPECT_FALSE(camera.IsFadeEffect());
  EXPECT_EQ(camera.State().position.x, 10);
  world.Frame();
  EXPECT_EQ(shown(), 10);

  camera.FadeIn(from, {});
  world.Frame();
  EXPECT_EQ(shown(), 0);  // an empty curve is 0 for its one frame
  world.Frame();
  EXPECT_EQ(shown(), 10);
}

TEST_F(CameraTest, CroppingMovesAndShrinksThePictureButKeepsItsDepth) {
  Camera& camera = SceneObject::Create("cropped").Add<Camera>();
  const Vec4 whole = camera.Projection().Project({1, 2, 10, 1});
  CarCameraState state;
  state.ReadFromCamera(camera);
  state.croppingOffsetY = 0.5f;
  state.croppingScaleY = 2;
  state.ApplyToCamera(camera);
  const Vec4 cropped = camera.Projection().Project({1, 2, 10, 1});
  // The scale for y halves x as well, so the picture keeps its proportions.
  EXPECT_NEAR(cropped.x, whole.x / 2, 1e-4f);
  // These are coordinates before the division by w, so an offset of 0.5 appears as half of w.
  EXPECT_NEAR(cropped.y, whole.y / 2 + whole.w / 2, 1e-4f);
  EXPECT_NEAR(cropped.z, whole.z, 1e-4f);
  EXPECT_NEAR(cropped.w, whole.w, 1e-4f);
}

TEST_F(CameraTest, KeepsOneCameraAndReplacesItInTheMiddleOfABlend) {
  CarController& car = AddCar();
  cameras->SelectCamera(TypeCarCamera::Race, true);  // nothing to blend from
  const Ref<CarCamera> first = CarCamerasAsset::CurrentCamera();
  EXPECT_FALSE(first->IsFadeEffect());
  EXPECT_FALSE(first->Object().IsActive());
  Select(TypeCarCamera::Race, car);
  EXPECT_EQ(CarCamerasAsset::CurrentCamera(), first);

  // A type without an entry takes the first one.
  const Ref<CarCamera> second = Select(TypeCarCamera::Crash, car, true);
  EXPECT_TRUE(second->IsFadeEffect());
  world.Frame();
  // Chosen while the second camera is still blending in. One frame later the references to both
  // earlier cameras must be empty, and the third must still blend.
  const Ref<CarCamera> third = Select(TypeCarCamera::Race, car, true);
  world.Frame();
  EXPECT_FALSE(first);
  EXPECT_FALSE(second);
  EXPECT_TRUE(third->IsFadeEffect());

  // A race that was left must not keep the next one from getting its camera.
  DestroyNow(third->Object());
  // The type is still remembered although its camera is gone, so selecting the same type again has
  // to create a new one.
  EXPECT_EQ(CarCamerasAsset::currentCameraType(), TypeCarCamera::Race);
  EXPECT_TRUE(Select(TypeCarCamera::Race, car).IsActiveAndEnabled());
}

TEST_F(CameraTest, StandsUprightBehindTheGrid) {
  session.SetRaceTime(-3);
  CarCamera& chase = Select(TypeCarCamera::Race, AddCar());
  world.Frame();
  // A component of 0.9 allows a tilt of about 26 degrees.
  EXPECT_GT(chase.Object().Up().y, 0.9f);
  EXPECT_GT(chase.Object().Forward().z, 0.9f);
}

TEST_F(CameraTest, ChasesTheCarAndOutlivesIt) {
  Screen::Set(1600, 900);
  CarController& car = AddCar();
  CarCamera& chase = Select(TypeCarCamera::Race, car);
  auto expectFramed = [&] {
    const Camera& camera = chase.GetCamera();
    // In the viewport 0.5 is the middle, and z is the distance in front of the camera. The car
    // must sit centred, in the lower half, 4 to 9 m away.
    const Vec3 seen = camera.WorldToViewport(car.Object().Position());
    EXPECT_NEAR(seen.x, 0.5f, 0.02f);
    EXPECT_GT(seen.y, 0.2f);
    EXPECT_LT(seen.y, 0.45f);
    EXPECT_GT(seen.z, 4);
    EXPECT_LT(seen.z, 9);
    EXPECT_GT(camera.Object().Position().y, 1);
    EXPECT_GT(camera.Object().Forward().z, 0.9f);
  };
  world.Frame();
  expectFramed();
  Steps(200);
  EXPECT_GT(car.CurrentSpeedKmh(), 50);
  expectFramed();

  Time::SetScale(0);
  world.Frame(0.1);
  const Vec3 held = chase.Object().Position();
  world.Frame(0.1);
  EXPECT_EQ(chase.Object().Position(), held);
  Time::SetScale(1);

  CarCameraMain::Freeze(true);
  // Here time runs and the car drives on, so only the freeze can keep the camera in place.
  Steps(5);
  EXPECT_EQ(chase.Object().Position(), held);
  CarCameraMain::Freeze(false);
  Steps(5);
  const Vec3 last = chase.State().position;
  EXPECT_GT(last.z, held.z);

  LogWatcher log;
  // The camera must do without its car from here on and keep the last pose.
  DestroyNow(car.Object());
  Steps(2);
  EXPECT_EQ(chase.Object().Position(), last);
}

}  // namespace
}  // namespace zr
