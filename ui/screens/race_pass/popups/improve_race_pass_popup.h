/*
 * Declares a popup that has one button to accept and three ways to decline, with no data to show.
 * The screen passes its actions to the view through Init, and the view attaches them to the
 * buttons.
 */
#pragma once

#include <functional>

#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;

// Empty, since the view has just buttons, but GetViewModel still needs a model to return.
struct SeasonsTasksImproveRacePassViewModel : ScreenViewModel {};

class SeasonsTasksImproveRacePassView : public Component {
 public:
  void Init(std::function<void()> onImprove, const std::function<void()>& onCancel);

  static void Describe(FieldTable& table);

 private:
  // Init uses these without assigning them. They are registered by name in Describe, so a new
  // button needs an entry there too.
  Ref<Button> _btnCancel, _btnClose, _btnFade, _btnOk;
};

// Tells a player without the pass that a trial's reward takes one, and leads to the offer.
class SeasonsTasksImproveRacePassPopup : public SimpleScreen<SeasonsTasksImproveRacePassPopup> {
 public:
  static Ref<SeasonsTasksImproveRacePassPopup> Open() { return OpenAsync(); }
  static Ref<SeasonsTasksImproveRacePassPopup> Show() { return Open(); }

  using SimpleScreen::OnShow;
  void OnShow() override;
  void OnEnabled() override;
  IScreenEntityViewModel* GetViewModel() override { return &_viewModel; }
  static void Describe(FieldTable& table);

 private:
  Ref<SeasonsTasksImproveRacePassView> _view;
  SeasonsTasksImproveRacePassViewModel _viewModel;
};

}  // namespace zr
