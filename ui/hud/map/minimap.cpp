/*
 * Draws the minimap with a camera of its own, which looks at the player's car from above and
 * renders into a texture that a sprite on the HUD shows. Each late frame makes the texture if it
 * is missing, smooths the view direction from the road under the car, poses the camera by it and
 * then places a pooled marker before the camera for each car still racing. The markers pick their
 * own sprite and colour, and switch themselves off when their car is gone. Disabling the map gives
 * up markers and texture but keeps the camera.
 */
#include "ui/hud/map/minimap.h"

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/rectangle.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "platform/drawing/textures/texture.h"
#include "platform/particles/sprite_renderer.h"
#include "race/car/controller/car_controller.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/standings/race_leader_board.h"
#include "race/track/road_position_static.h"
#include "race/track/road_segment.h"
#include "ui/hud/map/roads_from_above.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<MinimapItem>;
template struct Registered<MinimapRoads>;
template struct Registered<HudMiniMapV2>;

// The car must already have its Player(), because the sprite is chosen at once and that reads the
// participant unchecked.
void MinimapItem::Setup(CarController& car) {
  _car = car;
  SetupSprite();
}

void MinimapItem::Activate() {
  Object().SetParent({});
  Object().SetActive(true);
}

// Dropping the car keeps a reused marker from starting with the old one. HudMiniMapV2 finds the
// inactive object in UpdateMarkers and takes the entry off its list.
void MinimapItem::Deactivate() {
  Object().SetPosition({});
  Object().SetActive(false);
  _car = {};
}

void MinimapItem::OnLateFrame() {
  _car && !_car->IsDestroy() && _car->Player() ? SetupSprite() : Deactivate();
}

void MinimapItem::SetupSprite() const {
  const Participant& racer = *_car->Player();
  const auto& standings = RaceScoreManager::Instance()->Standings();
  const bool isPlayer = PlayerContext::IsPlayer(racer);
  // A knockout race takes the leader from the score standings; while these are empty nobody leads.
  const bool isLeader = IsKnockoutRace() ? !standings.empty() && standings.front().participant.Get() == &racer
                                         : RaceLeaderBoard::PositionOf(racer) == 1;
  // With colorizeLeader off, a leading opponent of team 2 gets leaderCarSprite in noTeamColor, and
  // a team's colour again once overtaken.
  const bool hasTeamColor = racer.team >= 1 && !isPlayer && (!isLeader || colorizeLeader);
  spriteRenderer->sprite = isPlayer ? playerCarSprite : isLeader ? leaderCarSprite : opponentCarSprite;
  spriteRenderer->color = !hasTeamColor               ? noTeamColor
                          : IsPlayersTeam(racer.team) ? blueTeamColor
                                                      : orangeTeamColor;
}

void MinimapRoads::OnCreated() { Get<MeshRenderer>()->mesh = RoadsFromAbove(width, step); }

// --- HudMiniMapV2 ---

void HudMiniMapV2::OnEnabled() {
  if (Tutorial().IsTutorialEnabledAndStepNotComplete(TutorialStepName::Step2ReachFinish))
    return Object().SetActive(false);
  // OnDisabled keeps this reference, so enabling the map again reuses the camera instead of
  // copying the scene a second time.
  if (!_minimapCamera) _minimapCamera = Copy(scenePrefab)->GetInChildren<Camera>(true);
}

void HudMiniMapV2::OnDisabled() {
  for (const CarMarkerData& entry : std::exchange(_carMarkers, {})) SceneObjectPool::Destroy(entry.marker);
  if (image) image->sprite = nullptr;
  if (!_minimapCamera) return;
  _minimapCamera->Object().SetActive(false);
  // Without a target the next OnLateFrame calls CreateTexture, which fits the texture to the size
  // the picture has by then.
  _minimapCamera->target = nullptr;
}

void HudMiniMapV2::CreateTexture() {
  const Vec2 size = image->Area().Size();
  _minimapCamera->target = std::make_shared<RenderTexture>(ToInt(size.x), ToInt(size.y));
  _minimapCamera->target->name = "MiniMap";
  _minimapCamera->target->filter = Texture::Filter::Linear;
  _minimapCamera->SetAspect(size.x / size.y);
  image->sprite = std::make_shared<Sprite>(_minimapCamera->target);
}

void HudMiniMapV2::OnLateFrame() {
  if (!_minimapCamera->target) CreateTexture();
  const bool isStarted = RaceEndController::IsGameStarted();
  SetActiveSafe(image, isStarted);
  SetActiveSafe(bkg, isStarted);
  if (!isStarted) return;

  const Ref<CarController> car = PlayerContext::Car();
  const bool isDriving = car && !car->IsDestroy();
  // While the car flies or is missing, the time constant is held at 2 seconds, so after landing
  // the view turns more slowly than with the usual 0.75.
  if (!isDriving || car->IsInTheAir()) _rotationPeriodFilt.current = periodAfterJump;
  _minimapCamera->Object().SetActive(isDriving);
  // The camera draws only on frames when the refresh is due, though its pose and the markers are
  // updated on every driving frame.
  _minimapCamera->SetEnabled(_refresh.IsDue());
  if (!isDriving) return;
  // In the air the last directions found on the ground are held, so the map does not turn during a
  // jump.
  const Directions directions = car->IsInTheAir() ? _previous : FollowRoad(*car);
  // The view tilts from straight down towards the way ahead. At 60 degrees and a distance of 200
  // metres the camera is 100 metres above the car and about 173 behind it.
  const Quat rotation =
      Quat::LookAlong(directions.forward, directions.up) * Quat::AngleAxis(-cameraRotation, Vec3::Right());
  // Stored after FollowRoad has compared it with the new position, and during jumps too, so that a
  // long flight is not taken for a respawn on landing.
  _previousCarPosition = car->Object().Position();
  _minimapCamera->Object().SetPose(_previousCarPosition - rotation * Vec3::Forward() * cameraDistance,
                                   rotation);
  UpdateMarkers(directions);
}

