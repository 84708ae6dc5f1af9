#pragma once

#include <array>
#include <cstdint>

#include "platform/physics/physics.h"

namespace zr {

// Collects up to four rays and casts them together in the active scene. Nothing is allocated for a batch.
class RaycastBatcher {
 public:
  static constexpr int MAX_RAYCAST_BATCH = 4;
  using Results = std::array<RayHit, MAX_RAYCAST_BATCH>;

  static RaycastBatcher& Instance();

  void ClearBatch() { _countCommand = 0; }
  // Throws std::out_of_range when the batch is full.
  void AddRaycast(const Vec3& from, const Vec3& direction, float distance, uint32_t layerMask);
  // Entry i answers the i-th ray added since ClearBatch. A ray that meets nothing has no collider.
  const Results& Batch();

 private:
  struct Command {
    Ray ray;
    float distance = 0;  // metres
    uint32_t layerMask = 0;
  };

  std::array<Command, MAX_RAYCAST_BATCH> _commands;
  Results _results;
  int _countCommand = 0;
};

}  // namespace zr
