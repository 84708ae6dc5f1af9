#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/content/resources.h"

namespace zr {

// What a piece of a car is made of. The first three are the colours of a skin, and those from Lamp on are glass.
enum class CarSurface {
  Paint,
  Accent,
  Stripe,
  Trim,
  Dark,
  Chrome,
  Steel,
  White,
  Seat,
  Lamp,
  Tail,
  Amber,
  Neon,
  Blue,
  Screen
};
inline bool IsGlass(CarSurface surface) { return surface >= CarSurface::Lamp; }

// One line of a design or of the library, such as "round_lamp Front 0.6 0.7 size 0.25 0.25 in Amber". It places a part
// on a car, a piece in a part, or a mark in a livery. content/cars/README.md explains the words.
struct CarPart {
  // From where it is put onto the body. Its axes are then across, along and out of that view.
  enum class View { Front, Rear, Side, Top, At };

  std::string name;
  View view = View::At;
  Vec3 at, size = Vec3::One();
  Vec3 turn;        // degrees about its third, first and second axis
  float round = 0;  // 0..1: of its corners
  std::optional<CarSurface> surface;
  int times = 1;
  Vec3 step;            // from one to the next
  bool pair = false;    // a piece that has a mirror image within its part
  bool single = false;  // a part that has none on the other side of the car

  static std::optional<CarPart> Parse(std::string_view line);
  std::vector<CarPart> Repeated() const;
};

// What all cars are put together from: content/cars/parts/library.json.
struct CarPartLibrary : Asset {
  struct Group {
    std::string name;
    std::vector<CarPart> lines;

    static void Describe(FieldTable& table);
  };

  // An outline in a square from -50 to 50.
  struct Motif {
    std::string name;
    std::vector<float> points;  // x and y in turn
    float stroke = 0;           // the width of a line through the points; 0 fills them
    bool keepsShape = false;    // it is neither stretched nor mirrored

    static void Describe(FieldTable& table);
  };

  // Lengths are shares of the rim's radius.
  struct Rim {
    std::string name;
    int spokes = 5;
    Vec2 width{0.3f, 0.2f};  // of a spoke, at the hub and at the lip
    float twist = 0;         // degrees by which a spoke ends beside its root
    bool forked = false;     // a second spoke twists the other way
    float hub = 0.25f, lip = 0.1f;
    float dish = 0.1f;  // how deep the hub lies

    static void Describe(FieldTable& table);
  };

  std::vector<Group> parts, liveries;
  std::vector<Motif> motifs;
  std::vector<Rim> rims;

  static const CarPartLibrary& Instance();

  // Null when there is none of that name.
  template <class Entry>
  static const Entry* Find(const std::vector<Entry>& entries, std::string_view name) {
    for (const Entry& entry : entries)
      if (entry.name == name) return &entry;
    return nullptr;
  }

  static void Describe(FieldTable& table);
};

}  // namespace zr
