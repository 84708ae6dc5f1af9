/*
 * Passes the fog, the ambient light and the caustics to all shaders through the global values,
 * anew in each frame. Enabling the component prepares two render targets and a material, each
 * frame then moves the three layers and draws the pattern in two passes, and disabling it lets all
 * of that go. The material doubles as the sign that the caustics are ready: while it is null,
 * Render does nothing and the rest of the frame's values are still set.
 */
#include "rendering/atmosphere/underwater_controller.h"

#include "platform/core/time.h"
#include "platform/drawing/immediate.h"
#include "platform/drawing/light.h"
#include "platform/drawing/material.h"
#include "platform/drawing/textures/texture.h"
#include "platform/maths/random.h"

namespace zr {

template struct Registered<UnderwaterController>;

namespace {

struct UnderwaterIds {
  const ShaderId fog{"_UnderwaterFog"}, fogColor{"_UnderwaterFogColor"}, fogSelect{"_FogSelect"};
  const ShaderId ambientTop{"_AmbientColorTop"}, ambientBottom{"_AmbientColorBottom"};
  const ShaderId transform{"_CausticsTransform"}, values{"_CausticsValues"}, texture{"_CausticsTex"};
  const ShaderId uvShifts{"_UvShifts"}, uvShifts2{"_UvShifts2"}, offset{"_Offset"}, highPass{"_HighPassVals"};
};
const UnderwaterIds underwaterIds;

}  // namespace

void UnderwaterController::Caustics::Prepare() {
  if (!baseTexture) return;
  // The width serves for both sides, so the targets are square, and a pixel is the same step in u
  // and in v.
  const int size = baseTexture->Width();
  _pixelSize = 1 / static_cast<float>(size);
  for (std::shared_ptr<RenderTexture>* target : {&_rt0, &_rt1}) {
    *target = std::make_shared<RenderTexture>(size, size, false);
    (*target)->wrap = Texture::Wrap::Repeat;
  }
  _material = Material::ForScreen(shader);

  constexpr Vec2 directions[] = {{0, 1}, {0.86f, -0.5f}, {-0.86f, -0.5f}};  // a third of a turn apart
  Random random(static_cast<uint64_t>(seed));
  // The places are drawn before the speeds, all from one seed, so the same seed gives the same
  // pattern again.
  for (Layer& layer : _layers) layer.uv = {random.Value(), random.Value()};
  // From pixels to shares of the texture: at a width of 512 and a speed of 16, a layer moves 16 /
  // 512 = 0.03125 per second, times a random factor from 1 - speedRandomization to 1.
  for (size_t i = 0; i < _layers.size(); ++i)
    _layers[i].uvSpeed = directions[i] * (speed * _pixelSize * random.Range(1 - speedRandomization, 1.0f));
}

void UnderwaterController::Caustics::Release() {
  // Takes the texture out of the values that all shaders share, since its target is given up next.
  Shader::Globals().Remove(underwaterIds.texture);
  _rt0 = _rt1 = nullptr;
  _material = nullptr;
}

// With shape, contrast and brightness at 1, the sharpening weights are 0.25, -1 and 0.1. On an
// even area the neighbours and the texel then cancel out and 0.1 is left, so only differences
// stand out.
void UnderwaterController::Caustics::Render(float dt) {
  if (!_material) return;
  for (Layer& layer : _layers) layer.uv += layer.uvSpeed * dt;
  _material->Set(underwaterIds.uvShifts,
                 Vec4{_layers[0].uv.x, _layers[0].uv.y, _layers[1].uv.x, _layers[1].uv.y});
  _material->Set(underwaterIds.uvShifts2, Vec4{_layers[2].uv.x, _layers[2].uv.y, 0, 0});
  _material->Set(underwaterIds.offset, _pixelSize * offset);
  // Weights of each of the four neighbours and of the texel itself, and a constant.
  _material->Set(underwaterIds.highPass,
                 Vec3{shape * 0.25f * contrast, -contrast, 1 - 0.9f * shape * contrast} * brightness);

  // The passes draw into targets of their own, so the one in use is kept and put back for whatever
  // is drawn next.
  std::shared_ptr<RenderTexture> active = Immediate::Target();
  _rt0->DiscardContents();
  Immediate::Blit(baseTexture, _rt0, *_material, 0);
  _rt1->DiscardContents();
  // Reads what pass 0 has just drawn, so the two can't change places.
  Immediate::Blit(_rt0, _rt1, *_material, 1);
  Immediate::SetTarget(std::move(active));
  Shader::Globals().Set(underwaterIds.texture, _rt1);
}

void UnderwaterController::OnCreated() { _levelStart = Time::Now(); }

void UnderwaterController::OnFrame() {
  // The difference is taken in double and only then narrowed, which keeps the drift smooth when
  // the clock has run for long.
  const Vec2 drift = caustics.projectionSpeed * static_cast<float>(Time::Now() - _levelStart);
  ShaderValues& globals = Shader::Globals();
  globals.Set(underwaterIds.fog, LinearFog(linearFogStart, linearFogEnd, fogColor.a));
  globals.Set(underwaterIds.fogColor, fogColor);
  globals.Set(underwaterIds.ambientTop, ambientColorTop);
  globals.Set(underwaterIds.ambientBottom, ambientColorBottom);
  // Repeats per metre: a scale of 4 gives 0.25. A scale of 0 gives 0 instead of a division by
  // zero.
  globals.Set(underwaterIds.transform,
              Vec4{drift.x, drift.y, caustics.scale != 0 ? 1 / caustics.scale : 0, 0});
  globals.Set(underwaterIds.values, Vec4{caustics.intencity, caustics.ambient, caustics.projectionFalloff.x,
                                         caustics.projectionFalloff.y});
  // The shader gets the enumerator's number, 0 to 2, so their order in TestQwe matters.
  globals.Set(underwaterIds.fogSelect, static_cast<float>(fogMode));
  caustics.Render(Time::Delta());
}

void UnderwaterController::Caustics::Describe(FieldTable& table) {
  using C = UnderwaterController::Caustics;
  table.Field("baseTexture", &C::baseTexture).Field("shader", &C::shader).Field("scale", &C::scale);
  table.Field("intencity", &C::intencity).Field("ambient", &C::ambient);
  table.Field("projectionSpeed", &C::projectionSpeed).Field("projectionFalloff", &C::projectionFalloff);
  table.Field("seed", &C::seed).Field("speed", &C::speed);
  table.Field("speedRandomization", &C::speedRandomization).Field("offset", &C::offset);
  table.Field("shape", &C::shape).Field("contrast", &C::contrast).Field("brightness", &C::brightness);
}

void UnderwaterController::Describe(FieldTable& table) {
  using U = UnderwaterController;
  table.Field("fogMode", &U::fogMode).Field("linearFogStart", &U::linearFogStart);
  table.Field("linearFogEnd", &U::linearFogEnd).Field("fogColor", &U::fogColor);
  table.Field("ambientColorTop", &U::ambientColorTop).Field("ambientColorBottom", &U::ambientColorBottom);
  table.Field("caustics", &U::caustics);
}

}  // namespace zr