HudMiniMapV2::Directions HudMiniMapV2::FollowRoad(const CarController& car) {
  constexpr float respawnDistance = 20;     // metres in one frame
  constexpr float leastUprightness = 0.5f;  // the cosine of 60 degrees
  // At 100 metres a second a car covers under 2 metres in a sixtieth of a second, so 20 in one
  // frame means that it was moved.
  const bool hasJumpedPlaces = Distance(car.Object().Position(), _previousCarPosition) >= respawnDistance;
  _rotationPeriodFilt.Apply(Time::Delta());
  for (ExpFilterVector3* filter : {&_roadRotationFilt, &_roadPlaneFilt}) {
    // Zero marks a filter as empty: follow then starts it at its target, and the view snaps to the
    // new place instead of swinging there.
    if (hasJumpedPlaces) filter->SetCurrent({});
    filter->SetT(_rotationPeriodFilt.current);
  }
  const RoadSegment* segment = RoadPositionStatic::GetSegment(car.RoadState());
  if (!segment) return {};

  const auto follow = [](ExpFilterVector3& filter, const Vec3& target, bool mayMove) {
    filter.desired = target;
    if (filter.Current() == Vec3::Zero()) filter.SetCurrent(target);
    if (mayMove) filter.Apply(Time::Delta());
    return filter.Current();
  };
  _previous.forward = follow(_roadPlaneFilt, segment->MapForward(), true);
  // The heading is laid into the plane across the smoothed view direction, so that has to be
  // computed first. It stands still while the car leans 60 degrees or more from the road.
  _previous.up =
      follow(_roadRotationFilt, Normalized(ProjectOnPlane(car.GetRoadSample().forward, _previous.forward)),
             Dot(car.Object().Up(), -_previous.forward) > leastUprightness);
  return _previous;
}

void HudMiniMapV2::UpdateMarkers(const Directions& directions) {
  constexpr float markerDepth = 30;  // metres before the camera; a racer lies a metre deeper for each place
  const auto isRacing = [](const CarController& car) {
    return !car.IsDestroy() && car.Player() && !car.Player()->isNotPlayable && !car.Player()->isRaceEnded;
  };
  // Finished entries go first, since the loops below dereference the car and its participant
  // without a check.
  std::erase_if(_carMarkers, [&](const CarMarkerData& entry) {
    const bool isOver = !entry.car || !isRacing(*entry.car) || !entry.marker->IsActive();
    if (isOver) SceneObjectPool::Destroy(entry.marker);
    return isOver;
  });
  for (CarController* car : CarController::Instances()) {
    if (!isRacing(*car) || FindEntry(_carMarkers, &CarMarkerData::car, Ref<CarController>(car))) continue;
    _carMarkers.push_back({car, SceneObjectPool::Create(minimapItemPrefab)});
    _carMarkers.back().marker->Setup(*car);
  }
  const SceneObject& camera = _minimapCamera->Object();
  for (const auto& [car, marker] : _carMarkers) {
    // The player lies at 30 metres, the leader at 31 and the fourth at 34. Depth does not shift or
    // shrink a marker, as the camera is orthographic.
    const float depth =
        markerDepth + float(car->IsPlayer() ? 0 : RaceLeaderBoard::PositionOf(*car->Player()));
    const Vec3 inPlane = ProjectOnPlane(car->Object().Position() - camera.Position(), camera.Forward());
    // Markers lie flat on the road's plane and follow its heading, not the car's. Under a tilt of
    // 60 degrees they look half as long, as the road does.
    marker->Object().SetPose(camera.Position() + inPlane + camera.Forward() * depth,
                             Quat::LookAlong(directions.forward, -directions.up));
  }
}

void MinimapItem::Describe(FieldTable& table) {
  table.Field("spriteRenderer", &MinimapItem::spriteRenderer);
  table.Field("playerCarSprite", &MinimapItem::playerCarSprite);
  table.Field("opponentCarSprite", &MinimapItem::opponentCarSprite);
  table.Field("leaderCarSprite", &MinimapItem::leaderCarSprite);
  table.Field("blueTeamColor", &MinimapItem::blueTeamColor);
  table.Field("orangeTeamColor", &MinimapItem::orangeTeamColor);
  table.Field("noTeamColor", &MinimapItem::noTeamColor);
  table.Field("colorizeLeader", &MinimapItem::colorizeLeader);
}

void MinimapRoads::Describe(FieldTable& table) {
  table.Field("width", &MinimapRoads::width);
  table.Field("step", &MinimapRoads::step);
}

void HudMiniMapV2::Describe(FieldTable& table) {
  table.Field("image", &HudMiniMapV2::image);
  table.Field("bkg", &HudMiniMapV2::bkg);
  table.Field("scenePrefab", &HudMiniMapV2::scenePrefab);
  table.Field("minimapItemPrefab", &HudMiniMapV2::minimapItemPrefab);
  table.Field("cameraRotation", &HudMiniMapV2::cameraRotation);
}

}  // namespace zr
