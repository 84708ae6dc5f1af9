/*
 * Keeps or removes scene objects depending on whether their global event is active. AnswerRaces
 * offers races an adapter whose only job is to forward to ActivateEvents, which goes over the
 * objects it finds and switches each on or destroys it. Objects marked as immediate are passed
 * over there, because OnCreated settles them.
 */
#include "meta/events/additional_stuffing_for_unique_events.h"

#include <map>

#include "meta/global_events/engine/global_event_manager.h"
#include "platform/core/world_state.h"
#include "platform/scene/world.h"
#include "race/upward/modes/unique_event_stuffing.h"

namespace zr {

template struct Registered<AdditionalStuffingForUniqueEvents>;

namespace {

struct StuffingAnswers : Living, UniqueEventStuffing {
  void ActivateEvents() override { AdditionalStuffingForUniqueEvents::ActivateEvents(); }
};

}  // namespace

void AdditionalStuffingForUniqueEvents::Describe(FieldTable& table) {
  table.Field("eventId", &AdditionalStuffingForUniqueEvents::eventId)
      .Field("immediateInstance", &AdditionalStuffingForUniqueEvents::immediateInstance);
}

void AdditionalStuffingForUniqueEvents::AnswerRaces() {
  Upward<UniqueEventStuffing>::Offer(&WorldState<StuffingAnswers>());
}

void AdditionalStuffingForUniqueEvents::OnCreated() {
  // A running event leaves the object as it was stored; nothing here switches it on.
  if (immediateInstance && !GlobalEventManager::EventIsActive(eventId)) Destroy(Object());
}

void AdditionalStuffingForUniqueEvents::ActivateEvents() {
  std::map<std::string, bool> isRunning;  // asked once, so that all objects of an event agree
  for (const auto& stuffing : World::Current().FindAll<AdditionalStuffingForUniqueEvents>(true)) {
    if (!stuffing || stuffing->immediateInstance) continue;
    // try_emplace inserts only for an id not met yet, so three objects of one event lead to a
    // single query.
    auto [answer, isNew] = isRunning.try_emplace(stuffing->eventId);
    if (isNew) answer->second = GlobalEventManager::EventIsActive(stuffing->eventId);
    if (answer->second)
      stuffing->Object().SetActive(true);
    else
      Destroy(stuffing->Object());
  }
}

}  // namespace zr
