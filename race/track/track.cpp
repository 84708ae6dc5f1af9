/*
 * Reads a track from JSON and turns it into the lanes and crossroads that cars follow. Load gets
 * the track through the loader registered here, which refuses a file with unreadable fields;
 * OnRestored has streets laid out as segments. BuildSegments then checks how segments join,
 * samples a smooth middle line for each, checks its shape and lays a lane on either side.
 * BuildCrossRoads gathers segment ends that share a spot and writes the rules for going from one
 * segment to the next. It relies on the checks of BuildSegments, so that one has to succeed first.
 */
#include "race/track/track.h"

#include <algorithm>
#include <cmath>

#include "platform/content/field_io.h"
#include "platform/core/format.h"
#include "platform/drawing/meshes/mesh.h"
#include "race/track/streets/street_layout.h"

namespace zr {

template struct Registered<Track>;

namespace {

// Metres, degrees, shares and counts alike. What is far beyond it would fill the memory before anything else is refused.
constexpr double greatestNumber = 5000;

// Walks the whole tree and carries the path along, so that a message can name a place like
// Track.segments[2].points[0].width. The sign doesn't matter: -5001 is refused as 5001 is.
void CheckNumbers(const Json& value, const std::string& place) {
  const bool isEndless = value.AsText() == "Infinity" || value.AsText() == "-Infinity";
  if (isEndless || std::fabs(value.AsNumber()) > greatestNumber)
    throw std::runtime_error(Format("{0} is {1}: {2:0} is the most", place, value.Write(), greatestNumber));
  for (size_t i = 0; i < value.Items().size(); ++i) CheckNumbers(value[i], Format("{0}[{1}]", place, i));
  for (const auto& [name, member] : value.Members()) CheckNumbers(member, Format("{0}.{1}", place, name));
}

// Other settings go on with the default of a field that can't be read. A track with such a field would be another one, so
// it isn't driven at all.
std::shared_ptr<Asset> ReadTrack(std::string_view text) {
  const Json file = Json::Parse(text);
  if (!file["Track"].IsObject()) throw std::runtime_error("there is no \"Track\" in braces");
  // Has to come before the reader fills the track, since a huge count would already take effect
  // there.
  CheckNumbers(file["Track"], "Track");
  auto track = std::make_shared<Track>();
  FieldReader reader("Track");
  reader.Read(file["Track"], *track);
  if (reader.Errors() > 0) throw std::runtime_error(Format("mistakes in fields: {0}", reader.Errors()));
  return track;
}

// The value isn't what counts: initialising it registers the loader when the program starts.
const bool readsTracks = Resources::AddLoader<Track>(".json", &ReadTrack);

}  // namespace

// The strings here and in the other tables are the keys in the files. A member can be renamed
// freely, but a changed string no longer matches existing tracks.
void Track::Point::Describe(FieldTable& table) {
  table.Field("position", &Point::position);
  table.Field("width", &Point::width);
  table.Field("bank", &Point::bank);
}

void Track::Segment::Describe(FieldTable& table) {
  table.Field("name", &Segment::name);
  table.Field("surface", &Segment::surface);
  table.Field("wall", &Segment::wall).Field("style", &Segment::style);
  table.Field("points", &Segment::points);
  table.Field("next", &Segment::next);
  table.Field("isImpassable", &Segment::isImpassable).Field("mapForward", &Segment::mapForward);
}

void Track::Street::Describe(FieldTable& table) {
  table.Field("name", &Street::name).Field("to", &Street::to).Field("radius", &Street::radius);
  table.Field("width", &Street::width).Field("bank", &Street::bank).Field("crest", &Street::crest);
  table.Field("shortCut", &Street::shortCut).Field("jump", &Street::jump).Field("trick", &Street::trick);
  table.Field("surface", &Street::surface).Field("shortCutSurface", &Street::shortCutSurface);
  table.Field("wall", &Street::wall).Field("style", &Street::style);
}

void Track::Landmark::Describe(FieldTable& table) {
  table.Field("mesh", &Landmark::mesh).Field("position", &Landmark::position).Field("yaw", &Landmark::yaw);
  table.Field("scale", &Landmark::scale).Field("clearing", &Landmark::clearing);
}

std::shared_ptr<Track> Track::Load(const std::string& path) {
  // The path goes without "content/" and ".json", as the message below adds both.
  if (auto track = Resources::Load<Track>(path)) return track;
  throw TrackError("content/" + path + ".json can't be read");  // the log tells why
}

// A track without a path, such as one built in memory, gets the bare message.
void Track::Refuse(std::string_view mistake) const {
  throw TrackError(path.empty() ? std::string(mistake) : Format("content/{0}.json: {1}", path, mistake));
}

void Track::OnRestored() {
  if (!streets.empty()) LayOutStreets(*this);
}

void Track::Ramp::Describe(FieldTable& table) {
  table.Field("segment", &Ramp::segment);
  table.Field("distance", &Ramp::distance);
  table.Field("side", &Ramp::side);
  table.Field("width", &Ramp::width);
  table.Field("length", &Ramp::length);
  table.Field("height", &Ramp::height);
  table.Field("launchAngle", &Ramp::launchAngle);
  table.Field("gravity", &Ramp::gravity);
  table.Field("trick", &Ramp::trick);
}

void Track::Object::Describe(FieldTable& table) {
  table.Field("group", &Object::group).Field("template", &Object::templatePath);
  table.Field("segment", &Object::segment).Field("distance", &Object::distance).Field("side", &Object::side);
  table.Field("count", &Object::count).Field("spacing", &Object::spacing);
}

void Track::Describe(FieldTable& table) {
  table.Field("streets", &Track::streets);
  table.Field("landmarks", &Track::landmarks).Field("waters", &Track::waters);
  table.Field("segments", &Track::segments);
  table.Field("ramps", &Track::ramps);
  table.Field("objects", &Track::objects);
  table.Field("startSegment", &Track::startSegment);
  table.Field("startDistance", &Track::startDistance);
  table.Field("finishSegment", &Track::finishSegment);
  table.Field("finishDistance", &Track::finishDistance);
  table.Field("gridSize", &Track::gridSize);
  table.Field("junctionRange", &Track::junctionRange);
}

namespace {

constexpr float sameSpot = 0.1f;  // metres that the ends of joined segments may lie apart

template <class... Values>
[[noreturn]] void Refuse(const Track& track, std::string_view pattern, const Values&... values) {
  track.Refuse(Format(pattern, values...));
}

// What changes along the road, so that all of it follows the same curve.
struct Knot {
  Vec3 middle;
  float width = 0, bank = 0;

