#pragma once

#include <array>

#include "graphics/car_factory/car_meshes.h"
#include "graphics/car_factory/paint_map.h"

namespace zr {

// Puts the parts of the library onto a body. A part is carried along its view until it meets the body. Its solid pieces
// stand there, and its patches are laid onto the surface point by point.
class PartFitter {
 public:
  // `meshes` holds the bare body now, and gets the parts.
  PartFitter(CarMeshes& meshes, const PaintMapLayout& layout, MeshDetail detail);

  void Fit(const CarPart& line);

 private:
  using View = CarPart::View;
  using Triangle = std::array<Vertex, 3>;  // in the axes of a view

  static Matrix AxesOf(View view);
  // The outermost point of the body there, in the view's axes. Where the body ends, it moves towards `inside`.
  Vertex Meet(View view, Vec2 place, Vec2 inside) const;
  void AddPiece(const CarPart& part, const Matrix& partPose, const CarPart& piece);
  Mesh BuildPatch(View view, const Matrix& pose, const CarPart& piece, float lift) const;
  Mesh BuildSolid(const CarPart& piece) const;

  CarMeshes& _meshes;
  const PaintMapLayout& _layout;
  const bool _isFine;
  std::array<std::vector<Triangle>, 4> _facing;  // by view
};

}  // namespace zr
