/*
 * Warns the player of rivals close behind, by markers at the screen's edge or along a mirror
 * strip, by fixed arrows, by arrows on the road and by a rendered rear view. The markers and
 * arrows all rest on MeasureRival, which gives a rival's distance and bearing or nothing. For the
 * markers, UpdateMarkers walks the opponents, asks the derived radar's Place for a position and
 * then hides distances that overlap. Nearly all of it runs each frame from the current player's
 * car, and the chase camera decides whether markers are placed. DistanceScaler stands apart and
 * sizes an object by its distance from that camera.
 */
#include "ui/hud/map/radar.h"

#include <algorithm>
#include <bit>
#include <span>

#include "foundation/localization/localization.h"
#include "foundation/maths/math_utils.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/destroy_for_server.h"
#include "foundation/upward.h"
#include "graphics/cameras/car_cameras_asset.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/rectangle.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/textures/texture.h"
#include "platform/physics/physics.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_network_processor.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/track/road.h"
#include "race/track/road_position_static.h"
#include "race/upward/looks/crash_cameras.h"
#include "race/upward/looks/race_cameras.h"
#include "rendering/shaders/plain_alpha_scope.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

// HUDRivalMarkers is abstract and not in this list; the radars derived from it are.
template struct Registered<HUDRadarCarMarker>;
template struct Registered<HUDRadar>;
template struct Registered<HUDRadarMirror>;
template struct Registered<HUDRadarFixedArrows>;
template struct Registered<HUDRearRadar>;
template struct Registered<HUDRearMirror>;
template struct Registered<DistanceScaler>;

namespace {

// As MeasureRival rejects rivals level with the car or ahead, the bearing stays below 90 degrees
// to either side.
struct RivalBehind {
  float distance = 0;  // metres
  float bearing = 0;   // degrees from straight behind, positive to the right
};

// Both cars need their Player(), since the teams are read through it. An empty reference is no
// rival, which lets callers pass an opponent who has no car.
bool IsRival(const CarController& car, Ref<CarController> other) {
  return other && other.Get() != &car && !AreTeamMates(car.Player()->team, other->Player()->team);
}

// None unless the rival is behind the car, within the range, and heads the same way to within the angle.
std::optional<RivalBehind> MeasureRival(const CarController& car, Ref<CarController> rival, float range,
                                        float maxAngle = 180) {
  // This test comes first because the lines below dereference the rival.
  if (!IsRival(car, rival)) return {};
  const Vec3 way = rival->Object().Position() - car.Object().Position(), forward = car.Object().Forward();
  // Squares are compared to spare a root. Two cars on the same spot give a dot product of 0 and
  // are rejected here, so no angle is taken from a vector without length.
  if (LengthSquared(way) > range * range || Dot(forward, way) >= 0 ||
      Angle(forward, rival->Object().Forward()) > maxAngle)
    return {};
  // A rival 4 metres behind and 3 to the right gives a distance of 5 and a bearing of about 37
  // degrees; to the left it would be -37.
  return RivalBehind{Length(way), Sign(Dot(car.Object().Right(), way)) * Angle(-forward, way)};
}

Ref<SceneObject> ChaseCameraObject() {
  const RaceCameras& cameras = Upward<RaceCameras>::Get();
  return cameras.IsMainCamera() ? cameras.CurrentCameraObject() : nullptr;
}

}  // namespace

// The pivot says which edge the marker touches and so how the arrow is turned: 180 degrees at the
// top, 0 at the bottom. Danger is a share of the range, so a lower value means a nearer rival.
void HUDRadarCarMarker::SetupArrow(Vec2 position, Vec2 pivot, float distance, float scale,
                                   float danger) const {
  constexpr float feetPerMetre = 3.28084f;
  AnchoredRect& area = *Get<AnchoredRect>();
  area.anchoredPosition = position;
  area.pivot = pivot;
  distanceText->text = Format(Localize("{0} ft"), RoundToInt(distance * feetPerMetre));
  const float angle = pivot.y > 0.5f ? 180 : pivot.x < 0.5f ? -90 : pivot.x > 0.5f ? 90 : 0;
  iconArrowImage->Object().SetLocalRotation(Quat::Euler(0, 0, angle));
  // With a threshold of 0.3 and a range of 30 metres, the arrow takes colorDanger below 9 metres.
  iconArrowImage->color = danger < dangerThreshold ? colorDanger : Color();
  Object().SetLocalScale(Vec3::One() * scale);
  SetVisible(true);
}

