/*
 * Turns per-step requests for sliding tyres into smoke and skidmarks. Init sets up the wheels,
 * then Activate registers the component under its car's root object, where other code finds it,
 * and gives each wheel a drawer and default smoke. RequestEffect collects intensities, and OnStep
 * uses them up: it draws for wheels that slide on the ground and move, and stops the others.
 * Trigger volumes swap the kind of smoke through the same lookup. Deactivate undoes the
 * registration and hands back drawers and smoke.
 */
#include "graphics/car_fx/driving/car_wheels_friction_vfx.h"

#include <unordered_map>
#include <utility>

#include "graphics/car_fx/registry/car_pool_vfx.h"
#include "graphics/track_fx/skidmarks/skidmark_renderer.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_wheel_physics.h"
#include "race/gameplay/effects/vfx_particles_controller.h"
#include "race/session/events/car_lookup.h"

namespace zr {

template struct Registered<CarWheelSmokeManager>;
template struct Registered<CarWheelsFrictionVfxOverrideVolume>;

namespace {

// Keyed by the address of the car's root object. An entry exists from Activate until Deactivate.
struct FrictionEffects {
  std::unordered_map<const SceneObject*, Ref<CarWheelsFrictionVfx>> byRoot;
};

Ref<CarWheelsFrictionVfx> FrictionOf(Collider& collider) {
  const Ref<CarController> car = CarOf(collider);
  return car ? CarWheelsFrictionVfx::GetByRootGameObject(car->Object()) : nullptr;
}

}  // namespace

Ref<VFXParticlesController> CarWheelSmokeManager::Create(SmokeType type) const {
  const auto entry = std::ranges::find(_vfxs, type, &Data::type);
  return entry == _vfxs.end() ? nullptr : TakeFromPool(entry->vfx);
}

// Accepts none, so callers can release a wheel's smoke without checking that it has one.
void CarWheelSmokeManager::Release(Ref<VFXParticlesController> smoke) {
  if (!smoke) return;
  smoke->Stop();
  SceneObjectPool::Destroy(smoke);
}

Ref<CarWheelsFrictionVfx> CarWheelsFrictionVfx::GetByRootGameObject(const SceneObject& root) {
  const auto& byRoot = WorldState<FrictionEffects>().byRoot;
  const auto found = byRoot.find(&root);
  return found == byRoot.end() ? nullptr : found->second;
}

// Replaces all wheel entries, including their drawers and smoke, so it belongs before Activate,
// which fills those in.
void CarWheelsFrictionVfx::Init(std::span<const Ref<CarWheelPhysics>> wheels) {
  _wheelData.assign(wheels.size(), {});
  for (size_t i = 0; i < wheels.size(); ++i) {
    _wheelData[i].wheel = wheels[i];
    _wheelData[i].wheelWidth = wheels[i]->WheelWidth();
  }
}

void CarWheelsFrictionVfx::Activate() {
  const Ref<CarController> car = Object().GetInParents<CarController>(true);
  // Leaves _rootGameObject unset, so OnStep does nothing for a component that stands under no car.
  if (!car) return LogError("Wheel smoke vfx error");
  _rootGameObject = car->Object();
  WorldState<FrictionEffects>().byRoot[&car->Object()] = this;
  for (WheelData& data : _wheelData) {
    data.effectFactor = 0;
    data.skidmarkDrawer = SkidmarkRenderer::CreateDrawer();
  }
  ResetOverrideVfx();
}

void CarWheelsFrictionVfx::Deactivate() {
  // Searches by value, so an entry that another component has since put under the same root stays.
  std::erase_if(WorldState<FrictionEffects>().byRoot,
                [this](const auto& entry) { return entry.second.Get() == this; });
  // Also halts OnStep, which would otherwise use the drawers that are released below.
  _rootGameObject = {};
  for (WheelData& data : _wheelData) {
    SkidmarkRenderer::ReleaseDrawer(std::exchange(data.skidmarkDrawer, {}));
    CarWheelSmokeManager::Release(std::exchange(data.smokeController, {}));
  }
}

void CarWheelsFrictionVfx::OverrideVfx(SmokeType type) {
  const Ref<CarWheelSmokeManager> smokes = CarWheelSmokeManager::Instance();
  // Without a manager the wheels keep the smoke they have.
  if (!smokes) return;
  for (WheelData& data : _wheelData) {
    CarWheelSmokeManager::Release(data.smokeController);
    // Makes the next drawing step count as a change. If a tyre were mid-slide and this stayed
    // true, OnStep would see no difference and never start the new smoke.
    data.isActive = false;
    data.smokeController = smokes->Create(type);
    if (data.smokeController)
      data.smokeController->Stop();
    else
      LogError("Not enough smoke effects. ");
  }
}

void CarWheelsFrictionVfx::RequestEffect(const std::array<float, 4>& factors) {
  // Two requests of 0.3 and 0.7 within a step leave 0.7. Wheels beyond the fourth get none.
  for (size_t i = 0; i < std::min(factors.size(), _wheelData.size()); ++i)
    _wheelData[i].effectFactor = std::max(_wheelData[i].effectFactor, factors[i]);
}

bool CarWheelsFrictionVfx::WheelData::HasMoved() {
  constexpr float least = 0.01f;  // metres
  // The old point is replaced on every call, moved or not. Creeping by 0.005 a step therefore
  // never adds up to a movement.
  const Vec3 point = wheel->GroundInfoShared().point, way = point - std::exchange(previousPoint, point);
  return std::fabs(way.x) > least || std::fabs(way.y) > least || std::fabs(way.z) > least;
}

void CarWheelsFrictionVfx::OnStep() {
  constexpr float leastFactor = 0.01f;
  if (!_rootGameObject) return;
  for (WheelData& data : _wheelData) {
    // HasMoved comes last because it also stores the contact point, which is thus updated only
    // while the tyre is on the ground with a request.
    const bool isActive = data.effectFactor > leastFactor && data.wheel->IsOnGround() && data.HasMoved();
    if (isActive)
      Draw(data);
    else
      data.skidmarkDrawer->Empty();
    // The smoke is told only when the state flips, not in each step of a slide.
    if (std::exchange(data.isActive, isActive) != isActive && data.smokeController)
      data.smokeController->SetPlaying(isActive);
    // Uses up the request, so a tyre stops smoking in the first step for which nobody asks.
    data.effectFactor = 0;
  }
}

void CarWheelsFrictionVfx::Draw(const WheelData& data) const {
  constexpr float lift = 0.01f;  // metres
  const auto& [point, normal] = data.wheel->GroundInfoShared();
  // Takes the wheel's place along the road and the contact's height above it. With the normal
  // straight up, a wheel at (2, 0.4, 5) and a contact at (2.1, 0, 5.2) give (2, 0, 5), and the
  // mark is drawn at (2, 0.01, 5).
  const Vec3 underWheel = ProjectOnPlane(data.wheel->Object().Position(), normal) + Project(point, normal);
  data.skidmarkDrawer->Draw(underWheel + normal * lift, normal, data.effectFactor, data.wheelWidth);
  if (!data.smokeController) return;
  // Smoke comes from a manager, so a wheel that has some implies that there was one to ask for the
  // height. It faces the car's rear, with the road's normal as up.
  data.smokeController->SetTransform(point + normal * CarWheelSmokeManager::Instance()->SmokeHeightOffset(),
                                     Quat::LookAlong(-_rootGameObject->Forward(), normal));
}

void CarWheelsFrictionVfxOverrideVolume::OnTriggerEnter(Collider& other) {
  if (const auto friction = FrictionOf(other)) friction->OverrideVfx(_smokeType);
}

void CarWheelsFrictionVfxOverrideVolume::OnTriggerExit(Collider& other) {
  if (const auto friction = FrictionOf(other)) friction->ResetOverrideVfx();
}

void CarWheelSmokeManager::Data::Describe(FieldTable& table) {
  using T = Data;
  table.Field("type", &T::type);
  table.Field("vfx", &T::vfx);
}

void CarWheelSmokeManager::Describe(FieldTable& table) {
  using T = CarWheelSmokeManager;
  table.Field("vfxs", &T::_vfxs);
  table.Field("smokeHeightOffset", &T::_smokeHeightOffset);
}

void CarWheelsFrictionVfxOverrideVolume::Describe(FieldTable& table) {
  table.Field("smokeType", &CarWheelsFrictionVfxOverrideVolume::_smokeType);
}

}  // namespace zr
