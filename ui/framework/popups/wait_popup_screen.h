#pragma once

#include <functional>
#include <memory>

#include "ui/framework/screens/base_screen.h"

namespace zr {

// A spinner over everything, for waits that last. One for all who wait.
class WaitPopupScreen : public SimpleScreen<WaitPopupScreen> {
 public:
  static void Describe(FieldTable& table);

  static void Open(bool showBackground);

  // Closes only with the wait: whoever could leave it would repeat what is still on its way, and pay twice.
  void HandleBackPressed(OnComplete onComplete) override {
    if (onComplete) onComplete();
  }

  // Guards one operation: an action runs only when the operation hasn't reported back within a delay.
  class Timeout : public std::enable_shared_from_this<Timeout> {
   public:
    using Guarded = std::function<void(std::shared_ptr<Timeout>)>;
    static std::shared_ptr<Timeout> Start(float delaySeconds, const Guarded& guarded,
                                          std::function<void()> onTimeout,
                                          std::function<void()> afterTimeout);
    // To be called from every way in which the operation can end. Counts once.
    void Done();
    bool IsDone() const { return _isDone; }
    bool TimeoutHappens() const { return !_wait; }

   private:
    static Routine Run(std::shared_ptr<Timeout> timeout);

    std::function<void()> _onTimeoutBlock, _afterTimeoutBlock;
    float _timeoutSeconds = 0;
    Routine _wait;
    bool _isDone = false;
  };

  // Shows the popup once `delaySeconds` have passed without an answer, and hides it when the operation is done. A wait
  // popup that is shown already closes first.
  static std::shared_ptr<Timeout> TimeoutAware(const Timeout::Guarded& guarded, float delaySeconds);

 private:
  Ref<SceneObject> backgroundRoot;
  Ref<SceneObject> spinner;
};

}  // namespace zr
