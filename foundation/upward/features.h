#pragma once

#include <cstdint>

#include "foundation/upward.h"
#include "platform/core/enumeration.h"
#include "platform/core/notification.h"

namespace zr {

// Parts of the game that a player unlocks: bits of a stored word. Server settings are keyed by the members' names.
enum class Feature : int32_t {
  Events = 1 << 0,
  Leagues = 1 << 2,
  DailyTasks = 1 << 3,
  DailyRewards = 1 << 4,
  Offers = 1 << 5,
  UnpackFirstCar = 1 << 6,
  Seasons = 1 << 7,
  WeeklyChallenges = 1 << 8,
  Collections = 1 << 9,
  NewUserTasks = 1 << 10,
  ShopDailyDeals = 1 << 11,
  ShopSkins = 1 << 12,
  InboxButton = 1 << 13,
  DailyLogin7 = 1 << 14,
  AdsButton = 1 << 15,
  LeagueBox = 1 << 16,
  SkinSelectScreen = 1 << 17,
  CarListScreen = 1 << 18,
  CarUpgradeScreen = 1 << 19,
  NewsPopup = 1 << 20,
  MaxValue = 1 << 29,
};
template <>
const EnumInfo& EnumOf<Feature>();

// What the rest of the game asks and tells the feature lock. Everything is unlocked, and nothing new, until it answers.
class FeatureLock {
 public:
  virtual ~FeatureLock() = default;

  virtual bool IsUnlocked(Feature) const { return true; }
  virtual bool IsUnlockedPersistent(Feature) const { return true; }
  virtual void Unlock(Feature) {}
  virtual void UnlockFeatures(int32_t /*bits of Feature*/) {}
  virtual void UnlockNonPersistent(Feature) {}  // until the program ends
  virtual bool IsNewUnlock(Feature) const { return false; }
  virtual void ClearNewUnlock(Feature) {}

  static inline Notification<Feature> onNewUnlock;
};

inline FeatureLock& Features() { return Upward<FeatureLock>::Get(); }

}  // namespace zr
