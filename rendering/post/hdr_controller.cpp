/*
 * Turns the tone curve's settings into four shader constants.
 */
#include "rendering/post/hdr_controller.h"

#include <utility>

#include "platform/drawing/material.h"

namespace zr {

void HDRController::Set(Material& material) {
  constexpr float range = 2;
  static const ShaderId hdrConstId("_HDRConst");
  // The exchange puts `brightness` back, so an overwritten cachedBrightness lasts for one Set
  // only.
  material.Set(hdrConstId,
               GetConstantsSigmoid(position, scale, range, std::exchange(cachedBrightness, brightness)));
}

Vec4 HDRController::GetConstantsSigmoid(float position, float scale, float range, float brightness) {
  constexpr float leastScale = 0.05f;  // at 0 the curve would be a step, and its constants no numbers
  const float k = std::exp(std::max(scale, leastScale)) - 1, p = position / k, s = 1 / k;
  // Position 0 and scale 1 give low 0.5 and high 0.762. With brightness 1 the factor is 3.816 and
  // the offset -1.908, so 0 maps to 0 and 2 to 1.
  const float low = 1 / (std::exp(p) + 1), high = 1 / (std::exp(p - s * range) + 1);
  const float factor = high > low ? brightness / (high - low) : 0;
  return {-s, p, factor, -low * factor};
}

void HDRController::Describe(FieldTable& table) {
  table.Field("Position", &HDRController::position).Field("Scale", &HDRController::scale);
  table.Field("Brightness", &HDRController::brightness);
}

}  // namespace zr
