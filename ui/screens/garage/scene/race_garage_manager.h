#pragma once

#include <vector>

#include "foundation/startup/singletons.h"
#include "graphics/upward/crash_post_processor.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class CarListSceneCar;
class Race;
class RGStateCtrl;

// Decides which 3D set stands behind the screens: each state has controllers that show, create or load its objects. A
// screen names its state as `background`, or sets it when it is shown. In the garage's scene it also opens the main menu,
// and in a race scene it starts the race.
class RaceGarageManager : public SingletonDestructible<RaceGarageManager>, public CrashPostProcessor {
 public:
  using State = GarageState;

  struct StateData {
    State state = State::None;
    Ref<RGStateCtrl> controller;

    static void Describe(FieldTable& table);
  };

  static inline Notification<State> onStateChange;

  State GetState() const { return _state; }
  void SetState(State state);                                        // does nothing for the current one
  bool AutoStartRaceScreen() const { return _autoStartRaceScreen; }  // it stands in a race scene
  Ref<RGStateCtrl> GetControllerByState(State state) const;

  // The objects that three of the states create; null while the state is not the current one.
  Ref<SceneObject> CustomizeInstance() const { return InstanceOf(State::Customize); }
  Ref<SceneObject> UnpackingInstance() const { return InstanceOf(State::Unpacking); }
  Ref<SceneObject> UpgradeInstance() const { return InstanceOf(State::Upgrade); }
  Ref<CarListSceneCar> GetCarListSceneCarForUpgradeInstance() const;

  void ActivateCrashPostProcessor() override { ShowCrashPostProcessor(true); }
  void DeactivateCrashPostProcessor() override { ShowCrashPostProcessor(false); }
  static void ShowGarageScreen();

  void Init() override;
  void LateInit() override;
  void OnStarted() override;
  void OnBeforeDestroy() override;
  static void Describe(FieldTable& table);

 private:
  void OnBeforeScreenActivated(Ref<BaseScreen> screen);
  Ref<SceneObject> InstanceOf(State state) const;
  void ShowCrashPostProcessor(bool show);

  // --- settings ---
  bool _autoStartRaceScreen = false;
  std::vector<StateData> _states;  // several may name the same state
  Ref<SceneObject> _mainPostprocesor, _postprocessorCrashCamera;
  Ref<Race> _race;  // none in the garage

  State _state = State::None;
};

// Shows its objects in the listed states of the garage and hides them in all others, or the other way round.
class RaceGarageManagerObjectsVisible : public Component {
 public:
  std::vector<GarageState> states;
  bool visible = true;  // in those states
  std::vector<Ref<SceneObject>> objects;

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void Apply(GarageState state);
};

}  // namespace zr
