#pragma once

#include <string>
#include <vector>

#include "meta/tutorial/blocks/tutorial_ui_items.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

// An element of the tutorial's popup, which is shown only for the steps that it lists.
class DynamicTutorialPopupUIItem : public Component {
 public:
  std::vector<DynamicTutorialStepReference> showSettings;

  void ActivateForStep(const DynamicTutorialStepReference& reference);
  void Setup(const DynamicTutorialStepReference& reference) { ActivateForStep(reference); }
  static void Describe(FieldTable& table);
};

// Lies over the screens while a step of a lesson runs: darkens them, shows the instruction and catches the taps that
// the step doesn't expect.
class DynamicTutorialPopup : public SimpleScreen<DynamicTutorialPopup> {
 public:
  static constexpr int noLayer = -1;

  // `layer` is a sorting order in place of the layout's own.
  static void Open(DynamicTutorialBlockType block, std::string step, std::string optionalId = {},
                   int layer = noLayer) {
    Open({block, std::move(step), std::move(optionalId)}, layer);
  }
  static void Open(DynamicTutorialStepReference reference, int layer = noLayer);
  static int CurrentLayer();  // its sorting order, or noLayer while it is hidden
  static bool IsShown() { return InStack(); }

  const std::string& Step() const { return _step; }  // the uid for which it was last shown

  void OnShow(bool backNavigation) override;
  void OnHide() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<DynamicTutorialPopupUIItem>> _uiItems;
  std::string _step;
};

}  // namespace zr
