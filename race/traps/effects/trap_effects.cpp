/*
 * Carries out what traps do to a car over time. Create picks the class, stores the data and calls
 * Start, which gets the duration from the class's Init. Process then runs each frame and marks the
 * effect completed when its end time has passed or its car is gone. Fire and saw deal damage in
 * portions, a launch pushes the suspension, and a fireball effect holds a pooled ball that
 * explodes on a car. Abandon gives up what an effect holds.
 */
#include "race/traps/effects/trap_effects.h"

#include <array>

#include "foundation/containers/lists.h"
#include "foundation/maths/random_points.h"
#include "foundation/settings/collision_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/collidables/contacts.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/traps/effects/fireball.h"

namespace zr {

std::shared_ptr<IEffect> IEffect::Create(const EffectData& data) {
  std::shared_ptr<IEffect> effect;
  // Each effect type needs a case here, because the result is dereferenced right after the switch.
  switch (data.effectType) {
    using enum EffectsManager::EffectType;
    case Burner: effect = std::make_shared<EffectBurner>(); break;
    case Fireball: effect = std::make_shared<EffectFireball>(); break;
    case Nitrogen: effect = std::make_shared<EffectNitrogen>(); break;
    case Saw: effect = std::make_shared<EffectSaw>(); break;
    case Launcher: effect = std::make_shared<EffectLauncher>(); break;
  }
  // The data must be stored before Start, since the fireball's Init reads the parent from it.
  effect->_effectData = data;
  effect->Start();
  return effect;
}

void IEffect::Start() {
  _isCompleted = false;
  _lifeTime = 0;
  // Init returns seconds and the end is a game time: 5 seconds started at 100 end at 105.
  _lifeTimeEnd = Time::Now() + Init();
}

void IEffect::Reset() {
  if (!_effectData.carController) return LogError("Unable to reset. You should initialize effect first.");
  // What the last Start took is given back before Init takes it anew.
  Abandon();
  Start();
}

void IEffect::Process(float seconds) {
  // The sum doesn't decide the end; CheckLifeTime compares the game time with _lifeTimeEnd.
  _lifeTime += seconds;
  CheckLifeTime();
}

// A car that belongs to no pool goes without being released.
void IEffect::CheckLifeTime() { _isCompleted = _lifeTimeEnd <= Time::Now() || !_effectData.carController; }

// --- fire, saw and nitrogen ---

void DamagingEffect::SetDamage(DamageType type, float damagePerSecond, float period) {
  _type = type;
  // With 10 damage per second and a period of 0.5, each portion is 5.
  _oneTimeDamage = damagePerSecond * period;
  _period = period;
}

void DamagingEffect::Process(float seconds) {
  if (_nextDamageTime <= Time::Now() && Data().carController) {
    // At most one portion falls due per call, and the next is counted from now, so a long frame
    // isn't made up for. A restart leaves this time alone and brings no early portion.
    _nextDamageTime = Time::Now() + _period;
    Data().carController->Destructible()->DoDamage(_oneTimeDamage, {}, _type);
  }
  IEffect::Process(seconds);
}

float EffectBurner::Init() {
  const TrapsSettings::BurnerSettings& settings = GameplaySettings::Traps().burner;
  SetDamage(DamageType::Default, settings.damagePerSec, settings.damagePeriodicitySec);
  return settings.effectDurationSec;
}

float EffectSaw::Init() {
  const TrapsSettings::SawSettings& settings = GameplaySettings::Traps().saw;
  SetDamage(DamageType::Trap, settings.damagePerSec, settings.damagePeriodicitySec);
  // A saw effect ends when the car leaves the trap or is gone.
  return endless;
}

float EffectNitrogen::Init() { return GameplaySettings::Traps().nitrogen.effectDurationSec; }

// A driven car follows the road whatever pushes its body, so the push goes into its suspension.
void EffectLauncher::LaunchCar() const {
  // Flattening and normalising a random point gives a random horizontal direction of full
  // strength.
  const Vec3 direction = Normalized(ProjectOnPlane(InsideUnitSphere(), Vec3::Up()));
  Data().carController->NetworkProcessor().CarPhysics_AddSuspensionImpactForce(
      GameplaySettings::Traps().launcher.forceAmount, direction);
}

// --- the fireball ---

float EffectFireball::Init() {
  // This needs a FireballFabric in the scene and a parent in the data.
  _ball = FireballFabric::Instance()->GetBall(*Data().parent);
  _ball->onCollision.Add(this, &EffectFireball::OnCarCollision);
  _ball->onLost.Add(this, &EffectFireball::Abandon);
  return GameplaySettings::Traps().fireball.lifeTimeSec;
}

void EffectFireball::Process(float seconds) {
  IEffect::Process(seconds);
  // The manager drops completed effects without calling Abandon, so a ball that hit nothing is
  // returned here.
  if (IsCompleted()) Abandon();
}

void EffectFireball::Abandon() {
  // Emptying _ball first makes a second call harmless, and several paths lead here: the end of the
  // lifetime, a restart, a hit, a lost target and the car's release. It doesn't mark the effect
  // completed.
  const Ref<FireballController> ball = std::exchange(_ball, {});
  if (!ball) return;
  // A pooled ball serves other effects later, so this one has to stop listening before it goes
  // back.
  ball->onCollision.Remove(this, &EffectFireball::OnCarCollision);
  ball->onLost.Remove(this, &EffectFireball::Abandon);
  if (const Ref<FireballFabric> pool = FireballFabric::Instance()) pool->ReleaseBall(*ball);
}

float EffectFireball::GetDamageByDistance(float metres) {
  // With a damage of 80, a car at 0 metres takes 80, at 1 metre 10 and at 3 metres 1.25.
  return GameplaySettings::Traps().fireball.damage / ((metres + 1) * (metres + 1) * (metres + 1));
}

// The ball goes back first, because the damage may release the car that owns this effect.
void EffectFireball::OnCarCollision(const Contact& contact) {
  constexpr float upwardModifier = 2;  // metres by which the blast seems to come from below
  constexpr size_t mostColliders = 128;
  const TrapsSettings::FireballSettings& settings = GameplaySettings::Traps().fireball;
  // The blast is centred on the point of contact, but damage falls off from the position of the
  // struck object, so a car that is itself that object takes the full amount.
  const Vec3 point = FirstPointOf(&contact), struck = OtherObjectOf(contact).Position();
  Abandon();

  std::array<Ref<Collider>, mostColliders> colliders;
  const int count =
      PhysicsWorld::Main().OverlapSphere(point, settings.explosionRadius, Layers::allButIgnored, colliders);
  std::vector<Ref<Body>> bodies;
  // Several colliders can share one body. Listing each body once keeps a car from being pushed and
  // damaged for every collider.
  for (const Ref<Collider>& collider : std::span(colliders).first(count))
    if (const Ref<Body> body = collider->Get<Body>()) AddOnce(bodies, body);
  for (const Ref<Body>& body : bodies) {
    // Damage to an earlier car may have removed this body.
    if (!body) continue;
    body->AddExplosion(settings.explosionPower, point - Vec3::Up() * upwardModifier,
                       settings.explosionRadius);
    if (const Ref<CarController> car = body->Get<CarController>())
      car->Destructible()->DoDamage(GetDamageByDistance(Distance(car->Object().Position(), struck)));
  }
}

}  // namespace zr
