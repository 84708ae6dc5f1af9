/*
 * Reads pixels, makes matching textures and picks writable formats, with no state kept between
 * calls.
 */
#include "rendering/baking/texture_sampler.h"

#include "platform/drawing/textures/texture.h"

namespace zr {

std::vector<uint32_t> TextureSampler::SampleNoCache(const Texture& texture) {
  const auto* target = dynamic_cast<const RenderTexture*>(&texture);
  return target ? target->ReadBack()->pixels : texture.pixels;
}

std::shared_ptr<Texture> TextureSampler::CreateWithParamsFrom(const Texture& texture, bool useMips) {
  auto made = std::make_shared<Texture>(texture.Width(), texture.Height());
  made->filter = useMips ? texture.filter : std::min(texture.filter, Texture::Filter::Linear);
  made->wrap = texture.wrap;
  return made;
}

TextureSampler::Format TextureSampler::GetSafeFormat(Format format) {
  // Both tests lean on the order of the enum, so a new format has to join its own group: ETC2_RGB
  // yields RGB24, ASTC_4x4 yields RGBA32.
  if (format >= Format::PVRTC_RGBA2) return Format::RGBA32;
  return format >= Format::PVRTC_RGB2 ? Format::RGB24 : format;
}

}  // namespace zr
