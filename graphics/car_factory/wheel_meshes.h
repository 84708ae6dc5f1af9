#pragma once

#include "graphics/car_factory/car_design.h"
#include "graphics/car_factory/mesh_sheet.h"

namespace zr {

// A rim as CarRimsData has it, in shades of grey.
Mesh BuildRim(const CarPartLibrary::Rim& rim, MeshDetail detail);

// The four wheels of a skin where they rest, as CarWheels draws them.
Mesh BuildWheels(const CarDesign& design, const CarDesign::Skin& skin, MeshDetail detail);

// In the order of CarWheels.
std::array<Vec3, 4> WheelPlaces(const CarDesign& design);

}  // namespace zr
