/*
 * Follows deep links through the real loading queue, with a fake stack of screens that writes its
 * calls into a string. The tests compare that string to see which screens were prepared, which was
 * pushed, and whether the old ones were cleared or unloaded. Scene loads need frames to pass,
 * while opening a screen in the current scene shows its calls at once.
 */
#include "foundation/scenes/deep_link_manager.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/upward/game_server_link.h"
#include "foundation/upward/screen_stack.h"
#include "testing/world_test.h"

namespace zr {
namespace {

// Overrides the calls that matter here and takes the rest from ScreenStack::Absent.
struct Screens : Living, ScreenStack::Absent {
  void UnloadAllScreens() override { calls += "unload "; }
  void ClearStackScreens() override { calls += "clear "; }
  void PrewarmScreen(std::string_view name) override { calls.append(name).append(" "); }
  void PushScreen(std::string_view name, const std::any& context) override {
    // Stands for a screen that can't be built, so that a test can see the error come through.
    if (name == "SeasonsScreen") throw std::runtime_error("no template");
    // The "!" marks a push that was given a context.
    calls.append("push-").append(name).append(context.has_value() ? "! " : " ");
  }
  // Empties the record as well, so each expectation covers the calls since the previous one.
  std::string Calls() { return std::exchange(calls, ""); }
  std::string calls;
};

struct DeepLinkTest : OwnContentTest {
  DeepLinkTest() {
    for (SceneName scene : {SceneName::Loading, SceneName::Garage_new, SceneName::Start})
      Write("scenes/" + GetName(scene) + ".json", R"({ "objects": [{ "name": "root" }] })");
    Upward<ScreenStack>::Offer(&screens);
  }
  Screens screens;
};

TEST_F(DeepLinkTest, BuildsTheStackOfScreensInTheirScene) {
  int loaded = 0;
  DeepLinkManager::onScreenLoaded.Add(&screens, [&] { loaded++; });
  // No frames run before the check: without a scene load the whole stack is built inside the call.
  // The context goes to the last screen, the one pushed.
  DeepLinkManager::OpenScreenAndScene("CampaignRaceInfoPopUp", 5);
  EXPECT_EQ(screens.Calls(),
            "clear GarageScreen CampaignMainScreen CampaignChapterScreen push-CampaignRaceInfoPopUp! ");

  // The forced load keeps this request under way, so the next one is dropped with the error.
  DeepLinkManager::OpenScreenAndScene("EventHUBScreen", {}, true);
  DeepLinkManager::OpenScreenAndScene("ProfileScreen");
  EXPECT_EQ(log.TakeAll(), std::vector<std::string>{"DeepLinkManager is already loading!"});
  Frames(40);
  EXPECT_EQ(world.ActiveScene().Name(), "Garage_new");
  EXPECT_EQ(screens.Calls(), "unload GarageScreen push-EventHUBScreen ");
  // Two screens were opened, but the listener was removed after the first.
  EXPECT_EQ(loaded, 1);

  LoadingSceneManager::StartGame(LoadingSceneManager::TypeHandle::Host, SceneName::TOKYO);
  DeepLinkManager::OpenScreenAndScene("ProfileScreen");  // the menu is still open
  // "clear" instead of "unload" shows that the race request caused no new scene load.
  EXPECT_EQ(screens.Calls(), "clear GarageScreen push-ProfileScreen ");
}

TEST_F(DeepLinkTest, GoesOnAfterAScreenThatCannotOpen) {
  // A screen without a known way leads to the start scene, with the old screens unloaded and none
  // pushed.
  DeepLinkManager::OpenScreenAndScene("NoScreen");
  Frames(40);
  EXPECT_EQ(world.ActiveScene().Name(), "Start");
  EXPECT_EQ(screens.Calls(), "unload ");
  EXPECT_THROW(DeepLinkManager::OpenScreenAndScene("SeasonsScreen"), std::runtime_error);
  // The error must not leave the manager loading, or later requests would be dropped.
  EXPECT_FALSE(DeepLinkManager::IsLoading());
  EXPECT_GT(log.Take("NoScreen"), 0);
}

TEST_F(DeepLinkTest, FollowsALinkOnceWhenTheStartUpIsOver) {
  AttributionDeepLinking& links = SceneObject::Create("links").Add<AttributionDeepLinking>();
  // Valid JSON, but not an object; it must do no harm to the links that follow.
  links.ProcessConversionData("[]");
  // Both carry the link "a". The first leads to the shop, and the second opens nothing.
  for (const char* screen : {"Store", "leagues"})
    links.ProcessConversionData(std::string(R"({"is_retargeting":true,"link":"a","screen":")") + screen +
                                "\"}");
  GameServerLink::onSyncSuccess.SafetyInvoke();
  Frames(3);
  // The synchronisation alone isn't enough while the start-up scenes are not over.
  EXPECT_EQ(screens.Calls(), "");
  LoadingSceneManager::StartLoading(SceneName::Garage_new);
  Frames(3);
  EXPECT_EQ(screens.Calls(), "clear GarageScreen push-ShopScreenWithTabs ");
  // Another synchronisation doesn't open the same link again.
  GameServerLink::onSyncSuccess.SafetyInvoke();
  Frames(3);
  EXPECT_EQ(screens.Calls(), "");
}

}  // namespace
}  // namespace zr
