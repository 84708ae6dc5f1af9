#pragma once

#include "platform/maths/maths.h"
#include "rendering/quality/gpu_info.h"

namespace zr {

// Maps between pixels, texture coordinates and clip space. A transform is (scale x, scale y, offset x, offset y).
struct PixelToPixel {
  static Vec4 TexelToTexcoord(int width, int height) {
    return {1 / static_cast<float>(width), 1 / static_cast<float>(height), 0, 0};
  }
  static Vec4 PixelToClipSpace(int width, int height) {
    return CombineTransforms(TexelToTexcoord(width, height),
                             GpuInfo::Instance().GetTexScaleOffset(width, height));
  }
  static Vec4 CombineTransforms(const Vec4& first, const Vec4& second) {
    const Vec2 offset = ApplyTransform(second, {first.z, first.w});
    return {first.x * second.x, first.y * second.y, offset.x, offset.y};
  }
  static Vec2 ApplyTransform(const Vec4& transform, Vec2 point) {
    return {transform.z + transform.x * point.x, transform.w + transform.y * point.y};
  }
};

}  // namespace zr
