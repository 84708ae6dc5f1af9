#pragma once

#include <array>
#include <memory>
#include <span>
#include <string>

#include "platform/drawing/meshes/mesh.h"

namespace zr {

// Geometry that is rewritten every frame. It rotates through three meshes, so that the one which the graphics card may
// still be reading is left alone. Persistent data goes into all three, once, vertices first. Each frame the owner calls
// Swap, sets the dynamic data and hands Current to the renderer. The meshes are never culled.
class DynamicMesh {
 public:
  static constexpr int bufferCount = 3;
  enum class Topology { Triangles, Lines, Points, Quads };

  // Holds an array for the two meshes that have not had it yet.
  template <class T>
  class DelayedBuffer {
   public:
    void Set(std::span<const T> buffer) {
      _buffer.assign(buffer.begin(), buffer.end());
      _frameCount = bufferCount - 1;
    }
    bool CanGet() const { return _frameCount != 0; }
    std::span<const T> Get() { return CanGet() ? (--_frameCount, _buffer) : std::span<const T>(); }

   private:
    std::vector<T> _buffer;
    int _frameCount = 0;  // how often it is still handed out
  };

  DynamicMesh(const std::string& name, Topology topology);

  const std::shared_ptr<Mesh>& Current() const { return _meshes[_meshIndex]; }
  void Swap();
  void DestroyImmediate() { _meshes = {}; }  // it must not be used afterwards

  void SetPersistentVertices(std::span<const Vec3> vertices);
  // With a frame delay each of the other meshes takes the array when it next becomes current.
  void SetPersistentUv0(std::span<const Vec2> uv, bool useFrameDelay = false);
  void SetPersistentUv1(std::span<const Vec2> uv, bool useFrameDelay = false);
  void SetPersistentColors(std::span<const uint32_t> colors);
  void SetPersistentIndices(std::span<const uint32_t> indices);

  void SetDynamicVertices(std::span<const Vec3> vertices);
  void SetDynamicUv0(std::span<const Vec2> uv);
  void SetDynamicColors(std::span<const uint32_t> colors);
  void SetDrawnIndices(size_t count) {
    Current()->sections.assign(1, {"", 0, static_cast<uint32_t>(count)});
  }  // as section 0

 private:
  std::array<std::shared_ptr<Mesh>, bufferCount> _meshes;
  size_t _meshIndex = 0;
  Topology _topology;
  DelayedBuffer<Vec2> _delayedUv, _delayedUv2;
};

}  // namespace zr