  Knot() = default;
  Knot(const Vec3& middle, float width, float bank) : middle(middle), width(width), bank(bank) {}
  // Not explicit on purpose: sums of knots take points directly, and a vector of knots is made
  // from a range of points.
  Knot(const Track::Point& point) : Knot(point.position, point.width, point.bank) {}
  Knot operator+(const Knot& o) const { return {middle + o.middle, width + o.width, bank + o.bank}; }
  Knot operator-(const Knot& o) const { return *this + o * -1; }
  Knot operator*(float f) const { return {middle * f, width * f, bank * f}; }
};

// Change per metre at a knot between its neighbours: that of the parabola through the three.
Knot Slope(const Knot& before, const Knot& here, const Knot& behind) {
  // The slope on the nearer side weighs more. With heights 0, 1, 1 at gaps of 10 m and 30 m it is
  // (1 * 3 + 0) / 40 = 0.075 per metre. Neither gap may be zero.
  const float in = Distance(before.middle, here.middle), out = Distance(here.middle, behind.middle);
  return ((here - before) * (out / in) + (behind - here) * (in / out)) * (1 / (in + out));
}

const Track::Segment* FindSegment(const Track& track, const std::string& name) {
  const auto found = std::ranges::find(track.segments, name, &Track::Segment::name);
  return found == track.segments.end() ? nullptr : &*found;
}

// Later steps count on what passes here and don't test it again: they read the second and the last
// but one point, take the first of `next` and divide by distances between points.
void CheckJoins(const Track& track) {
  if (track.segments.empty()) Refuse(track, "The track has no segments");
  if (track.segments.size() > Track::mostSegments)
    Refuse(track, "The track has {0} segments, {1} are the most", track.segments.size(), Track::mostSegments);
  for (const Track::Segment& segment : track.segments) {
    // The search returns the first segment of a name, so a second one with that name finds an
    // address other than its own.
    if (segment.name.empty() || FindSegment(track, segment.name) != &segment)
      Refuse(track, "Segment '{0}': every segment needs a name of its own", segment.name);
    if (segment.points.size() < 2) Refuse(track, "Segment '{0}' has fewer than two points", segment.name);
    // Lanes keep 1.5 m from each wall, so at 3 m both would fall on the same line.
    if (std::ranges::min(segment.points, {}, &Track::Point::width).width <= 2 * Track::laneInset)
      Refuse(track, "Segment '{0}' has no room for a lane", segment.name);
    for (size_t i = 0; i + 1 < segment.points.size(); ++i)
      if (Distance(segment.points[i].position, segment.points[i + 1].position) < 1)
        Refuse(track, "Segment '{0}': points {1} and {2} are less than 1 m apart", segment.name, i + 1,
               i + 2);
  }
  // A second pass, because a segment may lead to one further down the list, whose points must have
  // been checked before its front is read.
  for (const Track::Segment& segment : track.segments) {
    if (segment.next.empty())
      Refuse(track, "Segment '{0}' leads nowhere: the loop doesn't close", segment.name);
    for (const std::string& name : segment.next) {
      const Track::Segment* next = FindSegment(track, name);
      if (!next)
        Refuse(track, "Segment '{0}' leads to '{1}', which the track doesn't have", segment.name, name);
      const Track::Point &end = segment.points.back(), &start = next->points.front();
      const float gap = Distance(end.position, start.position);
      if (gap > sameSpot)
        Refuse(track, "Segment '{0}' ends {1:0.0} m away from the start of '{2}'", segment.name, gap, name);
      // Bank is metres per metre, so its tolerance is much smaller: 0.001 across 14 m makes a step
      // of 1.4 cm.
      if (std::fabs(end.width - start.width) > sameSpot || std::fabs(end.bank - start.bank) > 0.001f)
        Refuse(track, "Segment '{0}' ends with another width or bank than '{1}' starts with", segment.name,
               name);
    }
  }
  // Together with the check of `next` this gives each joint at least one segment that ends there
  // and one that starts there, which JointSlope needs for its means.
  for (const Track::Segment& segment : track.segments)
    if (std::ranges::none_of(track.segments, [&](const Track::Segment& other) {
          return std::ranges::find(other.next, segment.name) != other.next.end();
        }))
      Refuse(track, "No segment leads to '{0}': the loop doesn't close", segment.name);
}

// All segments that meet at a joint share its slope, so that branches leave in one direction and part from there.
Knot JointSlope(const Track& track, const Track::Point& joint) {
  // Sums the neighbouring points on both sides of the joint, then takes the mean of each side.
  // Branches that part evenly to the left and right thus give a slope straight ahead.
  Knot before, behind;
  float ends = 0, starts = 0;
  for (const Track::Segment& segment : track.segments) {
    if (Distance(segment.points.back().position, joint.position) <= sameSpot) {
      before = before + segment.points[segment.points.size() - 2];
      ++ends;
    }
    if (Distance(segment.points.front().position, joint.position) <= sameSpot) {
      behind = behind + segment.points[1];
      ++starts;
    }
  }
  Knot slope = Slope(before * (1 / ends), joint, behind * (1 / starts));
  // Behind a 14 m road that forks into two of 7 m the mean width is 7 m, and the road would start
  // to narrow before the fork. EndKnot shares out the width instead.
  slope.width = 0;
  return slope;
}

// Level even where the road climbs, because the product with Up has no height. For a road towards
// +z it gives +x.
Vec3 RightOf(const Knot& slope) { return Normalized(Cross(Vec3::Up(), slope.middle)); }

// An end of a segment. Where several branches start or end together they lie side by side, and share the road's width as
// their own widths are at their next points.
Knot EndKnot(const Track& track, const Track::Segment& segment, Side side, const Knot& slope) {
  // Side::Left stands for the start of a segment and Side::Right for its end, here as in the ends
  // of a crossroad.
  auto end = [&](const Track::Segment& branch) -> const Track::Point& {
    return side == Side::Left ? branch.points.front() : branch.points.back();
  };
  auto next = [&](const Track::Segment& branch) -> const Track::Point& {
    return side == Side::Left ? branch.points[1] : branch.points[branch.points.size() - 2];
  };
  const Track::Point& joint = end(segment);
  const Vec3 right = RightOf(slope);
  // Metres to the right of the joint at which a branch's next point lies; this alone decides the
  // order of the branches.
  auto sideOf = [&](const Track::Segment& branch) {
    return Dot(next(branch).position - joint.position, right);
  };
  float branches = 0, fartherLeft = 0, widths = 0, widthsToTheLeft = 0;
  for (const Track::Segment& other : track.segments) {
    if (Distance(end(other).position, joint.position) > sameSpot) continue;
    const bool isLeft = sideOf(other) < sideOf(segment);
    ++branches;
    widths += next(other).width;
    fartherLeft += isLeft;
    if (isLeft) widthsToTheLeft += next(other).width;
  }
  // The count includes the segment itself, so 1 means that nothing shares the joint and the full
  // width remains.
  if (branches == 1) return joint;
  // With a joint 15.9 m wide and next widths of 10 and 5, one nose of 0.9 m leaves 15 m, so the
  // scale is 1.
  const float scale = (joint.width - (branches - 1) * Track::noseWidth) / widths;
  const float width = next(segment).width * scale;
  // In that example the right branch has its middle at 10 + 0.9 + 2.5 = 13.4 m from the left wall,
  // which is 5.45 m right of the joint's middle.
  const float fromLeft = widthsToTheLeft * scale + fartherLeft * Track::noseWidth + width / 2;
  const Vec3 across = Normalized(right + Vec3::Up() * joint.bank);
  return {joint.position + across * (fromLeft - joint.width / 2), width, joint.bank};
}

// A place on the road's middle line with what the lanes need.
struct Section {
  Vec3 middle;
  Vec3 across;  // to the right, along the banked surface
  float width;
};

// Runs a cubic Hermite curve through the knots, so that position, width and bank change smoothly
// together. Neighbouring pieces share the slope at their knot, which keeps kinks out of the road.
std::vector<Section> SampleMiddle(const Track& track, const Track::Segment& segment) {
  constexpr float spacing = 0.25f;  // metres; the lanes are resampled from it
  std::vector<Knot> knots(segment.points.begin(), segment.points.end());
  std::vector<Knot> slopes(knots.size());  // change per metre
  slopes.front() = JointSlope(track, segment.points.front());
  slopes.back() = JointSlope(track, segment.points.back());
  knots.front() = EndKnot(track, segment, Side::Left, slopes.front());
  knots.back() = EndKnot(track, segment, Side::Right, slopes.back());
  // Comes after the ends have been moved to their place beside other branches, as the slopes next
  // to them depend on it.
  for (size_t i = 1; i + 1 < knots.size(); ++i) slopes[i] = Slope(knots[i - 1], knots[i], knots[i + 1]);

  std::vector<Section> sections;
  for (size_t i = 0; i + 1 < knots.size(); ++i) {
    const Knot &from = knots[i], &to = knots[i + 1];
    const float length = Distance(from.middle, to.middle);
    // The curve's parameter runs from 0 to 1 over a piece, so change per metre becomes change per
    // piece.
    const Knot out = slopes[i] * length, in = slopes[i + 1] * length;
    // The extra step makes sure there is at least one: 10 m gives 41 steps, each a little under
    // 0.25 m.
    const int steps = ToInt(length / spacing) + 1;
    // A later piece skips its step 0, which is the last section of the piece before. Doubled, it
    // would leave two sections with no distance between them.
    for (int step = i == 0 ? 0 : 1; step <= steps; ++step) {
      const float t = static_cast<float>(step) / static_cast<float>(steps), t2 = t * t, t3 = t2 * t;
      const Knot here =
          from * (2 * t3 - 3 * t2 + 1) + out * (t3 - 2 * t2 + t) + to * (3 * t2 - 2 * t3) + in * (t3 - t2);
      // The derivative of the line above. Only its direction is used, so it needn't be scaled back
      // to metres.
      const Knot change = (to - from) * (6 * t - 6 * t2) + out * (3 * t2 - 4 * t + 1) + in * (3 * t2 - 2 * t);
      sections.push_back({here.middle, Normalized(RightOf(change) + Vec3::Up() * here.bank), here.width});
    }
  }
  return sections;
}

void CheckShape(const Track& track, const Track::Segment& segment, const std::vector<Section>& sections) {
  float length = 0, turned = 0, leftmost = 0, rightmost = 0;
  for (size_t i = 1; i < sections.size(); ++i) {
    const Section &last = sections[i - 1], &here = sections[i];
    const float step = Distance(last.middle, here.middle);
    // In degrees. On a road 16 m wide a step of 0.25 m may turn by 0.25 / 8 radians, about 1.8
    // degrees, before the check below refuses it: the radius can't be less than half the width.
    const float turn = SignedAngle(last.across, here.across, Vec3::Up());
    length += step;
    turned += turn;
    leftmost = std::min(leftmost, turned);
    rightmost = std::max(rightmost, turned);
    const Vec3 way = here.middle - last.middle;
    // Compares the rise with the level distance: 0.2 m up over 0.15 m is refused, and so is the
    // same going down.
    if (std::fabs(way.y) > Length(Vec2{way.x, way.z}))
      Refuse(track, "Segment '{0}' is steeper than 45 degrees, {1:0} m from its start", segment.name, length);
    // The lane at the inner wall would run backwards.
    if (std::fabs(turn) * radiansPerDegree * here.width / 2 > step)
      Refuse(track, "Segment '{0}' bends more tightly than its width allows, {1:0} m from its start",
             segment.name, length);
  }
  // The range counts, not the sum. 100 degrees right and 100 back left span 100 and pass, though
  // 100 right and 200 left end at -100 and span 200.
  if (rightmost - leftmost >= 180)
    Refuse(track, "Segment '{0}' bends by {1:0} degrees: it has to stay below half a turn", segment.name,
           rightmost - leftmost);
  if (length <= Track::shortestSegment)
    Refuse(track, "Segment '{0}' is {1:0} m long: it has to be longer than {2:0} m", segment.name, length,
           Track::shortestSegment);
}

// A line beside the middle, `side` times half the way between the lanes, as points at equal distances.
SplineCurve BuildLane(const std::vector<Section>& sections, float side) {
  std::vector<Vec3> line;
  std::vector<float> along{0};  // metres from the start
  for (const Section& section : sections) {
    // With a side of -1 or 1 and a width of 14 m the lane lies 7 - 1.5 = 5.5 m left or right of
    // the middle, and leans with the bank.
    line.push_back(section.middle + section.across * (side * (section.width / 2 - Track::laneInset)));
    if (line.size() > 1) along.push_back(along.back() + Distance(line[line.size() - 2], line.back()));
  }
  std::vector<Quat> rotations;
  for (size_t i = 0; i < line.size(); ++i) {
    // Direction from the point before to the point behind; at both ends the point itself stands in
    // for the missing neighbour.
    const Vec3 forward = line[std::min(i + 1, line.size() - 1)] - line[i > 0 ? i - 1 : 0];
    // The product of forward and across points up from the banked surface, so the rotation leans
    // with the road.
    rotations.push_back(Quat::LookAlong(forward, Cross(forward, sections[i].across)));
  }

  const float length = along.back();
  // Rounded to a whole number, so that the pieces come out equally long and the last point falls
  // on the lane's end. Each lane does this with its own length, as the outer one in a bend is
  // longer.
  const int pieces = RoundToInt(length / SplineCurve::targetSegmentLength);
  std::vector<CurvePoint> points;
  points.reserve(pieces + 1);
  // Only moves forward, since the distances grow, so one walk along the line is enough. It stops
  // at the last but one point, which keeps i + 1 valid.
  size_t i = 0;
  for (int piece = 0; piece <= pieces; ++piece) {
    const float distance = length * static_cast<float>(piece) / static_cast<float>(pieces);
    while (i + 2 < along.size() && along[i + 1] < distance) ++i;
    const float share = InverseLerp(along[i], along[i + 1], distance);
    points.emplace_back(Lerp(line[i], line[i + 1], share), Lerp(rotations[i], rotations[i + 1], share));
  }
  return SplineCurve(std::move(points), length);
}

}  // namespace

// Results keep the order of `segments`. The first mistake throws, so a caller never gets part of a
// road.
std::vector<RoadSegment> Track::BuildSegments() const {
  CheckJoins(*this);
  std::vector<RoadSegment> built;
  for (const Segment& segment : segments) {
    const std::vector<Section> sections = SampleMiddle(*this, segment);
    CheckShape(*this, segment, sections);
    RoadSegment& road = built.emplace_back();
    road.name = segment.name;
    road.isImpassable = segment.isImpassable;
    road.mapForward = segment.mapForward;
    // Left lane first, then right.
    road.fastSplines = {BuildLane(sections, -1), BuildLane(sections, 1)};
  }
  return built;
}

std::vector<CrossRoad> Track::BuildCrossRoads() const {
  std::vector<CrossRoad> built;
  for (const Segment& segment : segments) {
    for (Side side : {Side::Left, Side::Right}) {
      const Vec3& end = (side == Side::Left ? segment.points.front() : segment.points.back()).position;
      // Ends within 0.1 m count as one joint, which keeps the position of the first end found.
      auto joint = std::ranges::find_if(
          built, [&](const CrossRoad& crossRoad) { return Distance(crossRoad.position, end) <= sameSpot; });
      if (joint == built.end()) {
        // Growing the vector can move its elements, so the iterator is taken anew.
        joint = built.emplace(built.end());
        joint->position = end;
        joint->entryCrossRadius = joint->exitCrossRadius = junctionRange;
      }
      joint->name += (joint->name.empty() ? "" : " + ") + segment.name;
      joint->ends.push_back({segment.name, side});
    }
  }
  // Cars drive on by `next`; traces also run back the same way.
  for (CrossRoad& crossRoad : built) {
    for (const Segment& from : segments) {
      for (const std::string& to : from.next) {
        // A link belongs to the crossroad at which its `from` segment ends; CheckJoins has made
        // sure that `to` starts there.
        const bool meetsHere = std::ranges::any_of(crossRoad.ends, [&](const CrossRoad::End& end) {
          return end.segment == from.name && end.side == Side::Right;
        });
        if (!meetsHere) continue;
        const bool isDefault = to == from.next.front();
        // The way back has one default per segment, the first that leads to it. If a leads to b
        // and c, and d to b, then b goes back to a by default and to d by a link, while c goes
        // back to a by default.
        const bool isBackSet = std::ranges::any_of(
            crossRoad.rules, [&](const RoadSelectionRuleEntry& rule) { return rule.segmentFrom == to; });
        crossRoad.rules.push_back(
            {from.name, to, isDefault ? RoadSelectionRule::Default : RoadSelectionRule::Link});
        crossRoad.rules.push_back(
            {to, from.name, isBackSet ? RoadSelectionRule::Link : RoadSelectionRule::Default});
      }
    }
  }
  return built;
}

}  // namespace zr
