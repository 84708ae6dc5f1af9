#pragma once

#include <vector>

#include "foundation/pools/scene_object_pool.h"

// The places on the road at which the ape throws its bombs.
namespace zr {

class CarSpawnPointActivator;

// One such place. It is shown for a while when it is activated.
class GorvakBombMarker : public PoolObject {
 public:
  float timeLife = 2;  // seconds

  void SetSpawnPointsActive(bool state) const;  // those that a CarSpawnPointActivator beside it covers

  void Activate() override;
  void Deactivate() override { Object().SetActive(false); }
  bool IsActive() const override { return Object().IsActive(); }
  static void Describe(FieldTable& table);

 private:
  Routine HideLater();
};

// Collects and hides the markers below it.
class GorvakMarkerGroup : public Component {
 public:
  const std::vector<Ref<GorvakBombMarker>>& Markers() const { return _markers; }
  Ref<GorvakBombMarker> GetRandomMarker() const;

  void OnCreated() override;

 private:
  std::vector<Ref<GorvakBombMarker>> _markers;
};

// A group that can be found by its position.
class GorvakMarkerArea : public GorvakMarkerGroup {
 public:
  static std::vector<Ref<GorvakBombMarker>> GetClosestMarkers(const Vec3& position);  // empty without areas

  void OnStarted() override;
  void OnDestroyed() override;
};

// The targets of one attack: a random marker of each group in turn, for a number of passes.
class GorvakMarkerHolder : public Component {
 public:
  std::vector<Ref<GorvakMarkerGroup>> markerGroups;

  void Reset(int repetitions);
  Ref<GorvakBombMarker> GetNextMarker();  // none after the last pass

  static void Describe(FieldTable& table);

 private:
  int _currentGroupIndex = 0, _curRepetition = 1, _repetitions = 0;
};

}  // namespace zr
