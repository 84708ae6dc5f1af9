/*
 * Works off requests for scenes one after another in a single coroutine. StartLoading queues a
 * name and starts LoadQueue when nothing runs; LoadQueue hands the names to LoadItem, which has
 * UnloadResources swap in a loading scene before it loads the wanted scene beside it. The loaded
 * scene is then held until ActivateLoadedScene, a waiting request or the lack of a loading screen
 * lets it go. Progress is kept in LoadingState, which belongs to the world, while the
 * notifications are static and outlast it. ReturnToStart goes past the queue and loads the start
 * scene directly.
 */
#include "foundation/scenes/loading_scene_manager.h"

#include <malloc.h>

#include <algorithm>
#include <deque>

#include "foundation/dev/monitors.h"
#include "foundation/scenes/race_role.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/upward.h"
#include "foundation/upward/current_race.h"
#include "foundation/upward/game_server_link.h"
#include "foundation/upward/loading_background.h"
#include "foundation/upward/logo_backdrop.h"
#include "foundation/upward/network_launcher.h"
#include "foundation/upward/scene_load_analytics.h"
#include "foundation/upward/screen_stack.h"
#include "foundation/upward/season_scenes.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/device.h"
#include "platform/scene/world.h"

namespace zr {

Notification<> LoadingSceneManager::onLoadStart;
Notification<> LoadingSceneManager::onLoadFinish;
Notification<> LoadingSceneManager::onSceneInited;
Notification<> LoadingSceneManager::onSceneFullyComplete;
Notification<> LoadingSceneManager::onClearStaticResources;
bool LoadingSceneManager::loadingRace = false;

namespace {

// StartGame uses it both to open a server and to join one, so the two sides must agree on it.
constexpr int racePort = 7777;

struct LoadingState {
  std::deque<std::string> queue;  // scenes not yet started
  bool inProgress = false;
  std::shared_ptr<SceneLoad> load;  // the latest
  bool isLoaded = false;            // it got as far as it can before it is allowed to start
  std::string loadedScene;          // the last that came up
  SceneName loadingScene = SceneName::Auth;
  SceneName lastSceneName = SceneName::Garage_new;
  bool needToShowDisconnectWindow = false;
  Notification<>::Token disconnectCheck = 0;

  // What waited for a load of this world must not run in the next one.
  ~LoadingState() {
    LoadingSceneManager::onLoadFinish.RemoveAll();
    LoadingSceneManager::onSceneInited.RemoveAll();
    // Unlike the two above, this notification keeps its listeners from load to load, so just the
    // state's own check is taken out.
    LoadingSceneManager::onSceneFullyComplete.Remove(disconnectCheck);
    LoadingSceneManager::loadingRace = false;
  }
};

LoadingState& Loading() { return WorldState<LoadingState>(); }

// A listener's error must not leave a load half done. False after one: later listeners haven't heard.
bool RaiseGuarded(const Notification<>& notification) {
  // Catches what derives from std::exception; anything else thrown still ends the load.
  try {
    notification.SafetyInvoke();
    return true;
  } catch (const std::exception& error) {
    LogError("Listener of a scene load: {0}", error.what());
    return false;
  }
}

// The listeners go even when one of them threw, so those that were not reached don't hear a later
// load instead.
bool RaiseOnce(Notification<>& notification) {
  const bool allHeard = RaiseGuarded(notification);
  notification.RemoveAll();
  return allHeard;
}

void LogHeap(std::string_view when) { LogInfo("{0}Profiler.usedHeapSize = {1}", when, mallinfo2().uordblks); }

// The display keeps its last picture until the loading screen is there. What lay over the scene is often gone by then, and
// the bare scene would flash up. The program's first load has no picture yet.
class HeldPicture {
 public:
  // A display that is paused already belongs to another holder: it is neither paused here nor
  // resumed in the destructor.
  explicit HeldPicture(bool isFirstLoading) : _isHeld(!isFirstLoading && !Device::IsPaused()) {
    if (_isHeld) Device::SetPaused(true);
  }
  ~HeldPicture() {
    if (_isHeld) Device::SetPaused(false);
  }
  HeldPicture(const HeldPicture&) = delete;
  HeldPicture& operator=(const HeldPicture&) = delete;

