/*
 * Links the charge's volumes to their effects: a collider entering one leads to damage, while a
 * car entering the other gets a brake input. Show switches the cover and both volumes together and
 * halves the height of the car's box. Setup must measure that box before Show can scale it.
 */
#include "race/gameplay/attack_abilities/car_ability_charge.h"

#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "race/car/controller/car_controller.h"
#include "race/car/input/car_input.h"
#include "race/gameplay/collidables/collidable.h"

namespace zr {

void CarAbilityCharge::OnCreated() {
  if (damageVolume) damageVolume->onDamageVolumeEnter.Add(this, &CarAbilityCharge::OnDamageVolumeEnter);
  if (brakeVolume) brakeVolume->onDamageVolumeEnter.Add(this, &CarAbilityCharge::OnBrakeVolumeEnter);
}

void CarAbilityCharge::Setup() {
  // Stops before measuring, since a box read while ducked would be kept as the full size: a height
  // of 1.2 would be stored as 0.6 and later duck to 0.3.
  Stop();
  _colliderSizeInitial = Get<BoxCollider>()->size;
  Show(false);
}

void CarAbilityCharge::Stop() {
  // Without this check, Setup would send ForceStop even when no charge is running.
  if (!IsActive()) return;
  ComponentAbility::Stop();
  Car().Input().SendInput(CarInput::TypeInput::ForceStop);
}

void CarAbilityCharge::Show(bool on) {
  constexpr Vec3 ducked{1, 0.5f, 1};
  SetActiveSafe(coverSurface, on);
  SetActiveSafe(damageVolume, on);
  SetActiveSafe(brakeVolume, on);
  BoxCollider& box = *Get<BoxCollider>();
  // Scales the stored size, not the current one, so repeated calls don't shrink the box further.
  // The centre stays, so top and bottom each lose a quarter of the height.
  box.SetBox(box.center, on ? Scale(_colliderSizeInitial, ducked) : _colliderSizeInitial);
  ShowFailLook(on);
}

void CarAbilityCharge::ShowFailLook(bool on) { visualFx->SetBool("Active", on); }

void CarAbilityCharge::OnDamageVolumeEnter(Collider& other) {
  if (const Ref<Collidable> victim = VictimOf(other)) DealDamage(*victim, damage);
}

void CarAbilityCharge::OnBrakeVolumeEnter(Collider& other) {
  const Ref<Collidable> car = Collidable::GetCarCollidable(other);
  // Leaves out the ability's own car, which would otherwise brake itself.
  if (car && car != Car().GetCollidable())
    car->GetCarController()->Input().SendInput(CarInput::TypeInput::PushBrakes);
}

void CarAbilityCharge::Describe(FieldTable& table) {
  using T = CarAbilityCharge;
  ComponentAbility::Describe(table);
  table.Field("damage", &T::damage)
      .Field("damageVolume", &T::damageVolume)
      .Field("brakeVolume", &T::brakeVolume);
  table.Field("coverSurface", &T::coverSurface).Field("visualFx", &T::visualFx);
}
template struct Registered<CarAbilityCharge>;

}  // namespace zr
