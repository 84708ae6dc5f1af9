/*
 * Opens a screen by name together with the screens beneath it, and turns attribution data into
 * such a request. OpenScreenAndScene records a single request, loads the scene if it isn't open,
 * and then LoadScreen builds the stack from a table of dependencies. Attribution data takes a
 * longer way: it is handled once for each link, waits for a server sync with the tutorial
 * complete, is translated into a screen name, and waits again until the start-up scenes are over.
 */
#include "foundation/scenes/deep_link_manager.h"

#include <algorithm>
#include <array>
#include <string>
#include <utility>
#include <vector>

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/text/text.h"
#include "foundation/upward/game_server_link.h"
#include "foundation/upward/screen_stack.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/content/storage.h"
#include "platform/core/json.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/scene/world.h"

namespace zr {

Notification<> DeepLinkManager::onScreenLoaded;

namespace {

constexpr std::string_view rootScreen = "GarageScreen";
// Each screen with the one directly beneath it. An empty second name ends the chain, so every
// screen named as a second needs an entry of its own, and the entries must not form a circle, or
// the walk along them would not end.
constexpr std::pair<std::string_view, std::string_view> screenDependsOnScreen[] = {
    {rootScreen, ""},
    {"NetworkScreen", rootScreen},
    {"EventsScreen", "EventHUBScreen"},
    {"UnpackScreen", rootScreen},
    {"ProfileScreen", rootScreen},
    {"LootboxSceneScreen", rootScreen},
    {"ShopScreenWithTabs", rootScreen},
    {"FirstDaysLoginRewardsPopup", rootScreen},
    {"EventHUBScreen", rootScreen},
    {"DailyChallengeScreen", "EventHUBScreen"},
    {"EventDetailsScreen", "EventsScreen"},
    {"WeeklyChallengeScreen", "EventHUBScreen"},
    {"CollectionsMainScreen", rootScreen},
    {"LeagueModeScreen", rootScreen},
    {"LeagueScreenV4", "LeagueModeScreen"},
    {"CampaignMainScreen", rootScreen},
    {"CampaignChapterScreen", "CampaignMainScreen"},
    {"CampaignRaceInfoPopUp", "CampaignChapterScreen"},
    {"SeasonsScreen", rootScreen},
};

// The single request in progress. It has to outlive the call that made it, because the scene may
// load over many frames before the screen and its context are used.
struct DeepLinkRequest {
  bool isLoading = false;
  std::string screen;
  std::any context;
};

DeepLinkRequest& Request() { return WorldState<DeepLinkRequest>(); }

// From the root to the screen; empty for one without a place in the table.
std::vector<std::string_view> GetScreenSequence(std::string_view screen) {
  std::vector<std::string_view> sequence;
  for (std::string_view next = screen; !next.empty();) {
    auto entry =
        std::ranges::find(screenDependsOnScreen, next, &std::pair<std::string_view, std::string_view>::first);
    if (entry == std::end(screenDependsOnScreen)) {
      LogError("DeepLinkManager cannot find screen stack for screen type: {0}", screen);
      return {};
    }
    // Walks from the screen down to the root and inserts at the front. "EventDetailsScreen" gives
    // GarageScreen, EventHUBScreen, EventsScreen, EventDetailsScreen.
    sequence.insert(sequence.begin(), next);
    next = entry->second;
  }
  return sequence;
}

void LoadScreen(bool unloadAllScreens) {
  // Also when a screen can't be made: otherwise no link would open anything any more.
  struct EndRequest {
    ~EndRequest() { Request().isLoading = false; }
  } endRequest;

  ScreenStack& screens = Upward<ScreenStack>::Get();
  if (unloadAllScreens)
    screens.UnloadAllScreens();
  else
    screens.ClearStackScreens();

  // The last name is a view into Request().screen, so the request must not be replaced during the
  // loop; isLoading, still set, sees to that. For an unknown screen the sequence is empty and
  // nothing is pushed.
  std::vector<std::string_view> sequence = GetScreenSequence(Request().screen);
  for (std::string_view screen : sequence) {
    // Only the requested screen is pushed and gets the context; those beneath it are just
    // prewarmed.
    if (screen != sequence.back())
      screens.PrewarmScreen(screen);
    else
      screens.PushScreen(screen, Request().context);
  }
  // Listeners serve for one opening and have to be added again for the next. They run while
  // isLoading is still set, so a listener can't open another screen from here.
  DeepLinkManager::onScreenLoaded.SafetyInvoke();
  DeepLinkManager::onScreenLoaded.RemoveAll();
}

void LoadScreenAfterScene(SceneName scene) {
  LoadingSceneManager::StartLoading(scene);
  LoadingSceneManager::onLoadFinish.AddForever([] {
    // Added before the scene is activated, so that an initialization finishing within that call
    // isn't missed.
    LoadingSceneManager::onSceneInited.AddForever([] { LoadScreen(true); });
    LoadingSceneManager::ActivateLoadedScene();
  });
}

}  // namespace

bool DeepLinkManager::IsLoading() { return Request().isLoading; }

bool DeepLinkManager::CanOpen(std::string_view screen) {
  return std::ranges::any_of(screenDependsOnScreen, [&](const auto& entry) { return entry.first == screen; });
}

void DeepLinkManager::OpenScreenAndScene(std::string_view screen, std::any context, bool forceLoadScene) {
  if (Request().isLoading) {
    LogError("DeepLinkManager is already loading!");
    return;
  }
  // From here on further requests are refused, until LoadScreen ends.
  Request() = {true, std::string(screen), std::move(context)};

  SceneName scene = SceneName::Garage_new;
  // A screen without a place in the table leads to the start scene instead of the garage.
  // LoadScreen then finds no sequence either and leaves the stack without a new screen.
  if (GetScreenSequence(screen).empty()) {
    LogError("DeepLinkManager cannot find scene for screen type {0}", screen);
    scene = SceneName::Start;
  }
  // Back from a race, the menu is open although a race was started last.
  const bool isOpen =
      scene == LoadingSceneManager::LastSceneName() ||
      GetName(LoadingSceneManager::CheckSceneSwitching(scene)) == World::Current().ActiveScene().Name();
  if (forceLoadScene || !isOpen)
    LoadScreenAfterScene(scene);
  else
    LoadScreen(false);
}

namespace {

// As the attribution service spells it.
struct ConversionData {
  // The flag may come as a boolean or as text, and "True" counts as well as "true".
  explicit ConversionData(const Json& json)
      : isRetargeting(json["is_retargeting"].AsBool() || ToLower(json["is_retargeting"].AsText()) == "true"),
        screen(json["screen"].AsText()),
        deepLink(json["af_dp"].AsText()),
        shortLink(json["shortlink"].AsText()),
        link(json["link"].AsText()) {}

