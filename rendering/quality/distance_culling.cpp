/*
 * Translates the configured layer names into a table of distances by layer number, then hands that
 * table to cameras as they turn up. The table is filled once at creation, so later edits of the
 * entries have no effect. A list of patched cameras keeps each from being set again.
 */
#include "rendering/quality/distance_culling.h"

#include <algorithm>
#include <ranges>

#include "platform/core/log.h"
#include "platform/drawing/camera.h"
#include "platform/physics/physics.h"

namespace zr {

template struct Registered<DistanceCulling>;

void DistanceCulling::OnCreated() {
  Init();  // it comes with a location, which no list of singletons names
  for (const Entry& entry : entries) {
    size_t layer = 0;
    while (layer < _cullDistances.size() && Layers::NameOf(static_cast<int>(layer)) != entry.layerName)
      ++layer;
    if (entry.layerName.empty() || layer == _cullDistances.size())
      LogError("Invalid layer name is used: {0}", entry.layerName);
    else
      _cullDistances[layer] = entry.cullingDistance;
  }
}

void DistanceCulling::OnLateFrame() {
  constexpr int mostCameras = 128;
  // Drops references that have become null, so the list does not grow with cameras that are gone.
  std::erase(_patchedCameras, nullptr);
  for (Camera* camera : Camera::All() | std::views::take(mostCameras)) {
    if (std::ranges::find(_patchedCameras, Ref(camera)) != _patchedCameras.end()) continue;
    camera->layerCullDistances = _cullDistances;
    _patchedCameras.push_back(camera);
  }
}

void DistanceCulling::Entry::Describe(FieldTable& table) {
  table.Field("layerName", &Entry::layerName).Field("cullingDistance", &Entry::cullingDistance);
}

void DistanceCulling::Describe(FieldTable& table) { table.Field("entries", &DistanceCulling::entries); }

}  // namespace zr
