#pragma once

#include <functional>
#include <memory>

#include "platform/core/life.h"
#include "schema/types/progress.h"
#include "schema/types/progress_calls.h"

namespace zr {

// The rewards of a player's first days. The first claim opens a window of some days. The reward of each further day
// can be claimed a whole day later, and at most one on each UTC day. Timestamps are Unix seconds, and 0 before the first
// claim. ServicesManager owns it.
class FirstDaysLoginRewardService : public Living {
 public:
  schema::Field<std::shared_ptr<schema::TFirstDayLoginInfo>> info;  // null until the server has answered

  void Init();  // asks the server
  void ClaimReward(std::function<void(const schema::TClaimFirstDayLoginRewardsResponse&)> onSuccess,
                   std::function<void()> onFail);

  static const schema::TFirstDayLoginPrefab& Prefab();
  static bool IsContainsRewards() { return !Prefab().rewards.empty(); }
  bool IsInitialized() const { return bool(info); }
  bool IsStartDayClaimed() const { return info->startTimestamp > 0; }

  int ClaimedDayNumber() const { return IsStartDayClaimed() ? *info->progress : 0; }
  // That a claim now would take.
  int ClaimDayNumber() const { return ClaimedDayNumber() + int(IsRewardAvailable()); }
  int LastClaimTimestamp() const { return IsStartDayClaimed() ? *info->lastClaimTimestamp : 0; }
  int ClaimedDayTimeStamp() const;  // from which the next day's is due: a midnight
  int DaysLimitTimeStamp() const;   // at which the window closes

  bool CanShow() const;   // there are rewards left, and time
  bool IsActive() const;  // and the feature is unlocked
  bool IsRewardAvailable() const;

  void ShowPopupIfNeeded();  // once a day: who closes it finds it in the garage
  static void ShowPopup();

 private:
  int64_t _announcedAt = 0;  // in Unix seconds, in this run of the program
};

}  // namespace zr
