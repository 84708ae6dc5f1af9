/*
 * Runs start-up work at once if the suite is known to be available, and otherwise queues it in a
 * static list, which works even before the initializer exists.
 */
#include "services/backend/backend_initializer.h"

#include "platform/core/log.h"

namespace zr {

void BackendInitializer::RunAfterInit(const Living* owner, std::function<void()> action) {
  if (Instance() && Instance()->_dependencyStatus == BackendSuite::DependencyStatus::Available)
    action();
  else
    _onInit.Add(owner, std::move(action));
}

void BackendInitializer::OnStarted() {
  LogInfo("MessagingManager Start!");
  Outside<BackendSuite>::Get().CheckAndFixDependencies().Then(
      this, [this](BackendSuite::DependencyStatus status) {
        // Stored before the queue runs, so an action that calls RunAfterInit again is run
        // directly.
        _dependencyStatus = status;
        if (status != BackendSuite::DependencyStatus::Available)
          return LogError("The dependencies of the back-end suite are missing: {0}", status);
        LogInfo("MessagingManager init success!");
        std::exchange(_onInit, {}).SafetyInvoke();
      });
}

template struct Registered<BackendInitializer>;

}  // namespace zr