// Switches the three parts and leaves the object active. HideCoveredDistances may put out the text
// alone afterwards, and the next SetupArrow brings it back.
void HUDRadarCarMarker::SetVisible(bool visible) const {
  iconArrowImage->SetEnabled(visible);
  iconImage->SetEnabled(visible);
  distanceText->SetEnabled(visible);
}

// --- HUDRivalMarkers ---

void HUDRivalMarkers::OnCreated() {
  // Nothing in this class switches the object on again.
  CrashCameras::onActivate.Add(this, [this] { Object().SetActive(false); });
}

Ref<Camera> HUDRivalMarkers::ChaseCamera() {
  return ChaseCameraObject() ? ChaseCameraObject()->GetInChildren<Camera>() : nullptr;
}

std::optional<HUDRivalMarkers::Placement> HUDRivalMarkers::ProjectToEdge(const Camera& camera, Vec2 center,
                                                                         Vec2 point) {
  const Rect view = camera.PixelRect();
  const Vec2 way = point - center;
  // A level line meets neither edge, and the test also keeps the division from a zero. A line
  // flatter than the picture's diagonal would leave through a side.
  if (way.y == 0 || std::fabs(way.x / way.y) > camera.Aspect()) return {};
  const float edge = way.y > 0 ? view.height : 0;
  // In a view of 1920 by 1080 with the centre at 960, 540, the point 1100, 400 gives a slope of -1
  // and meets the bottom at x = 1500. The clamp matters when the centre is not the middle of the
  // view, as in HUDRadar.
  return Placement{{Clamp(center.x + way.x / way.y * (edge - center.y), 0, view.width), edge},
                   {0.5f, way.y > 0 ? 1.0f : 0.0f}};
}

// Without a car or chase camera it returns 0 and leaves the markers as they were. Place may rely
// on both, as it is called only after this check.
int HUDRivalMarkers::UpdateMarkers() {
  const Ref<CarController> car = PlayerContext::Car();
  const Ref<Camera> camera = ChaseCamera();
  if (!car || !camera) return 0;
  const std::vector<ParticipantPtr>& opponents = Race::Instance()->Opponents();
  // Has to precede the loop, which indexes the markers by opponent and keeps their addresses in
  // _shown.
  Create(int(opponents.size()));
  _shown.clear();
  for (int i = 0; i < std::ssize(opponents); ++i) {
    const Ref<CarController> rival = opponents[i]->currentCarController;
    // No angle is passed, so a rival counts whatever its heading.
    const std::optional<RivalBehind> behind = MeasureRival(*car, rival, maxLength);
    const auto place =
        behind && !camera->Sees(rival->CarSize()) ? Place(rival->Object().Position()) : std::nullopt;
    if (!place) {
      (*this)[i].SetVisible(false);
      continue;
    }
    // The same share drives size and colour: 15 of 30 metres gives 0.5 to the curve and to the
    // danger test.
    const float share = Clamp01(behind->distance / maxLength);
    (*this)[i].SetupArrow(place->position, place->pivot, behind->distance,
                          curveScaleByDistance.Evaluate(share), share);
    _shown.push_back({behind->distance, &(*this)[i]});
  }
  HideCoveredDistances();
  return int(_shown.size());
}

// Where two would lie on each other, the nearer rival's can be read.
void HUDRivalMarkers::HideCoveredDistances() {
  // Nearest first, so each label is tested against nearer ones that are already decided. A hidden
  // label covers nothing: if the second is hidden by the first, a third that meets only the second
  // stays.
  std::ranges::sort(_shown, {}, &Shown::distance);
  for (size_t i = 1; i < _shown.size(); ++i) {
    Label& text = *_shown[i].marker->distanceText;
    text.SetEnabled(std::ranges::none_of(std::span(_shown).first(i), [&](const Shown& nearer) {
      const Label& other = *nearer.marker->distanceText;
      return other.IsEnabled() && DoRectsMeet(text.Area().ScreenRect(), other.Area().ScreenRect());
    }));
  }
}

