#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "meta/global_events/engine/unique_global_event.h"
#include "platform/core/life.h"
#include "platform/scene/routine.h"

namespace zr {

// The running events, one for each active row of the schedule, and the exchange of the currency that is left when an
// event has ended. An event dies when its row ends or the account changes, so others hold it by a Ref.
//
// The seasonal event's rows run here as well, because they switch art and sounds. They have no content of the generic
// kind and their own screen, so FirstActiveEvent and FirstActiveAndCurrentEvent pass over them.
class GlobalEvents : public Living {
 public:
  // The item ids of the event currencies: their names in lower case, in the order of the enumeration.
  static const std::vector<std::string>& Currency();
  static bool IsCurrency(std::string_view type);
  static void InitCurrency();

  // --- life cycle ---
  bool IsInit() const { return _isInit; }
  void Update();
  void Init();
  void InitEvents();
  void Release();
  // For another account: the events go without touching the profile, and the next Update makes them anew.
  void Reset();
  static std::unique_ptr<UniqueGlobalEvent> CreateEvent(GlobalEventRow row);
  void UpdateDeferredEvents();
  void UpdateActiveEvents();
  // The schedule repeats, so a new configuration may bring rows that were unknown when the set was built.
  void AdoptNewRows();
  void SaveToProfile();
  void OnRaceStop();

  // --- the running events ---
  const std::vector<std::unique_ptr<UniqueGlobalEvent>>& ActiveEvents() const { return _events; }
  Ref<UniqueGlobalEvent> GetEvent(schema::GlobalEvent id) const;
  Ref<UniqueGlobalEvent> FirstActiveEvent() const;
  // Passes over a shop-only event in which the player has nothing left to spend.
  Ref<UniqueGlobalEvent> FirstActiveAndCurrentEvent() const;

  void OpenActiveEventHUB() const;  // the list of game events, at the running event's own race
  void AutoConvertCurrency();
  static void ShowReceivedCurrency(int gears, int coins);

 private:
  std::vector<std::unique_ptr<UniqueGlobalEvent>> _events;  // in the order of their creation
  std::vector<GlobalEventRow> _deferredEvents;
  bool _isInit = false;
  Routine _midnights;
  int _autoConvertCountRequests = 0;  // exchanges that are not answered yet
};

}  // namespace zr
