#pragma once

#include <initializer_list>
#include <optional>
#include <string_view>

#include "meta/tutorial/scripted/tutorial_step_base.h"

namespace zr {

// A step in the menus. As it stands, it shows its highlight and hints, and completes when its object is switched off,
// usually with the screen that the player leaves.
class TutorialHighlightStep : public TutorialStepBase {
 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override;
  void OnDisabled() override;

 protected:
  virtual void
  OnSwitchedOff();  // only after the step has kept its highlight; it is hidden and forgotten by now
  virtual void OnTap() { SwitchOff(); }

  void Show(Ref<TutorialUIAccentComponent> ui);  // keeps and shows the highlight
  void ShowHints() const;
  void SwitchOff();  // also from Prepare, before the object was switched on
  void ListenForTaps();
  void StopListeningForTaps();
  static void CompleteSteps(std::initializer_list<TutorialStepName> steps);
  void SendDebug(std::string_view message) const;
  static bool IsGarageOnTop();

  Ref<TutorialUIAccentComponent> _ui;
};

// The first tap ends it.
class TutorialTapStep : public TutorialHighlightStep {
 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    TutorialHighlightStep::Prepare(ui);
    ListenForTaps();
  }
};

// A tap counts once it is a moment old, so that it doesn't reach what the step uncovers.
class TutorialDelayedTapStep : public TutorialHighlightStep {
 protected:
  void OnTap() override;
  bool HasSettledTap() const;

  std::optional<double> _tapTime;  // real time
};

// Gives a step its name: class TutorialStep8WildParts : public NamedStep<TutorialStepName::Step8WildParts> {};
template <TutorialStepName name, class Base = TutorialHighlightStep>
class NamedStep : public Base {
 public:
  TutorialStepName StepName() const override { return name; }
};

}  // namespace zr
