#pragma once

#include <string>

#include "foundation/scenes/scene_name.h"
#include "platform/core/notification.h"
#include "platform/scene/routine.h"

namespace zr {

// Every change of scenes goes through this queue, one at a time: a light loading scene replaces everything, tables of
// the old scene are cleared, then the new scene loads and waits until the loading screen lets it start.
class LoadingSceneManager {
 public:
  // Ignored when the scene waits in the queue already. `isFirstLoading` chooses the loading scene when nothing loads yet.
  static void StartLoading(SceneName scene, bool isFirstLoading = false, bool race = false);
  // Lets the loaded scene start; the loading screen calls it from onLoadFinish.
  static void ActivateLoadedScene();
  // Back to the start scene because the game server is gone. Waits for a running load, and only goes if the connection
  // is still lost then.
  static void ShowDisconnectWindow();

  // How a race is run: alone, as host (server and player), as race server, as client of one, or as a client that the
  // game server finds one for.
  enum class TypeHandle { Local, Host, Server, Client, ClientGameLift };
  static void StartGame(TypeHandle type, SceneName scene, const std::string& ip = "localhost");

  static Notification<> onLoadStart;  // raised for every accepted request
  // Raised when the last queued scene is loaded and waits for activation; its listeners are then removed.
  static Notification<> onLoadFinish;
  // Raised when a scene has started; its listeners are then removed.
  static Notification<> onSceneInited;
  static Notification<> onSceneFullyComplete;  // raised at the end of every load
  // The old scene is gone, the new one not there yet: static tables of scene objects have to be cleared now.
  static Notification<> onClearStaticResources;

  static bool IsLoading();  // a scene of the queue is being loaded
  static bool IsLoaded();   // the last one is loaded and active
  static bool IsAlreadyInLoadingQueue(SceneName scene);
  // The scene of the latest request, in its seasonal variant.
  static SceneName LoadingScene();
  static SceneName LastSceneName();                       // the scene of the last race
  static SceneName CheckSceneSwitching(SceneName scene);  // its seasonal variant
  static bool loadingRace;
  static bool ShowWireFrameAtStart() { return false; }  // races begin fully drawn

 private:
  static Routine LoadQueue(bool isFirstLoading);
  static Routine LoadItem(std::string name, bool isFirstLoading);
  static Routine UnloadResources(bool isFirstLoading);
  static void ReturnToStart();
};

}  // namespace zr
