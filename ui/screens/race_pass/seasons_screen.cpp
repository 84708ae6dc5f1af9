/*
 * Runs the season's screen: it keeps the chosen tab and trial, builds the model from them and lets
 * the view paint it. OnShow wires the view's callbacks, and a newly chosen tab or trial starts a
 * repaint. That repaint shows what is known without waiting for the server, while a request for
 * the daily tasks may run beside it and paint once more when it ends. Updates of the season arrive
 * through a subscription and either repaint the screen or close it.
 */
#include "ui/screens/race_pass/seasons_screen.h"

#include <algorithm>
#include <utility>

#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/time/calendar.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/time/late_callback.h"
#include "meta/registry/services_manager.h"
#include "meta/seasons/seasons_manager.h"
#include "meta/tasks/daily_tasks_manager.h"
#include "meta/tasks/daily_tasks_service.h"
#include "meta/tasks/trial_tasks_service.h"
#include "platform/core/world_state.h"
#include "schema/find_record.h"
#include "schema/types/tasks.h"
#include "server/profile/profile.h"
#include "ui/framework/popups/notifications.h"
#include "ui/screens/garage/skins/skin_select_screen.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/race_pass/popups/buy_level_popup.h"
#include "ui/screens/race_pass/popups/pass_offer_popup.h"
#include "ui/screens/race_pass/season_tasks/seasons_screen_tasks_view.h"
#include "ui/screens/race_pass/seasons_screen_battle_pass_view.h"
#include "ui/screens/race_pass/seasons_screen_view.h"

