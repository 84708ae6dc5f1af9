/*
 * Draws the finished picture through a mesh whose sections are differently cut screens, and
 * changes the section as time passes. Each draw first lets ChooseScreen compare the clock with the
 * last change, and then draws the section in _submesh. The choice carries over from draw to draw
 * until a new change or the return to section 0.
 */
#include "rendering/screen_effects/glitch_post_effect.h"

#include "platform/core/time.h"
#include "platform/drawing/immediate.h"
#include "platform/drawing/material.h"
#include "platform/maths/random.h"
#include "rendering/screen_effects/glitch_post_effect_settings.h"
#include "rendering/shaders/snid.h"

namespace zr {

template struct Registered<GlitchPostEffect>;

void GlitchPostEffect::OnEnabled() { _startTime = Time::Now(); }

void GlitchPostEffect::ChooseScreen(int screens) {
  const double now = Time::Now();
  const float frequency = glitchFrequencyCurve.Evaluate(static_cast<float>(now - _startTime));
  // A frequency of 2 gives a period of 0.5 seconds; zero or less gives an endless one, so no
  // further change comes.
  const float period = frequency > 0 ? 1 / frequency : INFINITY;
  if (now - _previousChange <= period) {
    if (now - _previousChange > _toNormalTime) _submesh = 0;
    return;
  }
  Random& random = Random::Shared();
  // The names bind by position, so they must follow the order of the fields in AdvancedSettings.
  const auto [randomization, maxGlitchTime, flickeringTime] = advancedSettings;
  // Starting at 1 leaves out the undisturbed screen; with a single section the modulo brings the
  // result back to 0.
  _submesh = random.Range(1, screens) % screens;
  // Dating the change back shortens the wait for the next: with a period of 0.5 and a
  // randomization of 0.4 it comes after 0.3 to 0.5 seconds.
  _previousChange = now - random.Range(0.0f, period * randomization);
  _toNormalTime =
      period > maxGlitchTime ? flickeringTime - random.Range(0.0f, flickeringTime * randomization) : INFINITY;
}

void GlitchPostEffect::DrawFullscreenQuad(std::shared_ptr<Texture> source, const Material& composeMaterial) {
  // There is no return here, so the picture is still drawn in the frame that ends the effect.
  if (Time::Now() > _startTime + glitchFrequencyCurve.Duration()) SetEnabled(false);
  if (!mesh) return;
  const Mesh& screens = mesh->GetMesh();
  ChooseScreen(static_cast<int>(screens.SectionCount()));
  if (!_material) _material = Material::ForScreen(shader);
  // With all values of the compose, the slices that stay in place look as they did before the glitch.
  static_cast<ShaderValues&>(*_material) = composeMaterial;
  _material->Set(Snid::Inst().mainTex, std::move(source));
  Immediate::Draw(screens, *_material, {.section = _submesh});
}

void GlitchPostEffect::AdvancedSettings::Describe(FieldTable& table) {
  table.Field("changeRandomization", &AdvancedSettings::changeRandomization);
  table.Field("maxGlitchTime", &AdvancedSettings::maxGlitchTime);
  table.Field("glitchFlickeringTime", &AdvancedSettings::glitchFlickeringTime);
}

void GlitchPostEffect::Describe(FieldTable& table) {
  table.Field("shader", &GlitchPostEffect::shader).Field("mesh", &GlitchPostEffect::mesh);
  table.Field("glitchFrequencyCurve", &GlitchPostEffect::glitchFrequencyCurve);
  table.Field("advancedSettings", &GlitchPostEffect::advancedSettings);
}

}  // namespace zr
