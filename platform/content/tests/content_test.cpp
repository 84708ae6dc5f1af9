/*
 * Checks how JSON content becomes scenes, templates and assets, and what is logged when it is
 * damaged. Each ContentTest writes its own files, loads them by a path without extension, lets the
 * world run some frames and then compares objects, messages and the order of hooks. Lamp and
 * LampSettings list their fields in Describe, which ties the names in the JSON to members. The
 * lamps write their hooks into the shared text Lamp::created, so a test that compares it has to
 * clear it after its preparations.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "platform/content/field_io.h"
#include "platform/content/pictures.h"
#include "platform/content/resources.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/textures/texture.h"
#include "platform/maths/curve.h"
#include "platform/scene/world.h"
#include "testing/world_test.h"

namespace zr {

enum class LampKind { Front, Rear };

// The defaults show what a file leaves alone and what it replaces: a file with only `names` keeps
// _power at 5, and its list takes the place of "default" instead of being added to it.
struct LampSettings : Asset {
  float _power = 5;
  std::vector<std::string> names{"default"};
  static void Describe(FieldTable& table) {
    table.Field("_power", &LampSettings::_power).Field("names", &LampSettings::names);
  }
};

// Has one field for each kind of value under test: enumeration, colour, list of fixed length,
// small integer, curve, references to a component, an object and a template, and a shared asset.
struct Lamp : Component {
  LampKind kind = LampKind::Front;
  Color color;
  std::array<int, 2> range{1, 2};
  // 300 doesn't fit into this type, which the test of damaged content uses; the 7 has to stay
  // then.
  uint8_t strength = 7;
  Curve fading;
  Ref<Lamp> twin;
  Ref<SceneObject> holder, smoke;
  std::shared_ptr<LampSettings> settings;
  static void Describe(FieldTable& table) {
    table.Field("kind", &Lamp::kind).Field("color", &Lamp::color).Field("range", &Lamp::range);
    table.Field("strength", &Lamp::strength).Field("fading", &Lamp::fading).Field("twin", &Lamp::twin);
    table.Field("holder", &Lamp::holder).Field("smoke", &Lamp::smoke).Field("settings", &Lamp::settings);
  }
  // The plus tells that `twin` was already set when the hook ran, so the text proves that
  // references are resolved before the first hook.
  void OnCreated() override { created += Name() + (twin ? "+ " : " "); }
  void OnDestroyed() override { created += "~" + Name() + " "; }
  static inline std::string created;
};

template struct Registered<LampSettings>;
template struct Registered<Lamp>;

namespace {

class ContentTest : public OwnContentTest {
 protected:
  ContentTest() { Lamp::created.clear(); }

  // Loading is spread over frames, and three of them are enough for the scenes here. The result is
  // returned so that a test can ask it for a failure.
  std::shared_ptr<SceneLoad> Load(const std::string& name, LoadMode mode = LoadMode::Single) {
    auto load = world.LoadScene(name, mode);
    for (int i = 0; i < 3; ++i) world.Frame();
    return load;
  }
};

// The two lamps point at each other: "rear/left" starts at the object that carries the lamp, "/"
// at the root of the template. The comment and the trailing commas are there on purpose, as the
// reader has to accept them.
constexpr std::string_view carTemplate = R"({
  // people comment their files
  "name": "Car", "layer": "Cars",
  "components": { "Lamp": { "strength": 9, "twin": "rear/left", "holder": "rear" } },
  "children": [
    { "name": "rear", "rotation": [0, 90, 0], "children": [
      { "name": "left", "position": [1, 2, 3], "components": { "Lamp": { "kind": "Rear", "twin": "/", } } },
    ] },
  ],
})";

TEST_F(ContentTest, ReadsAWholeSceneBeforeItsFirstHook) {
  // "Cars" is second in this list, hence the layer 1 expected below.
  Write("settings/layers.json", R"({ "layers": ["Default", "Cars"] })");
  Write("cars/car.json", carTemplate);
  Write("settings/Lamps.json", R"({ "LampSettings": { "names": ["a", "b"] } })");
  // Taxi lays its own values over those of the template. Its child "rear" meets the template's
  // child of that name, so it keeps "left" and gains "right", while "roof" is new.
  Write("scenes/city.json", R"({ "objects": [
    { "template": "cars/car", "name": "Taxi", "scale": [2, 2, 2],
      "components": { "Lamp": { "settings": "settings/lamps", "color": "#FF000080", "enabled": false,
                                "fading": { "keys": [{ "time": 1, "value": 2, "outTangent": "Infinity" }] } } },
      "children": [
        { "name": "rear", "tag": "Rear", "children": [{ "name": "right", "active": false }] },
        { "name": "roof", "components": { "Lamp": [{ "twin": "../rear/left" }, { "holder": "/Other/x", "fading": [[0, 1], [10, 0]] }] } } ] },
    { "name": "Other", "children": [{ "name": "x" }],
      "components": { "Lamp": { "smoke": { "template": "cars/car" }, "range": [3, 4] } } } ] })");
  Load("city");
  // Parents come before their children and the lamps of one object in their order in the file.
  // Taxi's lamp is disabled and still gets its hook; the template that `smoke` refers to gets
  // none, or its names would stand here too.
  EXPECT_EQ(Lamp::created, "Taxi+ left+ roof+ roof Other ");

  auto& roots = world.ActiveScene().Roots();
  ASSERT_EQ(roots.size(), 2u);
  SceneObject& taxi = *roots[0];
  EXPECT_EQ(taxi.layer, 1);
  EXPECT_EQ(taxi.LocalScale(), Vec3(2, 2, 2));
  auto lamp = taxi.Get<Lamp>(), left = taxi.Find("rear/left")->Get<Lamp>();
  EXPECT_FALSE(lamp->IsEnabled());
  EXPECT_EQ(lamp->strength, 9);
  EXPECT_EQ(lamp->twin, left);
  EXPECT_EQ(left->twin, lamp);
  EXPECT_EQ(left->kind, LampKind::Rear);
  EXPECT_EQ(lamp->holder, taxi.Find("rear"));
  // The last two digits are the opacity: hexadecimal 80 is 128 of 255.
  EXPECT_EQ(lamp->color, (Color{1, 0, 0, 128 / 255.0f}));
  EXPECT_EQ(lamp->fading.Evaluate(5), 2);
  EXPECT_EQ(lamp->settings->_power, 5);
  EXPECT_EQ(lamp->settings->names, (std::vector<std::string>{"a", "b"}));
  // The same pointer, not just equal content: the asset is shared, and upper and lower case in its
  // path make no difference.
  EXPECT_EQ(lamp->settings, Resources::Load<LampSettings>("Settings/Lamps"));
  EXPECT_EQ(taxi.Find("rear")->tag, "Rear");
  // A quarter turn about the y axis takes forward from z to x; the rotation is rounded, hence the
  // tolerance.
  EXPECT_LT(Distance(taxi.Find("rear")->Forward(), {1, 0, 0}), 1e-5f);
  EXPECT_FALSE(taxi.Find("rear/right")->IsActive());
  EXPECT_EQ(taxi.Find("roof")->GetAll<Lamp>()[1]->holder, roots[1]->Find("x"));
  // The short form of a curve gives pairs of time and value. From 1 at 0 to 0 at 10 in a straight
  // line, time 2 gives 1 - 2/10 = 0.8.
  EXPECT_EQ(taxi.Find("roof")->GetAll<Lamp>()[1]->fading.Evaluate(2), 0.8f);
  EXPECT_EQ(roots[1]->Get<Lamp>()->smoke, Resources::LoadTemplate("Cars/CAR"));
  EXPECT_EQ(roots[1]->Get<Lamp>()->range[1], 4);
}

// Nearly every value here is wrong in its own way. Each has to give one message with file, object
// and field, and must not keep the others from being read.
TEST_F(ContentTest, NamesFileObjectAndFieldOfEachDamageAndGoesOn) {
  Write("scenes/bad.json",
        R"({ "objects": [ { "name": "A", "colour": 1, "layer": 40, "children": [ { "name": "B",
    "components": { "Lamb": {}, "Lamp": {
      "strength": 300, "kind": "Side", "range": [1], "color": [1, "x", 0, 0], "twin": "../C", "glow": 1,
      "settings": "none", "fading": { "keys": [{ "time": "soon" }] }, "holder": "." } } },
    { "name": "C", "components": ["Lamp"], "children": {} } ] } ] })");
  auto load = Load("bad");
  std::string b = "content/scenes/bad.json, A/B, Lamp.";
  // The messages about A/C come before those about the fields of B's lamp: fields are read once
  // all objects exist, so they can refer to later ones. "../C" is found, but carries no Lamp.
  EXPECT_EQ(log.TakeAll(),
            (std::vector<std::string>{
                "content/scenes/bad.json, A.colour: there is no such field",
                "content/scenes/bad.json, A: there is no layer 40",
                "content/scenes/bad.json, A/B: there is no component type Lamb",
                "content/scenes/bad.json, A/C: its components are needed in braces",
                "content/scenes/bad.json, A/C: its children are needed as a list",
                b + "strength: a whole number within its range is needed, not 300",
                b + "kind: no such name in this enumeration, not \"Side\"",
                b + "range: a list is needed, of the right length where that is fixed, not [1]",
                b + "color: a list of as many numbers as it has parts is needed, not [1,\"x\",0,0]",
                b + "twin: nothing of the right type is there, not \"../C\"",
                b + "glow: there is no such field",
                "content/none is missing",
                b + "settings: no asset of the right type is there, not \"none\"",
                b + "fading.keys[0].time: a number is needed, not \"soon\"",
            }));
  EXPECT_EQ(world.FindAny<Lamp>()->strength, 7);
  // The path "." means the object itself.
  EXPECT_EQ(world.FindAny<Lamp>()->holder->name, "B");

  Write("scenes/torn.json", "{ \"objects\": [\n  {");
  // Load replaces the scene by default, yet a load that fails has to leave the old one in place;
  // this reference would turn false if its lamp were destroyed.
  Ref<Lamp> old = world.FindAny<Lamp>();
  for (const char* name : {"torn", "absent"}) EXPECT_TRUE(Load(name)->HasFailed());
  const std::vector<std::string> errors = log.TakeAll();
  ASSERT_EQ(errors.size(), 2u);
  // Only the start is compared, as the rest is the parser's own description of the error.
  EXPECT_TRUE(errors[0].starts_with("content/scenes/torn.json: ")) << errors[0];
  EXPECT_EQ(errors[1], "content/scenes/absent.json is missing");
  EXPECT_TRUE(old);
}

TEST_F(ContentTest, FindsFilesOnlyInsideTheFolderAndLogsAMissingOneOnce) {
  Write("A/b.txt", "text");
  // A real file outside the folder: without it, the check below would pass merely because nothing
  // is there.
  std::ofstream(ownContent.Path().string() + "/../secret.txt") << "x";
  EXPECT_EQ(Resources::ReadFile("a/B.TXT"), "text");
  EXPECT_FALSE(Resources::Exists("../secret.txt"));
  EXPECT_FALSE(Resources::Exists(ownContent.Path().string() + "/A/b.txt"));
  EXPECT_EQ(Resources::List("a"), std::vector<std::string>{"b"});
  for (int i = 0; i < 2; ++i) EXPECT_FALSE(Resources::Load<LampSettings>("nowhere"));
  for (int i = 0; i < 2; ++i) EXPECT_FALSE(Resources::LoadTemplate("nothing"));
  EXPECT_EQ(log.TakeAll(),
            (std::vector<std::string>{"content/nowhere is missing", "content/nothing.json is missing"}));
  // A template that contains itself has to end with one message instead of endless nesting.
  Write("self.json", R"({ "children": [{ "template": "self" }] })");
  EXPECT_TRUE(Resources::LoadTemplate("self"));
  EXPECT_EQ(log.TakeAll().size(), 1u);
}

TEST_F(ContentTest, AsksMakersForWhatNoFileHas) {
  struct Note : Asset {
    std::string text;
  };
  // A maker has two ways to give nothing: nullopt says that the path isn't its concern, a null
  // pointer says that it is and that there is no such asset.
  Resources::AddMaker<Note>([](std::string_view path) -> std::optional<std::shared_ptr<Asset>> {
    if (!path.starts_with("notes/")) return std::nullopt;
    if (path == "notes/none") return nullptr;
    auto note = std::make_shared<Note>();
    note->text = path;
    return note;
  });
  // Returns JSON rather than objects, so a made template is built from the same description as one
  // in a file.
  Resources::AddTemplateMaker([](std::string_view path) -> std::optional<Json> {
    if (path != "made") return std::nullopt;
    return Json::Parse(R"({ "name": "Made", "children": [{ "name": "child" }] })");
  });
  EXPECT_EQ(Resources::Load<Note>("notes/a")->text, "notes/a");
  EXPECT_EQ(Resources::Load<Note>("notes/none"), nullptr);
  EXPECT_EQ(Resources::LoadTemplate("made")->Child(0).name, "child");
}

TEST_F(ContentTest, ReplacesAllButTheSurvivorsBeforeTheNewScenesFirstHook) {
  Write("scenes/one.json", R"({ "objects": [{ "name": "One", "components": { "Lamp": {} } }] })");
  Write("scenes/two.json", R"({ "objects": [{ "name": "Two", "components": { "Lamp": {} } }] })");
  Load("one");
  SceneObject::Create("survivor").SurviveSceneLoads();
  world.SurvivingScene().Roots()[0]->Add<Lamp>();

  Lamp::created.clear();
  auto held = world.LoadScene("two", LoadMode::Additive);
  // Holds the load just before its objects come alive: progress stops at 0.9 and no hook runs,
  // however many frames pass.
  held->allowActivation = false;
  EXPECT_EQ(held->Progress(), 0);
  for (int i = 0; i < 5; ++i) world.Frame();
  EXPECT_EQ(held->Progress(), 0.9f);
  EXPECT_EQ(Lamp::created, "");
  held->allowActivation = true;
  world.Frame();
  EXPECT_TRUE(held->IsDone());
  EXPECT_EQ(Lamp::created, "Two ");
  // An additive load leaves the active scene as it was.
  EXPECT_EQ(world.ActiveScene().Name(), "one");

  Lamp::created.clear();
  std::string told;
  // Notes what the hooks had written by the time of the notification, which shows that it comes
  // after them.
  world.onSceneLoaded.AddForever([&](Scene& scene, LoadMode) { told += scene.Name() + Lamp::created; });
  Load("two");
  // Both old scenes are gone before the new Two is created. The survivor's lamp isn't in the list,
  // and it is the second one that FindAll counts below.
  EXPECT_EQ(Lamp::created, "~One ~Two Two ");
  EXPECT_EQ(told, "two~One ~Two Two ");
  EXPECT_EQ(world.FindAll<Lamp>().size(), 2u);

  Load("one", LoadMode::Additive);
  Scene &one = *world.FindScene("one"), &two = world.ActiveScene();
  // Unloading waits for the next frame. The scene has become the active one by then, so it stays;
  // the second attempt succeeds because `two` is active again.
  world.UnloadScene(one);
  world.SetActiveScene(one);
  world.Frame();
  EXPECT_EQ(world.FindScene("one"), &one);
  world.SetActiveScene(two);
  world.UnloadScene(one);
  world.Frame();
  EXPECT_FALSE(world.FindScene("one"));
}

TEST(FieldIo, WritesWhatItReads) {
  LampSettings settings, read;
  settings._power = 0.1f;
  settings.names = {"x", "y"};
  Json json = WriteFields(settings);
  // The float 0.1f is written in its short form, not as the longer double next to it, and the
  // fields stand in the order of Describe.
  EXPECT_EQ(json.Write(), R"({"_power":0.1,"names":["x","y"]})");
  FieldReader("record").Read(json, read);
  EXPECT_EQ(read.names, settings.names);
  EXPECT_EQ(read._power, settings._power);
}

TEST_F(ContentTest, PicturesAreEmptyWhereNobodyWatches) {
  Write("view.json", R"({ "Texture": { "width": 8, "height": 4, "patterns": [{}] } })");
  for (const bool areLeftOut : {true, false}) {
    WorldState<Pictures>().areLeftOut = areLeftOut;
    // The pointer ends with its round, so the second round has to build the texture anew; a kept
    // one would still be without pixels.
    const std::shared_ptr<Texture> view = Resources::Load<Texture>("view");
    ASSERT_TRUE(view);
    EXPECT_EQ(view->pixels.empty(), areLeftOut);
  }
}

}  // namespace
}  // namespace zr
