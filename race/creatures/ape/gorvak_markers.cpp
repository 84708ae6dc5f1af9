/*
 * Supplies the points at which bombs are aimed. Each group gathers its markers and hides them when
 * it is created, and a holder walks through its groups and draws one random marker from each. A
 * holder gives nothing until Reset has set a number of passes. Areas list themselves in the
 * world's state between start and destruction, which lets a static search find the nearest one.
 */
#include "race/creatures/ape/gorvak_markers.h"

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "platform/core/world_state.h"
#include "race/session/spawning/car_spawn_point.h"

namespace zr {
namespace {

// A type of its own, because WorldState is looked up by type.
struct MarkerAreas : std::vector<GorvakMarkerArea*> {};

}  // namespace

template struct Registered<GorvakBombMarker>;
template struct Registered<GorvakMarkerGroup>;
template struct Registered<GorvakMarkerArea>;
template struct Registered<GorvakMarkerHolder>;

void GorvakBombMarker::SetSpawnPointsActive(bool state) const {
  if (const Ref<CarSpawnPointActivator> points = Get<CarSpawnPointActivator>())
    points->SetSpawnPointsActive(state);
}

void GorvakBombMarker::Activate() {
  Object().SetActive(true);
  // A marker shown again gets its full time. With a timeLife of 2, activations at 0 and 1.5
  // seconds hide it at 3.5; the first routine, left running, would hide it at 2.
  StopAllRoutines();
  StartRoutine(HideLater());
}

Routine GorvakBombMarker::HideLater() {
  co_await Seconds(timeLife);
  Deactivate();
}

void GorvakBombMarker::Describe(FieldTable& table) { table.Field("timeLife", &GorvakBombMarker::timeLife); }

void GorvakMarkerGroup::OnCreated() {
  _markers = Object().GetAllInChildren<GorvakBombMarker>(true);
  SetActiveSafe(_markers, false);
}

Ref<GorvakBombMarker> GorvakMarkerGroup::GetRandomMarker() const { return AtRandom(_markers); }

void GorvakMarkerArea::OnStarted() { WorldState<MarkerAreas>().push_back(this); }

void GorvakMarkerArea::OnDestroyed() { std::erase(WorldState<MarkerAreas>(), this); }

std::vector<Ref<GorvakBombMarker>> GorvakMarkerArea::GetClosestMarkers(const Vec3& position) {
  const MarkerAreas& areas = WorldState<MarkerAreas>();
  // Squared distances have the same order as the distances themselves, so no root is needed.
  const auto closest = std::ranges::min_element(areas, {}, [&](const GorvakMarkerArea* area) {
    return LengthSquared(area->Object().Position() - position);
  });
  return closest == areas.end() ? std::vector<Ref<GorvakBombMarker>>() : (*closest)->Markers();
}

void GorvakMarkerHolder::Reset(int repetitions) {
  _repetitions = repetitions;
  _currentGroupIndex = 0;
  _curRepetition = 1;
}

Ref<GorvakBombMarker> GorvakMarkerHolder::GetNextMarker() {
  if (_repetitions == 0) return {};
  // The pass is changed only when another marker is asked for. Two groups and two repetitions give
  // four markers; the fifth call finds the index at 2 and the second pass done, and returns none,
  // as do later calls until Reset.
  if (_currentGroupIndex >= std::ssize(markerGroups)) {
    if (_curRepetition >= _repetitions) return {};
    _currentGroupIndex = 0;
    ++_curRepetition;
  }
  // An empty entry yields no marker but still uses up its turn.
  const Ref<GorvakMarkerGroup> group = At(markerGroups, _currentGroupIndex++);
  return group ? group->GetRandomMarker() : nullptr;
}

void GorvakMarkerHolder::Describe(FieldTable& table) {
  table.Field("markerGroups", &GorvakMarkerHolder::markerGroups);
}

}  // namespace zr
