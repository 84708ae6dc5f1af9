/*
 * Runs a pooled map marker from one use to the next. An Init method sets the target and has Begin
 * reset what the last use left; OnFrame then moves the icon after its target and, for a car, picks
 * the look again from the car's state. Deactivate ends the use, whether called by a trap's or
 * car's event, a timer, a finished challenge or the map, and returns the marker to the pool. The
 * mark doubles as the sign of being in use, None meaning free.
 */
#include "ui/hud/map/map_object.h"

#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/rectangle.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "race/car/controller/car_controller.h"
#include "race/session/challenges/chalenge_abstract.h"
#include "race/session/events/trap_states.h"
#include "race/session/nemesis/nemesis_manager.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/track/road.h"
#include "ui/hud/map/map_position_locator.h"

namespace zr {

template struct Registered<HudMapObject>;

void HudMapObject::OnCreated() {
  // These subscriptions outlast a single use, so each handler first checks that the marker
  // currently stands for the thing that ended. Comparing the target keeps one gator's end from
  // removing another's marker.
  TrapStates::onGatorDeactivate.Add(this, [this](SceneObject& gator) {
    if (_mark == Mark::Gator && _target.Get() == &gator) Deactivate();
  });
  TrapStates::onPhantomDogDeactivate.Add(this, [this] {
    if (_mark == Mark::Phantom) Deactivate();
  });
  // Covers racers and boss cars alike, since both have the car's object as their target.
  CarController::onRelease.Add(this, [this](CarController& car) {
    if (_target.Get() == &car.Object()) Deactivate();
  });
}

void HudMapObject::Begin(Vec2 mapSize, Mark mark, Ref<SceneObject> target) {
  AnchoredRect& area = *Get<AnchoredRect>();
  area.SetAnchors({}, {});
  area.anchoredPosition = {};
  Object().SetLocalScale(Vec3::One());
  _mapSize = mapSize;
  _target = target;
  UpdateMark(mark);
}

void HudMapObject::Init(Vec2 mapSize, CarController& car) {
  _targetCar = car;
  Begin(mapSize, Mark::None, car.Object());
  // Begin was given no mark because the look depends on the car's state. Running a frame at once
  // picks the look and places the icon without a wait.
  OnFrame();
}

void HudMapObject::InitGator(Vec2 mapSize, SceneObject& gator) { Begin(mapSize, Mark::Gator, gator); }

void HudMapObject::InitBossCar(Vec2 mapSize, CarController& boss) {
  Begin(mapSize, Mark::Boss, boss.Object());
}

void HudMapObject::InitPhantomDog(Vec2 mapSize) { Begin(mapSize, Mark::Phantom, TrapStates::phantomDogBody); }

void HudMapObject::InitCampaignPoint(Vec2 mapSize, const Vec3& position, float realSeconds) {
  Begin(mapSize, Mark::Target, {});
  textCampaignTarget->text = "";
  // The point has no target to follow, so it is placed once here. This needs an entry for the mark
  // in looks, or there is no icon to place.
  _icon->anchoredPosition = OnMap(position);
  StartRoutine(DeactivateAfter(realSeconds));
}

void HudMapObject::InitCampaignPoint(Vec2 mapSize, const Vec3& position, ChalengeAbstract& challenge) {
  // The timer is set so long that it practically never ends; OnFrame removes the marker when the
  // challenge is finished.
  InitCampaignPoint(mapSize, position, std::numeric_limits<float>::max());
  _challenge = challenge;
}

void HudMapObject::InitCampaignPath(Vec2 mapSize, const Vec3& from, const Vec3& to, float realSeconds) {
  constexpr float step = 20;  // metres
  constexpr float anyDistance = std::numeric_limits<float>::max();
  InitCampaignPoint(mapSize, to, realSeconds);
  // The point's setup is reused for its reset and timer. Changing the mark swaps the icon, so the
  // new one has to be placed again below.
  UpdateMark(Mark::Path);
  textCampaignPath->text = "";
  _icon->anchoredPosition = OnMap(to);
  const Road::PositionOnSpline start = Road::FindClosestLane(from, anyDistance),
                               end = Road::FindClosestLane(to, anyDistance);
  // If no lane is found for one of the ends, the icon still shows the destination, only without a
  // line.
  if (start && end)
    DrawLine(Road::GetPointsPathTo(*start.lane, start.splinePosition, *end.lane, end.splinePosition, step));
}

// Draws each stretch between two points as a rectangle of two triangles. From (0, 0) to (10, 0)
// with a width of 4, side is (0, 2) and the corners lie at y -2 and 2. Fewer than two points leave
// the line empty.
void HudMapObject::DrawLine(const std::vector<Vec3>& points) const {
  lineCampaignPath->triangles.clear();
  for (size_t i = 1; i < points.size(); ++i) {
    const Vec2 a = OnMap(points[i - 1]), b = OnMap(points[i]);
    const Vec2 side = Normalized(Vec2{a.y - b.y, b.x - a.x}) * (lineWidth / 2);
    lineCampaignPath->triangles.push_back({{a - side, a + side, b + side}, {}});
    lineCampaignPath->triangles.push_back({{a - side, b + side, b - side}, {}});
  }
  SetActiveSafe(lineCampaignPath, true);
}

Routine HudMapObject::DeactivateAfter(float realSeconds) {
  co_await RealSeconds(realSeconds);
  Deactivate();
}

Vec2 HudMapObject::OnMap(const Vec3& position) const {
  const Vec2 share = MapPositionLocator::Instance()->GetPositoinOnMap(position).position;
  return {share.x * _mapSize.x, share.y * _mapSize.y};
}

void HudMapObject::OnFrame() {
  if (_challenge && _challenge->IsChallengeFinished()) return Deactivate();
  // Read before the icons are updated: in the frame of the wreck the mark changes and the new icon
  // is still placed once, and from the next frame on it stays put.
  const bool wasDestroyed = _mark == Mark::Destroyed;  // a wreck's marker stays where it was wrecked
  // Asks whether a car was assigned, not whether it still exists, so that UpdateCarIcons also runs
  // for a car that is gone and can remove the marker.
  if (_targetCar.Life() != LifeId()) UpdateCarIcons();
  if (_target && _icon && !wasDestroyed) _icon->anchoredPosition = OnMap(_target->Position());
}

// The order of the tests is the order of precedence: a wreck is shown as such even if it is the
// player's, and a nemesis in the lead shows as the nemesis.
void HudMapObject::UpdateCarIcons() {
  if (!_targetCar || !_targetCar->Object().IsActiveInHierarchy()) return Deactivate();
  if (_targetCar->IsDestroy()) return UpdateMark(Mark::Destroyed);
  if (_targetCar->IsPlayer()) return UpdateMark(Mark::Our);
  if (NemesisManager::GetNemesisForCar(PlayerContext::Car()) == _targetCar) return UpdateMark(Mark::Nemesis);
  UpdateMark(RaceScoreManager::Instance()->Leader() == _targetCar->Player() ? Mark::Leader : Mark::Other);
}

void HudMapObject::UpdateMark(Mark mark) {
  // Cars ask for their mark every frame; stopping here when it is unchanged keeps the animators
  // from being triggered again each time.
  if (std::exchange(_mark, mark) == mark) return;
  Object().name = "miniMapObject_" + ToText(mark);
  _icon = {};
  for (const MarkLook& look : looks) {
    SetActiveSafe(look.icon, look.mark == mark);
    if (look.mark == mark) _icon = look.icon;
    if (look.animator)
      look.mark == mark ? look.animator->SetTrigger(ToText(mark))
                        : look.animator->ResetTrigger(ToText(look.mark));
  }
}

void HudMapObject::Deactivate() {
  // Has to be read before UpdateMark clears the mark. A repeated call then finds None and stops
  // before notifying or returning the marker to the pool a second time.
  const bool wasInUse = _mark != Mark::None;
  UpdateMark(Mark::None);
  SetActiveSafe(lineCampaignPath, false);
  _target = {};
  _targetCar = {};
  _challenge = {};
  Object().SetActive(false);
  if (!wasInUse) return;
  onDeactivate.SafetyInvoke(*this);
  SceneObjectPool::Destroy(*this);
}

void HudMapObject::MarkLook::Describe(FieldTable& table) {
  table.Field("mark", &MarkLook::mark);
  table.Field("icon", &MarkLook::icon);
  table.Field("animator", &MarkLook::animator);
}

void HudMapObject::Describe(FieldTable& table) {
  table.Field("looks", &HudMapObject::looks);
  table.Field("textCampaignTarget", &HudMapObject::textCampaignTarget);
  table.Field("textCampaignPath", &HudMapObject::textCampaignPath);
  table.Field("lineCampaignPath", &HudMapObject::lineCampaignPath);
  table.Field("lineWidth", &HudMapObject::lineWidth);
}

}  // namespace zr
