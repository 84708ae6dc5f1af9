/*
 * Decides from the camera's position which chunks show and which exception volumes are on. All
 * controllers share one set of tables in the world's state, which CurrentTables fills again at the
 * first use after they were marked as out of date. The tables list only chunks that follow no
 * other, since these hand their state on to their followers. An update sets the chunks by distance
 * first and then lets the volumes vote, which can overrule the distance.
 */
#include "rendering/visibility/camera_visibility_controller.h"

#include <map>
#include <utility>

#include "foundation/dev/game_profiler.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/scene/world.h"
#include "rendering/visibility/chunk_visibility.h"

namespace zr {
namespace {

struct ChunkTables {
  struct Volume {
    Ref<VisibilityExceptionVolume> volume;
    Matrix worldToLocal;  // volumes don't move
    bool isOn = false;    // the camera is inside
  };

  bool isCurrent = false;
  std::vector<Ref<ChunkVisibility>> chunks;  // those that follow no other
  std::map<std::string, Ref<ChunkVisibility>> controllingChunks;
  std::vector<Volume> volumes;
};

struct ChunkSwitch {
  bool forceHide = false;
};

ChunkTables& CurrentTables() {
  ChunkTables& tables = WorldState<ChunkTables>();
  if (tables.isCurrent) return tables;
  tables = {.isCurrent = true};
  for (const Ref<ChunkVisibility>& chunk : World::Current().FindAll<ChunkVisibility>()) {
    if (!chunk->controllingParent.empty()) continue;
    tables.chunks.push_back(chunk);
    // The first chunk of a name keeps it. A second is still switched by distance, but followers
    // that ask for the name get the first.
    if (!tables.controllingChunks.emplace(chunk->Name(), chunk).second)
      LogError("There are chunks with the same name {0}", chunk->Name());
    chunk->ResetVotes();
  }
  for (const auto& volume : World::Current().FindAll<VisibilityExceptionVolume>()) {
    tables.volumes.push_back({volume, volume->Object().WorldToLocal()});
    // New entries start with isOn false, so earlier votes are withdrawn to match; the next update
    // casts them again where the camera is inside. This also reaches votes on followers, which the
    // loop above skips.
    volume->TurnOff();
  }
  return tables;
}

void SwitchStaticScene(bool on) {
  CameraVisibilityController::SetForceHide(!on);
  if (on) CameraVisibilityController::Reset();
}
[[maybe_unused]] const bool hasSceneSwitch = (GameProfiler::AddSwitch("statscene", &SwitchStaticScene), true);

const auto chunksEndWithTheScene =
    LoadingSceneManager::onClearStaticResources.AddForever(&CameraVisibilityController::ClearStaticResources);

}  // namespace

void CameraVisibilityController::UpdateVisibility(const Vec3& cameraPosition) const {
  ChunkTables& tables = CurrentTables();
  if (WorldState<ChunkSwitch>().forceHide) {
    for (const Ref<ChunkVisibility>& chunk : tables.chunks) {
      // A vote to show would overrule the distance, so the votes go first. As isOn is lowered
      // below, volumes around the camera vote again once the switch is released.
      chunk->ResetVotes();
      chunk->SetVisibilityByDistance(false);
    }
    for (ChunkTables::Volume& entry : tables.volumes) entry.isOn = false;
    return;
  }
  for (const Ref<ChunkVisibility>& chunk : tables.chunks) {
    const float reach = minDistance * chunk->distanceMult;
    const float squared = LengthSquared(chunk->bounds.ClosestPoint(cameraPosition) - cameraPosition);
    // With minDistance 300 and a factor of 2 the reach is 600, compared as 360000 to save a root;
    // at exactly 600 the chunk is hidden. The test for 0 keeps a chunk shown around a camera
    // inside its box even if the reach is 0.
    chunk->SetVisibilityByDistance(squared == 0 || squared < reach * reach);
  }
  for (auto& [volume, worldToLocal, isOn] : tables.volumes) {
    const bool isInside = VisibilityExceptionVolume::IsInCube(worldToLocal.Point(cameraPosition), 0.5f);
    if (std::exchange(isOn, isInside) != isInside) isInside ? volume->TurnOn() : volume->TurnOff();
  }
}

void CameraVisibilityController::Reset() {
  // Making the tables anew clears the listed chunks' votes, so no vote to hide is left to defeat
  // the calls below.
  InvalidateTables();
  for (const Ref<ChunkVisibility>& chunk : CurrentTables().chunks) chunk->SetVisibilityByDistance(true);
}

void CameraVisibilityController::SetForceHide(bool hide) { WorldState<ChunkSwitch>().forceHide = hide; }

Ref<ChunkVisibility> CameraVisibilityController::GetChunk(const std::string& name) {
  const auto& chunks = CurrentTables().controllingChunks;
  return chunks.contains(name) ? chunks.at(name) : nullptr;
}

void CameraVisibilityController::InvalidateTables() { WorldState<ChunkTables>().isCurrent = false; }
void CameraVisibilityController::ClearStaticResources() { WorldState<ChunkTables>() = {}; }

void CameraVisibilityController::Describe(FieldTable& table) {
  table.Field("minDistance", &CameraVisibilityController::minDistance);
}

}  // namespace zr
