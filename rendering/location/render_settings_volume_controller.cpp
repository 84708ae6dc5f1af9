/*
 * Blends the looks of the volumes around the camera, and of timed effects, into the post-processor
 * and the location settings. An update gathers weighted entries for the camera position; with
 * entries it writes a blend of them and the saved look, and with none it puts the saved look back.
 * Volumes, effects and saved look live together in one VolumeBlend from WorldState, which the
 * static methods share. The look is saved before the first write and given up on restoring, so a
 * blend starts from the scene's own values and not from last frame's result.
 */
#include "rendering/location/render_settings_volume_controller.h"

#include <utility>

#include "foundation/scenes/loading_scene_manager.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/camera.h"
#include "platform/scene/world.h"
#include "rendering/location/location_render_settings.h"
#include "rendering/post/post_processor.h"

namespace zr {

template struct Registered<RenderSettingsVolume>;

namespace {

struct VolumeBlend {
  static constexpr size_t mostEntries = 16, mostTimedEffects = 32;

  struct Volume {
    Ref<RenderSettingsVolume> volume;
    Matrix worldToLocal;
  };
  struct TemporaryEffect {
    std::shared_ptr<const CameraFXRenderSettings> settings;
    double startTime;  // scaled seconds since the start
  };
  // Points into a volume's component or into settings that timedEffects holds, so the list is
  // rebuilt on each update.
  struct Entry {
    const ParametersData* data;
    float weight;
  };

  void FindVolumes();
  void ClearCustomEffects() const;
  void CollectEntries(const Vec3& position);
  void Apply(PostProcessor& postProcessor, LocationRenderSettings& location);
  void Restore(PostProcessor& postProcessor, LocationRenderSettings& location);

