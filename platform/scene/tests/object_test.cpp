/*
 * Checks the life of scene objects and components: the order of their hooks, what happens when a
 * hook changes the tree, delayed destruction, deep copies, and poses under a new parent. Tellers
 * append their hooks to the shared string heard, and a test compares what Heard takes out of it
 * with the expected text. A Teller can also run an action inside a chosen hook, which is how the
 * tests switch, create or destroy objects in the middle of a walk over them.
 */
#include <gtest/gtest.h>

#include "platform/content/resources.h"
#include "platform/core/fatal_error.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/scene/world.h"
#include "testing/world_test.h"

namespace zr {
namespace {

// One string for all Tellers, so that it shows the order of hooks across objects. It outlives a
// test, hence the clearing in Tree.
std::string heard;

// Tells each of its hooks, and can do something in one of them.
struct Teller : Component {
  // Writes before it acts, so hooks caused by the action come later in the text. The action is
  // taken out of the field first: it runs once, even if it leads back to the same hook, and it
  // stays alive when it destroys its Teller.
  void Tell(const char* hook) {
    heard += Name() + "." + hook + " ";
    if (hook == doIn && action) std::exchange(action, nullptr)();
  }
  void OnCreated() override { Tell("created"); }
  void OnEnabled() override { Tell("enabled"); }
  void OnStarted() override { Tell("started"); }
  void OnStep() override { Tell("step"); }
  void OnFrame() override { Tell("frame"); }
  void OnLateFrame() override { Tell("late"); }
  void OnDisabled() override { Tell("disabled"); }
  void OnDestroyed() override { Tell("destroyed"); }

  std::string_view doIn;
  std::function<void()> action;
};

// The lower number puts its hooks before those of a plain Teller, even if its object is deeper in
// the tree.
struct EarlyTeller : Teller {
  static void Describe(FieldTable& table) { table.Priority(-10); }
};

struct Tree : WorldTest {
  Tree() { heard.clear(); }

