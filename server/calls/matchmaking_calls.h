#pragma once

#include "schema/enumerations/achievements.h"
#include "schema/enumerations/matchmaking.h"
#include "server/facade/server_method.h"

// Finding a race. The game server looks for one and tells the result by itself, with the race server's address; the
// search in between goes by a ticket.

namespace zr::server {

using schema::TStartRaceSearchResponse;

inline constexpr ServerMethod<TRpcMethod::online_races_enabled> GetOnlineRacesEnabled;
inline constexpr ServerMethod<TRpcMethod::get_gamelift_endpoints> GetGameliftEndpoints;
ServerCall<TStartRaceSearchResponse> StartRaceSearch();

// An online league race. The server may answer with an offline one, which then starts.
ServerCall<schema::TStartLeagueRaceResponse> StartLeagueMatching();
ServerCall<schema::TStartMatchingResponse> StartMatching(schema::TTeamGroupMode mode);
// Ends the search at once; the server is told if it had begun one.
ServerCall<schema::TStopRaceSearchResponse> CancelMatching();

ServerCall<schema::TStartLeagueRaceResponse> OfflineLeagueRaceStart();  // the tutorial's
ServerCall<schema::TStartLeagueRaceResponse> OfflineLeagueRaceStartEx();

std::string PingsText(const schema::Map<std::string, int32_t>& pings);  // for the log

bool IsWaitingMatch();      // a search was asked for, and there is no reply yet
bool OfflineStartLeague();  // the last league race was answered as an offline one

void OnRaceStart(schema::TRaceMode mode);  // told by the race
void HandleRaceSearchResult(TStartRaceSearchResponse& result);

}  // namespace zr::server
