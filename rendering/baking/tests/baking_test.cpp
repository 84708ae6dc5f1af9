/*
 * Checks the baking components in a small world with content files of its own. The stripping tests
 * write a settings file and bundles, put up inactive placeholders, switch them on and look at
 * which child the parent then has. The other tests cover stored arrays, the markers, the choice of
 * texture formats and the texts for times. Expected errors are taken from the log by a part of
 * their text and counted.
 */
#include "platform/drawing/material.h"
#include "platform/drawing/renderer.h"
#include "rendering/baking/array_property_data.h"
#include "rendering/baking/baking_markers.h"
#include "rendering/baking/baking_profiler.h"
#include "rendering/baking/scene_stripper.h"
#include "rendering/baking/stripping_settings.h"
#include "rendering/baking/texture_sampler.h"
#include "rendering/upward/race_global_event.h"
#include "testing/world_test.h"

namespace zr {
namespace {

// The fixture is itself the source of the race's event, so a test sets the event through a field.
class Stripping : public OwnContentTest, public Living, public RaceGlobalEvent {
 protected:
  // Three kinds of item: one without a file, one whose file can't be parsed, and one that is
  // whole. The tent's scale differs from the placeholder's, to show which of the two is kept.
  Stripping() {
    Write("SceneStrippingSettings.json", R"({ "StrippingSettings": { "_items": [
      { "ID": "missing", "Scene": "broken" }, { "ID": "damaged", "Scene": "broken" }, { "ID": "tent", "Scene": "park" } ] } })");
    Write("Bundles/tent.bundle", R"({ "name": "tent", "scale": [2, 2, 2] })");
    Write("Bundles/damaged.bundle", "{ name");
    Write("pumpkin.json", R"({ "name": "pumpkin" })");
    StrippingSettings::SetShouldLoadObstacles(true);
  }

  schema::UniqueEvent GetCurrentRaceGlobalEvent() const override { return event; }

  // Inactive, so that a test can finish its fields before the component's first events run.
  SceneStripper& AddPlaceholder(const char* id) {  // inactive
    SceneObject& object = SceneObject::Create("placeholder", parent);
    object.SetActive(false);
    object.SetPosition({1, 2, 3});
    SceneStripper& stripper = object.Add<SceneStripper>();
    stripper.id = id;
    return stripper;
  }
  void Load(const char* scene) {
    // A routine needs a component to run on. This one serves only as the host: without a material,
    // enabling it does nothing.
    parent.Add<ArrayPropertyData>().StartRoutine(StrippingSettings::LoadSceneBundlesAsync(scene));
    // Enough for either scene, as each has just one bundle that exists and so waits for one frame.
    Frames(3);
  }

  SceneObject& parent = SceneObject::Create("parent");
  schema::UniqueEvent event = schema::UniqueEvent::None;
};

TEST_F(Stripping, PlaceholdersGiveWayToTheirBundleWhereTheDeviceAllows) {
  AddPlaceholder("tent").Object().SetActive(true);
  // A sibling behind the placeholder, so that the index 0 below proves that the content took its
  // place and wasn't added at the end.
  SceneObject::Create("after", parent);
  // The placeholder was enabled while loading was allowed, so it is listening already. Now the
  // routine ends at once and nothing reaches it.
  StrippingSettings::SetShouldLoadObstacles(false);
  Load("park");
  EXPECT_EQ(parent.Child(0).name, "placeholder");

  StrippingSettings::SetShouldLoadObstacles(true);
  Load("park");
  EXPECT_EQ(parent.Child(0).name, "tent");
  EXPECT_EQ(parent.Child(0).Position(), Vec3(1, 2, 3));
  EXPECT_EQ(parent.Child(0).LocalScale(), Vec3(2, 2, 2));
  // The template is there already, so the replacement happens on enabling, without a frame in
  // between. It comes third, after the first tent and "after".
  AddPlaceholder("tent").Object().SetActive(true);
  EXPECT_EQ(parent.Child(2).name, "tent");

  const Ref<SceneObject> content = StrippingSettings::GetObject("tent");
  StrippingSettings::UnloadAll();
  // Unloading destroys the template itself, which empties references held elsewhere. The next load
  // has to bring it back.
  EXPECT_FALSE(content);
  Load("park");
  EXPECT_TRUE(StrippingSettings::GetObject("tent"));
}

TEST_F(Stripping, BadBundlesAreReportedAndLeaveThePlaceholder) {
  AddPlaceholder("damaged").Object().SetActive(true);
  Load("broken");
  // One for the missing file and one for the damaged one.
  EXPECT_EQ(log.Take("Something is wrong with bundle"), 2);
  // Both come from the damaged item's placeholder, first with its id and then with its name. The
  // missing item sends no notification.
  EXPECT_EQ(log.Take("prefab for"), 2);
  // The warning with the parser's message, which names the path.
  EXPECT_EQ(log.Take("damaged.bundle"), 1);
  EXPECT_EQ(parent.Child(0).name, "placeholder");
}

