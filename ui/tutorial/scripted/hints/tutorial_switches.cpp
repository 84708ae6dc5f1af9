/*
 * Carries a step's switch-on and return to the hints that are bound to it. The static calls
 * broadcast step, state and id, and each component compares them with its own fields before it
 * changes its target. Activators and layer switches remember what they found and put it back on a
 * return, while accents go to fixed sorting orders. Components subscribe in OnCreated, so they
 * have to exist before the broadcast that is meant for them.
 */
#include "ui/tutorial/scripted/hints/tutorial_switches.h"

#include "foundation/objects/object_extensions.h"
#include "platform/canvas/canvas.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "platform/physics/physics.h"

namespace zr {

template struct Registered<TutorialComponentActivator>;
template struct Registered<TutorialLayerSwitch>;
template struct Registered<TutorialUIElementAccent>;

namespace {

// An empty id on either side matches: "part1" agrees with "part1" and with "", but not with
// "part2".
bool HintIdsAgree(std::string_view a, std::string_view b) { return a.empty() || b.empty() || a == b; }

}  // namespace

// Layer switches aren't included here. They react only to TutorialLayerSwitch's own Switch and
// Return.
void ShowTutorialHints(TutorialStepName step, std::string_view id) {
  TutorialComponentActivator::SwitchOn(step, id);
  TutorialUIElementAccent::Switch(step, id);
}

void ReturnTutorialHints(TutorialStepName step) {
  TutorialComponentActivator::Return(step);
  TutorialUIElementAccent::Return(step);
}

// --- TutorialComponentActivator ---

void TutorialComponentActivator::Describe(FieldTable& table) {
  using Self = TutorialComponentActivator;
  table.Field("component", &Self::component).Field("desiredState", &Self::desiredState);
  table.Field("desiredStep", &Self::desiredStep).Field("componentId", &Self::componentId);
  table.Field("isButton", &Self::isButton);
}

void TutorialComponentActivator::OnCreated() {
  if (!component) {
    LogError("Tutorial error: {0} component activator component missing", Name());
    // Leaves before subscribing, so no broadcast reaches an activator without a component.
    return SetEnabled(false);
  }
  onSwitch.Add(this, &TutorialComponentActivator::OnSwitch);
  // Has to come before State(), because _button decides whether the button's interactable flag or
  // the object's active flag is read and set.
  if (isButton) _button = component->Get<Button>();
  _initialState = State();
}

bool TutorialComponentActivator::State() const {
  return _button ? _button->interactable : component->IsActive();
}

void TutorialComponentActivator::SetState(bool state) const {
  if (_button)
    _button->interactable = state;
  else if (component)
    component->SetActive(state);
}

void TutorialComponentActivator::OnSwitch(TutorialStepName step, bool switchOn, std::string_view id) {
  if (step != desiredStep || !HintIdsAgree(id, componentId)) return;
  // An activator with the id "part1" goes back on a return for "part1" and on one without an id.
  if (switchOn)
    SwitchOn();
  else if (id.empty() || !componentId.empty())
    SwitchOff();
}

void TutorialComponentActivator::SwitchOn() {
  if (!component || component->IsActive() == desiredState) return;
  // The state is read anew here, so a return restores what was there just before the hint, not
  // what OnCreated saw. For a plain object, a repeated switch-on has already left above and can't
  // overwrite the saved state with the hint's own.
  _initialState = State();
  SetState(desiredState);
}

// --- TutorialLayerSwitch ---

void TutorialLayerSwitch::Describe(FieldTable& table) {
  using Self = TutorialLayerSwitch;
  table.Field("desiredStep", &Self::desiredStep).Field("target", &Self::target).Field("layer", &Self::layer);
  table.Field("optionallyActivate", &Self::optionallyActivate, "none");
}

void TutorialLayerSwitch::OnCreated() {
  onSwitch.Add(this, &TutorialLayerSwitch::OnSwitch);
  _initialLayer = target->layer;
}

void TutorialLayerSwitch::OnSwitch(TutorialStepName step, bool switchOn, std::string_view) {
  if (step != desiredStep) return;
  SetActiveSafe(optionallyActivate, switchOn);
  // A negative layer changes nothing. Only the target's own layer was saved, so on a return
  // everything below it takes that one too.
  if (const int wanted = switchOn ? Layers::Find(layer) : _initialLayer; wanted >= 0)
    SetLayerRecursively(*target, wanted);
}

// --- TutorialUIElementAccent ---

void TutorialUIElementAccent::Describe(FieldTable& table) {
  using Self = TutorialUIElementAccent;
  table.Field("desiredStep", &Self::_desiredStep).Field("clickable", &Self::_clickable);
  table.Field("componentId", &Self::_componentId);
}

void TutorialUIElementAccent::Init(TutorialStepName step, bool clickable, std::string id) {
  _desiredStep = step;
  _clickable = clickable;
  _componentId = std::move(id);
}

void TutorialUIElementAccent::OnCreated() {
  onSwitch.Add(this, &TutorialUIElementAccent::OnSwitch);
  // Either may be missing here. The first switch-on creates what is missing, and until there is a
  // canvas OnEnabled does nothing.
  _canvas = Get<Canvas>();
  _raycaster = Get<Raycaster>();
}

// Two steps end while their controls are hidden, and would leave them lifted.
void TutorialUIElementAccent::OnEnabled() {
  using enum TutorialStepName;
  if (!_canvas) return;
  if ((_desiredStep == Step8CarUpgrade || _desiredStep == Step8DailyTasksGarage) &&
      Tutorial().IsStepComplete(_desiredStep))
    _desiredSortingStateOnEnable = false;
  // Applies the last switched state again, so a switch that came while the control was hidden
  // takes effect when it appears.
  _canvas->overrideSorting = _desiredSortingStateOnEnable;
}

void TutorialUIElementAccent::OnSwitch(TutorialStepName step, bool switchOn, std::string_view id) {
  if (step == _desiredStep && HintIdsAgree(id, _componentId)) Switch(switchOn);
}

void TutorialUIElementAccent::Switch(bool state) {
  // Only a switch-on creates components. A return to a control that was never lifted finds no
  // canvas and ends below.
  if (state) {
    _canvas = GetOrCreate<Canvas>(this);
    _raycaster = GetOrCreate<Raycaster>(this);
    _canvas->SetEnabled(true);
    _raycaster->SetEnabled(true);
  }
  if (!_canvas) return;
  _canvas->overrideSorting = _desiredSortingStateOnEnable = state;
  // A lifted control gets 30 if it is clickable and 10 if not, and a return sets 1, whatever order
  // the canvas had before.
  _canvas->sortingOrder = !state ? returnedOrder : _clickable ? clickableOrder : plainOrder;
}

}  // namespace zr
