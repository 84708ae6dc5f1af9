/*
 * Plays screen effects for what happens to this player's car, through three components that work
 * independently. HUDCollisionFX turns damage dealt or received into a flash on the side it came
 * from, scaled by its share of the car's hit points. HUDDamageFXController fires one trigger for
 * damage and for deep dents, and HUDLastingFXController switches an animation on and off with an
 * effect of its type. The first two also listen to the car's own destructible, so those
 * subscriptions have to move when a car is attached.
 */
#include "ui/hud/cars/hit_effects.h"

#include "foundation/maths/math_utils.h"
#include "platform/animation/animator.h"
#include "platform/canvas/canvas.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collisions/collision_fx_manager.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/participants/player_context.h"
#include "race/upward/looks/crash_cameras.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<HUDCollisionFX>;
template struct Registered<HUDDamageFXController>;
template struct Registered<HUDLastingFXController>;
template struct Registered<HUDDamageScrollItem>;

// What happens to another human's car in an online race must not cover this player's screen.
static bool IsLocalPlayersCar(const CarController& car) {
  // A car may have no participant, so that is tested before the reference is taken. Such a car
  // doesn't count as the local player's.
  return car.Player() && PlayerContext::IsPlayer(*car.Player());
}

void HUDCollisionFX::OnCreated() {
  Init();
  RaceEventsMediator& bus = *RaceEventsMediator::Instance();
  bus.onDamageInflictedByPlayer.Add(
      this, [this](const Vec3& point, float damage) { ShowVFX(point, damage, true); });
  bus.onDamageInflictedByOpponent.Add(
      this, [this](const Vec3& point, float damage) { ShowVFX(point, damage, false); });
  // Moves the hit subscription along when the player gets another car. The call at the end of this
  // method covers a car that was attached before this component existed.
  bus.onAttachParticipantToCar.Add(this, [this](CarController& car, bool) {
    if (car.IsPlayer()) SetCarController(car);
  });
  CollisionProcessor& collisions = *CollisionProcessor::Instance();
  for (auto* event :
       {&collisions.onDamageByObstacle, &collisions.onDamageByWall, &collisions.onRoadCollision})
    event->Add(this, &HUDCollisionFX::OnCollision);
  SetCarController(PlayerContext::Car());
}

void HUDCollisionFX::SetCarController(Ref<CarController> car) {
  // Unsubscribes from the old car before the new one is stored, so at most one car is followed and
  // setting the same car twice doesn't double its flashes. Passing none just stops following.
  if (_carController) _carController->Destructible()->onHit.Remove(this, &HUDCollisionFX::OnHit);
  _carController = car;
  if (car) car->Destructible()->onHit.Add(this, &HUDCollisionFX::OnHit);
}

void HUDCollisionFX::OnCollision(Collidable& first, Collidable& second, const Vec3& point, float damage) {
  // These events also report collisions between other cars. While no car is followed, none may
  // match none here, but ShowVFX then returns at once.
  if (IsOneOf(_carController, first.GetCarController(), second.GetCarController()))
    ShowVFX(point, damage, false);
}

void HUDCollisionFX::OnHit(Collidable&, float damage, DamageType type, Ref<DamageDealer> dealer) {
  // An ability hit brings no contact point, so the dealer's position gives the direction. Without
  // a dealer there is no direction to show.
  if (type == DamageType::Ability && dealer) ShowVFX(dealer->Object().Position(), damage, false);
}

HUDCollisionFX::FXType HUDCollisionFX::SectorOf(const Vec3& localDirection) {
  using enum FXType;
  constexpr float sectorDegrees = 45;
  constexpr FXType onTheRight[] = {Top, TopRight, Right, BottomRight, Bottom},
                   onTheLeft[] = {Top, TopLeft, Left, BottomLeft, Bottom};
  // Height is dropped, so only the direction on the car's plane counts. The angle from straight
  // ahead says how far round, and the sign of x says which side. At 100 degrees, 100 / 45 - 0.5 is
  // about 1.7 and rounds up to 2, Right or Left. At exactly 67.5 the result is 1, which is the
  // sector nearer the front.
  const float angle = Angle({localDirection.x, 0, localDirection.z}, Vec3::Forward());
  // A border belongs to the front one.
  const int sector = std::max(ToInt(std::ceil(angle / sectorDegrees - 0.5f)), 0);
  // An x of zero means straight ahead or behind, where both tables hold the same entry.
  return localDirection.x > 0 ? onTheRight[sector] : onTheLeft[sector];
}

