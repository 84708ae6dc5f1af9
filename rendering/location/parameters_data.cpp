/*
 * Blends the look of a scene by treating its parameters as a record that can be read, weighted,
 * summed and written back. One table, ForEachParameter, pairs each blended field with the places
 * in the post-processor, the location and the flare checker where it is read and written, and
 * CopyFrom, CopyTo and Lerp all go through it. A weighted sum starts with Clear, takes in records
 * through Add and reaches the scene through CopyTo. Custom effects stay outside the table and get
 * their strength separately.
 */
#include "rendering/location/parameters_data.h"

#include "rendering/flares/gpu_visibility_checker.h"
#include "rendering/location/location_render_settings.h"
#include "rendering/post/post_processor.h"

namespace zr {

template struct Registered<CameraFXRenderSettings>;

namespace {

float Madd(float add, float value, float weight) { return value * weight + add; }

Color Madd(const Color& add, const Color& value, float weight) {
  return {Madd(add.r, value.r, weight), Madd(add.g, value.g, weight), Madd(add.b, value.b, weight),
          Madd(add.a, value.a, weight)};
}

// The table of parameters: calls visit(field of the record, what is read in the scene, what is written there).
template <class Visit>
void ForEachParameter(PostProcessor& postProcessor, LocationRenderSettings& location, Visit visit) {
  using P = ParametersData;
  CameraContext& context = postProcessor.Context();
  float& flareVisibility = GpuVisibilityChecker::Instance().visibilityFactor;
  // Brightness, fog and ambient light are read from one variable and written to another, so a
  // blend can be repeated from the same start.
  visit(&P::hdrBrightness, postProcessor.hdrController.brightness,
        postProcessor.hdrController.cachedBrightness);
  // This one, the colorizing, the flare visibility and the wobbling have a single variable for
  // both. A CopyFrom after a blend therefore reads the blended value.
  visit(&P::bloomIntensity, context.bloomIntensity, context.bloomIntensity);
  visit(&P::colorize, context.colorize, context.colorize);
  visit(&P::flareVisibilityFactor, flareVisibility, flareVisibility);
  visit(&P::fogColor, location.fogColor, location.cachedFogColor);
  visit(&P::linearFogStart, location.linearFogStart, location.cachedLinearFogStart);
  visit(&P::linearFogEnd, location.linearFogEnd, location.cachedLinearFogEnd);
  visit(&P::ambientLight, location.ambient, location.cachedAmbient);
  visit(&P::wobblingIntensity, context.wobblingIntensity, context.wobblingIntensity);
}

}  // namespace

void ParametersData::CopyFrom(PostProcessor& postProcessor, LocationRenderSettings& location) {
  ForEachParameter(postProcessor, location,
                   [this](auto field, const auto& read, auto&) { this->*field = read; });
}

void ParametersData::CopyTo(PostProcessor& postProcessor, LocationRenderSettings& location) const {
  ForEachParameter(postProcessor, location,
                   [this](auto field, const auto&, auto& written) { written = this->*field; });
}

// The list of effects is moved into the new record before the assignment, so it survives while all
// the numbers go back to zero.
void ParametersData::Clear() { *this = {.customEffects = std::move(customEffects)}; }

void ParametersData::Lerp(const ParametersData& a, const ParametersData& b, PostProcessor& postProcessor,
                          LocationRenderSettings& location, float t) {
  ForEachParameter(postProcessor, location, [&](auto field, const auto&, auto& written) {
    // The inner call yields b - a, the outer one a + (b - a) * t. From 100 to 300 a t of 0.25
    // gives 150, and a t of 1.5 goes past the end to 400.
    written = Madd(a.*field, Madd(b.*field, a.*field, -1), t);
  });
}

// The weights have to add up to 1 for an average. Onto a cleared record, a fog start of 100 at
// 0.25 and one of 300 at 0.75 give 25 + 225 = 250. The list of custom effects is not merged.
void ParametersData::Add(const ParametersData& from, ParametersData& to, float weight) {
  using P = ParametersData;
  for (auto number : {&P::hdrBrightness, &P::bloomIntensity, &P::flareVisibilityFactor, &P::linearFogStart,
                      &P::linearFogEnd, &P::wobblingIntensity})
    to.*number = Madd(to.*number, from.*number, weight);
  for (auto color : {&P::colorize, &P::fogColor, &P::ambientLight})
    to.*color = Madd(to.*color, from.*color, weight);
}

void ParametersData::AddToCustomEffects(float weight) const {
  // It adds to what is there and doesn't reset it, so records that share an effect strengthen it
  // together: 0.7 and then 0.5 end at 1. Empty references are skipped.
  for (const Ref<ControllableEffectBase>& effect : customEffects)
    if (effect) effect->intensity = std::min(1.0f, effect->intensity + weight);
}

// A new parameter has to be entered here, in ForEachParameter and in Add. If Add lacks it, a
// weighted sum leaves it at zero.
void ParametersData::Describe(FieldTable& table) {
  using P = ParametersData;
  table.Field("HDRBrightness", &P::hdrBrightness).Field("bloomIntensity", &P::bloomIntensity);
  table.Field("colorize", &P::colorize).Field("wobblingIntensity", &P::wobblingIntensity);
  table.Field("flareVisibilityFactor", &P::flareVisibilityFactor).Field("fogColor", &P::fogColor);
  table.Field("linearFogStart", &P::linearFogStart).Field("linearFogEnd", &P::linearFogEnd);
  table.Field("ambientLight", &P::ambientLight).Field("customEffects", &P::customEffects);
}

void CameraFXRenderSettings::Describe(FieldTable& table) {
  table.Field("IntensityCurve", &CameraFXRenderSettings::intensityCurve);
  table.Field("Data", &CameraFXRenderSettings::data);
}

}  // namespace zr
