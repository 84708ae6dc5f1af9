#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class Animator;
class CarController;
class ProFlare;
class ProFlarePoolInstance;

// Keeps the lens flare of a stop light dark, in its own colour.
class CarStopLight : public Component {
 public:
  void OnEnabled() override { _flare = {}; }
  void OnStarted() override;
  void OnFrame() override;

 private:
  Ref<ProFlare> _flare;
  Ref<CarController> _carController;
  Color _baseColor;
};

// A turn signal that blinks when its car changes lanes. It is retired, and removes itself from whatever has it.
class CarTurnSignal : public Component {
 public:
  enum class Side { Left, Right, None };
  enum class State { TurnLeft, TurnRight, LaneSwitchLeft, LaneSwitchRight, None };

  void SetState(bool active, bool force);
  bool IsSignalActiveByTimer() const;
  void OnTurnLeft() { Turn(State::TurnLeft); }
  void OnTurnRight() { Turn(State::TurnRight); }
  void OnLaneSwitchLeft() { SwitchLane(State::LaneSwitchLeft); }
  void OnLaneSwitchRight() { SwitchLane(State::LaneSwitchRight); }

  void OnCreated() override { DestroyNow(Ref(*this)); }
  void OnEnabled() override;
  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  static constexpr float TurnDurationMultiplier = 1,
                         LaneSwitchDurationMultiplier = 1;  // of the clip's length
  static constexpr Side sidesByState[] = {Side::Left, Side::Right, Side::Left, Side::Right, Side::None};

  void Turn(State state);
  void SwitchLane(State state);
  bool IsOwnSide() const { return sidesByState[static_cast<size_t>(_state)] == _side; }

  Side _side = Side::Left;
  Ref<CarController> _car;

  Ref<ProFlarePoolInstance> _flarePoolInstance;
  Ref<Animator> _animator;
  State _state = State::None;
  double _signalLifetimeEnd = 0;             // seconds of game time
  float _turnTime = 0, _laneSwitchTime = 0;  // seconds
  bool _isActive = true;
};

// Four turn signals that follow the steering. It is retired too, and removes its whole object.
class CarTurnSignalV2 : public Component {
 public:
  static constexpr std::string_view TurnSignalsRootName = "turnsignals";
  static constexpr std::array<std::string_view, 4> locatorNames = {"leftfront", "rightfront", "leftback",
                                                                   "rightback"};

  void OnCreated() override { DestroyNow(Ref(Object())); }
  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  std::array<Ref<SceneObject>, 4> _turnLocators;  // in the order of their names
  Ref<CarController> _car;

  std::array<Ref<Animator>, 4> _animators;
};

// Finds the parts of a car by their names.
class CarVisibleElementsSelector : public Component {
 public:
  // Adds the topmost objects whose names contain `part`. Those that begin with `excludedPrefix` are skipped with all
  // below them.
  static void CollectObjectsWithSuffix(std::vector<Ref<SceneObject>>& found, const SceneObject& parent,
                                       std::string_view part, std::string_view excludedPrefix = {});
};

}  // namespace zr