std::optional<HUDRivalMarkers::Placement> HUDRadar::Place(const Vec3& rival) const {
  const Camera& camera = *ChaseCamera();
  const Vec3 center = camera.WorldToScreen(PlayerContext::Car()->Object().Position()),
             seen = camera.WorldToScreen(rival);
  // A point behind the camera projects mirrored, so x is turned about the middle and y is negated.
  // In a view 1920 wide, 500, 900 becomes 1420, -900, which lies below the picture.
  const Vec2 point = seen.z < 0 ? Vec2{camera.PixelRect().width - seen.x, -seen.y} : Vec2{seen.x, seen.y};
  std::optional<Placement> place = ProjectToEdge(camera, {center.x, center.y}, point);
  if (!place) return {};
  // Marker 0 exists here, because Place runs inside the loop over at least one opponent, and its
  // parent's rectangle stands for that of all markers.
  const Rect room = (*this)[0].Get<AnchoredRect>()->ParentRect()->ScreenRect();
  const Vec2 nearest{Clamp(place->position.x, room.x, room.Right()),
                     Clamp(place->position.y, room.y, room.Top())};
  // Turns pixels from the rectangle's lower left into canvas units. If the radar is 720 units high
  // on 1080 pixels, 300 pixels become 200 units.
  place->position =
      (nearest - Vec2{room.x, room.y}) * (Get<AnchoredRect>()->Size().y / camera.PixelRect().height);
  return place;
}

void HUDRadarMirror::OnLateFrame() {
  if (!camera) return;
  // Each frame with a marker pushes the end forward. If the last one shows at 10 seconds, a
  // minTimeShow of 2 keeps the strip until 12.
  if (UpdateMarkers() > 0) _timeShow = Time::Now() + minTimeShow;
  mirror->SetEnabled(Time::Now() <= _timeShow);
}

std::optional<HUDRivalMarkers::Placement> HUDRadarMirror::Place(const Vec3& rival) const {
  const Rect view = camera->PixelRect();
  const Vec3 seen = camera->WorldToScreen(rival);
  // With y at 0 the line ends on the bottom edge at the point's own x, so the call mainly rejects
  // rivals beyond the sides of the picture.
  std::optional<Placement> place = ProjectToEdge(*camera, {view.width / 2, view.height / 2},
                                                 {seen.z < 0 ? view.width - seen.x : seen.x, 0});
  // Left and right are swapped as in a mirror: x = 100 in a view 400 wide lands at 600 on a strip
  // of 800.
  if (place) place->position = {(1 - place->position.x / view.width) * mirror->Area().Size().x, 0};
  return place;
}

// --- HUDRadarFixedArrows ---

void HUDRadarFixedArrows::OnDisabled() {
  // Otherwise the arrows would keep the state of the last frame.
  SetActiveSafe(std::vector{leftArrow, rightArrow, backArrow}, false);
}

void HUDRadarFixedArrows::OnFrame() {
  bool left = false, right = false, back = false;
  // Without a car, or while it flies, all three stay false and the arrows go out.
  if (const Ref<CarController> car = PlayerContext::Car(); car && !car->IsInTheAir())
    for (const ParticipantPtr& opponent : Race::Instance()->Opponents())
      if (const auto rival = MeasureRival(*car, opponent->currentCarController, maxLength, maxAngle))
        (rival->bearing > backAngelValue ? right : rival->bearing < -backAngelValue ? left : back) = true;
  leftArrow->SetActive(left);
  rightArrow->SetActive(right);
  backArrow->SetActive(back);
}

// --- HUDRearRadar ---

void HUDRearRadar::OnEnabled() { _car = Object().GetInParents<CarController>(); }

void HUDRearRadar::OnLateFrame() {
  // UpdateArrows stands last because it needs a car and changes the arrows, which should happen
  // only when the other tests pass.
  const bool isShown = _car && _car->Player() && _car->IsPlayer() && !_car->IsInTheAir() && UpdateArrows();
  if (isShown) LayOnRoad();
  animator->SetBool("View", isShown);
}

