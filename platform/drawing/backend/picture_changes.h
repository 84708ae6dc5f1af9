#pragma once

#include <array>
#include <bitset>
#include <vector>

#include "platform/maths/maths.h"

namespace zr {

// Inside of the drawing layer: where a picture has changed, as cells of a grid that fits pictures of all sizes. Places run
// from -1 to 1.
class PictureChanges {
 public:
  // Compares the pixels of a picture within an area, and copies those of changed cells to `before`. What nobody can see is
  // no change until it has added up. A cell close to a change counts as changed too: smoothing an edge reads neighbours.
  static PictureChanges Between(const std::vector<uint32_t>& now, std::vector<uint32_t>& before, int width,
                                const Rect& pixels);

  void Add(const Rect& area);
  void Add(const PictureChanges& other);

  std::vector<Rect> Areas() const;  // rectangles that cover these cells and no others

 private:
  static constexpr int columns = 64, rows = 36;

  static Rect AreaOf(int column, int row, int width, int height);

  std::array<std::bitset<columns>, rows> _cells;
};

}  // namespace zr
