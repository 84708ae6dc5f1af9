/*
 * Builds a mesh with one section per screen, the first whole and the others cut into slices. For a
 * cut screen, MakeSlices groups equal bins by noise, RandomizeSizes varies their heights, and
 * AddSlices turns them into quads. One random generator runs through all these steps, so a seed
 * gives the same mesh again, and an extra draw anywhere changes everything after it.
 */
#include "rendering/screen_effects/glitch_post_effect_settings.h"

#include <utility>

#include "platform/maths/random.h"

namespace zr {

template struct Registered<GlitchPostEffectSettings>;

namespace {

// Smooth noise from 0 to 1 along a line. Each `row` is another line.
float GlitchNoise(float x, uint32_t row) {
  // The row and the cell together form the seed, so a point of the line has the same value
  // whenever it is asked for, without a table.
  const auto at = [row](float cell) {
    return Random(uint64_t{row} << 32 | static_cast<uint32_t>(ToInt(cell))).Value();
  };
  const float cell = std::floor(x), t = x - cell;
  // The weight flattens out at both ends, so the noise has no kinks at the cells: t = 0.25 gives
  // 0.0625 * 2.5, about 0.16.
  return Lerp(at(cell), at(cell + 1), t * t * (3 - 2 * t));
}

struct GlitchQuad {
  float top = 0, bottom = 1, left = 0, right = 1;
  float imageShift = 0, colorShift = 0, intensity = 1;
};

// The vertices go top left, top right, bottom left, bottom right, and the two triangles share the
// diagonal from the first to the last. The image shift moves just the texture coordinate; the quad
// stays where it is.
void AddGlitchQuad(Mesh& mesh, const GlitchQuad& quad) {
  for (float y : {quad.top, quad.bottom})
    for (float x : {quad.left, quad.right}) {
      mesh.vertices.push_back({{x, y, 0}, {}, {x + quad.imageShift, y}});
      mesh.uvZw.push_back({quad.colorShift, quad.intensity});
    }
  const auto n = static_cast<uint32_t>(mesh.vertices.size());
  mesh.indices.insert(mesh.indices.end(), {n - 4, n - 2, n - 1, n - 1, n - 3, n - 4});
}

}  // namespace

const Mesh& GlitchPostEffectSettings::GetMesh() {
  // An empty mesh counts as not yet filled. Once it is filled, changed settings don't reach it.
  if (_mesh.vertices.empty()) FillMesh(_mesh);
  return _mesh;
}

void GlitchPostEffectSettings::FillMesh(Mesh& mesh) const {
  Random random(static_cast<uint64_t>(seed));
  mesh.Clear();
  for (int screen = 0; screen < screens; ++screen) {
    const auto first = static_cast<uint32_t>(mesh.indices.size());
    if (screen == 0) {
      AddGlitchQuad(mesh, {});
    } else {
      std::vector<Slice> slices = MakeSlices(random);
      RandomizeSizes(slices, random);
      AddSlices(mesh, slices, random);
    }
    mesh.sections.push_back({"", first, static_cast<uint32_t>(mesh.indices.size()) - first});
  }
  mesh.Changed();
}

// Neighbouring bins that stay in place always form one slice, shifted ones only by chance.
std::vector<GlitchPostEffectSettings::Slice> GlitchPostEffectSettings::MakeSlices(Random& random) const {
  const uint32_t row = random.Bits();
  const int count = std::max(bins, 1);
  const float height = 1 / static_cast<float>(count);
  // The empty first slice gives back() something to compare with. If the first bin is shifted, it
  // remains with no height.
  std::vector<Slice> slices{{0, false}};
  for (int bin = 0; bin < count; ++bin) {
    // The noise is read at the middle of the bin: with 32 bins and a frequency of 100, bin 0 has
    // its middle at 0.0156 and reads at 1.56.
    const float middle = (static_cast<float>(bin) + 0.5f) * height;
    const bool shifted = GlitchNoise(middle * shiftProbabilityFrequency, row) <
                         shiftProbability.Evaluate(middle) * shiftProbabilityMultiplyer;
    // A random number is drawn for shifted bins alone. With a merge probability of 0.3, about
    // seven in ten of them start a slice of their own.
    const bool staysApart = shifted && random.Value() >= shiftedMergeProbability;
    if (staysApart || shifted != slices.back().shifted) slices.push_back({0, shifted});
    slices.back().size += height;
  }
  return slices;
}

void GlitchPostEffectSettings::RandomizeSizes(std::vector<Slice>& slices, Random& random) const {
  float sum = 0;
  // Each slice shrinks by a random share, and dividing by the sum fills the height again: two
  // halves that became 0.3 and 0.5 end as 0.375 and 0.625.
  for (Slice& slice : slices)
    sum += slice.size = random.Range((1 - sliceSizeRandomness) * slice.size, slice.size);
  for (Slice& slice : slices) slice.size /= sum;
}

void GlitchPostEffectSettings::AddSlices(Mesh& mesh, const std::vector<Slice>& slices, Random& random) const {
  const uint32_t row = random.Bits();
  float bottom = 0;
  for (const Slice& slice : slices) {
    // The exchange returns the old bottom as this slice's top and moves the bottom on, so slices
    // join without gaps.
    const float top = std::exchange(bottom, bottom + slice.size), middle = (top + bottom) / 2;
    if (!slice.shifted) {
      AddGlitchQuad(mesh, {top, bottom});
      continue;
    }
    const float shift =
        random.Range(shiftRandomMin.Evaluate(middle), shiftRandomMax.Evaluate(middle)) * shiftMultiplyer;
    const float colorShift =
        random.Range(colorShiftRandomMin.Evaluate(middle), colorShiftRandomMax.Evaluate(middle)) *
        colorShiftMultiplyer;
    // With a shift of 0.4, a slice moved right covers 0.4 to 1 and shows the picture from 0 to
    // 0.6. Moved left, it covers 0 to 0.6 and shows 0.4 to 1. The quad of intensity 0 fills the
    // rest.
    if (GlitchNoise(middle * shiftDirectionRandomnessFrequency, row) > 0.5f) {
      AddGlitchQuad(mesh, {.top = top, .bottom = bottom, .right = shift, .intensity = 0});
      AddGlitchQuad(mesh, {top, bottom, shift, 1, -shift, colorShift});
    } else {
      AddGlitchQuad(mesh, {.top = top, .bottom = bottom, .left = 1 - shift, .intensity = 0});
      AddGlitchQuad(mesh, {top, bottom, 0, 1 - shift, shift, colorShift});
    }
  }
}

void GlitchPostEffectSettings::Describe(FieldTable& table) {
  using S = GlitchPostEffectSettings;
  table.Field("seed", &S::seed).Field("screens", &S::screens).Field("bins", &S::bins);
  table.Field("shiftProbability", &S::shiftProbability);
  table.Field("shiftProbabilityMultiplyer", &S::shiftProbabilityMultiplyer);
  table.Field("shiftProbabilityFrequency", &S::shiftProbabilityFrequency);
  table.Field("shiftRandomMin", &S::shiftRandomMin).Field("shiftRandomMax", &S::shiftRandomMax);
  table.Field("shiftMultiplyer", &S::shiftMultiplyer).Field("colorShiftRandomMin", &S::colorShiftRandomMin);
  table.Field("colorShiftRandomMax", &S::colorShiftRandomMax);
  table.Field("colorShiftMultiplyer", &S::colorShiftMultiplyer);
  table.Field("shiftDirectionRandomnessFrequency", &S::shiftDirectionRandomnessFrequency);
  table.Field("shiftedMergeProbability", &S::shiftedMergeProbability);
  table.Field("sliceSizeRandomness", &S::sliceSizeRandomness);
}

}  // namespace zr
