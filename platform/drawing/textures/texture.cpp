/*
 * Holds pictures in memory, reads and writes them as files and tracks what the graphics card has
 * yet to learn of them. A change to the pixels is announced by Changed, which takes a new version
 * and widens the changed rectangle. Decode and EncodePng both turn the rows over, since pixels are
 * stored from the bottom up. Render textures have a size and a version but no pixels here; theirs
 * are on the device and come back through ReadBack.
 */
#include "platform/drawing/textures/texture.h"

#include <cstring>

#include <stb/stb_image.h>
#include <stb/stb_image_write.h>

#include "platform/content/pictures.h"
#include "platform/drawing/backend/gpu.h"
#include "platform/drawing/textures/texture_pattern.h"

namespace zr {

template struct Registered<Texture>;

namespace {

std::shared_ptr<Asset> LoadPicture(std::string_view bytes) {
  std::shared_ptr<Texture> texture = Texture::Decode(bytes);
  // Decode answers null for bad data; the loader reports it by throwing.
  if (!texture) throw std::runtime_error("not a readable picture");
  return texture;
}

std::shared_ptr<Texture> OnePixel(uint32_t color) {
  auto texture = std::make_shared<Texture>(1, 1);
  texture->pixels[0] = color;
  texture->filter = Texture::Filter::Nearest;
  return texture;
}

const bool isPicture = Pictures::AddType(TypeOf<Texture>());
const bool loadsPng = Resources::AddLoader<Texture>(".png", &LoadPicture);
const bool loadsJpeg = Resources::AddLoader<Texture>(".jpg", &LoadPicture);

}  // namespace

Texture::Texture() : _version(Gpu::NewVersion()) {}
Texture::Texture(int width, int height) { Resize(width, height); }
Texture::~Texture() = default;

void Texture::Resize(int width, int height) {
  // Checked before anything is changed, so a texture keeps its old size and pixels when this
  // throws. Zero is allowed and leaves it without pixels.
  if (width < 0 || height < 0 || width > 16384 || height > 16384)
    throw std::invalid_argument("Texture size out of range");
  _width = width;
  _height = height;
  pixels.assign(static_cast<size_t>(width) * static_cast<size_t>(height), 0);
  Changed();
}

void Texture::Changed() {
  _version = Gpu::NewVersion();
  _changed = {0, 0, static_cast<float>(_width), static_cast<float>(_height)};
}

void Texture::Changed(int x, int y, int width, int height) {
  _version = Gpu::NewVersion();
  const Rect part{static_cast<float>(x), static_cast<float>(y), static_cast<float>(width),
                  static_cast<float>(height)};
  // No width means that no change is pending, so there is nothing to unite with.
  if (_changed.width <= 0) {
    _changed = part;
    return;
  }
  // The smallest rectangle around both: 4 x 4 at (0, 0) and 2 x 2 at (10, 2) give 12 x 4 at (0,
  // 0).
  const float left = std::min(_changed.x, part.x), bottom = std::min(_changed.y, part.y);
  _changed = {left, bottom, std::max(_changed.Right(), part.Right()) - left,
              std::max(_changed.Top(), part.Top()) - bottom};
}

const std::shared_ptr<Texture>& Texture::White() {
  static const std::shared_ptr<Texture> white = OnePixel(0xFFFFFFFF);
  return white;
}

const std::shared_ptr<Texture>& Texture::Black() {
  static const std::shared_ptr<Texture> black = OnePixel(0);
  return black;
}

std::shared_ptr<Texture> Texture::Decode(std::string_view bytes) {
  int width = 0, height = 0, channels = 0;
  // The setting belongs to the calling thread, so it is made before each reading.
  stbi_set_flip_vertically_on_load_thread(1);
  const auto* data = reinterpret_cast<const stbi_uc*>(bytes.data());
  const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> read(
      stbi_load_from_memory(data, ToInteger<int>(static_cast<double>(bytes.size())), &width, &height,
                            &channels, 4),
      &stbi_image_free);
  // Tested here because the constructor would throw for such sizes, while callers expect null.
  if (!read || width > 16384 || height > 16384) return nullptr;
  auto texture = std::make_shared<Texture>(width, height);
  // Four channels were asked for, whatever the file has, so each pixel is 4 bytes.
  std::memcpy(texture->pixels.data(), read.get(), texture->pixels.size() * 4);
  return texture;
}

std::string Texture::EncodePng() const {
  std::string png;
  if (pixels.empty()) return png;
  // Starts at the last row, the top one, and the negative stride below walks down from there. The
  // check for empty pixels must come first, as a height of 0 would give row -1.
  const uint32_t* top = pixels.data() + static_cast<size_t>(_width) * static_cast<size_t>(_height - 1);
  stbi_write_png_to_func(
      [](void* out, void* data, int size) {
        static_cast<std::string*>(out)->append(static_cast<const char*>(data), static_cast<size_t>(size));
      },
      &png, _width, _height, 4, top, -_width * 4);
  return png;
}

void Texture::OnRestored() {
  // Without patterns the pixels stay as they are.
  if (_patterns.empty()) return;
  Resize(_width ? _width : 256, _height ? _height : 256);
  for (const TexturePattern& pattern : _patterns) pattern.PaintOn(*this);
  // The patterns are painted into the pixels now and aren't needed again.
  _patterns.clear();
}

void Texture::Describe(FieldTable& table) {
  table.Field("width", &Texture::_width).Field("height", &Texture::_height);
  table.Field("filter", &Texture::filter)
      .Field("wrap", &Texture::wrap)
      .Field("anisotropy", &Texture::anisotropy)
      .Field("patterns", &Texture::_patterns);
}

RenderTexture::RenderTexture(int width, int height, bool withDepth, int samples)
    : _withDepth(withDepth), _samples(samples) {
  // Sets the size directly, since Resize would allocate pixels in memory.
  _width = width;
  _height = height;
  filter = Filter::Linear;
  wrap = Wrap::Clamp;
}

void RenderTexture::SetSize(int width, int height) {
  if (width == _width && height == _height) return;
  _width = width;
  _height = height;
  // The new version no longer matches the device's copy, so IsCreated answers false until that is
  // renewed.
  _version = Gpu::NewVersion();
}

bool RenderTexture::IsCreated() const {
  // A copy made for an earlier device doesn't count either.
  return _device && _device->device == Gpu::device && _device->version == _version;
}

void RenderTexture::DiscardContents(bool color, bool depth) const {
  if (Gpu::device) Gpu::Discard(*this, color, depth);
}

std::shared_ptr<Texture> RenderTexture::ReadBack() const {
  // Without a device the answer is a transparent black picture of the same size.
  if (!Gpu::device) return std::make_shared<Texture>(_width, _height);
  return Gpu::Read(*this);
}

}  // namespace zr
