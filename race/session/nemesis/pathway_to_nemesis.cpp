/*
 * Marks the road between the player's car and the car it hunts, either as one mesh of flat quads
 * or as pooled dot objects handed out on request. For the mesh, OnFrame calls Fill, which chooses
 * the road segments to cross, AddSegment samples a lane's curve and AddQuad writes four vertices;
 * OnFrame then passes the whole buffer on. OnEnabled has to come before OnFrame, since it sizes
 * that buffer and creates the mesh. Both classes remove their object in a race without opponents,
 * and they share the view test and the lane blend.
 */
#include "race/session/nemesis/pathway_to_nemesis.h"

#include <limits>
#include <ranges>

#include "platform/core/log.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/material.h"
#include "platform/drawing/renderer.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_layers.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/nemesis/nemesis_manager.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/standings/race_leader_board.h"
#include "race/track/road.h"
#include "race/upward/looks/race_cameras.h"

namespace zr {

namespace {

constexpr float trailHeight = 0.1f;        // metres above the road
constexpr float offsetFromPlayerCar = 10;  // metres kept free around it
// A step in points and not in metres, so the gap between quads follows the curve's density: with
// points 4 cm apart, a quad comes every 4 metres.
constexpr size_t dotsPeriodicity = 100;    // curve points from one quad to the next

// The race's own limit isn't known before it turns on, so this asks its definition.
bool IsRaceWithOpponents() {
  // Without a target event, a running race instance is enough to count as one with opponents.
  const RaceEventPtr& race = RaceEndController::TargetRaceEvent();
  return Race::Instance() && (!race || (!race->withoutOpponents && race->opponentsLimit > 0));
}

// Races aren't driven in rounds, so the way on doesn't lead to a car behind. A boss has no place in the standings.
bool IsBehind(const CarController& nemesis, const CarController& player) {
  // Places count from the front, so the larger number is the car behind: third against second
  // gives true.
  return nemesis.Player() &&
         RaceLeaderBoard::PositionOf(*nemesis.Player()) > RaceLeaderBoard::PositionOf(*player.Player());
}

Ref<Camera> RaceCamera() {
  const Ref<SceneObject> object = Upward<RaceCameras>::Get().CurrentCameraObject();
  return object ? object->GetInChildren<Camera>() : nullptr;
}

}  // namespace

bool NemesisView::Contains(const Camera& camera, const Vec3& position) const {
  // Under a perspective projection w is the depth ahead of the camera, and negative behind it.
  // Comparing x with w times the limit saves the division: at w = 50 and a limit of 1.1, x may
  // reach 55 to either side. Height isn't tested, so a point above or below the screen still
  // counts as contained.
  const Vec4 clip = (camera.Projection() * camera.View()).Project({position.x, position.y, position.z, 1});
  return clip.w >= 0 && clip.w <= cullingDistance && std::fabs(clip.x) <= clip.w * cullingViewX;
}

void NemesisView::Describe(FieldTable& table) {
  table.Field("cullingDistance", &NemesisView::cullingDistance)
      .Field("cullingViewX", &NemesisView::cullingViewX);
}

void LaneBlend::Follow(int currentLane) {
  constexpr float stepPerFrame = 0.03f;
  // A second change during a blend starts over from the lane last headed for, not from the point
  // reached so far.
  if (currentLane != lane) {
    laneLeft = std::exchange(lane, currentLane);
    interpolationCoef = 0;
  }
  // Also runs in the call that resets the blend, so a change gives 0.03 at once and 1 at the 34th
  // call.
  interpolationCoef = std::min(interpolationCoef + stepPerFrame, 1.0f);
}

// --- the trail of quads ---

void PathwayToNemesis::Init() {
  SingletonDestructible::Init();
  _meshRenderer = Object().Add<MeshRenderer>();
  _meshRenderer->materials = {material};
  _meshRenderer->castsShadow = false;
}

void PathwayToNemesis::LateInit() {
  if (!IsRaceWithOpponents()) return Destroy(Ref(Object()));
  // AddQuad writes world positions, so any pose or scale left on this object would shift or
  // stretch the trail.
  Object().SetPose({}, {});
  Object().SetLocalScale(Vec3::One());
}

void PathwayToNemesis::OnEnabled() {
  // The buffer keeps this size while enabled, which lets the texture coordinates and indices be
  // set once; later frames change positions only.
  _dynamicVertices.assign(4 * static_cast<size_t>(maxElementCount), {});
  _validVerticesCount = 0;
  std::vector<Vec2> uv;
  std::vector<uint32_t> indices;
  for (uint32_t first = 0; first < _dynamicVertices.size(); first += 4) {
    uv.insert(uv.end(), {{0, 1}, {1, 1}, {1, 0}, {0, 0}});
    // Two triangles share the diagonal between corners 1 and 3: the first quad uses 0-1-3 and
    // 1-2-3, the second 4-5-7 and 5-6-7.
    indices.insert(indices.end(), {first, first + 1, first + 3, first + 1, first + 2, first + 3});
  }
  _dynamicMesh.emplace("PathwayToNemesis", DynamicMesh::Topology::Triangles);
  _dynamicMesh->SetPersistentVertices(_dynamicVertices);
  _dynamicMesh->SetPersistentUv0(uv);
  _dynamicMesh->SetPersistentIndices(indices);
}

void PathwayToNemesis::OnDisabled() {
  // The renderer lets go first, so that it isn't left with a mesh that the reset destroys.
  if (_meshRenderer) _meshRenderer->mesh = nullptr;
  _dynamicMesh.reset();
}

void PathwayToNemesis::OnFrame() {
  if (!Race::IsOn()) return;
  const size_t previousCount = std::exchange(_validVerticesCount, 0);
  Fill();
  // The frame in which the trail vanishes still gets through, because its old quads have to be
  // wiped from the mesh.
  if (previousCount == 0 && _validVerticesCount == 0) return;
  // The index list always covers the full buffer, so leftover quads are collapsed to a point:
  // after going from 40 vertices to 24, entries 24 to 39 become zero.
  for (size_t i = _validVerticesCount; i < previousCount; ++i) _dynamicVertices[i] = {};
  _dynamicMesh->Swap();
  _dynamicMesh->SetDynamicVertices(_dynamicVertices);
  _meshRenderer->mesh = _dynamicMesh->Current();
}

// Follows the shortest way from the end of the player's segment to the start of the nemesis's, and keeps to the lane
// that continues the player's across each crossroad. A segment may be longer than the view, so the trail ends at the
// nemesis and not with its segment.
void PathwayToNemesis::Fill() {
  const Ref<CarController> player = PlayerContext::Car();
  const Ref<CarController> nemesis = player ? NemesisManager::GetNemesisForCar(player) : nullptr;
  if (!nemesis) return;
  const RoadPosition& road = player->RoadState();
  const RoadLane& nemesisLane = RoadPositionStatic::GetCurrentLane(nemesis->RoadState());
  const std::optional<RoadLane::Edge>& start = RoadPositionStatic::GetCurrentLane(road).rightEdge;
  const std::optional<RoadLane::Edge>& target = nemesisLane.leftEdge;
  // Each way out here leaves the count at 0, and OnFrame then clears the trail. The visibility
  // test stands last as it casts a ray.
  if (!start || !target || IsBehind(*nemesis, *player) || CheckNemesisVisibility(*nemesis)) return;
  // Reached only when a trail is wanted, so the blend stands still while the nemesis is in sight
  // or behind.
  _laneBlend.Follow(road.laneIndexDesired);

  constexpr float segmentEnd = std::numeric_limits<float>::max();
  const Vec3 position = player->Object().Position();
  const RoadLane& playerLane = RoadPositionStatic::GetClosestLane(road);
  const float from = playerLane.GetClosestPoint(position).distance + offsetFromPlayerCar;
  const float to = nemesis->RoadState().splineParameter;
  if (nemesisLane.segment == playerLane.segment)
    return AddSegment(*playerLane.segment, playerLane.indexInSegment, from, to, position);

  int nextLane = playerLane.indexInSegment;
  const RoadSegment* lastSegment = nullptr;
  // Reversed so that the walk begins at the player: the first edge takes `from`, the last one
  // `to`, and segments between are laid in full.
  const auto path = Road::GetPathTo(*start->segmentEdge, *target->segmentEdge) | std::views::reverse;
  for (auto edge = path.begin(); edge != path.end(); ++edge) {
    const bool isFirst = edge == path.begin(), isLast = edge + 1 == path.end();
    const RoadSegment& segment = *(*edge)->segment;
    // A segment may have fewer lanes than the one before: index 3 becomes 1 where there are two.
    const int lane = std::min(nextLane, static_cast<int>(segment.Lanes().size()) - 1);
    const std::optional<RoadLane::Edge>& laneEnd = segment.Lanes()[static_cast<size_t>(lane)].rightEdge;
    // The lane is chosen on leaving a segment and needs the following edge, hence the test for the
    // last one. If no usable lane follows, the index is kept.
    if (!isLast && (*edge)->side != Side::Left && laneEnd) {
      const RoadLane* next =
          RoadPositionStatic::SelectNextLane(&*laneEnd, (*edge)->GetIndexLinkSegment(*edge[1]), true);
      if (next && !next->IsVoid()) nextLane = next->indexInSegment;
    }
    // A segment crossed from end to end appears with both its edges in a row. Edges of A, B, B, C
    // thus lay three segments, not B twice.
    if (std::exchange(lastSegment, &segment) != &segment)
      AddSegment(segment, lane, isFirst ? from : 0, isLast ? to : segmentEnd, position);
  }
}

void PathwayToNemesis::AddSegment(const RoadSegment& segment, int laneIndex, float from, float to,
                                  const Vec3& playerPosition) {
  const SplineCurve& curve = *segment.Lanes()[static_cast<size_t>(laneIndex)].fastSpline;
  // The lane that was left belongs to the player's own segment, so its index is brought into the
  // range of this one.
  const size_t laneLeft =
      std::min(static_cast<size_t>(std::max(_laneBlend.laneLeft, 0)), segment.Lanes().size() - 1);
  const auto& pointsLeft = segment.Lanes()[laneLeft].fastSpline->Points();
  const auto& points = curve.Points();
  // A full buffer ends the trail early. Its size is a multiple of four, so a quad that is begun
  // always fits.
  for (size_t i = 0; i < points.size() && _validVerticesCount < _dynamicVertices.size();
       i += dotsPeriodicity) {
    // Takes the points as evenly spread: point 300 of 1000 on a curve of 40 metres lies at 12
    // metres.
    const float distance = static_cast<float>(i) / static_cast<float>(points.size()) * curve.Length();
    if (distance < from || distance > to) continue;
    Vec3 position = points[i].position;
    // Points of equal index on both lanes are paired; past the end of the other curve, the point
    // stays on the present lane.
    if (_laneBlend.interpolationCoef < 1 && i < pointsLeft.size())
      position = LerpUnclamped(pointsLeft[i].position, position, _laneBlend.interpolationCoef);
    // The room around the car is checked in a straight line as well, since later segments start
    // from 0 and a bend may lead back to it.
    if (Distance(position, playerPosition) >= offsetFromPlayerCar) AddQuad(position, points[i].Rotation());
  }
}

void PathwayToNemesis::AddQuad(const Vec3& position, const Quat& rotation) {
  const float half = elementSize / 2;
  // The corners follow the order of the texture coordinates in OnEnabled. The height is rotated
  // along with them, so a quad keeps its distance from a sloping road.
  for (const Vec3& corner : {Vec3{-half, trailHeight, half}, Vec3{half, trailHeight, half},
                             Vec3{half, trailHeight, -half}, Vec3{-half, trailHeight, -half}})
    _dynamicVertices[_validVerticesCount++] = position + rotation * corner;
}

bool PathwayToNemesis::CheckNemesisVisibility(const CarController& nemesis) const {
  const Ref<Camera> camera = RaceCamera();
  const Vec3 position = nemesis.Object().Position();
  // Without a camera the nemesis counts as unseen, and the trail is drawn.
  if (!camera || !view.Contains(*camera, position)) return false;
  const Vec3 toCamera = camera->Object().Position() - position;
  std::array<RayHit, 5> hits;
  const int count =
      PhysicsWorld::Main().RayCastAll({position, Normalized(toCamera)}, Length(toCamera), Layers::all, hits);
  // One hit on something other than a car hides the nemesis. No hit at all means a clear line, as
  // the test holds for an empty range.
  return std::ranges::all_of(hits | std::views::take(count), [](const RayHit& hit) {
    const Ref<Body> body = hit.collider->AttachedBody();  // a car's helper shapes lie on layers of their own
    return (body ? body->Object() : hit.collider->Object()).layer == CarLayers::Car();
  });
}

void PathwayToNemesis::Describe(FieldTable& table) {
  table.Field("view", &PathwayToNemesis::view).Field("maxElementCount", &PathwayToNemesis::maxElementCount);
  table.Field("elementSize", &PathwayToNemesis::elementSize).Field("material", &PathwayToNemesis::material);
}
template struct Registered<PathwayToNemesis>;

// --- the pool of dots ---

void PathwayToNemesisController::LateInit() {
  if (!IsRaceWithOpponents()) return Destroy(Ref(Object()));
  for (int i = 0; i < poolCardinality; ++i)
    _inactiveObjects.emplace_back(Copy(dotPrototype, Object()))->SetActive(false);
}

SceneObject& PathwayToNemesisController::GetDot(const Vec3& position, const Quat& rotation) {
  if (_inactiveObjects.empty()) {
    // The pool grows by the missing dot and keeps it, since released dots come back to the same
    // list.
    LogWarning("Too few objects in dot pool. Instantiating happend.");
    _inactiveObjects.push_back(Copy(dotPrototype, Object()));
  }
  SceneObject& dot = *_activeObjects.emplace_back(_inactiveObjects.front());
  _inactiveObjects.erase(_inactiveObjects.begin());
  // Placed before it is activated, so it doesn't show up for a moment where it was last used. The
  // lift follows this object's up axis, not the dot's rotation.
  dot.SetPose(position + Object().Up() * trailHeight, rotation);
  dot.SetActive(true);
  return dot;
}

void PathwayToNemesisController::ReleaseDot(SceneObject& dot) {
  // A dot that isn't in use is ignored; otherwise a second release would put it in the pool twice
  // and lend it to two users.
  if (std::erase(_activeObjects, Ref(dot)) == 0) return;
  dot.SetActive(false);
  _inactiveObjects.push_back(dot);
}

void PathwayToNemesisController::ReleaseAllDots() {
  while (!_activeObjects.empty()) ReleaseDot(*_activeObjects.back());
}

bool PathwayToNemesisController::CheckNemesisVisibility(const CarController& nemesis) const {
  const Ref<Camera> camera = RaceCamera();
  return camera && view.Contains(*camera, nemesis.Object().Position());
}

float PathwayToNemesisController::CalculateInterpolationCoef(const CarController& playerCar) {
  // Each call moves the blend on by a step, so asking twice in a frame doubles its speed.
  _laneBlend.Follow(playerCar.RoadState().laneIndex);
  return _laneBlend.interpolationCoef;
}

void PathwayToNemesisController::Describe(FieldTable& table) {
  table.Field("dotPrototype", &PathwayToNemesisController::dotPrototype);
  table.Field("poolCardinality", &PathwayToNemesisController::poolCardinality);
  table.Field("view", &PathwayToNemesisController::view);
}
template struct Registered<PathwayToNemesisController>;

}  // namespace zr
