#include "ui/screens/events/list/events_screen.h"

#include <algorithm>
#include <map>

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/saves/local_saves.h"
#include "foundation/time/late_callback.h"
#include "foundation/time/unbiased_time.h"
#include "meta/events/active_game_event.h"
#include "meta/events/game_events_manager.h"
#include "meta/mail/mail_service.h"
#include "meta/registry/services_manager.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/rewards/rewards_manager.h"
#include "platform/canvas/layout.h"
#include "platform/canvas/rectangle.h"
#include "platform/content/fields.h"
#include "platform/controls/scroll_view.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "schema/types/events.h"
#include "schema/types/leagues.h"
#include "server/items/item_registry.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/events/common/event_goals.h"
#include "ui/screens/events/list/events_list_item.h"

namespace zr {

namespace {

using StoredEventState = LocalSavesData::EventState;

struct EventsHandOver {
  GameEventPtr completedCampaignEvent;
};

// The event that the first unlocking goal of `completed` names; may be none.
GameEventPtr EventUnlockedBy(const ActiveGameEvent& completed) {
  for (const auto& goal : RewardsManager::GetEventRaceGoals(*completed.EventPrefab())) {
    const std::string reward = EventGoals::FirstReward(*goal);
    if (DropItemsInfo::GetDropItemType(reward) != DropType::Event) continue;
    for (const GameEventPtr& event : GameEventsManager::Instance()->EventsList())
      if (*event->EventPrefab()->id == reward) return event;
    break;
  }
  return nullptr;
}

// The ended championships whose reward still waits in the inbox, each with its mail. A mail doesn't name the week, so
// the oldest one belongs to the earliest.
std::map<GameEventPtr, std::shared_ptr<schema::Mail>> UnclaimedChampionships() {
  std::map<GameEventPtr, std::shared_ptr<schema::Mail>> rewards;
  std::vector<Letter> letters = ServicesManager::GetMailService()->Letters();
  std::ranges::stable_sort(letters, {}, [](const Letter& letter) { return *letter->Mail().createdAt; });
  for (const Letter& letter : letters) {
    const auto result = GetChampionshipResult(letter->Mail());
    if (!result || letter->AttachmentIsTaken() || letter->IsExpired()) continue;
    const GameEventList& events = GameEventsManager::Instance()->EventsList();
    const auto ended = std::ranges::find_if(events, [&](const GameEventPtr& event) {
      return event->IsChampionship() && event->IsFinished() && !rewards.contains(event) &&
             event->EventPrefab()->id == result->eventPrefabId;
    });
    if (ended != events.end()) rewards[*ended] = std::shared_ptr<schema::Mail>(letter, &letter->Mail());
  }
  return rewards;
}

}  // namespace

// --- the row ---

void EventsScrollList::Init(bool rebuild) {
  if (rebuild) return Rebuild();
  const GameEventList& current = GameEventsManager::Instance()->EventsList();
  for (const Ref<EventsListItem>& item : _items) {
    if (item->GameEvent()->IsFinished()) continue;
    const auto updated = std::ranges::find(current, item->GameEvent()->Id(), &ActiveGameEvent::Id);
    if (updated != current.end()) item->Init(*updated);
  }
}

void EventsScrollList::Rebuild() {
  SetActiveSafe(_items, false);  // they are destroyed only at the end of the frame
  DestroyAndClear(_items);
  _events = GameEventsManager::Instance()->GetEventsHUB();
  const auto rewards = UnclaimedChampionships();
  for (const auto& [championship, mail] : rewards) _events.insert(_events.begin(), championship);
  SaveActiveEvents();
  CheckEventsChangeState();
  const int now = UnbiasedTime::ToUnixSeconds();
  for (const GameEventPtr& event : _events) {
    const auto reward = rewards.find(event);
    if (reward == rewards.end() && !event->IsEndless() && event->EndsAtSeconds() - now < 1) continue;
    const Ref<EventsListItem> item = _items.emplace_back(Copy(_itemPrefab, _contentRect->Object()));
    if (reward != rewards.end()) item->mail = reward->second;
    item->Activate();
    item->Init(event);
  }
}

bool EventsScrollList::LacksEvents() const {
  return std::ranges::any_of(
      GameEventsManager::Instance()->GetEventsHUB(), [this](const GameEventPtr& event) {
        return std::ranges::find(_events, event->Id(), &ActiveGameEvent::Id) == _events.end();
      });
}

void EventsScrollList::CenterOn(const std::string& eventId) {
  // A link names the event, not this week's run of it.
  const auto item = std::ranges::find_if(_items, [&](const Ref<EventsListItem>& card) {
    return card->GameEvent()->Id() == eventId || *card->GameEvent()->EventPrefab()->id == eventId;
  });
  if (item == _items.end()) return;
  const float view = _scrollList->Viewport().Size().x;
  const float leftmost = std::min(0.0f, view - _contentRect->Size().x);  // a short row has no room to scroll
  _contentRect->anchoredPosition.x =
      std::clamp(view / 2 - (*item)->Object().LocalPosition().x, leftmost, 0.0f);
  (*item)->TryCollectViewReward();
}

void EventsScrollList::SaveActiveEvents() const {
  std::vector<std::string> running;
  for (const GameEventPtr& event : _events)
    if (!event->IsFinished()) running.push_back(event->Id());
  std::vector<std::string>& stored = LocalSaves::Saves().startedEvents;
  std::erase_if(stored, [&](const std::string& id) { return std::ranges::count(running, id) == 0; });
  const size_t kept = stored.size();
  for (const std::string& id : running)
    if (std::ranges::count(stored, id) == 0) stored.push_back(id);
  if (stored.size() > kept) LocalSaves::Save();
}

void EventsScrollList::CheckEventsChangeState() const {
  using enum StoredEventState::State;
  std::vector<StoredEventState>& stored = LocalSaves::Saves().eventStates.events;
  if (stored.empty()) return;  // on the first visit nothing is news
  for (const GameEventPtr& event : _events) {
    const StoredEventState* seen = FindEntry(stored, &StoredEventState::id, event->Id());
    const StoredEventState::State current = event->GetCurrentState();
    if (!seen) {
      event->requirePlayNewEventAnim = true;
      stored.push_back({event->Id(), Started});
    } else if (seen->state != current) {
      event->requirePlayNewEventAnim |= current == Started;
      event->requirePlayFinishedAnim |= current == Finished;
    }
  }
  LocalSaves::Save();
  if (const GameEventPtr completed = std::exchange(EventsScreen::CompletedCampaignEvent(), nullptr))
    if (const GameEventPtr unlocked = EventUnlockedBy(*completed))
      unlocked->requirePlayChangeAnimationFrom = completed;
}

void EventsScrollList::SaveEventStates() const {
  std::vector<StoredEventState>& stored = LocalSaves::Saves().eventStates.events;
  for (const GameEventPtr& event : _events)
    if (!FindEntry(stored, &StoredEventState::id, event->Id()))
      stored.push_back({event->Id(), event->GetCurrentState()});
  LocalSaves::Save();
}

void EventsScrollList::Describe(FieldTable& table) {
  table.Field("scrollList", &EventsScrollList::_scrollList);
  table.Field("contentRect", &EventsScrollList::_contentRect);
  table.Field("itemPrefab", &EventsScrollList::_itemPrefab);
}
template struct Registered<EventsScrollList>;

// --- the screen ---

GameEventPtr& EventsScreen::CompletedCampaignEvent() {
  return WorldState<EventsHandOver>().completedCampaignEvent;
}

Ref<EventsScreen> EventsScreen::Open(std::string eventId) {
  const Ref<EventsScreen> screen = Open();
  if (screen) screen->StartRoutine(screen->CenterOnOnceLaidOut(std::move(eventId)));
  return screen;
}

Routine EventsScreen::CenterOnOnceLaidOut(std::string eventId) {
  co_await NextFrame();
  co_await NextFrame();
  _eventsScrollList->CenterOn(eventId);
}

// The list is that of the last login or race, and a midnight may have passed since.
void EventsScreen::OnShow() {
  Repaint(true);
  _timer = _updateDelay;
}

void EventsScreen::Repaint(bool rebuild) {
  if (!IsActiveAndEnabled()) return;
  _eventsScrollList->Init(rebuild);
  _emptyState->SetActive(_eventsScrollList->ItemsCount() == 0);
  Center();
}

void EventsScreen::Center() {
  const float view = _rootTransform->Size().x, card = _itemTransform->Size().x;
  const int count = _eventsScrollList->ItemsCount();
  const bool fits = std::floor(view / card) >= float(count);
  const int left =
      fits ? RoundToInt(float(RoundToInt(view) - count * RoundToInt(card)) / 2) : _defaultPadding;
  _layoutGroup->padding = {left, _defaultPadding, 0, 0};
}

void EventsScreen::OnFrame() {
  Center();  // the canvas gets its size only after the first paint, and a window may change it
  if (_waiting) return;
  _timer += Time::Delta();
  if (_timer <= _updateDelay) return;
  _timer = 0;
  _waiting = true;
  GameEventsManager::Instance()->GetEventsFromServer(LateCallback<>(this, [this] {
    _waiting = false;
    Repaint(_eventsScrollList->LacksEvents());
  }));
}

void EventsScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  using T = EventsScreen;
  table.Field("updateDelay", &T::_updateDelay).Field("eventsScrollList", &T::_eventsScrollList);
  table.Field("layoutGroup", &T::_layoutGroup).Field("rootTransform", &T::_rootTransform);
  table.Field("itemTransform", &T::_itemTransform).Field("defaultPadding", &T::_defaultPadding);
  table.Field("emptyState", &T::_emptyState);
}
template struct Registered<EventsScreen>;

}  // namespace zr
