/*
 * Moves coins through two lists, one for those being pulled and one for those in the spiral. While
 * the ability is active in a race, each frame first searches, which promotes pulled coins near the
 * attraction point and then takes up new ones, and afterwards pulls what the first list holds. The
 * second list is worked off whether the ability is active or not, until a coin's time is over.
 * Each entry carries the place and size to which its coin returns.
 */
#include "race/gameplay/component_abilities/car_ability_hoovers.h"

#include <algorithm>
#include <ranges>

#include "foundation/maths/random_points.h"
#include "foundation/objects/object_extensions.h"
#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/pickups/power_up.h"
#include "race/session/scene/race.h"

namespace zr {

// Show is not overridden here, so these effects belong to the fail display; Apply and Stop do not
// switch them.
void CarAbilityHoovers::ShowFailLook(bool on) { SetActiveSafe(effectsToSwitch, on); }

// Coins in the spiral finish it, also after the magnet has stopped.
void CarAbilityHoovers::OnFrame() {
  if (!Race::Instance()) return;
  if (IsActive()) ProcessAbility(Time::Delta());
  StopWithItsCar();

  // The share of the spiral that is over: with a consumptionTime of 2, a coin locked 0.5 s ago
  // stands at 0.25.
  auto progress = [&](const AttractedCoin& coin) {
    return static_cast<float>(Time::Now() - coin.lockConsumptionTime) / consumptionTime;
  };
  for (AttractedCoin& coin : _coinsInConsumptionZone) {
    if (coin.powerUp && progress(coin) < 1)
      Spiral(coin, progress(coin), Time::Delta());
    else
      coin.Restore();
  }
  std::erase_if(_coinsInConsumptionZone,
                [&](const AttractedCoin& coin) { return !coin.powerUp || progress(coin) >= 1; });
}

void CarAbilityHoovers::OnDisabled() {
  _coinsInAttractionZone.clear();
  // Coins caught in mid-spiral are shrunken and displaced, so they are put back at once instead of
  // waiting for a frame that will not come.
  for (const AttractedCoin& coin : std::exchange(_coinsInConsumptionZone, {})) coin.Restore();
}

void CarAbilityHoovers::AttractedCoin::Restore() const {
  if (!powerUp) return;
  powerUp->Object().SetLocalScale(initialScale);
  powerUp->Object().SetLocalPosition(initialLocalPosition);
}

std::vector<Ref<PowerUp>> CarAbilityHoovers::CoinsAround(const Vec3& center, float radius) const {
  // At most 64 colliders are looked at, and pick-ups of other kinds on the same layer take up
  // places among them.
  std::array<Ref<Collider>, 64> found;
  const int count =
      Object().InScene().Physics().OverlapSphere(center, radius, 1u << PowerUp::Layer(), found, true);
  std::vector<Ref<PowerUp>> coins;
  for (const Ref<Collider>& collider : found | std::views::take(count))
    if (const Ref<PowerUp> powerUp = collider->Get<PowerUp>();
        powerUp && powerUp->data.reward == PowerUpReward::Coin)
      coins.push_back(powerUp);
  return coins;
}

// Only a coin that is being pulled enters the spiral.
void CarAbilityHoovers::SearchCoins() {
  // This pass comes before the one that finds new coins, so a coin is pulled for at least one
  // frame before it can be promoted.
  for (const Ref<PowerUp>& coin : CoinsAround(InWorld(attractionPoint), consumptionRadius)) {
    const auto pulled = std::ranges::find(_coinsInAttractionZone, coin, &AttractedCoin::powerUp);
    if (pulled == _coinsInAttractionZone.end()) continue;
    pulled->lockConsumptionTime = Time::Now();
    pulled->initialScale = coin->Object().LocalScale();
    // The copy has to come before the erase, which invalidates the iterator. It keeps the velocity
    // and the place that were noted when the coin was found.
    _coinsInConsumptionZone.push_back(*pulled);
    _coinsInAttractionZone.erase(pulled);
  }
  for (const Ref<PowerUp>& coin : CoinsAround(Object().Position(), attractionRadius)) {
    auto isIn = [&](const std::vector<AttractedCoin>& zone) {
      return std::ranges::count(zone, coin, &AttractedCoin::powerUp) > 0;
    };
    // A spiralling coin can still lie within this radius. Without the second test it would be
    // pulled and spiralled at once, with its displaced position noted as the initial one.
    if (isIn(_coinsInAttractionZone) || isIn(_coinsInConsumptionZone)) continue;
    _coinsInAttractionZone.push_back({coin, {}, coin->Object().LocalPosition(), coin->Object().LocalScale()});
    coin->isDynamic = true;
  }
}

void CarAbilityHoovers::ProcessAbility(float dt) {
  // A coin that was collected on its way comes back at its own place, and must not be dragged off from there.
  std::erase_if(_coinsInAttractionZone, [](const AttractedCoin& coin) {
    return !coin.powerUp || !coin.powerUp->IsActiveAndEnabled();
  });
  SearchCoins();
  for (AttractedCoin& coin : _coinsInAttractionZone) {
    // The target is scattered anew for each coin and frame, but stays within half the radius in
    // which SearchCoins promotes.
    const Vec3 way =
        InWorld(attractionPoint) + InsideUnitSphere() * (consumptionRadius / 2) - coin.powerUp->Position();
    // The curve is read at the distance's share of the radius: 3 m away with a radius of 15 reads
    // it at 0.2.
    const Vec3 pull =
        Normalized(way) * attractionForceOverDistanceNormalized.Evaluate(Length(way) / attractionRadius);
    // Damping grows with speed and so limits it: a steady pull of 20 with a factor of 2 settles at
    // 10 m/s.
    coin.velocity += (pull - coin.velocity * attractionDampingFactor) * dt;
    coin.powerUp->Translate(coin.velocity * dt);
  }
}

// In small steps the coin is drawn onto a shrinking circle around a point that moves along the spiral's axis, takes on
// the car's velocity, and is swirled about the axis.
void CarAbilityHoovers::Spiral(AttractedCoin& coin, float t, float dt) const {
  constexpr int subSteps = 5;
  constexpr float stiffness = 0.05f, followCar = 0.05f;  // shares in each of them
  // Without this, h would be zero and the correction below would divide by it.
  if (dt <= 0) return;
  const Vec3 from = InWorld(attractionPoint), to = InWorld(consumptionPoint), axis = Normalized(to - from);
  const Vec3 center = Lerp(from, to, t), carVelocity = Car().GetCollidable()->Rigidbody()->Velocity();
  const float left = 1 - t, h = dt / subSteps;

  Vec3 position = coin.powerUp->Position();
  for (int i = 0; i < subSteps; ++i) {
    const Vec3 outwards = Normalized(position - center);
    const float tooFar = Distance(position, center) - consumptionRadius * left;
    // Dividing by h turns a distance into the speed that covers it in one sub-step. With dt 0.02,
    // h is 0.004; a coin 0.5 m too far out gets 0.5 * 0.05 / 0.004 = 6.25 m/s inwards, which
    // closes 0.025 m, or 5% of the gap, before the blend with the car's velocity. A coin inside
    // the circle has a negative tooFar and is pushed outwards.
    coin.velocity = Lerp(coin.velocity - outwards * (tooFar * stiffness / h), carVelocity, followCar);
    coin.velocity += Normalized(Cross(outwards, axis)) *
                     (Random::Shared().Range(1.0f, 2.0f) * left * consumptionRotationFactor);
    position += coin.velocity * h;
  }
  coin.powerUp->Object().SetLocalScale(coin.initialScale * left);
  coin.powerUp->Object().SetPosition(position);
}

void CarAbilityHoovers::Describe(FieldTable& table) {
  using T = CarAbilityHoovers;
  ComponentAbility::Describe(table);
  table.Field("attractionRadius", &T::attractionRadius).Field("attractionPoint", &T::attractionPoint);
  table.Field("attractionForceOverDistanceNormalized", &T::attractionForceOverDistanceNormalized);
  table.Field("attractionDampingFactor", &T::attractionDampingFactor)
      .Field("consumptionRadius", &T::consumptionRadius);
  table.Field("consumptionPoint", &T::consumptionPoint).Field("consumptionTime", &T::consumptionTime);
  table.Field("consumptionRotationFactor", &T::consumptionRotationFactor)
      .Field("effectsToSwitch", &T::effectsToSwitch);
}
template struct Registered<CarAbilityHoovers>;

}  // namespace zr
