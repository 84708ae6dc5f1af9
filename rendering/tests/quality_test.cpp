/*
 * Turns made-up devices, window sizes and stored settings into quality profiles and checks the
 * result. Plain tests feed the chip parser and the default generator directly. The profile tests
 * go through Preferences: Save writes JSON, and Load reads it back, replaces what is unusable and
 * applies the result to the device, the post processor and the onApply subscribers. The last two
 * tests run frames to check distance culling and shader warm-up. In the resolution test each step
 * starts from the window, core count and stored profile that the previous one left.
 */
#include "platform/content/field_io.h"
#include "platform/content/storage.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/shader.h"
#include "platform/input/input.h"
#include "platform/physics/physics.h"
#include "rendering/baking/stripping_settings.h"
#include "rendering/post/post_processor.h"
#include "rendering/quality/distance_culling.h"
#include "rendering/quality/quality_profile.h"
#include "rendering/shaders/shader_warmup.h"
#include "testing/drawn_test.h"

namespace zr {
namespace {

using QualityProfile = ZRQualitySettings::Profile;
using ZRQualitySettings::TargetFPS;
using Quality = WorldTest;

TEST(GpuInfo, ClassifiesRendererNames) {
  using enum GpuSeries;
  enum Tier { Low, Middle, High };
  const struct {
    const char* name;
    GpuSeries series;
    // The core count can decide the tier: Mali-G76 is High with 8 cores and Middle with 7,
    // Mali-G52 is Middle with 2 and Low with 1. A name without a count gives 1, but "MP" without
    // digits gives 0.
    int model, cores;
    Tier tier;
  } cases[] = {
      {"Adreno (TM) 330", Adreno_3xx, 330, 1, Low},
      {" Adreno (TM) 640 ", Adreno_6xx, 640, 1, High},
      {"Adreno (TM) 830", Adreno_new, 830, 1, Middle},
      {"Adreno X", Adreno_new, 0, 1, Middle},
      {"NVIDIA Tegra", Tegra_2, 2, 1, Middle},
      {"NVIDIA Tegra 3", Tegra_3, 3, 1, Middle},
      {"NVIDIA Tegra X1", Tegra_4, 4, 1, Middle},
      {"Mali-G76 MC8", Mali_G7x, 76, 8, High},
      {"Mali-G76 MC7", Mali_G7x, 76, 7, Middle},
      {"Mali-G52", Mali_G5x, 52, 1, Low},
      {"Mali-G52 MC2", Mali_G5x, 52, 2, Middle},
      {"Mali-T880 MP12", Mali_T8xx, 880, 12, Middle},
      {"Mali-400 MP", Mali_new, -1, 0, Middle},
      {"PowerVR Rogue GE8320", PowerVR_GE, -1, 1, Low},
      {"PowerVR Rogue G6200", PowerVR_new, -1, 1, Middle},
      {"PowerVR SGX 544MP2", PowerVR_5_XT, 544, 1, Middle},
      {"", Unknown, -1, 1, Middle},
  };
  for (const auto& each : cases) {
    const DeviceClass device{GpuInfoParser::Parse(each.name), {}};
    // Low is asked first, so a device that answered yes to both questions would count as Low.
    const Tier tier = device.IsLowEndGpu() ? Low : device.IsHighEndGpu() ? High : Middle;
    EXPECT_EQ(std::tuple(device.gpu.series, device.gpu.model, device.gpu.mpcount, tier),
              std::tuple(each.series, each.model, each.cores, each.tier))
        << each.name;
  }
}

TEST(QualityDefaults, FollowTheDevice) {
  const auto profileOf = [](const char* gpu, int megabytes, float dpi, int megahertz = 2840) {
    return QualityProfile::GenerateDefaultForAndroid(
        {GpuInfoParser::Parse(gpu), {"aarch64", megahertz, 8, megabytes}, dpi});
  };
  EXPECT_EQ(profileOf("Adreno (TM) 640", 6000, 400),
            (QualityProfile{TargetFPS::_60, 0, 0.95f, true, true, true}));
  EXPECT_EQ(profileOf("Adreno (TM) 506", 2000, 0),
            (QualityProfile{TargetFPS::_30, 2, 0.8f, false, false, true}));
  // More memory and a much denser screen than above: downsampling drops from 2 to 1 and the
  // resolution from 0.8 to 0.4.
  EXPECT_EQ(profileOf("Adreno (TM) 506", 3000, 900),
            (QualityProfile{TargetFPS::_30, 1, 0.4f, false, false, true}));
  EXPECT_FALSE(profileOf("", 6000, 0, 1400).useObstacles);
  EXPECT_TRUE(profileOf("", 6000, 0, 0).useObstacles) << "a virtual machine that names no frequency";
  EXPECT_EQ(QualityProfile::DownsampleToFraction(3), "1/8");
}

// Without a graphics card, tests and tools draw alike on every machine, and the game as much as its cores can.
TEST_F(DrawnTest, TheDefaultResolutionFollowsTheCoresThatDrawAndTheWindow) {
  if (!Device::Info().IsSoftware()) GTEST_SKIP() << "a graphics card draws";
  QualityProfile::Load();
  // This reference is read again after every later Load, so Load has to write into the object that
  // Current returns.
  float& resolution = QualityProfile::Current().resolutionMultiplier;
  EXPECT_FLOAT_EQ(resolution, 0.75f);
  QualityProfile::FitSoftwareResolution(8);
  // With 8 cores the drawn width stays near 818 pixels: 1280 * 0.639 and 1920 * 0.426 agree. At
  // 3840 that would take 0.213, which is raised to 0.41, and at 640 it would take 1.278, which is
  // cut to 0.75. The repeated last row shows the value recovering from the lower bound and leaves
  // 1280 by 720 for the core counts below.
  const struct {
    int width, height;
    float wanted;
  } windows[] = {
      {640, 360, 0.75f}, {1280, 720, 0.639f}, {1920, 1080, 0.426f}, {3840, 2160, 0.41f}, {1280, 720, 0.639f}};
  for (const auto& [width, height, wanted] : windows) {
    Screen::Set(width, height);
    Frames(1);
    EXPECT_NEAR(resolution, wanted, 0.001f) << width;
    EXPECT_EQ(PostProcessor::Quality().resolutionMultiplier, resolution);
    QualityProfile::Load();  // what the settings have saved at the last size
    EXPECT_NEAR(resolution, wanted, 0.001f) << width;
    QualityProfile::Current().useSfx ^= true;  // another setting, with which the whole profile is saved
    // The automatic resolution is stored too, yet the next window size must still move it. Taken
    // for the player's choice, it would stay at 0.75 from the first row on.
    QualityProfile::Save(QualityProfile::Current());
  }
  // The multiplier goes with the square root of the cores: 4 give 0.639 / sqrt(2) = 0.452. One
  // core would give 0.226 and 64 would give 1.81, which the bounds turn into 0.41 and 0.75.
  for (const auto& [cores, wanted] : {std::pair{1, 0.41f}, {4, 0.452f}, {64, 0.75f}}) {
    QualityProfile::FitSoftwareResolution(cores);
    EXPECT_NEAR(resolution, wanted, 0.001f) << cores;
  }
  QualityProfile::FitSoftwareResolution(4);
  QualityProfile::Save({.resolutionMultiplier = 0.75f});  // as for everybody in earlier versions
  QualityProfile::Load();
  EXPECT_NEAR(resolution, 0.452f, 0.001f);
  // One that the player has chosen stays, even if it was the automatic one of that window.
  QualityProfile::Save({.resolutionMultiplier = resolution});
  QualityProfile::Load();
  // The automatic value for this window would be 0.452 / 1.5 = 0.301, raised to 0.41, so reading
  // 0.452 proves that the choice was kept.
  Screen::Set(1920, 1080);
  Frames(1);
  EXPECT_NEAR(resolution, 0.452f, 0.001f);
  QualityProfile::Save({TargetFPS::_30, 2, 0.5f});  // the lowest preset of earlier versions
  QualityProfile::Load();
  EXPECT_LT(resolution, QualityProfile::GenerateDefault().resolutionMultiplier);
}

struct ProfileListener : Living {
  int calls = 0;
  void Count(const QualityProfile&) { ++calls; }
  void Fail(const QualityProfile&) { throw std::runtime_error("a subscriber fails"); }
};

TEST_F(Quality, AStoredProfileIsClampedAndApplied) {
  ProfileListener listener;
  // The throwing subscriber comes first, so the count shows that its exception does not stop the
  // others. Count is subscribed twice and called once: a repeated subscription adds nothing.
  QualityProfile::onApply.Subscribe(&listener, &ProfileListener::Fail);
  for (int twice = 0; twice < 2; ++twice)
    QualityProfile::onApply.Subscribe(&listener, &ProfileListener::Count);
  // Save writes the 12 unchanged. The limit of 8 shows only on the device, after Load.
  QualityProfile::Save({TargetFPS::_30, 12, 0.5f, true, false, true});
  EXPECT_EQ(
      Preferences::GetText("ZRQualitySettings.current"),
      R"({"TargetFPS":2,"TextureResolutionDownsample":12,"ResolutionMultiplier":0.5,"UseObstacles":true,"UseVFX":false,"UseSFX":true})");
  QualityProfile::Load();
  EXPECT_EQ(log.Take("a subscriber fails"), 1);
  EXPECT_EQ(listener.calls, 1);
  EXPECT_EQ(Device::CurrentQuality().textureLimit, 8);
  EXPECT_EQ(Device::CurrentQuality().verticalSyncCount, 2);
  EXPECT_EQ(Device::CurrentQuality().targetFrameRate, 30);
  EXPECT_TRUE(StrippingSettings::ShouldLoadObstacles() && QualityProfile::TurnOffVFX());
  EXPECT_TRUE(PostProcessor::Quality().reducedResolutionRendering &&
              PostProcessor::Quality().simplifiedRendering);

  QualityProfile::onApply.Unsubscribe(&listener, &ProfileListener::Fail);
  // One text is cut off, the other parses but holds an unusable frame rate. Both must give the
  // whole default profile, not a half-read one.
  for (const char* broken : {"{ torn", R"({"TargetFPS":9})"}) {
    Preferences::Set("ZRQualitySettings.current", broken);
    QualityProfile::Load();
    EXPECT_EQ(QualityProfile::Current(), QualityProfile::GenerateDefault());
  }
}

TEST_F(DrawnTest, DistanceCullingHidesFarThingsOfItsLayers) {
  SceneObject& object = SceneObject::Create("culling");
  // Inactive while it is filled, so that the component finds its entries when it becomes active.
  object.SetActive(false);
  object.Add<DistanceCulling>().entries = {{"Effects", 80}, {"Nonsense", 5}, {"Effects", 120}};
  object.SetActive(true);
  EXPECT_EQ(log.Take("Invalid layer name is used: Nonsense"), 1);
  MeshRenderer &near = AddSquare({0, 0, 100}, 1), &far = AddSquare({0, 0, 130}, 1),
               &other = AddSquare({0, 0, 130}, 1);
  // The square at 100 stays visible although the first entry says 80, so 120 is the distance that
  // counts for the repeated layer. The third square keeps its own layer and is seen at 130.
  near.Object().layer = far.Object().layer = Layers::Find("Effects");
  Frames(1);
  EXPECT_EQ(std::tuple(near.IsVisible(), far.IsVisible(), other.IsVisible()), std::tuple(true, false, true));
}

TEST_F(DrawnTest, ShadersAreWarmedUpOnceAndFoundByName) {
  for (int twice = 0; twice < 2; ++twice) Copy(Resources::LoadTemplate("rendering/shader_cache"));
  ASSERT_TRUE(FramesUntil([&] { return log.Count("Shaders precompiled in (") > 0; }));
  EXPECT_EQ(log.Count("Shaders precompiled in ("), 1);
  EXPECT_TRUE(Shader::Globals().HasKeyword("GENERIC"));

  ShaderLibrary& library = SceneObject::Create("library").Add<ShaderLibrary>();
  // The same shader is listed twice: that is logged once, and the lookup by its short name still
  // works.
  FieldReader("test").Read(Json::Parse(R"({ "_shaders": ["shaders/copy", "shaders/copy"] })"), library);
  EXPECT_EQ(library.FindShader("copy"), Shader::Find("copy"));
  EXPECT_EQ(library.FindShader("lit"), nullptr);
  EXPECT_EQ(log.Take("Shader name copy"), 1);
}

}  // namespace
}  // namespace zr
