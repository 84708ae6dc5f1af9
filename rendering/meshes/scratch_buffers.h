#pragma once

#include <cstdint>
#include <vector>

#include "platform/core/world_state.h"
#include "platform/maths/maths.h"

namespace zr {

// Large lists that decoders reuse instead of allocating for every mesh. Each getter empties its list, so a caller must
// have finished with it before anybody asks for the same one again. Main thread only.
class ScratchBuffers {
 public:
  static std::vector<Vec3>& Vector3() { return Emptied<Vec3>(vertexCapacity); }
  static std::vector<Vec2>& Vector2() { return Emptied<Vec2>(vertexCapacity); }
  static std::vector<uint32_t>& Color32() { return Emptied<uint32_t>(vertexCapacity); }
  static std::vector<int32_t>& Int() { return Emptied<int32_t>(3 * vertexCapacity); }

 private:
  static constexpr size_t vertexCapacity = 18000;

  template <class T>
  struct List {
    std::vector<T> elements;
  };

  template <class T>
  static std::vector<T>& Emptied(size_t capacity) {
    std::vector<T>& list = WorldState<List<T>>().elements;
    list.clear();
    list.reserve(capacity);
    return list;
  }
};

}  // namespace zr
