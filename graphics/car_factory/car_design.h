#pragma once

#include <array>

#include "graphics/car_factory/car_part.h"
#include "graphics/car_look/paint/car_looks.h"
#include "schema/enumerations/common.h"

namespace zr {

// One model, as its file in content/cars/models/ describes it. Lengths are metres in the car's frame, with the ground at
// y = 0 and the nose towards +z. A pair of numbers is for the tail first, then for the nose.
struct CarDesign : Asset {
  struct Axle {
    float z = 0;
    float outer = 1;  // x of the tyres' outer walls
    float radius = 0.4f, width = 0.34f;

    Vec3 RightWheel() const { return {outer - width / 2, radius, z}; }
    static void Describe(FieldTable& table);
  };

  // It swells over the wheels by itself, and gets arches where it is wide enough to cover them.
  struct Body {
    std::vector<Vec2> top;    // z and y along its middle, from the tail to the nose
    std::vector<Vec2> width;  // z and half the width
    float floor = 0.2f;
    float crown = 0.06f;      // how much lower the edges are than the middle
    float corner = 0.12f;     // radius of the shoulders
    float tuck = 0.07f;       // how far the sides draw in at the floor
    float flare = 0.05f;      // how far they swell at the wheels
    float waist = 0.04f;      // how deep the hollow in the doors is
    Vec2 bevel{0.08f, 0.1f};  // radius round the end faces
    Vec2 bow{0.1f, 0.2f};     // how far their middles stand out
    Vec2 rake;                // how far their lower edges stand out, for each metre of height
    CarSurface arches = CarSurface::Paint;

    static void Describe(FieldTable& table);
  };

  struct Cabin {
    Vec2 base, roof;           // z of their ends
    Vec2 height;               // of the roof
    Vec2 width{0.76f, 0.58f};  // half: at the base and at the roof
    float corner = 0.09f;      // seen from above; the pillars are the corners
    float fillet = 0.22f;      // share of the height that curves into the roof
    float bow = 0.16f;         // how far the corners lie behind the middle of the screens
    float panel =
        0.12f;       // share of the sides, from the rear, that has no glass; from 0.4 on the rear has none
    float post = 0;  // where a further pillar stands, as such a share
    bool canopy = false;  // all of glass, over one seat
    CarSurface paint = CarSurface::Paint;

    static void Describe(FieldTable& table);
  };

  struct Skin {
    schema::CarBaseId baseId = schema::CarBaseId::None;
    std::array<Color, 3> colors;     // Paint, Accent and Stripe; neon has the last
    std::vector<Color> otherPaints;  // for bots and traffic, so that two of the same car differ
    ClearCoatType finish = ClearCoatType::GLOSS;
    std::vector<std::string> livery;   // names in the library, painted in this order
    std::vector<CarDecalDesc> decals;  // on both sides
    std::string rim;                   // empty: the model's
    Color rimColor{0.85f, 0.87f, 0.9f, 1};
    Color tint{0.03f, 0.07f, 0.13f, 0.72f};  // of the windows

    static void Describe(FieldTable& table);
  };

  std::string chassis;      // the template in content/cars/chassis/ that drives it
  bool hasOwnSize = false;  // it collides as large as it looks; racers all have the size of the chassis
  Axle rear, front;
  std::string rim = WheelPaintDesc::stockRimId;
  float rimShare = 0.7f;  // of the tyre's radius
  bool offRoad = false;   // the tyres have lugs
  Body body;
  Cabin cabin;
  std::vector<CarPart> parts;
  std::vector<Vec3> exhausts;  // where nitro burns; one beside the middle has a mirror image
  std::vector<Skin> skins;

  static std::shared_ptr<const CarDesign> Find(std::string_view model);  // null when there is none
  static std::vector<std::string> Models();

  float Tail() const { return body.top.front().x; }
  float Nose() const { return body.top.back().x; }
  Bounds BodyBounds() const;                            // without building it
  const Skin* FindSkin(std::string_view baseId) const;  // whatever the case

  static void Describe(FieldTable& table);
};

}  // namespace zr
