#pragma once

#include <vector>

#include "platform/scene/object.h"
#include "ui/hud/map/map_position_locator.h"

namespace zr {

class AnchoredRect;
class Animator;
class Button;
class CarController;
class ChalengeAbstract;
class HudMapObject;
class ShapeGraphic;

// The drawn map of a whole city with markers for cars, traps and campaign targets. A button enlarges it. It hides
// itself in a scene that has no map.
class HudMap : public Component {
 public:
  struct MapContent {
    MapName mapName = MapName::None;
    Ref<AnchoredRect> mapRect;
    Ref<Animator> mapAnimator;
    Ref<ShapeGraphic> roads;  // the course, from the map's lower left corner
    static void Describe(FieldTable& table);
  };

  std::vector<MapContent> maps;
  Ref<SceneObject> iconGorvak, iconTaxi;  // these traps don't move
  Ref<Button> button;
  Ref<Animator> buttonAnimator;
  float scaleValue = 1;         // added to the scale when it is enlarged
  float scaleTime = 0.3f;       // seconds
  float destinationOffset = 0;  // canvas units upwards when it is enlarged
  float roadWidth = 50;         // metres on the map
  Ref<HudMapObject> mapObjectPrefab;

  static Ref<HudMap> Instance() { return _instance; }

  void ActivateMap(bool active) const;
  void OnScaleChange();
  void SpawnMarkCar(CarController& car);  // only for racers
  void SpawnMarkCampaign(const Vec3& position, float realSeconds);
  void SpawnMarkCampaignPath(const Vec3& from, const Vec3& to, float realSeconds);
  void SpawnNotCompleteMarkCampaign(const Vec3& position, ChalengeAbstract& challenge);
  void OnBossCarSpawn(CarController& boss);
  void ClearMapObjects();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { ClearMapObjects(); }
  void OnFrame() override { ProcessScaling(); }

  static void Describe(FieldTable& table);

 private:
  void DrawRoads() const;
  void Listen(MapName city);
  void ProcessScaling();
  void ShowFixedTrap(SceneObject& icon, std::string_view trigger) const;
  HudMapObject& SpawnMark();

  static inline Ref<HudMap> _instance;
  const MapContent* _currentMapContent = nullptr;
  std::vector<Ref<HudMapObject>> _mapObjects;
  Vec3 _initialScale;
  Vec2 _initialPosition, _initialMinimapSize;
  bool _isEnlarged = false;
  float _scaleTravel = 0;  // seconds of the transition that lie behind it
};

}  // namespace zr
