/*
 * Runs the daily card: draws or restores nine tasks, follows their progress and hands out a copy
 * for the profile. A derived class decides when to call these steps and where the copy is kept.
 * DropOutdatedCard comes before LoadCard, because it carries progress from the live tasks into the
 * stored card and then empties the board. Whether the stored card is this board's own is told by
 * comparing pointers with _stored, not by contents.
 */
#include "meta/global_events/bingo/bingo_board.h"

#include <algorithm>

#include "foundation/upward/tutorial_state.h"
#include "meta/achievements/achievement_mechanic.h"
#include "platform/core/log.h"
#include "platform/maths/random.h"
#include "schema/rows.h"
#include "schema/types/achievements.h"
#include "schema/types/global_events.h"
#include "server/profile/profile_save_load.h"

namespace zr {

DateTime BingoBoard::NextMidnight() { return StartOfDay(UnbiasedTime::Now() + std::chrono::days(1)); }
int32_t BingoBoard::GetTimeUpdateTask() { return ToUnixTimestamp(NextMidnight()); }

bool BingoBoard::IsTaskFinished(int cell) const {
  return cell >= 0 && cell < std::ssize(_tasks) && _tasks[cell] && _tasks[cell]->IsFinished();
}

// --- lines ---

bool BingoBoard::IsCollected(const std::string& type) const {
  const auto received = ReceivedRewards();
  // Without a server state the answer is yes, so nothing is offered for collection.
  return !received || std::ranges::count(*received, type) > 0;
}

// A line of cells {0, 1, 2} is also found by {2, 0, 1}.
std::optional<BingoLineReward> BingoBoard::GetReward(const Cells& cells) const {
  for (const Line& line : Lines())
    if (std::ranges::is_permutation(line.cells, cells)) return FindGeneratedReward(line.type);
  return std::nullopt;
}

bool BingoBoard::CanCollectAnyLine() const {
  return std::ranges::any_of(Lines(), [this](const Line& line) { return CanCollectCellsReward(line.type); });
}

// --- the weighted draw ---

void BingoBoard::NormalizeDropItems(WeightedTasks& tasks) {
  float sum = 0, running = 0;
  for (const auto& [id, weight] : tasks) sum += weight;
  // Weights 1, 1 and 2 become 0.25, 0.5 and 1. A second pass would take these shares for weights
  // and distort the draw.
  for (auto& [id, weight] : tasks) weight = running += weight / sum;
}

std::string BingoBoard::GetRndItem(const WeightedTasks& tasks) {
  return GetItemAt(tasks, Random::Shared().Value());
}

// With shares 0.25, 0.5 and 1, a value of 0.25 picks the second, as the share must be strictly
// above. Rounding can leave the final share a little under 1; the last task then catches what is
// left.
std::string BingoBoard::GetItemAt(const WeightedTasks& tasks, float share) {
  for (const auto& [id, cumulative] : tasks)
    if (cumulative > share) return id;
  return tasks.empty() ? std::string() : tasks.back().first;
}

// --- the card ---

bool BingoBoard::NeedsCard() const {
  return _tasks.empty() && !Tutorial().EnableTutorial() && ProfileSaveLoad::wasSync;
}

// The card must already have its nine places, since at() throws for a cell outside it. The task
// counts in a state of its own, so progress reaches the profile only through StoreCard. An unknown
// id leaves the cell null.
BingoBoard::Task BingoBoard::StartTask(int cell, const std::string& id, int current,
                                       const Definitions& definitions) {
  const auto definition = FindRow(definitions, &schema::AchievementPrefab::id, id);
  if (!definition) return nullptr;
  const auto state = std::make_shared<schema::AchievementState>(schema::AchievementState{.current = current});
  const Task task = std::make_shared<AchievementMechanic>(definition, state);
  task->Init();
  return _tasks.at(cell) = task;
}

void BingoBoard::DropOutdatedCard(const std::shared_ptr<schema::AchievementProfile>& stored) {
  if (!stored || stored == _stored) return;
  // A login in mid-race brings today's card back without what the race has counted.
  const auto& states = *stored->achievementStates;
  // The higher count wins: 3 in the profile and 5 on the board give 5. It is written into the
  // stored state, from where LoadCard takes it. A cell whose task differs keeps the stored count.
  if (IsOfToday() && states.size() == _tasks.size())
    for (size_t cell = 0; cell < states.size(); cell++)
      if (const Task& task = _tasks[cell]; task && task->Id() == *states[cell]->id)
        states[cell]->current = std::max(*states[cell]->current, task->Current());
  DropCard();
}

void BingoBoard::LoadCard(std::shared_ptr<schema::AchievementProfile> stored, const Definitions& definitions,
                          const LogTexts& texts) {
  if (!stored) return;
  // Noted even if the card is refused below, so that DropOutdatedCard doesn't take it for a
  // foreign one. A refused or empty card leaves the board as it was.
  _stored = std::move(stored);
  const auto& states = *_stored->achievementStates;
  if (states.empty()) return;
  if (states.size() != MAX_TASK) return LogError(texts.wrongCount, MAX_TASK, states.size());
  _tasks.assign(MAX_TASK, nullptr);
  _lastsUntil = GetTimeUpdateTask();
  for (int cell = 0; cell < MAX_TASK; cell++) {
    if (const Task task = StartTask(cell, states[cell]->id, states[cell]->current, definitions))
      LogInfo(texts.loaded, schema::TBingoTask(cell), task->MechanicType(), task->Count(), task->Current());
    else
      LogError(texts.unknownStoredTask, schema::TBingoTask(cell));
  }
}

// Rows are grouped by cell, and each group gives one task. A cell without rows stays null, and an
// empty pool still makes a card of nine nulls, for which NeedsCard says no. Known tasks need a
// cell from 0 to 8.
void BingoBoard::DrawCard(const std::vector<PoolRow>& pool, const Definitions& definitions,
                          const LogTexts& texts) {
  schema::Map<int, WeightedTasks> byCell;  // in the order of their first rows
  for (const PoolRow& row : pool) byCell[row.cell].emplace_back(row.taskId, row.weight);
  _tasks.assign(MAX_TASK, nullptr);
  _lastsUntil = GetTimeUpdateTask();
  for (auto [cell, candidates] : byCell) {
    NormalizeDropItems(candidates);
    if (const Task task = StartTask(cell, GetRndItem(candidates), 0, definitions))
      LogInfo(texts.drawn, schema::TBingoTask(cell), task->MechanicType(), task->Count());
    else
      LogError(texts.unknownDrawnTask, schema::TBingoTask(cell));
  }
}

// Makes a new object each time and remembers it, so the profile has to keep this very pointer for
// DropOutdatedCard to know the card again.
std::shared_ptr<schema::AchievementProfile> BingoBoard::StoreCard() {
  _stored = std::make_shared<schema::AchievementProfile>();
  for (const Task& task : _tasks)
    if (task)
      _stored->achievementStates.Edit().push_back(std::make_shared<schema::AchievementState>(
          schema::AchievementState{.id = task->Id(), .current = task->Current()}));
  return _stored;
}

// Finished tasks are skipped, so repeated calls don't confirm them twice. SaveToProfile runs
// inside the loop over _tasks and must not replace the card.
void BingoBoard::FinishTasks() {
  for (const Task& task : _tasks) {
    if (!task || !task->Success() || task->IsFinished()) continue;
    task->FinishConfirm();
    SaveToProfile();
  }
}

// A view may still hold a task, which must not go on counting.
void BingoBoard::DropCard() {
  // The board is emptied before the first DeInit, so code that it sets off finds no card. The old
  // tasks live until the loop ends.
  for (const Task& task : std::exchange(_tasks, {}))
    if (task) task->DeInit();
}

}  // namespace zr
