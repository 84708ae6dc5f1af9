/*
 * Encodes small pictures, has them rebuilt on the graphics card and compares the pixels that come
 * back. The fixture keeps one encoded asset, whose use count shows whether the texture side still
 * holds it. Further cases cover damaged data and loading by path from files that the test writes
 * itself.
 */
#include "rendering/resources/compressed_texture.h"

#include "platform/content/field_io.h"
#include "platform/core/format.h"
#include "platform/maths/random.h"
#include "rendering/resources/resources_loader.h"
#include "testing/drawn_test.h"

namespace zr {
namespace {

class CompressedTextures : public DrawnTest {
 protected:
  // The fixed seed gives the same noise in every run, and noise leaves large differences within
  // the blocks, so the second picture matters as much as the averages.
  CompressedTextures() {
    Random random(3);
    for (uint32_t& pixel : source.pixels)
      pixel = PackColor({random.Value(), random.Value(), random.Value(), random.Value()});
    asset = CompressedTexture::Encode(source);
  }

  void ExpectSource(const std::shared_ptr<Texture>& texture) const {
    const auto picture = dynamic_cast<RenderTexture&>(*texture).ReadBack();
    ASSERT_EQ(picture->pixels.size(), source.pixels.size());
    for (size_t i = 0; i < source.pixels.size(); ++i) {
      const Color got = UnpackColor(picture->pixels[i]), wanted = UnpackColor(source.pixels[i]);
      ASSERT_TRUE(Resembles(got, wanted, 0.015f));
      ASSERT_NEAR(got.a, wanted.a, 0.01f);
    }
  }

  // Both sides are odd, so blocks of two by two pixels don't fit evenly.
  Texture source{33, 17};
  std::shared_ptr<CompressedTexture> asset;
};

TEST_F(CompressedTextures, AreRebuiltOnceAndAgainWhenLost) {
  const std::shared_ptr<Texture> texture = CompressedTexture::TextureOf(asset);
  ExpectSource(texture);
  EXPECT_EQ(CompressedTexture::TextureOf(asset), texture);
  CompressedTexture::SimulateGfxDeviceLost();
  EXPECT_FALSE(dynamic_cast<RenderTexture&>(*texture).IsCreated());
  // One frame is enough for the listener to restore the texture in place; the pointer held here
  // stays valid.
  Frames(1);
  ExpectSource(texture);

  EXPECT_FALSE(CompressedTexture::Unload(&source));
  EXPECT_TRUE(CompressedTexture::Unload(texture.get()));
  EXPECT_EQ(asset.use_count(), 1);
  // The result is dropped at once, yet the asset gains a holder that stays until the unused ones
  // are unloaded.
  CompressedTexture::TextureOf(asset);
  EXPECT_EQ(asset.use_count(), 2);
  CompressedTexture::UnloadUnusedAssets();
  EXPECT_EQ(asset.use_count(), 1);
}

TEST_F(CompressedTextures, DamagedOnesGiveAnErrorAndNoTexture) {
  asset->width = 64;
  EXPECT_FALSE(CompressedTexture::TextureOf(asset));
  EXPECT_EQ(log.Take("don't fit its size"), 1);
  // The width is still wrong here, but the cut-off file is what gets reported.
  asset->waveletChain.resize(20);
  EXPECT_FALSE(CompressedTexture::TextureOf(asset));
  EXPECT_EQ(log.Take("unreadable picture"), 1);
}

using StoredTextures = OwnContentTest;

TEST_F(StoredTextures, LoadByPathLikeAnyTextureAndInLowDetailAtHalfTheSize) {
  Write("shaders/common.glsl", "");
  Write("shaders/Hidden/DecompressWavelet.glsl", "#vertex\n#fragment\n");  // nothing is drawn
  Write("poster.json", Format(R"({{ "CompressedTexture": {0} }})",
                              WriteFields(*CompressedTexture::Encode(Texture(8, 4))).Write()));
  EXPECT_EQ(ResourcesLoader::Load<Texture>("poster")->Width(), 8);
  CompressedTexture::SetSD(true);
  // The first texture was dropped with its statement. Had it been kept, it would be handed out
  // again at its full width.
  EXPECT_EQ(ResourcesLoader::Load<Texture>("poster")->Width(), 4);
}

}  // namespace
}  // namespace zr
