#pragma once

#include "meta/global_events/bingo/bingo_board.h"
#include "platform/core/notification.h"
#include "platform/scene/routine.h"

namespace zr::schema {
struct THalloweenBingoReward;
}

namespace zr {

// The seasonal event's bingo. Its cells pay nothing, so a line pays as soon as its tasks are finished. A routine waits
// for midnight and then fetches the new day's rewards.
class Bingo : public BingoBoard {
 public:
  static inline Notification<> onUpdateBingo;  // the day's refresh has been answered

  // --- life cycle ---
  void Init();  // loads today's card or draws one
  void Update();
  void Stop();    // drops the card and its stored copy
  void Forget();  // drops the card and leaves the profile alone
  void LoadFromProfile();
  void CreateTasks();
  void SaveToProfile() override;
  static float GetTimeToUpdate();  // seconds until midnight

  // --- lines ---
  // Null without a server state; valid until the profile is replaced.
  const std::vector<std::shared_ptr<schema::THalloweenBingoReward>>* GenereatedRewards() const;
  std::optional<std::vector<std::string>> ReceivedRewards() const override;
  Cells GetCellsForReward(const std::string& type) const override;
  bool CanCollect(const std::string& type) const;
  bool CanCollectCellsReward(const std::string& type) const override { return CanCollect(type); }
  bool CanCollectAnyReward() const { return CanCollectAnyLine(); }

 private:
  std::vector<Line> Lines() const override;
  std::optional<BingoLineReward> FindGeneratedReward(const std::string& type) const override;
  void ScheduleRefresh(double seconds);
  static Routine UpdateBingoAsync(Ref<Bingo> board, double delaySeconds);
  void OnRefreshed();

  static const LogTexts _logTexts;

  Routine _refresh;
};

}  // namespace zr