 private:
  bool _isHeld;
};

// True for a dedicated race server, not for a host, which is a client too. Such a server passes
// through the empty scene and lets its scenes start unasked.
bool HasNoLoadingScreen() { return RaceRole::Current().isServer && !RaceRole::Current().isClient; }

void LogLoadError(const std::exception& error) { LogError("Scene load: {0}", error.what()); }

}  // namespace

bool LoadingSceneManager::IsLoading() { return Loading().inProgress; }
SceneName LoadingSceneManager::LoadingScene() { return Loading().loadingScene; }
SceneName LoadingSceneManager::LastSceneName() { return Loading().lastSceneName; }

// The state's isLoaded is true as soon as a scene could start, so the end of the load and the
// active scene are checked too. After ReturnToStart the active scene is no longer the one noted
// here, and the answer is false.
bool LoadingSceneManager::IsLoaded() {
  return !Loading().inProgress && Loading().isLoaded && !Loading().loadedScene.empty() &&
         World::Current().ActiveScene().Name() == Loading().loadedScene;
}

// Looks at waiting scenes. The one being loaded has left the queue, so it can be requested again.
bool LoadingSceneManager::IsAlreadyInLoadingQueue(SceneName scene) {
  return std::ranges::find(Loading().queue, GetName(scene)) != Loading().queue.end();
}

SceneName LoadingSceneManager::CheckSceneSwitching(SceneName scene) {
  return Upward<SeasonScenes>::Get().TrySwitchScene(scene);
}

void LoadingSceneManager::StartLoading(SceneName scene, bool isFirstLoading, bool race) {
  if (IsAlreadyInLoadingQueue(scene)) return;
  Upward<CurrentRace>::Get().SetRaceActive(race);
  loadingRace = race;
  if (race) Loading().lastSceneName = scene;  // a matched race is told its scene only now
  // Listeners already see the new loadingRace, but LoadingScene() still gives the previous
  // request.
  RaiseGuarded(onLoadStart);
  Loading().loadingScene = CheckSceneSwitching(scene);
  Loading().queue.push_back(GetName(Loading().loadingScene));
  // While a load is in progress the running LoadQueue picks the new name up itself; a second
  // coroutine would load two scenes at once.
  if (!Loading().inProgress && Loading().queue.size() == 1)
    CoroutineStarter::StartCoroutine(LoadQueue(isFirstLoading));
}

Routine LoadingSceneManager::LoadQueue(bool isFirstLoading) {
  while (!Loading().queue.empty()) {
    std::string name = std::move(Loading().queue.front());
    Loading().queue.pop_front();
    Loading().inProgress = true;
    // An error ends this one load and is logged; the loop then goes on to the next name.
    co_await CoroutineStarter::ThrowingCoroutine(LoadItem(std::move(name), isFirstLoading), &LogLoadError);
    // A lost connection was reported during the load. The check hangs on onSceneFullyComplete, so
    // these two frames put it off a little.
    if (Loading().needToShowDisconnectWindow) {
      co_await NextFrame();
      co_await NextFrame();
    }
    // Raised while inProgress still holds: a scene that a listener requests now joins the queue,
    // and this loop takes it without a second coroutine.
    RaiseGuarded(onSceneFullyComplete);
    Loading().inProgress = false;
  }
}

// The name is taken by value, as a coroutine keeps its own copy of such a parameter while it is
// suspended; a reference could outlive its string.
Routine LoadingSceneManager::LoadItem(std::string name, bool isFirstLoading) {
  co_await CoroutineStarter::ThrowingCoroutine(UnloadResources(isFirstLoading), &LogLoadError);
  LeakDetector::AfterUnloaded(name);
  Loading().isLoaded = false;
  Upward<SceneLoadAnalytics>::Get().SceneLoadingStarted(name);

  ActivateLoadedScene();  // an earlier load that nobody has let start
  // Additive keeps the loading scene in place, and active, until the new scene has started.
  std::shared_ptr<SceneLoad> load = World::Current().LoadScene(name, LoadMode::Additive);
  load->allowActivation = HasNoLoadingScreen();
  Loading().load = load;
  // The halfway report comes before the test for 0.9, so a load that jumps from 0.3 to 0.95 in one
  // frame still reports both stages. One more frame passes after the scene is ready.
  for (bool isHalfway = false; !Loading().isLoaded;) {
    if (!isHalfway && load->Progress() > 0.4f) {
      isHalfway = true;
      Upward<SceneLoadAnalytics>::Get().SceneLoadingHalfwayFinished(name);
    }
    Loading().isLoaded = load->Progress() >= 0.9f;
    co_await NextFrame();
  }
  LogHeap("(after load new scene)");
  Upward<SceneLoadAnalytics>::Get().SceneLoadingBeforeActivation(name);

  // With more scenes waiting the notification is not raised, and its listeners stay for the last
  // scene of the queue.
  if (Loading().queue.empty() && !RaiseOnce(onLoadFinish))
    ActivateLoadedScene();  // the loading screen may not know that it should
  while (!load->IsDone()) {
    // Asked in every frame, because a request can also arrive while this scene is being held.
    if (!Loading().queue.empty())
      load->allowActivation = true;  // the next scene doesn't wait for the loading screen
    co_await NextFrame();
  }
  Upward<SceneLoadAnalytics>::Get().SceneLoadingFinished(name);

  World& world = World::Current();
  // If the scene isn't found, the active scene and loadedScene stay as they were, but
  // onSceneInited is raised all the same.
  if (Scene* scene = world.FindScene(name)) {
    world.SetActiveScene(*scene);
    Loading().loadedScene = name;
  }
  RaiseOnce(onSceneInited);
}

Routine LoadingSceneManager::UnloadResources(bool isFirstLoading) {
  LogHeap("(before loading scene)");
  SceneName scene = isFirstLoading ? SceneName::FirstLoading : SceneName::Loading;
  if (HasNoLoadingScreen()) scene = SceneName::empty;
  {
    // The block around it ends the hold as soon as the loading scene is up, and the destructor
    // does so after an error too.
    const HeldPicture untilLoadingScreen(isFirstLoading);
    // A background that fails to load is logged and doesn't keep the loading scene from coming.
    co_await CoroutineStarter::ThrowingCoroutine(Upward<LoadingBackground>::Get().LoadBackground(),
                                                 &LogLoadError);
    std::shared_ptr<SceneLoad> load = World::Current().LoadScene(GetName(scene), LoadMode::Single);
    while (!load->IsDone()) co_await NextFrame();
  }
  co_await RealSeconds(0.1f);

  LogHeap("(loading scene)");
  // Screens and static tables are cleared after the Single load has replaced the old scenes and
  // before LoadItem asks for the new one.
  Upward<ScreenStack>::Get().UnloadAllScreensAndResources();
  RaiseGuarded(onClearStaticResources);
  co_await RealSeconds(0.1f);
  LogHeap("(after unloading resources)");
}

void LoadingSceneManager::ActivateLoadedScene() {
  if (Loading().load) Loading().load->allowActivation = true;
}

// With no load in progress it returns at once. Otherwise the flag makes repeated calls register a
// single check, which runs at the end of the current load, even if more scenes wait.
void LoadingSceneManager::ShowDisconnectWindow() {
  if (!Loading().inProgress) {
    ReturnToStart();
    return;
  }
  if (Loading().needToShowDisconnectWindow) return;
  Loading().needToShowDisconnectWindow = true;
  Loading().disconnectCheck = onSceneFullyComplete.AddForever([] {
    onSceneFullyComplete.Remove(Loading().disconnectCheck);
    if (Loading().needToShowDisconnectWindow && Upward<GameServerLink>::Get().IsDisconnected())
      ReturnToStart();
    Loading().needToShowDisconnectWindow = false;
  });
}

void LoadingSceneManager::ReturnToStart() {
  // An emptied queue makes LoadQueue stop after its current item, so no earlier request replaces
  // the start scene.
  Loading().queue.clear();
  Upward<ScreenStack>::Get().UnloadAllScreens();
  World::Current().LoadScene(GetName(SceneName::Start), LoadMode::Single);
  Upward<LogoBackdrop>::Get().ShowNetworkIssueBackground(true);
  Loading().needToShowDisconnectWindow = false;
}

void LoadingSceneManager::StartGame(TypeHandle type, SceneName scene, const std::string& ip) {
  CurrentRace& race = Upward<CurrentRace>::Get();
  NetworkLauncher& network = Upward<NetworkLauncher>::Get();
  race.ForgetCars();
  Upward<GameServerLink>::Get().SaveProfile();
  // A previous network race is shut down before a new server or client is started.
  if (RaceRole::Current().isClient || RaceRole::Current().isServer) network.Shutdown();
  // Stays false for the network kinds until StartLoading is called for a race; for Local that
  // happens a few lines below.
  loadingRace = false;
  switch (type) {
    case TypeHandle::Local:
      race.CreateOfflineTeams();
      StartLoading(scene, false, true);
      break;
    case TypeHandle::Host:
    case TypeHandle::Server:
      // If the server can't be created, neither teams nor level follow, yet the scene is still
      // noted as the last one.
      if (network.CreateServer(racePort, type == TypeHandle::Host)) {
        race.CreateFakeMultiplayerTeams();
        network.LoadLevel(scene);
      }
      break;
    case TypeHandle::Client: network.JoinServer(ip, racePort); break;
    case TypeHandle::ClientGameLift: network.StartMatching(); break;
  }
  Loading().lastSceneName = scene;
}

}  // namespace zr
