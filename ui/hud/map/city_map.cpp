/*
 * Shows the city map that belongs to the scene's MapPositionLocator and keeps markers on it.
 * OnCreated picks the map, records its resting scale, position and size, draws the roads and
 * subscribes to race events; with no matching map the object switches itself off. OnEnabled
 * rebuilds the markers from the cars, boss and phantom dog present at that moment, and events add
 * more while the map is shown. Markers come from a pool through SpawnMark and leave the list
 * through their own onDeactivate.
 */
#include "ui/hud/map/city_map.h"

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/pools/scene_object_pool.h"
#include "foundation/upward.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/rectangle.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/drawing/meshes/mesh.h"
#include "race/car/controller/car_controller.h"
#include "race/session/challenges/chalenge_abstract.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/events/trap_states.h"
#include "race/session/participants/participant.h"
#include "race/traps/bosses/boss_trap_controller.h"
#include "race/upward/looks/crash_cameras.h"
#include "ui/hud/map/map_object.h"
#include "ui/hud/map/roads_from_above.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<HudMap>;

void HudMap::OnCreated() {
  _instance = *this;
  const Ref<MapPositionLocator> locator = MapPositionLocator::Instance();
  // Points into maps, so that vector must not grow, shrink or be reordered afterwards.
  if (locator) _currentMapContent = FindEntry(maps, &MapContent::mapName, locator->mapName);
  if (!_currentMapContent) {
    if (locator) LogWarning("Map for current scene not found");  // only some cities have a map
    return Object().SetActive(false);
  }
  for (const MapContent& map : maps) SetActiveSafe(map.mapRect, &map == _currentMapContent);
  button->onClick.Add(this, &HudMap::OnScaleChange);
  const AnchoredRect& area = *_currentMapContent->mapRect;
  // The resting values are taken once, before any enlargement. ProcessScaling works from them and
  // not from the current ones, so its changes don't pile up from frame to frame. The size is also
  // what roads and markers are laid out in, so it must be known before DrawRoads.
  _initialScale = area.Object().LocalScale();
  _initialPosition = area.anchoredPosition;
  _initialMinimapSize = area.sizeDelta;
  SetActiveSafe(std::vector{iconGorvak, iconTaxi}, false);
  DrawRoads();
  Listen(locator->mapName);
}

void HudMap::DrawRoads() const {
  constexpr float step = 15;  // metres
  if (!_currentMapContent->roads) return;
  const std::shared_ptr<Mesh> roads = RoadsFromAbove(roadWidth, step);
  // Turns a mesh corner into canvas units from the map's lower left: a share of (0.5, 0.25) on a
  // map of 400 by 300 lands at (200, 75).
  const auto corner = [&](size_t index) {
    const Vec3& position = roads->vertices[roads->indices[index]].position;
    const Vec2 share = MapPositionLocator::Instance()->GetPositoinOnMap(position).position;
    return Vec2{share.x * _initialMinimapSize.x, share.y * _initialMinimapSize.y};
  };
  // The index list holds three entries for each triangle. Triangles are appended, so a second call
  // would draw the roads twice.
  for (size_t i = 0; i < roads->indices.size(); i += 3)
    _currentMapContent->roads->triangles.push_back({{corner(i), corner(i + 1), corner(i + 2)}, {}});
}

void HudMap::Listen(MapName city) {
  // Drops events that arrive while the map is off. OnEnabled looks up the cars, the boss and the
  // phantom dog afresh, so their markers aren't lost.
  const auto whileShown = [this](auto reaction) {
    return [this, reaction](auto&&... arguments) {
      if (IsActiveAndEnabled()) reaction(arguments...);
    };
  };
  CrashCameras::onActivate.Add(this, whileShown([this] { ActivateMap(false); }));
  CarController::onAttachParticipant.Add(this,
                                         whileShown([this](CarController& car, bool) { SpawnMarkCar(car); }));
  RaceEventsMediator::Instance()->onBossArrived.Add(
      this, whileShown([this] { OnBossCarSpawn(*BossTrapController::ActiveCar()); }));
  if (city == MapName::London)
    TrapStates::onPhantomDogActivate.Add(
        this, whileShown([this] { SpawnMark().InitPhantomDog(_initialMinimapSize); }));
  // What is subscribed below this return applies to the New York maps only.
  if (!IsOneOf(city, MapName::NewYork, MapName::NewYorkCuted)) return;
  TrapStates::onGatorActivate.Add(
      this, whileShown([this](SceneObject& gator) { SpawnMark().InitGator(_initialMinimapSize, gator); }));
  // The fixed traps are deliberately not wrapped in whileShown: OnEnabled doesn't restore their
  // icons, so a missed event would leave one in the wrong state.
  TrapStates::onGorvakActivate.Add(this, [this] { ShowFixedTrap(*iconGorvak, "Gorvak"); });
  TrapStates::onGorvakDeactivate.Add(this, [this] { iconGorvak->SetActive(false); });
  TrapStates::onTaxiActivate.Add(this, [this] { ShowFixedTrap(*iconTaxi, "Taxi"); });
  TrapStates::onTaxiDeactivate.Add(this, [this] { iconTaxi->SetActive(false); });
}

