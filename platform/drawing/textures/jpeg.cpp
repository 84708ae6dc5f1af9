/*
 * Encodes a texture as JPEG in memory, after copying its rows, which are stored from the bottom
 * up, into the order from the top down that the encoder reads.
 */
#include "platform/drawing/textures/jpeg.h"

#include <stb/stb_image_write.h>

#include "platform/drawing/textures/texture.h"

namespace zr {

std::string EncodeJpeg(const Texture& picture) {
  constexpr int channels = 4, quality = 90;
  if (picture.pixels.empty()) return {};
  std::vector<uint32_t> topRowFirst;
  // Steps back from the end by whole rows: A, B, C become C, B, A.
  for (auto rowEnd = picture.pixels.end(); rowEnd != picture.pixels.begin(); rowEnd -= picture.Width())
    topRowFirst.insert(topRowFirst.end(), rowEnd - picture.Width(), rowEnd);

  std::string jpeg;
  stbi_write_jpg_to_func(
      [](void* out, void* data, int size) {
        static_cast<std::string*>(out)->append(static_cast<const char*>(data), static_cast<size_t>(size));
      },
      &jpeg, picture.Width(), picture.Height(), channels, topRowFirst.data(), quality);
  return jpeg;
}

}  // namespace zr
