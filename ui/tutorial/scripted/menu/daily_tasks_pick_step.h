#pragma once

#include "platform/core/notification.h"
#include "ui/tutorial/scripted/menu/highlight_step.h"

namespace zr {

// Waits until the player collects a daily task. A screen of tasks keeps it open with OnCanCollect and ends it with
// CompleteStep; without such a screen it ends by itself after two seconds.
class TutorialStep8DailyTasksPick : public NamedStep<TutorialStepName::Step8DailyTasksPick> {
 public:
  static inline Notification<> onActivate;  // in every frame while it runs
  static inline Notification<> onComplete;
  static void CompleteStep();
  static void OnCanCollect();

  void Prepare(Ref<TutorialUIAccentComponent> ui) override;
  void UpdateTutorial(float) override { onActivate.SafetyInvoke(); }
  void CleanUp() override;
  void OnDisabled() override {}

 private:
  void Pick();

  Routine _routine;
};

}  // namespace zr
