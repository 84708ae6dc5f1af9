/*
 * Completes the menu steps when the awaited thing happens: a tap, a finisher's report, a change of
 * the top screen or the end of a comic. The first three subscribe with Listener() as the owner,
 * which ties the subscriptions to the shown instruction. The comic step opens its own popup
 * instead and completes through a callback.
 */
#include "ui/tutorial/steps/screen_steps.h"

#include "foundation/time/late_callback.h"
#include "platform/core/log.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/tutorial/comics/comics_tutorial_popup.h"
#include "ui/tutorial/items/generic_items.h"
#include "ui/tutorial/popup/dynamic_tutorial_popup.h"

namespace zr {

void DynamicTutorialStepCatchTap::OnItemShown(IDynamicTutorialUIItem& item) {
  ListenForTap(item, "StepCatchTap", [this] { Complete(true); });
}

void DynamicTutorialStepWaitForFinisher::OnItemShown(IDynamicTutorialUIItem& item) {
  auto* finisher = dynamic_cast<DynamicTutorialUIFinisherItem*>(&item);
  if (!finisher) return;
  LogInfo("TUTOR: StepFinishByFinisher ({0}). Finisher = {1}", Uid(), finisher->Name());
  finisher->onFinish.Add(Listener(), [this] {
    LogInfo("TUTOR: StepFinishByFinisher ({0}). OnFinish!", Uid());
    Complete(true);
  });
}

// The awaited screen may have come before the step, and then no change would follow.
void DynamicTutorialStepCatchScreenChange::ShowUI() {
  ScreenController& stack = ScreenController::Instance();
  // Completing before the base class opens the popup leaves nothing to hide, as _listener is still
  // null.
  if (_typeOfScreen && stack.IsTop(*_typeOfScreen)) return Complete(true);
  DynamicTutorialStepWithPopup::ShowUI();
  stack.onScreenStackChanged.Add(Listener(), [this] { OnScreenStackChanged(); });
}

void DynamicTutorialStepCatchScreenChange::OnScreenStackChanged() {
  const ScreenController& stack = ScreenController::Instance();
  // These two can come to the top while the step waits. Without this test a step with no
  // _typeOfScreen would take them for the awaited change.
  if (stack.IsTop<WaitPopupScreen>() || stack.IsTop<DynamicTutorialPopup>()) return;
  if (!_typeOfScreen || stack.IsTop(*_typeOfScreen)) Complete(true);
}

void DynamicTutorialStepComics::ActivateInternal(bool) {
  ComicsTutorialPopup::ShowAsTutorialStep(_comicsType, LateCallback<>(this, [this] {
                                            LogInfo("TUTOR: StepComics ({0}). OnComplete!", Uid());
                                            Complete(true);
                                          }));
}

// The comic is still open only when its lesson was broken off.
void DynamicTutorialStepComics::CompleteInternal() {
  // After a normal end the comic may already have left the stack, so it's looked up before it's
  // hidden.
  if (ComicsTutorialPopup::InStack()) ComicsTutorialPopup::Hide();
}

}  // namespace zr