  std::optional<std::vector<Volume>> volumes;  // none until they have been looked for
  std::vector<Ref<ControllableEffectBase>> customEffects;
  std::vector<TemporaryEffect> timedEffects;
  std::vector<Entry> entries;  // of this frame
  std::optional<ParametersData> savedData;
};

void VolumeBlend::FindVolumes() {
  // An empty list counts as looked for, so a scene without volumes isn't searched again on each
  // update.
  volumes.emplace();
  customEffects.clear();
  for (const Ref<RenderSettingsVolume>& volume : World::Current().FindAll<RenderSettingsVolume>()) {
    // Tested during the search alone: a volume enabled later joins after the next Reset.
    if (!volume->IsActiveAndEnabled()) continue;
    volumes->push_back({volume, volume->Object().WorldToLocal()});
    customEffects.insert(customEffects.end(), volume->data.customEffects.begin(),
                         volume->data.customEffects.end());
  }
  ClearCustomEffects();
}

void VolumeBlend::ClearCustomEffects() const {
  for (const Ref<ControllableEffectBase>& effect : customEffects)
    if (effect) effect->intensity = 0;
}

// Needs FindVolumes to have run, as it dereferences the list.
void VolumeBlend::CollectEntries(const Vec3& position) {
  entries.clear();
  for (const auto& [volume, worldToLocal] : *volumes) {
    const Vec3 local = worldToLocal.Point(position);
    // 0 on a face of the cube, 1 at its centre, negative outside. At local x = 0.4 the depth is
    // 0.2, and a softness of 0.5 makes that a weight of 0.4.
    const float depth = 1 - 2 * std::max({std::fabs(local.x), std::fabs(local.y), std::fabs(local.z)});
    if (volume && depth > 0)
      entries.push_back({&volume->data, std::min(depth / volume->transitionSoftness, 1.0f)});
  }
  const auto age = [](const TemporaryEffect& effect) {
    return static_cast<float>(Time::Now() - effect.startTime);
  };
  std::erase_if(timedEffects,
                [&](const TemporaryEffect& effect) { return age(effect) > effect.settings->Duration(); });
  for (const TemporaryEffect& effect : timedEffects)
    entries.push_back({&effect.settings->data, effect.settings->intensityCurve.Evaluate(age(effect))});
  // Volumes come first in the list, so the timed effects started last are the first to be left
  // out. They stay in timedEffects and may count again next frame.
  if (entries.size() > mostEntries) entries.resize(mostEntries);
}

// Weights that add up to less than 1 leave the rest to the saved look; more than 1 are scaled down.
void VolumeBlend::Apply(PostProcessor& postProcessor, LocationRenderSettings& location) {
  ClearCustomEffects();
  // Must come before the first write; otherwise the blended values would be saved as the scene's
  // own.
  if (!savedData) savedData.emplace().CopyFrom(postProcessor, location);
  if (entries.size() == 1) {
    ParametersData::Lerp(*savedData, *entries[0].data, postProcessor, location, entries[0].weight);
    entries[0].data->AddToCustomEffects(entries[0].weight);
    return;
  }
  float sum = 0;
  for (const Entry& entry : entries) sum += entry.weight;
  ParametersData blend;
  // Weights of 0.5 and 0.25 leave 0.25 to the saved look.
  if (sum <= 1) ParametersData::Add(*savedData, blend, 1 - sum);
  for (const Entry& entry : entries) {
    // Weights of 1 and 0.6 become 0.625 and 0.375, while a sum below 1 is left as it is.
    const float weight = entry.weight / std::max(sum, 1.0f);
    ParametersData::Add(*entry.data, blend, weight);
    entry.data->AddToCustomEffects(weight);
  }
  blend.CopyTo(postProcessor, location);
}

// Empties savedData as it writes it back, so repeated calls without entries do nothing and the
// next Apply saves afresh.
void VolumeBlend::Restore(PostProcessor& postProcessor, LocationRenderSettings& location) {
  if (!savedData) return;
  std::exchange(savedData, std::nullopt)->CopyTo(postProcessor, location);
  ClearCustomEffects();
}

}  // namespace

void RenderSettingsVolumeController::Update(const Vec3& cameraPosition) {
  const Ref<PostProcessor> postProcessor = PostProcessor::Instance();
  const Ref<LocationRenderSettings> location = LocationRenderSettings::Instance();
  if (!postProcessor || !location) return;
  // Being static, this registers the handler once, with the first update that gets this far.
  [[maybe_unused]] static const auto clearsWithTheScene =
      LoadingSceneManager::onClearStaticResources.AddForever(&ClearStaticResources);
  VolumeBlend& blend = WorldState<VolumeBlend>();
  if (!blend.volumes) blend.FindVolumes();
  blend.CollectEntries(cameraPosition);
  if (blend.entries.empty())
    blend.Restore(*postProcessor, *location);
  else
    blend.Apply(*postProcessor, *location);
}

void RenderSettingsVolumeController::Update() {
  if (PostProcessor::Instance() && PostProcessor::Instance()->ActiveCamera())
    Update(PostProcessor::Instance()->ActiveCamera()->Object().Position());
}

// The look shows from the next Update on. When the list is full the new effect is dropped, and
// places come free as CollectEntries removes ended ones.
void RenderSettingsVolumeController::Play(std::shared_ptr<const CameraFXRenderSettings> settings) {
  auto& effects = WorldState<VolumeBlend>().timedEffects;
  if (settings && effects.size() < VolumeBlend::mostTimedEffects)
    effects.push_back({std::move(settings), Time::Now()});
}

// Timed effects keep playing. Without a post-processor or a location the saved look stays saved.
void RenderSettingsVolumeController::Reset() {
  VolumeBlend& blend = WorldState<VolumeBlend>();
  blend.volumes.reset();
  if (PostProcessor::Instance() && LocationRenderSettings::Instance())
    blend.Restore(*PostProcessor::Instance(), *LocationRenderSettings::Instance());
}

// Drops the saved look without writing it back, along with volumes and timed effects.
void RenderSettingsVolumeController::ClearStaticResources() { WorldState<VolumeBlend>() = {}; }

// Hands out the state itself: once a caller empties it, Restore does nothing and Apply saves the
// look anew.
std::optional<ParametersData>& RenderSettingsVolumeController::SavedData() {
  return WorldState<VolumeBlend>().savedData;
}

void RenderSettingsVolume::Describe(FieldTable& table) {
  table.Field("transitionSoftness", &RenderSettingsVolume::transitionSoftness);
  table.Field("Data", &RenderSettingsVolume::data);
}

}  // namespace zr
