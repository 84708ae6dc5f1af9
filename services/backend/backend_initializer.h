#pragma once

#include <functional>

#include "foundation/startup/singletons.h"
#include "services/backend/backend_suite.h"

namespace zr {

// Checks once that the back-end suite can run, and holds the start-up work of its other wrappers back until then. When
// it can't, that work never runs and the game goes on without it.
class BackendInitializer : public SingletonDontdestroy<BackendInitializer> {
 public:
  static void RunAfterInit(const Living* owner, std::function<void()> action);
  BackendSuite::DependencyStatus DependencyStatus() const { return _dependencyStatus; }

  void OnStarted() override;

 private:
  static inline Notification<> _onInit;
  BackendSuite::DependencyStatus _dependencyStatus = BackendSuite::DependencyStatus::UnavailableOther;
};

}  // namespace zr
