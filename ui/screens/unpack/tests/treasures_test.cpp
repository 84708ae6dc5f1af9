/*
 * Checks the treasure components in small scenes written as JSON. The first test moves a camera
 * object round a car and compares what the manager's two callbacks report, in their order. The
 * second puts an interface and a gift scene into one world and looks at the interface before and
 * after the gift opens.
 */
#include "ui/screens/unpack/gift/treasures.h"
#include "platform/canvas/text/label.h"
#include "platform/content/content_tree.h"
#include "platform/content/resources.h"
#include "platform/core/json.h"
#include "platform/scene/object_tree.h"
#include "platform/scene/world.h"
#include "testing/world_test.h"
#include "ui/screens/unpack/gift/gift_manager.h"

namespace zr {
namespace {

using Treasures = OwnContentTest;

// The badge is found from above, and the pair of lamps from its left or its right.
TEST_F(Treasures, ShowWhenTheCameraFacesThemAndAPairCountsOnce) {
  // The coupe lists the badge and the group, not the two lamps, so a lamp counts only through its
  // group. Turned by 90 and -90 degrees about z, the left lamp's up axis points to -x and the
  // right one's to +x.
  Write("hunt.json", R"({
    "components": { "TreasureManager": { "cameraTransform": "eye", "cars": ["coupe", "van"] } },
    "children": [
      { "name": "eye", "position": [0, -9, 0] },
      { "name": "van", "components": { "TreasureCarItems": { "carInfoName": "Ogrebus_V01" } } },
      { "name": "coupe",
        "components": { "TreasureCarItems": { "carInfoName": "Swiftena_V01", "items": ["badge", "lamps"],
          "carName": { "label": "title", "text": "Swiftena" } } },
        "children": [
          { "name": "title", "components": { "Label": {} } },
          { "name": "badge", "children": [{ "name": "paint" }, { "name": "cover" }],
            "components": { "TreasureItem": { "viewFocusTransform": ".", "unlockedObjects": ["paint"], "lockedObjects": ["cover"] } } },
          { "name": "lamps", "components": { "TreasureItemGroup": { "items": ["left", "right"] } }, "children": [
            { "name": "left", "rotation": [0, 0, 90], "components": { "TreasureItem": { "viewFocusTransform": "." } } },
            { "name": "right", "rotation": [0, 0, -90], "components": { "TreasureItem": { "viewFocusTransform": "." } } }] }] }] })");
  const Ref<TreasureManager> hunt = Copy(Resources::LoadTemplate("hunt"))->Get<TreasureManager>();
  std::vector<std::string> found;
  // Names and the final "all" share one list, so its size counts both kinds of event and its order
  // shows which came first.
  hunt->onUnlockItem.Add(hunt.Get(), [&](Ref<SceneObject> focus) { found.push_back(focus->name); });
  hunt->onUnlockAllItems.Add(hunt.Get(), [&] { found.push_back("all"); });
  hunt->SetCar(schema::CarBaseId::Swiftena_V01);
  EXPECT_EQ(hunt->Object().GetInChildren<Label>()->text, "Swiftena");
  EXPECT_FALSE(hunt->Object().Find("van")->IsActive());

  SceneObject& eye = *hunt->Object().Find("eye");
  // Zero degrees puts the eye straight above the car, 90 at x = 5 and -90 at x = -5.
  const auto look = [&](float degreesFromUp) {
    eye.SetPosition(Quat::Euler(0, 0, -degreesFromUp) * Vec3{0, 5, 0});
    Frames(1);
    return found.size();
  };
  // Nothing is found at 16 degrees and the badge is at 14, so the limit lies between them.
  EXPECT_EQ(look(16), 0u);
  EXPECT_EQ(look(14), 1u);
  EXPECT_TRUE(hunt->Object().Find("coupe/badge/paint")->IsActive());
  EXPECT_FALSE(hunt->Object().Find("coupe/badge/cover")->IsActive());
  EXPECT_EQ(look(90), 3u);
  // Seen from the other side, the left lamp must add nothing, because its pair has been counted.
  look(-90);
  EXPECT_EQ(found, (std::vector<std::string>{"badge", "right", "all"}));
  EXPECT_EQ(hunt->TreasuresOpenedCount(), 2);
}

// The scene's boxes hide no treasures, so the label that announces them goes away.
TEST_F(WorldTest, TheUnboxingScenesInterfaceFollowsTheGift) {
  const Ref<SceneObject> interface = ReadTemplate("interface", Json::Parse(R"({
    "components": { "GiftUI": { "carPerformanceScene": "scene/figures", "progressScene": "scene/progress" } },
    "children": [
      { "name": "label", "components": { "TreasureLabelActivator": { "minItemsToActivate": 1 } } },
      { "name": "scene", "children": [{ "name": "figures" }, { "name": "progress" }] }] })"));
  ObjectTree::Current().Enter(*interface, nullptr, world.ActiveScene());
  Copy(Resources::LoadTemplate("CarGift/Unpacking_Supplies"));
  Frames(1);
  EXPECT_FALSE(interface->Find("label")->IsActive());
  // Both objects begin under "scene", so their bare names don't lead to them from the interface
  // until the gift has opened.
  EXPECT_FALSE(interface->Find("figures"));
  GiftManager::onOpenGift.SafetyInvoke();
  EXPECT_TRUE(interface->Find("figures") && interface->Find("progress"));
}

}  // namespace
}  // namespace zr
