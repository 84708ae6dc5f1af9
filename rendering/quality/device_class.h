#pragma once

#include "platform/core/hardware.h"
#include "rendering/quality/gpu_info.h"

namespace zr {

// How strong a device is, and the default quality that follows from that. A part may be neither low-end nor high-end.
struct DeviceClass {
  static DeviceClass Current();

  GpuInfo gpu;
  Hardware hardware;
  float screenDpi = 0;

  bool IsArmv7() const;
  bool IsLowEndCpu() const;
  bool IsHighEndCpu() const;
  bool IsLowEndGpu() const;
  bool IsHighEndGpu() const;

  float TargetDpi() const;
  float MaxDefaultResolutionMultiplier() const;
  int GetTextureResolutionDownsampleByGpuTierForAndroid() const;
  int GetTextureResolutionDownsampleByMemoryForAndroid() const;
  int GetDefaultTextureResolutionDownsampleForAndroid() const;
};

}  // namespace zr
