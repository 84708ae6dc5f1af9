#pragma once

#include <functional>
#include <string>

#include "foundation/upward/features.h"
#include "ui/screens/unlock/unlock_screen.h"

namespace zr {

// Watches one kind of content for UnlockContentManager.
class IUnlockContentObserver {
 public:
  virtual ~IUnlockContentObserver() = default;

  virtual bool IsNewContentUnlocked() = 0;  // asking may change what the observer remembers
  virtual void ShowNotification(std::function<void()> onClose) = 0;  // the callback may be empty
  // Under this name its announcement takes the turn between two races. Empty: it shows nothing.
  virtual std::string Turn() const = 0;
  virtual void Init() = 0;  // takes the present as its baseline and forgets what it has not announced yet
};

// Watches the condition of one locked feature. The feature is unlocked when the player leaves its announcement, or at
// once when it has none.
class UnlockObserver : public IUnlockContentObserver {
 public:
  UnlockObserver(Feature feature, UnlockScreen::Mode mode);

  bool IsNewContentUnlocked() override;
  void ShowNotification(std::function<void()> onClose) override;
  void Init() override;
  std::string Turn() const override { return IsShowNotification() ? ToText(_feature) : std::string(); }

  bool IsShowNotification() const { return _mode != UnlockScreen::Mode::None; }

 protected:
  virtual bool IsContentUnlocked() = 0;

  const Feature _feature;

 private:
  const UnlockScreen::Mode _mode;
  bool _isUnlocked = false;       // the condition was found to hold
  bool _alreadyUnlocked = false;  // the feature was unlocked before
};

}  // namespace zr
