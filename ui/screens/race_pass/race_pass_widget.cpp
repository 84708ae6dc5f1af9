/*
 * Paints the season's progress or the races left to unlock it, and turns clicks into visits to the
 * season's screen. The controller drives the race pass: a change of season state or level runs
 * RepaintActivity, which shows or hides the whole object and passes down a callback that runs it
 * again when the season's timer ends. RacePassWidget asks for the unlocked state once per repaint
 * and gives the same answer to its locked and unlocked views, so they can't disagree. The tasks
 * widget listens to two notification counters of its own and repaints apart from the controller.
 */
#include "ui/screens/race_pass/race_pass_widget.h"

#include "meta/seasons/seasons_manager.h"
#include "meta/tasks/daily_tasks_manager.h"
#include "services/events/menus/menu_events.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/race_pass/seasons_screen.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_timer.h"

namespace zr {

template struct Registered<RacePassLevelView>;
template struct Registered<RacePassWidgetMainUnlockedView>;
template struct Registered<RacePassWidgetMainLockedView>;
template struct Registered<RacePassWidgetLevelUnlockedView>;
template struct Registered<RacePassWidget>;
template struct Registered<SeasonTasksWidget>;
template struct Registered<RacePassWidgetController>;

namespace {

// If the season's screen is already on top, the click leaves it alone, including the tab it shows.
void OpenSeasonsScreenUnlessOnTop(SeasonsScreen::Tab tab) {
  if (!ScreenController::Instance().IsTop<SeasonsScreen>()) SeasonsScreen::Open(tab);
}

// The pass may have to wait for its turn after the last of them.
int RacesToGo() { return std::max(SeasonsManager::GetRacesLeftToUnlock(), 1); }

}  // namespace

// --- views ---

void RacePassLevelView::Set(int level) { _levelLabel->text = std::to_string(level); }

void RacePassLevelView::Set(int level, int expUntilNextLevel) {
  Set(level);
  // The plain Set above covers the level; FormatSafe is used here because a badge may come without
  // this label.
  FormatSafe(_expLabel, expUntilNextLevel);
}

void RacePassLevelView::Describe(FieldTable& table) {
  table.Field("levelLabel", &RacePassLevelView::_levelLabel)
      .Field("expLabel", &RacePassLevelView::_expLabel, "none");
}

void RacePassWidgetMainUnlockedView::Repaint(bool unlocked, std::function<void()> onSeasonEnd) {
  Object().SetActive(unlocked);
  SetActiveSafe(_notificationLayerView, unlocked);
  // A locked repaint stops here: it starts no timer, and onSeasonEnd is dropped unused.
  if (!unlocked) return;

  SeasonsManager& seasons = *SeasonsManager::Instance();
  // The length of the level isn't read directly but summed from what is earned and what is
  // missing. With 30 earned and 70 to go, total is 100, the bar stands at 0.3 and the label gets
  // 30 and 100. A total below 1 gives an empty bar and zeros instead of a division by zero.
  const int exp = seasons.Progress().SeasonExp(), total = exp + seasons.LevelsInfo().GetExpToNextLevel();
  _endsTimer->Init(seasons.EndOfSeasonTimeStamp(), {}, std::move(onSeasonEnd));
  _progressBarFiller->fillAmount = total < 1 ? 0 : float(exp) / float(total);
  _progressNumbers->SetText(total < 1 ? 0 : exp, std::max(total, 0));
  _notificationLayerView->Repaint(false, false, seasons.SeasonPassNotificationsCount());
}

void RacePassWidgetMainUnlockedView::Describe(FieldTable& table) {
  using T = RacePassWidgetMainUnlockedView;
  table.Field("endsTimer", &T::_endsTimer).Field("progressBarFiller", &T::_progressBarFiller);
  table.Field("progressNumbers", &T::_progressNumbers)
      .Field("notificationLayerView", &T::_notificationLayerView);
}

void RacePassWidgetMainLockedView::Repaint(bool unlocked) {
  Object().SetActive(!unlocked);
  // The count is read only when this view is shown. RacesToGo never returns less than 1, so the
  // label can't promise an open pass while it is still locked.
  if (!unlocked) _lockedLabel->SetText(RacesToGo());
}

void RacePassWidgetMainLockedView::Describe(FieldTable& table) {
  table.Field("lockedLabel", &RacePassWidgetMainLockedView::_lockedLabel);
}

void RacePassWidgetLevelUnlockedView::Repaint(bool unlocked) {
  Object().SetActive(unlocked);
  if (unlocked) _levelView->Set(SeasonsManager::Instance()->PassLevel());
}

void RacePassWidgetLevelUnlockedView::Describe(FieldTable& table) {
  table.Field("levelView", &RacePassWidgetLevelUnlockedView::_levelView);
}

// --- the race pass ---

void RacePassWidget::Repaint(std::function<void()> onSeasonEnd) {
  const bool unlocked = SeasonsManager::IsSeasonActiveAndUnlocked();
  _unlockedMainView->Repaint(unlocked, std::move(onSeasonEnd));
  _lockedMainView->Repaint(unlocked);
  _unlockedLevelView->Repaint(unlocked);
  _lockedLevelView->SetActive(!unlocked);
}

void RacePassWidget::OnEnabled() {
  UIHelper::SetAction(_button, this, [this] { OnClick(); });
}

void RacePassWidget::OnClick() {
  // The state is asked again at the click, because the season may have changed since the last
  // repaint.
  if (SeasonsManager::IsSeasonActiveAndUnlocked()) {
    AnalyticEventElementInteraction::Log("SeasonIconUnlocked");
    return OpenSeasonsScreenUnlessOnTop(SeasonsScreen::Tab::BattlePass);
  }
  AnalyticEventElementInteraction::Log("SeasonIconLocked");
  // Localize has to come first, since the key contains the {0} that Format then fills in. With 3
  // races left, the untranslated text would end in "opens: 3".
  NotificationService::Instance()->ShowMessage(Format(Localize(_lockedFormatText), RacesToGo()), true);
}

void RacePassWidget::Describe(FieldTable& table) {
  using T = RacePassWidget;
  table.Field("button", &T::_button).Field("unlockedMainView", &T::_unlockedMainView);
  table.Field("lockedMainView", &T::_lockedMainView).Field("unlockedLevelView", &T::_unlockedLevelView);
  table.Field("lockedLevelView", &T::_lockedLevelView).Field("lockedFormatText", &T::_lockedFormatText);
}

// --- the tasks ---

void SeasonTasksWidget::OnEnabled() {
  UIHelper::SetAction(_button, this, &OnClick);
  // Both counters go into the one badge, so a change of either has to repaint it. The same pairs
  // of object and method are removed in OnDisabled.
  DailyTasksManager::Instance()->onNotificationsCountUpdated.Add(this,
                                                                 &SeasonTasksWidget::RepaintNotifications);
  SeasonsManager::Instance()->Progress().onNotificationsCountUpdated.Add(
      this, &SeasonTasksWidget::RepaintNotifications);
  // Changes made while the widget was disabled were not heard, so the badge is brought up to date
  // here.
  RepaintNotifications();
}

void SeasonTasksWidget::OnDisabled() {
  // Either manager may already be gone when the widget is disabled, and then there is nothing to
  // unsubscribe from. OnEnabled, in contrast, requires both to exist.
  if (const auto tasks = DailyTasksManager::Instance())
    tasks->onNotificationsCountUpdated.Remove(this, &SeasonTasksWidget::RepaintNotifications);
  if (const auto seasons = SeasonsManager::Instance())
    seasons->Progress().onNotificationsCountUpdated.Remove(this, &SeasonTasksWidget::RepaintNotifications);
}

void SeasonTasksWidget::RepaintNotifications() {
  // Two daily notifications and one trial notification show as 3.
  _notificationLayerView->Repaint(false, false,
                                  DailyTasksManager::Instance()->TasksNotificationsCount() +
                                      SeasonsManager::Instance()->Progress().TrialTasksNotificationsCount());
}

void SeasonTasksWidget::OnClick() {
  // The trial tab opens only if trial tasks have notifications and daily ones have none. If both
  // have some, or neither has, the daily tab opens.
  const bool onlyTrialsWait = !DailyTasksManager::Instance()->HasTasksNotification() &&
                              SeasonsManager::Instance()->Progress().TrialTasksNotificationsCount() > 0;
  OpenSeasonsScreenUnlessOnTop(onlyTrialsWait ? SeasonsScreen::Tab::TrialTasks
                                              : SeasonsScreen::Tab::DailyTasks);
}

void SeasonTasksWidget::Describe(FieldTable& table) {
  table.Field("button", &SeasonTasksWidget::_button);
  table.Field("notificationLayerView", &SeasonTasksWidget::_notificationLayerView);
}

// --- both together ---

void RacePassWidgetController::RepaintActivity() {
  Object().SetActive(SeasonsManager::IsSeasonActive());
  // With no season running the whole object is hidden, so its widgets can keep their old contents
  // until the next active repaint.
  if (!SeasonsManager::IsSeasonActive()) return;
  // When the timer runs out, the callback asks for the season's state afresh and hides the object
  // if none is active any more.
  _racePassWidget->Repaint([this] { RepaintActivity(); });
  // Before the unlock, the race pass widget stands alone and shows its locked form.
  SetActiveSafe(_seasonTasksWidget, SeasonsManager::IsSeasonUnlocked());
}

// The server's word on the season may come after the main menu was painted, and has to bring a hidden widget back.
void RacePassWidgetController::OnCreated() {
  SeasonsManager::onUpdateState.Add(this, &RacePassWidgetController::RepaintActivity);
}

void RacePassWidgetController::OnEnabled() {
  // Level changes matter only to a visible widget, so this subscription lasts from OnEnabled to
  // OnDisabled. The one in OnCreated must not be moved here, or a hidden widget would miss the
  // event that shows it again.
  SeasonsManager::Instance()->onLevelUpdated.Add(this, &RacePassWidgetController::RepaintActivity);
}

void RacePassWidgetController::OnDisabled() {
  if (const auto seasons = SeasonsManager::Instance())
    seasons->onLevelUpdated.Remove(this, &RacePassWidgetController::RepaintActivity);
}

void RacePassWidgetController::Describe(FieldTable& table) {
  table.Field("racePassWidget", &RacePassWidgetController::_racePassWidget);
  table.Field("seasonTasksWidget", &RacePassWidgetController::_seasonTasksWidget);
}

}  // namespace zr
