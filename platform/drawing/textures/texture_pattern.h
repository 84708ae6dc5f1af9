#pragma once

#include "platform/content/fields.h"
#include "platform/maths/maths.h"

namespace zr {

class Texture;

// One layer of a picture that is described rather than painted; layers lie over each other in their order. All of them
// go on without a seam when the picture is repeated.
struct TexturePattern {
  enum class Kind {
    Boxes,  // one in each cell; a single one of full size fills the picture
    Noise,  // clouds, with finer ones inside
    Spots,  // an ellipse of `size` in each cell, or with `hole` a ring
  };

  Kind kind = Kind::Boxes;
  Color color;                // its alpha is the strength
  int columns = 1, rows = 1;  // cells across the picture
  Vec2 size{1, 1};            // share of its cell that a box covers, in the middle
  bool bricks = false;        // every second row is shifted by half a cell
  float scatter = 0;          // 0..1: how much the strength differs from cell to cell
  int seed = 0;               // the seed of the random variation
  float softness = 1;         // share of a spot's radius over which it fades out
  float hole = 0;             // share of a spot's radius that stays empty
  float falloff = 1;          // power of a spot's fading; higher ones give a small core with a wide glow
  int cell = -1;              // only this one is painted, counted row by row from the lower left; -1: all
  bool erases = false;        // takes alpha away instead of adding colour

  void PaintOn(Texture& texture) const;
  static void Describe(FieldTable& table);
};

}  // namespace zr
