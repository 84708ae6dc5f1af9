#pragma once

#include "platform/controls/button.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/results/common/race_result_screen.h"

namespace zr {

// An OK button that leaves a race's result for the garage.
class ResultScreenLeave : public Component {
 public:
  Notification<> onStartGarageLoading;

  void OnOkButtonClick();
  // Drops the race's statistics and all screens. From a race's scene it loads the garage; in the garage it shows it.
  static void LeaveToGarage();

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Button> _okButton;
};

// A result whose one way on is the garage. No mode opens any of these at present.
template <class T>
class LeavingResultScreen : public RaceResultScreen<T> {
 public:
  void OnCreated() override {
    _leaveComponent->onStartGarageLoading.Add(this, &LeavingResultScreen::OnStartGarageLoading);
  }
  static void Describe(FieldTable& table) {
    BaseScreen::Describe(table);
    table.Field("leaveComponent", &LeavingResultScreen::_leaveComponent);
  }

 protected:
  virtual void OnStartGarageLoading() {}

 private:
  void OnBackKey() override { _leaveComponent->OnOkButtonClick(); }

  Ref<ResultScreenLeave> _leaveComponent;
};

class ResultScreenLineRace : public LeavingResultScreen<ResultScreenLineRace> {};
class ResultScreenArena : public LeavingResultScreen<ResultScreenArena> {};

// The lap runner may also drive on.
class ResultScreenVantorRunner : public LeavingResultScreen<ResultScreenVantorRunner> {
 public:
  void OnButtonRespawnClick();

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Button> _respawnButton;
};

// A result inside the garage's scene, with one button.
class ResultScreenController : public SimpleScreen<ResultScreenController> {
 public:
  void OnShow() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Button> _collectButton;
};

}  // namespace zr
