/*
 * Loads the renderer's scene on demand and takes pictures through the stage in it. Prepare starts
 * a load or joins a running one, OnCreated registers the instance, and Load then marks it prepared
 * and calls back those who waited. The instance and the waiting lists are kept per world.
 */
#include "ui/widgets/car_render/ui_car_render.h"

#include <map>

#include "foundation/time/coroutine_starter.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/scene/world.h"
#include "ui/widgets/car_render/car_render_runtime.h"

namespace zr {

template struct Registered<UICarRender>;

namespace {

struct UICarRenderState {
  Ref<UICarRender> instance;
  std::map<std::string, std::vector<LateCallback<>>> loadingScenes;  // with everybody who waits for them
};

}  // namespace

Ref<UICarRender> UICarRender::Instance() { return WorldState<UICarRenderState>().instance; }

void UICarRender::Prepare(const std::string& sceneName, LateCallback<> onComplete) {
  auto& loadingScenes = WorldState<UICarRenderState>().loadingScenes;
  // Running loads are looked up before the instance, because the instance can register itself
  // while its scene is still loading; whoever asks then waits with the others.
  if (const auto loading = loadingScenes.find(sceneName); loading != loadingScenes.end()) {
    LogInfo("Scene loading:: {0}", sceneName);
    loading->second.push_back(std::move(onComplete));
  } else if (!Instance()) {
    // The entry has to exist before the coroutine starts, as Load takes it out and reads its list.
    loadingScenes[sceneName].push_back(std::move(onComplete));
    CoroutineStarter::StartCoroutine(Load(sceneName));
  } else if (onComplete) {
    onComplete();
  }
}

// The name is taken by value because the coroutine outlives the call that started it.
Routine UICarRender::Load(std::string sceneName) {
  const std::shared_ptr<SceneLoad> load = World::Current().LoadScene(sceneName, LoadMode::Additive);
  while (!load->IsDone()) co_await NextFrame();
  // Taking the list out first lets a callback call Prepare again without changing the list being
  // walked. It also leaves no entry behind after a failed load, so a later request can start
  // afresh.
  const auto waiting = WorldState<UICarRenderState>().loadingScenes.extract(sceneName);
  if (!Instance()) co_return;
  Instance()->_prepared = true;
  Instance()->_sceneName = sceneName;
  for (const LateCallback<>& onComplete : waiting.mapped())
    if (onComplete) onComplete();
}

std::shared_ptr<Texture> UICarRender::RenderCar(int slot, schema::CarBaseId carBaseId,
                                                WheelsOrientation wheelsOrientation, Image& image) {
  if (!Instance()) return nullptr;
  CarRenderViewController& stage = *Instance()->_carRenderViewController;
  // Has to precede the picture, which uses the camera that is current then.
  stage.SetActiveCamera(slot);
  return CarRenderRuntime::LoadbyBaseId(carBaseId, wheelsOrientation, stage, image);
}

void UICarRender::Unload() {
  if (Instance()) World::Current().UnloadScene(Instance()->Object().InScene());
}

void UICarRender::OnCreated() {
  // The first instance stays registered; a second one only logs an error.
  if (Instance()) return LogError("Instance of {0}already exist", Type().name);
  WorldState<UICarRenderState>().instance = this;
}

void UICarRender::Describe(FieldTable& table) {
  table.Field("carRenderViewController", &UICarRender::_carRenderViewController);
}

}  // namespace zr
