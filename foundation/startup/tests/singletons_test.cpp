/*
 * Checks the start-up of singletons with small components that note their Init and LateInit calls
 * in a shared text. The fixture writes two templates and a scene whose host starts them, and Load
 * runs a few frames after loading, so that a test can compare the noted order with the expected
 * one. The last two tests work on components directly, without that scene.
 */
#include "foundation/startup/singletons.h"

#include "foundation/startup/singleton_instantiator.h"
#include "platform/content/resources.h"
#include "testing/world_test.h"

namespace zr {

// Holds the calls in the order in which they came. It is shared by the whole process, so the
// fixture empties it before each test.
std::string singletonSteps;

template <class T, template <class> class Base>
struct TellingSingleton : Base<T> {
  void Init() override {
    // The base comes first, so the singleton named failing is already registered and noted when
    // its Init throws.
    Base<T>::Init();
    singletonSteps += this->Name() + ".init ";
    if (this->Name() == "failing") throw std::runtime_error("no luck");
  }
  void LateInit() override { singletonSteps += this->Name() + ".late "; }
  static void Describe(FieldTable&) {}
};
struct TestProfile : TellingSingleton<TestProfile, SingletonDontdestroy> {};
struct TestGarage : TellingSingleton<TestGarage, SingletonDestructible> {};
struct TestDoor : TellingSingleton<TestDoor, SingletonDestructible> {};
template struct Registered<TestProfile>;
template struct Registered<TestGarage>;
template struct Registered<TestDoor>;

struct StarView : Component {};
struct StarRow : AutoCreateInstances<StarView> {
  static void Describe(FieldTable& table) { AutoCreateInstances::Describe(table); }
};
template struct Registered<StarView>;
template struct Registered<StarRow>;

namespace {

struct SingletonsTest : OwnContentTest {
  SingletonsTest() {
    singletonSteps.clear();
    Write("profile.json", R"({ "name": "failing", "components": { "TestProfile": {} } })");
    Write("garage.json", R"({ "name": "garage", "components": { "TestGarage": {} } })");
    Write("scenes/first.json", R"({ "objects": [
      { "name": "door", "components": { "TestDoor": {} } },
      { "name": "host", "components": { "SingletonInstantiator": {
        "permanentSingletons": ["profile", "profile", "missing"], "destructableSingletons": ["garage", "garage"],
        "sceneSingletons": ["/door"] } } } ] })");
  }
  void Load(const std::string& name) {
    world.LoadScene(name);
    Frames(3);
  }
};

TEST_F(SingletonsTest, StartInTwoPassesAndGoOnAfterAFailure) {
  Load("first");
  // Profile and garage are listed twice but made once, the missing template adds no step, and the
  // failed Init does not cost that singleton its LateInit.
  EXPECT_EQ(singletonSteps, "failing.init garage.init door.init failing.late garage.late door.late ");
  const std::vector<std::string> errors = log.TakeAll();
  ASSERT_FALSE(errors.empty());  // the first ones tell of the missing template
  EXPECT_EQ(errors.back(), "Error init singleton: TestProfile, index: 0, error: no luck");
  EXPECT_EQ(TestDoor::Instance()->Name(), "door");
}

TEST_F(SingletonsTest, MakeThePermanentOnesOnce) {
  Load("first");
  Ref<TestProfile> profile = TestProfile::Instance();
  Ref<TestGarage> garage = TestGarage::Instance();
  singletonSteps.clear();
  Load("first");
  // The profile is still known from the first load and gets neither pass again, while garage and
  // door are new objects.
  EXPECT_EQ(singletonSteps, "garage.init door.init garage.late door.late ");
  EXPECT_EQ(TestProfile::Instance(), profile);
  EXPECT_FALSE(garage);
  EXPECT_TRUE(TestGarage::Instance());

  SingletonInstantiator::UnloadPermanentSingletons();
  Frames(1);
  EXPECT_FALSE(TestProfile::Instance());
  Load("first");
  EXPECT_TRUE(TestProfile::Instance());
  EXPECT_GT(log.Take("missing.json"), 0);
  EXPECT_GT(log.Take("no luck"), 0);
}

TEST_F(SingletonsTest, LeaveTheRegisteredOneAloneWhenACopyDies) {
  TestGarage &first = SceneObject::Create("first").Add<TestGarage>(),
             &second = SceneObject::Create("second").Add<TestGarage>();
  first.Init();
  // Finds an instance and changes nothing. When this copy dies, its Life differs from the
  // registered one, which therefore stays.
  second.Init();
  DestroyNow(Ref<Component>(second));
  EXPECT_EQ(TestGarage::Instance(), Ref(first));
  Ref<Component> heard;
  first.onDestroy.Add(&world.ActiveScene().Roots()[0]->Add<TestDoor>(),
                      [&](Component& dying) { heard = dying; });
  DestroyNow(Ref<Component>(first));
  EXPECT_FALSE(TestGarage::Instance());
  log.Allow("Instance should not be null");  // said by the last copy when the world ends
}

TEST_F(SingletonsTest, AutoCreateInstancesHidesWhatIsTooMuch) {
  Write("row.json", R"({ "components": { "StarRow": { "baseInstance": "star", "countCreatingInstances": 5 } },
    "children": [{ "name": "star", "components": { "StarView": {} } }] })");
  Ref<StarRow> row = Copy(Resources::LoadTemplate<StarRow>("row"));
  Frames(1);
  // The first frame made five copies. Asking for two adds none and shows those at index 0 and 1;
  // asking for zero returns at once and leaves these two visible.
  row->Create(2);
  row->Create(0);
  EXPECT_EQ(row->Count(), 5);
  std::string shown;
  for (Ref<StarView> star : row->Items()) shown += star->Object().IsActive() ? '*' : '-';
  EXPECT_EQ(shown, "**---");
}

}  // namespace
}  // namespace zr
