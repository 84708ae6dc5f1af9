#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace zr {

class Texture;

// Gives baking tools the pixels of any texture.
class TextureSampler {
 public:
  // How a device's build stores a picture. In memory every texture is RGBA32.
  enum class Format {
    Alpha8,
    RGB565,
    RGBA4444,
    RGB24,
    RGBA32,
    PVRTC_RGB2,
    PVRTC_RGB4,
    ETC_RGB4,
    ETC2_RGB,  // compressed without alpha
    PVRTC_RGBA2,
    PVRTC_RGBA4,
    ETC2_RGBA1,
    ETC2_RGBA8,  // compressed with alpha, as are all that follow
    ASTC_4x4,
    ASTC_5x5,
    ASTC_6x6,
    ASTC_8x8,
    ASTC_10x10,
    ASTC_12x12,
  };

  static std::vector<uint32_t> SampleNoCache(const Texture& texture);  // waits for a render texture
  // An empty texture of the same size. It has mipmaps only if they are wanted and the source has them.
  static std::shared_ptr<Texture> CreateWithParamsFrom(const Texture& texture, bool useMips);
  static Format GetSafeFormat(Format format);  // one with the same channels whose pixels can be written
};

}  // namespace zr
