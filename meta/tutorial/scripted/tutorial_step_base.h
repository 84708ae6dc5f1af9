#pragma once

#include <vector>

#include "foundation/upward/tutorial_state.h"
#include "platform/scene/object.h"

namespace zr {

// The layer that dims the screen while one of its steps runs. A step starts only once it has one. It stays hidden until
// the step shows it.
class TutorialUIAccentComponent : public Component {
 public:
  std::vector<TutorialStepName> tutorialSteps;

  void Register();
  void Unregister() const;
  bool IsShown() const { return Object().IsActive(); }
  void SetShown(bool shown) const { Object().SetActive(shown); }

  void OnCreated() override { Register(); }
  void OnDestroyed() override { Unregister(); }
  static void Describe(FieldTable& table);
};

// A step of the scripted tutorial, which stands in the scene or screen that it teaches. It registers with the processor
// and stays hidden until that starts it: Prepare, the object is switched on, then UpdateTutorial in every frame until
// the step has called CompleteBase.
class TutorialStepBase : public Component {
 public:
  std::vector<TutorialStepName> requiredCompleteSteps;
  bool isReturnPoint = false;  // what was completed before it is saved when its turn comes
  bool isSavePoint = false;    // any completion while it runs is saved, and ends its run
  bool doNotStartAutomatically = false;

  virtual TutorialStepName StepName() const { return TutorialStepName::None; }
  virtual void Prepare(Ref<TutorialUIAccentComponent> uiAccentComponent);
  virtual void UpdateTutorial(float /*dt: real seconds*/) {}
  virtual void CleanUp() {}                        // its object is destroyed, or the processor has dropped it
  virtual bool IsSuccess() const { return true; }  // the player did what it asked
  virtual void SendAnalyticsComplete();
  virtual void Complete() {}  // called at the start of every CompleteBase

  bool IsComplete() const { return Tutorial().IsStepComplete(StepName()); }
  void CompleteBase();

  void OnStarted() override { Register(); }
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 protected:
  // The onboarding events of one part of this step.
  void ReportStart(int part = 1) const;
  void ReportEnd(int part = 1) const;

 private:
  void Register();
  void UnRegister();

  bool _isReported = false;
};

}  // namespace zr
