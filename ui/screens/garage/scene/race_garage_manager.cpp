/*
 * Switches the 3D set behind the screens. A screen that is about to be activated names a
 * background state; SetState turns off the controllers of the other states, turns on the one for
 * the new state and tells the listeners, among them the components that show or hide objects by
 * state. At its start the manager either launches the race of its scene or opens the garage
 * screen, unless a deep link is loading. On request it also swaps the main post processing for
 * that of the crash camera.
 */
#include "ui/screens/garage/scene/race_garage_manager.h"

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/deep_link_manager.h"
#include "platform/core/log.h"
#include "platform/drawing/device.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_starter.h"
#include "race/session/spawning/car_pool_temp.h"
#include "rendering/post/post_processor.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/garage/platforms/car_list_scene_car.h"
#include "ui/screens/garage/scene/state_controllers.h"

namespace zr {

namespace {

// Bringing up the scene makes one long frame, and putting the cars on the grid the next.
Routine StartRace(Ref<Race> race) {
  if (Device::IsOpen()) co_await NextFrame();
  // Checked after the wait, because the scene and its race may be gone by the next frame.
  if (race) RaceStarter::StartRaceOfScene(*race);
}

}  // namespace

template struct Registered<RaceGarageManager>;
template struct Registered<RaceGarageManagerObjectsVisible>;

// The other states are switched off first, so an object that several states share ends up shown.
void RaceGarageManager::SetState(State state) {
  // Setting the current state again must not disturb its objects or notify anyone.
  if (state == _state) return;
  // Stored before the controllers and listeners run, so that GetState() already gives them the new
  // state.
  _state = state;
  Ref<RGStateCtrl> current;
  for (const StateData& entry : _states) {
    if (entry.state == state)
      current = entry.controller;
    else
      entry.controller->SetActive(false);
  }
  if (current)
    current->SetActive(true);
  else
    LogError("Can't find controller for state {0}", state);
  // Sent even if no controller was found, since the state has changed all the same.
  onStateChange.SafetyInvoke(state);
}

Ref<RGStateCtrl> RaceGarageManager::GetControllerByState(State state) const {
  const StateData* entry = FindEntry(_states, &StateData::state, state);
  return entry ? entry->controller : nullptr;
}

// Only a controller that copies a template has an instance to give. For a state with another kind
// of controller, or with none, the cast yields null and so does this.
Ref<SceneObject> RaceGarageManager::InstanceOf(State state) const {
  const auto* controller = dynamic_cast<RGStateCtrlInstantiateObject*>(GetControllerByState(state).Get());
  return controller ? controller->Obj() : nullptr;
}

Ref<CarListSceneCar> RaceGarageManager::GetCarListSceneCarForUpgradeInstance() const {
  const Ref<SceneObject> instance = UpgradeInstance();
  return instance ? instance->GetInChildren<CarListSceneCar>() : nullptr;
}

void RaceGarageManager::ShowCrashPostProcessor(bool show) {
  // If the settings name no main object, the one of the running post processor is looked up on
  // first use and then kept.
  if (!_mainPostprocesor && PostProcessor::Instance())
    _mainPostprocesor = PostProcessor::Instance()->Object();
  // One goes off before the other comes on, so the two are not active together during the swap.
  SetActiveSafe(show ? _mainPostprocesor : _postprocessorCrashCamera, false);
  SetActiveSafe(show ? _postprocessorCrashCamera : _mainPostprocesor, true);
}

void RaceGarageManager::ShowGarageScreen() { GarageScreen::Show(); }

void RaceGarageManager::Init() {
  SingletonDestructible::Init();
  Upward<CrashPostProcessor>::Offer(this);
  // Has to be in place before OnStarted opens the garage screen, or the background of that first
  // screen would not be applied.
  ScreenController::Instance().beforeScreenActivated.Add(this, &RaceGarageManager::OnBeforeScreenActivated);
}

void RaceGarageManager::LateInit() {
  CarPoolTemp::AllowCreatingInstance();
  if (_race) _race->PrewarmCars();
}

// A deep link builds its own stack of screens.
void RaceGarageManager::OnStarted() {
  if (const Ref<PostProcessor> post = PostProcessor::Instance())
    post->restsWhileCovered = !_autoStartRaceScreen;
  if (_autoStartRaceScreen)
    StartRoutine(StartRace(_race));
  else if (!DeepLinkManager::IsLoading())
    ShowGarageScreen();
}

void RaceGarageManager::OnBeforeDestroy() { LogInfo("Destroy RaceGarageManager"); }

void RaceGarageManager::OnBeforeScreenActivated(Ref<BaseScreen> screen) {
  // A screen that leaves the background alone, or names None, keeps the set of the screen before
  // it.
  if (!screen || !screen->changeBackground || screen->background == State::None) return;
  // Remembered because SetState overwrites it. Drawing pauses only on a change from one set to
  // another: Upgrade to Customize pauses it, while None to Upgrade has no earlier picture to hold
  // and Upgrade to Upgrade changes nothing.
  const State before = _state;
  SetState(screen->background);
  // The old screen stays in front until the new one is painted, and the picture behind it with it. The end of the
  // screen change lets the scene be drawn again.
  if (const Ref<PostProcessor> post = PostProcessor::Instance();
      post && before != State::None && before != _state)
    post->Context().sceneRenderingEnabled = false;
}

void RaceGarageManager::StateData::Describe(FieldTable& table) {
  table.Field("state", &StateData::state).Field("controller", &StateData::controller);
}

void RaceGarageManager::Describe(FieldTable& table) {
  using T = RaceGarageManager;
  table.Field("autoStartRaceScreen", &T::_autoStartRaceScreen).Field("states", &T::_states);
  table.Field("mainPostprocesor", &T::_mainPostprocesor);
  table.Field("postprocessorCrashCamera", &T::_postprocessorCrashCamera).Field("race", &T::_race);
  table.Priority(100);  // It starts after everything that listens to the race.
}

void RaceGarageManagerObjectsVisible::OnEnabled() {
  RaceGarageManager::onStateChange.Add(this, &RaceGarageManagerObjectsVisible::Apply);
  // Notifications report changes only, so a component enabled in the middle of a state has to ask
  // for it, or its objects would keep their old look until the next change.
  if (const Ref<RaceGarageManager> manager = RaceGarageManager::Instance()) Apply(manager->GetState());
}

void RaceGarageManagerObjectsVisible::OnDisabled() {
  RaceGarageManager::onStateChange.Remove(this, &RaceGarageManagerObjectsVisible::Apply);
}

void RaceGarageManagerObjectsVisible::Apply(GarageState state) {
  // With visible false the test turns round: a listed state gives true == false and hides the
  // objects, an unlisted one gives false == false and shows them.
  SetActiveSafe(objects, Contains(states, state) == visible);
}

void RaceGarageManagerObjectsVisible::Describe(FieldTable& table) {
  using T = RaceGarageManagerObjectsVisible;
  table.Field("states", &T::states).Field("visible", &T::visible).Field("objects", &T::objects);
}

}  // namespace zr
