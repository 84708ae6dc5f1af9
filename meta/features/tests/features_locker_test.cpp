/*
 * Takes one feature through a passing unlock, a lasting one, the clearing of its new mark and a
 * repeated unlock, then a second feature through the silent path, and counts what a listener
 * hears.
 */
#include "meta/features/features_locker.h"

#include "meta/modes/tests/progression_test.h"

namespace zr {
namespace {

using FeaturesLockerTest = ProgressionTest;

TEST_F(FeaturesLockerTest, UnlocksForTheRunForGoodAndSilently) {
  EXPECT_TRUE(Features().IsUnlocked(Feature::Seasons));  // the account has finished the tutorial
  FeaturesLocker::Reset();
  // IsUnlocked asks both stores, so the bits of the run and the profile's word must both be
  // emptied before it can say no.
  Profile::Client().featureLocks = 0;
  EXPECT_FALSE(Features().IsUnlocked(Feature::Seasons));
  Living screen;
  int told = 0;
  FeaturesLocker::onNewUnlock.Add(&screen, [&](Feature) { told++; });
  auto state = [](Feature feature) {
    return std::tuple(FeaturesLocker::IsUnlocked(feature), FeaturesLocker::IsUnlockedPersistent(feature),
                      FeaturesLocker::IsNewUnlock(feature));
  };

  FeaturesLocker::UnlockNonPersistent(Feature::Seasons);
  EXPECT_EQ(state(Feature::Seasons), std::tuple(true, false, false));
  FeaturesLocker::Unlock(Feature::Seasons);
  EXPECT_EQ(state(Feature::Seasons), std::tuple(true, true, true));
  FeaturesLocker::ClearNewUnlock(Feature::Seasons);
  FeaturesLocker::Unlock(Feature::Seasons);
  EXPECT_EQ(state(Feature::Seasons), std::tuple(true, true, false));
  Features().UnlockFeatures(int32_t(Feature::Leagues));
  EXPECT_EQ(state(Feature::Leagues), std::tuple(true, true, false));
  // One call comes from UnlockNonPersistent and one from the first Unlock. The repeated Unlock
  // returns early, and UnlockFeatures notifies nobody.
  EXPECT_EQ(told, 2);
}

}  // namespace
}  // namespace zr
