#pragma once

#include <memory>
#include <string>

#include "ui/screens/race_pass/seasons_screen_model.h"

namespace zr {

class DailyTasksService;
class SeasonsScreenView;
class TrialTasksService;

// The running season on three tabs: the race pass with its free and its paid track, the daily tasks, and the trials. It
// closes itself when the season is over.
class SeasonsScreen : public SimpleScreen<SeasonsScreen>, public IMultiFrameScreen {
 public:
  using Tab = SeasonsScreenModel::Tab;

  bool isClaiming = false;  // a task's reward is being collected; the season's popups wait meanwhile

  static void Open(Tab tab);
  static std::string GetTabName(Tab tab);
  // The cell that the player has tapped last, which outlasts the screen; (-1, -1) before the first tap.
  static SeasonsScreenModel::RewardPlace& SelectedReward();

  std::string CurrentTabName() const override { return GetTabName(_selectedTab); }
  using SimpleScreen::OnShow;
  void OnShow() override;
  Routine RepaintAsync() override;
  IScreenEntityViewModel* GetViewModel() override { return &_model; }
  static void Describe(FieldTable& table);

 private:
  void AskForDailyTasks();
  Routine PaintAsync();
  void UpdateModel();
  void RepaintIfShown();
  void OnSwitchTab(Tab tab);
  void OnSwitchTrialTab(const std::string& trialId);
  void OnUpdateSeasons();
  void OnCollect(int level, int rewardIndex, bool canCollect);
  void SelectReward(SeasonsScreenModel::RewardPlace place);
  void SetClaiming(bool claiming);

  // --- settings ---
  Ref<SeasonsScreenView> _view;
  std::shared_ptr<SeasonsScreenTasksLocalization> _tasksLocalization;

  // --- state ---
  SeasonsScreenModel _model;
  Tab _selectedTab = Tab::BattlePass;
  std::string _selectedTasksTrailId;
  Ref<DailyTasksService> _dailyTasksService;
  Ref<TrialTasksService> _trialTasksService;
  bool _isAsking = false;              // for the daily tasks
  bool _dailyTasksWasUpdated = false;  // from the server, during this showing
  bool _tabWasSwitched = false;        // that is why the running repaint was started
};

}  // namespace zr