void HudMap::OnEnabled() {
  if (!_currentMapContent) return Object().SetActive(false);
  ActivateMap(true);  // a crash has hidden it
  // Without this, enabling the map again would give a car a second marker.
  ClearMapObjects();
  // Wrecked cars are included so that they keep a marker after the map has been hidden.
  for (const auto* cars : {&CarController::Instances(), &CarController::DestroyedInstances()})
    for (CarController* car : *cars) SpawnMarkCar(*car);
  if (const Ref<CarController> boss = BossTrapController::ActiveCar()) OnBossCarSpawn(*boss);
  if (TrapStates::phantomDogBody) SpawnMark().InitPhantomDog(_initialMinimapSize);
}

void HudMap::ActivateMap(bool active) const {
  SetActiveSafe(_currentMapContent->mapRect, active);
  SetActiveSafe(button, active);
}

// Only flips the direction. ProcessScaling does the moving, so a press halfway turns the
// transition round from where it stands.
void HudMap::OnScaleChange() {
  _isEnlarged = !_isEnlarged;
  buttonAnimator->SetTrigger(_isEnlarged ? "FadeIn" : "FadeOut");
}

// Eases the travelled share of scaleTime with a smooth step. With a scaleTime of 0.3 and a
// scaleValue of 1, 0.15 seconds give a way of 0.5, a growth of 0.5 and 1.5 times the resting
// scale. The position grows by the same factor, while the upward offset is complete once growth
// reaches 1, which is before the end if scaleValue is larger.
void HudMap::ProcessScaling() {
  _scaleTravel = MoveTowards(_scaleTravel, _isEnlarged ? scaleTime : 0, Time::Delta());
  const float way = InverseLerp(0, scaleTime, _scaleTravel);
  const float growth = scaleValue * way * way * (3 - 2 * way);
  AnchoredRect& area = *_currentMapContent->mapRect;
  area.Object().SetLocalScale(_initialScale * (1 + growth));
  area.anchoredPosition = _initialPosition * (1 + growth) + Vec2{0, destinationOffset * Clamp01(growth)};
}

void HudMap::ShowFixedTrap(SceneObject& icon, std::string_view trigger) const {
  icon.SetActive(true);
  _currentMapContent->mapAnimator->SetTrigger(trigger);
}

// Takes a marker from the pool and puts it under the map, so that it scales along. The caller has
// to follow up with one of the marker's Init methods, which give it its look and target.
HudMapObject& HudMap::SpawnMark() {
  HudMapObject& marker = *SceneObjectPool::Create(mapObjectPrefab);
  marker.Object().SetParent(_currentMapContent->mapRect->Object(), false);
  // A pooled marker may still carry the handler from its previous use.
  marker.onDeactivate.RemoveAll();
  marker.onDeactivate.Add(this,
                          [this](HudMapObject& gone) { std::erase(_mapObjects, Ref<HudMapObject>(gone)); });
  _mapObjects.push_back(marker);
  return marker;
}

void HudMap::SpawnMarkCar(CarController& car) {
  // A car without a participant is passed over here; onAttachParticipant brings it back once it
  // has one.
  if (car.Player() && !car.Player()->isNotPlayable) SpawnMark().Init(_initialMinimapSize, car);
}

void HudMap::SpawnMarkCampaign(const Vec3& position, float realSeconds) {
  SpawnMark().InitCampaignPoint(_initialMinimapSize, position, realSeconds);
}

void HudMap::SpawnMarkCampaignPath(const Vec3& from, const Vec3& to, float realSeconds) {
  SpawnMark().InitCampaignPath(_initialMinimapSize, from, to, realSeconds);
}

void HudMap::SpawnNotCompleteMarkCampaign(const Vec3& position, ChalengeAbstract& challenge) {
  // This overload ties the marker to the challenge's end and not to a number of seconds.
  SpawnMark().InitCampaignPoint(_initialMinimapSize, position, challenge);
}

void HudMap::OnBossCarSpawn(CarController& boss) { SpawnMark().InitBossCar(_initialMinimapSize, boss); }

void HudMap::ClearMapObjects() {
  // The list is emptied before the loop because each Deactivate can call the handler from
  // SpawnMark, which erases from _mapObjects and would otherwise invalidate the iteration.
  for (const Ref<HudMapObject>& marker : std::exchange(_mapObjects, {}))
    if (marker) marker->Deactivate();
}

void HudMap::MapContent::Describe(FieldTable& table) {
  table.Field("mapName", &MapContent::mapName);
  table.Field("mapRect", &MapContent::mapRect);
  table.Field("mapAnimator", &MapContent::mapAnimator);
  table.Field("roads", &MapContent::roads, "none");
}

void HudMap::Describe(FieldTable& table) {
  table.Field("maps", &HudMap::maps);
  table.Field("iconGorvak", &HudMap::iconGorvak);
  table.Field("iconTaxi", &HudMap::iconTaxi);
  table.Field("button", &HudMap::button);
  table.Field("buttonAnimator", &HudMap::buttonAnimator);
  table.Field("scaleValue", &HudMap::scaleValue);
  table.Field("scaleTime", &HudMap::scaleTime);
  table.Field("destinationOffset", &HudMap::destinationOffset);
  table.Field("roadWidth", &HudMap::roadWidth);
  table.Field("mapObjectPrefab", &HudMap::mapObjectPrefab);
}

}  // namespace zr
