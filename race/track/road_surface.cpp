/*
 * Keeps a list of the enabled surfaces, from which it answers what a hit object is made of.
 * Enabling a surface writes its type into the segments it names and notes their ids; disabling it
 * only takes it off the list, so the segments keep the type. For the event, RoadSurfaceTypeReplace
 * therefore has both places changed. RoadPuddle works apart from all this: it shows an object when
 * its obstacle breaks and may hide it again later.
 */
#include "race/track/road_surface.h"

#include <algorithm>

#include "foundation/upward.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/scene/world.h"
#include "race/session/flow/race_end_controller.h"
#include "race/track/road.h"
#include "race/upward/modes/game_event_races.h"
#include "schema/enumerations/common.h"
#include "schema/types/events.h"

namespace zr {

using RoadSurfaces = std::vector<RoadSurface*>;  // the enabled ones, in the order of enabling

template struct Registered<RoadSurface>;
template struct Registered<RoadSurfaceTypeReplace>;
template struct Registered<RoadPuddle>;

void RoadSurface::Describe(FieldTable& table) {
  table.Field("type", &RoadSurface::type);
  table.Field("segments", &RoadSurface::segments);
}

RoadSurface::Info RoadSurface::GetSurfaceTypeAndSegmentsByGO(LifeId object) {
  for (const RoadSurface* surface : WorldState<RoadSurfaces>())
    if (surface->Object().Life() == object) return {surface->type, surface->_segmentIds};
  return {};
}

// Compares names, not the noted ids, so a segment for which no id was left is found too. A type
// appears once for each surface that has it.
std::vector<RoadSurface::Type> RoadSurface::GetTypesBySegment(const RoadSegment& segment) {
  std::vector<Type> types;
  for (const RoadSurface* surface : WorldState<RoadSurfaces>())
    if (surface->type != Type::None &&
        std::ranges::find(surface->segments, segment.name) != surface->segments.end())
      types.push_back(surface->type);
  return types;
}

void RoadSurface::ReplaceSurfaceType(Type from, Type to) {
  for (RoadSurface* surface : WorldState<RoadSurfaces>())
    if (surface->type == from) surface->type = to;
  // Segments hold copies of the type, so changing the surfaces alone would leave them behind. Ids
  // start at 1 and the first null ends the walk.
  for (int id = 1; RoadSegment* segment = Road::GetSegmentByIndex(id); ++id)
    if (segment->surfaceType == from) segment->surfaceType = to;
}

void RoadSurface::OnEnabled() {
  if (Ref<Road> road = World::Current().FindAny<Road>()) road->Collect();
  WorldState<RoadSurfaces>().push_back(this);
  // Without this, enabling again would append to the ids of the last time.
  _segmentIds = {};
  for (const std::string& segmentName : segments) {
    RoadSegment* segment = Road::FindSegment(segmentName);
    if (!segment) {
      LogError("RoadSurface {0} error", Name());
      continue;
    }
    // Where surfaces name the same segment, the one enabled last wins.
    segment->surfaceType = type;
    if (_segmentIds.count < _segmentIds.ids.size())
      _segmentIds.ids[_segmentIds.count++] = static_cast<uint8_t>(segment->Id());
  }
}

void RoadSurface::OnDisabled() { std::erase(WorldState<RoadSurfaces>(), this); }

bool RoadSurfaceTypeReplace::CheckChristmasEvent() {
  const auto event = Upward<GameEventRaces>::Get().CurrentEventPrefab();
  const bool isChristmas = RaceEndController::CurrentMode() == schema::TRaceMode::Event && event &&
                           event->globalEvent == schema::UniqueEvent::Christmas2019;
  if (isChristmas) RoadSurface::ReplaceSurfaceType(RoadSurfaceType::Sand, RoadSurfaceType::Snow);
  return isChristmas;
}

void RoadSurfaceTypeReplace::OnStarted() {
  Object().SetActive(false);
  CheckChristmasEvent();
}

void RoadPuddle::Describe(FieldTable& table) {
  table.Field("puddle", &RoadPuddle::_puddle);
  table.Field("duration", &RoadPuddle::_duration);
}

void RoadPuddle::OnStarted() { _puddle->layer = Road::Layer(); }

void RoadPuddle::OnBroken(DestructibleObstacle&, CarController&) {
  _puddle->layer = Road::Layer();
  _puddle->SetActive(true);
  // Ends an earlier countdown: with a duration of 5 s, a second break after 3 s hides the puddle
  // at 8 s, not at 5.
  StopAllRoutines();
  if (_duration > 0) StartRoutine(HideLater());
}

Routine RoadPuddle::HideLater() {
  co_await Seconds(_duration);
  _puddle->SetActive(false);
}

void RoadPuddle::OnDisabled() {
  StopAllRoutines();
  if (_puddle) _puddle->SetActive(false);
}

}  // namespace zr
