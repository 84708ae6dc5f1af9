/*
 * Puts the cars of the player's current fleet on the garage's platforms and swaps in single cars
 * for previews. The number of cars picks one arrangement of platforms. Two indices, one for the
 * arrangement and one for the platform within it, are the state that the lookups share. Fleet
 * notifications lead to a refresh of the whole arrangement, while SetCar changes one platform and
 * makes it the current one. The manager prewarms the car pool before it asks for its first
 * refresh, and passes on the rotation notifications of the mover.
 */
#include "ui/screens/garage/platforms/garage_platforms.h"

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "race/session/spawning/car_pool_temp.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/garage/gestures/garage_platforms_mover.h"
#include "ui/screens/garage/platforms/car_list_scene_car.h"
#include "ui/screens/garage/scene/race_garage_manager.h"
#include "ui/widgets/shared/widget_upgrade_popup.h"

namespace zr {

template struct Registered<GarageMainPlatform>;
template struct Registered<GaragePlatformsManager>;

namespace {

const std::vector<Fleet::CarPtr>& CarsOfCurrentFleet() {
  return Profile::Instance()->Fleets().CurrentFleet().SelectedCars();
}

// Switching on an effect that is still on from the last time would change nothing, so it goes off
// first and plays from its beginning.
void RestartEffect(Ref<SceneObject> effect) {
  SetActiveSafe(effect, false);
  SetActiveSafe(effect, true);
}

}  // namespace

Ref<GarageMainPlatform> GarageMainPlatform::Current() {
  const Ref<GaragePlatformsManager> manager = GaragePlatformsManager::Instance();
  return manager ? manager->MainPlatform() : nullptr;
}

Ref<GarageCarPlatform> GarageMainPlatform::CurrentCarPlatform() const {
  return At(InUse(), _currentCarPlatform);
}

Ref<SceneObject> GarageMainPlatform::CurrentCarPlatformTransform() const {
  return CurrentCarPlatform()->CarSlot();
}

GarageMainPlatform::CarPtr GarageMainPlatform::CurrentCar() const { return CurrentCarPlatform()->Car(); }

// The index is one less than the number of cars, kept within the arrangements there are. With
// three arrangements, an empty fleet or one car gives 0, three cars give 2, and five cars give 2
// as well. The settings must hold at least one arrangement.
size_t GarageMainPlatform::FleetArrangement() const {
  return std::clamp<size_t>(CarsOfCurrentFleet().size(), 1, _platforms.size()) - 1;
}

// Compares models and not base ids, so a car in another skin finds the platform where its model
// already stands. A lone platform accepts a car of any model; with several platforms and no match
// the result is null.
Ref<GarageCarPlatform> GarageMainPlatform::GetCarPlatform(const OwnedCar& car) const {
  for (const Ref<GarageCarPlatform>& platform : InUse())
    if (platform->Car() && platform->Car()->ModelId() == car.ModelId()) return platform;
  return InUse().size() == 1 ? InUse().front() : nullptr;
}

// The skin screen previews a car too, and a purchase there renews the fleet.
void GarageMainPlatform::UpdatePlatforms() {
  for (const char* screen : {"UpgradeScreen", "UnpackScreen", "CarView3DScreen", "SkinSelectScreen"})
    if (ScreensByName::IsTop(screen)) return;
  if (const size_t arrangement = FleetArrangement(); arrangement != _currentPlatform) {
    // Has to come before the index changes: ReleaseCars goes through InUse(), and would otherwise
    // leave the cars of the old arrangement standing.
    ReleaseCars();
    _currentPlatform = arrangement;
    // The old index may not exist in the new arrangement, for example 2 after a change from three
    // platforms to one.
    _currentCarPlatform = 0;
  }
  // The platforms set the count, not the cars. Cars beyond the largest arrangement are not shown,
  // and an empty fleet still resets what stands in entry 0.
  for (size_t i = 0; i < InUse().size(); i++) InUse()[i]->Reset(At(CarsOfCurrentFleet(), int(i)));
}

void GarageMainPlatform::SetCar(const CarPtr& car) {
  const Ref<RaceGarageManager> garage = RaceGarageManager::Instance();
  // While the map is the background the platforms stay as they are. Without a garage manager the
  // car is set all the same.
  if (!car || (garage && garage->GetState() == GarageState::Map)) return;
  const Ref<GarageCarPlatform> platform = GetCarPlatform(*car);
  if (!platform) return;
  // The platform came out of InUse(), so the search finds it, and from here on CurrentCar() and
  // the effects refer to it.
  _currentCarPlatform = int(std::ranges::find(InUse(), platform) - InUse().begin());
  platform->Reset(car);
  platform->RotateToGarageAngle();
}

void GarageMainPlatform::ShowOneCar(const CarPtr& car) {
  ReleaseCars();
  _currentPlatform = FleetArrangement();
  _currentCarPlatform = 0;
  // Puts the car on the first platform directly, so that the lookup by model in SetCar can find it
  // there even in an arrangement of several. SetCar then adds the turn to the garage angle.
  CurrentCarPlatform()->Reset(car);
  SetCar(car);
}

void GarageMainPlatform::ReleaseCars() {
  for (const Ref<GarageCarPlatform>& platform : InUse()) platform->ReleaseCar();
}

void GarageMainPlatform::ResetRotationCarPlatform() {
  for (const Ref<GarageCarPlatform>& platform : InUse()) platform->CarSlot()->SetLocalRotation({});
}

void GarageMainPlatform::ShowUpgradeVfx() { RestartEffect(_upgradeVfx); }

void GarageMainPlatform::ShowChangeSkinVfx() { RestartEffect(_changeSkinVfx); }

void GarageMainPlatform::OnUpgrade() {
  constexpr float longestEffect = 5;  // seconds
  // Each upgrade gets a copy of its own, so two within five seconds play side by side. The copy is
  // moved to the car before it is switched on.
  const Ref<SceneObject> effect = Copy(_improveVfx);
  effect->SetPosition(CurrentCarPlatformTransform()->Position());
  effect->SetActive(true);
  Destroy(effect, longestEffect);
}

void GarageMainPlatform::OnEnabled() {
  Fleet::onChangeCarFleet.Add(this, &GarageMainPlatform::UpdatePlatforms);
  PlayerFleet::onChangeFleet.Add(this, &GarageMainPlatform::UpdatePlatforms);
  WidgetUpgradePopup::onUpgrade.Add(this, &GarageMainPlatform::OnUpgrade);
  // Both effects wait hidden until a Show call; left on, they could play as soon as the garage
  // appears.
  SetActiveSafe(_upgradeVfx, false);
  SetActiveSafe(_changeSkinVfx, false);
}

void GarageMainPlatform::OnDisabled() {
  Fleet::onChangeCarFleet.Remove(this, &GarageMainPlatform::UpdatePlatforms);
  PlayerFleet::onChangeFleet.Remove(this, &GarageMainPlatform::UpdatePlatforms);
  WidgetUpgradePopup::onUpgrade.Remove(this, &GarageMainPlatform::OnUpgrade);
}

void GarageMainPlatform::CarPlatforms::Describe(FieldTable& table) {
  table.Field("carPlatforms", &CarPlatforms::carPlatforms);
}

void GarageMainPlatform::Describe(FieldTable& table) {
  using T = GarageMainPlatform;
  table.Field("platforms", &T::_platforms)
      .Field("carFloors", &T::_carFloors)
      .Field("improveVfx", &T::_improveVfx);
  table.Field("upgradeVfx", &T::_upgradeVfx).Field("changeSkinVfx", &T::_changeSkinVfx);
}

void GaragePlatformsManager::RepaintCarListSelectedCarSlot(const GarageCarPlatform::CarPtr& car) {
  _carListSelectedCar->Reset(car);
}

void GaragePlatformsManager::RepaintCarListInTeamCarSlot(const GarageCarPlatform::CarPtr& car) {
  _carListInTeamCar->Reset(car);
}

void GaragePlatformsManager::PlayUpgradeFx(std::string_view modelName) { _upgradeEffect->Play(modelName); }

void GaragePlatformsManager::LateInit() {
  CarPoolTemp::AllowCreatingInstance();
  std::vector<schema::CarBaseId> cars;
  // Cars without a prefab are left out, and two cars with the same base id give one entry.
  for (const Fleet::CarPtr& car : Profile::Instance()->Fleets().FleetCars())
    if (!CarInfo::TryGetPrefabByCarBaseId(car->BaseId()).empty()) AddOnce(cars, car->BaseId());
  CarPoolTemp::Instance()->PrewarmCars(cars);
  _mainPlatform->UpdatePlatforms();
}

void GaragePlatformsManager::OnEnabled() {
  _garagePlatformMover->onRotationStart.Add(this, &GaragePlatformsManager::OnRotationStart);
  _garagePlatformMover->onRotationStop.Add(this, &GaragePlatformsManager::OnRotationStop);
}

void GaragePlatformsManager::OnDisabled() {
  // The mover may already be gone when this is disabled, for example while the whole scene is torn
  // down. Then there is nothing to unsubscribe from.
  if (!_garagePlatformMover) return;
  _garagePlatformMover->onRotationStart.Remove(this, &GaragePlatformsManager::OnRotationStart);
  _garagePlatformMover->onRotationStop.Remove(this, &GaragePlatformsManager::OnRotationStop);
}

void GaragePlatformsManager::Describe(FieldTable& table) {
  using T = GaragePlatformsManager;
  table.Field("garagePlatformMover", &T::_garagePlatformMover).Field("mainPlatform", &T::_mainPlatform);
  table.Field("carListInTeamCar", &T::_carListInTeamCar).Field("carListSelectedCar", &T::_carListSelectedCar);
  table.Field("upgradeEffect", &T::_upgradeEffect);
}

}  // namespace zr
