#pragma once

#include <array>
#include <vector>

#include "platform/drawing/textures/cubemap.h"

namespace zr {

// A value for each texel of a cubemap, kept on the processor.
template <class T>
class CubemapStorage {
 public:
  explicit CubemapStorage(int size = 0) : _size(size) {
    _data.fill(std::vector<T>(static_cast<size_t>(size * size)));
  }

  int Size() const { return _size; }
  const std::vector<T>& GetFace(int face) const { return _data.at(static_cast<size_t>(face)); }  // row by row

  // `filler` gives the value for a unit direction. The outer samples lie on the edges of a face, so that neighbouring
  // faces agree there. The size must be at least 2.
  template <class Filler>
  void Fill(Filler filler) {
    const auto place = [this](int texel) {
      return 2 * static_cast<float>(texel) / static_cast<float>(_size - 1) - 1;
    };
    for (int face = 0; face < Cubemap::faceCount; ++face)
      for (int row = 0; row < _size; ++row)
        for (int column = 0; column < _size; ++column)
          _data[face][row * _size + column] = filler(Cubemap::Direction(face, {place(column), place(row)}));
  }

 private:
  int _size;  // texels along an edge
  std::array<std::vector<T>, Cubemap::faceCount> _data;
};

}  // namespace zr
