#pragma once

#include "platform/drawing/shader_values.h"

namespace zr {

// How the scene's shaders share the alpha of the scene texture: its upper four bits hold a depth, and its lower four
// how much the pixel glows. SceneAlpha in content/shaders/common.glsl packs them.
struct BufferInteractionConstants {
  // Depth steps, alpha for each step, and the two factors that take the bands apart again.
  static constexpr Vec4 highConstants{14.1f, 16.0f / 255, 16, 1.0f / 16};
  // Alpha for a full glow, the factor that brings it back, the width of the band, and an offset.
  static constexpr Vec4 lowConstants{6.7f / 255, 255.0f / 8, 16.0f / 255, 0};
  // Makes every opaque pixel's alpha 1, for pictures whose alpha is their coverage.
  static constexpr Vec4 lowConstantsForPlanarReflection{0, 0, 0, 1};

  static inline const ShaderId highConstantsId{"_HighBufferInteractionConstants"};
  static inline const ShaderId lowConstantsId{"_LowBufferInteractionConstants"};
};

}  // namespace zr
