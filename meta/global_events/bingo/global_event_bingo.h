#pragma once

#include "meta/global_events/bingo/bingo_board.h"
#include "meta/global_events/engine/global_event_controller.h"
#include "platform/core/notification.h"
#include "schema/enumerations/common.h"

namespace zr::schema {
struct TGEBingoReward;
struct TPlayerBingoReward;
}  // namespace zr::schema

namespace zr {

// The bingo of a global event. Each cell pays a reward of its own, and a line pays once all of its cells have paid.
class GlobalEventBingo : public BingoBoard {
 public:
  using CellReward = std::shared_ptr<const schema::TGEBingoReward>;

  Notification<> onUpdate;  // the day's refresh has been answered

  // --- life cycle ---
  void SetEvent(GlobalEventRow event);  // the board is idle until the server has made the day's rewards
  schema::GlobalEvent Event() const;
  void Init();         // loads today's card or draws one
  void Update();       // finishes tasks and watches for midnight
  void UpdateBingo();  // asks the server for the day's rewards
  void Stop();         // drops the card and its stored copy
  void SaveToProfile() override;
  std::shared_ptr<schema::AchievementProfile> GetAchievementProfile() const;  // the stored card, or none
  static DateTime GetTimeToUpdate() { return NextMidnight(); }

  // --- cells ---
  static std::string GetRewardTypeTask(int cell);
  CellReward GetRewardForTask(int cell) const;  // may be none
  CellReward GetRewardForTask(const Task& task) const { return GetRewardForTask(CellOf(task)); }
  // `wasCollected`: the reward has been claimed as often as it allows.
  bool CanCollectTaskReward(int cell, bool& wasCollected) const;
  bool CanCollectTaskReward(const Task& task, bool& wasCollected) const {
    return CanCollectTaskReward(CellOf(task), wasCollected);
  }

  // --- lines ---
  // Null without a server state; valid until the profile is replaced.
  const std::vector<std::shared_ptr<schema::TPlayerBingoReward>>* GenereatedRewards() const;
  std::optional<std::vector<std::string>> ReceivedRewards() const override;
  bool CanCollectCellsReward(const std::string& type) const override;
  Cells GetCellsForReward(const std::string& type) const override;

  // --- the tab's dot ---
  bool CanCollectAnyReward() const;
  bool HasNotification() const { return _tasksUpdated || CanCollectAnyReward(); }
  void CheckSeeNewTasks() { _tasksUpdated = false; }

 private:
  std::vector<Line> Lines() const override;
  std::optional<BingoLineReward> FindGeneratedReward(const std::string& type) const override;
  void OnRefreshed(bool isGranted, DateTime end);
  void LoadFromProfile();
  void CreateTasks();
  int CellOf(const Task& task) const;  // -1 when it isn't on the card

  static const LogTexts _logTexts;

  GlobalEventRow _globalEvent;
  DateTime _timeToUpdate;       // when the rewards that the server has made end, whatever day the card is of
  bool _isInitialized = false;  // the first refresh was granted
  bool _isRefreshing = false;   // also after the first refresh was refused
  bool _tasksUpdated = false;   // the player hasn't seen the new card
};

}  // namespace zr
