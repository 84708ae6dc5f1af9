/*
 * Turns each pushed change of season progress into handlers and runs them from the front of one
 * queue. Tick looks at the front handler and, if it can run, defers the work by a frame; TryHandle
 * then checks again, takes it out and runs it. Nothing behind the front is looked at, so a popup
 * that has to wait also holds back the experience reports queued after it.
 */
#include "meta/seasons/seasons_updates.h"

#include "foundation/containers/lists.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/upward/screen_stack.h"
#include "meta/features/features_locker.h"
#include "meta/rewards/rewards_manager.h"
#include "meta/upward/season_screens.h"
#include "platform/core/log.h"
#include "schema/types/tasks.h"
#include "server/upward/car_unpacking.h"
#include "services/events/economy/analytic_event_income.h"

namespace zr {

using schema::TSeasonProgressUpdateEventType;

// While a race is searched or a scene is replaced, the popup would go with what lies below it.
bool UpdateEventPopupHandler::CanHandle() const {
  const ScreenStack& screens = Upward<ScreenStack>::Get();
  for (std::string_view screen :
       {"UnpackScreen", "SeasonsLevelUpPopup", "RewardsScreen", "SeasonsRewardPopup", "MatchingScreen"})
    if (screens.IsInStack(screen)) return false;
  return !Upward<SeasonScreens>::Get().IsClaiming() && !Upward<CarUnpacking>::Get().HasUnpackingCars() &&
         screens.IsInStack("GarageScreen") && !LoadingSceneManager::IsLoading() && !screens.IsPopupOnTop();
}

// The handler is used up even when filtering leaves nothing to show; then no popup opens.
void UpdateEventPopupHandler::Handle() {
  const ItemList shown = RewardsManager::FilterCars(_event.rewards);
  if (!shown.empty()) Upward<SeasonScreens>::Get().OpenRewardPopup(shown, false);
}

// Whoever hasn't unlocked the pass yet gains experience, too, by a letter with the rewards of his daily tasks.
void LevelUpPopupHandler::Handle() {
  if (FeaturesLocker::IsUnlocked(Feature::Seasons))
    Upward<SeasonScreens>::Get().OpenLevelUpPopup(_event.rewards);
}

// Takes over only the rewards. The type, source and experience stay those of the first event, and
// equal rewards remain separate entries.
void LevelUpPopupHandler::AddRewardsOf(const schema::TSeasonProgressUpdateEvent& event) {
  ItemList& rewards = _event.rewards.Edit();
  rewards.insert(rewards.end(), event.rewards.begin(), event.rewards.end());
}

// Cuts at the last underscore, so a type name may contain underscores itself: "A_B_12" is looked
// up as "A_B". An id without one is no daily task, and what follows the underscore isn't checked.
bool ExpAnalyticHandler::IsDailyTask(std::string_view sourceId) {
  const size_t end = sourceId.rfind('_');
  return end != std::string_view::npos && ParseEnum<schema::TDailyTaskType>(sourceId.substr(0, end));
}

void ExpAnalyticHandler::Handle() {
  if (_event.type == TSeasonProgressUpdateEventType::StatusUpdate) return;
  if (_event.type == TSeasonProgressUpdateEventType::ExpUpdate && IsDailyTask(_event.sourceId)) return;
  AnalyticEventIncome::LogOnSeasonUpdateExp(_event.expChange, _event.type, _event.sourceId, _event.paid);
}

namespace {

// The popup shows the level of the moment, so levels that are gained together would open the same one again and again.
void EnqueueLevelUp(std::deque<std::unique_ptr<BaseUpdateEventHandler>>& handlers,
                    const schema::TSeasonProgressUpdateEvent& event) {
  // At most one level-up popup waits at a time, and a later event joins it at its older place in
  // the queue.
  for (const auto& handler : handlers)
    if (auto* waiting = dynamic_cast<LevelUpPopupHandler*>(handler.get()))
      return waiting->AddRewardsOf(event);
  handlers.push_back(std::make_unique<LevelUpPopupHandler>(event));
}

}  // namespace

void SeasonsUpdates::EnqueueUpdate(const schema::TSeasonProgressUpdateEvent& event) {
  LogInfo("SeasonsUpdates EnqueueUpdate: type = {0}, id = {1}, rewards = {2}", *event.type, *event.seasonId,
          Join(*event.rewards, ", "));
  switch (*event.type) {
    case TSeasonProgressUpdateEventType::StatusUpdate:
      _handlers.push_back(std::make_unique<UpdateEventPopupHandler>(event));
      break;
    // A level-up needs both handlers. Even if its rewards join a waiting popup, it still gets a
    // report of its own.
    case TSeasonProgressUpdateEventType::LevelUp: EnqueueLevelUp(_handlers, event); [[fallthrough]];
    case TSeasonProgressUpdateEventType::ExpUpdate:
      _handlers.push_back(std::make_unique<ExpAnalyticHandler>(event));
      break;
  }
}

void SeasonsUpdates::Tick() {
  // Ticks of successive frames can schedule several calls before the first has run. Each one
  // therefore repeats the check and takes at most one handler.
  if (CanHandleFirst()) CoroutineStarter::InvokeAfterFrames(this, 1, [this] { TryHandle(); });
}

void SeasonsUpdates::TryHandle() {
  if (!CanHandleFirst()) return;
  // Taken out before it runs, so an event that arrives during Handle can't be merged into a popup
  // that is already opening.
  const std::unique_ptr<BaseUpdateEventHandler> handler = std::move(_handlers.front());
  _handlers.pop_front();
  LogInfo("SeasonsUpdates Handle: {0}", handler->Name());
  handler->Handle();
}

}  // namespace zr
