/*
 * A broken sign raises onActivated, and each idle group that lists the sign wakes its gators; a
 * car that then enters a gator's collider starts a chain of scripted steps from catch to sleep.
 * The steps move the car and the head frame by frame, while routines beside them open the collider
 * and deal the damage at the matching moments. Gator and steps share one victim, which may be
 * emptied on the way, and the chain still runs to its end. Its last step raises onGatorDeactivate,
 * which after a random wait stands the group's signs up and lets it be woken again.
 */
#include "race/creatures/gators/giant_gator.h"

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/creatures/gators/giant_gator_animations.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/effects/player_camera_shake.h"
#include "race/net/u_network.h"
#include "race/session/events/track_events.h"
#include "race/session/events/trap_states.h"
#include "race/session/participants/participant.h"
#include "race/upward/looks/camera_shakes.h"

namespace zr {

template struct Registered<GiantGator>;
template struct Registered<GiantGatorTriger>;
template struct Registered<GameplayGiantGator>;

// --- GiantGator ---

void GiantGator::OnCreated() {
  _collider = Get<Collider>();
  // Off until the gator has risen, so that a car passing over a sleeping one isn't caught.
  _collider->SetEnabled(false);
}

void GiantGator::Enable(CarController& car) {
  if (UNetwork::IsConnected()) return;
  // Kept until the bite, where Hurt uses it to tell a racer caught through another's waking from
  // one who woke the gator himself.
  _author = car.Player();
  if (!IsActiveAndEnabled()) return;
  _animation.Next<gator_steps::AnimationIdleAppear>({animator, animAppearTrigger, head});
  // The appear step is over at once, so the length of the clip has to time the collider; otherwise
  // a car could be caught before the gator is up.
  StartRoutine(EnableTriggerAsync(animator->ClipLength(animAppear)));
  TrapStates::onGatorActivate.SafetyInvoke(Object());
}

Routine GiantGator::EnableTriggerAsync(float delay) {
  co_await Seconds(delay);
  _collider->SetEnabled(true);
}

void GiantGator::OnFrame() {
  // Has to come before Animate, or the steps of this frame would still reach for the lost car.
  if (_victim.IsLost()) _victim.Release();  // the steps go on with an empty mouth
  _animation.Animate();
}

void GiantGator::OnTriggerEnter(Collider& other) {
  constexpr float slowestCatch = 10;  // metres per second, so that a standing car reaches the jaw too
  const Ref<CarController> car = other.Get<CarController>();
  // A wreck, or a car whose racer isn't playable, leaves the collider on, so the gator goes on
  // waiting.
  if (!car || !car->Player() || car->Player()->isNotPlayable || !car->Destructible()->IsAlive()) return;
  _victim.Choose(*car);
  _victim.Freeze(false);
  _catchPosition = car->Object().Position();
  _catchRotation = car->Object().Rotation();
  // The time that the car would need to reach the jaw at its own speed: 6 m at 30 m/s give 0.2 s,
  // while a standing car counts as 10 m/s and takes 0.6 s.
  const float catchTime =
      Distance(jaw->Position(), _catchPosition) / std::fmax(car->CurrentSpeedMs(), slowestCatch);
  _animation.Next<gator_steps::AnimationCatch>({head, jaw, Ref(_victim), catchTime});
  // One car per waking: a second one driving in finds the volume off until the gator has been
  // woken again.
  _collider->SetEnabled(false);
  StartRoutine(EnableBit(catchTime));
}

Routine GiantGator::EnableBit(float delay) {
  if (delay > 0) co_await Seconds(delay);
  // OnFrame may have released the car during the wait, so the jaws can close on nothing.
  if (_victim) Hurt(*_victim.Car());
  const Ref<Victim> car = _victim;
  // Chained even without a car, because the last step's notification is what brings the signs
  // back. The steps hold the victim by Ref and look at it anew, so they notice a release that
  // happens later.
  _animation
      .Next<gator_steps::AnimationBit>({animator, animBitTrigger, timeBit, jaw, car, head, throwDestination})
      ->Next<gator_steps::AnimationThrow>({head, car, timeSpit, lengthSpit, throwHighPoint, throwDestination})
      ->Next<gator_steps::AnimationHide>({animator, animHideTrigger})
      ->Next<gator_steps::AnimationSleep>({&TrapStates::onGatorDeactivate, Ref(Object())});
}

void GiantGator::Hurt(CarController& car) const {
  // Taken before the damage, so that the report below doesn't depend on what a wrecked car still
  // holds.
  const Ref<Participant> racer = car.Player();
  car.Destructible()->DoDamage(damage, car.Get<DamageDealer>(), DamageType::Trap);
  // Nobody is reported for a gator that he woke himself, nor when the waker has no car at the
  // moment. Whether the car is alive after the damage decides between the two events, and both
  // pass the racer who was bitten.
  if (racer && _author && _author != racer && _author->currentCarController)
    (car.Destructible()->IsAlive() ? GiantGatorEvents::onDamagedByGator
                                   : GiantGatorEvents::onDestructedByGator)
        .SafetyInvoke(*racer);
  ShakeCamera(car);
}

void GiantGator::ShakeCamera(const CarController& car) const {
  // The shake is optional, and a bitten rival doesn't shake the player's camera.
  if (shakeBit && car.IsPlayer()) Upward<CameraShakes>::Get().AddShake(*shakeBit);
}

void GiantGator::Describe(FieldTable& table) {
  using T = GiantGator;
  table.Field("head", &T::head).Field("jaw", &T::jaw).Field("animator", &T::animator);
  table.Field("damage", &T::damage).Field("timeBit", &T::timeBit).Field("timeSpit", &T::timeSpit);
  table.Field("throwDestination", &T::throwDestination).Field("lengthSpit", &T::lengthSpit);
  table.Field("throwHighPoint", &T::throwHighPoint).Field("shakeBit", &T::shakeBit);
}

// --- GiantGatorTriger ---

void GiantGatorTriger::OnBroken(DestructibleObstacle&, CarController& car) {
  SetActiveSafe(billboard, false);
  GiantGatorEvents::onActivated.SafetyInvoke(*this, car);
}

void GiantGatorTriger::OnRestore() { SetActiveSafe(billboard, true); }

void GiantGatorTriger::Describe(FieldTable& table) { table.Field("billboard", &GiantGatorTriger::billboard); }

// --- GameplayGiantGator ---

bool GameplayGiantGator::OptionsGiantGator::TryActivate(GiantGatorTriger& sign, CarController& car) {
  // While the group is awake its other signs can still be broken, but they wake nothing until
  // RestoreTriggers has run.
  if (isActivated || !Contains(trigers, Ref(sign))) return false;
  for (const Ref<GiantGator>& gator : giantGators) gator->Enable(car);
  return isActivated = true;
}

bool GameplayGiantGator::OptionsGiantGator::HaveTrigger(Ref<GiantGator> gator) const {
  return Contains(giantGators, gator);
}

void GameplayGiantGator::OptionsGiantGator::RestoreTriggers() {
  for (const Ref<GiantGatorTriger>& sign : trigers) {
    sign->Destructible()->Respawn();
    sign->OnRestore();  // a sign that still lies in sight was never switched off, and isn't told
  }
  isActivated = false;
}

void GameplayGiantGator::OnEnabled() {
  // Both notifications are global, so OnDisabled has to take out the same two, or they would go on
  // calling a disabled component.
  GiantGatorEvents::onActivated.Add(this, &GameplayGiantGator::OnActivateTrigger);
  TrapStates::onGatorDeactivate.Add(this, &GameplayGiantGator::OnGatorDeactivate);
}

void GameplayGiantGator::OnDisabled() {
  GiantGatorEvents::onActivated.Remove(this, &GameplayGiantGator::OnActivateTrigger);
  TrapStates::onGatorDeactivate.Remove(this, &GameplayGiantGator::OnGatorDeactivate);
}

void GameplayGiantGator::OnActivateTrigger(Component& sign, Ref<CarController> car) {
  // Signs of other groups report here too, so all groups are asked, and those that don't list the
  // sign refuse.
  for (OptionsGiantGator& group : options) group.TryActivate(*sign.Get<GiantGatorTriger>(), *car);
}

void GameplayGiantGator::OnGatorDeactivate(SceneObject& gator) {
  StartRoutine(RestoreTriggerDelayed(gator.Get<GiantGator>()));
}

Routine GameplayGiantGator::RestoreTriggerDelayed(Ref<GiantGator> gator) {
  constexpr int shortestDelay = 5, longestDelay = 9;  // seconds
  // Integer bounds make the wait a whole number of seconds, and the + 1 is there so that
  // longestDelay itself can be drawn.
  co_await Seconds(static_cast<float>(Random::Shared().Range(shortestDelay, longestDelay + 1)));
  // A gator may belong to several groups, and the first of a group's gators to hide is enough to
  // restore it.
  for (OptionsGiantGator& group : options)
    if (group.HaveTrigger(gator)) group.RestoreTriggers();
}

void GameplayGiantGator::OptionsGiantGator::Describe(FieldTable& table) {
  using T = OptionsGiantGator;
  table.Field("trigers", &T::trigers)
      .Field("giantGators", &T::giantGators)
      .Field("timeDuration", &T::timeDuration);
}

void GameplayGiantGator::Describe(FieldTable& table) { table.Field("options", &GameplayGiantGator::options); }

}  // namespace zr
