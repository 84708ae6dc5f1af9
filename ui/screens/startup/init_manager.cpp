#include "ui/screens/startup/init_manager.h"

#include <unistd.h>

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/scenes/partners.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/core/log.h"
#include "platform/scene/world.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race_trial.h"

namespace zr {

namespace {

int64_t SystemMemoryMegabytes() {
  return static_cast<int64_t>(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) / (1024 * 1024);
}

}  // namespace

void InitManager::OnStarted() {
  SetInfoLog(false);
  Upward<GraphicsPartner>::Get().SetShouldLoadObstacles(SystemMemoryMegabytes() > 1500);
  CoroutineStarter::InvokeAfterFrames(3, [] { Upward<GraphicsPartner>::Get().LoadQualityProfile(); });
  RaceEndController::SetTargetEvent(nullptr);
  if (!RaceTrial::StartIfRequested()) LoadingSceneManager::StartLoading(nextScene, true);
  Object().SetActive(false);
}

void InitManager::LoadUnsupportedDeviceScene() {
  World::Current().LoadScene(GetName(SceneName::UnsupportedDevice));
}

void InitManager::Describe(FieldTable& table) { table.Field("nextScene", &InitManager::nextScene); }
template struct Registered<InitManager>;

}  // namespace zr
