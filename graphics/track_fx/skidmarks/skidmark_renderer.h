#pragma once

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "foundation/startup/singletons.h"
#include "graphics/track_fx/skidmarks/mark.h"
#include "platform/drawing/frustum.h"

namespace zr {

class CarController;
class Mesh;

// Turns what the pens draw into marks, fades and culls them, and shows all of them with the MeshRenderer on its object.
// The mesh is a fixed ring of quads. A vertex's x only tells its side; its texture coordinates hold its place in the
// world and its opacity, and are written anew in every frame.
class SkidmarkRenderer : public SingletonDestructible<SkidmarkRenderer> {
 public:
  static std::shared_ptr<SkidmarkDrawer> CreateDrawer();
  static void ReleaseDrawer(const std::shared_ptr<SkidmarkDrawer>& drawer);  // its mark stays and fades
  static void ClearStaticResources();

  static std::shared_ptr<Mark> GetMark();     // null when none is spare
  static bool CanDraw(const Vec3& position);  // not where the camera didn't see it in the last frame

  float UsingPercentage() const;  // share of the mesh that finished marks fill
  size_t MarkCount() const { return _markCount; }
  size_t MaxMarkCount() const { return _marks.size(); }

  void Init() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<Mesh> CreateRing(size_t index) const;
  void UpdateDrawers();
  void Fade();
  void Fill(Mesh& mesh);
  void RemoveMark(size_t index) { std::swap(_marks[index], _marks[--_markCount]); }
  bool IsFar(const Vec3& position) const;

  // --- settings ---
  int _vertexCount = 2048, _maxMarkCount = 256, _maxMarkVertexCount = 64;
  float _decreaseAlphaRate = 0.1f;  // opacity per second
  bool _removeFarSkidmarksIfNotVisible = false;
  float _removeFarSkidmarkMinDistance = 50;  // metres
  float _placementPeriod = 0.1f;             // seconds between two pairs

  // --- state ---
  std::optional<Frustum> _frustum;  // none without a camera
  Vec3 _cameraPosition;
  std::array<std::shared_ptr<Mesh>, 3>
      _meshes;  // used in turn, because the device may still read the last ones
  size_t _lastMeshIndex = 0;
  std::vector<std::shared_ptr<Mark>> _marks;  // the live ones first
  size_t _markCount = 0;
  size_t _lastAllVertexLength = 0;
  double _nextPlasingTime = 0;  // game time
};

// For developers: makes the car on its object leave marks wherever it drives.
class SkidmarksTest : public Component {
 public:
  float width = 0.2f;  // metres to each side

  void OnStarted() override;
  void OnStep() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  Ref<CarController> _car;
  std::array<std::shared_ptr<SkidmarkDrawer>, 4> _drawers;
};

}  // namespace zr
