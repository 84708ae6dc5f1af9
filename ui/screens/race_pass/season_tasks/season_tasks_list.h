/*
 * Describes the list of season tasks in four parts: a model with the tasks, a helper that holds
 * the sources for filling it, a view that draws cards from a pool, and a widget that ties these
 * together. The owner calls the widget's Init with the services and host callbacks, and then
 * Repaint with a kind of tasks and a trial id. Collect taps and watched ads have handlers in the
 * widget, which also keeps the state of the running collect.
 */
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "ui/framework/lists/ui_pool.h"
#include "ui/framework/widgets/base_widget.h"
#include "ui/screens/race_pass/season_tasks/season_task_view.h"

namespace zr {

class DailyTasksService;
class TrialTasksService;

struct SeasonTasksListViewModel : WidgetViewModel {
  using TasksType = SeasonTasksType;

  std::vector<SeasonTaskModel> allTaskModel;
};

struct SeasonTasksListViewModelHelper : WidgetViewModelHelper<SeasonTasksListViewModel> {
  Ref<DailyTasksService> dailyTasksService;
  Ref<TrialTasksService> trialTasksService;
  SeasonTasksType tasksType = SeasonTasksType::Daily;
  std::string trialId;

  void UpdateModel(SeasonTasksListViewModel& model) override;
};

class SeasonTasksListView : public WidgetViewOf<SeasonTasksListViewModel> {
 public:
  void Init(SeasonTaskView::OnCollect onClickTaskClaim,
            SeasonTaskView::OnAdSuccessShown onTaskAdSuccessShown);
  void Repaint(const SeasonTasksListViewModel& model) override;

  static void Describe(FieldTable& table);

 private:
  Ref<SeasonTaskView> _itemViewPrefab;
  Ref<SceneObject> _listTransform, _itemCache;
  UIPool<SeasonTaskView> _pool;
  SeasonTaskView::OnCollect _onClickTaskClaim;
  SeasonTaskView::OnAdSuccessShown _onTaskAdSuccessShown;
};

// Lists the daily tasks or those of one trial, and collects their rewards, one at a time.
class SeasonTasksListWidget
    : public WidgetOf<SeasonTasksListViewModel, SeasonTasksListViewModelHelper, SeasonTasksListView> {
 public:
  // What the screen hears of a collect. It always ends with `onTaskClaimComplete`, also after a failure.
  struct Host {
    // The season's screen shuts off its input in the first, repaints in the second and gives the
    // input back in the third.
    std::function<void()> onTaskClaiming, onTaskClaimSuccess, onTaskClaimComplete;
  };

  // The season's page calls this again on each showing of the screen, so it has to bear repeated
  // calls.
  void Init(Ref<DailyTasksService> dailyTasksService, Ref<TrialTasksService> trialTasksService, Host host);
  // The page passes its selected trial for daily tasks too, so a filled trialId doesn't mean that
  // trials are shown.
  void Repaint(SeasonTasksType tasksType, const std::string& trialId);

  void Setup() override;

 private:
  void OnClickTaskClaim(const SeasonTaskModel& task, Ref<IBindingData> card);
  void OnTaskAdSuccessShown(const SeasonTaskModel& task, Ref<IBindingData> card,
                            SeasonTaskView::AdDone onDone);
  void ShowClaimRewards(Ref<IBindingData> card, const ItemList& rewards, bool completesClaim);
  void CompleteClaim();

  Host _host;
  bool _isClaiming = false;
  std::deque<std::function<void()>> _waitingAds;  // that were watched during another collect
};

}  // namespace zr
