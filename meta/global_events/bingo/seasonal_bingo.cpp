/*
 * Keeps the seasonal bingo's card for the current day in step with the client profile and the
 * server. Update goes through Init, which keeps, restores or draws a card and then starts the wait
 * for midnight; after that wait the server is asked for new rewards, and its answer leads to
 * OnRefreshed. The client profile holds the tasks together with a time stamp, and comparing that
 * stamp with GetTimeUpdateTask tells whether they belong to the present day. The line functions
 * join the configured cells of a reward with what the server has generated and already paid out.
 */
#include "meta/global_events/bingo/seasonal_bingo.h"

#include <algorithm>

#include "foundation/time/coroutine_starter.h"
#include "meta/global_events/engine/server_clock_wait.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "schema/rows.h"
#include "schema/types/achievements.h"
#include "schema/types/prefabs.h"
#include "schema/types/seasonal_event.h"
#include "server/calls/event_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"

namespace zr {

const BingoBoard::LogTexts Bingo::_logTexts{
    .wrongCount = "Error count halloween tasks '{0}' load from profile '{1}'!",
    .unknownStoredTask = "Can't find task for halloween '{0}' on loading from profile!",
    .loaded = "Load halloween task: '{0}', type: {1}, count: {2}, current: {3}!",
    .unknownDrawnTask = "Can't find task for walloween '{0}'!",
    .drawn = "Add walloween task: '{0}', type: {1}, count: {2}!"};

// --- life cycle ---

void Bingo::Init() {
  DropOutdatedCard(Profile::Client().halloweenBingoTasks);
  // Update comes through here each time, so a board that needs no card leaves early and its
  // pending refresh isn't restarted.
  if (!NeedsCard()) return;
  const int32_t stamp = GetTimeUpdateTask();
  if (Profile::Client().halloweenBingoTasksTimeUpdate >= stamp) LoadFromProfile();
  // Empty in two cases: the stored stamp was too old to load from, or loading gave no tasks. The
  // stamp is set before SaveToProfile so that it is saved along with the new tasks.
  if (Tasks().empty()) {
    Profile::Client().halloweenBingoTasksTimeUpdate = stamp;
    CreateTasks();
    SaveToProfile();
  }
  ScheduleRefresh(TotalSeconds(GetTimeToMidnight()));
}

void Bingo::Update() {
  Init();
  FinishTasks();
}

void Bingo::Stop() {
  Forget();
  if (!Profile::Client().halloweenBingoTasks) return;
  Profile::Client().halloweenBingoTasks.Clear();
  Profile::Instance()->SaveProfile();
}

void Bingo::Forget() {
  DropCard();
  _refresh.Stop();
}

void Bingo::LoadFromProfile() {
  LoadCard(Profile::Client().halloweenBingoTasks, RemotePrefabsManager::Prefabs().halloweenBingoTasks,
           _logTexts);
}

void Bingo::CreateTasks() {
  LogInfo("===============>>>>>>>>>>>>>>>>>> Halloween tasks");
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  std::vector<PoolRow> pool;
  for (const auto& row : prefabs.halloweenBingoTasksDrop)
    pool.push_back({int(*row->taskType), row->taskId, float(*row->prob)});
  DrawCard(pool, prefabs.halloweenBingoTasks, _logTexts);
}

void Bingo::SaveToProfile() {
  // A board without a card must not overwrite the stored one with an empty card.
  if (Tasks().empty()) return;
  Profile::Client().halloweenBingoTasks = StoreCard();
  Profile::Instance()->SaveProfile();
}

// --- the daily refresh ---

float Bingo::GetTimeToUpdate() { return float(TotalSeconds(GetTimeToMidnight())); }

void Bingo::ScheduleRefresh(double seconds) {
  // The old wait ends first, so a board has one refresh pending at a time.
  _refresh.Stop();
  _refresh = CoroutineStarter::StartCoroutine(UpdateBingoAsync(this, seconds));
}

Routine Bingo::UpdateBingoAsync(Ref<Bingo> board, double delaySeconds) {
  constexpr double retrySeconds = 10;
  co_await WaitOnServerClock(delaySeconds);
  // The routine is static and holds a Ref, as the board may be gone when the wait is over.
  if (!board) co_return;
  server::UpdateHalloweenStatus()
      .OnResult(board.Get(), [board] { board->OnRefreshed(); })
      .OnError(board.Get(), [board] { board->ScheduleRefresh(retrySeconds); });
}

void Bingo::OnRefreshed() {
  const bool isActive = HalloweenEvent::IsActive();
  if (isActive && Profile::Client().halloweenBingoTasksTimeUpdate >= GetTimeUpdateTask()) {
    // A login has brought today's card before this answer, with what another device has played.
    ScheduleRefresh(TotalSeconds(GetTimeToMidnight()));
  } else {
    // Stop clears the stored tasks and the pending wait; in an active event Init then finds an old
    // stamp, draws a new card and schedules the next midnight. Without an active event nothing is
    // scheduled from here.
    Stop();
    if (isActive) Init();
  }
  onUpdateBingo.SafetyInvoke();
}

// --- lines ---

const std::vector<std::shared_ptr<schema::THalloweenBingoReward>>* Bingo::GenereatedRewards() const {
  const auto& info = Profile::Server().halloweenInfo;
  return info ? &*info->bingoRewards : nullptr;
}

std::optional<std::vector<std::string>> Bingo::ReceivedRewards() const {
  const auto& received = Profile::Server().halloweenInfo->receivedBingoRewards;
  return received.IsSet() ? std::optional(*received) : std::nullopt;
}

std::optional<BingoLineReward> Bingo::FindGeneratedReward(const std::string& type) const {
  const auto* generated = GenereatedRewards();
  const auto row =
      generated ? FindRow(*generated, &schema::THalloweenBingoReward::rewardType, type) : nullptr;
  return row ? std::optional(BingoLineReward{type, row->reward}) : std::nullopt;
}

std::vector<BingoBoard::Line> Bingo::Lines() const {
  std::vector<Line> lines;
  for (const auto& row : RemotePrefabsManager::Prefabs().halloweenBingoRewardCells)
    lines.push_back({row->reward, row->cells});
  return lines;
}

BingoBoard::Cells Bingo::GetCellsForReward(const std::string& type) const {
  if (const auto row = FindRow(RemotePrefabsManager::Prefabs().halloweenBingoRewardCells,
                               &schema::THalloweenBingoRewardCells::reward, type))
    return row->cells;
  LogError("Can't find halloween reawrd cells: {0}!", type);
  return {};
}

bool Bingo::CanCollect(const std::string& type) const {
  if (!IsOfToday() || IsCollected(type)) return false;
  const Cells cells = GetCellsForReward(type);
  // all_of is true for an empty list, so without the first test a reward with no known cells could
  // be collected.
  return !cells.empty() && std::ranges::all_of(cells, [this](int cell) { return IsTaskFinished(cell); });
}

}  // namespace zr
