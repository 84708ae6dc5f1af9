#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "foundation/time/unbiased_time.h"
#include "platform/core/life.h"

namespace zr::schema {
struct AchievementPrefab;
struct AchievementProfile;
}  // namespace zr::schema

namespace zr {

class AchievementMechanic;

// What a line or the full card pays today.
struct BingoLineReward {
  std::string type;
  std::string item;  // the first reward item string, which is the one that is shown
};

// A card of three by three daily tasks, as both kinds of event have it. Cells are numbered row by row. The game draws
// the tasks, counts them and keeps them in the profile's client half; the game server holds and pays the rewards. A
// card lasts until midnight, UTC.
class BingoBoard : public Living {
 public:
  using Task = std::shared_ptr<AchievementMechanic>;
  using Cells = std::vector<int>;
  using WeightedTasks = std::vector<std::pair<std::string, float>>;  // by task id
  static constexpr int MAX_TASK = 9;

  // By cell; empty while there is no card. A task that the configuration lacks leaves a null, which is never finished.
  const std::vector<Task>& Tasks() const { return _tasks; }
  bool IsTaskFinished(int cell) const;
  static int32_t GetTimeUpdateTask();  // the coming midnight, which a card is stamped with

  // --- lines and the full card, by their reward types ---
  virtual std::optional<std::vector<std::string>> ReceivedRewards() const = 0;  // none without a server state
  bool IsCollected(const std::string& type) const;                              // also without a server state
  virtual bool CanCollectCellsReward(const std::string& type) const = 0;
  virtual Cells GetCellsForReward(
      const std::string& type) const = 0;  // empty, with an error, for an unknown type
  std::optional<BingoLineReward> GetReward(const Cells& cells) const;  // whatever their order

  // --- the weighted draw ---
  static void NormalizeDropItems(WeightedTasks& tasks);  // weights become cumulative shares
  static std::string GetRndItem(const WeightedTasks& tasks);
  static std::string GetItemAt(const WeightedTasks& tasks, float share);  // the first whose share is above

  virtual void SaveToProfile() = 0;

 protected:
  struct Line {
    std::string type;
    Cells cells;
  };
  struct PoolRow {
    int cell;
    std::string taskId;
    float weight;
  };
  struct LogTexts {
    const char *wrongCount, *unknownStoredTask, *loaded, *unknownDrawnTask, *drawn;
  };
  using Definitions = std::vector<std::shared_ptr<schema::AchievementPrefab>>;

  virtual std::vector<Line> Lines() const = 0;  // of the configuration
  virtual std::optional<BingoLineReward> FindGeneratedReward(const std::string& type) const = 0;

  static DateTime NextMidnight();
  bool NeedsCard() const;  // it has none, and the game is far enough to make one
  // Past midnight the server has paid for the card by mail, and a claim would count for the new one.
  bool IsOfToday() const { return _lastsUntil == GetTimeUpdateTask(); }
  // The profile holds the card as this board has stored it, unless another device has played it since.
  void DropOutdatedCard(const std::shared_ptr<schema::AchievementProfile>& stored);
  void LoadCard(std::shared_ptr<schema::AchievementProfile> stored, const Definitions& definitions,
                const LogTexts& texts);
  void DrawCard(const std::vector<PoolRow>& pool, const Definitions& definitions, const LogTexts& texts);
  std::shared_ptr<schema::AchievementProfile> StoreCard();  // makes what the profile is to hold
  void FinishTasks();  // those whose count is reached; each saves the card
  bool CanCollectAnyLine() const;
  void DropCard();

 private:
  Task StartTask(int cell, const std::string& id, int current, const Definitions& definitions);

  std::vector<Task> _tasks;
  int32_t _lastsUntil = 0;  // the midnight after the tasks' day
  std::shared_ptr<schema::AchievementProfile> _stored;
};

}  // namespace zr
