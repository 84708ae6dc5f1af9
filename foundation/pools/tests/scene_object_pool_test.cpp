/*
 * Runs the pool and the links on small templates written as JSON by the tests themselves. The pool
 * test follows two prepared copies through release, a busy phase and reuse; the link tests check
 * where a copy ends up and who holds a shared one.
 */
#include "foundation/pools/scene_object_pool.h"

#include "platform/content/resources.h"
#include "testing/world_test.h"

namespace zr {

struct TestSpark : PoolObject {
  // Set by the test, independently of Activate and Deactivate, to imitate an object that is still
  // busy after its release.
  bool busy = false;
  void Activate() override { Object().SetActive(true); }
  void Deactivate() override { Object().SetActive(false); }
  bool IsActive() const override { return busy; }
  static void Describe(FieldTable&) {}
};
template struct Registered<TestSpark>;

namespace {

struct PoolTest : OwnContentTest {
  PoolTest() {
    Write("spark.json", R"({ "name": "spark", "components": { "TestSpark": {} } })");
    Write("pool.json", R"({ "components": { "SceneObjectPool": {
      "entries": [{ "prefab": { "template": "spark" }, "maxCount": 2 }] } } })");
    original = Resources::LoadTemplate<TestSpark>("spark");
  }
  Ref<TestSpark> original;
};

TEST_F(PoolTest, HandsOutIdleCopiesAndMakesMoreOnRequest) {
  // No pool exists yet, so the result is null although making copies is allowed.
  EXPECT_FALSE(SceneObjectPool::Create(original));
  Copy(Resources::LoadTemplate<SceneObjectPool>("pool"))->Init();
  Ref<TestSpark> a = SceneObjectPool::Create(original, false), b = SceneObjectPool::Create(original, false);
  EXPECT_TRUE(a && b && a != b);
  EXPECT_FALSE(SceneObjectPool::Create(original, false));
  a->busy = true;
  SceneObjectPool::Destroy(a);
  // Released twice on purpose: the object must not be listed a second time.
  SceneObjectPool::Destroy(a);
  EXPECT_FALSE(SceneObjectPool::Create(original, false));  // still busy
  a->busy = false;
  EXPECT_EQ(SceneObjectPool::Create(original, false), a);
  // Both prepared copies are out again, so this one has to be made.
  Ref<TestSpark> c = SceneObjectPool::Create(original);
  EXPECT_TRUE(c && c != a && c->Object().IsActive());
  // An object that no pool handed out has no pool to return to, and the call must do nothing.
  SceneObjectPool::Destroy(SceneObject::Create("foreign").Add<TestSpark>());
}

TEST_F(PoolTest, LinkPutsACopyWhereItStands) {
  Write("link.json", R"({ "position": [1, 2, 3], "scale": [2, 2, 2], "components": {
    "PrefabLink": { "prefab": { "template": "spark" } } } })");
  Ref<SceneObject> link = Copy(Resources::LoadTemplate("link"));
  ASSERT_EQ(link->ChildCount(), 1);
  EXPECT_EQ(link->LocalScale(), Vec3::One());
  // The pose has moved from the link to its child, so the child still stands at 1, 2, 3.
  EXPECT_EQ(link->Child(0).Position(), (Vec3{1, 2, 3}));
  EXPECT_EQ(link->Child(0).LocalScale(), (Vec3{2, 2, 2}));
}

TEST_F(PoolTest, LinksOfASharedTemplatePassItsOneCopyOn) {
  Write("desk.json", R"({ "name": "TopInfoDesk" })");
  Write("link.json", R"({ "components": { "PrefabLink": { "prefab": { "template": "desk" } } } })");
  Ref<SceneObject> link = Resources::LoadTemplate("link");
  Ref<SceneObject> first = Copy(link), second = Copy(link);
  // The second link was enabled last and took the copy from the first.
  EXPECT_EQ(first->ChildCount(), 0);
  ASSERT_EQ(second->ChildCount(), 1);
  Ref<SceneObject> desk = second->Child(0);
  second->SetActive(false);
  // The hand-over waits for the late part of a frame.
  Frames(1);
  EXPECT_EQ(desk->Parent(), first);
  DestroyNow(first);
  DestroyNow(second);
  EXPECT_FALSE(desk);
  EXPECT_EQ(Copy(link)->ChildCount(), 1);
}

}  // namespace
}  // namespace zr
