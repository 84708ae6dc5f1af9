/*
 * Scripts touches, keys and screen buttons for a car in a simulated world and checks what it is
 * then asked to do. The fixture records the types of input that the car sends, and Asked shows the
 * client input of the last step. Drive picks the scheme: InputF reads gestures, InputD buttons and
 * keys. Whatever is pushed into Input shows in the car only after steps or frames have run.
 */
#include "foundation/settings/car_settings.h"
#include "platform/content/storage.h"
#include "race/car/input/car_player_input.h"
#include "race/car/input/car_player_input_ui_raycast_reciver.h"
#include "race/car/input/drive_buttons.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/tests/car_fixture.h"

namespace zr {
namespace {

using Type = CarInput::TypeInput;
using Phase = Touch::Phase;

// The player's car under scripted touches and keys. The screen is 1280 pixels wide, 63 of them a centimetre.
class PlayerInputTest : public CarTest, public Living, public RaceScreenButtons {
 protected:
  PlayerInputTest() : car(AddCar()) {
    // These steps run before the listener is added, so nothing that is sent in them gets into the
    // record.
    Steps(100);
    car.Input().onInput.Add(&car, [this](const CarInput::InputData& input) {
      // Only repeats in a row are dropped: Release, HoldLeft, Release stays three entries, while a
      // HoldLeft sent in twenty steps is one.
      if (input.type != Type::Touch && (sent.empty() || sent.back() != input.type))
        sent.push_back(input.type);
    });
  }
  // Choosing a scheme writes this preference, which would otherwise carry over into the next test.
  ~PlayerInputTest() override { Preferences::Remove("savedInput"); }

  void Drive(InputType scheme) {
    InputManager::SetCurrentInputType(scheme);
    car.SetupInput();
  }
  void Put(int finger, Phase phase, Vec2 position) {
    Input::PushTouch(finger, phase, position);
    Steps(1);
  }
  const CarClientInput& Asked() { return car.LastClientInput(); }  // in the last step

  void Setup(InputType) override {}
  bool CanPress(DriveButton) const override { return canPress; }

