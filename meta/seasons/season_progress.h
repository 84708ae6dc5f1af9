#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/notification.h"
#include "schema/types/seasons.h"

namespace zr {

// The player's progress in the season that the game server has last named as running. While there is none, or the
// profile has no record of it, everything reads as empty.
class SeasonProgress {
 public:
  using Records = std::vector<std::shared_ptr<schema::TSeasonProgress>>;

  Notification<> onNotificationsCountUpdated;

  void Init(const schema::Field<Records>& progresses);  // of the profile
  void SetSeason(const std::string& seasonId);          // of the server's status; empty when none runs
  void Reset();

  // The server has told whether a season runs.
  bool HasStatus() const { return _runningSeasonId.has_value(); }
  bool IsActive() const { return _seasonIsActive; }
  const std::string& SeasonId() const { return _currentSeason->id; }
  int Level() const { return _currentSeason->level; }
  int SeasonExp() const { return _currentSeason->exp; }  // towards the next level
  schema::TSeasonPassStatus Status() const;              // basic unless the record says more
  bool HasPremiumPass() const { return Status() != schema::TSeasonPassStatus::SeasonPassBasic; }
  const std::vector<std::shared_ptr<schema::TTrialProgress>>& TrialProgress() const {
    return _currentSeason->trialProgress;
  }
  const schema::Map<int32_t, std::shared_ptr<schema::TSeasonRewardInfo>>& SeasonRewardInfo() const {
    return _currentSeason->rewardsInfo;
  }

  // --- rewards of trial tasks that wait to be collected ---
  int GetTrialTaskRewardToCollectCount() const;
  int GetTrialTaskRewardToCollectCount(std::string_view trialId) const;
  static int GetTrialTaskRewardToCollectCount(const schema::TTrialProgress& trial);
  bool HasTrialNotification(std::string_view trialId) const {
    return GetTrialTaskRewardToCollectCount(trialId) > 0;
  }
  int TrialTasksNotificationsCount() const { return _trialTasksNotificationsCount; }

 private:
  void UpdateCurrentSeason();

  std::optional<std::string> _runningSeasonId;  // null until the first status
  schema::Field<Records> _progresses;
  schema::Field<std::shared_ptr<schema::TSeasonProgress>> _currentSeason;
  bool _seasonIsActive = false;
  int _trialTasksNotificationsCount = 0;
};

}  // namespace zr
