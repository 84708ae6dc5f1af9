#pragma once

#include "platform/content/resources.h"

namespace zr {

// The templates of the effects of a launch from the grid.
class CountdownVFXSettings : public Asset {
 public:
  Ref<SceneObject> ExhaustEffectPrefab() const { return _exhaustEffectPrefab; }
  Ref<SceneObject> ElectricEffectPrefab() const { return _electricEffectPrefab; }
  Ref<SceneObject> WheelSmokeDragPrefab() const { return _wheelSmokeDragPrefab; }
  float PostStartDurationInSeconds() const { return _postStartDurationInSeconds; }

  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _exhaustEffectPrefab, _electricEffectPrefab, _wheelSmokeDragPrefab;
  float _postStartDurationInSeconds = 2;
};

}  // namespace zr
