#include "ui/screens/unlock/unlock_observer.h"

#include "meta/features/features_locker.h"

namespace zr {

UnlockObserver::UnlockObserver(Feature feature, UnlockScreen::Mode mode) : _feature(feature), _mode(mode) {
  UnlockObserver::Init();
}

void UnlockObserver::Init() { _isUnlocked = _alreadyUnlocked = FeaturesLocker::IsUnlocked(_feature); }

// The player may have opened the feature before it was announced. A synchronisation during the announcement takes its
// baseline while the feature is still locked.
bool UnlockObserver::IsNewContentUnlocked() {
  if (_alreadyUnlocked || FeaturesLocker::IsUnlockedPersistent(_feature)) return false;
  if (!_isUnlocked) _isUnlocked = IsContentUnlocked();
  return _isUnlocked;
}

void UnlockObserver::ShowNotification(std::function<void()> onClose) {
  _isUnlocked = false;

  const auto unlock = [feature = _feature, onClose = std::move(onClose)] {
    if (onClose) onClose();
    FeaturesLocker::Unlock(feature);
  };
  IsShowNotification() ? UnlockScreen::Open(_mode, {}, unlock) : unlock();
}

}  // namespace zr