  bool isRetargeting;  // the link brought an existing player back
  std::string screen, deepLink, shortLink, link;

  // Identifies a link across launches, by its short form if there is one. Data with neither form
  // gets the bare key "deeplink.", so all such data counts as the same link.
  std::string LaunchKey() const { return "deeplink." + (shortLink.empty() ? link : shortLink); }
  std::string ToString() const {
    auto nice = [](const std::string& text) { return text.empty() ? "None" : text; };
    return Format(
        "{{\n    launchkey       = {0}\n    link            = {1}\n    shortlink       = {2}\n    "
        "is_retargeting  = {3}\n    screen          = {4}\n    af_dp           = {5}\n}}",
        LaunchKey(), nice(link), nice(shortLink), isRetargeting ? "True" : "False", nice(screen),
        nice(deepLink));
  }
};

constexpr std::array startUpScenes = {SceneName::Auth, SceneName::empty,   SceneName::FirstLoading,
                                      SceneName::Init, SceneName::Loading, SceneName::Start,
                                      SceneName::Intro};

// Takes the text by value: the routine goes on in later frames, when the caller's string may be
// gone.
Routine OpenScreenAfterStartUp(std::string screen) {
  // Looks again in each frame, as several start-up scenes may load one after another.
  while (std::ranges::find(startUpScenes, LoadingSceneManager::LoadingScene()) != startUpScenes.end())
    co_await NextFrame();
  DeepLinkManager::OpenScreenAndScene(screen);
}

Routine DeliverTestLink(std::function<void(const std::string&)> receive) {
  co_await RealSeconds(2);
  receive(
      R"({"screen": "store", "is_first_launch": true, "af_dp": "ZRSpiralrun:\/\/", "is_retargeting": "true"})");
}

}  // namespace

void AttributionDeepLinking::ProcessConversionData(std::string_view conversionData) {
  Json json;
  try {
    json = Json::Parse(conversionData);
  } catch (const JsonError&) {
    return;
  }
  if (!json.IsObject()) return;
  ConversionData data(json);
  LogInfo("ConversionData = {0}", data.ToString());
  // The stored key decides whether this link is new; the "is_first_launch" member of the data
  // isn't consulted.
  if (Preferences::Has(data.LaunchKey())) {
    LogInfo("(is_first_launch == false) => skip processing");
    return;
  }
  // Noted before anything else is decided, so the link isn't handled again even if its screen
  // never gets opened.
  Preferences::Set(data.LaunchKey(), 1);
  if (!data.isRetargeting) {
    LogInfo("(is_retargeting == false) => process user acquisition");
    return;
  }
  LogInfo("(is_retargeting == true) => process retargeting");
  // The listener has to remove itself, but its token is known only after Add returns. Sharing the
  // token lets the function read it when it runs.
  auto token = std::make_shared<Notification<>::Token>();
  *token = GameServerLink::onSyncSuccess.Add(this, [this, token, screen = data.screen] {
    LogInfo("Retargeting action is invoked!");
    // The listener stays, so the link gets another chance with each sync until the tutorial is
    // complete.
    if (!Tutorial().IsTutorialComplete()) {
      LogInfo("Tutorial is not yet completed");
      return;
    }
    std::string chosen = screen;  // the removal may end this function's captures
    GameServerLink::onSyncSuccess.Remove(*token);
    SelectScreen(chosen);
  });
}

void AttributionDeepLinking::SelectScreen(std::string_view screen) {
  if (screen.empty()) {
    LogError("Cannot select screen, because screen is empty");
    return;
  }
  // The words a link may use, each with a screen from the dependency table. Case doesn't matter:
  // "Store" opens ShopScreenWithTabs.
  static constexpr std::pair<std::string_view, std::string_view> screens[] = {
      {"challenges", "EventHUBScreen"}, {"leagues", "LeagueModeScreen"}, {"store", "ShopScreenWithTabs"}};
  for (const auto& [name, screenClass] : screens)
    if (ToLower(screen) == name) {
      LogInfo("OpenScreen requested for '{0}'", screenClass);
      // A choice that still waits for the start-up to end gives way to the new one; otherwise both
      // would try to open.
      _openScreen.Stop();
      _openScreen = StartRoutine(OpenScreenAfterStartUp(std::string(screenClass)));
      return;
    }
  LogError("Unsupported screen name specified '{0}'", screen);
}

// Passes a fixed sample to `receive` after two real seconds. It has "is_retargeting" as text and
// no link, so when it goes to ProcessConversionData, its key is "deeplink." and it takes effect
// only while that key isn't stored.
void AttributionDeepLinking::EmulateDeepLink(std::function<void(const std::string&)> receive) {
  StartRoutine(DeliverTestLink(std::move(receive)));
}

template struct Registered<AttributionDeepLinking>;

}  // namespace zr
