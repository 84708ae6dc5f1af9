/*
 * Fills and wires the garage buttons for the daily reward, the inbox, the first days' logins and a
 * new player's tasks. The helpers read the services into view models, and the widgets open the
 * matching screens and subscribe to the services' signals in Setup. Those signals can arrive while
 * a button is hidden, so the handlers test IsActiveAndEnabled before they start a repaint. The
 * daily reward's widget also asks the server for news, and the login reward's brings up its popup
 * by itself.
 */
#include "ui/screens/garage/buttons/reward_buttons.h"
#include "ui/screens/daily_cards/daily_reward_screen.h"

#include <utility>

#include "foundation/objects/object_extensions.h"
#include "meta/login/daily_reward_service.h"
#include "meta/login/first_days_login_reward_service.h"
#include "meta/mail/mail_service.h"
#include "meta/new_user_tasks/new_user_tasks_manager.h"
#include "meta/registry/services_manager.h"
#include "platform/canvas/layout.h"
#include "ui/screens/inbox/inbox_popup.h"
#include "ui/screens/tasks/new_user_tasks_screen.h"
#include "ui/widgets/display/ui_timer.h"

// The widgets' subscriptions end with them.

namespace zr {

template struct Registered<DailyRewardsButtonView>;
template struct Registered<DailyRewardsButtonWidget>;
template struct Registered<InboxButtonView>;
template struct Registered<InboxButtonWidget>;
template struct Registered<FirstDaysLoginRewardButtonView>;
template struct Registered<FirstDaysLoginRewardButtonWidget>;
template struct Registered<UserTasksView>;
template struct Registered<UserTasksWidget>;

void DailyRewardsButtonViewModelHelper::UpdateModel(DailyRewardsButtonViewModel& model) {
  model.hasReward = ServicesManager::GetDailyRewardService()->HasReward();
}

void DailyRewardsButtonWidget::Setup() {
  View()->Init([] { DailyRewardScreen::Open(); });
  ServicesManager::GetDailyRewardService()->onRewardCollected.Add(this,
                                                                  &DailyRewardsButtonWidget::RepaintIfShown);
}

// The page asks by itself, because it has to show the answer. The server may refuse the weekend's second reward, so that
// one is asked for only once when its time has come.
void DailyRewardsButtonWidget::OnAutoUpdate() {
  if (DailyRewardScreen::IsActive()) return;
  DailyRewardService& service = *ServicesManager::GetDailyRewardService();
  if (_isChecking) return;
  // The second reward counts as due only after the first is gone and its time has passed; at
  // exactly 0 it isn't due yet.
  const bool isSecondDue =
      !service.HasReward() && service.HasSecondReward() && DailyRewardService::TimeToSecondReward() < 0;
  // Remembers this look and returns the one before, so a check follows only the change from not
  // due to due: looks of false, true, true ask once, at the second. It stands after the early
  // returns above, so a change during a running check isn't lost but noticed at the next look.
  const bool wasSecondDue = std::exchange(_wasSecondDue, isSecondDue);
  // Goes on if the service hasn't checked yet, if a new day has begun, or if the second reward has
  // just come due.
  if (service.Checked() && !service.IsNewDay() && (!isSecondDue || wasSecondDue)) return;
  // Set before the call, because an answer given at once would otherwise clear the flag too early
  // and leave it set for good.
  _isChecking = true;
  // The answer may come after the widget has gone, so the lambda holds a Ref and tests it instead
  // of using this.
  const auto onAnswer = [self = Ref(this)] {
    if (!self) return;
    self->_isChecking = false;
    self->RepaintIfShown();
  };
  // The same function serves as both callbacks, so whichever one is called releases the flag and
  // repaints.
  service.CheckDailyLogin(onAnswer, onAnswer);
}

void DailyRewardsButtonWidget::RepaintIfShown() {
  if (IsActiveAndEnabled()) StartRepaintAsync();
}

void InboxButtonViewModelHelper::UpdateModel(InboxButtonViewModel& model) {
  const MailService& mail = *ServicesManager::GetMailService();
  model.hasRewardEmails = mail.HasEmailsWithAttachment();
  model.unreadMailCount = mail.GetUnreadMailCount();
}

void InboxButtonWidget::Setup() {
  View()->Init([] { InboxPopup::ShowMail(); });
  // Takes any arguments and ignores them, so one lambda fits all three signals whatever they pass.
  const auto repaint = [this](const auto&...) {
    if (IsActiveAndEnabled()) StartRepaintAsync();
  };
  MailService& mail = *ServicesManager::GetMailService();
  mail.onNewLetters.Add(this, repaint);
  mail.onReadMark.Add(this, repaint);
  mail.onNoNewLetters.Add(this, repaint);
}

void FirstDaysLoginRewardButtonViewModelHelper::UpdateModel(FirstDaysLoginRewardButtonViewModel& model) {
  const FirstDaysLoginRewardService& service = *ServicesManager::GetFirstDaysLoginRewardService();
  model.isActive = service.IsActive();
  model.isRewardAvailable = service.IsRewardAvailable();
  model.collectedRewardCount = service.ClaimedDayNumber();
}

void FirstDaysLoginRewardButtonView::Repaint(const FirstDaysLoginRewardButtonViewModel& model) {
  // Hides the button and not the widget's object, which must stay active to notice when the
  // rewards become available.
  SetActiveSafe(_button, model.isActive);
  Get<LayoutElement>()->ignoreLayout = !model.isActive;  // the column closes up; the widget goes on looking
  _notifications->ShowRegular(model.isRewardAvailable);
  _statusText->SetText(model.collectedRewardCount);
  // The cast comes before the division, which would otherwise drop the fraction: 3 collected of 7
  // fill about 0.43 of the bar.
  _progressBar->fillAmount =
      float(model.collectedRewardCount) / FirstDaysLoginRewardButtonViewModel::totalRewardCount;
}

void FirstDaysLoginRewardButtonView::Describe(FieldTable& table) {
  MenuButtonView::Describe(table);
  table.Field("statusText", &FirstDaysLoginRewardButtonView::_statusText);
  table.Field("progressBar", &FirstDaysLoginRewardButtonView::_progressBar);
}

void FirstDaysLoginRewardButtonWidget::Setup() {
  View()->Init([this] {
    if (ViewModel().isActive) FirstDaysLoginRewardService::ShowPopup();
  });
}

// Shows the popup on the change from hidden to shown. The model is new by then, but the button
// still has its old state, so the question must come before Repaint, which would show the button
// and hide the change.
Routine FirstDaysLoginRewardButtonWidget::RepaintAsync() {
  ViewModelHelper().UpdateModel(ViewModel());
  if (ViewModel().isActive && !View()->IsButtonShown())
    ServicesManager::GetFirstDaysLoginRewardService()->ShowPopupIfNeeded();
  View()->Repaint(ViewModel());
  co_return;
}

void UserTasksViewModelHelper::UpdateModel(UserTasksViewModel& model) {
  model.timeUpdateInSeconds = NewUserTasksManager::TimeUpdateInSeconds();
  model.notification = {.showRegularCount = NewUserTasksManager::CountNotifications()};
}

void UserTasksView::Repaint(const UserTasksViewModel& model) {
  _timer->SetTime(model.timeUpdateInSeconds);
  _notifications->Repaint(model.notification);
}

void UserTasksView::Describe(FieldTable& table) {
  MenuButtonView::Describe(table);
  table.Field("timer", &UserTasksView::_timer);
}

void UserTasksWidget::Setup() {
  View()->Init([] { NewUserTasksScreen::Show(); });
  // Subscribes first and then applies the present state once, as the signal only tells of later
  // changes.
  NewUserTasksManager::onTasksUpdated.Add(this, &UserTasksWidget::OnTasksUpdated);
  OnTasksUpdated();
}

// Setup hides the widget's own object once the tasks have expired, and no repaint can start there.
void UserTasksWidget::OnEnabled() {
  // Comes first, because OnTasksUpdated needs the view that belongs to an initialised widget.
  Init();
  OnTasksUpdated();
}

void UserTasksWidget::OnTasksUpdated() {
  // Sets the visibility before the test below, so that tasks which have just run out start no
  // repaint. The subscription outlasts the hiding, and a later update can show the button again.
  SetActiveSafe(View(), NewUserTasksManager::IsTasksAvailable());
  if (IsActiveAndEnabled()) StartRepaintAsync();
}

}  // namespace zr
