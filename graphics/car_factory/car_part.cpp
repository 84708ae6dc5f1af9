/*
 * Turns lines of text into CarPart values and lets the field reader build the part library from
 * them. Each line reaches CarPart::Parse by way of ReadCarPart, and one unknown word makes the
 * whole line fail. The Describe methods tie the JSON field names to the members, and readers get
 * the loaded library from CarPartLibrary::Instance.
 */
#include "graphics/car_factory/car_part.h"

#include <charconv>

#include "foundation/text/text.h"
#include "platform/content/field_io.h"
#include "platform/core/world_state.h"

namespace zr {

template struct Registered<CarPartLibrary>;

namespace {

bool ReadCarPart(const Json& json, CarPart& part) {
  // On failure `part` keeps the value it had.
  const std::optional<CarPart> parsed = CarPart::Parse(json.AsText());
  if (parsed) part = *parsed;
  return parsed.has_value();
}
[[maybe_unused]] const bool readsCarParts = FieldReader::AddShortForm<CarPart, &ReadCarPart>();

struct LoadedPartLibrary {
  std::shared_ptr<CarPartLibrary> library = Resources::Load<CarPartLibrary>("cars/parts/library");
};

}  // namespace

std::optional<CarPart> CarPart::Parse(std::string_view line) {
  std::vector<std::string_view> words = Split(line, " ");
  std::erase(words, "");
  if (words.empty()) return {};
  CarPart part;
  part.name = words[0];
  size_t next = 1;
  // A word that is no number isn't consumed, so the values left keep their defaults and the main
  // loop reads that word next. For "size 0.25 in Amber" this gives {0.25, 1, 1}, and then "in" is
  // handled.
  const auto numbers = [&](Vec3 values) {  // as many as follow
    for (float* value : {&values.x, &values.y, &values.z})
      if (next < words.size() &&
          std::from_chars(words[next].begin(), words[next].end(), *value).ec == std::errc())
        ++next;
    return values;
  };
  // After the name the words may come in any order, and a later value replaces an earlier one. An
  // "in" that ends the line or names an unknown surface fails like an unknown word.
  while (next < words.size()) {
    const std::string_view word = words[next++];
    if (const std::optional<View> view = ParseEnum<View>(word))
      part.view = *view, part.at = numbers({});
    else if (word == "size")
      part.size = numbers(Vec3::One());
    else if (word == "turn")
      part.turn = numbers({});
    else if (word == "round")
      part.round = numbers({}).x;
    else if (word == "times")
      part.times = ToInt(numbers({}).x);
    else if (word == "step")
      part.step = numbers({});
    else if (word == "pair")
      part.pair = true;
    else if (word == "single")
      part.single = true;
    else if (word != "in" || next == words.size() || !(part.surface = ParseEnum<CarSurface>(words[next++])))
      return {};
  }
  return part;
}

// Copy i is moved by i steps, so the first stays at `at`: three times with a step of 0.1 gives
// offsets 0, 0.1 and 0.2. Zero or fewer times give an empty list. The copies keep `times`, so
// don't repeat them again.
std::vector<CarPart> CarPart::Repeated() const {
  std::vector<CarPart> all;
  for (int i = 0; i < times; ++i) all.emplace_back(*this).at += step * static_cast<float>(i);
  return all;
}

const CarPartLibrary& CarPartLibrary::Instance() {
  static const CarPartLibrary empty;
  // If the library is null, callers get an empty one, in which Find returns null for every name.
  const std::shared_ptr<CarPartLibrary>& library = WorldState<LoadedPartLibrary>().library;
  return library ? *library : empty;
}

void CarPartLibrary::Group::Describe(FieldTable& table) {
  table.Field("name", &Group::name).Field("lines", &Group::lines);
}

void CarPartLibrary::Motif::Describe(FieldTable& table) {
  table.Field("name", &Motif::name).Field("points", &Motif::points);
  table.Field("stroke", &Motif::stroke).Field("keepsShape", &Motif::keepsShape);
}

void CarPartLibrary::Rim::Describe(FieldTable& table) {
  table.Field("name", &Rim::name)
      .Field("spokes", &Rim::spokes)
      .Field("width", &Rim::width)
      .Field("twist", &Rim::twist);
  table.Field("forked", &Rim::forked)
      .Field("hub", &Rim::hub)
      .Field("lip", &Rim::lip)
      .Field("dish", &Rim::dish);
}

void CarPartLibrary::Describe(FieldTable& table) {
  using T = CarPartLibrary;
  table.Field("parts", &T::parts)
      .Field("liveries", &T::liveries)
      .Field("motifs", &T::motifs)
      .Field("rims", &T::rims);
}

}  // namespace zr
