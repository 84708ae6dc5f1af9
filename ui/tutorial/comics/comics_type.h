#pragma once

namespace zr {

// The comics that explain a feature. Their names are part of the ids of their rewards.
enum class DynamicTutorialComicsType { None, CarLowRank, CarUpgrade, Collections, VehicleBox };

}  // namespace zr
