#pragma once

#include <cstdint>

#include "foundation/upward/features.h"

namespace zr {

// Decides which parts of the game the player may see. A feature is unlocked for good, in the profile, or only until the
// program ends. One that was unlocked for good stays "new" until its introduction is over. Where a Feature holds
// several bits, any of them answers a question.
class FeaturesLocker {
 public:
  static inline Notification<Feature>& onNewUnlock = FeatureLock::onNewUnlock;
  static inline Notification<Feature>& onLock = FeatureLock::onLock;

  static bool IsUnlocked(Feature feature);
  static bool IsUnlockedPersistent(Feature feature);
  static bool IsNewUnlock(Feature feature);

  static void Unlock(Feature feature);  // for good: marks it new and tells the listeners
  static void UnlockNonPersistent(Feature feature);
  static void UnlockFeatures(int32_t unlocksBitField);  // from the server: for good, and silently
  static void ClearNewUnlock(Feature feature);
  static void Reset();  // forgets what was unlocked only for this run

  // From now on the layers below reach the lock through Features().
  static void AnswerLowerLayers();
};

}  // namespace zr
