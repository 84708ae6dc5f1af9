/*
 * Gives the tutorial's scene components their behaviour, driven by the engine's callbacks at
 * creation, on enabling or in every frame. Some act once and leave their target alone afterwards,
 * others put their rule into force again each frame. Two connect to the steps: an enabled control
 * announces its step name through onElementEnable, which a step can wait for, and a key press goes
 * out through the same notification as a touch.
 */
#include "ui/tutorial/scripted/hints/tutorial_scene_components.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/text/text.h"
#include "platform/canvas/text/label.h"
#include "platform/input/input.h"
#include "race/car/controller/car_controller.h"
#include "race/session/participants/player_context.h"
#include "race/upward/car_plates.h"
#include "race/upward/player_name.h"
#include "ui/tutorial/scripted/hints/tutorial_tap_receiver.h"

namespace zr {

template struct Registered<TutorialElementNotification>;
template struct Registered<TutorialContentActivator>;
template struct Registered<TutorialObjectActivator>;
template struct Registered<TutorialHudActivator>;
template struct Registered<TutorialOverridePlayerVelocity>;
template struct Registered<TutorialSkipButton>;
template struct Registered<LabelSetPlayerName>;
template struct Registered<TutorialUIChildOrder>;
template struct Registered<TutorialKeyTap>;

namespace {

// The loop walks a copy of the child list, so it stays valid if code that runs on activation adds
// or reorders children.
void ActivateDescendants(const SceneObject& object) {
  for (SceneObject* child : std::vector(object.Children())) {
    child->SetActive(true);
    ActivateDescendants(*child);
  }
}

}  // namespace

void TutorialElementNotification::OnEnabled() {
  if (Tutorial().EnableTutorial()) onElementEnable.SafetyInvoke(stepName);
}

void TutorialContentActivator::OnCreated() {
  if (Tutorial().EnableTutorial()) ActivateDescendants(Object());
}

void TutorialObjectActivator::OnCreated() { SetActiveSafe(targets, true); }

void TutorialHudActivator::OnFrame() {
  for (CarController* car : CarController::Instances())
    Upward<CarPlates>::Get().ShowHUD(*car, CarController::Instances().size() > 1);
}

void TutorialOverridePlayerVelocity::OnFrame() {
  // While there is no car, && stops before std::exchange and the flag stays false. The curve is
  // therefore set once, in the first frame with a car.
  if (const Ref<CarController> car = PlayerContext::Car(); car && !std::exchange(_isInitialized, true))
    car->SetVelocityCurve(velocityCurve);
}

void LabelSetPlayerName::Describe(FieldTable& table) { table.Field("label", &LabelSetPlayerName::label); }

void LabelSetPlayerName::OnEnabled() {
  // Escaping makes markup characters in the name show as plain text.
  label->text =
      ReplaceAll(label->text, "<playername>", EscapeRichText(Upward<PlayerName>::Get().PlayerNameForUI()));
}

void TutorialUIChildOrder::OnLateFrame() {
  const Ref<SceneObject> parent = Object().Parent();
  // The parent has at least this child, so back() is valid. With four children the object moves to
  // index 3.
  if (parent && parent->Children().back() != &Object()) Object().SetSiblingIndex(parent->ChildCount() - 1);
}

void TutorialKeyTap::OnFrame() {
  if (Input::WentDown(Key::Enter) || Input::WentDown(Key::Space)) TutorialUITapReceiver::InvokeOnTap();
}

}  // namespace zr
