/*
 * Turns a car design into smooth surfaces: Body and Cabin each map two parameters to a point, with
 * x out to one side, y up and z forwards. For the body, SectionAt works out the measures of the
 * cross-section at z, Outline walks round that section by way of DeckY and SidePoint, and Body
 * rounds the result off towards nose and tail. Cabin spans a wall and a roof between two calls of
 * CabinOutline and takes its lower edge from DeckHeight, so it follows any change to the deck.
 * ArchLimit answers in the parameter that Outline takes, and the two must keep the same numbering.
 */
#include "graphics/car_factory/body_shape.h"

#include <algorithm>

#include "graphics/car_factory/mesh_sheet.h"

namespace zr {

namespace {

constexpr float shoulderHeightShare = 0.75f;  // of its width

// Flat at both ends, so humps join the deck without a crease. The share must lie between 0 and 1.
float Eased(float share) { return share * share * (3 - 2 * share); }
// 1 in the middle and about 0.37 at a distance of one width.
float Bell(float distance, float width) { return std::exp(-distance * distance / (width * width)); }

// The value where it is positive and 0 where not, with a round bend between.
float SoftPositive(float value, float bend) {
  // Both ends of the bend meet their neighbours: at `bend` the quotient is `bend`, at -`bend` it
  // is 0. A value of 0 with a bend of 0.09 gives 0.0225.
  return value >= bend ? value : value <= -bend ? 0 : (value + bend) * (value + bend) / (4 * bend);
}

}  // namespace

BodyShape::BodyShape(const CarDesign& design)
    : _design(design),
      _body(design.body),
      _top(Curve::Smooth(design.body.top)),
      _width(Curve::Smooth(design.body.width)) {}

bool BodyShape::Covers(const CarDesign::Axle& axle) const {
  // The body must reach over more than a fifth of the wheel's width. With outer 0.9 and width 0.25
  // the limit is 0.7; a wheel left outside gets no hump, flare or arch.
  return _width.Evaluate(axle.z) > axle.outer - axle.width * 0.8f;
}

BodyShape::Section BodyShape::SectionAt(float z) const {
  constexpr float humpFall = 0.42f, humpBend = 0.09f, flareLength = 0.62f;
  constexpr float overhangRise = 0.12f;  // of the floor, for each metre beyond an axle
  const float shoulder = _body.corner * shoulderHeightShare;
  Section section{_top.Evaluate(z), _width.Evaluate(z), _body.floor, 0, _body.waist, 0};
  for (const CarDesign::Axle* axle : {&_design.rear, &_design.front}) {
    if (!Covers(*axle)) continue;
    const float way = z - axle->z;
    // The height that clears the arch and the shoulder by 1 cm. It falls off as a parabola, by
    // 0.105 m at half a metre from the axle.
    const float needed = axle->radius + ArchRadius(*axle) + shoulder + 0.01f - humpFall * way * way;
    // Only what the edge of the deck lacks is added, so a body that is high enough stays flat.
    section.hump += SoftPositive(needed - (section.top - _body.crown), humpBend);
    section.width += _body.flare * Bell(way, flareLength);
  }
  // Strongest halfway between the axles. At the axles the exponent is -(3.5 / 2)², whatever the
  // wheelbase, which leaves about 5 % of the waist.
  section.waist *=
      Bell(z - (_design.rear.z + _design.front.z) / 2, (_design.front.z - _design.rear.z) / 3.5f);
  // 0.6 m behind the rear axle the floor is 0.072 m higher, but as far ahead of the front axle
  // only 0.024 m. Between the axles it is level.
  section.floor += overhangRise * std::max({_design.rear.z - z, (z - _design.front.z) / 3, 0.0f});
  // Needs the finished hump, so it comes after the loop.
  section.sideTop = section.top - _body.crown + section.hump - shoulder;
  return section;
}

float BodyShape::DeckY(const Section& section, float x) const {
  const float out = x / section.width;
  return section.top - _body.crown * out * out +
         section.hump * Eased(InverseLerp(0.25f, 0.78f, std::fabs(out)));
}

// `down` runs from 0 below the shoulder to 1 at the floor. The side is widest a little above its middle.
Vec2 BodyShape::SidePoint(const Section& section, float down) const {
  // 1 at the floor, where the whole tuck is taken off, and about -0.54 at the shoulder, where 0.29
  // of it is.
  const float fromWidest = (down - 0.35f) / 0.65f;
  return {section.width - _body.tuck * fromWidest * fromWidest - section.waist * Bell(down - 0.6f, 0.3f),
          LerpUnclamped(section.sideTop, section.floor, down)};
}

Vec2 BodyShape::Outline(const Section& section, float around) const {
  // The parameter runs along the deck from 0 to 1, round the shoulder to 2 and down the side to
  // the floor at 3; at 4 it is in the middle of the underside.
  if (around > 3.5f) return {SidePoint(section, 1).x * (4 - around), section.floor};
  if (around >= 2) return SidePoint(section, around - 2);
  const Vec2 side = SidePoint(section, 0);
  const float deckEnd = side.x - _body.corner;
  if (around <= 1) return {deckEnd * around, DeckY(section, deckEnd * around)};
  const float cornerX = side.x - _body.corner * 0.12f;
  return Bezier<Vec2>({deckEnd, DeckY(section, deckEnd)}, {cornerX, DeckY(section, cornerX)}, side,
                      around - 1);
}

float BodyShape::BevelStart(bool isNose) const {
  return isNose ? _design.Nose() - _body.bevel.y : _design.Tail() + _body.bevel.x;
}

float BodyShape::FaceStart(bool isNose) const {
  // Positions along the body are measured over the curve, so they run past the nose. With the nose
  // at 2.1 and a bevel of 0.2, the bevel starts at 1.9 and the face at 1.9 + 0.314 = 2.214.
  return BevelStart(isNose) + (isNose ? _body.bevel.y : -_body.bevel.x) * pi / 2;
}

// 1. The section at z is drawn in round the bevel, and shrinks to its middle over the end face.
// 2. Towards each end the middle is pushed out by the bow, and the lower edge by the rake.
Vec3 BodyShape::Body(float along, float around) const {
  const bool isNose = along > 0;
  const float outwards = isNose ? 1 : -1, end = isNose ? _design.Nose() : _design.Tail();
  const auto ofEnd = [isNose](Vec2 pair) { return isNose ? pair.y : pair.x; };
  const float bevel = ofEnd(_body.bevel), beyond = std::max((along - BevelStart(isNose)) * outwards, 0.0f);
  // Halfway round a bevel of 0.2 the angle is 45 degrees and the inset 0.2 * (1 - 0.707) = 0.059.
  const float angle = std::min(beyond / bevel, pi / 2), inset = bevel * (1 - std::cos(angle));
  const float z = beyond > 0 ? BevelStart(isNose) + outwards * bevel * std::sin(angle) : along;
  // Falls from 1 to 0 over one unit beyond FaceStart, where the face closes in a single point.
  const float face = 1 - std::max(beyond - bevel * pi / 2, 0.0f);

  const Section section = SectionAt(z);
  const float middle = (section.top + section.floor) / 2, half = section.top - middle;
  Vec2 point = Outline(section, around);
  point.x *= (1 - inset / section.width) * face;
  // The height is drawn in less than the width, and the bevel alone never takes it below 0.3.
  point.y = middle + (point.y - middle) * std::max(1 - 0.6f * inset / half, 0.3f) * face;

  const CarDesign::Axle& axle = isNose ? _design.front : _design.rear;
  const float nearEnd = InverseLerp(end - outwards, end, z), out = point.x / section.width;
  const float overhang = InverseLerp(axle.z + outwards * axle.radius, end, z);
  // The bow is full in the middle and 0 at the sides. The rake changes sign at half height, so
  // what lies above is drawn back.
  const float push = ofEnd(_body.bow) * nearEnd * nearEnd * (1 - out * out) +
                     ofEnd(_body.rake) * overhang * overhang * (middle - point.y);
  return {point.x, point.y, z + outwards * push};
}

float BodyShape::ArchLimit(float along) const {
  for (const CarDesign::Axle* axle : {&_design.rear, &_design.front}) {
    const float way = along - axle->z, radius = ArchRadius(*axle);
    // The tolerance lets in points on the rim of the arch that rounding has put just outside; the
    // root below is then kept from a negative number.
    if (std::fabs(way) > radius + 1e-4f || !Covers(*axle)) continue;
    const Section section = SectionAt(along);
    // The hub is as high as the wheel's radius. With radius 0.34, arch 0.4 and 0.24 m from the
    // axle, the rim is at 0.34 + 0.32 = 0.66, and its share of the side is added to 2.
    return 2 + InverseLerp(section.sideTop, section.floor,
                           axle->radius + std::sqrt(std::max(radius * radius - way * way, 0.0f)));
  }
  return 3;
}

float BodyShape::DeckHeight(float x, float z) const { return DeckY(SectionAt(z), x); }

float BodyShape::SideX(float z, float y) const {
  const Section section = SectionAt(z);
  // SidePoint's height is linear in its parameter, so the height can be turned straight back into
  // it.
  return SidePoint(section, InverseLerp(section.sideTop, section.floor, y)).x;
}

Vec3 BodyShape::CabinOutline(float around, Vec2 ends, float width) const {
  const CarDesign::Cabin& cabin = _design.cabin;
  // At most 0.45 of the length for each corner, so a tenth is left as a straight side even on a
  // short cabin.
  const float length = ends.y - ends.x, radius = std::min({cabin.corner, width * 0.9f, length * 0.45f});
  const Vec2 points[] = {{0, ends.y},
                         {width - radius, ends.y},
                         {width, ends.y - radius},
                         {width, ends.x + radius},
                         {width - radius, ends.x},
                         {0, ends.x}};
  const Vec2 flat = around > 1 && around < 2   ? Bezier(points[1], Vec2{width, ends.y}, points[2], around - 1)
                    : around > 3 && around < 4 ? Bezier(points[3], Vec2{width, ends.x}, points[4], around - 3)
                                               : AlongPoints(points, around);
  // `forward` is 1 at the front and -1 at the back, so the bow draws both outer ends towards the
  // middle and leaves the centre line alone. The height stays 0 for the caller to set.
  const float out = flat.x / width, forward = (flat.y - ends.x) / length * 2 - 1;
  return {flat.x, 0, flat.y - std::min(cabin.bow, length / 4) * out * out * forward};
}

Vec3 BodyShape::Cabin(float around, float up) const {
  constexpr float sunk = 0.03f, belly = 0.03f, roofCrown = 0.045f;  // metres
  const CarDesign::Cabin& cabin = _design.cabin;
  Vec3 base = CabinOutline(around, cabin.base, cabin.width.x);
  // Sunk a little into the deck, so no gap shows where they meet.
  base.y = DeckHeight(base.x, base.z) - sunk;
  const Vec3 edge = CabinOutline(around, cabin.roof, cabin.width.y),
             middle{0, 0, (cabin.roof.x + cabin.roof.y) / 2};
  const auto roof = [&](float out) {
    Vec3 point = LerpUnclamped(middle, edge, out);
    point.y = Lerp(cabin.height.x, cabin.height.y, InverseLerp(cabin.roof.x, cabin.roof.y, point.z)) -
              roofCrown * out * out;
    return point;
  };
  const auto wall = [&](float share) {
    // The bulge is 0 at both ends and greatest halfway. There 0.7 outwards and 0.7 upwards add up
    // to nearly the full belly of 0.03 m.
    return LerpUnclamped(base, roof(1), share) +
           (Normalized(edge - middle) + Vec3::Up()) * (belly * 4 * share * (1 - share) * 0.7f);
  };
  // The wall stops short of the roof's edge and the roof begins inside it. The curve between
  // starts and ends on exactly these points, so the pieces meet at 1 and 2; at 3 the roof closes
  // in its middle.
  const float wallEnd = 1 - cabin.fillet, roofEnd = 1 - cabin.fillet * 0.8f;
  return up <= 1  ? wall(up * wallEnd)
         : up < 2 ? Bezier(wall(wallEnd), roof(1), roof(roofEnd), up - 1)
                  : roof(roofEnd * (3 - up));
}

}  // namespace zr
