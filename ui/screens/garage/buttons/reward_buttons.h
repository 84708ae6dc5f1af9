/*
 * Declares the garage's reward buttons, each as a model, a helper that fills it, a view that
 * paints it and a widget that sets up its tap and signals. Views that need no more than the
 * inherited button and badge are written out here. The daily and login reward widgets update by
 * themselves, while the inbox and task widgets repaint on signals from their services.
 */
#pragma once

#include "foundation/localization/label_localizator.h"
#include "ui/screens/garage/buttons/menu_button.h"

// The main menu's small buttons behind which rewards wait.

namespace zr {

class UITimer;

// --- the reward for logging in ---

struct DailyRewardsButtonViewModel : WidgetViewModel {
  bool hasReward = false;
};

struct DailyRewardsButtonViewModelHelper : WidgetViewModelHelper<DailyRewardsButtonViewModel> {
  void UpdateModel(DailyRewardsButtonViewModel& model) override;
};

class DailyRewardsButtonView : public MenuButtonView<DailyRewardsButtonViewModel> {
 public:
  void Repaint(const DailyRewardsButtonViewModel& model) override {
    // The second argument marks a waiting reward; the count stays 0, since there is nothing to
    // number here.
    _notifications->Repaint(false, model.hasReward, 0);
  }
};

class DailyRewardsButtonWidget
    : public BaseAutoUpdateWidget<DailyRewardsButtonViewModel, DailyRewardsButtonViewModelHelper,
                                  DailyRewardsButtonView> {
 public:
  void Setup() override;
  void OnAutoUpdate() override;  // asks the server when a check is due

 private:
  void RepaintIfShown();

  // True from the request until its answer, so that automatic updates don't send a second one
  // meanwhile.
  bool _isChecking = false;
  // Lets OnAutoUpdate tell a second reward that has just come due from one it has already asked
  // about.
  bool _wasSecondDue = false;  // when last looked at
};

// --- the inbox ---

struct InboxButtonViewModel : WidgetViewModel {
  bool hasRewardEmails = false;
  int unreadMailCount = 0;
};

struct InboxButtonViewModelHelper : WidgetViewModelHelper<InboxButtonViewModel> {
  void UpdateModel(InboxButtonViewModel& model) override;
};

class InboxButtonView : public MenuButtonView<InboxButtonViewModel> {
 public:
  void Repaint(const InboxButtonViewModel& model) override {
    // Letters with an attachment set the reward mark and unread ones the count; the two are
    // independent, so both can show.
    _notifications->Repaint(false, model.hasRewardEmails, model.unreadMailCount);
  }
};

class InboxButtonWidget
    : public BaseAutoInitWidget<InboxButtonViewModel, InboxButtonViewModelHelper, InboxButtonView> {
 public:
  void Setup() override;
};

// --- the rewards of the first seven days ---

struct FirstDaysLoginRewardButtonViewModel : WidgetViewModel {
  // The divisor of the progress bar, so it must not be 0.
  static constexpr int totalRewardCount = 7;

  bool isActive = false, isRewardAvailable = false;
  int collectedRewardCount = 0;
};

struct FirstDaysLoginRewardButtonViewModelHelper
    : WidgetViewModelHelper<FirstDaysLoginRewardButtonViewModel> {
  void UpdateModel(FirstDaysLoginRewardButtonViewModel& model) override;
};

class FirstDaysLoginRewardButtonView : public MenuButtonView<FirstDaysLoginRewardButtonViewModel> {
 public:
  // Tells what the last repaint left on the screen and not what the model says; RepaintAsync
  // compares the two to find the button's first appearance.
  bool IsButtonShown() const { return _button->Object().IsActive(); }

  void Repaint(const FirstDaysLoginRewardButtonViewModel& model) override;
  static void Describe(FieldTable& table);

 private:
  Ref<FormatLabel> _statusText;
  Ref<Image> _progressBar;
};

class FirstDaysLoginRewardButtonWidget
    : public BaseAutoUpdateWidget<FirstDaysLoginRewardButtonViewModel,
                                  FirstDaysLoginRewardButtonViewModelHelper, FirstDaysLoginRewardButtonView> {
 public:
  void Setup() override;
  Routine RepaintAsync() override;  // the popup comes up when the button first appears
};

// --- a new player's tasks ---

struct UserTasksViewModel : WidgetViewModel {
  int timeUpdateInSeconds = 0;
  // Filled with the regular count alone; the badge's other members keep their defaults.
  NotificationLayerView::Badge notification;
};

struct UserTasksViewModelHelper : WidgetViewModelHelper<UserTasksViewModel> {
  void UpdateModel(UserTasksViewModel& model) override;
};

class UserTasksView : public MenuButtonView<UserTasksViewModel> {
 public:
  void Repaint(const UserTasksViewModel& model) override;
  static void Describe(FieldTable& table);

 private:
  Ref<UITimer> _timer;
};

class UserTasksWidget
    : public BaseAutoInitWidget<UserTasksViewModel, UserTasksViewModelHelper, UserTasksView> {
 public:
  void Setup() override;
  // Applies the availability of the tasks each time the object is enabled, as they may have
  // changed while it was off.
  void OnEnabled() override;

 private:
  // Serves the signal, Setup and OnEnabled alike, so it has to bear being called several times in
  // a row.
  void OnTasksUpdated();
};

}  // namespace zr