void HUDCollisionFX::ShowVFX(const Vec3& contactPoint, float damage, bool isDealt) {
  constexpr float leastShareToReplace = 0.75f;  // of a flash that still runs
  if (!_carController) return;
  // Measured against the followed car's maximum even when the damage was dealt to another car: 30
  // points for a car with 200 make 15 percent.
  const float percent = damage * 100 / _carController->Destructible()->maxHp;
  const FXType sector = SectorOf(_carController->Object().WorldToLocal().Point(contactPoint));
  const auto effect = std::ranges::find(fxsList, sector, &CollisionEffect::type);
  // Written as a negation so that a percentage that isn't a number, as from zero damage over a
  // zero maximum, is dropped too.
  if (!(percent > minDamagePercent) || effect == fxsList.end()) return;
  Animator& animator = *effect->root;
  animator.Object().SetActive(true);
  // Keeps a weak hit from cutting off a strong flash in the same sector. While one of 40 percent
  // runs, a hit of 25 is ignored and one of 30 or more replaces it. Once the animator is idle,
  // anything above the minimum shows.
  if (percent < leastShareToReplace * effect->damage && !animator.IsInState("Idle")) return;
  effect->damage = percent;
  const float strength = InverseLerp(minDamagePercent, maxDamagePercent, percent);
  animator.speed = Lerp(minDamageSpeed, maxDamageSpeed, strength);
  animator.Object().SetLocalScale({1, Lerp(minDamageScale, maxDamageScale, strength), 1});
  animator.Get<CanvasGroup>()->alpha = Lerp(minDamageIntensity, maxDamageIntensity, strength);
  // Both flags are written because the sector's previous flash may have left the other one set,
  // and before the trigger so that the transition it starts sees the new values.
  animator.SetBool("receiveDamage", !isDealt);
  animator.SetBool("dealDamage", isDealt);
  animator.SetTrigger("updateState");
}

// --- HUDDamageFXController ---

void HUDDamageFXController::OnCreated() {
  // The event is raised for other cars too. For those, Follow only removes a subscription, which
  // also covers a car that passes from this player to someone else.
  CarController::onAttachParticipant.Add(
      this, [this](CarController& car, bool) { Follow(car, IsLocalPlayersCar(car)); });
  CarController::onRelease.Add(this, [this](CarController& car) { Follow(car, false); });
  CollisionFxManager::onDented.Add(this, [this](CarController& car, float strength) {
    constexpr float deep = 0.3f;
    if (strength >= deep && IsLocalPlayersCar(car)) animator->SetTrigger("On");
  });
  if (const Ref<CarController> car = PlayerContext::Car())
    Follow(*car, true);  // it is spawned before the HUD
}

void HUDDamageFXController::Follow(CarController& car, bool follow) {
  // Removes first in either case. A car that is followed from OnCreated and then announced by the
  // attach event would otherwise fire the trigger twice per hit.
  car.Destructible()->onGetDamage.Remove(this, &HUDDamageFXController::OnGetDamage);
  if (follow) car.Destructible()->onGetDamage.Add(this, &HUDDamageFXController::OnGetDamage);
}

void HUDDamageFXController::OnGetDamage(Collidable&) { animator->SetTrigger("On"); }

// --- HUDLastingFXController ---

void HUDLastingFXController::OnCreated() {
  // Subscribes one handler to each event. The flag is captured by value because the loop variable
  // is gone by the time an effect arrives.
  for (const bool isAdded : {true, false})
    (isAdded ? EffectsManager::onAddEffect : EffectsManager::onRemoveEffect)
        .Add(this, [this, isAdded](const EffectData& effect) {
          if (effect.effectType == effectType && effect.carController &&
              IsLocalPlayersCar(*effect.carController))
            SetEffect(isAdded);
        });
  // The crash camera ends the animation early. When the effect itself is removed later, SetEffect
  // finds the state unchanged and does nothing.
  CrashCameras::onActivate.Add(this, [this] { SetEffect(false); });
}

void HUDLastingFXController::SetEffect(bool isActive) {
  // Sets a trigger only when the state really changes, so a repeated On or an Off without an On
  // can't wait in the animator and fire later.
  if (std::exchange(_isActive, isActive) != isActive) animator->SetTrigger(isActive ? "On" : "Off");
}

// The damage of an effect isn't listed, since ShowVFX writes it while the race runs.
void HUDCollisionFX::CollisionEffect::Describe(FieldTable& table) {
  table.Field("type", &CollisionEffect::type);
  table.Field("root", &CollisionEffect::root);
}

void HUDCollisionFX::Describe(FieldTable& table) {
  table.Field("minDamagePercent", &HUDCollisionFX::minDamagePercent);
  table.Field("maxDamagePercent", &HUDCollisionFX::maxDamagePercent);
  table.Field("minDamageScale", &HUDCollisionFX::minDamageScale);
  table.Field("maxDamageScale", &HUDCollisionFX::maxDamageScale);
  table.Field("minDamageSpeed", &HUDCollisionFX::minDamageSpeed);
  table.Field("maxDamageSpeed", &HUDCollisionFX::maxDamageSpeed);
  table.Field("minDamageIntensity", &HUDCollisionFX::minDamageIntensity);
  table.Field("maxDamageIntensity", &HUDCollisionFX::maxDamageIntensity);
  table.Field("fxsList", &HUDCollisionFX::fxsList);
}

void HUDDamageFXController::Describe(FieldTable& table) {
  table.Field("animator", &HUDDamageFXController::animator);
}

void HUDLastingFXController::Describe(FieldTable& table) {
  table.Field("effectType", &HUDLastingFXController::effectType);
  table.Field("animator", &HUDLastingFXController::animator);
}

}  // namespace zr
