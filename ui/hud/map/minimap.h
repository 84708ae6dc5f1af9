#pragma once

#include <memory>
#include <vector>

#include "foundation/maths/filters.h"
#include "foundation/pools/scene_object_pool.h"
#include "platform/drawing/refresh.h"
#include "platform/scene/object.h"

namespace zr {

class Camera;
class CarController;
class Image;
class Sprite;
class SpriteRenderer;

// A car's marker in front of the minimap's camera. Its sprites are drawn upside down.
class MinimapItem : public PoolObject {
 public:
  Ref<SpriteRenderer> spriteRenderer;
  std::shared_ptr<Sprite> playerCarSprite, opponentCarSprite, leaderCarSprite;
  Color blueTeamColor, orangeTeamColor, noTeamColor;  // blue is the player's team
  bool colorizeLeader = false;

  void Setup(CarController& car);

  void Activate() override;
  void Deactivate() override;
  bool IsActive() const override { return Object().IsActive(); }
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  void SetupSprite() const;

  Ref<CarController> _car;
};

// Gives the mesh renderer beside it the shape of the roads, so that the minimap's camera needn't draw the city.
class MinimapRoads : public Component {
 public:
  float width = 16;  // metres
  float step = 6;    // metres between two cross-sections

  void OnCreated() override;
  static void Describe(FieldTable& table);
};

// The road around the player's car from above, turned so that the way ahead is up, with a marker for every racer.
class HudMiniMapV2 : public Component {
 public:
  static constexpr float cameraDistance = 200;  // metres

  Ref<Image> image;
  Ref<SceneObject> bkg;
  // Copied into the race's scene: an orthographic camera, and what only that sees.
  Ref<SceneObject> scenePrefab;
  Ref<MinimapItem> minimapItemPrefab;
  float cameraRotation = 60;  // degrees from straight down

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  struct Directions {
    Vec3 up = Vec3::Forward(), forward = -Vec3::Up();
  };
  struct CarMarkerData {
    Ref<CarController> car;
    Ref<MinimapItem> marker;
  };

  static constexpr float usualPeriod = 0.75f, periodAfterJump = 2, integrationStep = 0.005f;  // seconds

  void CreateTexture();
  Directions FollowRoad(const CarController& car);
  void UpdateMarkers(const Directions& directions);

  Ref<Camera> _minimapCamera;
  ExpFilterVector3 _roadRotationFilt{{}, usualPeriod, integrationStep},
      _roadPlaneFilt{{}, usualPeriod, integrationStep};
  // The time constant of those two.
  ExpFilter _rotationPeriodFilt{usualPeriod, periodAfterJump, integrationStep};
  std::vector<CarMarkerData> _carMarkers;
  Refresh _refresh{2};
  Vec3 _previousCarPosition;
  Directions _previous;
};

}  // namespace zr
