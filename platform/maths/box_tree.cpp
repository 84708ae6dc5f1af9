/*
 * Builds the tree that Find and Cast walk. Split writes each node before its children and then
 * halves the items between them, so a subtree lies in one unbroken run. The queries rely on this:
 * the first child follows its parent, and size leads past the whole subtree.
 */
#include "platform/maths/box_tree.h"

#include <numeric>

namespace zr {

void BoxTree::Build(const std::vector<Box>& boxes) {
  _nodes.clear();
  _items.resize(boxes.size());
  std::iota(_items.begin(), _items.end(), 0);
  if (!boxes.empty()) Split(boxes, 0, static_cast<uint32_t>(boxes.size()));
}

// Halves the items along the longest side of the box that their centres fill.
void BoxTree::Split(const std::vector<Box>& boxes, uint32_t first, uint32_t last) {
  constexpr uint32_t mostItems = 2;
  // Kept as an index, since the pushes of the nested calls may move the nodes.
  size_t index = _nodes.size();
  Node node{boxes[_items[first]].min, boxes[_items[first]].max};
  Vec3 low = (node.min + node.max) / 2, high = low;
  for (uint32_t i = first; i < last; ++i) {
    const Box& box = boxes[_items[i]];
    Vec3 center = (box.min + box.max) / 2;
    node.min = Min(node.min, box.min);
    node.max = Max(node.max, box.max);
    node.mask |= box.mask;
    low = Min(low, center);
    high = Max(high, center);
  }
  Vec3 size = high - low;
  node.axis = size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2;
  if (last - first <= mostItems) {
    node.first = first;
    node.itemCount = static_cast<uint16_t>(last - first);
    _nodes.push_back(node);
    return;
  }
  _nodes.push_back(node);
  // Halving keeps the tree shallow enough for the 64 waiting places in Cast.
  uint32_t middle = (first + last) / 2;
  auto along = [&](uint32_t item) {
    // Twice the centre, which orders the items just as well.
    return (&boxes[item].min.x)[node.axis] + (&boxes[item].max.x)[node.axis];
  };
  std::nth_element(_items.begin() + first, _items.begin() + middle, _items.begin() + last,
                   [&](uint32_t a, uint32_t b) {
                     return along(a) != along(b) ? along(a) < along(b) : a < b;  // the same tree everywhere
                   });
  Split(boxes, first, middle);
  // The first half is complete, so the next node pushed is the second child.
  _nodes[index].first = static_cast<uint32_t>(_nodes.size());
  Split(boxes, middle, last);
  _nodes[index].size = static_cast<uint32_t>(_nodes.size() - index);
}

}  // namespace zr
