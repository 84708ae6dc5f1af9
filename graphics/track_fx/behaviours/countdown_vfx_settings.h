/*
 * Holds effect templates and a duration as one asset: the values enter through the field table and
 * leave through the getters, which hand out references without creating anything.
 */
#pragma once

#include "platform/content/resources.h"

namespace zr {

class OverrevExhaustEffect;

// The templates of the effects of a launch from the grid.
class CountdownVFXSettings : public Asset {
 public:
  Ref<OverrevExhaustEffect> ExhaustEffectPrefab() const { return _exhaustEffectPrefab; }
  Ref<OverrevExhaustEffect> ElectricEffectPrefab() const { return _electricEffectPrefab; }
  Ref<SceneObject> WheelSmokeDragPrefab() const { return _wheelSmokeDragPrefab; }
  float PostStartDurationInSeconds() const { return _postStartDurationInSeconds; }

  static void Describe(FieldTable& table);

 private:
  Ref<OverrevExhaustEffect> _exhaustEffectPrefab, _electricEffectPrefab;
  Ref<SceneObject> _wheelSmokeDragPrefab;
  // Stays at 2 seconds unless the field table sets another.
  float _postStartDurationInSeconds = 2;
};

}  // namespace zr
