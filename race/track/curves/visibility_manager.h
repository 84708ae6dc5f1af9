#pragma once

#include <map>
#include <vector>

#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

class CachedSpline;

// Knows which stretches of a track's cached splines can be seen from each zone. While no zone is current everything is
// visible, and the game chooses none by itself.
class VisibilityManager : public Component {
 public:
  struct FromTo {
    float from = 0, to = 0;  // spline positions, both included
    static FromTo Create(float from, float to) { return {from, to}; }
    static void Describe(FieldTable& table);
  };
  struct VisibilityPart {
    Ref<CachedSpline> spline;
    std::vector<FromTo> visibilityRanges;
    static void Describe(FieldTable& table);
  };
  struct VizibilityZone {
    Ref<SceneObject> zone;
    std::vector<VisibilityPart> parts;  // of two with the same spline the later one counts
    static void Describe(FieldTable& table);
  };
  using ChangeListeners = Notification<>;

  // --- settings ---
  std::vector<VizibilityZone> zones;

  static Ref<VisibilityManager> Instance();

  void SetCurrentZone(Ref<SceneObject> zone);  // none, or an object that is no zone, makes everything visible
  ChangeListeners::Token AddChangeListener(const Living* owner, ChangeListeners::Listener listener) {
    return _onZoneChangeListeners.Add(owner, std::move(listener));
  }
  void RemChangeListener(ChangeListeners::Token token) { _onZoneChangeListeners.Remove(token); }

  bool IsVisibleInCurrentZone(const CachedSpline& spline, float splinePosition) const;
  const std::vector<FromTo>* GetVisibility(
      const CachedSpline& spline) const;  // null when the zone doesn't list it

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  using RangesBySpline = std::map<const CachedSpline*, std::vector<FromTo>>;

  std::map<const SceneObject*, RangesBySpline> _runtimeZones;
  const RangesBySpline* _current = nullptr;  // one of those
  ChangeListeners _onZoneChangeListeners;
};

}  // namespace zr
