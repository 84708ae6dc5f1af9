#pragma once

#include <memory>

#include "platform/content/resources.h"
#include "race/gameplay/fill_abilities/car_ability_abstract.h"
#include "race/gameplay/fill_abilities/sport_wall_effect.h"
#include "race/gameplay/trails/sport_dirt_effect.h"

namespace zr {

struct CarAbilitySettingsSport : Asset {
  Ref<SportDirtEffect> dirtTrailPrefab;
  Ref<SportWallEffect> wallPrefab;
  float smokeLifeTime = 0, wallLifeTime = 0;  // seconds

  static void Describe(FieldTable& table);
};

// Raises a wall behind the car, and lays a trail of dirt for as long as it is active.
class CarAbilitySport : public CarAbilityAbstract {
 public:
  std::shared_ptr<CarAbilitySettingsSport> settings;

  bool IsAvailable() const override { return CarAbilityAbstract::IsAvailable() && IsEngineRunning(); }
  void SetupInternal() override { TerminateOnSpawn(); }
  void ProcessInternal(float dt) override;
  void Terminate() override;

  static void Describe(FieldTable& table);

 protected:
  bool ApplyInternal() override;

 private:
  Ref<SportDirtEffect> _dirtEfect;  // made on first use, and kept
};

}  // namespace zr
