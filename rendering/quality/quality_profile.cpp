#include "rendering/quality/quality_profile.h"

#include <cmath>

#include "platform/content/field_io.h"
#include "platform/content/storage.h"
#include "platform/core/world_state.h"
#include "platform/drawing/device.h"
#include "platform/input/input.h"
#include "platform/scene/frame.h"
#include "rendering/baking/stripping_settings.h"
#include "rendering/location/location_render_settings.h"
#include "rendering/post/post_processor.h"

namespace zr::ZRQualitySettings {
namespace {

constexpr std::string_view preferenceKey = "ZRQualitySettings.current";
constexpr int mostDownsample = 8;

struct SoftwareRenderer {
  int cores = 0;            // 0: unknown
  float automatic = 0.75f;  // share of the resolution
};

// Each core gets as many pixels of the scene as it can draw in time, however large the window is. The interface keeps the
// full resolution. The least is just above the settings' lowest quality, which is never slower.
void FitResolutionToScreen() {
  constexpr float least = 0.41f, most = 0.75f, pixelsPerCore = 47'000;
  auto& [cores, automatic] = WorldState<SoftwareRenderer>();
  if (!cores || !Device::Info().IsSoftware()) return;
  const float pixels = static_cast<float>(Screen::Width()) * static_cast<float>(Screen::Height());
  automatic =
      Clamp(std::sqrt(pixelsPerCore * static_cast<float>(cores) / std::max(pixels, 1.0f)), least, most);
  // The post-processor makes its pictures anew for every size of the window.
  if (Profile& current = Profile::Current(); current.fitsResolution)
    PostProcessor::Quality().resolutionMultiplier = current.resolutionMultiplier = automatic;
}
const bool followsScreen = JoinFrame(FramePhase::Pointers, [](World&) { FitResolutionToScreen(); });

std::optional<Profile> ReadStoredProfile() {
  try {
    const Json stored = Json::Parse(Preferences::GetText(preferenceKey));
    if (!stored.IsObject()) return {};
    Profile profile;
    FieldReader(std::string(preferenceKey)).Read(stored, profile);
    // Earlier versions stored the automatic resolution, which was this one for all machines, with any other setting.
    constexpr float earlierAutomatic = 0.75f;
    if (!stored.Has("ResolutionMultiplier") ||
        (Device::Info().IsSoftware() && profile.resolutionMultiplier == earlierAutomatic))
      profile.UseAutomaticResolution();
    // Their "Lowest" was slower than the automatic resolution of a full screen.
    constexpr Profile earlierLowest{TargetFPS::_30, 2, 0.5f};
    if (profile == earlierLowest) profile.resolutionMultiplier = 0.4f;
    if (!EnumOf<TargetFPS>().Find(static_cast<int32_t>(profile.targetFps))) return {};
    return profile;
  } catch (const JsonError&) {
    return {};
  }
}

}  // namespace

Profile& Profile::Current() { return WorldState<Profile>(); }

void Profile::Load() { ReadStoredProfile().value_or(GenerateDefault()).Apply(); }

void Profile::Save(const Profile& profile) {
  Json stored = WriteFields(profile, EnumsAs::Numbers);
  if (profile.fitsResolution) stored.Remove("ResolutionMultiplier");
  Preferences::Set(preferenceKey, stored.Write());
  Preferences::Save();
}

Profile Profile::GenerateDefaultForAndroid(const DeviceClass& device) {
  constexpr int memoryForObstacles = 2048;  // megabytes
  constexpr float leastMultiplier = 0.4f;
  const float most = device.MaxDefaultResolutionMultiplier();
  return {.targetFps = device.IsHighEndGpu() && device.IsHighEndCpu() ? TargetFPS::_60 : TargetFPS::_30,
          .textureResolutionDownsample = device.GetDefaultTextureResolutionDownsampleForAndroid(),
          .resolutionMultiplier = device.screenDpi > 0
                                      ? Clamp(device.TargetDpi() / device.screenDpi, leastMultiplier, most)
                                      : most,
          .useObstacles = device.hardware.memoryMegabytes >= memoryForObstacles && !device.IsLowEndGpu() &&
                          !device.IsLowEndCpu(),
          .useVfx = !device.IsLowEndGpu(),
          .useSfx = true};
}

Profile Profile::GenerateDefault() {
  Profile profile = GenerateDefaultForAndroid();
  // The tables know only the graphics cards of phones, and would hold every desktop at half its screen's rate.
  if (!Hardware::isAndroid) profile.targetFps = TargetFPS::_60;
  profile.fitsResolution = Device::Info().IsSoftware();
  if (profile.fitsResolution) profile.resolutionMultiplier = WorldState<SoftwareRenderer>().automatic;
  return profile;
}

void Profile::UseAutomaticResolution() {
  const Profile automatic = GenerateDefault();
  resolutionMultiplier = automatic.resolutionMultiplier;
  fitsResolution = automatic.fitsResolution;
}

void Profile::FitSoftwareResolution(int cores) {
  WorldState<SoftwareRenderer>().cores = cores;
  FitResolutionToScreen();
}

std::string Profile::DownsampleToFraction(int downsample) {
  return downsample <= 0 ? "1" : Format("1/{0}", 1 << std::min(downsample, mostDownsample));
}

void Profile::Apply() {
  constexpr int frameRates[] = {300, 60, 30};  // by target; the first one means no limit
  constexpr float leastMultiplier = 0.1f, fullResolution = 0.99f;
  textureResolutionDownsample = std::clamp(textureResolutionDownsample, 0, mostDownsample);
  resolutionMultiplier = Clamp(resolutionMultiplier, leastMultiplier, 1);
  Current() = *this;  // first, since the location and the subscribers below ask TurnOffVFX

  Device::Quality& quality = Device::CurrentQuality();
  quality.textureLimit = textureResolutionDownsample;
  quality.verticalSyncCount = std::clamp(static_cast<int>(targetFps), 0, 3);
  quality.targetFrameRate = frameRates[static_cast<size_t>(targetFps)];
  quality.anisotropicFiltering = useVfx;
  quality.reusesPictures = Device::Info().IsSoftware() && resolutionMultiplier < fullResolution;
  StrippingSettings::SetShouldLoadObstacles(useObstacles);
  PostProcessor::Quality() = {.reducedResolutionRendering = resolutionMultiplier < fullResolution,
                              .resolutionMultiplier = resolutionMultiplier,
                              .simplifiedRendering = !useVfx};

  if (const Ref<PostProcessor> postProcessor = PostProcessor::Instance())
    postProcessor->ForceValidateGfxResources();
  if (const Ref<LocationRenderSettings> location = LocationRenderSettings::Instance()) location->Init();
  onApply.Invoke(*this);
}

void Profile::Describe(FieldTable& table) {
  table.Field("TargetFPS", &Profile::targetFps);
  table.Field("TextureResolutionDownsample", &Profile::textureResolutionDownsample);
  table.Field("ResolutionMultiplier", &Profile::resolutionMultiplier);
  table.Field("UseObstacles", &Profile::useObstacles);
  table.Field("UseVFX", &Profile::useVfx);
  table.Field("UseSFX", &Profile::useSfx);
}

}  // namespace zr::ZRQualitySettings
