/*
 * Grades a device by its processor and graphics card, and derives default quality values from the
 * grades and the memory size. Current() takes a snapshot of the device; the grading methods only
 * read it, and the methods for the defaults build on them. Processor and graphics card are graded
 * separately.
 */
#include "rendering/quality/device_class.h"

#include <algorithm>

#include "platform/input/input.h"

namespace zr {
namespace {

bool IsModelOf(const GpuInfo& gpu, std::initializer_list<int> models) {
  return std::ranges::find(models, gpu.model) != models.end();
}

}  // namespace

DeviceClass DeviceClass::Current() { return {GpuInfo::Instance(), Hardware::Current(), Screen::Dpi()}; }

bool DeviceClass::IsArmv7() const { return hardware.processorType.find("ARMv7") != std::string::npos; }

bool DeviceClass::IsLowEndCpu() const {
  // A frequency of 0 counts as unknown, not as slow, so the core count and architecture decide
  // alone.
  const bool isSlow = hardware.processorFrequency > 0 && hardware.processorFrequency <= 1400;
  return isSlow || hardware.processorCount < 3 || IsArmv7();
}

bool DeviceClass::IsHighEndCpu() const {
  return !IsArmv7() && hardware.processorFrequency >= 2000 && hardware.processorCount > 3;
}

bool DeviceClass::IsLowEndGpu() const {
  // Adreno goes by this list alone; a 530 is in neither this one nor the high-end list and so lies
  // in between.
  if (gpu.family == GpuFamily::Adreno)
    return IsModelOf(gpu, {320, 330, 405, 504, 505, 506, 508, 509, 510, 512, 610, 612});
  switch (gpu.series) {
    case GpuSeries::PowerVR_GE:
    case GpuSeries::Mali_Utgard:
    case GpuSeries::Mali_T6xx:
    case GpuSeries::Mali_G3x: return true;
    // Only a 760 with six or more cores escapes the low end in this series.
    case GpuSeries::Mali_T7xx: return gpu.model != 760 || gpu.mpcount < 6;
    case GpuSeries::Mali_T8xx: return gpu.model != 880 || gpu.mpcount < 4;
    case GpuSeries::Mali_G5x: return gpu.model == 51 || (gpu.model == 52 && gpu.mpcount == 1);
    case GpuSeries::Mali_G7x: return gpu.model == 71 && gpu.mpcount == 1;
    default: return false;
  }
}

bool DeviceClass::IsHighEndGpu() const {
  if (gpu.family == GpuFamily::Adreno) return IsModelOf(gpu, {540, 630, 640, 650, 660});
  if (gpu.series == GpuSeries::Mali_G5x) return gpu.model == 57 && gpu.mpcount >= 5;
  return gpu.series == GpuSeries::Mali_G7x &&
         ((IsModelOf(gpu, {71, 72}) && gpu.mpcount >= 16) || (gpu.model == 76 && gpu.mpcount >= 8) ||
          IsModelOf(gpu, {77, 78}));
}

float DeviceClass::TargetDpi() const { return IsHighEndGpu() ? 380 : IsLowEndGpu() ? 250 : 300; }

float DeviceClass::MaxDefaultResolutionMultiplier() const { return IsLowEndGpu() ? 0.8f : 1; }

int DeviceClass::GetTextureResolutionDownsampleByGpuTierForAndroid() const { return IsLowEndGpu() ? 1 : 0; }

int DeviceClass::GetTextureResolutionDownsampleByMemoryForAndroid() const {
  return hardware.memoryMegabytes < 2048 ? 2 : hardware.memoryMegabytes < 2500 ? 1 : 0;
}

int DeviceClass::GetDefaultTextureResolutionDownsampleForAndroid() const {
  // The largest value wins and they do not add up: an ARMv7 device with 2000 MB and a low-end card
  // gets 2, not 4.
  return std::max({IsArmv7() ? 1 : 0, GetTextureResolutionDownsampleByMemoryForAndroid(),
                   GetTextureResolutionDownsampleByGpuTierForAndroid()});
}

}  // namespace zr
