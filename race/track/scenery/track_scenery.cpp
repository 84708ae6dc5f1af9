#include "race/track/scenery/track_scenery.h"

#include <cmath>

#include "platform/core/format.h"
#include "platform/drawing/renderer.h"
#include "platform/physics/physics.h"
#include "platform/physics/solid_mesh.h"
#include "race/car/jumps/car_jump_volume.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/net/is_race_seen.h"
#include "race/track/road.h"
#include "race/track/road_surface.h"
#include "race/track/scenery/road_meshes.h"
#include "rendering/visibility/chunk_visibility.h"

namespace zr {

template struct Registered<TrackScenery>;

namespace {

constexpr float roadDistanceMult = 2;  // the road shows from twice as far as ordinary chunks
constexpr float borderDetailSize =
    20;  // metres: the kerb's pattern and the broken lines as a driver sees them

// Below `parent`, and inactive until it is complete: its parts read their data when they are enabled.
class NewObject {
 public:
  NewObject(SceneObject& parent, std::string name) : object(SceneObject::Create(std::move(name), parent)) {
    object.SetActive(false);
  }
  ~NewObject() { object.SetActive(true); }

  void AddMesh(std::shared_ptr<Mesh> drawn, std::shared_ptr<Mesh> solid) {
    object.Add<MeshRenderer>().mesh = std::move(drawn);
    object.Add<MeshCollider>().mesh = std::move(solid);
  }
  void AddSurface(RoadSurfaceType type, const std::string& segment) {
    object.layer = Road::Layer();
    RoadSurface& surface = object.Add<RoadSurface>();
    surface.type = type;
    surface.segments = {segment};
    object.Add<Collidable>().type = CollidableType::Road;
  }
  void AddWall(int id, Wall::SurfaceType type) {
    object.layer = Wall::WallLayer();
    Wall& wall = object.Add<Wall>();
    wall.id = id;
    wall.isSideWall = true;
    wall.surfaceType = type;
    object.Add<Collidable>().type = CollidableType::BounceWall;
    object.Add<DamageDealer>();
  }
  void AddJumpBox(const Vec3& center, const Vec3& size) {
    object.layer = Layers::Find("JumpVolumes");
    BoxCollider& box = object.Add<BoxCollider>();
    box.isTrigger = true;
    box.center = center;
    box.size = size;
  }
  void Place(const TrackPlaces::Place& place) { object.SetPose(place.position, place.rotation); }

  SceneObject& object;
};

// The box before the ramp's lip in which cars take off.
void AddJump(SceneObject& parent, const Track::Ramp& ramp, const TrackPlaces::Place& lip, int id) {
  constexpr float depth = 3, reach = 2;  // metres along the road, and upwards
  NewObject jump(parent, Format("jump {0}", id));
  jump.Place(lip);
  JumpSpline& spline = jump.object.Add<JumpSpline>();
  spline.angleToHorizonMin = spline.angleToHorizonMax = ramp.launchAngle;
  spline.gravityMultiplierOverCarSpeedKmph = Curve::Constant(ramp.gravity);
  spline.isPrimary = true;
  constexpr float usualSpeed = 50;  // m/s
  spline.jumpDurationEstimate =
      2 * usualSpeed * std::sin(ramp.launchAngle * radiansPerDegree) / (9.8f * ramp.gravity);
  jump.AddJumpBox({0, 0, -depth / 2}, {ramp.width, 2 * reach, depth});
  CarJumpVolume& volume = jump.object.Add<CarJumpVolume>();
  volume.id = id;
  volume.spline = spline;
  volume.trick = ramp.trick;
  volume.isScoringJumpCollider = true;
}

// The box around a ramp's upper half, which cars should leave in the air, and the one in which they should land.
void AddJumpLimits(SceneObject& parent, const Track::Ramp& ramp, const TrackPlaces::Place& lip, int id) {
  constexpr float reach = 2;                                              // metres upwards
  constexpr float farthest = 300, aside = 40, highest = 60, lowest = 15;  // metres from the lip
  const float depth = ramp.length / 2;
  NewObject takeOff(parent, Format("take-off {0}", id));
  takeOff.Place(lip);
  takeOff.AddJumpBox({0, 0, -depth / 2}, {ramp.width, 2 * reach, depth});
  takeOff.object.Add<CarJumpMissVolume>();
  NewObject landing(parent, Format("landing {0}", id));
  landing.Place(lip);
  landing.AddJumpBox({0, (highest - lowest) / 2, farthest / 2}, {2 * aside, highest + lowest, farthest});
  landing.object.Add<CarJumpExitValidationVolume>();
}

}  // namespace

void TrackScenery::OnCreated() {
  Road& road = *Get<Road>();
  road.Collect();
  const Track& track = *road.track;
  const TrackPlaces places = TrackPlaces::Find(track);

  for (const Track::Segment& part : track.segments) {
    const RoadSegment& segment = *Road::FindSegment(part.name);
    NewObject surface(Object(), "road " + part.name);
    const std::shared_ptr<Mesh> mesh = BuildRoadMesh(segment, part.surface);
    surface.AddMesh(mesh, mesh);
    surface.AddSurface(part.surface, part.name);
    NewObject borders(Object(), "walls " + part.name);
    borders.AddWall(segment.Id(), part.wall);
    borders.AddMesh(IsRaceSeen() ? BuildBorderMesh(segment, part.wall) : std::make_shared<Mesh>(),
                    BuildBarrierMesh(segment));
    borders.object.Get<MeshRenderer>()->detailSize = borderDetailSize;
    // What scraping costs is the collision settings' business, not the solver's.
    borders.object.Get<MeshCollider>()->material = Resources::Load<SurfaceMaterial>("surfaces/slippery");
    // A chunk would switch renderers on these layers off for good if they stood below it.
    NewObject piece(Object(), "chunk " + part.name);
    ChunkVisibility& chunk = piece.object.Add<ChunkVisibility>();
    chunk.externalObjects = {surface.object, borders.object};
    chunk.bounds = mesh->LocalBounds();
    chunk.distanceMult = roadDistanceMult;
  }
  for (size_t i = 0; i < track.ramps.size(); ++i) {
    NewObject ramp(Object(), Format("ramp {0}", i + 1));
    const std::shared_ptr<Mesh> mesh = BuildRampMesh(track.ramps[i], places.ramps[i]);
    ramp.AddMesh(mesh, mesh);
    ramp.AddSurface(RoadSurfaceType::Street, track.ramps[i].segment);
    TrackPlaces::Place lip = places.ramps[i];
    lip.position += lip.rotation * Vec3{0, track.ramps[i].height, track.ramps[i].length};
    const int id = static_cast<int>(i) + 1;
    AddJump(Object(), track.ramps[i], lip, id);
    AddJumpLimits(Object(), track.ramps[i], lip, id);
  }
  NewObject finish(Object(), "finish");
  finish.Place(places.finish);
  finish.object.Add<MeshRenderer>().mesh = BuildFinishLineMesh(places.finishWidth);
}

void TrackScenery::OnStarted() {
  if (IsRaceSeen()) return;
  for (const Ref<MeshCollider>& collider : Object().GetAllInChildren<MeshCollider>())
    if (collider->mesh) KeepOnlySolid(*collider->mesh);
}

}  // namespace zr
