#pragma once

#include <memory>
#include <vector>

#include "platform/scene/object.h"
#include "race/car/controller/car_startup_rpm_manager.h"

namespace zr {

class Animator;
class Image;
class Sprite;

// The launch gauge of the countdown: a needle over a dial with the car's zones, and at the start the verdict. Its
// animations hide it.
class HUDTachometer : public Component {
 public:
  struct GlowDot {
    Ref<Image> dotImage;
    float level = 0;  // revolutions above which it is lit
    static void Describe(FieldTable& table);
  };

  Ref<SceneObject> arrow;
  float maxDeviation = 90;  // degrees to the left at rest, and to the right at full revolutions
  Ref<Animator> animator;
  Color goodRangeColor, perfectRangeColor, overRangeColor;
  std::vector<Ref<Image>> glowDashes;           // evenly spaced along the dial
  std::vector<GlowDot> glowDots;                // at least four
  std::shared_ptr<Sprite> lightGood, lightBad;  // of the fourth

  void SetActive(bool active);  // false does nothing

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void SetupZones();
  void OnPlayerRpmChanged(float revolutions);
  void OnPlayerLaunched(LaunchZone zone);
  void PlayRaceStartAnimation(std::string_view state);

  float _perfectLimit = 1;
  bool _isHidingAnimationStarted = false;
  double _gameStartedLastCheckTime = 0;  // game time
};

}  // namespace zr
