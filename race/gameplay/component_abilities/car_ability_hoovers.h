#pragma once

#include <vector>

#include "platform/maths/curve.h"
#include "race/gameplay/component_abilities/component_ability.h"

namespace zr {

class PowerUp;

// A coin magnet. Coins within its radius are pulled to a point on the car, spiral from there into a second one while they
// shrink, and then lie where they were found again. It only moves them: collecting is the pick-ups' own business.
class CarAbilityHoovers : public ComponentAbility {
 public:
  float attractionRadius = 15;                  // metres around the car
  Vec3 attractionPoint;                         // in the car's frame
  Curve attractionForceOverDistanceNormalized;  // m/s² over the distance as a share of the radius
  float attractionDampingFactor = 0;            // share of a coin's speed lost per second
  float consumptionRadius = 1;  // metres around the attraction point in which the spiral starts
  Vec3 consumptionPoint;        // in the car's frame
  float consumptionTime = 2;    // seconds
  float consumptionRotationFactor = 0.5f;
  std::vector<Ref<SceneObject>> effectsToSwitch;  // shown by the fail display

  float CollectionRadius() const { return attractionRadius; }
  void ProcessAbility(float dt);  // finds coins and pulls them

  void OnFrame() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 protected:
  void ShowFailLook(bool on) override;

 private:
  struct AttractedCoin {
    Ref<PowerUp> powerUp;
    Vec3 velocity;
    Vec3 initialLocalPosition, initialScale;
    double lockConsumptionTime = 0;  // game time at which its spiral began

    void Restore() const;
  };

  Vec3 InWorld(const Vec3& offset) const { return Object().Position() + Object().Rotation() * offset; }
  std::vector<Ref<PowerUp>> CoinsAround(const Vec3& center, float radius) const;
  void SearchCoins();
  void Spiral(AttractedCoin& coin, float t, float dt) const;

  std::vector<AttractedCoin> _coinsInAttractionZone, _coinsInConsumptionZone;
};

}  // namespace zr
