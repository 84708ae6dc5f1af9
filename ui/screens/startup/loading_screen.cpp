/*
 * Plays the loading theme from its creation on, activates the scene once that has loaded, and
 * after the scene is inited switches to race or menu music and destroys its own object.
 */
#include "ui/screens/startup/loading_screen.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "race/session/scene/race.h"
#include "sound/music_manager.h"

namespace zr {

void LoadingScreen::OnCreated() {
  MusicManager::Switch(MusicType::LoadingTheme);
  LoadingSceneManager::onLoadFinish.Add(this, [] { LoadingSceneManager::ActivateLoadedScene(); });
  LoadingSceneManager::onSceneInited.Add(this, [this] {
    MusicManager::Switch(Race::Instance() ? MusicType::RaceTheme : MusicType::MenuTheme);
    Destroy(Ref<SceneObject>(Object()));
  });
}
template struct Registered<LoadingScreen>;

}  // namespace zr
