/*
 * Turns the list of zones from the settings into a lookup by zone and spline, and answers from it
 * what can be seen. OnCreated fills the lookup once, so later changes to the settings have no
 * effect. SetCurrentZone then points _current at one entry, and both queries read through that
 * pointer.
 */
#include "race/track/curves/visibility_manager.h"

#include <algorithm>

#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "race/track/curves/cached_spline.h"

namespace zr {

template struct Registered<VisibilityManager>;

Ref<VisibilityManager> VisibilityManager::Instance() { return WorldState<Ref<VisibilityManager>>(); }

void VisibilityManager::OnCreated() {
  for (const VizibilityZone& zone : zones) {
    if (!zone.zone) continue;
    RangesBySpline ranges;
    for (const VisibilityPart& part : zone.parts) ranges[part.spline.Get()] = part.visibilityRanges;
    // Parts aren't merged: when two entries name the same zone object, the later one replaces the
    // earlier one whole.
    _runtimeZones[zone.zone.Get()] = std::move(ranges);
  }
  if (std::ranges::any_of(zones, [](const VizibilityZone& zone) { return !zone.zone; }))
    LogWarning("<null> zone detected, please check your VisibilityManager");
  WorldState<Ref<VisibilityManager>>() = this;
}

// The pointer into the map stays good because nothing alters the map after OnCreated. Listeners
// are told after the switch, so they can already query the new zone, and they are told even when
// the zone is the same as before.
void VisibilityManager::SetCurrentZone(Ref<SceneObject> zone) {
  const auto found = _runtimeZones.find(zone.Get());
  _current = found == _runtimeZones.end() ? nullptr : &found->second;
  _onZoneChangeListeners.SafetyInvoke();
}

bool VisibilityManager::IsVisibleInCurrentZone(const CachedSpline& spline, float splinePosition) const {
  if (!_current) return true;
  const std::vector<FromTo>* ranges = GetVisibility(spline);
  // A spline that isn't listed is hidden, and so is one that is listed without ranges.
  return ranges && std::ranges::any_of(*ranges, [splinePosition](const FromTo& range) {
           return range.from <= splinePosition && splinePosition <= range.to;
         });
}

const std::vector<VisibilityManager::FromTo>* VisibilityManager::GetVisibility(
    const CachedSpline& spline) const {
  // Static, so that the returned pointer outlives the call.
  static const std::vector<FromTo> visibleAll{FromTo::Create(0, 1)};
  if (!_current) return &visibleAll;
  const auto found = _current->find(&spline);
  return found == _current->end() ? nullptr : &found->second;
}

void VisibilityManager::FromTo::Describe(FieldTable& table) {
  table.Field("from", &FromTo::from).Field("to", &FromTo::to);
}

void VisibilityManager::VisibilityPart::Describe(FieldTable& table) {
  table.Field("spline", &VisibilityPart::spline).Field("visibilityRanges", &VisibilityPart::visibilityRanges);
}

void VisibilityManager::VizibilityZone::Describe(FieldTable& table) {
  table.Field("zone", &VizibilityZone::zone).Field("parts", &VizibilityZone::parts);
}

void VisibilityManager::Describe(FieldTable& table) { table.Field("zones", &VisibilityManager::zones); }

}  // namespace zr
