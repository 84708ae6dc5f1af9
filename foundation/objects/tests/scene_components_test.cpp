/*
 * Checks the scene components together with helpers for animations, rectangles and curves. The
 * fixture gives each test two new objects, where "object" mostly carries the component and
 * "target" is what it acts on. Tests run frames where the work happens in frame callbacks or is
 * put off, and check directly where adding the component or calling its method is enough.
 */
#include "foundation/objects/scene_components.h"

#include "foundation/maths/curve_extensions.h"
#include "foundation/objects/animation_extensions.h"
#include "foundation/objects/canvas_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/animation/animator.h"
#include "platform/core/format.h"
#include "platform/input/input.h"
#include "platform/physics/physics.h"
#include "testing/world_test.h"

namespace zr {
namespace {

struct SceneComponents : OwnContentTest {
  SceneObject& target = SceneObject::Create("target");
  SceneObject& object = SceneObject::Create("object");
};

TEST_F(SceneComponents, AnActivatorActsOnceAfterItsDelay) {
  auto& activator = object.Add<SceneObjectActivator>();
  activator.objects = {target};
  activator.state = false;
  activator.delay = 0.1f;
  // Relies on two frames lasting less than the delay of 0.1 seconds, and twelve at least as long.
  Frames(2);
  EXPECT_TRUE(target.IsActive());
  Frames(10);
  EXPECT_FALSE(target.IsActive());
  EXPECT_FALSE(object.IsActive());

  // The activator has left the target switched off, so finding it active again can only come from
  // this second component.
  SceneObject::Create("second").Add<ActivateOnEndOfFrame>().toActivate = target;
  Frames(2);
  EXPECT_TRUE(target.IsActive());
}

TEST_F(SceneComponents, FollowersSwitchAndGoWithTheirLeader) {
  // Held as a Ref because that turns null when the object is destroyed, which the check at the end
  // needs.
  const Ref<SceneObject> follower = target;
  object.Add<SceneObjectStateBroadcaster>().followers = {follower};
  // Off comes first: the leader starts active, so starting with on would change nothing.
  for (const bool active : {false, true}) {
    object.SetActive(active);
    EXPECT_EQ(follower->IsActive(), active);
  }
  bool isTold = false;
  object.Add<OnLateDestroy>().action = [&] { isTold = true; };
  Destroy(Ref<SceneObject>(object));
  // Destroy doesn't have to act at once, so frames pass before its effects are checked.
  Frames(2);
  EXPECT_FALSE(follower);
  EXPECT_TRUE(isTold);
}

TEST_F(SceneComponents, OnlyChildrenInTheSamePoseAreDuplicates) {
  // The children stand at 0, 2 and 0.5 cm, all within the limit of 5 cm, so the angle decides. The
  // one at 2 degrees stays, and the one at 0.5 goes, being less than 1 degree from the first.
  for (const float degrees : {0.0f, 2.0f, 0.5f})
    SceneObject::Create("child", object).SetPose({0, 0, 0.01f * degrees}, Quat::Euler({0, degrees, 0}));
  object.Add<TransformDuplicateRemover>().DeleteDuplicates();
  ASSERT_EQ(object.ChildCount(), 2);
  EXPECT_NEAR(Angle(object.Child(0).Rotation(), object.Child(1).Rotation()), 2, 0.1f);
}

TEST_F(SceneComponents, ACameraForBuildersIsSwitchedOff) {
  // Adding the component already runs its callbacks, so no frame is needed.
  object.Add<SceneCameraFollower>();
  EXPECT_FALSE(object.IsActive());
}

TEST_F(SceneComponents, ShowOnlyWhatFitsPlayerPlatformAndRace) {
  // Builds an object, lets the given function add a component to it and reports whether it stays
  // shown. Adding enables the component while its fields still have their defaults.
  const auto isShown = [this](auto set) {
    SceneObject& shown = SceneObject::Create("shown");
    set(shown);
    // Off and on again makes OnEnabled run with the fields as they are now set. The frame that
    // follows gives OnStarted its turn, on which ShowOnlyForPlatform depends.
    shown.SetActive(false);
    shown.SetActive(true);
    Frames(1);
    return shown.IsActive();
  };
  using Age = ShowOnlyForAge::Age;  // without a game server the player is an adult
  EXPECT_TRUE(isShown([](SceneObject& shown) { shown.Add<ShowOnlyForAge>(); }));
  EXPECT_FALSE(isShown([](SceneObject& shown) { shown.Add<ShowOnlyForAge>().age = Age::Child; }));
  using Platforms = ShowOnlyForPlatform;
  // GetPlatform returns Android, so one matching bit of the two is enough; with Ios alone the
  // object goes.
  EXPECT_TRUE(isShown([](SceneObject& shown) {
    shown.Add<ShowOnlyForPlatform>().platform = Platforms::Ios | Platforms::Android;
  }));
  EXPECT_FALSE(
      isShown([](SceneObject& shown) { shown.Add<ShowOnlyForPlatform>().platform = Platforms::Ios; }));

  SceneObject& child = SceneObject::Create("child", object);
  // Hidden by hand first, so that its return proves the component shows it while no race is on.
  child.SetActive(false);
  object.Add<ChildDisableInRace>();
  Frames(1);
  EXPECT_TRUE(child.IsActive());

  object.Add<HideOnClick>().target = target;
  PointerEvent tap;
  object.Get<HideOnClick>()->OnPointerClick(tap);
  EXPECT_FALSE(target.IsActive());
}

TEST_F(SceneComponents, ACameraKeepsItsWidthAndCanBeFollowed) {
  // Has to come before the lock is added, which reads the aspect as soon as it is enabled. At 16:9
  // its default of 60 degrees across makes about 36 upwards.
  Screen::Set(1280, 720);
  Camera& camera = target.Add<Camera>();
  target.SetPosition({1, 2, 3});
  target.Add<HorizontalFOVLock>();
  EXPECT_NEAR(camera.fieldOfView, 36, 0.1f);
  object.Add<MoveToMainCamera>().targetCamera = camera;
  Frames(1);
  EXPECT_EQ(object.Position(), (Vec3{1, 2, 3}));
}

TEST_F(SceneComponents, AnObjectDropsOntoTheSurfaceBelow) {
  target.Add<BoxCollider>();  // a metre wide, around the origin
  Frames(1);
  auto& drop = object.Add<DropToRoad>();
  // This renderer is given no mesh and sits at the object's origin, so nothing reaches below that
  // and the origin itself lands on the top of the box, at 0.5.
  drop.mesh = SceneObject::Create("shadow", object).Add<MeshRenderer>();
  object.SetPosition({0, 5, 0});
  drop.execute = true;
  Frames(1);
  EXPECT_NEAR(object.Position().y, 0.5f, 0.01f);
}

TEST_F(SceneComponents, AVolumeTriggersItsAnimators) {
  Animator& animator = target.Add<Animator>();
  auto& trigger = object.Add<AnimationTrigger>();
  trigger.animators = {animator};
  trigger.animationTrigger = "Open";
  // Called directly, so no bodies have to meet in the physics; the frame afterwards lets the
  // animator change its state.
  trigger.OnTriggerEnter(object.Add<BoxCollider>());
  Frames(1);
  EXPECT_EQ(animator.CurrentState(), "Open");
}

TEST_F(SceneComponents, AClipJumpsToItsOwnEnd) {
  auto& player = object.Add<ClipPlayer>();
  // The length serves as name, as final time and as final value, so x tells which clip was
  // applied: "2" ends at 2.
  for (const float length : {1.0f, 2.0f}) {
    auto clip = std::make_shared<AnimationClip>();
    clip->name = ToText(length);
    clip->tracks = {{"", "position.x", Curve::Linear(0, 0, length, length)}};
    player.clips.push_back(clip);
  }
  player.Play("2");
  EndCurrentAnimations(player);
  EXPECT_EQ(object.LocalPosition().x, 2);
  ResetCurrentAnimations(player);
  // The expected value is 1, which both clips have at time 1, and not the 0 of their start.
  EXPECT_EQ(object.LocalPosition().x, 1);
}

TEST_F(SceneComponents, ATurnedRectangleHasTheSizeOfItsBox) {
  auto& rectangle = object.Add<AnchoredRect>();
  rectangle.SetSize({200, 100});
  // A quarter turn swaps the sides of the box in the world, while the rectangle's own size remains
  // 200 by 100.
  object.SetLocalRotation(Quat::Euler({0, 0, 90}));
  EXPECT_NEAR(GetWorldSize(rectangle).x, 100, 0.01f);
  EXPECT_NEAR(GetWorldSize(rectangle).y, 200, 0.01f);
}

TEST_F(SceneComponents, ACurveCanBeShared) {
  // The keys are pairs of time and value. Between them the curve is straight, so time 0.5 of 2
  // gives a quarter of 10, and GetTimeByValue leads back from 2.5 to 0.5.
  Write("curve.json", R"({ "AnimationCurveAsset": { "curve": [[0, 0], [2, 10]] } })");
  EXPECT_FLOAT_EQ(Resources::Load<AnimationCurveAsset>("curve")->Evaluate(0.5f), 2.5f);
  EXPECT_NEAR(Resources::Load<AnimationCurveAsset>("curve")->GetTimeByValue(2.5f), 0.5f, 1e-3f);
}

}  // namespace
}  // namespace zr