  std::string Heard() { return std::exchange(heard, ""); }
};

TEST_F(Tree, RunsTheHooksOfALifeInOrder) {
  auto& object = SceneObject::Create("a");
  object.Add<Teller>();
  EXPECT_EQ(Heard(), "a.created a.enabled ");
  world.Frame(0.02);
  EXPECT_EQ(Heard(), "a.started a.step a.frame a.late ");
  object.SetActive(false);
  world.Frame(0.02);
  EXPECT_EQ(Heard(), "a.disabled ");
  // Created and started come once in a life, so switching on again brings neither. The frame of
  // 0.001 s is too short for another step.
  object.SetActive(true);
  world.Frame(0.001);
  EXPECT_EQ(Heard(), "a.enabled a.frame a.late ");
  object.SetActive(false);
  DestroyNow(object);
  EXPECT_EQ(Heard(), "a.disabled a.destroyed ");
}

// Created comes when the object is first active, whether or not the component is enabled, and
// destroyed comes only to a component that had created. The original never was active, so its end
// is silent; the copy gets both, but no enabled.
TEST_F(Tree, GivesNoHooksToWhatNeverWasActive) {
  auto& parent = SceneObject::Create("parent");
  parent.SetActive(false);
  auto& child = SceneObject::Create("child", parent);
  child.Add<Teller>().SetEnabled(false);
  world.Frame();
  EXPECT_EQ(Heard(), "");
  Ref<SceneObject> copy = Copy(Ref(parent));
  DestroyNow(parent);
  EXPECT_EQ(Heard(), "");
  copy->SetActive(true);  // created even while disabled
  EXPECT_EQ(Heard(), "child.created ");
  DestroyNow(copy);
  EXPECT_EQ(Heard(), "child.destroyed ");
}

TEST_F(Tree, RunsHooksByPriorityThenHierarchy) {
  auto& a = SceneObject::Create("a");
  // Held back while a is inactive, the hooks of the whole tree come in one go and sorted. Created
  // and enabled come as a pair for each component.
  a.SetActive(false);
  a.Add<Teller>();
  auto& b = SceneObject::Create("b", a);
  b.Add<Teller>();
  SceneObject::Create("early", b).Add<EarlyTeller>();
  SceneObject::Create("c", a).Add<Teller>();
  a.SetActive(true);
  EXPECT_EQ(Heard(),
            "early.created early.enabled a.created a.enabled b.created b.enabled c.created c.enabled ");
  world.Frame(0);
  EXPECT_EQ(Heard(),
            "early.started a.started b.started c.started early.frame a.frame b.frame c.frame "
            "early.late a.late b.late c.late ");
}

TEST_F(Tree, StoresTheStateBeforeTheHooksWhichMayChangeItAgain) {
  auto& object = SceneObject::Create("a");
  auto& teller = object.Add<Teller>();
  SceneObject::Create("b", object).Add<Teller>();
  Heard();

  // The first case leaves the object active again, so b never hears of the change and the second
  // case can switch it off once more. There the nested call finds the state already stored and
  // does nothing.
  struct Case {
    const char* doIn;
    std::function<void()> action;
    const char* heard;
  } cases[] = {
      {"disabled",
       [&] {
         EXPECT_FALSE(object.IsActive());
         object.SetActive(true);
       },
       "a.disabled a.enabled "},
      {"disabled", [&] { object.SetActive(false); }, "a.disabled b.disabled "},
  };
  for (auto& each : cases) {
    teller.doIn = each.doIn;
    teller.action = each.action;
    object.SetActive(false);
    EXPECT_EQ(Heard(), each.heard);
  }

  // b was disabled by the last case, so it hears only destroyed: a ends before b would have been
  // enabled.
  teller.doIn = "enabled";
  teller.action = [&] { DestroyNow(object); };
  object.SetActive(true);
  EXPECT_EQ(Heard(), "a.enabled a.disabled a.destroyed b.destroyed ");
  EXPECT_EQ(world.ActiveScene().Roots().size(), 0u);

  auto& parent = SceneObject::Create("p");
  auto& child = SceneObject::Create("c", parent);
  auto& last = child.Add<Teller>();
  last.doIn = "destroyed";
  // Destroying the parent would reach the child again in the middle of its own end; its hooks must
  // still come once.
  last.action = [&] { DestroyNow(parent); };
  DestroyNow(child);
  EXPECT_EQ(Heard(), "c.created c.enabled c.disabled c.destroyed ");
  world.Frame();  // frees both, once
}

TEST_F(Tree, TakesObjectsThatAppearAndVanishInAHook) {
  auto& first = SceneObject::Create("a").Add<Teller>();
  Ref<SceneObject> second = SceneObject::Create("b").Add<Teller>().Object();
  Heard();
  first.doIn = "frame";
  // b has had started but is gone when its turn for the frame hook comes. c arrives too late for
  // that hook, yet gets started before its late hook.
  first.action = [&] {
    DestroyNow(second);
    SceneObject::Create("c").Add<Teller>();
  };
  world.Frame(0);
  EXPECT_EQ(
      Heard(),
      "a.started b.started a.frame b.disabled b.destroyed c.created c.enabled c.started a.late c.late ");
  world.Frame(0);
  EXPECT_EQ(Heard(), "a.frame c.frame a.late c.late ");
}

TEST_F(Tree, LogsAnErrorWithItsPlaceAndGoesOn) {
  auto& teller = SceneObject::Create("a").Add<Teller>();
  SceneObject::Create("b").Add<Teller>();
  Ref<SceneObject> gone = SceneObject::Create("gone");
  DestroyNow(gone);
  teller.doIn = "frame";
  // Using a Ref to a destroyed object throws. The error ends this hook only, and b still gets its
  // frame.
  teller.action = [&] { gone->SetActive(true); };
  world.Frame(0);
  EXPECT_EQ(log.Take("a, Teller, OnFrame: no such object any more: zr::SceneObject"), 1);
  EXPECT_NE(Heard().find("b.frame"), std::string::npos);
}

// Unlike other exceptions, a FatalError leaves Frame, and from then on a new component gets no
// hooks.
TEST_F(Tree, EndsTheFrameWithAFatalErrorAndCreatesNothingAfterIt) {
  auto& teller = SceneObject::Create("a").Add<Teller>();
  Heard();
  teller.doIn = "started";
  teller.action = [&] { throw FatalError("no road"); };
  EXPECT_THROW(world.Frame(0), FatalError);
  Heard();
  SceneObject::Create("b").Add<Teller>();
  EXPECT_EQ(Heard(), "");
}

TEST_F(Tree, DestroysAtTheEndOfTheFrameAndThenReadsAsNone) {
  auto& parent = SceneObject::Create("a");
  Ref<Teller> child = SceneObject::Create("b", parent).Add<Teller>();
  Ref<SceneObject> late = SceneObject::Create("late");
  child->doIn = "destroyed";
  child->action = [&] { EXPECT_TRUE(child); };
  // Two frames of 0.03 s reach 0.03 and 0.06, so the delay of 0.05 s ends in the second. The
  // parent has no delay but lasts to the end of the first frame, so its child still gets the late
  // hook.
  Destroy(late, 0.05f);
  Destroy(parent);
  EXPECT_TRUE(child);
  world.Frame(0.03);
  EXPECT_FALSE(child);
  EXPECT_TRUE(late);
  EXPECT_TRUE(Heard().ends_with("b.late b.disabled b.destroyed "));
  world.Frame(0.03);
  EXPECT_FALSE(late);
  Destroy(Ref<SceneObject>());

  auto& object = SceneObject::Create("c");
  Ref<Teller> one = object.Add<Teller>(), other = object.Add<Teller>();
  DestroyNow(one);
  EXPECT_FALSE(one);
  EXPECT_EQ(object.Get<Teller>(), other);
}

// A described struct inside a vector, so that a copy has to find references below the top level of
// a component.
struct Part {
  std::string label;
  Ref<SceneObject> object;
  static void Describe(FieldTable& table) {
    table.Field("label", &Part::label).Field("object", &Part::object);
  }
};
// As the second base of Holder it lies at another address than the Holder itself, so a copied
// Ref<Named> needs the right pointer as well as the right component.
struct Named {
  virtual ~Named() = default;
  int number = 0;
};
struct Paint : Asset {};
struct Holder : Component, Named {
  std::vector<Part> parts;
  Ref<Named> named;
  Ref<SceneObject> outside;
  std::shared_ptr<Paint> paint;
  int running = 0;  // not stored
  static void Describe(FieldTable& table) {
    table.Field("parts", &Holder::parts).Field("named", &Holder::named).Field("outside", &Holder::outside);
    table.Field("paint", &Holder::paint);
  }
};

TEST_F(Tree, CopiesDeeplyWithReferencesInsideTheCopy) {
  auto& outside = SceneObject::Create("outside");
  auto& root = SceneObject::Create("root", outside);
  auto& child = SceneObject::Create("child", root);
  child.SetLocalPosition({1, 2, 3});
  auto& holder = root.Add<Holder>();
  auto& inner = child.Add<Holder>();
  // The first reference points into the copied tree and must lead to the copied child; the second
  // points outside and must stay as it is.
  holder.parts = {{"x", child}, {"y", outside}};
  holder.named = Ref<Named>(&inner, inner.Life());
  holder.outside = outside;
  holder.paint = std::make_shared<Paint>();
  holder.running = 5;
  inner.SetEnabled(false);

  Ref<Holder> copy = Copy(Ref(holder), outside);
  ASSERT_TRUE(copy);
  SceneObject& copiedChild = copy->Object().Child(0);
  EXPECT_NE(&copiedChild, &child);
  EXPECT_EQ(copy->parts[0].label, "x");
  EXPECT_EQ(copy->parts[0].object.Get(), &copiedChild);
  EXPECT_EQ(copy->parts[1].object.Get(), &outside);
  EXPECT_EQ(copy->outside.Get(), &outside);
  EXPECT_EQ(copy->named.Get(), static_cast<Named*>(copiedChild.Get<Holder>().Get()));
  EXPECT_EQ(copy->paint, holder.paint);
  EXPECT_EQ(copy->running, 0);
  EXPECT_FALSE(copiedChild.Get<Holder>()->IsEnabled());
  EXPECT_EQ(copiedChild.Position(), Vec3(1, 2, 3));
  EXPECT_EQ(&copy->Object().Parent()->Child(1), &copy->Object());
}

TEST_F(Tree, KeepsPosesAndOrderWhenObjectsMove) {
  auto& parent = SceneObject::Create("parent");
  parent.SetPose({10, 0, 0}, Quat::Euler(0, 90, 0));
  parent.SetLocalScale({2, 2, 2});
  auto& a = SceneObject::Create("a");
  a.SetLocalPosition({1, 0, 0});
  uint32_t version = a.PoseVersion();
  // a keeps its place in the world: its offset from the parent is (-9, 0, 0), which undoing the
  // turn makes (0, 0, -9) and undoing the scale of 2 makes (0, 0, -4.5). Moving the parent to 20
  // later carries it to 20 - 9 = 11.
  a.SetParent(parent);
  EXPECT_LT(Distance(a.Position(), {1, 0, 0}), 1e-5f);
  EXPECT_LT(Distance(a.LocalPosition(), {0, 0, -4.5f}), 1e-5f);
  EXPECT_EQ(a.LocalScale(), Vec3(0.5f, 0.5f, 0.5f));
  EXPECT_NE(a.PoseVersion(), version);
  version = a.PoseVersion();
  parent.SetPosition({20, 0, 0});
  EXPECT_NE(a.PoseVersion(), version);
  EXPECT_LT(Distance(a.Position(), {11, 0, 0}), 1e-5f);

  SceneObject::Create("b", parent);
  SceneObject::Create("c", parent);
  // An index out of range is clamped: 9 puts a behind b and c, and -1 puts it first.
  a.SetSiblingIndex(9);
  EXPECT_EQ(parent.Child(0).name + parent.Child(1).name + parent.Child(2).name, "bca");
  a.SetSiblingIndex(-1);
  EXPECT_EQ(a.SiblingIndex(), 0);
  EXPECT_THROW(parent.SetParent(a), std::invalid_argument);
  EXPECT_EQ(parent.Find("a").Get(), &a);
  // A slash leads down a level, and b is a sibling of a, not its child.
  EXPECT_FALSE(parent.Find("a/b"));
}

}  // namespace
}  // namespace zr
