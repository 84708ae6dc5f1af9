/*
 * Keeps feature unlocks as bits in two places: lasting ones in the client half of the profile,
 * passing ones in the world state. IsUnlocked looks at both, while the lasting and the "new" state
 * are read through InitedLocks, which first marks an unused profile word as used. Changes to the
 * profile's words end in SaveLocks; the bits of the run are not saved.
 */
#include "meta/features/features_locker.h"

#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

constexpr int32_t initialisedMarker = 1 << 30;  // in the stored word, so that it is never 0 once it was used

struct RunOnlyUnlocks {
  int32_t bits = 0;
};

struct FeatureLockAnswers : Living, FeatureLock {
  bool IsUnlocked(Feature feature) const override { return FeaturesLocker::IsUnlocked(feature); }
  bool IsNewUnlock(Feature feature) const override { return FeaturesLocker::IsNewUnlock(feature); }
  void Unlock(Feature feature) override { FeaturesLocker::Unlock(feature); }
  void UnlockFeatures(int32_t bits) override { FeaturesLocker::UnlockFeatures(bits); }
  void ClearNewUnlock(Feature feature) override { FeaturesLocker::ClearNewUnlock(feature); }
};

void SaveLocks() {
  if (Ref<Profile> profile = Profile::Instance()) profile->SaveProfile();
}

// The marker is set before the save, so later calls find it and don't save again. A stored word of
// 0 becomes 1 << 30, that is 1073741824.
schema::ClientProfile& InitedLocks() {
  schema::ClientProfile& client = Profile::Client();
  if (!(client.featureLocks & initialisedMarker)) {
    client.featureLocks.Edit() |= initialisedMarker;
    SaveLocks();
  }
  return client;
}

}  // namespace

bool FeaturesLocker::IsUnlocked(Feature feature) {
  return IsUnlockedPersistent(feature) || (WorldState<RunOnlyUnlocks>().bits & int32_t(feature));
}

bool FeaturesLocker::IsUnlockedPersistent(Feature feature) {
  return InitedLocks().featureLocks & int32_t(feature);
}

bool FeaturesLocker::IsNewUnlock(Feature feature) {
  return (InitedLocks().newFeatureUnlocks & int32_t(feature)) > 0;
}

// A feature that is already unlocked for good returns early, so it doesn't become new again after
// ClearNewUnlock. One that was unlocked for this run alone passes the check and is now kept.
void FeaturesLocker::Unlock(Feature feature) {
  if (IsUnlockedPersistent(feature)) {
    LogInfo("TUTOR: FeaturesLocker. Can't unlock feature <{0}> - already unlocked!", feature);
    return;
  }
  LogInfo("TUTOR: FeaturesLocker. Feature <{0}> unlocked!", feature);
  Profile::Client().featureLocks.Edit() |= int32_t(feature);
  Profile::Client().newFeatureUnlocks.Edit() |= int32_t(feature);
  // Both words are set by now, so a listener that asks finds the feature unlocked and new.
  onNewUnlock.SafetyInvoke(feature);
  SaveLocks();
}

void FeaturesLocker::UnlockNonPersistent(Feature feature) {
  LogInfo("TUTOR: FeaturesLocker. Unlock (NonPersistent) feature: <{0}>", feature);
  WorldState<RunOnlyUnlocks>().bits |= int32_t(feature);
  onNewUnlock.SafetyInvoke(feature);
}

void FeaturesLocker::UnlockFeatures(int32_t unlocksBitField) {
  InitedLocks().featureLocks.Edit() |= unlocksBitField;
  SaveLocks();
}

void FeaturesLocker::ClearNewUnlock(Feature feature) {
  // Spares a save when there is no mark to clear.
  if (!IsNewUnlock(feature)) return;
  Profile::Client().newFeatureUnlocks.Edit() &= ~int32_t(feature);
  SaveLocks();
}

void FeaturesLocker::Reset() { WorldState<RunOnlyUnlocks>() = {}; }

void FeaturesLocker::AnswerLowerLayers() { Upward<FeatureLock>::Offer(&WorldState<FeatureLockAnswers>()); }

}  // namespace zr