bool HUDRearRadar::UpdateArrows() const {
  size_t used = 0;
  for (const ParticipantPtr& opponent : Race::Instance()->Opponents()) {
    const auto rival = MeasureRival(*_car, opponent->currentCarController, maxLength, maxAngle);
    // When there are more rivals than arrows, the first in the order of the opponents get them,
    // not the nearest.
    if (!rival || used == arrows.size()) continue;
    const ArrowRootAndTextureRect& arrow = arrows[used++];
    const float share = rival->distance / maxLength;
    // A bearing beyond maxAngle turns the arrow no further: with both limits at 45, one of 60
    // still gives 45.
    arrow.root->SetLocalRotation(Quat::Euler(0, 0, Clamp(rival->bearing / maxAngle, -1, 1) * maxArrowAngle));
    arrow.root->SetActive(true);
    // The square keeps arrows large until a rival is far off: at half the range the scale is 2.5 -
    // 1.5 * 0.25 = 2.125.
    arrow.texture->SetLocalScale(Vec3::One() * Lerp(maxArrowScale, minArrowScale, share * share));
  }
  // Here the arrows keep their last pose, and hiding them is left to the animator's flag.
  if (used == 0) return false;
  for (size_t i = used; i < arrows.size(); ++i) {
    arrows[i].root->SetActive(false);
    arrows[i].texture->SetLocalScale(Vec3::One());
  }
  return true;
}

void HUDRearRadar::LayOnRoad() const {
  constexpr float reach = 10;  // metres
  const SceneObject& car = _car->Object();
  RayHit hit;
  // The ray starts a metre above the offset point, so it still meets the road when that point has
  // sunk slightly into it. On a miss the canvas stays where it was.
  if (!World::Current().ActiveScene().Physics().RayCast(
          {car.LocalToWorld().Point(currentOffset) + car.Up(), -car.Up()}, reach, Road::LayerMask(), hit))
    return;
  canvas->SetPosition(hit.point + hit.normal * currentOffset.y);
  // The cross product gives the car's heading within the road's surface. It is zero when the car
  // lies exactly on its side, and then the old rotation stays.
  if (const Vec3 along = Cross(car.Right(), hit.normal); along != Vec3::Zero())
    canvas->SetRotation(Quat::LookAlong(along, hit.normal) * currentRotation);
}

// --- HUDRearMirror ---

void HUDRearMirror::OnEnabled() {
  if (!CarCamerasAsset::ShowRearMirror) return Object().SetActive(false);
  const auto nearestPowerOfTwo = [](float length) {
    // Three quarters of a power is enough to reach it: 383 gives 256 and 384 gives 512.
    return int(std::bit_floor(ToInteger<unsigned>(length * 4 / 3)));
  };
  const Vec2 size = image->Area().Size();
  camera->target = std::make_shared<RenderTexture>(nearestPowerOfTwo(size.x), nearestPowerOfTwo(size.y));
  // Taken from the picture and not from the texture, whose sides were rounded separately;
  // stretched onto the picture, the view then has true proportions.
  camera->SetAspect(size.x / size.y);
  camera->SetEnabled(false);  // OnLateFrame runs it, so that its picture is opaque
  image->sprite = std::make_shared<Sprite>(camera->target);
}

void HUDRearMirror::OnLateFrame() {
  constexpr float behindShare = 0.75f;  // of the car's length
  const Ref<CarController> car = PlayerContext::Car();
  if (!car) return;
  if (!IsCarAlive(car)) return Object().SetActive(false);
  // Following the road's direction where it is known keeps the view steady while the car slides or
  // spins.
  const Quat along = car->NetworkProcessor().Road_PositionIsValid()
                         ? RoadPositionStatic::GetClosestPoint(car->RoadState()).rotation
                         : car->Physics().Rotation();
  const Vec3 forward = along * Vec3::Forward(), up = along * Vec3::Up();
  // Extents are half sizes, hence the 2. For a car 4.4 metres long and a near plane of 0.3 this is
  // 3.3 - 0.3 = 3, so the picture begins 3.3 metres behind the car's position. The maximum stops a
  // large near plane from moving the camera ahead of it.
  const float behind = std::max(behindShare * 2 * car->CarSize().extents.z - camera->nearPlane, 0.0f);
  camera->Object().SetPose(car->Physics().Position() + up * offsetCamera - forward * behind,
                           Quat::LookAlong(-forward, up));
  // Has to stay in scope until Render returns.
  const PlainAlphaScope plainAlpha;
  camera->Render();
}

// --- DistanceScaler ---

void DistanceScaler::OnCreated() { DestroyForServer(*this); }

