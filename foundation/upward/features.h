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

// What the layers below the meta-game ask and tell the feature lock. FeaturesLocker answers and describes the
// operations. Without it everything is unlocked and nothing is new.
class FeatureLock {
 public:
  class Absent;
  virtual ~FeatureLock() = default;

  virtual bool IsUnlocked(Feature feature) const = 0;
  virtual bool IsNewUnlock(Feature feature) const = 0;
  virtual void Unlock(Feature feature) = 0;
  virtual void UnlockFeatures(int32_t unlocksBitField) = 0;
  virtual void ClearNewUnlock(Feature feature) = 0;

  static inline Notification<Feature> onNewUnlock;
  static inline Notification<Feature> onLock;  // screens listen to both, but nothing is ever locked again
};

class FeatureLock::Absent : public FeatureLock {
  bool IsUnlocked(Feature) const override { return true; }
  bool IsNewUnlock(Feature) const override { return false; }
  void Unlock(Feature) override {}
  void UnlockFeatures(int32_t) override {}
  void ClearNewUnlock(Feature) override {}
};

inline FeatureLock& Features() { return Upward<FeatureLock>::Get(); }

}  // namespace zr
