#pragma once

#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "platform/scene/object.h"
#include "race/car/state/car_state.h"

namespace zr {

class Animator;
class CarBoostInputManager;
class CarController;
class ClipPlayer;
class Image;
class Label;
class Material;

// The bar of one nitro capacity. While it burns, a second bar marks the range in which another press starts the
// minigame's stronger boost.
struct HudEnergyBar {
  Ref<Image> nitroBar, enhancedBar;
  Ref<Animator> barAnimator;
  Ref<ClipPlayer> flareAnimaiton;

  void Init(float enhancedLevel, float enhancedFakeAdd);
  void Update(bool isActive, float value, bool isMinigameAvailable, bool isMinigameActive);
  void Refill(bool restart) const;
  void InstantSpend() const;
  void StopAnimation() const;

  static void Describe(FieldTable& table);

 private:
  enum class Flare { None, Purple, Blue };

  float _enhancedFill = 0;  // share of a capacity
  Flare _flareAnimState = Flare::None;
};

// The player's nitro: its three capacities, the strip in which the next one gathers, and the minigame's flame.
class HUDNitroAbilityBarV2 : public Component {
 public:
  std::vector<HudEnergyBar> energyBars;
  Ref<Image> accumulated, fillFlare;     // the strip, and the spark at its edge
  Ref<Animator> accumulatedBarAnimator;  // may be unset
  Ref<ClipPlayer> fillResetAnim, fillFlareAnim;
  std::string fillResetAnimName, fillFlareAnimName;
  Ref<Image> flameImage;  // may be unset, like its material
  std::shared_ptr<Material> flameMaterial;

  void SetupBars() const;
  void OnCarChanged(CarController& car);
  void ResetCachedCapaticorController() { _cachedCarController = {}; }

  void OnStarted() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  void SetMinigame(bool isActive);
  void UpdateFlame(const CarBoostInputManager& boost) const;
  void UpdateAccumulation(const CarBoostInputManager& boost);

  Ref<CarController> _cachedCarController;
  Ref<Animator> _animator;
  double _previousFillUpdateTime = -1;  // game time at which the strip last grew
  bool _isMinigame = false;
};

// Warns of an ability that threatens the player, or of the end of their own. A warning has to come in every frame.
class AbilityAlertUI : public Component {
 public:
  struct Data {
    std::string txt;
    CarAbilityType type = CarAbilityType::None;
    static void Describe(FieldTable& table);
  };

  Ref<SceneObject> alert;
  Ref<Label> messageTxt;
  std::vector<Data> messages;

  const Data* GetData(CarAbilityType type) const;  // null when it isn't listed
  void ProcessMessageEvent(CarAbilityType type);

  void OnCreated() override;
  void OnEnabled() override { _lastUpdate = std::numeric_limits<float>::lowest(); }
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  double _lastUpdate = 0;  // game time of the last warning
  CarAbilityType _current = CarAbilityType::None, _desired = CarAbilityType::None;
};

// Counts hidden pick-ups, once there are enough of them.
class HUDHidenPowerUpCounter : public Component {
 public:
  Ref<Label> text;
  std::string textPattern = "{0}";
  Ref<SceneObject> container;
  int countToShow = 1;

  void SetCount(int count) const;

  static void Describe(FieldTable& table);
};

}  // namespace zr
