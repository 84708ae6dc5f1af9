#include "graphics/scenery/roadside.h"

#include "foundation/scenes/destroy_for_server.h"
#include "platform/core/format.h"
#include "platform/drawing/mesh.h"
#include "platform/drawing/renderer.h"
#include "platform/maths/random.h"
#include "platform/physics/physics.h"
#include "race/track/road.h"
#include "race/track/track.h"
#include "race/track/track_places.h"
#include "rendering/visibility/chunk_visibility.h"

namespace zr {

template struct Registered<Roadside>;

namespace {

constexpr float pointSpacing = 6;  // metres

Quat Facing(const Vec3& direction) { return Quat::LookAlong({direction.x, 0, direction.z}); }

}  // namespace

void Roadside::OnCreated() {
  if (DestroyForServer(*this)) return;
  FindRoad();
  if (_road.empty()) return;
  for (size_t i = 0; i < kinds.size(); ++i) PlaceKind(kinds[i], static_cast<int>(i));
  if (arrowBoard) PlaceArrowBoards();
  if (arch) PlaceArch();
  if (streetLamp) PlaceStreetLamps();
}

void Roadside::FindRoad() {
  for (int id = 1; const RoadSegment* segment = Road::GetSegmentByIndex(id); ++id) {
    const SplineSurface& surface = segment->Surfaces().front();
    for (float at = 0; at < segment->Lanes().front().Length(); at += pointSpacing) {
      const Vec3 left = surface.EvaluatePosition(at, 0), right = surface.EvaluatePosition(at, 1);
      _road.push_back({(left + right) / 2, surface.Evaluate(at, 0.5f).Forward(),
                       Distance(left, right) / 2 + Track::laneInset});
    }
  }
}

void Roadside::PlaceKind(const Kind& kind, int seed) {
  if (kind.meshes.empty() || kind.spacing <= 0) return;
  Random random(static_cast<uint64_t>(seed) + 1);
  Bounds bounds{_road.front().position, {}};
  for (const RoadPoint& point : _road) bounds.Include(point.position);
  const Vec3 low = bounds.Min() - Vec3::One() * kind.farthest,
             high = bounds.Max() + Vec3::One() * kind.farthest;
  for (float x = low.x; x < high.x; x += kind.spacing)
    for (float z = low.z; z < high.z; z += kind.spacing) {
      const Vec3 place{x + random.Range(-0.3f, 0.3f) * kind.spacing, 0,
                       z + random.Range(-0.3f, 0.3f) * kind.spacing};
      const bool isTaken = random.Value() < kind.share;
      const float scale = random.Range(kind.smallest, kind.largest),
                  height = random.Range(1.0f, kind.tallest);
      const auto& mesh =
          kind.meshes[static_cast<size_t>(random.Range(0, static_cast<int>(kind.meshes.size())))];
      const Color color =
          kind.colors.empty()
              ? Color()
              : kind.colors[static_cast<size_t>(random.Range(0, static_cast<int>(kind.colors.size())))];
      const RoadPoint* nearest = nullptr;
      float free = kind.farthest;
      for (const RoadPoint& point : _road) {
        const float distance =
            Length(Vec2{place.x - point.position.x, place.z - point.position.z}) - point.halfWidth;
        if (distance < free) free = distance, nearest = &point;
      }
      RayHit ground;
      if (!isTaken || !mesh || !nearest || free < kind.nearest ||
          !PhysicsWorld::Main().RayCast({{place.x, 200, place.z}, -Vec3::Up()}, 400, Layers::all, ground))
        continue;
      SceneObject& object = AddObject(ChunkAt(place, kind.distanceMult), "roadside", mesh, color);
      object.SetPose(ground.point, Facing(nearest->forward));
      object.SetLocalScale({scale, scale * height, scale});
    }
}

// Where the road turns by more than some degrees within the next metres, on the side away from which it turns.
void Roadside::PlaceArrowBoards() {
  constexpr size_t ahead = 3;  // points
  constexpr float sharp = 14;  // degrees
  for (size_t i = 0; i + ahead < _road.size(); i += 2) {
    const RoadPoint &here = _road[i], &next = _road[i + ahead];
    if (Distance(here.position, next.position) > pointSpacing * (ahead + 1)) continue;  // another segment
    const float turn = SignedAngle(here.forward, next.forward, Vec3::Up());
    if (std::fabs(turn) < sharp) continue;
    const Vec3 outwards = Normalized(Cross(Vec3::Up(), here.forward)) * -Sign(turn);
    SceneObject& board = AddObject(ChunkAt(here.position), "arrow board", arrowBoard, {});
    board.SetPose(here.position + outwards * (here.halfWidth + 0.7f), Facing(here.forward));
    if (turn < 0) board.SetLocalScale({-1, 1, 1});
  }
}

// On both sides in turn, except where another part of the road is in the way.
void Roadside::PlaceStreetLamps() {
  constexpr size_t apart = 6;       // points
  constexpr float fromEdge = 1.4f;  // metres
  for (size_t i = apart / 2; i < _road.size(); i += apart) {
    const Vec3 heading = _road[i].forward * (i / apart % 2 ? -1.0f : 1.0f);
    const Vec3 place =
        _road[i].position - Normalized(Cross(Vec3::Up(), heading)) * (_road[i].halfWidth + fromEdge);
    const bool isOnRoad = std::ranges::any_of(_road, [&](const RoadPoint& point) {
      return Length(Vec2{place.x - point.position.x, place.z - point.position.z}) <
             point.halfWidth + fromEdge / 2;
    });
    if (!isOnRoad) Copy(streetLamp, ChunkAt(place))->SetPose(place, Facing(heading));
  }
}

void Roadside::PlaceArch() {
  constexpr float archDistanceMult = 2;
  const TrackPlaces places = TrackPlaces::Find(*Road::Instance()->track);
  SceneObject& object = AddObject(ChunkAt(places.finish.position, archDistanceMult), "arch", arch, {});
  object.SetPose(places.finish.position, Facing(places.finish.rotation * Vec3::Forward()));
  object.SetLocalScale({(places.finishWidth + 2) / 20, 1, 1});
}

SceneObject& Roadside::ChunkAt(const Vec3& place, float distanceMult) {
  constexpr float side = 80;  // metres
  const std::string name = Format("{0} {1},{2} x{3}", Name(), std::floor(place.x / side),
                                  std::floor(place.z / side), distanceMult);
  Ref<SceneObject>& chunk = _chunks[name];
  if (!chunk) {
    chunk = SceneObject::Create(name, Object());
    chunk->Add<ChunkVisibility>().distanceMult = distanceMult;
  }
  return *chunk;
}

SceneObject& Roadside::AddObject(SceneObject& chunk, const char* name, const std::shared_ptr<Mesh>& mesh,
                                 const Color& color) {
  SceneObject& object = SceneObject::Create(name, chunk);
  MeshRenderer& renderer = object.Add<MeshRenderer>();
  renderer.mesh = mesh;
  renderer.color = color;
  return object;
}

void Roadside::Kind::Describe(FieldTable& table) {
  table.Field("meshes", &Kind::meshes).Field("colors", &Kind::colors).Field("spacing", &Kind::spacing);
  table.Field("share", &Kind::share).Field("nearest", &Kind::nearest).Field("farthest", &Kind::farthest);
  table.Field("smallest", &Kind::smallest).Field("largest", &Kind::largest).Field("tallest", &Kind::tallest);
  table.Field("distanceMult", &Kind::distanceMult);
}

void Roadside::Describe(FieldTable& table) {
  table.Priority(10);  // after the ground has been made
  table.Field("kinds", &Roadside::kinds)
      .Field("arrowBoard", &Roadside::arrowBoard)
      .Field("arch", &Roadside::arch)
      .Field("streetLamp", &Roadside::streetLamp);
}

}  // namespace zr
