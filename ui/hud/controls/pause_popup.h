#pragma once

#include "platform/scene/object.h"
#include "ui/hud/controls/pause_popup_model.h"

namespace zr {

class PausePopupView;

// The panel of a paused race: continue, restart, leave, the volumes and the race's goals. HUDScreen::Pause shows it, and
// hiding it by any route resumes the race.
class PausePopup : public Component {
 public:
  Ref<PausePopupView> view;

  const PausePopupViewModel& GetViewModel() const { return _viewModel; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void Init();
  void Repaint();
  void OnContinue() { Object().SetActive(false); }
  void OnQuitRace();
  void OnRestart();  // the mode's manager has the tickets paid first
  Routine AwaitAnswer();
  void Restart();
  static void OnChangeSoundVolume(float volume);
  static void OnChangeMusicVolume(float volume);

  PausePopupViewModel _viewModel;
};

}  // namespace zr
