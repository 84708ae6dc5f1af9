#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <vector>

#include "platform/maths/maths.h"

namespace zr {

// A bounding-volume hierarchy that finds the boxes which a ray or another box meets. Each box has a mask, and a query
// skips boxes that have none of the wanted bits.
class BoxTree {
 public:
  struct Box {
    Vec3 min, max;
    uint32_t mask = 1;
  };

  void Build(const std::vector<Box>& boxes);
  bool IsEmpty() const { return _nodes.empty(); }

  // Calls visit(index) for those that may overlap the given one, until it returns true, and gives what it returned last.
  template <class Visit>
  bool Find(const Vec3& min, const Vec3& max, uint32_t mask, Visit visit) const {
    const Node* const end = _nodes.data() + _nodes.size();
    for (const Node* node = _nodes.data(); node < end;) {
      if (node->min.x > max.x || node->max.x < min.x || node->min.z > max.z || node->max.z < min.z ||
          node->min.y > max.y || node->max.y < min.y || !(node->mask & mask)) {
        node += node->size;
        continue;
      }
      for (uint32_t i = node->first; i < node->first + node->itemCount; ++i)
        if (visit(_items[i])) return true;
      ++node;
    }
    return false;
  }

  // Calls visit(index) for the boxes within `distance` of the ray's start, nearer ones mostly first. The visitor may
  // shorten the distance.
  template <class Visit>
  void Cast(const Ray& ray, float& distance, uint32_t mask, Visit visit) const {
    if (_nodes.empty()) return;
    const Vec3 inverse{1 / ray.direction.x, 1 / ray.direction.y, 1 / ray.direction.z};
    std::array<uint32_t, 64> waiting;
    size_t count = 0;
    waiting[count++] = 0;
    while (count > 0) {
      const Node& node = _nodes[waiting[--count]];
      if (!(node.mask & mask) || !IsHit(node, ray.origin, inverse, distance)) continue;
      if (node.itemCount > 0) {
        for (uint32_t i = node.first; i < node.first + node.itemCount; ++i) visit(_items[i]);
      } else {
        // The child on the side from which the ray comes is taken first.
        auto near = static_cast<uint32_t>(&node - _nodes.data()) + 1, far = node.first;
        if ((&ray.direction.x)[node.axis] < 0) std::swap(near, far);
        waiting[count++] = far;
        waiting[count++] = near;
      }
    }
  }

 private:
  struct Node {
    Vec3 min, max;
    uint32_t first = 0;  // item, or the second child; the first child follows its parent
    uint32_t mask = 0;
    uint32_t size = 1;       // the number of nodes in its subtree, which is stored directly after it
    uint16_t itemCount = 0;  // 0: it has two children
    uint16_t axis = 0;       // the axis along which its children are split
  };

  static bool IsHit(const Node& node, const Vec3& origin, const Vec3& inverse, float distance) {
    float x0 = (node.min.x - origin.x) * inverse.x, x1 = (node.max.x - origin.x) * inverse.x;
    float y0 = (node.min.y - origin.y) * inverse.y, y1 = (node.max.y - origin.y) * inverse.y;
    float z0 = (node.min.z - origin.z) * inverse.z, z1 = (node.max.z - origin.z) * inverse.z;
    // A ray that lies in a face of the box gives NaN there; std::min and std::max then return their first argument.
    float enter = std::max(std::max(std::max(0.0f, std::min(x0, x1)), std::min(y0, y1)), std::min(z0, z1));
    float leave =
        std::min(std::min(std::min(distance, std::max(x0, x1)), std::max(y0, y1)), std::max(z0, z1));
    return enter <= leave;
  }

  void Split(const std::vector<Box>& boxes, uint32_t first, uint32_t last);

  std::vector<Node> _nodes;
  std::vector<uint32_t> _items;
};

}  // namespace zr
