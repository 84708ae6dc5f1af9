/*
 * Joins code that knows only four narrow interfaces to the event schedule kept by
 * GlobalEventManager. One singleton implements all four, offers itself for each of them in Init,
 * and from then on passes every question to a static method of the manager. It keeps no state of
 * its own, so an answer is as fresh as the manager's.
 */
#include "foundation/startup/singletons.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "rendering/upward/race_global_event.h"
#include "schema/types/global_events.h"
#include "server/upward/global_event_updates.h"
#include "services/upward/global_event_facts.h"
#include "sound/upward/global_event_sounds.h"

namespace zr {

// Answers what the lower layers ask of the limited-time events.
class GlobalEventsLink : public SingletonDontdestroy<GlobalEventsLink>,
                         public GlobalEventUpdates,
                         public GlobalEventFacts,
                         public GlobalEventSounds,
                         public RaceGlobalEvent {
 public:
  void Init() override {
    SingletonDontdestroy::Init();
    // Each interface is offered on its own, so a further base class needs its own line here.
    Upward<GlobalEventUpdates>::Offer(this);
    Upward<GlobalEventFacts>::Offer(this);
    Upward<GlobalEventSounds>::Offer(this);
    Upward<RaceGlobalEvent>::Offer(this);
  }

 private:
  void Update() override { GlobalEventManager::Update(); }

  std::optional<schema::UniqueEvent> FirstVisibleEvent() const override {
    const GlobalEventRow row = GlobalEventManager::FirstVisibleEventsData();
    // No visible event gives an empty optional; the row is tested before its field is read.
    return row ? std::optional(*row->uniqueEvent) : std::nullopt;
  }

  std::vector<schema::UniqueEvent> ActiveEvents() const override {
    std::vector<schema::UniqueEvent> events;
    // Keeps the manager's order and reduces each row to its event value.
    for (const GlobalEventRow& row : GlobalEventManager::ActiveEventsData())
      events.push_back(row->uniqueEvent);
    return events;
  }

  std::string TrySwitchSound(const std::string& name) const override {
    return GlobalEventManager::TrySwitchSound(name);
  }

  schema::UniqueEvent GetCurrentRaceGlobalEvent() const override {
    return GlobalEventManager::GetCurrentRaceGlobalEvent();
  }
};

template struct Registered<GlobalEventsLink>;

}  // namespace zr
