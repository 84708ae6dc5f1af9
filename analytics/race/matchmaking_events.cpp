/*
 * Reports the beginning and the outcome of a search for an online race. Both classes listen to the
 * same start notification: one sends its event at once, the other prepares its params, saves the
 * time and waits. A search result, an error or a cancel then leads to Finish, which completes
 * those params and sends them.
 */
#include "analytics/race/mode_facts.h"
#include "race/session/definitions/race_list.h"
#include "schema/types/matchmaking.h"
#include "schema/types/rpc.h"
#include "server/facade/network_service_manager.h"
#include "services/analytics/base_analytic_event.h"
#include "services/upward/online_race_facts.h"

namespace zr {

namespace {

Json::Object MatchmakingFields() {
  // The objective is that of the race with the multiplayer code name, or null if the list has no
  // such race.
  const RaceEventPtr race =
      RaceListAsset::AllRaces().GetRaceByCodeName(RaceListAsset::multiplayerRaceCodeName);
  return {{"game_mode", GetRaceDataGameMode()}, {"objective", race ? Json(ToText(race->goal.type)) : Json()}};
}

}  // namespace

// Sends "matchmaking_start" when the game server has accepted a matchmaking request.
class AnalyticEventMatchmakingStart : public BaseAnalyticEvent<AnalyticEventMatchmakingStart> {
 public:
  void OnCreated() override {
    OnlineRaceFacts::onMatchmakingStart.Add(this,
                                            [] { LogAtOnce("matchmaking_start", MatchmakingFields()); });
  }
};

// Sends "matchmaking_end" once for each matchmaking: when a race is found, the search fails or the player cancels.
class AnalyticEventMatchmakingEnd : public BaseAnalyticEvent<AnalyticEventMatchmakingEnd> {
 public:
  void OnCreated() override {
    OnlineRaceFacts::onMatchmakingStart.Add(this, [this] {
      FillBeforeAndGetEventParams();
      Cache().SaveStartTime();
    });
    NetworkServiceManager::onRaceSearchResult.Add(this, [this](schema::TStartRaceSearchResponse& search) {
      // A result other than completed is a failure and gives its own text as the reason.
      const bool found = search.searchResult == schema::TRaceSearchResult::completed;
      Finish(found, found ? "match_found" : ToText(search.searchResult));
    });
    OnlineRaceFacts::onMatchmakingError.Add(
        this, [this](const schema::TRpcException& failure) { Finish(false, ToText(failure.errorCode)); });
    OnlineRaceFacts::onMatchmakingUserCancel.Add(this, [this](bool cancelled) {
      if (cancelled) Finish(false, "user_canceled");
    });
  }

 private:
  // The reason may be a view of the caller's temporary text, which lives until this returns, so it
  // mustn't be kept.
  void Finish(bool success, std::string_view reason) {
    if (!GetEventParams()) return;  // no matchmaking is in progress
    Json event = *TryFillCompleteAndGetEventParams();
    // The fields are read anew, so they tell the state at the end of the search, not at its start.
    UpdateFrom(event, MatchmakingFields());
    event.Set("status", success ? "success" : "failed");
    event.Set("reason", reason);
    Cache().FillTimeSpent(event);
    LogEvent("matchmaking_end", event);
  }
};

template struct Registered<AnalyticEventMatchmakingStart>;
template struct Registered<AnalyticEventMatchmakingEnd>;

}  // namespace zr
