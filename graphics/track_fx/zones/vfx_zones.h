#pragma once

#include <vector>

#include "platform/scene/object.h"
#include "race/session/events/track_events.h"

namespace zr {

class DestructibleObstacle;

// Marks a stretch of track with its trigger, and reports the cars that enter and leave it through VFXZoneEvents.
class VFXZoneTrigger : public Component {
 public:
  void OnTriggerEnter(Collider& other) override;
  void OnTriggerExit(Collider& other) override;
  static void Describe(FieldTable& table);

 private:
  VFXZoneType _type = VFXZoneType::Water;
};

// Shows an object while the local player's car is in a zone of its kind, and for a while afterwards.
class VFXZoneEffect : public Component {
 public:
  struct VFXObjectsByZoneType {
    Ref<SceneObject> vfx;
    VFXZoneType zoneType = VFXZoneType::Water;
    Routine pendingHide;

    static void Describe(FieldTable& table);
  };

  void OnCarEnterVFXZone(CarController& car, VFXZoneType type) { ProcessZone(car, type, true); }
  void OnCarExitVFXZone(CarController& car, VFXZoneType type);
  void ProcessZone(CarController& car, VFXZoneType type, bool state);  // without the delay

  void OnStarted() override;
  void OnDisabled() override { HideAll(); }  // a car that is wrecked in a zone never leaves it
  static void Describe(FieldTable& table);

 private:
  VFXObjectsByZoneType* EntryFor(const CarController& car, VFXZoneType type);  // null for other cars
  Routine HideLater(Ref<SceneObject> vfx) const;
  void HideAll() const;

  float _zoneExitDelaySec = 3;
  std::vector<VFXObjectsByZoneType> _vfxList;  // one for each kind
};

// Shows its objects from the moment one of its obstacles breaks until all of them stand again.
class VFXRain : public Component {
 public:
  void OnObstacleBreak();
  void OnObstacleRespawn();

  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<DestructibleObstacle>> _causeObstacles;  // both lists may have gaps
  std::vector<Ref<SceneObject>> _vfxObjects;
  bool _isRainActive = false;
};

}  // namespace zr
