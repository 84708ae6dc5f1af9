#pragma once

#include <vector>

#include "platform/drawing/backend/gpu.h"
#include "platform/drawing/device.h"

namespace zr {

// Inside of the drawing layer: the draws of one pass. They are sorted by queue, opaque ones roughly from near to far and
// blended ones from far to near, and neighbours that differ only in pose and tint share a call.
class DrawList {
 public:
  struct Item {
    Shading shading;
    const Mesh* mesh;
    uint32_t firstIndex, indexCount;
    Instance instance;
    float distance = 0;  // metres from the camera along its forward axis
  };

  DrawList(const ShaderValues& defaults, Device::Figures& figures);

  void Clear() { _items.clear(); }
  // `section` -1 is the whole mesh.
  void Add(const Shading& shading, const Mesh& mesh, int section, const Matrix& pose, const Color& tint = {},
           float distance = 0);
  bool TestsStencil() const;

  void Sort();  // and hands poses and tints to the graphics card
  // Draws the items whose queue is at least `first` and below `end`.
  void Draw(TargetRules rules, int first = INT32_MIN, int end = INT32_MAX) const;

 private:
  void DrawCall(size_t first, size_t count) const;

  const ShaderValues& _defaults;
  Device::Figures& _figures;
  std::vector<Item> _items;
  std::vector<Instance> _instances;
  unsigned _buffer = 0;  // goes with the context
};

}  // namespace zr
