#include "race/track/streets/street_layout.h"

#include <algorithm>
#include <cmath>

#include "platform/core/format.h"
#include "race/track/spline_curve.h"
#include "race/track/streets/street_furnishing.h"
#include "race/track/track.h"

namespace zr {
namespace {

constexpr float pointSpacing = 20;                           // metres along a straight
constexpr float pointAngle = 12;                             // degrees along a bend
constexpr float cutWidth = 10;                               // metres
constexpr float forkWidening = cutWidth + Track::noseWidth;  // metres, on the inner side

float Eased(float share) {
  share = Clamp01(share);
  return share * share * (3 - 2 * share);
}

Vec3 LevelDirection(const Vec3& from, const Vec3& to) {
  return Normalized(Vec3{to.x - from.x, 0, to.z - from.z});
}

int Pieces(float amount, float size) { return std::max(RoundToInt(amount / size), 1); }

// Where one street turns into the next.
struct Corner {
  Corner(const Track::Street& before, const Track::Street& street, const Track::Street& behind)
      : street(&street),
        in(LevelDirection(before.to, street.to)),
        out(LevelDirection(street.to, behind.to)),
        turn(SignedAngle(in, out, Vec3::Up())) {}

  bool IsStraight() const { return std::fabs(turn) < 1; }
  bool HasCut() const { return street->shortCut > 0; }
  Vec3 Inwards(const Vec3& heading) const { return Cross(Vec3::Up(), heading) * Sign(turn); }
  float ReachPerRadius() const { return std::tan(std::fabs(turn) / 2 * radiansPerDegree); }
  // Metres before and behind the corner at which the bend, and the whole corner with its short cut, begin and end.
  float BendReach() const { return IsStraight() ? 0 : street->radius * ReachPerRadius(); }
  float Reach() const { return HasCut() ? street->shortCut : BendReach(); }

  // The joints with the straights before and behind.
  Track::Point Entry() const { return Joint(street->to - in * Reach(), in); }
  Track::Point Exit() const { return Joint(street->to + out * Reach(), out); }
  Track::Point Joint(const Vec3& middle, const Vec3& heading) const {
    const float widening = HasCut() ? forkWidening : 0;
    return {middle + Inwards(heading) * (widening / 2), street->width + widening};
  }

  // The points between the ends of an arc that touches both streets `reach` from the corner, moved `inset` inwards.
  void AddArc(std::vector<Track::Point>& points, float reach, float inset, float width, float bank) const {
    const float radius = reach / ReachPerRadius();
    const Vec3 center = street->to - in * reach + Inwards(in) * radius;
    const int pieces = std::max(Pieces(std::fabs(turn), pointAngle), 2);
    for (int i = 1; i < pieces; ++i) {
      const float share = static_cast<float>(i) / static_cast<float>(pieces);
      const Vec3 heading = Quat::AngleAxis(turn * share, Vec3::Up()) * in;
      points.push_back(
          {center - Inwards(heading) * (radius - inset), width, -Sign(turn) * bank * std::sin(share * pi)});
    }
  }

