#include "ui/screens/startup/loading_screen.h"

#include "foundation/scenes/loading_scene_manager.h"

namespace zr {

void LoadingScreen::OnCreated() {
  LoadingSceneManager::onLoadFinish.Add(this, [] { LoadingSceneManager::ActivateLoadedScene(); });
  LoadingSceneManager::onSceneInited.Add(this, [this] { Destroy(Ref<SceneObject>(Object())); });
}
template struct Registered<LoadingScreen>;

}  // namespace zr