namespace zr {

template struct Registered<SeasonsScreen>;

namespace {

struct RacePassSelection {
  SeasonsScreenModel::RewardPlace reward{-1, -1};
};

}  // namespace

SeasonsScreenModel::RewardPlace& SeasonsScreen::SelectedReward() {
  // Returned by reference, so that SelectReward and OnCollect can write the choice through it.
  return WorldState<RacePassSelection>().reward;
}

void SeasonsScreen::Open(Tab tab) {
  const Ref<SeasonsScreen> screen = ScreenController::Instance().GetScreen<SeasonsScreen>();
  // A repaint that still runs for the old tab is stopped first. The new tab is set before opening,
  // so that showing and painting already find it.
  screen->StopAllRoutines();
  screen->_selectedTab = tab;
  OpenAsync();
}

std::string SeasonsScreen::GetTabName(Tab tab) {
  return tab == Tab::BattlePass ? "race_pass" : tab == Tab::DailyTasks ? "race_pass_tasks" : ToText(tab);
}

void SeasonsScreen::OnShow() {
  // The screen is still subscribed from its last showing, so without this removal each update
  // would arrive twice after the second one.
  SeasonsManager::onUpdateState.Remove(this, &SeasonsScreen::OnUpdateSeasons);
  SeasonsManager::onUpdateState.Add(this, &SeasonsScreen::OnUpdateSeasons);
  // Both flags count for one showing. After coming back, the first repaint of the daily tab
  // therefore asks the server again.
  _dailyTasksWasUpdated = _tabWasSwitched = false;
  _dailyTasksService = ServicesManager::GetDailyTasksService();
  _trialTasksService = ServicesManager::GetTrialTasksService();

  const LateCallback<> repaint(this, [this] { RepaintIfShown(); });
  // The end of a timer doesn't close the screen by itself: OnUpdateSeasons checks the season
  // first, so when a tasks timer ends during a running season, there is just a repaint.
  const auto onTimeEnds = [this] { OnUpdateSeasons(); };
  _view->InitTabs([this](Tab tab) { OnSwitchTab(tab); });
  _view->BattlePassView().Init(
      {.getPass = [repaint] { SeasonsPopupScreen::Open(repaint); },
       .getLevel = [repaint] { SeasonsBuyLevelPopup::Open(repaint); },
       .collect = [this](int level, int index, bool canCollect) { OnCollect(level, index, canCollect); },
       .carReward = [](schema::CarBaseId car) { UpgradeScreen::Open(car); },
       .skinReward = [](const std::shared_ptr<OwnedCar>& skin) { SkinSelectScreen::Open(skin); },
       .timeEnds = onTimeEnds});
  _view->TasksView().Init(_dailyTasksService, _trialTasksService,
                          {.onTaskClaiming = [this] { SetClaiming(true); },
                           .onTaskClaimSuccess = repaint,
                           .onTaskClaimComplete = [this] { SetClaiming(false); }},
                          onTimeEnds, [this](const std::string& trialId) { OnSwitchTrialTab(trialId); });
  SeasonsManager::Instance()->SetSeasonIsSeen();
  if (!IsRepaint()) StartRepaintAsync();  // a screen that lay on top may have cut the last repaint short
}

Routine SeasonsScreen::RepaintAsync() {
  const bool areOfToday = IsNewDayTimestamp(*Profile::Server().dailyTasksState->refreshedTimestamp);
  // Trials need no fresh answer here. Daily tasks count as known only if this repaint comes from a
  // switch of tabs and an answer has already come during this showing; a repaint for another
  // reason, such as a collected reward, asks again. The exchange clears the flag, so one switch
  // excuses one repaint.
  const bool areKnown =
      _selectedTab == Tab::TrialTasks || (std::exchange(_tabWasSwitched, false) && _dailyTasksWasUpdated);
  if (_selectedTab != Tab::BattlePass && !(areOfToday && areKnown)) AskForDailyTasks();
  co_await PaintAsync();
}

// Whoever opens this screen or comes back to it can't tap anything before its repaint has ended. So that doesn't wait for the
// server, whose answer is painted once it comes.
void SeasonsScreen::AskForDailyTasks() {
  // A second request isn't needed while one runs, since its answer is painted on whichever task
  // tab is open by then.
  if (std::exchange(_isAsking, true)) return;
  // The request runs on CoroutineStarter and not on the screen, because StopAllRoutines, here and
  // in Open, would otherwise cut it off and leave _isAsking set, which blocks further requests.
  CoroutineStarter::StartCoroutine(DailyTasksManager::UpdateDailyTaskAsync(), LateCallback<>(this, [this] {
                                     _isAsking = false;
                                     // Set even if nothing is painted below, so that a later
                                     // switch to the daily tab can do without a request.
                                     _dailyTasksWasUpdated = true;
                                     if (_selectedTab == Tab::BattlePass || !IsActiveAndEnabled()) return;
                                     StopAllRoutines();
                                     // This is PaintAsync and not RepaintAsync, which would ask
                                     // again on the daily tab and so go round in circles. The
                                     // running paint is stopped before it, so that two of them
                                     // don't work on the same view.
                                     StartRoutine(PaintAsync());
                                   }));
}

Routine SeasonsScreen::PaintAsync() {
  co_await NextFrame();
  // The model is built after the wait, so a choice that changes during that frame is still
  // painted.
  UpdateModel();
  co_await _view->Repaint(_model);
}

// A trial that is gone or hasn't begun gives way to the first one, and without any the race pass is shown.
void SeasonsScreen::UpdateModel() {
  const TrialTasksService::Trials trials = TrialTasksService::GetAllCurrentTrialPrefab();
  const auto selected = FindRecord(trials, &schema::TSeasonTrialPrefab::id, _selectedTasksTrailId);
  if (trials.empty() && _selectedTab == Tab::TrialTasks) _selectedTab = Tab::BattlePass;
  // With no trials the old id is kept, as front() needs a list that isn't empty.
  if (!trials.empty() && !(selected && TasksServiceHelper::IsStarted(*selected)))
    _selectedTasksTrailId = trials.front()->id;

  // Copied after the fallbacks above, so that the model gets the corrected tab and trial.
  _model.selectedTab = _selectedTab;
  _model.tasks.selectedTrialId = _selectedTasksTrailId;
  SeasonsScreenModelHelper::UpdateModel(_model, *_tasksLocalization, SelectedReward());
}

void SeasonsScreen::RepaintIfShown() {
  if (IsActiveAndEnabled()) StartRepaintAsync();
}

void SeasonsScreen::OnSwitchTab(Tab tab) {
  if (std::exchange(_selectedTab, tab) == tab) return;
  // Set before the repaint is started, because RepaintAsync reads and clears it.
  _tabWasSwitched = true;
  StartRepaintAsync();
}

void SeasonsScreen::OnSwitchTrialTab(const std::string& trialId) {
  if (std::exchange(_selectedTasksTrailId, trialId) != trialId) StartRepaintAsync();
}

// It stays subscribed while it is hidden, so that it also leaves the stack from below another screen.
void SeasonsScreen::OnUpdateSeasons() {
  if (SeasonsManager::IsSeasonActiveAndUnlocked())
    RepaintIfShown();
  else if (InStack())
    Close();
}

void SeasonsScreen::OnCollect(int level, int rewardIndex, bool canCollect) {
  const SeasonsScreenModel::RewardPlace place(level, rewardIndex);
  // A cell that can be collected is claimed, and becomes the selected one when the claim calls
  // back. Any other cell is selected at once.
  if (canCollect)
    return SeasonsManager::ClaimSeasonPassLevelRewards(level, rewardIndex,
                                                       LateCallback<>(this, [this, place] {
                                                         SelectedReward() = place;
                                                         RepaintIfShown();  // also if it was selected already
                                                       }));
  SelectReward(place);
  const SeasonsScreenModel::BattlePassModel& pass = _model.battlePass;
  // The tapped cell is looked up in the last painted model. The hint to buy the pass appears if
  // the player has the basic pass and the cell is locked and not yet collected; a place that is no
  // longer there gives end(), which is tested before the cell is read.
  const auto cell = std::ranges::find(pass.progress, place, &SeasonsScreenModel::ProgressItemModel::Place);
  if (pass.passStatus == schema::TSeasonPassStatus::SeasonPassBasic && cell != pass.progress.end() &&
      cell->locked && !cell->collected)
    NotificationService::Instance()->ShowMessage(GameplaySettings::AdditionalLocalized().buyBattlePassDesc,
                                                 true);
}

void SeasonsScreen::SelectReward(SeasonsScreenModel::RewardPlace place) {
  if (std::exchange(SelectedReward(), place) != place) RepaintIfShown();
}

void SeasonsScreen::SetClaiming(bool claiming) {
  isClaiming = claiming;
  // Below the reward's popup it gets its input back from the stack.
  SetAcceptInput(!claiming && ScreenController::Instance().IsTop<SeasonsScreen>());
}

void SeasonsScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &SeasonsScreen::_view).Field("tasksLocalization", &SeasonsScreen::_tasksLocalization);
}

}  // namespace zr
