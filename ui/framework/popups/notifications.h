#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/animation/animator.h"
#include "platform/canvas/text/label.h"
#include "services/upward/task_toasts.h"

namespace zr {

// A toast: a short text that goes away when its clip is over. (Named apart from the callback list `Notification`.)
class ToastNotification : public Component {
 public:
  static void Describe(FieldTable& table);
  void Repaint(const std::string& text, std::function<void()> onEnd);

  void OnDisabled() override { End(); }

 private:
  Routine Live();
  void End();
  Ref<Label> label;
  Ref<ClipPlayer> animation;
  std::function<void()> _onAnimationEnd;
};

// Shows toasts one at a time. News, such as a reward, and complete tasks wait for their turn; a message that is asked for
// meanwhile is lost.
class NotificationService : public SingletonDontdestroy<NotificationService>, public TaskToasts {
 public:
  static void Describe(FieldTable& table);

  void ShowMessage(const std::string& text, bool localize = false) override;
  void ShowNewUserTaskMessage(const std::string& text, bool localize = false) override;
  void ShowNews(const std::string& text) override { ShowInTurn({notificationProto, text}); }
  void Init() override;
  void ShowNotification(Ref<ToastNotification> proto, const std::string& text, bool localize);

 private:
  struct Toast {
    Ref<ToastNotification> proto;
    std::string text;  // ready to be shown
  };
  void ShowInTurn(Toast toast);
  void ShowNext();

  Ref<ToastNotification> notificationProto, newUsersTaskNotificationProto;
  Ref<SceneObject> content;
  bool isShowing = false;
  std::vector<Toast> waiting;
};

// The marker on a button or tab: something free, something new, or a number of things. At most one is shown.
class NotificationLayerView : public Component {
 public:
  struct Badge {
    bool showNew = false, showFree = false;
    int showRegularCount = 0;
  };
  static constexpr int MinRegularNotificationsToDisplay = 2, MaxRegularNotifications = 99;

  static void Describe(FieldTable& table);

  void Repaint(const Badge& badge) { Repaint(badge.showNew, badge.showFree, badge.showRegularCount); }
  void Repaint(bool showNew, bool showFree, int regularCount);
  void HideAll();
  void ShowNew(bool show);
  void ShowFree(bool show);
  void ShowRegular(bool show, int count = 0);

 private:
  Ref<SceneObject> _notificationNew, _notificationFree, _notificationRegular;
  Ref<Label> _notificationRegularCount;  // may be missing
};

// Hides the shop button's marker during the first-run tutorial.
class ShopBtnUINotification : public Component {
 public:
  static void Describe(FieldTable& table);
  void OnEnabled() override;

 private:
  Ref<SceneObject> _notification;
};

}  // namespace zr
