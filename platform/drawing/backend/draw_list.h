#pragma once

#include <vector>

#include "platform/drawing/backend/gpu.h"
#include "platform/drawing/device.h"
#include "platform/drawing/meshes/mesh.h"

namespace zr {

// Where a camera sees something.
struct Sight {
  float distance = 0;       // metres from the camera along its forward axis
  Rect area{-1, -1, 2, 2};  // what it may cover of the picture, which runs from -1 to 1
  bool castsShadow = false;
};

// Inside of the drawing layer: the draws of one pass. They are sorted by queue, opaque ones roughly from near to far
// and blended ones from far to near. Neighbours that differ only in pose and tint share a call, and so do those of
// pooled meshes that differ only in their geometry. A blended one moves past others to join its like where the picture
// stays the same.
class DrawList {
 public:
  struct Item {
    Shading shading;
    const Mesh* mesh;
    uint32_t firstIndex, indexCount;
    Instance instance;
    Sight sight;
  };

  DrawList(const ShaderValues& defaults, Device::Figures& figures);

  void Clear() { _items.clear(); }
  std::vector<Item>& Items() { return _items; }
  // `section` -1 is the whole mesh.
  void Add(const Shading& shading, const Mesh& mesh, int section, const Matrix& pose, const Color& tint = {},
           const Sight& sight = {});
  // Lets the last item go on with the next section of the same renderer. False, and without effect, unless both look
  // the same.
  bool Extend(const Shading& shading, const Mesh& mesh, int section, const Matrix& pose, const Color& tint);
  bool TestsStencil() const;

  void Sort();  // and hands poses and tints to the graphics card
  // Draws the items whose queue is at least `first` and below `end`.
  void Draw(TargetRules rules, int first = INT32_MIN, int end = INT32_MAX) const;

 private:
  void GatherBlended();
  void FillPool();
  void DrawCall(size_t first, size_t count) const;

  const ShaderValues& _defaults;
  Device::Figures& _figures;
  std::vector<Item> _items;
  std::vector<Instance> _instances;
  Mesh _pool;            // the geometry of the pooled meshes
  unsigned _buffer = 0;  // goes with the context
};

}  // namespace zr
