/*
 * Shows a spinner only for operations that take longer than a given delay. A Timeout starts its
 * wait, then hands itself to the operation, which reports back through Done. An empty wait means
 * that the delay has passed, and from this Done decides whether to stop the wait or to close the
 * popup.
 */
#include "ui/framework/popups/wait_popup_screen.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"

namespace zr {

template struct Registered<WaitPopupScreen>;

void WaitPopupScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("backgroundRoot", &WaitPopupScreen::backgroundRoot, "backdrop");
  table.Field("spinner", &WaitPopupScreen::spinner, "spinner");
}

void WaitPopupScreen::Open(bool showBackground) {
  if (Ref<WaitPopupScreen> popup = SimpleScreen::Open()) SetActiveSafe(popup->backgroundRoot, showBackground);
}

std::shared_ptr<WaitPopupScreen::Timeout> WaitPopupScreen::TimeoutAware(const Timeout::Guarded& guarded,
                                                                        float delaySeconds) {
  if (InStack()) Close();
  return Timeout::Start(
      delaySeconds, guarded, [] { Open(false); },
      [] {
        // The popup may have been closed meanwhile, for example by another TimeoutAware.
        if (InStack()) Close();
      });
}

std::shared_ptr<WaitPopupScreen::Timeout> WaitPopupScreen::Timeout::Start(
    float delaySeconds, const Guarded& guarded, std::function<void()> onTimeout,
    std::function<void()> afterTimeout) {
  auto timeout = std::make_shared<Timeout>();
  timeout->_onTimeoutBlock = std::move(onTimeout);
  timeout->_afterTimeoutBlock = std::move(afterTimeout);
  timeout->_timeoutSeconds = delaySeconds;
  // Started before the operation: if that calls Done at once, an empty wait would look like a
  // delay that has passed.
  timeout->_wait = CoroutineStarter::StartCoroutine(Run(timeout));
  guarded(timeout);
  return timeout;
}

// In real time, because a paused race waits, too.
Routine WaitPopupScreen::Timeout::Run(std::shared_ptr<Timeout> timeout) {
  co_await RealSeconds(timeout->_timeoutSeconds);
  // Cleared before the action runs, so that a Done from within it already sees the timeout.
  timeout->_wait = {};
  timeout->_onTimeoutBlock();
}

void WaitPopupScreen::Timeout::Done() {
  if (_isDone) return;
  _isDone = true;
  // With a delay of 2 seconds, Done after 1 stops the wait and no popup appears; Done after 5
  // closes it.
  if (TimeoutHappens())
    _afterTimeoutBlock();
  else
    _wait.Stop(), _wait = {};
}

}  // namespace zr
