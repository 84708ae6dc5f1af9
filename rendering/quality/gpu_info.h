#pragma once

#include <string_view>

#include "platform/drawing/device.h"
#include "platform/maths/maths.h"

namespace zr {

enum class GpuFamily { Generic, Adreno, Tegra, Mali, PowerVR };

enum class GpuSeries {
  Adreno_2xx,
  Adreno_3xx,
  Adreno_4xx,
  Adreno_5xx,
  Adreno_6xx,
  Adreno_7xx,
  Adreno_new,
  Tegra_2,
  Tegra_3,
  Tegra_4,
  Tegra_new,
  Mali_Utgard,
  Mali_Midgard,
  Mali_T6xx,
  Mali_T7xx,
  Mali_T8xx,
  Mali_G3x,
  Mali_G5x,
  Mali_G7x,
  Mali_new,
  PowerVR_5,
  PowerVR_5_XT,
  PowerVR_6,
  PowerVR_GE,
  PowerVR_new,
  Unknown,
};

// What kind of graphics card the device has, as told by the name that its driver reports.
struct GpuInfo {
  static const GpuInfo& Instance();  // classifies and logs on first use

  GpuFamily family = GpuFamily::Generic;
  GpuSeries series = GpuSeries::Unknown;
  int model = -1;   // 640 for an Adreno 640; -1 when it is unknown
  int mpcount = 1;  // cores

  // It draws the picture piece by piece in its own memory, and gains from being told what it need not keep.
  bool IsTiled() const;
  // The scale and offset that lead from texture coordinates to clip space, whatever the size.
  Vec4 GetTexScaleOffset(int width = 0, int height = 0) const;
  void LogGpuInfo() const;

  static bool IsVulkanApi() { return Device::Info().api == Device::Api::Vulkan; }
  static bool IsMetalApi() { return Device::Info().api == Device::Api::Metal; }
  static bool IsDX11Api() { return Device::Info().api == Device::Api::Direct3D11; }
  static bool IsOpenGlCoords() { return !IsVulkanApi() && !IsMetalApi() && !IsDX11Api(); }
  static bool IsAstcSupported() { return Device::Info().supportsAstc; }  // all block sizes from 4x4 to 12x12
};

struct GpuInfoParser {
  static GpuInfo Parse(std::string_view deviceName);
};

}  // namespace zr
