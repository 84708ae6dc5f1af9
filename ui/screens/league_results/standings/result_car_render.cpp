/*
 * Owns the extra scene in which the result screens' cars are rendered. Load adds it to the current
 * world, its component announces itself in OnCreated, and from then on RenderCar can draw. Since
 * loading takes time, a screen may close before the scene is there, and the shared state remembers
 * whether anybody still wants it.
 */
#include "ui/screens/league_results/standings/result_car_render.h"

#include "platform/core/world_state.h"
#include "platform/scene/world.h"
#include "ui/widgets/car_render/car_render_runtime.h"

namespace zr {

template struct Registered<CarRenderLeagueTeamResult>;

namespace {

struct ResultRenderScene {
  Ref<CarRenderLeagueTeamResult> instance;
  std::shared_ptr<SceneLoad> load;
  bool isWanted = false;
};

ResultRenderScene& RenderScene() { return WorldState<ResultRenderScene>(); }

}  // namespace

Ref<CarRenderLeagueTeamResult> CarRenderLeagueTeamResult::Instance() { return RenderScene().instance; }
// A finished load stays stored but no longer counts, so the scene can be loaded again after an
// unload.
bool CarRenderLeagueTeamResult::IsLoading() { return RenderScene().load && !RenderScene().load->IsDone(); }

void CarRenderLeagueTeamResult::Load(const std::string& sceneName) {
  // Set even when a load is running: closing and reopening the screen meanwhile then keeps that
  // load's scene.
  RenderScene().isWanted = true;
  if (!Instance() && !IsLoading())
    RenderScene().load = World::Current().LoadScene(sceneName, LoadMode::Additive);
}

void CarRenderLeagueTeamResult::Unload(const std::string& sceneName) {
  // A scene still loading may not be found below; with the wish withdrawn, OnCreated unloads it on
  // arrival.
  RenderScene().isWanted = false;
  if (Scene* scene = World::Current().FindScene(sceneName)) World::Current().UnloadScene(*scene);
}

void CarRenderLeagueTeamResult::OnCreated() {
  if (RenderScene().isWanted)
    RenderScene().instance = this;
  else
    World::Current().UnloadScene(Object().InScene());
}

std::shared_ptr<Texture> CarRenderLeagueTeamResult::RenderCar(int slot, schema::CarBaseId carBaseId,
                                                              WheelsOrientation wheelsOrientation,
                                                              Image& image) {
  // LoadCar takes null as "no picture yet" and leaves its slot unrecorded.
  if (!Instance()) return nullptr;
  CarRenderViewController& stage = *Instance()->_carViewTeamResult;
  // The slot picks the camera, and this must happen before the car is drawn on the stage that all
  // slots share.
  stage.SetActiveCamera(slot);
  return CarRenderRuntime::LoadbyBaseId(carBaseId, wheelsOrientation, stage, image);
}

void CarRenderLeagueTeamResult::Describe(FieldTable& table) {
  table.Field("carViewTeamResult", &CarRenderLeagueTeamResult::_carViewTeamResult);
}

}  // namespace zr
