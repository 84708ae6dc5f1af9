#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "foundation/startup/singletons.h"
#include "meta/events/active_game_event.h"
#include "meta/events/game_event_icons.h"
#include "race/upward/modes/game_event_races.h"
#include "schema/containers.h"
#include "schema/enumerations/common.h"

namespace zr::schema {
struct TChampionshipEventEndRaceResponse;
struct TGameEventEndRaceResponse;
struct TGetEventsStateResponse;
}  // namespace zr::schema

namespace zr {

// The game events and championships that run or are coming, and the course of their races. The list is asked for after
// every login and every race, and by the screens that show it; each answer replaces all of its objects.
class GameEventsManager : public SingletonDontdestroy<GameEventsManager>, public GameEventRaces {
 public:
  // The global event through which a car model can be won.
  struct UniqueEventReward {
    schema::UniqueEvent uniqueEvent = {};
    int32_t startsAtTimestamp = -1;  // -1: it has started
  };

  // --- settings ---
  GameEventIcons icons;

  // --- the list ---
  void GetEventsFromServer(std::function<void()> onComplete = {});  // calls back also when it fails
  void OnGetEvents(const schema::TGetEventsStateResponse& state);
  const GameEventList& EventsList() const { return _activeEvents; }  // by start
  GameEventList GetVisibleEvents() const;
  GameEventList GetEventsHUB() const;
  GameEventList GetUniqueEvents() const;
  bool HasNewEvents() const;
  GameEventPtr GetChampionshipEvent() const;  // the running one, else the next; may be none
  // Else the first; none in an empty list.
  GameEventPtr GetUpdatedActiveGameEvent(std::string_view eventId) const;
  GameEventPtr GetUpdatedCurrentActiveGameEvent() const;
  bool IsEventFinished(std::string_view eventId) const;  // also one that isn't listed

  // --- rewards ---
  static schema::UniqueEvent Global2UniqueEvent(schema::GlobalEvent globalEventId);
  // The first event wins.
  schema::Map<schema::CarModel, UniqueEventReward> GetCarModelRewardToUniqueEvent() const;
  // Of a championship; may be empty.
  static std::string GetEventPlaceOrRankReward(const ActiveGameEvent& event);
  int GetActiveEventTasksLeftToComplete() const;
  int RaceReward() const { return _raceRewardInVaziruru; }  // the Gear that the last race paid
  bool HasRewardsToGrab() const { return _hasRewardsToGrab; }
  void OnEventsScreenOpen() { _hasRewardsToGrab = false; }

  // --- races: game_event_races.cpp. A callback runs only when the server has agreed or answered. ---
  const GameEventPtr& CurrentEvent() const { return _currentEvent; }  // being played, or played last
  // From the loading of its race to that of the garage. The weekly challenge has the same mode, but is none.
  GameEventPtr RacedEvent() const;
  // In a weekly race, that one's.
  std::shared_ptr<const schema::TGameEventPrefab> CurrentEventPrefab() const override;
  std::string EventName() const;
  void TryToStartRace(GameEventPtr event);
  void TryToRestartRace(std::function<void()> onRestart);
  void EndEventRace(std::function<void()> onResult) override;
  bool IsAnyGoalReached() const override { return _currentEvent && _currentEvent->IsAnyGoalReached(); }
  bool CurrentEventHasCompletedGoals() const { return _currentEvent && _currentEvent->HasCompletedGoals(); }
  float MainGoalProgress() const { return _currentEvent ? _currentEvent->MainGoalProgress() : 0; }
  const std::shared_ptr<schema::TGameEventEndRaceResponse>& EndEventRaceResponse() const {
    return _endEventRaceResponse;
  }
  const std::shared_ptr<schema::TChampionshipEventEndRaceResponse>& EndChampEventRaceResponse() const {
    return _endChampEventRaceResponse;
  }

  // --- the tutorial's event, whose goals the game judges ---
  static bool IsTutorialEventRace(const GameEventPtr& event);
  bool IsTutorialEventRace() const { return IsTutorialEventRace(_currentEvent); }
  void RemoveTutorialEvent() { _onResultCallback = {}; }

  void Init() override;
  void LateInit() override;
  static void Describe(FieldTable& table);

 private:
  void StartRace();
  void EndOrdinaryRace();
  void EndChampionshipRace();
  void EndTutorialRace();
  static void AskForMissingTutorialRewards();
  void ProcessGoalRewards(const GoalProgressList& progresses);
  void ShowResultAndRefresh();
  void OnReportFailed(const std::exception& error);

  GameEventList _activeEvents;
  GameEventPtr _currentEvent;
  std::function<void()> _onResultCallback;
  std::shared_ptr<schema::TGameEventEndRaceResponse> _endEventRaceResponse;
  std::shared_ptr<schema::TChampionshipEventEndRaceResponse> _endChampEventRaceResponse;
  int _raceRewardInVaziruru = 0;
  bool _hasRewardsToGrab = false;  // that the events screen has not shown yet
};

}  // namespace zr
