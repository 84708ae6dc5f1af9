/*
 * Sets up logging, obstacle loading and the quality profile when the program starts, then hands
 * over to a requested race trial or to the next scene, and switches its own object off.
 */
#include "ui/screens/startup/init_manager.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/core/hardware.h"
#include "platform/core/log.h"
#include "platform/scene/world.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race_trial.h"
#include "rendering/baking/stripping_settings.h"
#include "rendering/quality/quality_profile.h"

namespace zr {

void InitManager::OnStarted() {
  SetInfoLog(false);
  constexpr int memoryForObstacles = 1500;  // megabytes
  // The limit itself doesn't count as enough: 1500 megabytes leave the obstacles out, 1501 let
  // them load.
  StrippingSettings::SetShouldLoadObstacles(Hardware::Current().memoryMegabytes > memoryForObstacles);
  CoroutineStarter::InvokeAfterFrames(3, &ZRQualitySettings::Profile::Load);
  RaceEndController::SetTargetEvent(nullptr, true);
  // The call both asks and acts: when it returns true the trial has been started, and loading the
  // next scene as well would compete with it.
  if (!RaceTrial::StartIfRequested()) LoadingSceneManager::StartLoading(nextScene, true);
  Object().SetActive(false);
}

void InitManager::LoadUnsupportedDeviceScene() {
  World::Current().LoadScene(GetName(SceneName::UnsupportedDevice));
}

void InitManager::Describe(FieldTable& table) { table.Field("nextScene", &InitManager::nextScene); }
template struct Registered<InitManager>;

}  // namespace zr
