/*
 * Plays a wave of quads whose movement comes from a shader clock; the mesh itself doesn't change
 * during a run. The generator builds the grid when it is restored, the settings write the look
 * into the renderer's property block, and the controller advances the clock each frame until the
 * run is over. The camera variant makes one controller reachable from everywhere and lets callers
 * replace its settings.
 */
#include "rendering/screen_effects/random_quads.h"

#include <utility>

#include "platform/content/pictures.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "platform/maths/random.h"
#include "rendering/shaders/buffer_interaction_constants.h"

namespace zr {

template struct Registered<RandomQuadsSettings>;
template struct Registered<RandomQuadsGenerator>;
template struct Registered<RandomQuadsController>;
template struct Registered<CameraRandomQuadsController>;

void RandomQuadsSettings::ApplyTo(PropertyBlock& block) const {
  // The softnesses are divided by, here and for the vignette, so they must not be 0.
  block.Set("_Fade", Vec4{1 / fadeInSoftness, -1 / fadeOutSoftness, fadeInShift, fadeOutShift});
  block.Set("_Center", Vec4{center.x, center.y, 0, 0});
  block.Set("_Color", GenerateColor(color));
  // The last two are a factor and an offset: size 0.5 and softness 0.25 give 4 and -2, a ramp that
  // is 0 at 0.5 and 1 at 0.75.
  block.Set("_Values",
            Vec4{randomness, 1 - directionality, 1 / vignetteSoftness, -vignetteSize / vignetteSoftness});
  block.Set("_Direction", Vec4{direction.x * directionality, direction.y * directionality, 0, 0});
}

Color RandomQuadsSettings::GenerateColor(const Color& color) {
  constexpr Vec4 band = BufferInteractionConstants::lowConstants;
  // Alpha is limited to 0..1 first, so that the packed value can't leave its band.
  return {color.r, color.g, color.b, Clamp01(color.a) * band.x + band.w};
}

void RandomQuadsSettings::Describe(FieldTable& table) {
  using S = RandomQuadsSettings;
  table.Field("Color", &S::color).Field("Randomness", &S::randomness).Field("Center", &S::center);
  table.Field("FadeInSoftness", &S::fadeInSoftness).Field("FadeInShift", &S::fadeInShift);
  table.Field("FadeOutSoftness", &S::fadeOutSoftness).Field("FadeOutShift", &S::fadeOutShift);
  table.Field("Directionality", &S::directionality).Field("Direction", &S::direction);
  table.Field("VignetteSize", &S::vignetteSize).Field("VignetteSoftness", &S::vignetteSoftness);
  table.Field("TimeScale", &S::timeScale)
      .Field("TimeShift", &S::timeShift)
      .Field("TurnOffTime", &S::turnOffTime);
}

void RandomQuadsGenerator::OnRestored() {
  Random random(static_cast<uint64_t>(seed));
  // The screen is 2 wide, so 1 / count is half a quad: ten columns give 0.1, with centres from
  // -0.9 to 0.9. Neither count may be 0.
  const Vec2 half{1 / static_cast<float>(count[0]), 1 / static_cast<float>(count[1])};
  _mesh = std::make_shared<Mesh>();
  // The mesh exists even then, merely without quads, so whoever asks for it doesn't get null.
  if (WorldState<Pictures>().areLeftOut) return;
  for (int row = 0; row < count[1]; ++row) {
    for (int column = 0; column < count[0]; ++column) {
      const Vec3 center{static_cast<float>(2 * column + 1) * half.x - 1,
                        static_cast<float>(2 * row + 1) * half.y - 1, 0};
      _mesh->AddQuad(center, {}, {}, PackColor({random.Value(), 0, 0, 1}));
    }
  }
  // Texture coordinates of 0..1 become offsets from the centre; with ten columns, 0 turns into
  // -0.1 and 1 into 0.1.
  for (Vertex& vertex : _mesh->vertices)
    vertex.uv = {(2 * vertex.uv.x - 1) * half.x, (2 * vertex.uv.y - 1) * half.y};
  // The positions are just centres and don't tell how far the quads reach, so culling by them is
  // ruled out.
  _mesh->Changed(Mesh::neverCulled);
}

void RandomQuadsGenerator::Describe(FieldTable& table) {
  table.Field("seed", &RandomQuadsGenerator::seed).Field("Count", &RandomQuadsGenerator::count);
}

void RandomQuadsController::OnCreated() {
  // The renderer is fetched first because InitValues and the enabling hooks work on it.
  _meshRenderer = Get<MeshRenderer>();
  if (generator) _meshRenderer->mesh = generator->GetMesh();
  InitValues();
  debug.debug = false;
  SetEnabled(false);
  _meshRenderer->SetEnabled(false);
}

void RandomQuadsController::InitValues() {
  if (!settings) return;
  settings->ApplyTo(_meshRenderer->properties);
  _version = settings->Version();
}

void RandomQuadsController::Validate() {
  InitValues();
  if (debug.debug && settings) SetEnabled(true);
  // The switch resets itself, so setting it once starts a single run.
  if (std::exchange(debug.play, false)) Play();
}

void RandomQuadsController::Play() {
  if (!settings) return;
  // A time shift of -1 puts the start a second ahead: the clock begins at -1, and with a turn-off
  // time of 3 the run lasts 4 seconds.
  _startTime = Time::Now() - settings->timeShift;
  SetEnabled(true);
  OnFrame();  // the frame's hooks may have run already, and the last run's clock must not show
}

void RandomQuadsController::OnEnabled() { _meshRenderer->SetEnabled(true); }

void RandomQuadsController::OnDisabled() {
  if (_meshRenderer) _meshRenderer->SetEnabled(false);
}

void RandomQuadsController::OnFrame() {
  static const ShaderId clockId("_T");
  if (!settings) return SetEnabled(false);
  const auto passed = static_cast<float>(Time::Now() - _startTime);
  _meshRenderer->properties.Set(clockId, debug.debug ? debug.t : passed * settings->timeScale);
  // The end is measured in unscaled seconds, so the time scale changes the speed of the wave but
  // not the length of the run.
  if (!debug.debug && passed > settings->turnOffTime) SetEnabled(false);
}

void RandomQuadsController::Describe(FieldTable& table) {
  table.Field("settings", &RandomQuadsController::settings)
      .Field("generator", &RandomQuadsController::generator);
}

void CameraRandomQuadsController::OnCreated() {
  RandomQuadsController::OnCreated();
  _instance = this;
  // Play with other settings overwrites the field for good, so the original ones are kept for the
  // plain Play.
  _defaultSettings = settings;
}

void CameraRandomQuadsController::Play() {
  if (_instance) Play(_instance->_defaultSettings);
}

void CameraRandomQuadsController::Play(std::shared_ptr<RandomQuadsSettings> settings) {
  if (!_instance) return;
  _instance->settings = std::move(settings);
  // The static overloads of this class hide the inherited Play, so it has to be named in full.
  _instance->RandomQuadsController::Play();
}

}  // namespace zr
