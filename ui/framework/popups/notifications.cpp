/*
 * Shows short toasts one at a time, and badges that mark something new, free or countable. Task
 * messages wait in a queue, while ShowMessage goes straight to ShowNotification and is dropped if
 * a toast is up. The flag isShowing links the two ways: it is set when a toast is copied and
 * cleared by the toast's end callback, which also starts the next in the queue. Badges are
 * independent of this and simply follow the values passed to them.
 */
#include "ui/framework/popups/notifications.h"

#include <algorithm>
#include <utility>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/text/text.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/upward/tutorial_state.h"

namespace zr {

template struct Registered<ToastNotification>;
template struct Registered<NotificationService>;
template struct Registered<NotificationLayerView>;
template struct Registered<ShopBtnUINotification>;

// --- toasts ---

void ToastNotification::Describe(FieldTable& table) {
  table.Field("label", &ToastNotification::label, "toast");
  table.Field("animation", &ToastNotification::animation, "here");
}

void ToastNotification::Repaint(const std::string& text, std::function<void()> onEnd) {
  _onAnimationEnd = std::move(onEnd);
  Object().SetActive(true);
  label->text = text;
  StartRoutine(Live());
}

Routine ToastNotification::Live() {
  // The animation's length is the toast's lifetime; without an animation the wait is 0 seconds.
  co_await Seconds(animation ? animation->Length() : 0);
  End();
  Destroy(Ref<SceneObject>(Object()));
}

// Also when it is switched off before its time: the next toast must not wait for it.
void ToastNotification::End() {
  // The callback is emptied before it runs, so a second End does nothing.
  if (std::function<void()> action = std::exchange(_onAnimationEnd, nullptr)) action();
}

void NotificationService::Describe(FieldTable& table) {
  table.Field("notificationProto", &NotificationService::notificationProto);
  table.Field("newUsersTaskNotificationProto", &NotificationService::newUsersTaskNotificationProto);
  table.Field("content", &NotificationService::content);
}

void NotificationService::ShowMessage(const std::string& text, bool localize) {
  ShowNotification(notificationProto, text, localize);
}

void NotificationService::Init() {
  SingletonDontdestroy::Init();
  Upward<TaskToasts>::Offer(Instance().Get());
}

void NotificationService::ShowNewUserTaskMessage(const std::string& text, bool localize) {
  // Localised on entry, so the queue compares final texts, and ShowNext passes false to keep them
  // from being localised twice.
  ShowInTurn({newUsersTaskNotificationProto, localize ? Localize(text) : text});
}

void NotificationService::ShowInTurn(Toast toast) {
  // Whoever taps something locked again and again needn't read the answer as often.
  if (std::ranges::find(waiting, toast.text, &Toast::text) != waiting.end()) return;
  waiting.push_back(std::move(toast));
  ShowNext();
}

void NotificationService::ShowNext() {
  if (isShowing || waiting.empty()) return;
  // A copy, since erasing the front would leave a reference pointing at the wrong toast.
  const Toast toast = waiting.front();
  waiting.erase(waiting.begin());
  ShowNotification(toast.proto, toast.text, false);
}

void NotificationService::ShowNotification(Ref<ToastNotification> proto, const std::string& text,
                                           bool localize) {
  if (isShowing || !proto) return;
  isShowing = true;
  Ref<ToastNotification> toast = Copy(proto, content);
  // The toast may outlast the service, so the callback holds a reference that it can test.
  toast->Repaint(localize ? Localize(text) : text, [service = Ref<NotificationService>(this)] {
    if (!service) return;
    service->isShowing = false;
    // The flag is already clear during this frame, so a ShowMessage may get in first. ShowNext
    // then returns, and the queue goes on when that toast ends.
    CoroutineStarter::InvokeAfterFrames(service.Get(), 1, [service] { service->ShowNext(); });
  });
}

// --- badges ---

void NotificationLayerView::Describe(FieldTable& table) {
  table.Field("notificationNew", &NotificationLayerView::_notificationNew, "badge");
  table.Field("notificationFree", &NotificationLayerView::_notificationFree, "badgeFree");
  table.Field("notificationRegular", &NotificationLayerView::_notificationRegular, "badge");
  table.Field("notificationRegularCount", &NotificationLayerView::_notificationRegularCount,
              "in notificationRegular, badge");
}

// Shows at most one badge, with free before new before the count: new, free and a count of 5
// together show only free.
void NotificationLayerView::Repaint(bool showNew, bool showFree, int regularCount) {
  HideAll();
  if (showFree)
    ShowFree(true);
  else if (showNew)
    ShowNew(true);
  else if (regularCount > 0)
    ShowRegular(true, regularCount);
}

void NotificationLayerView::HideAll() {
  ShowNew(false);
  ShowFree(false);
  ShowRegular(false);
}

void NotificationLayerView::ShowNew(bool show) { SetActiveSafe(_notificationNew, show); }
void NotificationLayerView::ShowFree(bool show) { SetActiveSafe(_notificationFree, show); }

// A count above the maximum is shown as the maximum. One below the display minimum leaves the
// badge without a number.
void NotificationLayerView::ShowRegular(bool show, int count) {
  SetActiveSafe(_notificationRegular, show);
  if (!show || !_notificationRegularCount) return;
  count = std::clamp(count, 0, MaxRegularNotifications);
  _notificationRegularCount->text = GetDigits(count);
  SetActiveSafe(_notificationRegularCount, count >= MinRegularNotificationsToDisplay);
}

void ShopBtnUINotification::Describe(FieldTable& table) {
  table.Field("notification", &ShopBtnUINotification::_notification, "badge");
}

void ShopBtnUINotification::OnEnabled() {
  // This only hides: once the tutorial is over, enabling the button doesn't bring the badge back
  // by itself.
  if (Tutorial().EnableTutorial()) SetActiveSafe(_notification, false);
}

}  // namespace zr
