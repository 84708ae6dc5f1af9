#pragma once

#include "ui/widgets/resources/profile_values.h"

namespace zr {

// The collector level and a bar of the points towards the next one. Levels that were gained meanwhile play one after the
// other, with a full bar each.
class UIProfileCollectorPointsValue : public BaseUIProfileValue {
 public:
  void Repaint() override;
  // The bar doesn't follow the profile, so there is nothing to set back when points leave for it.
  void UpdateCount(int delta) override {
    if (delta > 0) BaseUIProfileValue::UpdateCount(delta);
  }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void OnProfileUpdateInternal() override;
  std::string GetMoverTargetType() const override { return "collector_point"; }
  int GetCurrentProfileValue() const override;
  std::string GetCurrentProfileValueText() const override { return {}; }
  void ShowLevel(int level);

  // --- settings ---
  Ref<Label> _playerLevelLabel;
  Ref<Image> _playerExpBar;
  float _expBarSpeed = 1;  // whole bars a second
  Ref<Animator> _levelUpFx;
  Ref<SceneObject> _levelCollectFx;  // shown while the bar is full

  int _playerPrevLevel = 0;  // that the bar shows
};

}  // namespace zr
