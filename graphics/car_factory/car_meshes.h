#pragma once

#include "graphics/car_factory/mesh_sheet.h"

namespace zr {

struct CarDesign;

// Everything of a car but its wheels, built from its design.
struct CarMeshes {
  Mesh body;     // opaque, for the paint shader
  Mesh lamps;    // of glass that one can't see through
  Mesh windows;  // transparent

  static CarMeshes Build(const CarDesign& design, MeshDetail detail);
};

}  // namespace zr
