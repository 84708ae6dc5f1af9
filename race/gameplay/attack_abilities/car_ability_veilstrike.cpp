/*
 * Multiplies the damage of the car's touch while the ability is on, and moves the hull along a
 * curve between the car and the camera. Show saves the old scale and starts Fly, which calls
 * PlaceHull once a frame; the flight back ends by restoring the scale. The saved scale also marks
 * that something is still to be undone, which OnDisabled then does at once. Setup has to run
 * first, while the hull is in its place with its own materials.
 */
#include "race/gameplay/attack_abilities/car_ability_veilstrike.h"

#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/material.h"
#include "platform/drawing/renderer.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collision_param.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/effects/active_camera.h"

namespace zr {

void CarAbilityVeilstrike::Setup() {
  _originalMaterials = movingObject->Get<Renderer>()->materials;
  _relativePositionOnCar = movingObject->LocalPosition();
  _relativeRotationOnCar = movingObject->LocalRotation();
}

void CarAbilityVeilstrike::OnFrame() {
  if (IsActive() && !Car().Destructible()->IsAlive()) Stop();
}

// A car that returns to its pool ends the flight, and has to come out again whole.
void CarAbilityVeilstrike::OnDisabled() {
  if (!_savedScaleDamage || !movingObject) return;
  Stop();
  // This comes after Stop, so that no flight is left to move the hull once it is placed by hand.
  _flight.Stop();
  // At 0 the camera's place and rotation have no weight, so the car's own object can stand in for
  // the camera.
  PlaceHull(returnTheHullBack, 0, Object());
  RestoreDamage();
}

// Applied again during the flight back, it keeps the value that it saved first.
void CarAbilityVeilstrike::Show(bool on) {
  if (on && !_savedScaleDamage) {
    float& scale = Get<CollisionParamCar>()->scaleDamage;
    _savedScaleDamage = scale;
    // A scale of 1 becomes 1.5 with the default multiplier; without the check above, a second
    // start during the flight back would make it 2.25.
    scale *= damageMultyplier;
  }
  // Two flights at once would both place the hull. The new one starts from its own end of the
  // curve, not from where the old one stopped.
  _flight.Stop();
  if (IsActiveAndEnabled()) _flight = StartRoutine(Fly(on ? shootOffTheHull : returnTheHullBack, !on));
}

void CarAbilityVeilstrike::RestoreDamage() {
  // A saved value must be present here, since it is read without a check.
  if (const Ref<CollisionParamCar> param = Get<CollisionParamCar>()) param->scaleDamage = *_savedScaleDamage;
  _savedScaleDamage.reset();
}

void CarAbilityVeilstrike::Fire(const std::string& trigger) const {
  if (!trigger.empty()) animator->SetTrigger(trigger);
}

// Without a camera the hull stays where it is.
Routine CarAbilityVeilstrike::Fly(const SplineItem& spline, bool isBack) {
  Fire(spline.startTrigger);
  const Ref<Camera> camera = ActiveRenderingCamera();
  // The camera is tested before each step, so losing it ends the loop early, and the damage is
  // still restored below.
  for (float elapsed = 0; camera; elapsed += Time::Delta()) {
    // With 0.5 seconds, 0.25 gives 0.5 and 0.6 gives exactly 1, which the test for the end relies
    // on. A duration of 0 gives 1 at once, without a division.
    const float share = elapsed < spline.seconds ? elapsed / spline.seconds : 1;
    PlaceHull(spline, isBack ? 1 - share : share, camera->Object());
    if (share == 1) break;
    co_await NextFrame();
  }
  if (isBack) RestoreDamage();
  Fire(spline.endTrigger);
}

// On a cubic Hermite curve between the two places.
void CarAbilityVeilstrike::PlaceHull(const SplineItem& spline, float t, const SceneObject& camera) const {
  // Both ends are computed anew in each call, so the curve follows the moving car and camera.
  const SceneObject& body = *movingObject->Parent();
  const Vec3 start = body.LocalToWorld().Point(_relativePositionOnCar),
             startTangent = body.Rotation() * spline.movementDirectionOnCar;
  const Vec3 end = camera.LocalToWorld().Point(spline.pointOnCamera),
             endTangent = camera.Rotation() * -spline.movementDirectionOnCamera;
  const float t2 = t * t, t3 = t2 * t;
  // At 0.5 the places weigh 0.5 each and the tangents 0.125 and -0.125; at 0 and 1 only the start
  // or the end place counts.
  movingObject->SetPose(start * (2 * t3 - 3 * t2 + 1) + startTangent * (t3 - 2 * t2 + t) +
                            end * (3 * t2 - 2 * t3) + endTangent * (t3 - t2),
                        Lerp(body.Rotation() * _relativeRotationOnCar,
                             camera.Rotation() * Quat::Euler(spline.eulersRotationOnCamera), t));

  materialPropertySetter.Set(*phantomBodyMaterial, spline.alpha.Evaluate(t));
  Renderer& hull = *movingObject->Get<Renderer>();
  // Every material slot gets the same phantom material, so the one value set above fades the whole
  // hull. The flight back ends at exactly 0, which brings the original materials back.
  hull.materials = t > 0 ? std::vector(hull.MaterialCount(), phantomBodyMaterial) : _originalMaterials;
  hull.SetEnabled(t < 1);
}

void CarAbilityVeilstrike::MaterialPropertySetter::Set(Material& material, float value) const {
  // For component 2 and value 0.4 the vector becomes 0, 0, 0.4, 0.
  auto part = [&](int index) { return index == component ? value : 0; };
  if (type == MaterialPropertyType::Float) material.Set(name, value);
  if (type == MaterialPropertyType::Vector) material.Set(name, Vec4{part(0), part(1), part(2), part(3)});
}

void CarAbilityVeilstrike::MaterialPropertySetter::Describe(FieldTable& table) {
  using T = MaterialPropertySetter;
  table.Field("name", &T::name).Field("type", &T::type).Field("component", &T::component);
}

void CarAbilityVeilstrike::SplineItem::Describe(FieldTable& table) {
  using T = SplineItem;
  table.Field("seconds", &T::seconds)
      .Field("alpha", &T::alpha)
      .Field("movementDirectionOnCar", &T::movementDirectionOnCar);
  table.Field("pointOnCamera", &T::pointOnCamera)
      .Field("movementDirectionOnCamera", &T::movementDirectionOnCamera);
  table.Field("eulersRotationOnCamera", &T::eulersRotationOnCamera)
      .Field("startTrigger", &T::startTrigger)
      .Field("endTrigger", &T::endTrigger);
}

void CarAbilityVeilstrike::Describe(FieldTable& table) {
  using T = CarAbilityVeilstrike;
  ComponentAbility::Describe(table);
  table.Field("movingObject", &T::movingObject)
      .Field("shootOffTheHull", &T::shootOffTheHull)
      .Field("returnTheHullBack", &T::returnTheHullBack);
  table.Field("phantomBodyMaterial", &T::phantomBodyMaterial)
      .Field("materialPropertySetter", &T::materialPropertySetter);
  table.Field("damageMultyplier", &T::damageMultyplier).Field("animator", &T::animator);
}
template struct Registered<CarAbilityVeilstrike>;

}  // namespace zr
