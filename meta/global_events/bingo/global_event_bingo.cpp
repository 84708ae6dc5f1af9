/*
 * Gives one global event its daily bingo card and tells which rewards can be collected. SetEvent
 * comes first, as the rest reads the event's id; it asks the server to refresh the rewards, and
 * until that is granted Update does nothing. From then on Update loads or draws the card, finishes
 * tasks and, once the day is over, asks again. Tasks and their stamp lie in the client half of the
 * profile, claims and generated rewards in the server half.
 */
#include "meta/global_events/bingo/global_event_bingo.h"

#include <algorithm>

#include "meta/global_events/engine/global_event_manager.h"
#include "schema/rows.h"
#include "schema/types/achievements.h"
#include "schema/types/global_events.h"
#include "schema/types/global_events_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/event_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"

namespace zr {

// LoadCard and DrawCard fix the order of the arguments: cell, mechanic type, needed count and, for
// a loaded card, the current count.
const BingoBoard::LogTexts GlobalEventBingo::_logTexts{
    .wrongCount = "Error count global event tasks '{0}' load from profile '{1}'!",
    .unknownStoredTask = "Can't find task for global event '{0}' on loading from profile!",
    .loaded = "Load global event task: '{0}', type: {1}, count: {2}, current: {3}!",
    .unknownDrawnTask = "Can't find task for bingo '{0}'!",
    .drawn = "Add bingo task: '{0}', type: {1}, count: {2}!"};

// --- life cycle ---

void GlobalEventBingo::SetEvent(GlobalEventRow event) {
  _globalEvent = std::move(event);
  // An answer that gets lost takes the connection with it, so the next login is the time to ask again.
  NetworkServiceManager::Instance()->onSyncSuccess.Add(this, [this] {
    if (!_isInitialized) UpdateBingo();
  });
  UpdateBingo();
}

schema::GlobalEvent GlobalEventBingo::Event() const { return _globalEvent->eventId; }

// A card is stamped with the midnight that ends its day. Yesterday's stamp is below the coming
// midnight, so that card isn't loaded and a new one is drawn. The same happens when today's card
// is absent or refused by LoadCard.
void GlobalEventBingo::Init() {
  DropOutdatedCard(GetAchievementProfile());
  if (!NeedsCard()) return;
  const int32_t stamp = GetTimeUpdateTask();
  if (Profile::Client().GEBingoTasksTimeUpdate[Event()] >= stamp) LoadFromProfile();
  if (Tasks().empty()) {
    // Set before SaveToProfile, so that the stamp and the card go into one save.
    Profile::Client().GEBingoTasksTimeUpdate.Edit()[Event()] = stamp;
    CreateTasks();
    SaveToProfile();
  }
}

void GlobalEventBingo::Update() {
  if (!_isInitialized) return;
  Init();
  if (Tasks().empty()) return;
  // Past the end of the day the server is asked before anything else, so no task is finished on
  // the old card. That card stays on the board until OnRefreshed drops it.
  if (UnbiasedTime::Now() > _timeToUpdate) return UpdateBingo();
  FinishTasks();
}

void GlobalEventBingo::UpdateBingo() {
  // Lets one request run at a time. An error clears the flag, and so does an answer that
  // OnRefreshed accepts.
  if (std::exchange(_isRefreshing, true)) return;
  server::GEUpdateBingoRewards({.event = Event()})
      .OnResult(this,
                [this, end = GetTimeToUpdate()](const schema::TGEUpdateBingoRewardResponse& reply) {
                  OnRefreshed(reply.code == schema::TGEUpdateBingoRewardResponseCode::ok, end);
                })
      .OnError(this, [this] { _isRefreshing = false; });
}

// A first refusal returns with _isRefreshing still set, and that is what makes later calls of
// UpdateBingo return at once. After one success a refusal is handled like a grant.
void GlobalEventBingo::OnRefreshed(bool isGranted, DateTime end) {
  // An event without a bingo, as the seasonal one's rows are, isn't asked about again: each answer would lead to the next.
  if (!_isInitialized && !isGranted) return;
  // These fields come before the Update below: it returns at once if not initialised, compares the
  // clock with _timeToUpdate, and may need to send a new request.
  _isInitialized = true;
  _isRefreshing = false;
  _timeToUpdate = end;
  // A login may have brought today's card before this answer, with what another device has played.
  if (Profile::Client().GEBingoTasksTimeUpdate[Event()] < GetTimeUpdateTask()) Stop();
  // Without a card now, nothing would count until the server's next reply.
  if (!GlobalEventManager::EventIsShopOnly(_globalEvent)) Update();
  onUpdate.SafetyInvoke();
}

// Takes this event's card off the board and out of the profile; cards of other events and the
// stamp stay. If Init then finds today's stamp without a card, it draws a new one.
void GlobalEventBingo::Stop() {
  DropCard();
  if (!Profile::Client().GEBingoTasks.IsSet()) return;
  Profile::Client().GEBingoTasks.Edit().erase(Event());
  Profile::Instance()->SaveProfile();
}

void GlobalEventBingo::SaveToProfile() {
  // An empty board must not overwrite the card that the profile still holds.
  if (Tasks().empty()) return;
  Profile::Client().GEBingoTasks.Edit()[Event()] = StoreCard();
  Profile::Instance()->SaveProfile();
}

std::shared_ptr<schema::AchievementProfile> GlobalEventBingo::GetAchievementProfile() const {
  return Profile::Client().GEBingoTasks[Event()];
}

void GlobalEventBingo::LoadFromProfile() {
  LoadCard(GetAchievementProfile(), RemotePrefabsManager::Prefabs().globalEventsBingoTasks, _logTexts);
}

// The pool isn't split by event: the rows serve whichever event is running, grouped by cell in
// DrawCard.
void GlobalEventBingo::CreateTasks() {
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  std::vector<PoolRow> pool;
  for (const auto& row : prefabs.globalEventsBingoTasksDrop)
    pool.push_back({int(*row->taskType), row->taskId, float(*row->prob)});
  DrawCard(pool, prefabs.globalEventsBingoTasks, _logTexts);
  if (!pool.empty()) _tasksUpdated = true;
}

// --- cells ---

int GlobalEventBingo::CellOf(const Task& task) const {
  // A null task would match an empty cell, so the result counts only for a real task. Otherwise it
  // is -1.
  const auto found = std::ranges::find(Tasks(), task);
  return task && found != Tasks().end() ? int(found - Tasks().begin()) : -1;
}

// Must match the types in the configuration and in the server's claims: cell 4 gives "slot_4".
std::string GlobalEventBingo::GetRewardTypeTask(int cell) { return Format("slot_{0}", cell); }

GlobalEventBingo::CellReward GlobalEventBingo::GetRewardForTask(int cell) const {
  const std::string type = GetRewardTypeTask(cell);
  for (const auto& row : RemotePrefabsManager::Prefabs().globalEventsBingo)
    if (row->event == Event() && row->type == type) return row;
  return nullptr;
}

// Gives two answers: the result says whether a claim is possible now, wasCollected whether the
// claims have reached the limit. With a maxCount of 1 and one claim, wasCollected is true and the
// result false. Without a card, a reward row or a server state both are false.
bool GlobalEventBingo::CanCollectTaskReward(int cell, bool& wasCollected) const {
  wasCollected = false;
  const CellReward reward = GetRewardForTask(cell);
  const auto& state = Profile::Server().geState[Event()];
  if (Tasks().empty() || !reward || !state) return false;
  const int32_t* claims = state->bingo->taskRewards->Find(reward->type);
  wasCollected = claims && *claims >= reward->maxCount;
  return !wasCollected && IsTaskFinished(cell) && IsOfToday();
}

// --- lines ---

const std::vector<std::shared_ptr<schema::TPlayerBingoReward>>* GlobalEventBingo::GenereatedRewards() const {
  const auto& state = Profile::Server().geState[Event()];
  return state && state->bingo ? &*state->bingo->generatedRewards : nullptr;
}

// No value and an empty list differ: without a server bingo IsCollected says yes to every type,
// with an empty list it says no.
std::optional<std::vector<std::string>> GlobalEventBingo::ReceivedRewards() const {
  const auto* generated = GenereatedRewards();
  if (!generated) return std::nullopt;
  std::vector<std::string> types;
  for (const auto& reward : *generated)
    if (reward->received) types.push_back(reward->type);
  return types;
}

std::optional<BingoLineReward> GlobalEventBingo::FindGeneratedReward(const std::string& type) const {
  const auto* generated = GenereatedRewards();
  const auto reward = generated ? FindRow(*generated, &schema::TPlayerBingoReward::type, type) : nullptr;
  if (!reward) return std::nullopt;
  // A reward without items still counts as found and gets an empty item string.
  return BingoLineReward{type, reward->rewards.empty() ? std::string() : reward->rewards[0]};
}

std::vector<BingoBoard::Line> GlobalEventBingo::Lines() const {
  std::vector<Line> lines;
  for (const auto& row : RemotePrefabsManager::Prefabs().globalEventsBingoRewardCells)
    lines.push_back({row->reward, row->cells});
  return lines;
}

BingoBoard::Cells GlobalEventBingo::GetCellsForReward(const std::string& type) const {
  if (const auto row = FindRow(RemotePrefabsManager::Prefabs().globalEventsBingoRewardCells,
                               &schema::TGEBingoRewardCells::reward, type))
    return row->cells;
  LogError("Can't find global event reawrd cells: {0}!", type);
  return {};
}

// A line pays after the rewards of its cells have been claimed, not merely when the tasks are
// done. With cells 0 and 1 claimed and cell 2 finished but unclaimed, the line has to wait.
bool GlobalEventBingo::CanCollectCellsReward(const std::string& type) const {
  return IsOfToday() && !IsCollected(type) && std::ranges::all_of(GetCellsForReward(type), [this](int cell) {
           bool wasCollected = false;
           // Called for wasCollected alone; its result is false for a claimed cell, which is why
           // the finish is asked separately.
           CanCollectTaskReward(cell, wasCollected);
           return IsTaskFinished(cell) && wasCollected;
         });
}

bool GlobalEventBingo::CanCollectAnyReward() const {
  bool wasCollected = false;
  for (int cell = 0; cell < MAX_TASK; cell++)
    if (CanCollectTaskReward(cell, wasCollected)) return true;
  return CanCollectAnyLine();
}

}  // namespace zr