void DistanceScaler::OnFrame() {
  constexpr float followRate = 4;  // per second: if slower, a plate that comes near would cover the road
  const Ref<SceneObject> camera = ChaseCameraObject();
  if (!camera) return;
  const float distance =
      Distance((targetWorldObject ? targetWorldObject : target)->Position(), camera->Position());
  // With limits of 0 and 100 metres, a linear curve and scales from 1 to 3, a distance of 25 gives
  // 1.5.
  const float scale =
      Lerp(minScale, maxScale, distanceSize.Evaluate(InverseLerp(minDistance, maxDistance, distance)));
  // At 60 frames a second each frame closes about a fifteenth of the gap.
  target->SetLocalScale(Lerp(target->LocalScale(), Vec3::One() * scale, Time::Delta() * followRate));
}

void HUDRadarCarMarker::Describe(FieldTable& table) {
  table.Field("iconArrowImage", &HUDRadarCarMarker::iconArrowImage);
  table.Field("iconImage", &HUDRadarCarMarker::iconImage);
  table.Field("distanceText", &HUDRadarCarMarker::distanceText);
  table.Field("colorDanger", &HUDRadarCarMarker::colorDanger);
  table.Field("dangerThreshold", &HUDRadarCarMarker::dangerThreshold);
}

// A derived radar with fields of its own has to call this from its Describe, as HUDRadarMirror
// does, or the shared ones are left out.
void HUDRivalMarkers::Describe(FieldTable& table) {
  AutoCreateInstances::Describe(table);
  table.Field("maxLength", &HUDRivalMarkers::maxLength);
  table.Field("curveScaleByDistance", &HUDRivalMarkers::curveScaleByDistance);
}

void HUDRadarMirror::Describe(FieldTable& table) {
  HUDRivalMarkers::Describe(table);
  table.Field("mirror", &HUDRadarMirror::mirror);
  table.Field("camera", &HUDRadarMirror::camera);
  table.Field("minTimeShow", &HUDRadarMirror::minTimeShow);
}

void HUDRadarFixedArrows::Describe(FieldTable& table) {
  table.Field("leftArrow", &HUDRadarFixedArrows::leftArrow);
  table.Field("rightArrow", &HUDRadarFixedArrows::rightArrow);
  table.Field("backArrow", &HUDRadarFixedArrows::backArrow);
  table.Field("maxLength", &HUDRadarFixedArrows::maxLength);
  table.Field("maxAngle", &HUDRadarFixedArrows::maxAngle);
  table.Field("backAngelValue", &HUDRadarFixedArrows::backAngelValue);
}

void HUDRearRadar::ArrowRootAndTextureRect::Describe(FieldTable& table) {
  table.Field("root", &ArrowRootAndTextureRect::root);
  table.Field("texture", &ArrowRootAndTextureRect::texture);
}

void HUDRearRadar::Describe(FieldTable& table) {
  table.Field("maxLength", &HUDRearRadar::maxLength);
  table.Field("maxAngle", &HUDRearRadar::maxAngle);
  table.Field("canvas", &HUDRearRadar::canvas);
  table.Field("animator", &HUDRearRadar::animator);
  table.Field("arrows", &HUDRearRadar::arrows);
  table.Field("maxArrowAngle", &HUDRearRadar::maxArrowAngle);
  table.Field("maxArrowScale", &HUDRearRadar::maxArrowScale);
  table.Field("minArrowScale", &HUDRearRadar::minArrowScale);
  table.Field("currentOffset", &HUDRearRadar::currentOffset);
  table.Field("currentRotation", &HUDRearRadar::currentRotation);
}

void HUDRearMirror::Describe(FieldTable& table) {
  table.Field("image", &HUDRearMirror::image);
  table.Field("camera", &HUDRearMirror::camera);
  table.Field("offsetCamera", &HUDRearMirror::offsetCamera);
}

void DistanceScaler::Describe(FieldTable& table) {
  table.Field("distanceSize", &DistanceScaler::distanceSize);
  table.Field("minDistance", &DistanceScaler::minDistance);
  table.Field("maxDistance", &DistanceScaler::maxDistance);
  // While both scales keep their default of 1, the target is drawn to scale 1 at any distance.
  table.Field("minScale", &DistanceScaler::minScale);
  table.Field("maxScale", &DistanceScaler::maxScale);
  table.Field("target", &DistanceScaler::target);
  table.Field("targetWorldObject", &DistanceScaler::targetWorldObject);
}

}  // namespace zr
