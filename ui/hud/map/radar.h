#pragma once

#include <optional>
#include <vector>

#include "foundation/startup/singleton_instantiator.h"
#include "platform/maths/curve.h"
#include "platform/scene/object.h"

namespace zr {

class Animator;
class Camera;
class CarController;
class Image;
class Label;

// One rival on a radar: an arrow, an icon and the distance.
class HUDRadarCarMarker : public Component {
 public:
  Ref<Image> iconArrowImage, iconImage;
  Ref<Label> distanceText;
  Color colorDanger{1, 0, 0, 1};
  float dangerThreshold = 0.3f;  // share of the radar's range

  void SetupArrow(Vec2 position, Vec2 pivot, float distance, float scale, float danger) const;
  void SetVisible(bool visible) const;

  static void Describe(FieldTable& table);
};

// The base of the radars that mark rivals who are close behind the player and out of the camera's view. Marker i belongs
// to opponent i. A crash camera switches the radar off.
class HUDRivalMarkers : public AutoCreateInstances<HUDRadarCarMarker> {
 public:
  float maxLength = 30;        // metres
  Curve curveScaleByDistance;  // over the share of that

  void OnCreated() override;
  static void Describe(FieldTable& table);

 protected:
  struct Placement {
    Vec2 position, pivot;
  };

  static Ref<Camera> ChaseCamera();  // none while another camera shows the race

  // Where the line from the centre through the point meets the top or bottom edge of the camera's picture, in pixels.
  // None for a point too far to the side.
  static std::optional<Placement> ProjectToEdge(const Camera& camera, Vec2 center, Vec2 point);

  int UpdateMarkers();  // gives how many are shown
  virtual std::optional<Placement> Place(const Vec3& rival) const = 0;

 private:
  struct Shown {
    float distance;  // metres
    HUDRadarCarMarker* marker;
  };

  void HideCoveredDistances();

  std::vector<Shown> _shown;  // a member only to keep its memory
};

// Markers at the edge of the screen, as near to it as the rectangle lets them that holds them at its lower left. The
// radar's own rectangle has to cover the screen.
class HUDRadar : public HUDRivalMarkers {
 public:
  void OnLateFrame() override { UpdateMarkers(); }

 private:
  std::optional<Placement> Place(const Vec3& rival) const override;
};

// Markers along a mirror strip, which shows while there are any and for a while after.
class HUDRadarMirror : public HUDRivalMarkers {
 public:
  Ref<Image> mirror;
  Ref<Camera> camera;
  float minTimeShow = 2;  // seconds

  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  std::optional<Placement> Place(const Vec3& rival) const override;

  double _timeShow = 0;  // game time until which the strip shows
};

// Three arrows, each lit while a rival follows on its side.
class HUDRadarFixedArrows : public Component {
 public:
  Ref<SceneObject> leftArrow, rightArrow, backArrow;
  float maxLength = 30;       // metres
  float maxAngle = 45;        // degrees by which a rival's heading may differ
  float backAngelValue = 20;  // degrees to either side that count as straight behind

  void OnFrame() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);
};

// Arrows on the road under the player's car, each pointing at a rival behind. It stands in the car's tree.
class HUDRearRadar : public Component {
 public:
  struct ArrowRootAndTextureRect {
    Ref<SceneObject> root, texture;
    static void Describe(FieldTable& table);
  };

  float maxLength = 30;  // metres
  // Degrees by which a rival's heading may differ, and the widest bearing that is told apart.
  float maxAngle = 45;
  Ref<SceneObject> canvas;
  Ref<Animator> animator;  // shows it by the flag "View"
  std::vector<ArrowRootAndTextureRect> arrows;
  float maxArrowAngle = 45;                       // degrees
  float maxArrowScale = 2.5f, minArrowScale = 1;  // nearest and farthest
  Vec3 currentOffset{0, 0.01f, -2};               // from the car; y is the height above the road
  Quat currentRotation = Quat::Euler(90, 0, 0);

  void OnEnabled() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  bool UpdateArrows() const;
  void LayOnRoad() const;

  Ref<CarController> _car;
};

// Shows what a camera sees that looks back from the player's car.
class HUDRearMirror : public Component {
 public:
  Ref<Image> image;
  Ref<Camera> camera;
  float offsetCamera = 1;  // metres above the car

  void OnEnabled() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);
};

// Scales an object of the scene by its distance from the chase camera.
class DistanceScaler : public Component {
 public:
  Curve distanceSize = Curve::Linear(0, 0, 1, 1);
  float minDistance = 0, maxDistance = 100;  // metres
  float minScale = 1, maxScale = 1;
  Ref<SceneObject> target;
  Ref<SceneObject> targetWorldObject;  // measured in its place, if set

  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
