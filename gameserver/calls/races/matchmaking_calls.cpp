#include "gameserver/calls/social/parties.h"
#include "gameserver/core/handlers.h"
#include "gameserver/online/matchmaking.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/matchmaking.h"

// The search for online races. A single player's begins with start_league_race.
namespace zr {

namespace {

using schema::TRpcMethod;

void GetOnlineRacesEnabled(Player& player, schema::TOnlineRacesEnabledResponse& reply) {
  reply.onlineRacesEnabled = AreOnlineRacesEnabled(player.call, player.id);
}

// All race servers run on this machine.
void GetRaceServerRegions(Player& player, schema::TGameLiftEndPointResponse& reply) {
  reply.endpoints.Edit();
  if (AreOnlineRacesEnabled(player.call, player.id))
    AddRow(reply.endpoints, {.region = "local", .url = RaceHostFor(player.call, player.id)});
}

// This call expects a race server in its reply, and none stands ready before a search has gathered its players.
void StartRaceSearch(Player&, schema::TStartRaceSearchResponse& reply) {
  reply.searchResult = schema::TRaceSearchResult::failed;
}

// A party can't race offline, so its search fails when no race server is to be had. It also fails when somebody is no longer
// ready, of which the leader's game may not have heard yet.
void StartMatching(Player& player, const schema::TStartRaceSearchRequest& request,
                   schema::TStartMatchingResponse& reply) {
  const Party* party = player.call.Memory<Parties>().Of(player.id);
  if (party && party->leader != player.id) throw Refusal("Only the leader searches for a group");
  std::vector<std::string> accounts;
  if (!party)
    accounts.push_back(player.id);
  else
    for (const Party::Member& member : party->members) accounts.push_back(member.account);

  std::optional<std::string> ticket;
  if (!party || party->MaySearch())
    ticket = StartSearch(player, accounts, request.raceMap, request.gameServerVersion);
  reply = {.ticketId = ticket.value_or(std::to_string(player.random.Bits())),
           .estimatedWaitTime = ticket ? SearchSeconds(player.call) : 0};
  if (ticket) return;
  for (const std::string& account : accounts)
    player.call.Push(account, schema::TEventType::race_search_result,
                     schema::TStartRaceSearchResponse{.searchResult = schema::TRaceSearchResult::failed,
                                                      .ticketId = reply.ticketId});
}

auto StopRaceSearch(Player& player, const schema::TStopRaceSearchRequest& request,
                    schema::TStopRaceSearchResponse& reply) {
  StopSearch(player, request.ticketId);
  reply.isCancelled = true;
  return schema::TStopRaceSearchResult::success;
}

[[maybe_unused]] const bool matchmakingCalls[] = {
    Answer<TRpcMethod::online_races_enabled, GetOnlineRacesEnabled>(),
    Answer<TRpcMethod::get_gamelift_endpoints, GetRaceServerRegions>(),
    Answer<TRpcMethod::start_race_search, StartRaceSearch>(),
    Answer<TRpcMethod::start_matching, StartMatching>(),
    Answer<TRpcMethod::stop_race_search, StopRaceSearch>(),
};

}  // namespace

}  // namespace zr
