#pragma once

namespace zr {

// The sizes of the pictures that the game makes for itself, and the shader variant for the graphics card.
struct QualityManager {
  static constexpr int paintMapSize = 1024;  // texels along an edge
  static constexpr int diffuseCubemapSize = 32;
  static constexpr int specularCubemapSize = 64;

  // Every device that the game supports has the memory for the screen effects that ask this.
  static constexpr bool isLowMemoryDevice = false;

  static void Init();  // switches on the global keyword "GENERIC" or "MALI_UTGARD"
};

}  // namespace zr
