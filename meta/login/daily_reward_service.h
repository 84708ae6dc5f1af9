#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/core/notification.h"
#include "platform/scene/routine.h"
#include "schema/types/mail.h"
#include "schema/types/progress.h"
#include "server/rules/currencies.h"

namespace zr {

// The reward for logging in each day. The configuration lists calendar days, grouped into intervals that are shown
// together. The game server hands out a day's reward as mail when it is asked, and collecting claims those mails.
// ServicesManager owns it.
class DailyRewardService : public Living {
 public:
  using Day = std::shared_ptr<schema::TDailyLoginPrefab>;

  Notification<> onRewardCollected;  // at the end of every Collect

  void Init(bool force);

  // --- today's interval; empty, with an error, when the configuration lacks today ---
  const std::vector<Day>& DailyLoginPrefabs() const { return _dailyLoginPrefabs; }
  Day CurrentDailyLoginPrefab() const;  // today, or null
  int DaysRemain() const;               // after today

  // --- asking the server ---
  // A failure is no reward.
  void CheckDailyLogin(
      std::function<void()> onHaveReward, std::function<void()> onNoReward = [] {});
  bool Checked() const { return _checked; }
  void MarkUnchecked() { _checked = false; }
  bool IsNewDay() const;  // since the last check
  bool HasReward() const { return !_mails.empty(); }
  int RewardsCount() const { return int(_mails.size()); }
  int CollectedRewardsCount() const { return _lastRewardedDay; }  // at the last check

  // Claims the waiting mails, waits that many seconds and gives the rewards of those that the server has granted. The
  // others keep waiting.
  void Collect(std::function<void(const ItemList&)> onComplete, float collectionDelay);

  // --- at weekends a second reward follows after some time of play, while the interval has one left ---
  bool HasSecondReward() const;
  static int TimeToSecondReward();  // seconds; negative once it is due

 private:
  void FindTodaysInterval();
  static Routine ClaimMails(Ref<DailyRewardService> self, std::function<void(const ItemList&)> onComplete,
                            float collectionDelay);

  bool _initialized = false;
  bool _checked = false;
  int _checkTime = 0;  // Unix seconds
  std::vector<Day> _dailyLoginPrefabs;
  int _currentDailyLoginPrefabIndex = 0;
  int _lastRewardedDay = 0;
  std::vector<std::shared_ptr<schema::Mail>> _mails;
  Routine _markMailsRoutine;
};

}  // namespace zr
