/*
 * Blends colour and alpha keys into the colour of one moment, and reads gradients from the short
 * form in content files. Both kinds of keys go through the same search, which relies on ascending
 * times. The reader refuses any other order; code that sets keys itself has to keep it.
 */
#include "platform/particles/gradient.h"

#include <algorithm>

#include "platform/content/field_io.h"

namespace zr {
namespace {

// The first key later than `time` ends the span, so from.time <= time < to.time and the span is
// never of zero length. Where two keys share a time, the second counts from that time on, which
// gives a hard step.
template <class Key, class Value>
Value BetweenKeys(const std::vector<Key>& keys, Value Key::*value, float time) {
  if (keys.empty()) return Key().*value;
  const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
  if (next == keys.begin()) return keys.front().*value;
  if (next == keys.end()) return keys.back().*value;
  const Key &from = next[-1], &to = *next;
  return Lerp(from.*value, to.*value, InverseLerp(from.time, to.time, time));
}

bool ReadGradient(const Json& json, Gradient& gradient) {
  if (!json.IsArray()) return false;
  Gradient read;
  for (const Json& key : json.Items()) {
    const std::optional<Color> color = ReadColor(key[size_t{1}]);
    if (!color || !key[size_t{0}].IsNumber()) return false;
    const auto time = static_cast<float>(key[size_t{0}].AsNumber());
    read.colorKeys.push_back({time, *color});
    read.alphaKeys.push_back({time, color->a});
  }
  // The alpha keys have the same times, so one check serves both. Equal times pass.
  if (!std::ranges::is_sorted(read.colorKeys, {}, &GradientColorKey::time)) return false;
  // Only a complete gradient replaces the old one.
  gradient = std::move(read);
  return true;
}
const bool readsGradients = FieldReader::AddShortForm<Gradient, &ReadGradient>();

}  // namespace

Gradient::Gradient(const Color& first, const Color& last)
    : colorKeys{{0, first}, {1, last}}, alphaKeys{{0, first.a}, {1, last.a}} {}

Color Gradient::Evaluate(float time) const {
  Color color = BetweenKeys(colorKeys, &GradientColorKey::color, time);
  color.a = BetweenKeys(alphaKeys, &GradientAlphaKey::alpha, time);
  return color;
}

void GradientColorKey::Describe(FieldTable& table) {
  table.Field("time", &GradientColorKey::time).Field("color", &GradientColorKey::color);
}

void GradientAlphaKey::Describe(FieldTable& table) {
  table.Field("time", &GradientAlphaKey::time).Field("alpha", &GradientAlphaKey::alpha);
}

void Gradient::Describe(FieldTable& table) {
  table.Field("colorKeys", &Gradient::colorKeys).Field("alphaKeys", &Gradient::alphaKeys);
}

}  // namespace zr