TEST_F(Stripping, DecorationsFollowTheEventOfTheRace) {
  using enum schema::UniqueEvent;
  struct Case {
    schema::UniqueEvent current;
    std::vector<schema::UniqueEvent> listed;
    bool exclude, shows;
  };
  Upward<RaceGlobalEvent>::Offer(this);
  // An empty list fits only a race without an event, and a filled one only the events in it. The
  // last two cases repeat the two before them with the choice turned round.
  for (const Case& test : {Case{None, {}, false, true},
                           {SEMA, {}, false, false},
                           {SEMA, {SEMA}, false, true},
                           {None, {SEMA}, false, false},
                           {SEMA, {SEMA}, true, false},
                           {None, {SEMA}, true, true}}) {
    // Set before the object is activated, since the choice is made when the component is created.
    event = test.current;
    SceneStripper& stripper = AddPlaceholder("pumpkin");
    stripper.condition = SceneStripper::Condition::CustomFromResources;
    GlobalEventStripping& stripping = stripper.Object().Add<GlobalEventStripping>();
    stripping.exclude = test.exclude;
    stripping.loadOnEvents = test.listed;
    stripper.Object().SetActive(true);
    // The newest child is the one under test: content takes the index of its placeholder, which
    // was last.
    EXPECT_EQ(parent.Children().back()->name, test.shows ? "pumpkin" : "placeholder");
    EXPECT_EQ(parent.Children().back()->IsActive(), test.shows);
  }
}

using Baking = WorldTest;

TEST_F(Baking, StoredArraysReachTheirMaterial) {
  const auto material = std::make_shared<Material>();
  const Matrix pose = Matrix::Pose({1, 2, 3}, {});
  const ArrayPropertyData::Property properties[] = {{"places", std::vector<Vec2>{{1, 2}}},
                                                    {"poses", std::vector{pose}}};
  ArrayPropertyData& data = SceneObject::Create("batch").Add<ArrayPropertyData>();
  data.Initialize(material, properties);
  // The original was enabled before it had any data. The copy is enabled with the arrays in place
  // and sets them, which also shows that they survive copying.
  Copy(Ref(data));
  EXPECT_EQ(material->Find("places")->numbers, (std::vector<float>{1, 2, 0, 0}));
  EXPECT_EQ(material->GetMatrix("poses"), pose);
}

TEST_F(Baking, MarkersFindBatchesAndSwitchDetail) {
  SceneObject& root = SceneObject::Create("city");
  root.Add<StaticGeometryParent>();
  SceneObject &high = SceneObject::Create("tower_high", root), &low = SceneObject::Create("tower_low", root);
  SceneObject& roof = SceneObject::Create("roof_high", high);
  low.Add<MeshRenderer>();
  EXPECT_FALSE(StaticGeometryParent::IsSceneBaked());
  // The renderer stays the same; only the new name makes the scene count as baked.
  low.name = "Batch 0";
  EXPECT_TRUE(StaticGeometryParent::IsSceneBaked());

  root.Add<LowHighRemover>().SetAllObjectsWithSuffix("_high", false);
  // The roof matches by its own name too, one level further down.
  EXPECT_FALSE(high.IsActive() || roof.IsActive());
  EXPECT_TRUE(low.IsActive());
}

// A format that is safe already stays as it is; compressed ones become RGB24 without alpha and
// RGBA32 with it.
TEST_F(Baking, SafeFormatsKeepTheChannels) {
  using enum TextureSampler::Format;
  for (const auto& [stored, safe] : {std::pair{RGB565, RGB565},
                                     {PVRTC_RGB2, RGB24},
                                     {ETC2_RGB, RGB24},
                                     {PVRTC_RGBA2, RGBA32},
                                     {ASTC_12x12, RGBA32}})
    EXPECT_EQ(TextureSampler::GetSafeFormat(stored), safe);
}

TEST_F(Baking, TimesAreReadable) {
  // 123,000 ticks * 0.0001 = 12.3 milliseconds.
  EXPECT_EQ(BakingProfiler::TicksToTime(123'000), "12.3ms");
  // About 1234.6 milliseconds, past the limit of 1000, so it is given in seconds.
  EXPECT_EQ(BakingProfiler::TicksToTime(12'345'678), "1.2s");
  // 650 seconds, which is 10 * 60 + 50.
  EXPECT_EQ(BakingProfiler::TicksToTime(6'500'000'000), "10m 50s");
}

}  // namespace
}  // namespace zr