  const Track::Street* street;
  Vec3 in, out;  // level, of unit length
  float turn;    // degrees, to the right positive
};

// Corners in the order of driving. Heights don't count: the city has no bridges for a street that comes by twice.
void CheckCrossings(const Track& track, const std::vector<Corner>& corners) {
  const auto level = [](const Vec3& place) { return Vec3{place.x, 0, place.z}; };
  const auto passes = [&](size_t street, const Vec3& place) {
    const Track::Street& before = *corners[(street + corners.size() - 1) % corners.size()].street;
    const Vec3 start = level(before.to), end = level(corners[street].street->to);
    return Dot(place - start, place - end) < -1;  // neighbours meet at an end
  };
  for (size_t i = 0; i < corners.size(); ++i)
    for (size_t j = 0; j < i; ++j) {
      const std::optional<Vec3> meeting = SplineCurve::LineLineIntersection(
          level(corners[i].street->to), corners[i].in, level(corners[j].street->to), corners[j].in);
      if (meeting && passes(i, *meeting) && passes(j, *meeting))
        track.Refuse(Format("Street '{0}' crosses '{1}'", corners[i].street->name, corners[j].street->name));
    }
}

// From one corner's exit to the next one's entry. Height and width ease from the one to the other, and the road widens
// towards a fork, early enough for cars to choose their side and drive straight past the nose. Where the ways have met it
// soon narrows again: what stands at its edges would otherwise stand in the street's middle.
std::vector<Track::Point> StraightBetween(const Corner& from, const Corner& to, float length) {
  constexpr float fullyWideBehind = 20, taper = 70;  // metres
  const Vec3 start = from.street->to + from.out * from.Reach();
  const int pieces = Pieces(length, pointSpacing);
  std::vector<Track::Point> points{from.Exit()};
  for (int i = 1; i < pieces; ++i) {
    const float share = static_cast<float>(i) / static_cast<float>(pieces), along = share * length;
    Track::Point point{start + to.in * along,
                       Lerp(from.street->width, to.street->width, Eased(along / taper))};
    const float hump = std::sin(share * pi);
    point.position.y = Lerp(start.y, to.street->to.y, Eased(share)) + to.street->crest * hump * hump;
    for (const auto& [corner, beyond] :
         {std::pair{&from, along - fullyWideBehind}, {&to, length - along - LaidStreet::forkApproach}}) {
      const float widening = corner->HasCut() ? forkWidening * (1 - Eased(beyond / taper)) : 0;
      point.position += corner->Inwards(to.in) * (widening / 2);
      point.width += widening;
    }
    points.push_back(point);
  }
  points.push_back(to.Entry());
  return points;
}

// The wide way around a corner that has a short cut.
std::vector<Track::Point> WayAround(const Corner& corner) {
  const Track::Street& street = *corner.street;
  const int pieces = Pieces(corner.Reach() - corner.BendReach(), pointSpacing);
  const auto reachAt = [&](int piece) {
    return Lerp(corner.BendReach(), corner.Reach(), static_cast<float>(piece) / static_cast<float>(pieces));
  };
  std::vector<Track::Point> points{corner.Entry()};
  for (int i = pieces - 1; i >= 0; --i) points.push_back({street.to - corner.in * reachAt(i), street.width});
  corner.AddArc(points, corner.BendReach(), 0, street.width, street.bank);
  for (int i = 0; i < pieces; ++i) points.push_back({street.to + corner.out * reachAt(i), street.width});
  points.push_back(corner.Exit());
  return points;
}

std::vector<Track::Point> WayAcross(const Corner& corner) {
  std::vector<Track::Point> points{corner.Entry()};
  corner.AddArc(points, corner.Reach(), (corner.street->width + cutWidth) / 2 + Track::noseWidth, cutWidth,
                0);
  points.push_back(corner.Exit());
  return points;
}

// Metres along the segment's shorter side, on which every object has to find its place.
float ShorterSide(const Track::Segment& segment, float turn, float width) {
  float length = 0;
  for (size_t i = 1; i < segment.points.size(); ++i)
    length += Distance(segment.points[i - 1].position, segment.points[i].position);
  return length - std::fabs(turn) * radiansPerDegree * width / 2;
}

}  // namespace

void LayOutStreets(Track& track) {
  constexpr float shortestStraight = 10, finishMargin = 25;  // metres
  const size_t count = track.streets.size();
  const auto street = [&](size_t index) -> const Track::Street& { return track.streets[index % count]; };
  std::vector<Corner> corners;
  for (size_t i = 0; i < count; ++i) {
    corners.emplace_back(street(i + count - 1), street(i), street(i + 1));
    if (std::fabs(corners.back().turn) > 179)
      track.Refuse(
          Format("Street '{0}' leads back to where '{1}' comes from", street(i + 1).name, street(i).name));
  }
  CheckCrossings(track, corners);

  std::vector<LaidStreet> laid;
  for (size_t i = 0; i < count; ++i) {
    const Corner &from = corners[(i + count - 1) % count], &corner = corners[i];
    const Track::Street& own = street(i);
    const float straight = Dot(own.to - from.street->to, corner.in) - from.Reach() - corner.Reach();
    if (straight < shortestStraight)
      track.Refuse(Format("Street '{0}' lacks {1:0} m for the bends at its ends", own.name,
                          shortestStraight - straight));

    const std::vector<std::string> next{street(i + 1).name};
    Track::Segment main{own.name, own.surface, own.wall, own.style, StraightBetween(from, corner, straight),
                        next};
    LaidStreet& made =
        laid.emplace_back(LaidStreet{.street = &own, .straight = straight, .length = straight});
    made.inside = Sign(corner.turn);
    if (corner.HasCut()) {
      Track::Segment bend{own.name + " bend", own.surface, own.wall, own.style, WayAround(corner), next};
      Track::Segment cut{own.name + " cut", own.shortCutSurface, Wall::SurfaceType::Bushes,
                         "short cut",       WayAcross(corner),   next};
      cut.isImpassable = true;  // one obstacle car would block it
      main.next = {bend.name, cut.name};
      made.bend = {bend.name, ShorterSide(bend, corner.turn, own.width)};
      made.cut = {cut.name, ShorterSide(cut, corner.turn, own.width)};
      made.noseSide = made.inside * (own.width - cutWidth) / 2;
      track.segments.insert(track.segments.end(), {main, bend, cut});
      continue;
    }
    if (!corner.IsStraight()) {
      corner.AddArc(main.points, corner.BendReach(), 0, own.width, own.bank);
      main.points.push_back(corner.Exit());
      made.length = ShorterSide(main, corner.turn, own.width);
    }
    track.segments.push_back(main);
  }

  track.startSegment = track.streets.front().name;
  track.finishSegment = track.streets.back().name;
  track.finishDistance = laid.back().straight - finishMargin;
  FurnishStreets(track, laid);
}

}  // namespace zr
