/*
 * Stores a picture as a half-size image of averages plus an image of differences, and rebuilds the
 * full picture on the graphics device. Encode makes the two PNG files; TextureOf turns them into a
 * texture on request and shares it for as long as someone holds it. The world's list keeps the
 * requested assets alive, while each asset refers to its texture weakly. That lets lost render
 * textures be refilled in place and unused assets be dropped when a scene's resources are cleared.
 */
#include "rendering/resources/compressed_texture.h"

#include <algorithm>

#include "foundation/dev/game_profiler.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/drawing/device.h"
#include "platform/drawing/immediate.h"
#include "platform/drawing/material.h"

namespace zr {

template struct Registered<CompressedTexture>;

namespace {

// Differences can be negative, so they are stored around 128: -10 becomes 118.
constexpr int detailTiles = 3, noDetail = 128;

// With which sign each pixel of a block, counted row by row, adds the three differences.
constexpr int detailSigns[4][detailTiles] = {{1, 1, 1}, {1, -1, -1}, {-1, 1, -1}, {-1, -1, 1}};

struct CompressedTextures {
  std::vector<std::shared_ptr<CompressedTexture>> built;  // in the order of their first use
  bool isSd = false;
  std::shared_ptr<Material> decompressMaterial;
};

// Builds the shared material once, with a 2x2 picture of the signs. The lowest byte is full in
// each pixel, as the average is added everywhere; the next three are full where a difference is
// added and zero where it is subtracted. The second pixel, with signs 1, -1, -1, becomes 0xFFFF.
Material& DecompressMaterial() {
  std::shared_ptr<Material>& material = WorldState<CompressedTextures>().decompressMaterial;
  if (material) return *material;
  auto factors = std::make_shared<Texture>(2, 2);
  // Blending between neighbours would mix the signs.
  factors->filter = Texture::Filter::Nearest;
  for (size_t pixel = 0; pixel < factors->pixels.size(); ++pixel) {
    factors->pixels[pixel] = 0xFF;
    for (int tile = 0; tile < detailTiles; ++tile)
      if (detailSigns[pixel][tile] > 0) factors->pixels[pixel] |= 0xFF00u << 8 * tile;
  }
  material = Material::ForScreen(Shader::Find("Hidden/DecompressWavelet"));
  material->Set("_FactorsTex", factors);
  return *material;
}

std::vector<uint8_t> PngOf(const Texture& picture) {
  const std::string file = picture.EncodePng();
  return {file.begin(), file.end()};
}

[[maybe_unused]] const bool hasLossSwitch =
    (GameProfiler::AddSwitch("lose tex", [](bool) { CompressedTexture::SimulateGfxDeviceLost(); }), true);

const auto compressedTexturesEndWithTheScene =
    LoadingSceneManager::onClearStaticResources.AddForever(&CompressedTexture::UnloadUnusedAssets);

}  // namespace

// Splits each channel of a 2x2 block into an average and three signed differences. The values 100,
// 120, 140, 160 give the average 130 and the differences -20, -10 and 0; the first pixel comes
// back as 130 - 20 - 10 + 0 = 100, the second as 130 - 20 + 10 - 0 = 120.
std::shared_ptr<CompressedTexture> CompressedTexture::Encode(const Texture& source, int quantization) {
  // Rounds up, so an odd edge still gets a block: 5 pixels make 3 columns.
  const int columns = (source.Width() + 1) / 2, rows = (source.Height() + 1) / 2;
  // At least 1, since the differences are divided by it.
  const auto step = static_cast<float>(std::max(quantization, 1));
  // The three differences lie side by side as tiles, each as wide as the averages.
  Texture averages(columns, rows), details(detailTiles * columns, rows);
  // Adds bits to the pixel, so a channel may be written just once. The clamp keeps a value out of
  // the next channel: a difference of 127.5 in steps of 50 rounds to 150, and 128 + 150 = 278 is
  // stored as 255.
  const auto store = [](Texture& picture, int x, int y, int shift, int value) {
    picture.pixels[static_cast<size_t>(y * picture.Width() + x)] |=
        static_cast<uint32_t>(std::clamp(value, 0, 0xFF)) << shift;
  };
  for (int y = 0; y < rows; ++y)
    for (int x = 0; x < columns; ++x)
      for (int shift = 0; shift < 32; shift += 8) {
        float average = 0, differences[detailTiles] = {};
        for (int pixel = 0; pixel < 4; ++pixel) {
          // A last block that reaches over the edge repeats the pixels at the edge.
          const int at = std::min(2 * y + pixel / 2, source.Height() - 1) * source.Width() +
                         std::min(2 * x + pixel % 2, source.Width() - 1);
          const float quarter =
              static_cast<float>(source.pixels.at(static_cast<size_t>(at)) >> shift & 0xFF) / 4;
          average += quarter;
          for (int tile = 0; tile < detailTiles; ++tile)
            differences[tile] += quarter * static_cast<float>(detailSigns[pixel][tile]);
        }
        store(averages, x, y, shift, RoundToInt(average));
        // Rounds to a multiple of the step: -10 in steps of 8 becomes -8 and is stored as 120.
        for (int tile = 0; tile < detailTiles; ++tile)
          store(details, tile * columns + x, y, shift,
                noDetail + ToInt(Round(differences[tile] / step) * step));
      }

  auto asset = std::make_shared<CompressedTexture>();
  asset->downsampledImage = PngOf(averages);
  asset->waveletChain = PngOf(details);
  asset->name = source.name;
  asset->sourceTextureGuid = source.path;
  asset->quantization = quantization;
  asset->wrapMode = source.wrap;
  asset->filterMode = source.filter;
  asset->width = source.Width();
  asset->height = source.Height();
  return asset;
}

// Returns the living texture if there is one, else builds it. Null means that a picture was
// unreadable or didn't fit; the reference then stays empty, so the next request tries again.
std::shared_ptr<Texture> CompressedTexture::TextureOf(const std::shared_ptr<CompressedTexture>& asset) {
  std::shared_ptr<Texture> texture = asset->_textureRef.lock();
  if (texture) return texture;
  CompressedTextureListener::Touch();
  auto& built = WorldState<CompressedTextures>().built;
  // An asset whose texture has died may still be listed, and must not be listed twice.
  if (std::ranges::find(built, asset) == built.end()) built.push_back(asset);

  // In low detail the differences are dropped for good, and the downsampled picture serves later requests too.
  if (IsSD()) asset->waveletChain = std::vector<uint8_t>();
  // Without differences the half-size picture itself is the texture. Otherwise a render texture of
  // the full size is filled.
  if (asset->waveletChain.empty())
    texture = asset->DecodeImage(asset->downsampledImage);
  else if (auto target = std::make_shared<RenderTexture>(asset->width, asset->height, false);
           asset->Rebuild(target))
    texture = std::move(target);
  if (!texture) return nullptr;
  texture->name = asset->name;
  // Replaces the clamping and nearest filter that DecodeImage sets for reading the stored
  // pictures.
  texture->wrap = asset->wrapMode;
  texture->filter = asset->filterMode;
  asset->_textureRef = texture;
  return texture;
}

std::shared_ptr<Texture> CompressedTexture::DecodeImage(const std::vector<uint8_t>& file) const {
  std::shared_ptr<Texture> image = Texture::Decode({reinterpret_cast<const char*>(file.data()), file.size()});
  if (!image) {
    LogError("The compressed texture '{0}' holds an unreadable picture", name);
    return nullptr;
  }
  image->wrap = Texture::Wrap::Clamp;
  image->filter = Texture::Filter::Nearest;
  return image;
}

// Fills the target from the two files, both for a new texture and for one that has lost its
// pixels. On failure the target is left untouched.
bool CompressedTexture::Rebuild(const std::shared_ptr<RenderTexture>& target) const {
  const std::shared_ptr<Texture> averages = DecodeImage(downsampledImage),
                                 details = DecodeImage(waveletChain);
  if (!averages || !details) return false;
  const int columns = averages->Width(), rows = averages->Height();
  // Rounds up like Encode: a width of 5 needs 3 columns of averages and 9 of differences.
  if (width / 2 + width % 2 != columns || height / 2 + height % 2 != rows ||
      details->Width() != detailTiles * columns || details->Height() != rows) {
    LogError("The pictures of the compressed texture '{0}' don't fit its size", name);
    return false;
  }
  target->DiscardContents();
  Material& material = DecompressMaterial();
  material.Set("_WaveletTex", details);
  material.Set("_FactorsTexScale", Vec4{static_cast<float>(width / 2), static_cast<float>(height / 2), 0, 0});
  const std::shared_ptr<RenderTexture> active = Immediate::Target();
  Immediate::Blit(averages, target, material);
  Immediate::SetTarget(active);
  // The material outlives this call and would otherwise keep the decoded pictures in memory.
  material.Remove("_WaveletTex");
  material.Remove(Shader::MainTextureId());
  return true;
}

bool CompressedTexture::IsSD() { return WorldState<CompressedTextures>().isSd; }
// Affects textures built from now on. Switching it off doesn't bring back differences that an
// asset has already dropped.
void CompressedTexture::SetSD(bool on) { WorldState<CompressedTextures>().isSd = on; }

// Refills the same texture object, so its holders need do nothing. The cast skips dead references
// and plain decoded pictures.
void CompressedTexture::Restore() {
  const auto target = std::dynamic_pointer_cast<RenderTexture>(_textureRef.lock());
  if (target && Device::IsOpen() && !target->IsCreated()) Rebuild(target);
}

void CompressedTexture::RestoreAfterGfxDeviceLost() {
  for (const auto& asset : WorldState<CompressedTextures>().built) asset->Restore();
}

// Frees the pixels but keeps the textures and the list, which is the state that Restore looks for.
void CompressedTexture::SimulateGfxDeviceLost() {
  for (const auto& asset : WorldState<CompressedTextures>().built) asset->ReleasePixels();
}

void CompressedTexture::ReleasePixels() const {
  if (const auto target = std::dynamic_pointer_cast<RenderTexture>(_textureRef.lock())) target->Release();
}

// Whoever still holds a render texture keeps the object without its pixels; the next request
// builds a new one.
void CompressedTexture::CleanUp() {
  ReleasePixels();
  _textureRef.reset();
  // The list may be the last holder, so nothing may follow this.
  auto& built = WorldState<CompressedTextures>().built;
  const auto listed = std::ranges::find(built, this, &std::shared_ptr<CompressedTexture>::get);
  if (listed != built.end()) built.erase(listed);
}

// Null has to be ruled out, because a dead reference also yields null and would match it.
bool CompressedTexture::Unload(const Texture* texture) {
  for (const auto& asset : WorldState<CompressedTextures>().built)
    if (texture && asset->_textureRef.lock().get() == texture) {
      // This erases an entry of the list being walked, so the loop must end here.
      asset->CleanUp();
      return true;
    }
  return false;
}

// Drops the list's hold on assets whose texture nobody uses; an asset that is held elsewhere can
// be requested again.
void CompressedTexture::UnloadUnusedAssets() {
  std::erase_if(WorldState<CompressedTextures>().built,
                [](const auto& asset) { return asset->_textureRef.expired(); });
}

void CompressedTexture::Describe(FieldTable& table) {
  using C = CompressedTexture;
  table.Field("_downsampledImage", &C::downsampledImage).Field("_waveletChain", &C::waveletChain);
  table.Field("_name", &C::name).Field("_sourceTextureGUID", &C::sourceTextureGuid);
  table.Field("_quantization", &C::quantization).Field("_wrapMode", &C::wrapMode);
  table.Field("_filterMode", &C::filterMode).Field("_width", &C::width).Field("_height", &C::height);
}

// One listener is enough, and it has to outlast the scene in which the first texture was built.
void CompressedTextureListener::Touch() {
  if (_instance) return;
  _instance = SceneObject::Create("CompressedTextureListener").Add<CompressedTextureListener>();
  _instance->Object().SurviveSceneLoads();
}

}  // namespace zr
