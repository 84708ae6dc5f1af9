/*
 * Switches on one of two global shader keywords by the card's series and switches the other off.
 */
#include "rendering/quality/quality_manager.h"

#include "platform/drawing/shader.h"
#include "rendering/quality/gpu_info.h"

namespace zr {

void QualityManager::Init() {
  const bool isUtgard = GpuInfo::Instance().series == GpuSeries::Mali_Utgard;
  Shader::Globals().SetKeyword("GENERIC", !isUtgard);
  Shader::Globals().SetKeyword("MALI_UTGARD", isUtgard);
}

}  // namespace zr
