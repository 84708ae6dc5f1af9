#pragma once

#include "graphics/car_factory/car_design.h"
#include "platform/maths/curve.h"

namespace zr {

// The right half of a design's body and cabin, as smooth surfaces.
class BodyShape {
 public:
  explicit BodyShape(const CarDesign& design);

  // `along` is z between the bevels, and goes on round each bevel and over its end face. `around` runs over the deck from
  // 0 to 1, round the shoulder to 2, and down the side to 3; 4 is the middle of the floor.
  Vec3 Body(float along, float around) const;
  float BevelStart(bool isNose) const;
  float FaceStart(bool isNose) const;  // the face's middle lies 1 further out
  float ArchLimit(float along) const;  // `around` at which the side ends
  bool Covers(const CarDesign::Axle& axle) const;
  static float ArchRadius(const CarDesign::Axle& axle) { return axle.radius + archGap; }
  float DeckHeight(float x, float z) const;
  float SideX(float z, float y) const;

  // `around` runs over the windscreen from 0 to 1, round a corner to 2, along the side to 3, round a corner to 4 and
  // over the rear to 5. `up` runs up the glass from 0 to 1, round the roof's edge to 2, and to the roof's middle at 3.
  Vec3 Cabin(float around, float up) const;

 private:
  static constexpr float archGap = 0.045f;  // metres round a tyre

  // The cut across the body at one z.
  struct Section {
    float top, width, floor;
    float hump;   // how far the edge is raised over a wheel
    float waist;  // depth of the hollow
    float sideTop;
  };

  Section SectionAt(float z) const;
  float DeckY(const Section& section, float x) const;
  Vec2 SidePoint(const Section& section, float down) const;
  Vec2 Outline(const Section& section, float around) const;
  Vec3 CabinOutline(float around, Vec2 ends, float width) const;

  const CarDesign& _design;
  const CarDesign::Body& _body;
  Curve _top, _width;
};

}  // namespace zr
