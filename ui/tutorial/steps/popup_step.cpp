/*
 * Carries a step's popup and items from activation to completion. ShowUI opens the popup and
 * creates _listener, whose existence marks the instruction as shown. While it exists, each update
 * picks up newly registered items and counts the time without a tap target. HideUI drops
 * _listener, puts the items back into their initial state and hides the popup.
 */
#include "ui/tutorial/steps/popup_step.h"

#include <utility>

#include "foundation/containers/lists.h"
#include "meta/tutorial/tutorial_manager.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "ui/tutorial/items/generic_items.h"
#include "ui/tutorial/items/tutorial_marker.h"
#include "ui/tutorial/popup/dynamic_tutorial_popup.h"
#include "ui/tutorial/steps/tutorial_helper.h"

namespace zr {

bool DynamicTutorialStepWithPopup::CanRun() const {
  return DynamicTutorialHelper::IsTopSettled() && DynamicTutorialStepAbstract::CanRun();
}

// A step that is activated only to be skipped would make the popup flash and the screen below it repaint.
void DynamicTutorialStepWithPopup::ActivateInternal(bool) {
  // Only a step that can be skipped and can't run stays hidden. Its _listener is then null, so
  // updates do nothing.
  if (!CanSkip() || CanRun()) ShowUI();
}

void DynamicTutorialStepWithPopup::UpdateInternal() {
  if (!_listener) return;
  ShowNewItems();
  FailWithoutTarget();
}

void DynamicTutorialStepWithPopup::ShowUI() {
  DynamicTutorialPopup::Open(BlockType(), Uid());
  _listener = std::make_unique<Living>();
  ShowNewItems();
}

void DynamicTutorialStepWithPopup::ShowNewItems() {
  for (const auto& item : IDynamicTutorialManager::Get().UIItemService().GetItems(BlockType(), Uid())) {
    // The service is asked again on each update, so items already held must be passed over, or
    // they would be switched and subscribed again.
    if (!item || Contains(_uiItems, item)) continue;
    _uiItems.push_back(item);
    item->SetDesiredState();
    OnItemShown(*item);
  }
}

void DynamicTutorialStepWithPopup::FailWithoutTarget() {
  constexpr float patience = 5;  // seconds
  const bool isLockedOut =
      ScreenController::Instance().IsTop<DynamicTutorialPopup>() && !TutorialMarker::TapTarget();
  // Only an unbroken wait counts: after 3 seconds without a target, one frame with a target, or
  // with another screen on top, sets it back to 0.
  _secondsWithoutTarget = isLockedOut ? _secondsWithoutTarget + Time::RealDelta() : 0;
  if (_secondsWithoutTarget < patience) return;
  LogWarning("TUTOR: Step {0} has nothing to point at, so its block ends", Uid());
  if (const auto block = TutorialManager::Instance()->CurrentBlock()) block->Complete(false);
}

void DynamicTutorialStepWithPopup::HideUI() {
  // _listener is emptied before anything else, so a repeated call returns here, as when a race
  // step hides its instruction first and completes later.
  if (!std::exchange(_listener, nullptr)) return;
  SetInitialStateAll(std::exchange(_uiItems, {}));
  if (DynamicTutorialPopup::IsShown()) HidePopup();
}

void DynamicTutorialStepWithPopup::HidePopup() { DynamicTutorialPopup::Hide(); }

void DynamicTutorialStepWithPopup::ListenForTap(IDynamicTutorialUIItem& item, const char* kind,
                                                std::function<void()> onTap) {
  auto* zone = dynamic_cast<DynamicTutorialUITapZoneItem*>(&item);
  if (!zone) return;
  LogInfo("TUTOR: {0} ({1}). TapZone = {2}", kind, Uid(), zone->Name());
  // The lambda keeps `kind` as a bare pointer, so it must outlive the subscription, as a string
  // literal does.
  zone->onTap.Add(Listener(), [this, kind, onTap = std::move(onTap)] {
    LogInfo("TUTOR: {0} ({1}). OnTap!", kind, Uid());
    onTap();
  });
}

}  // namespace zr
