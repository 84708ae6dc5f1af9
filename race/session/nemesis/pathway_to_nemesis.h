#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "foundation/startup/singletons.h"
#include "rendering/meshes/dynamic_mesh.h"

namespace zr {

class CarController;
class Material;
class MeshRenderer;
class RoadSegment;

// The part of the race camera's view in which a nemesis needs no trail.
struct NemesisView {
  float cullingDistance = 100;  // metres ahead of the camera
  float cullingViewX = 1.1f;    // half the screen's width is 1

  bool Contains(const Camera& camera, const Vec3& position) const;
  static void Describe(FieldTable& table);
};

// Lets a trail glide over to the lane that the player has changed to.
struct LaneBlend {
  int lane = 0, laneLeft = 0;
  float interpolationCoef = 1;  // 0 on the lane that was left, 1 on the present one

  void Follow(int currentLane);  // once a frame
};

// Draws a trail of small quads on the road, from the player's car towards its nemesis, while the nemesis is out of sight.
class PathwayToNemesis : public SingletonDestructible<PathwayToNemesis> {
 public:
  // --- settings ---
  NemesisView view;
  int maxElementCount = 500;  // quads
  float elementSize = 1;      // metres
  std::shared_ptr<Material> material;

  int ElementCount() const { return static_cast<int>(_validVerticesCount / 4); }  // drawn in this frame
  bool CheckNemesisVisibility(const CarController& nemesis) const;  // in view, and hidden by nothing but cars

  void Init() override;
  void LateInit() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void Fill();
  // `from` and `to` are metres along the lane.
  void AddSegment(const RoadSegment& segment, int laneIndex, float from, float to,
                  const Vec3& playerPosition);
  void AddQuad(const Vec3& position, const Quat& rotation);

  LaneBlend _laneBlend;
  std::optional<DynamicMesh> _dynamicMesh;  // while it is enabled
  std::vector<Vec3> _dynamicVertices;       // the unused ones are zero
  size_t _validVerticesCount = 0;
  Ref<MeshRenderer> _meshRenderer;
};

// A pool of dots for a trail that is made of objects.
class PathwayToNemesisController : public SingletonDestructible<PathwayToNemesisController> {
 public:
  // --- settings ---
  Ref<SceneObject> dotPrototype;
  int poolCardinality = 0;  // dots made in advance
  NemesisView view;

  SceneObject& GetDot(const Vec3& position, const Quat& rotation);  // a little above the position
  void ReleaseDot(SceneObject& dot);
  void ReleaseAllDots();
  bool CheckNemesisVisibility(const CarController& nemesis) const;  // in view, hidden or not
  float CalculateInterpolationCoef(const CarController& playerCar);

  void LateInit() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<SceneObject>> _activeObjects, _inactiveObjects;
  LaneBlend _laneBlend;
};

}  // namespace zr
