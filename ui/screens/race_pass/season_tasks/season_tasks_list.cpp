/*
 * Lists the daily tasks or those of one trial, and runs the claims made by button or by ad.
 * Repaint selects the list, the model helper turns the services' records into card models, and the
 * view paints pooled cards whose callbacks lead back to the widget. While _isClaiming is set,
 * further clicks are dropped, but finished ads wait in _waitingAds, since the player has already
 * watched them. Each path that sets the flag has to end in CompleteClaim, or the list would stay
 * blocked.
 */
#include "ui/screens/race_pass/season_tasks/season_tasks_list.h"

#include "foundation/time/late_callback.h"
#include "meta/new_user_tasks/new_user_task_description.h"
#include "meta/seasons/seasons_manager.h"
#include "meta/tasks/daily_tasks_service.h"
#include "meta/tasks/trial_tasks_service.h"
#include "schema/find_record.h"
#include "ui/framework/lists/pooled_rows.h"
#include "ui/screens/race_pass/popups/improve_race_pass_popup.h"
#include "ui/screens/rewards/rewards_screen.h"

namespace zr {

template struct Registered<SeasonTasksListView>;
template struct Registered<SeasonTasksListWidget>;

namespace {

// The amounts for the progress bar go through CapAmount, while the description is made from the
// parameter as it stands. lacksPass is fixed here, so a card learns of a bought pass only with the
// next update of the model.
SeasonTaskModel MakeSeasonTask(SeasonTasksType list, const schema::TTaskPrefab& prefab,
                               const schema::TDailyTaskProgress& progress, const ItemList& rewards,
                               bool isPremium) {
  return {.taskType = list,
          .type = prefab.type,
          .rewarded = progress.rewarded,
          .isPremium = isPremium,
          .lacksPass = isPremium && !SeasonsManager::Instance()->Progress().HasPremiumPass(),
          .isAdvertising = TasksServiceHelper::IsAdvertisingTask(prefab.type),
          .prefabParameter = CapAmount(prefab.parameter),
          .description = NewUserTaskDescription::GetTextDescription(prefab.type, prefab.parameter),
          .prefabId = prefab.id,
          .progressId = progress.id,
          .progressType = ToText(*prefab.type),
          .progressValue = CapAmount(progress.value),
          .rewards = DropItemsInfo::GetItemsFromDrop(rewards)};
}

}  // namespace

void SeasonTasksListViewModelHelper::UpdateModel(SeasonTasksListViewModel& model) {
  model.allTaskModel.clear();
  if (tasksType == SeasonTasksType::Daily) {
    // Daily tasks are never premium here, whereas trial tasks carry their own flag.
    for (const DailyTasksService::Task& task : DailyTasksService::GetTasks())
      model.allTaskModel.push_back(
          MakeSeasonTask(tasksType, *task.taskPrefab, *task.progress, task.dailyPrefab->rewards, false));
    return;
  }
  const auto progresses = TrialTasksService::GetAllTaskProgress(trialId);
  for (const auto& [prefab, trialTask] : TrialTasksService::GetAllTaskPrefabData(trialId)) {
    // A task without a progress record gets a blank one with the prefab's id, so that the card
    // still has a progressId to send with a claim.
    const auto progress = FindRecord(progresses, &schema::TDailyTaskProgress::id, *prefab->id);
    model.allTaskModel.push_back(MakeSeasonTask(
        tasksType, *prefab, progress ? *progress : schema::TDailyTaskProgress{.id = prefab->id},
        trialTask->rewards, trialTask->premium));
  }
}

// Has to run before Repaint, which copies both callbacks into the cards.
void SeasonTasksListView::Init(SeasonTaskView::OnCollect onClickTaskClaim,
                               SeasonTaskView::OnAdSuccessShown onTaskAdSuccessShown) {
  _onClickTaskClaim = std::move(onClickTaskClaim);
  _onTaskAdSuccessShown = std::move(onTaskAdSuccessShown);
  InitPoolOnce(_pool, _itemViewPrefab, _itemCache);
}

void SeasonTasksListView::Repaint(const SeasonTasksListViewModel& model) {
  RepaintRows(_pool, _listTransform, model.allTaskModel,
              [this](SeasonTaskView& card, const SeasonTaskModel& task) {
                card.Repaint(task, _onClickTaskClaim, _onTaskAdSuccessShown);
              });
}

void SeasonTasksListView::Describe(FieldTable& table) {
  using T = SeasonTasksListView;
  table.Field("itemViewPrefab", &T::_itemViewPrefab).Field("listTransform", &T::_listTransform);
  table.Field("itemCache", &T::_itemCache);
}

void SeasonTasksListWidget::Init(Ref<DailyTasksService> dailyTasksService,
                                 Ref<TrialTasksService> trialTasksService, Host host) {
  // The services and the host are set before BaseWidget::Init, so that whatever it starts can
  // already use them.
  ViewModelHelper().dailyTasksService = dailyTasksService;
  ViewModelHelper().trialTasksService = trialTasksService;
  _host = std::move(host);
  BaseWidget::Init();
}

void SeasonTasksListWidget::Setup() {
  // A click comes straight from a card on screen, but an ad may end long after it was started, so
  // its callback is wrapped in a LateCallback tied to this widget.
  View()->Init(std::bind_front(&SeasonTasksListWidget::OnClickTaskClaim, this),
               LateCallback<const SeasonTaskModel&, Ref<IBindingData>, SeasonTaskView::AdDone>(
                   this, std::bind_front(&SeasonTasksListWidget::OnTaskAdSuccessShown, this)));
}

void SeasonTasksListWidget::Repaint(SeasonTasksType tasksType, const std::string& trialId) {
  ViewModelHelper().tasksType = tasksType;
  ViewModelHelper().trialId = trialId;
  // The selection is kept even if the widget is inactive; only the repaint is left out.
  if (IsActiveAndEnabled()) StartRepaintAsync();
}

void SeasonTasksListWidget::OnClickTaskClaim(const SeasonTaskModel& task, Ref<IBindingData> card) {
  if (_isClaiming) return;
  // Checked before the flag is set, so that this return leaves no claim to complete.
  if (task.lacksPass) {
    SeasonsTasksImproveRacePassPopup::Open();
    return;
  }
  _isClaiming = true;
  _host.onTaskClaiming();

  // The claim stays open until the effect has played and the rewards are shown, hence the true. A
  // failure has nothing to show and completes it at once.
  const LateCallback<const ItemList&> onRewards(
      this, [=, this](const ItemList& rewards) { ShowClaimRewards(card, rewards, true); });
  const LateCallback<> onFail(this, [this] { CompleteClaim(); });
  const SeasonTasksListViewModelHelper& list = ViewModelHelper();
  if (task.taskType == SeasonTasksType::Trial)
    list.trialTasksService->CollectTask(list.trialId, task.progressId, onRewards, onFail);
  else
    list.dailyTasksService->CollectTask(task.prefabParameter, task.progressId, task.progressType, onRewards,
                                        onFail);
}

void SeasonTasksListWidget::OnTaskAdSuccessShown(const SeasonTaskModel& task, Ref<IBindingData> card,
                                                 SeasonTaskView::AdDone onDone) {
  // The arguments are captured by value, because the originals are gone by the time the queue is
  // served.
  if (_isClaiming) return _waitingAds.push_back([=, this] { OnTaskAdSuccessShown(task, card, onDone); });
  // Only an ad that finishes its task counts as a claim. With a target of 3, the ad at progress 2
  // sets the flag, while the one at progress 1 merely adds a step.
  _isClaiming = task.CanCollect();
  _host.onTaskClaiming();

  // The wait for the ad's reward has to end even when the screen has gone.
  const LateCallback<> completeClaim(this, [this] { CompleteClaim(); }),
      repaint(this, _host.onTaskClaimSuccess);
  // Neither onSuccess nor onFail captures the widget itself. Their calls on it go through
  // completeClaim and repaint, while onDone is called directly and so doesn't depend on the
  // widget.
  const TasksServiceHelper::AdCallbacks callbacks{
      .onCompleteTask = LateCallback<const ItemList&>(
          this, [=, this](const ItemList& rewards) { ShowClaimRewards(card, rewards, false); }),
      .onSuccess =
          [=] {
            completeClaim();
            onDone(nullptr);
            repaint();
          },
      .onFail =
          [=](const std::exception* error) {
            completeClaim();
            onDone(error);
          }};
  const SeasonTasksListViewModelHelper& list = ViewModelHelper();
  if (task.taskType == SeasonTasksType::Trial)
    list.trialTasksService->ProgressTaskAd(list.trialId, task.prefabParameter, task.progressId,
                                           task.progressType, callbacks);
  else
    list.dailyTasksService->ProgressTaskAd(task.prefabParameter, task.progressId, task.progressType,
                                           callbacks);
}

// completesClaim is false for ads, whose onSuccess or onFail already completes the claim.
void SeasonTasksListWidget::ShowClaimRewards(Ref<IBindingData> card, const ItemList& rewards,
                                             bool completesClaim) {
  // Without a card there is no effect and no delay, but the rewards are still shown.
  if (card) card->Action();
  CoroutineStarter::InvokeAfterDelay(this, card ? card->Duration() : 0, [=, this] {
    _host.onTaskClaimSuccess();
    RewardsScreen::Open({.rewards = rewards, .isAnnounced = true});  // by its card
    if (completesClaim) CompleteClaim();
  });
}

void SeasonTasksListWidget::CompleteClaim() {
  // Cleared before the next ad is served, which would otherwise see the flag and put itself back
  // in the queue.
  _isClaiming = false;
  _host.onTaskClaimComplete();
  if (_waitingAds.empty()) return;
  // Taken out of the queue before it runs, because the call may itself change the queue. One ad is
  // served at a time; its own completion serves the one after it.
  const std::function<void()> next = std::move(_waitingAds.front());
  _waitingAds.pop_front();
  next();
}

}  // namespace zr
