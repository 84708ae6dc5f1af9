#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "platform/content/fields.h"
#include "platform/maths/maths.h"

namespace zr {

class Mesh;

// One of the shapes that a mesh file lists, in metres. Shapes of the same material become one section.
struct MeshShape {
  enum class Kind {
    Box,       // `size`, its edges cut by `bevel`
    Cylinder,  // about its own x axis: size.x long, size.y high, size.z deep
    Sphere,
    Plane,      // facing up; size.x by size.z, texture coordinates in metres
    Skin,       // smooth through `rings` of equally many points each; closed rings get ends
    Triangles,  // `points` and `indices`, as they are
    Stack,    // upright, through rectangles: each of `points` is a width, a height and a depth; bottom first
    Lathe,    // the same through ellipses
    Beam,     // a square bar, size.x thick, along `points`
    Picture,  // facing back; size.x by size.y, and shows `region` of its texture
  };

  struct Ring {
    float z = 0;
    std::vector<Vec2> points;  // x and y; for a mirrored skin from the top centre to the bottom centre
    static void Describe(FieldTable& table);
  };

  Kind kind = Kind::Box;
  std::string material;
  Color color;
  // Light of its own, as a share of its colour: 0 to 2. The vertices' alpha falls with it from 1 to 0, for shaders that
  // read it so.
  float glow = 0;
  Vec3 position;
  Vec3 rotation;  // degrees
  Vec3 size = Vec3::One();
  float bevel = 0;
  int segments = 16;      // around a cylinder or sphere
  int smoothness = 4;     // of a skin: steps between two points
  float smoothing = 40;   // degrees up to which an edge is shaded round
  bool mirrored = false;  // a skin: its other half at -x; others: once more at -x
  std::vector<Ring> rings;
  std::vector<Vec3> points;
  std::vector<int32_t> indices;
  Rect region{0, 0, 1, 1};

  // A row or ring of copies: each is turned about the mesh's origin by `turn` degrees more, and moved by `step` more.
  int count = 1;
  Vec3 step, turn;

  void AddTo(Mesh& mesh) const;
  bool MakeCoarser();  // false when nothing can be left out
  static void Describe(FieldTable& table);
};

}  // namespace zr
