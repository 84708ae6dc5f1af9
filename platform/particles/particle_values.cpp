/*
 * Reads the short forms of particle settings and draws random values from them for each new
 * particle. A setting is either one value or a pair that bounds the choice. Shapes yield a start
 * point together with a direction, both relative to the emitter, whose forward axis is the middle
 * of a cone.
 */
#include "platform/particles/particle_values.h"

#include "platform/content/field_io.h"
#include "platform/maths/random.h"

namespace zr {
namespace {

bool ReadParticleRange(const Json& json, ParticleRange& range) {
  const bool isPair = json.Items().size() == 2;
  // A single value serves as both ends: 4 becomes 4 to 4, and [4, 9] becomes 4 to 9. An array of
  // another length is no number and is refused, with `range` left as it was.
  const Json &min = isPair ? json.Items()[0] : json, &max = isPair ? json.Items()[1] : json;
  if (!min.IsNumber() || !max.IsNumber()) return false;
  range = {static_cast<float>(min.AsNumber()), static_cast<float>(max.AsNumber())};
  return true;
}

bool ReadParticleColor(const Json& json, ParticleColor& color) {
  const bool isPair = json.Items().size() == 2;
  const std::optional<Color> lower = ReadColor(isPair ? json.Items()[0] : json);
  const std::optional<Color> upper = ReadColor(isPair ? json.Items()[1] : json);
  if (!lower || !upper) return false;
  color = isPair ? ParticleColor(*lower, *upper) : ParticleColor(*lower);
  return true;
}

const bool readsParticleValues = FieldReader::AddShortForm<ParticleRange, &ReadParticleRange>() &&
                                 FieldReader::AddShortForm<ParticleColor, &ReadParticleColor>();

}  // namespace

float ParticleRange::Draw(Random& random) const { return random.Range(min, max); }

Color ParticleColor::Draw(Random& random) const {
  if (mode == Mode::Constant) return color;
  // One random share applies to all channels, so the result is a blend of the two colours and
  // never a hue outside them. A gradient is sampled at a random place, not by the particle's age.
  return mode == Mode::Gradient ? gradient.Evaluate(random.Value()) : Lerp(colorMin, color, random.Value());
}

Ray ParticleShape::Draw(Random& random) const {
  const float turn = random.Range(0.0f, 2 * pi);
  const Vec3 outwards{std::cos(turn), std::sin(turn), 0};
  switch (kind) {
    case Kind::Circle: return {outwards * radius, outwards};
    case Kind::Box: {
      // Shares run from -0.5 to 0.5, so `size` is the full edge length, centred on the emitter.
      const Vec3 share{random.Value() - 0.5f, random.Value() - 0.5f, random.Value() - 0.5f};
      return {Scale(share, size), Vec3::Forward()};
    }
    case Kind::Cone: {
      // The root spreads the points evenly over the disc, as a quarter of its area lies within
      // half the radius. With a radius of 1 and an angle of 30, a draw of 0.25 starts 0.5 out and
      // leans 15 degrees; the middle goes straight ahead.
      const float share = std::sqrt(random.Value()), tilt = share * angle * radiansPerDegree;
      return {outwards * (radius * share), outwards * std::sin(tilt) + Vec3::Forward() * std::cos(tilt)};
    }
    default: {
      // Equal steps along an axis cut equal areas from a sphere, so an even draw here gives even
      // directions. Kinds other than the sphere use the front half only.
      const float forward = random.Range(kind == Kind::Sphere ? -1.0f : 0.0f, 1.0f);
      const Vec3 direction = outwards * std::sqrt(1 - forward * forward) + Vec3::Forward() * forward;
      // The cube root fills the volume evenly: a draw of 0.125 lands at half the radius.
      return {direction * (radius * std::cbrt(random.Value())), direction};
    }
  }
}

void ParticleRange::Describe(FieldTable& table) {
  table.Field("min", &ParticleRange::min).Field("max", &ParticleRange::max);
}

void ParticleColor::Describe(FieldTable& table) {
  table.Field("mode", &ParticleColor::mode).Field("color", &ParticleColor::color);
  table.Field("colorMin", &ParticleColor::colorMin).Field("gradient", &ParticleColor::gradient);
}

void ParticleBurst::Describe(FieldTable& table) {
  table.Field("time", &ParticleBurst::time).Field("count", &ParticleBurst::count);
}

void ParticleShape::Describe(FieldTable& table) {
  table.Field("kind", &ParticleShape::kind).Field("radius", &ParticleShape::radius);
  table.Field("angle", &ParticleShape::angle).Field("size", &ParticleShape::size);
}

}  // namespace zr
