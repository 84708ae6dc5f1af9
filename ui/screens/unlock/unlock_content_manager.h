#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "foundation/startup/singletons.h"

namespace zr {

class IUnlockContentObserver;

// Announces content that has just become available, one thing at a time and only in the garage's menus: never over a
// popup, a reward, an offer, an unboxing, a campaign sequence or a race. It looks whenever the profile or the screen
// stack changes. What was reached before the last synchronisation is not announced, apart from locked features.
class UnlockContentManager : public SingletonDontdestroy<UnlockContentManager> {
 public:
  UnlockContentManager();
  ~UnlockContentManager() override;

  // For screens that have ended a sequence of their own. The callback may be empty. It runs when the announcement is
  // over, or as soon as it is clear that there is none.
  void TryUnlockContent(std::function<void()> onComplete = {});

  void CheckContentUnlock();
  void ResetUnlockObservers();
  bool IsAnyUnlockAvailable() { return GetNewContentunlocked() != nullptr; }

  void LateInit() override;  // runs again after the account was erased

 private:
  IUnlockContentObserver* GetNewContentunlocked();  // those after the first hit are not asked
  static bool IsNotAllowedScreensInTheStack();
  static bool CanNotShowPopup();
  void StopWaiting();
  Routine TryLater();
  static Routine WaitUntilCanShowPopup();
  Routine UpdateAfterDelay();

  std::vector<std::unique_ptr<IUnlockContentObserver>> _unlockObservers;  // by priority
  std::function<void()> _onComplete;                                      // of the routine that waits
};

}  // namespace zr
