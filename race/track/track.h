#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/content/resources.h"
#include "platform/core/fatal_error.h"
#include "race/car/jumps/car_tricks_queue.h"
#include "race/gameplay/collidables/wall.h"
#include "race/track/cross_road.h"
#include "race/track/road_segment.h"

namespace zr {

class Mesh;

// A race track as people write it: content/tracks/<name>.json, explained in content/tracks/README.md. Lanes and
// crossroads are made from it when a race scene loads; TrackScenery makes what one sees and drives on.
class Track : public Asset {
 public:
  struct Point {       // the road runs through it
    Vec3 position;     // of the road's middle
    float width = 14;  // metres between the walls
    float bank = 0;    // metres that the right side lies higher for each metre of width
    static void Describe(FieldTable& table);
  };
  struct Segment {
    std::string name;
    RoadSurfaceType surface = RoadSurfaceType::Street;
    Wall::SurfaceType wall = Wall::SurfaceType::Concrete;
    std::string style = "street";  // what the city builds along it
    std::vector<Point> points;
    std::vector<std::string> next;  // segments that go on from its end; the first is the default way
    bool isImpassable = false;      // for obstacle cars
    Vec3 mapForward;                // direction in which the minimap looks at it; zero: straight down
    static void Describe(FieldTable& table);
  };
  // The short way to write a route: a straight towards a corner, and the bend around that corner into the next street.
  struct Street {
    std::string name;
    Vec3 to;             // the corner; its height is that of the whole bend
    float radius = 70;   // metres, of the bend
    float width = 16;    // metres between the walls
    float bank = 0.07f;  // in the middle of the bend, towards its inside
    float crest = 0;     // metres that the middle of the straight is raised, or lowered
    float shortCut =
        0;           // metres before and behind the corner at which a narrow way leaves and returns; 0: none
    float jump = 0;  // metres from the street's start to a ramp; 0: none
    CarTrick trick = CarTrick::None;  // what cars do in the air after that ramp
    RoadSurfaceType surface = RoadSurfaceType::Street, shortCutSurface = RoadSurfaceType::Sand;
    Wall::SurfaceType wall = Wall::SurfaceType::Concrete;
    std::string style = "street";
    static void Describe(FieldTable& table);
  };
  struct Landmark {
    std::shared_ptr<Mesh> mesh;
    Vec3 position;
    float yaw = 0;  // degrees
    float scale = 1;
    float clearing = 0;  // metres around it in which no house stands
    static void Describe(FieldTable& table);
  };
  struct Ramp {
    std::string segment;
    float distance = 0;  // metres from the segment's start to where it rises
    float side = 0;      // metres from the road's middle to the ramp's, to the right positive
    float width = 8, length = 14, height = 1.6f;  // metres
    float launchAngle = 9;                        // degrees above the road
    float gravity = 1.5f;                         // how much faster than in free fall cars come down
    CarTrick trick = CarTrick::None;              // what cars do in the air
    static void Describe(FieldTable& table);
  };

  struct Object {              // a copy of a template that stands on the road, or a row of them
    std::string group;         // name of the scene object whose TrackObjects makes it
    std::string templatePath;  // under content/
    std::string segment;
    float distance = 0;  // metres from the segment's start
    float side = 0;      // metres from the road's middle, to the right positive
    int count = 1;
    float spacing = 0;  // metres along the road from one to the next
    static void Describe(FieldTable& table);
  };

  std::vector<Street>
      streets;  // a closed loop, which is turned into segments, ramps and objects when it is read
  std::vector<Segment> segments;
  std::vector<Ramp> ramps;
  std::vector<Object> objects;
  std::vector<Landmark> landmarks;
  std::vector<Rect> waters;  // east, north, and the size in both directions
  // A race is one way from the grid to the finish line, so on a loop the two lie on different segments.
  std::string startSegment, finishSegment;
  float startDistance = 80;   // metres from that segment's start to the line behind which the grid stands
  float finishDistance = 80;  // metres from that segment's start
  int gridSize = 8;
  float junctionRange = 10;  // metres before and behind a fork within which a car is in it

  // Of objects. Every race scene has those of content/scenes/race.json, and the tutorial's has lessons.
  static constexpr std::array<std::string_view, 14> groups{
      "laps",         "zones", "gates",     "goals", "checkpoints", "challenges", "tasks",
      "drift lesson", "traps", "creatures", "boss",  "pickups",     "props",      "lessons"};

  static constexpr float laneInset = 1.5f;      // metres between a wall and the lane beside it
  static constexpr float noseWidth = 0.9f;      // metres between branches where they part
  static constexpr float shortestSegment = 60;  // metres
  static constexpr int mostSegments = 127;      // ids travel as bytes

  // content/<path>.json. Throws TrackError when there is no such file, or none that can be read.
  static std::shared_ptr<Track> Load(const std::string& path);

  std::vector<RoadSegment> BuildSegments() const;  // throws TrackError when the track can't be driven
  std::vector<CrossRoad> BuildCrossRoads() const;  // of a track of which the segments could be built

  [[noreturn]] void Refuse(std::string_view mistake) const;  // throws TrackError

  void OnRestored() override;
  static void Describe(FieldTable& table);
};

// Names the file, the segment and what is wrong with it.
class TrackError : public FatalError {
 public:
  using FatalError::FatalError;
};

}  // namespace zr