  CarController& car;
  std::vector<Type> sent;  // without touches and repeats
  bool canPress = true;
};

// Each case plays its touches on the same car and compares the whole sequence of types, so an
// extra or a missing gesture fails as well as a wrong one.
TEST_F(PlayerInputTest, TouchesAreRecognisedAsGestures) {
  struct Case {
    const char* name;
    std::vector<std::tuple<int, Phase, Vec2, int>> touches;  // finger, phase, position, frames until the next
    std::vector<Type> inputs;
  };
  // The middle of the screen is at 640, so 300 lies in the left half and 900 in the right. Up and
  // down are 40 pixels from left, about 0.63 centimetres, which has to be enough for a swipe.
  const Vec2 left{300, 300}, right{900, 300}, up{300, 340}, down{300, 260};
  const std::vector<Case> cases{
      {"tap",
       {{0, Phase::Began, left, 5}, {0, Phase::Ended, left, 5}},
       {Type::Tap, Type::TapLeft, Type::Release}},
      {"rest", {{0, Phase::Began, right, 20}, {0, Phase::Ended, right, 5}}, {Type::HoldRight, Type::Release}},
      {"quick flick",
       {{0, Phase::Began, left, 3}, {0, Phase::Moved, up, 3}, {0, Phase::Ended, up, 5}},
       {Type::SwipeUp, Type::Release}},
      {"flick that stays, and goes on",
       {{0, Phase::Began, left, 3},
        {0, Phase::Moved, up, 30},
        {0, Phase::Moved, {300, 450}, 9},
        {0, Phase::Ended, {300, 450}, 5}},
       {Type::SwipeUp, Type::HoldUp, Type::Release}},
      {"slow drag up boosts once",
       {{0, Phase::Began, left, 20}, {0, Phase::Moved, up, 30}, {0, Phase::Ended, up, 5}},
       {Type::HoldLeft, Type::HoldUp, Type::SwipeUp, Type::Release}},
      {"down and back",
       {{0, Phase::Began, left, 3},
        {0, Phase::Moved, down, 30},
        {0, Phase::Moved, left, 5},
        {0, Phase::Ended, left, 5}},
       {Type::SwipeDown, Type::HoldDown, Type::HoldUp, Type::SwipeUp, Type::Release}},
      {"two thumbs",
       {{0, Phase::Began, left, 1},
        {1, Phase::Began, right, 20},
        {1, Phase::Ended, right, 5},
        {0, Phase::Ended, left, 5}},
       {Type::DoubleHold, Type::Release, Type::HoldLeft, Type::Release}},
      {"lost",
       {{0, Phase::Began, left, 20}, {0, Phase::Cancelled, left, 5}},
       {Type::HoldLeft, Type::Release}},
  };
  Drive(InputType::InputF);
  car.Freeze(true);  // or it would leave the road, and a car that is put back forgets the touches
  for (const Case& gesture : cases) {
    sent.clear();
    for (auto [finger, phase, position, frames] : gesture.touches) {
      Put(finger, phase, position);
      // Put has already run one step: a touch with 5 frames gets that one and 4 more, and one with
      // a single frame gets none here.
      Steps(frames - 1);
    }
    EXPECT_EQ(sent, gesture.inputs) << gesture.name;
  }
}

// The screen hears that a thumb has gone before the gestures do.
TEST_F(PlayerInputTest, LiftingOneOfTwoThumbsFromTheRaceScreenLetsGo) {
  auto& surface = SceneObject::Create("gestures").Add<CarPlayerInputUIRaycastReciver>();
  PointerEvent event;
  Drive(InputType::InputF);
  surface.OnPointerDown(event);
  Put(0, Phase::Began, {300, 300});
  surface.OnPointerDown(event);
  Put(1, Phase::Began, {900, 300});
  Steps(20);
  ASSERT_EQ(sent.back(), Type::DoubleHold);
  sent.clear();
  // The surface is told first and the touch ends after it, which is the order under test. The
  // thumb that stays must come out as a hold of its own.
  surface.OnPointerUp(event);
  Put(1, Phase::Ended, {900, 300});
  Steps(5);
  EXPECT_EQ(sent, (std::vector{Type::Release, Type::HoldLeft}));
}

TEST_F(PlayerInputTest, GesturesDriveTheCar) {
  Drive(InputType::InputF);
  Put(0, Phase::Began, {300, 300});
  Steps(2);
  // Three steps after the touch the car already strafes fully to the left but does not turn yet.
  // The turn has to have come after 15 more.
  EXPECT_EQ(Asked().strafeValue, -100);
  EXPECT_FALSE(Asked().turnLeft);
  Steps(15);
  EXPECT_TRUE(Asked().turnLeft);
  // Left is negative here, so the car must have turned by more than 3 degrees.
  EXPECT_LT(SignedAngle(Vec3::Forward(), car.State().physics.forward, Vec3::Up()), -3);
  Put(0, Phase::Ended, {300, 300});
  Steps(1);
  EXPECT_TRUE(Asked().onRelease);
  Steps(100);

  car.AddBoostCharge(1);
  Put(0, Phase::Began, {900, 300});
  // No frames are spent between the start and this move beyond the step in each Put, which makes
  // it a flick up and not a hold.
  Put(0, Phase::Moved, {900, 400});
  Steps(2);
  EXPECT_TRUE(car.BoostManager().IsActive());
  Put(0, Phase::Ended, {900, 400});
  Steps(20);

  Put(0, Phase::Began, {900, 400});
  Put(0, Phase::Moved, {900, 300});
  // The finger rests where the swipe ended, and yet every step must ask for the drift anew and
  // must not strafe, although the finger is in the right half.
  for (int i = 0; i < 30; ++i) {
    Steps(1);
    EXPECT_TRUE(Asked().onSwipeDown);
    EXPECT_EQ(Asked().strafeValue, 0);
  }
  EXPECT_TRUE(car.IsDrifting());
  Put(0, Phase::Ended, {900, 300});
  Steps(2);
  EXPECT_FALSE(car.IsDrifting());
}

// Several steps in a frame see the same touch, which still grows old at the same pace.
TEST_F(PlayerInputTest, TouchesAgeInRealTimeWhateverTheFrameRate) {
  Drive(InputType::InputF);
  Input::PushTouch(0, Phase::Began, {300, 300});
  // The fourth frame comes 0.16 s after the second and the fifth 0.24 s after it, so the turn has
  // to begin between these two, however many physics steps a frame holds.
  for (int frame = 0; frame < 4; ++frame) world.Frame(0.08);  // seen from the second on
  EXPECT_EQ(Asked().strafeValue, -100);
  EXPECT_FALSE(Asked().turnLeft);
  world.Frame(0.08);
  EXPECT_TRUE(Asked().turnLeft);
}

TEST_F(PlayerInputTest, ButtonsAndKeysDriveInTheOtherScheme) {
  Drive(InputType::InputD);
  // From here on the fixture itself answers CanPress, through canPress.
  Upward<RaceScreenButtons>::Offer(this);
  Put(0, Phase::Began, {300, 300});  // the halves of the screen don't steer
  Steps(2);
  EXPECT_EQ(Asked().strafeValue, 0);
  DriveButtons::Press(DriveButton::TurnRight);
  Steps(20);
  EXPECT_EQ(Asked().strafeValue, 100);
  EXPECT_TRUE(Asked().turnRight);
  // The button stays pressed, but a refusal must end its steering within one step.
  canPress = false;
  Steps(1);
  EXPECT_EQ(Asked().strafeValue, 0);
  canPress = true;
  // No step runs between allowing the button again and releasing it, so the right turn does not
  // come back before the keys are tried.
  DriveButtons::Release(DriveButton::TurnRight);

  // Two charges, so that a held key that fired repeatedly would have a second one to burn.
  car.AddBoostCharge(2);
  Input::PushKey(Key::Left, true);
  Input::PushKey(Key::Down, true);
  Input::PushKey(Key::Up, true);
  Steps(30);
  EXPECT_EQ(Asked().strafeValue, -100);
  EXPECT_TRUE(car.IsDrifting());
  EXPECT_EQ(car.BoostManager().BoostMode(), CarBoostInputManager::Mode::Single);  // one for one press
  Put(0, Phase::Ended, {300, 300});
  Steps(2);
  EXPECT_TRUE(car.IsDrifting());  // the mouse button doesn't let go of the key
  Input::PushKey(Key::Down, false);
  Steps(2);
  EXPECT_FALSE(car.IsDrifting());
}

// Relies on no scheme being saved at the start. A saved name that is not known, such as InputZ,
// must lead to the default InputD again.
TEST_F(PlayerInputTest, TheChosenSchemeIsKept) {
  EXPECT_EQ(InputManager::CurrentInputType(), InputType::InputD);
  Drive(InputType::InputF);
  EXPECT_EQ(Preferences::GetText("savedInput"), "InputF");
  EXPECT_EQ(car.Input().Type(), InputType::InputF);
  Preferences::Set("savedInput", "InputZ");
  EXPECT_EQ(InputManager::CurrentInputType(), InputType::InputD);
}

}  // namespace
}  // namespace zr
