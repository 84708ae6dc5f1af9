// Draws a track from above: the road with its lanes, segment ids, directions and heights, the grid (blue), the finish
// line (red), respawn points (green) and ramps (orange). tools/track_map starts it.
#include <iostream>

#include "platform/core/format.h"
#include "platform/scene/world.h"
#include "race/track/road.h"
#include "race/track/track.h"
#include "race/track/track_places.h"

namespace zr {
namespace {

constexpr float scale = 2.5f;  // pixels per metre
constexpr float margin = 60;   // metres

// Writes SVG to standard output as it goes: the constructor opens the picture, the destructor
// closes it, so a drawing is complete only once the object is gone. Later shapes cover earlier
// ones, which makes the order of calls matter.
class Drawing {
 public:
  explicit Drawing(const Bounds& bounds) : _bounds(bounds) {
    // Extents reach from the centre to the edge, hence the 2: extents of 200 m give 2 * 2.5 * 200
    // = 1000 pixels.
    const Vec3 size = bounds.extents * (2 * scale);
    Print(R"(<svg xmlns="http://www.w3.org/2000/svg" width="{0:0}" height="{1:0}" font-family="sans-serif">)",
          size.x, size.z);
    Print(R"(<rect width="100%" height="100%" fill="#dfe8d2"/>)");
  }
  ~Drawing() { Print("</svg>"); }

  // Points are in metres of the world and are converted here, while the stroke width is in pixels.
  void Line(const std::vector<Vec3>& points, std::string_view colour, float width,
            std::string_view fill = "none") {
    std::string path;
    for (const Vec3& point : points) path += Format("{0:0.0},{1:0.0} ", X(point), Y(point));
    Print(R"(<polyline points="{0}" stroke="{1}" stroke-width="{2}" fill="{3}"/>)", path, colour, width,
          fill);
  }
  void Text(const Vec3& at, float size, std::string_view text) {
    Print(R"(<text x="{0:0}" y="{1:0}" font-size="{2}" text-anchor="middle" stroke="white" stroke-width="3" )"
          R"(paint-order="stroke">{3}</text>)",
          X(at), Y(at), size, text);
  }
  // An arrow head that points along the road.
  void Arrow(const TrackPlaces::Place& at, float length, std::string_view colour) {
    // With a length of 3 the tip lies 3 m ahead of the place and the base corners 1 m to either
    // side. The first corner comes again at the end to close the outline.
    const Vec3 forward = at.rotation * Vec3::Forward() * length,
               right = at.rotation * Vec3::Right() * (length / 3);
    Line({at.position - right, at.position + forward, at.position + right, at.position - right}, colour, 1,
         colour);
  }

 private:
  float X(const Vec3& point) const { return (point.x - _bounds.Min().x) * scale; }
  // SVG counts y downwards, so z is measured from its maximum: what has the greatest z comes out
  // on top.
  float Y(const Vec3& point) const { return (_bounds.Max().z - point.z) * scale; }
  template <class... Values>
  static void Print(std::string_view pattern, const Values&... values) {
    std::cout << Format(pattern, values...) << '\n';
  }

  Bounds _bounds;
};

void Draw(const Track& track) {
  // Starts at a real point, because a box around the origin would stretch the picture to there.
  // Needs a first segment with a point.
  Bounds bounds{track.segments.front().points.front().position, {}};
  for (const Track::Segment& segment : track.segments)
    for (const Track::Point& point : segment.points) bounds.Include(point.position);
  // Only the points are included, and the curve between them can swing out farther; the margin
  // leaves room for that and for labels.
  bounds.extents += Vec3::One() * margin;
  Drawing drawing(bounds);

  // Samples every 2 m and then the exact end: a length of 61 gives 0, 2 ... 60 and 61.
  auto outline = [](const SplineSurface& surface, float length, float interpolation) {
    std::vector<Vec3> line;
    for (float distance = 0; distance < length; distance += 2)
      line.push_back(surface.EvaluatePosition(distance, interpolation));
    line.push_back(surface.EvaluatePosition(length, interpolation));
    return line;
  };
  // The grey road surfaces are drawn in a pass of their own, so that none hides the lines and
  // labels of a neighbour.
  for (int pass = 0; pass < 2; ++pass) {
    for (int id = 1; const RoadSegment* segment = Road::GetSegmentByIndex(id); ++id) {
      const SplineSurface& surface = segment->Surfaces().front();
      const float length = segment->Lanes().front().Length();
      std::vector<Vec3> left = outline(surface, length, 0), right = outline(surface, length, 1);
      if (pass == 0) {
        // The right edge is added backwards, which makes one ring around the surface.
        left.insert(left.end(), right.rbegin(), right.rend());
        // The surface spans the lanes, which lie 1.5 m inside the walls. The stroke is 1.5 * 2 *
        // 2.5 = 7.5 pixels wide, and its outer half fills those 1.5 m.
        drawing.Line(left, "#8d8f96", Track::laneInset * 2 * scale, "#8d8f96");
        continue;
      }
      drawing.Line(left, "#f4f4f4", 1);
      drawing.Line(right, "#f4f4f4", 1);
      for (float distance = 15; distance < length; distance += 30) {
        const CurvePointFast middle = surface.Evaluate(distance, 0.5f);
        drawing.Arrow({middle.position, middle.rotation}, 5, "#d5d6da");
      }
      const CurvePointFast start = surface.Evaluate(0, 0.5f), middle = surface.Evaluate(length / 2, 0.5f);
      drawing.Line({surface.EvaluatePosition(0, -0.15f), surface.EvaluatePosition(0, 1.15f)}, "#2b2d33", 2);
      drawing.Text(start.position, 12, Format("{0:0.0} m high", start.position.y));
      drawing.Text(middle.position, 20, Format("{0}: {1}, {2:0} m", id, segment->name, length));
    }
  }

  const TrackPlaces places = TrackPlaces::Find(track);
  // Reaches 7 m to each side, whatever the width of the segment.
  const Vec3 across = places.finish.rotation * Vec3::Right() * 7;
  drawing.Line({places.finish.position - across, places.finish.position + across}, "#d02020", 5);
  for (const TrackPlaces::Place& place : places.grid) drawing.Arrow(place, 4, "#2060d0");
  for (const TrackPlaces::Place& place : places.respawns) drawing.Arrow(place, 4, "#20a040");
  for (const TrackPlaces::Place& place : places.ramps) drawing.Arrow(place, 14, "#f08000");
}

}  // namespace
}  // namespace zr

int main(int argc, char** argv) {
  using namespace zr;
  if (argc != 2) {
    std::cerr << "usage: track_map NAME > map.svg   (reads content/tracks/NAME.json)\n";
    return 2;
  }
  World world;
  try {
    const std::shared_ptr<Track> track = Track::Load(std::string("tracks/") + argv[1]);
    Road& road = SceneObject::Create("road").Add<Road>();
    // Init takes no track, so it has to be set before; Draw then finds the segments through Road's
    // static lookup.
    road.track = track;
    road.Init();
    Draw(*track);
  } catch (const TrackError& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
