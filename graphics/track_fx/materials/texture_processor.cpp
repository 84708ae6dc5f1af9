/*
 * Makes textures out of data when an asset is read, and hands them out under names that start with
 * a prefix. A TextureProcessor unpacks its input into colours, may compute their alpha, runs its
 * steps in the order of their queue numbers and packs the result. A FurSettings samples two curves
 * into a single row of texels instead. In both, OnRestored has to run before GetTexture has
 * something to return.
 */
#include "graphics/track_fx/materials/texture_processor.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/textures/texture.h"
#include "rendering/baking/texture_sampler.h"

namespace zr {

template struct Registered<TextureProcessor>;
template struct Registered<FurSettings>;

namespace {

using Target = TextureProcessor::Target;

// Applies map to the red, green and blue of each colour, or to the one channel that target names;
// the other channels are copied over unchanged. Output must be at least as long as input.
void MapChannels(std::span<const Color> input, std::span<Color> output, Target target, auto map) {
  constexpr std::array channels{&Color::r, &Color::g, &Color::b, &Color::a};
  std::ranges::transform(input, output.begin(), [&](Color color) {
    // Has to come before the lookup below, since RGB is -1 and would index outside the array.
    if (target == Target::RGB) return Color{map(color.r), map(color.g), map(color.b), color.a};
    float& channel = color.*channels[static_cast<size_t>(target)];
    channel = map(channel);
    return color;
  });
}

// An empty optional means that the path isn't one of these or that the asset is of another type. A
// processor without an input gives an optional that holds a null texture instead.
std::optional<std::shared_ptr<Asset>> MakeProcessedTexture(std::string_view path) {
  constexpr std::string_view prefix = "processed/";
  if (!path.starts_with(prefix)) return {};
  const std::shared_ptr<Asset> asset = Resources::Load<Asset>(path.substr(prefix.size()));
  if (const auto* processor = dynamic_cast<TextureProcessor*>(asset.get())) return processor->GetTexture();
  if (const auto* fur = dynamic_cast<FurSettings*>(asset.get())) return fur->GetTexture();
  return {};
}

// The variable exists for its initialiser, which registers the maker while the program starts.
const bool makesProcessedTextures = Resources::AddMaker<Texture>(&MakeProcessedTexture);

}  // namespace

void TextureProcessor::Adjustments::Process(std::span<const Color> input, std::span<Color> output,
                                            Target channels) const {
  MapChannels(input, output, channels, [this](float value) {
    // Contrast moves the value away from or towards 0.5: the default 0.5 gives a factor of 1 and
    // no change, while 1 doubles the distance, so 0.75 becomes 1. Negative values are cut first,
    // since a power with a fractional exponent would make them NaN.
    return LerpUnclamped(0.5f, std::pow(std::max(value, 0.0f), gamma), 2 * contrast) * brightness;
  });
  // Saturation compares the three channels with their mean, so it has no meaning for a single one.
  if (channels != Target::RGB) return;
  for (Color& color : output) {
    // Taken before the channels change. A saturation of 0 leaves this grey and 1 leaves the colour
    // as it is.
    const float grey = (color.r + color.g + color.b) * (1.0f / 3);
    for (float* channel : {&color.r, &color.g, &color.b})
      *channel = LerpUnclamped(grey, *channel, saturation);
  }
}

void TextureProcessor::Levels::Process(std::span<const Color> input, std::span<Color> output,
                                       Target channels) const {
  MapChannels(input, output, channels, [&](float value) {
    // With an input range of 0.2 to 0.6 and an output range of 0 to 1, a value of 0.4 becomes 0.5
    // for RGB, but 0.2 + 0.4 * 0.4 = 0.36 for a single channel.
    return channels == Target::RGB
               ? LerpUnclamped(outputMin, outputMax, InverseLerp(inputMin, inputMax, value))
               : InverseLerp(outputMin, outputMax, LerpUnclamped(inputMin, inputMax, value));
  });
}

void TextureProcessor::GammaCurve::Process(std::span<const Color> input, std::span<Color> output,
                                           Target channels) const {
  MapChannels(input, output, channels, [this](float value) { return curve.Evaluate(value); });
}

void TextureProcessor::FillTexture(const Texture& input, Texture& output) const {
  std::vector<Color> colors;
  for (uint32_t pixel : TextureSampler::SampleNoCache(input)) colors.push_back(UnpackColor(pixel));
  std::vector<Color> result(colors.size());

  // Pointers to the base let the three lists be sorted together without slicing the steps; they
  // last as long as the lists stay unchanged.
  std::vector<const Processor*> queue;
  for (const Processor& step : adjustments) queue.push_back(&step);
  for (const Processor& step : levels) queue.push_back(&step);
  for (const Processor& step : gammaCurves) queue.push_back(&step);
  // Stable, so steps with equal numbers, such as the default 0, run as adjustments, levels and
  // then curves, and in list order within those.
  std::ranges::stable_sort(queue, {}, &Processor::queue);

  // Comes before the steps, so alpha is computed from the input's own colours and a step for A can
  // still reshape it.
  if (const Vec4& dot = generateAlpha.dot; generateAlpha.generate)
    for (Color& color : colors) color.a = dot.x * color.r + dot.y * color.g + dot.z * color.b + dot.w;
  for (const Processor* step : queue) {
    step->Process(colors, result, step->target);
    // Makes the newest result the input of the next step. After the loop it is in colors, which
    // also holds when there are no steps.
    std::swap(colors, result);
  }
  // Sized before the packing, which writes through an iterator and doesn't grow the pixels.
  output.Resize(input.Width(), input.Height());
  std::ranges::transform(colors, output.pixels.begin(), PackColor);
  output.Changed();
}

void TextureProcessor::OnRestored() {
  if (!inputTexture) return;
  _texture = TextureSampler::CreateWithParamsFrom(*inputTexture, true);
  _texture->anisotropy = inputTexture->anisotropy;
  FillTexture(*inputTexture, *_texture);
}

// The texture must have at least length texels, otherwise at() throws.
void FurSettings::FillTexture(Texture& texture) const {
  for (int i = 0; i < length; ++i) {
    // Runs from 1 at the first texel down to 0 at the last: with a length of 8 the second is 1 -
    // 1/7, about 0.86.
    const float time = 1 - static_cast<float>(i) / static_cast<float>(length - 1);
    texture.pixels.at(static_cast<size_t>(i)) =
        PackColor({smoothRim.Evaluate(time), 1 - crispRim.Evaluate(time), 0, 0});
  }
  texture.Changed();
}

void FurSettings::OnRestored() {
  // A length of 1 would divide by zero in FillTexture. Raised before the texture is made, so that
  // both use the same length.
  length = std::max(length, 2);
  _texture = std::make_shared<Texture>(length, 1);
  _texture->filter = Texture::Filter::Linear;
  // Keeps linear filtering from blending the first texel with the last at the ends of the row.
  _texture->wrap = Texture::Wrap::Clamp;
  FillTexture(*_texture);
}

void TextureProcessor::Processor::Describe(FieldTable& table) {
  table.Field("Queue", &Processor::queue).Field("Target", &Processor::target);
}

void TextureProcessor::Adjustments::Describe(FieldTable& table) {
  // Adds the queue number and the target, which the steps have in common.
  Processor::Describe(table);
  table.Field("Saturation", &Adjustments::saturation).Field("Contrast", &Adjustments::contrast);
  table.Field("Brightness", &Adjustments::brightness).Field("Gamma", &Adjustments::gamma);
}

void TextureProcessor::Levels::Describe(FieldTable& table) {
  Processor::Describe(table);
  table.Field("InputMin", &Levels::inputMin).Field("InputMax", &Levels::inputMax);
  table.Field("OutputMin", &Levels::outputMin).Field("OutputMax", &Levels::outputMax);
}

void TextureProcessor::GammaCurve::Describe(FieldTable& table) {
  Processor::Describe(table);
  table.Field("Curve", &GammaCurve::curve);
}

void TextureProcessor::AlphaGenerator::Describe(FieldTable& table) {
  table.Field("Generate", &AlphaGenerator::generate).Field("Dot", &AlphaGenerator::dot);
}

void TextureProcessor::Describe(FieldTable& table) {
  using P = TextureProcessor;
  table.Field("_inputTexture", &P::inputTexture).Field("_generateAlpha", &P::generateAlpha);
  table.Field("_adjustments", &P::adjustments)
      .Field("_levels", &P::levels)
      .Field("_gammaCurves", &P::gammaCurves);
}

void FurSettings::Describe(FieldTable& table) {
  table.Field("length", &FurSettings::length).Field("CrispRim", &FurSettings::crispRim);
  table.Field("SmoothRim", &FurSettings::smoothRim);
}

}  // namespace zr
