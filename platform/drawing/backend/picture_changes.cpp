/*
 * Marks the parts of a picture that have changed in a grid of 64 by 36 cells. Between sets cells
 * from pixels, Add from an area or another grid, and Areas turns the cells into rectangles.
 * Between also carries the changed cells over into the older picture, so that its next call
 * compares with what was last reported.
 */
#include "platform/drawing/backend/picture_changes.h"

#include <algorithm>
#include <cstring>

namespace zr {
namespace {

constexpr int blockSize = 4;  // pixels

// Whether four pixels differ by more than two of 255 levels.
bool DifferVisibly(const uint32_t* a, const uint32_t* b) {
  using Bytes = uint8_t __attribute__((vector_size(blockSize * sizeof(uint32_t))));
  constexpr uint8_t most = 2;
  Bytes one, other;
  std::memcpy(&one, a, sizeof one);
  std::memcpy(&other, b, sizeof other);
  // Bytes have no sign, so the smaller is taken from the larger and nothing wraps: 10 against 12
  // is no difference, 10 against 13 is one.
  const auto differs = (one > other ? one - other : other - one) > most;
  uint64_t halves[2];
  std::memcpy(halves, &differs, sizeof halves);
  return halves[0] | halves[1];
}

}  // namespace

PictureChanges PictureChanges::Between(const std::vector<uint32_t>& now, std::vector<uint32_t>& before,
                                       int width, const Rect& pixels) {
  const int height = static_cast<int>(now.size()) / width;
  const auto cell = [](int pixel, int size, int count) {
    return std::clamp(pixel, 0, size - 1) * count / size;
  };
  PictureChanges changes;
  // A block reads four pixels from x on, so in a row of 1920 the last may start at 1916.
  const int end = std::min(ToInt(pixels.Right()), width - blockSize + 1);
  for (int y = ToInt(pixels.y); y < ToInt(pixels.Top()); ++y) {
    const int below = cell(y - blockSize, height, rows), above = cell(y + blockSize, height, rows);
    for (int x = ToInt(pixels.x); x < end; x += blockSize) {
      if (!DifferVisibly(&now[y * width + x], &before[y * width + x])) continue;
      const int last = cell(x + 2 * blockSize, width, columns);
      for (int row = below; row <= above; ++row)
        for (int column = cell(x - blockSize, width, columns); column <= last; ++column)
          changes._cells[row].set(column);
    }
  }
  // Cells without a visible change keep their old pixels in `before`. A colour that fades by one
  // level a frame is thus found in the third, at a distance of 3.
  for (int y = 0; y < height; ++y)
    for (int column = 0; column < columns; ++column) {
      const int first = y * width + column * width / columns,
                last = y * width + (column + 1) * width / columns;
      if (changes._cells[cell(y, height, rows)][column])
        std::copy_n(&now[first], last - first, &before[first]);
    }
  return changes;
}

Rect PictureChanges::AreaOf(int column, int row, int width, int height) {
  constexpr float across = 2.0f / columns, up = 2.0f / rows;
  return {static_cast<float>(column) * across - 1, static_cast<float>(row) * up - 1,
          static_cast<float>(width) * across, static_cast<float>(height) * up};
}

void PictureChanges::Add(const Rect& area) {
  const auto cell = [](float place, int count) {
    return ToInt(
        std::clamp((place + 1) / 2 * static_cast<float>(count), 0.0f, static_cast<float>(count - 1)));
  };
  // Without this, an area off the picture would be clamped into the cells at its border.
  if (area.x > 1 || area.y > 1 || area.Right() < -1 || area.Top() < -1) return;
  const int left = cell(area.x, columns), right = cell(area.Right(), columns);
  const int top = cell(area.Top(), rows);
  for (int row = cell(area.y, rows); row <= top; ++row)
    for (int column = left; column <= right; ++column) _cells[row].set(column);
}

void PictureChanges::Add(const PictureChanges& other) {
  for (size_t row = 0; row < rows; ++row) _cells[row] |= other._cells[row];
}

// Each takes the first free cell, with all that follow in its row and as many rows as have the same ones.
std::vector<Rect> PictureChanges::Areas() const {
  std::vector<Rect> areas;
  auto left = _cells;
  for (int row = 0; row < rows; ++row)
    for (int column = 0; column < columns; ++column) {
      if (!left[row][column]) continue;
      std::bitset<columns> run;
      int end = column;
      while (end < columns && left[row][end]) run.set(end++);
      int above = row;
      // Rows above may have more cells than the run; those are left for later. With 3 to 5 set in
      // row 0 and 2 to 5 in row 1, the first rectangle is 3 to 5, two rows high, and cell 2
      // follows alone.
      for (; above < rows && (left[above] & run) == run; ++above) left[above] &= ~run;
      areas.push_back(AreaOf(column, row, end - column, above - row));
    }
  return areas;
}

}  // namespace zr
