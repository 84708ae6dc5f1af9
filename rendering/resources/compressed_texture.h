#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/drawing/textures/texture.h"

namespace zr {

// A large picture that ships as two small ones, from which the graphics card rebuilds it. The first holds the average of
// each block of two by two pixels. The second has three tiles of the same size side by side, with the differences
// between the block's rows, its columns and its diagonals; 128 stands for none. ResourcesLoader hands out the rebuilt
// texture under the asset's path.
class CompressedTexture : public Asset {
 public:
  // --- settings ---
  std::vector<uint8_t> downsampledImage, waveletChain;  // picture files
  std::string name;
  std::string sourceTextureGuid;  // for tools
  int quantization = 1;           // the step of the differences; a larger one compresses better
  Texture::Wrap wrapMode = Texture::Wrap::Repeat;
  Texture::Filter filterMode = Texture::Filter::Linear;
  int width = 0, height = 0;  // pixels

  static std::shared_ptr<CompressedTexture> Encode(const Texture& source, int quantization = 1);

  // Builds the texture unless somebody still holds it. Null, with an error, when the pictures are damaged.
  static std::shared_ptr<Texture> TextureOf(const std::shared_ptr<CompressedTexture>& asset);
  // While this is on, new textures are just the downsampled picture.
  static bool IsSD();
  static void SetSD(bool on);

  void Restore();  // rebuilds its texture if the graphics card has lost it
  static void RestoreAfterGfxDeviceLost();
  static void SimulateGfxDeviceLost();  // for the profiler: a desktop's graphics card never loses anything

  void CleanUp();                              // frees its texture's pixels, and lets go of the asset
  static bool Unload(const Texture* texture);  // cleans up the asset that made it; false when none did
  static void UnloadUnusedAssets();            // those whose textures nobody holds

  static void Describe(FieldTable& table);

 private:
  bool Rebuild(const std::shared_ptr<RenderTexture>& target) const;
  void ReleasePixels() const;
  std::shared_ptr<Texture> DecodeImage(const std::vector<uint8_t>& file) const;

  std::weak_ptr<Texture> _textureRef;
};

// Restores lost textures in every frame. There is one, which survives scene loads.
class CompressedTextureListener : public Component {
 public:
  static void Touch();  // makes it unless it is there
  void OnFrame() override { CompressedTexture::RestoreAfterGfxDeviceLost(); }

 private:
  static inline Ref<CompressedTextureListener> _instance;
};

}  // namespace zr
