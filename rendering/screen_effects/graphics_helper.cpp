/*
 * Fills a texture with the last frame and, if wanted, blurs it in place in two passes, one per
 * direction. The two blur materials are shared between calls through WorldState, so the values
 * that depend on the target are set anew each time.
 */
#include "rendering/screen_effects/graphics_helper.h"

#include "platform/core/world_state.h"
#include "platform/drawing/immediate.h"
#include "platform/drawing/material.h"
#include "platform/drawing/textures/texture.h"
#include "rendering/post/post_processor.h"
#include "rendering/shaders/pixel_to_pixel.h"
#include "rendering/shaders/snid.h"

namespace zr {
namespace {

struct BackgroundBlur {
  std::shared_ptr<Material> horizontal = Material::ForScreen(Shader::Find("Postprocess/BlurHorz"));
  std::shared_ptr<Material> vertical = Material::ForScreen(Shader::Find("Postprocess/BlurVert"));
};

}  // namespace

void GraphicsHelper::TakeBackGroundScreenShot(const std::shared_ptr<RenderTexture>& target, bool blur) {
  if (const Ref<PostProcessor> postProcessor = PostProcessor::Instance())
    postProcessor->TakeScreenShot(target, false);
  if (blur) Blur(target);
}

void GraphicsHelper::Blur(const std::shared_ptr<RenderTexture>& target) {
  constexpr Vec4 whole{1, 1, 0, 0};
  const auto& [horizontal, vertical] = WorldState<BackgroundBlur>();
  for (const auto& material : {horizontal, vertical}) {
    material->Set("_TexelSize", PixelToPixel::TexelToTexcoord(target->Width(), target->Height()));
    material->Set("uvTransform", whole);
    // Taken as scale and offset, this leads from 0..1 to -1..1, as 2 * 0 - 1 = -1 and 2 * 1 - 1 =
    // 1.
    material->Set(Snid::Inst().vtxTransform, Vec4{2, 2, -1, -1});
  }
  horizontal->Set("vtxPreTransform", whole);
  // A pass can't read the texture it draws into, so the first goes to a temporary one and the
  // second comes back.
  const auto temporary = std::make_shared<RenderTexture>(target->Width(), target->Height(), false);
  Immediate::Blit(target, temporary, *horizontal);
  Immediate::Blit(temporary, target, *vertical);
  // The materials outlive this call and shouldn't keep its textures.
  for (const auto& material : {horizontal, vertical}) material->Remove(Snid::Inst().mainTex);
}

}  // namespace zr
