/*
 * Sweeps a ghost look through a car by moving one front in its shader over a curve of time.
 * SetActive finds or makes the car's component, hands it settings and bounds and starts it.
 * StartEffect writes the values that stay fixed and turns the bounds into the range of the front,
 * so the bounds must be set before it. OnFrame then moves the front until the duration has passed
 * and disables the component.
 */
#include "graphics/car_fx/shaders/car_ghost.h"

#include "foundation/objects/object_extensions.h"
#include "graphics/car_fx/registry/vfx_data.h"
#include "graphics/car_look/car_visual_damage.h"
#include "platform/core/time.h"
#include "platform/drawing/textures/texture.h"

namespace zr {

template struct Registered<CarGhostSettings>;
template struct Registered<CarGhost>;

namespace {

const ShaderId ghostKeyword("CAR_GHOST"), transitionID("_Transition");

}  // namespace

// x turns a z position into blocks, y scales the rounded result. With a block size of 0.5 and a
// directionality of 0.6 that gives {1.2, 1}. The 1.1 keeps the divisor at 0.1 or more up to a
// directionality of 1.
Vec2 CarGhostSettings::Directionality() const {
  if (transitionBlockSize == 0) return {};
  const float blocksPerMetre = transitionDirectionality / transitionBlockSize;
  return {invertDirection ? -blocksPerMetre : blocksPerMetre,
          transitionBlockSize / (1.1f - transitionDirectionality)};
}

void CarGhost::SetBounds(const Bounds& bounds) {
  _zMin = bounds.Min().z;
  _zMax = bounds.Max().z;
}

void CarGhost::StartEffect(float seconds) {
  SetEnabled(true);
  if (!settings) return;
  CollectRenderers();
  _timeOffset = Time::Now();
  _curveTimeScale = 1 / seconds;

  const Vec2 direction = settings->Directionality();
  Set("_PatchColor", CarEffectsUtils::EffectColor(settings->patchColor));
  Set("_NoiseTexture", settings->noiseTexture);
  Set("_PatchTexture", settings->patchTexture);
  Set("_DirectionalityVals", Vec4{direction.x, direction.y, 0, 0});
  Set("_TextureScales", Vec4{settings->noiseTextureScale, settings->patchTextureScale, 0, 0});
  Set("_RimSettings", Vec4{settings->rimIntencity, settings->rimBase, 0, 0});
  Set("_Cutout", settings->cutout);

  // Inverting makes x negative, so the tail can give the larger product; hence min and max. With
  // direction {1.2, 1}, z from -2 to 2 and a width of 0.2, the products are -2.4 and 2.4, the add
  // is -3 - 0.2 = -3.2 and the mul is 3 + 1 + 3.2 = 7.2. The front then runs from -3.2 to 4 as the
  // curve goes from 0 to 1.
  const float tail = direction.x * _zMin, nose = direction.x * _zMax;
  _transitionAdd = direction.y * std::floor(std::min(tail, nose)) - settings->transitionWidth;
  _transitionMul = direction.y * std::ceil(std::max(tail, nose)) + 1 - _transitionAdd;
  SetKeyword(ghostKeyword, true);
  OnFrame();
}

void CarGhost::OnFrame() {
  if (!settings) return;
  const float t = std::max(static_cast<float>(Time::Now() - _timeOffset), 0.0f) * _curveTimeScale;
  const float front = settings->curve.Evaluate(t) * _transitionMul + _transitionAdd;
  // Written anew each frame because a running shield writes its own colour under the same name.
  Set(effectColorID, CarEffectsUtils::EffectColor(settings->noiseColor));
  Set(transitionID, Vec4{front, front + settings->transitionWidth, 0, 0});
  if (t > 1) SetEnabled(false);
}

void CarGhost::OnDisabled() { SetKeyword(ghostKeyword, false); }

void CarAbilityGhostModeEffect::SetActive(CarController& car, bool state, float durationInSeconds) const {
  Ref<CarGhost>& ghost = VfxData::Of(car).ghostEffect;
  if (!state) {
    if (ghost) ghost->SetEnabled(false);
    return;
  }
  ghost = GetOrCreate<CarGhost>(Ref(car));
  ghost->settings = _ghostSettings;
  // A car without visual damage keeps the bounds it had, at first 2 metres either way.
  if (const Ref<CarVisualDamage> dents = car.Get<CarVisualDamage>()) ghost->SetBounds(dents->GetBounds());
  ghost->StartEffect(durationInSeconds);
}

void CarGhostSettings::Describe(FieldTable& table) {
  using T = CarGhostSettings;
  table.Field("noiseColor", &T::noiseColor);
  table.Field("patchColor", &T::patchColor);
  table.Field("noiseTexture", &T::noiseTexture);
  table.Field("patchTexture", &T::patchTexture);
  table.Field("noiseTextureScale", &T::noiseTextureScale);
  table.Field("patchTextureScale", &T::patchTextureScale);
  table.Field("rimBase", &T::rimBase);
  table.Field("rimIntencity", &T::rimIntencity);
  table.Field("cutout", &T::cutout);
  table.Field("transitionWidth", &T::transitionWidth);
  table.Field("transitionDirectionality", &T::transitionDirectionality);
  table.Field("transitionBlockSize", &T::transitionBlockSize);
  table.Field("invertDirection", &T::invertDirection);
  table.Field("effectTime", &T::effectTime);
  table.Field("curve", &T::curve);
}

void CarGhost::Describe(FieldTable& table) { table.Field("settings", &CarGhost::settings); }

void CarAbilityGhostModeEffect::Describe(FieldTable& table) {
  table.Field("ghostSettings", &CarAbilityGhostModeEffect::_ghostSettings);
}

}  // namespace zr
