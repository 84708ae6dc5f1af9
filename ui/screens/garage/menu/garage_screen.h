#pragma once

#include "ui/framework/popups/warning_popup.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class GarageStarter;
class GarageTutorial;
class GarageView;

// Which of the main menu's widgets are unlocked.
struct GarageViewModel : ScreenViewModel {
  bool isDailyRewardsUnlocked = false, isCollectionsUnlocked = false, isNewUserTasksUnlocked = false;
  bool isInboxUnlocked = false, isDailyLogin7DaysUnlocked = false, isAdsButtonUnlocked = false;
  bool isLeagueBoxUnlocked = false, isCarListUnlocked = false;
};

struct GarageViewModelHelper {
  static void UpdateModel(GarageViewModel& model);
};

// The main menu, over the player's car on its platform. It is the bottom screen of the garage's scene: after each of its
// repaints the starter may open one popup. The back key asks whether to quit the game.
class GarageScreen : public SimpleScreen<GarageScreen> {
 public:
  static void Open() { OpenAsync(); }
  static void Show() { OpenAsync(); }
  static bool IsShownAndStable();  // on top, and not repainted in the last half second

  bool HasAutoOpenOffers() const;
  void RepaintWidgetsActivity();
  void SetPlatformAndCamera(bool immediate);
  void UpdateView() { GarageViewModelHelper::UpdateModel(_model); }

  void OnCreate() override;
  void OnShow() override;
  Routine RepaintAsync() override;
  void HandleBackPressed(OnComplete onComplete) override;
  IScreenEntityViewModel* GetViewModel() override { return &_model; }
  static void Describe(FieldTable& table);

 private:
  Ref<GarageView> _view;
  Ref<GarageStarter> _starter;
  Ref<GarageTutorial> _tutorial;

  WarningPopup::Desc _quitQuestion{"Quit the game?", "Your progress is saved.", "Quit", "Stay"};  // text keys

  GarageViewModel _model;
  double _lastShowTimestamp = 0;  // real time of the last repaint
};

}  // namespace zr
