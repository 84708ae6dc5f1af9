/*
 * Starts, tracks and cancels searches for a race and hands a found race server on to RaceServers.
 * A search gets a number when it begins; the reply brings a ticket, which is kept for cancelling.
 * The number lets a reply be recognised as late if its search was cancelled or replaced while the
 * request was under way. The final result arrives separately through HandleRaceSearchResult, which
 * joins the server and raises onRaceSearchResult.
 */
#include "server/calls/matchmaking_calls.h"

#include "foundation/text/text.h"
#include "platform/core/world_state.h"
#include "schema/types/matchmaking.h"
#include "server/upward/friend_party.h"
#include "server/upward/league_state.h"
#include "server/upward/race_servers.h"

namespace zr::server {
namespace {

using schema::TStartLeaguePriority;
using schema::TStartLeagueRaceResponse;

// Shared by all the functions here. At first awaited holds a number and the ticket is empty; once
// an online search is answered, awaited is 0 and the ticket is set.
struct MatchSearch {
  std::string matchingTicketId;  // of the running search; empty when there is none
  int begun = 0;                 // searches so far, which are numbered from 1
  int awaited = 0;               // the search that has no reply yet; 0 when there is none
  bool offlineStartLeague = false;
};

MatchSearch& Search() { return WorldState<MatchSearch>(); }

constexpr const char* configuration = "by-rating";

// A negative slot leaves raceMap unset, while 0 is a real slot. Slot 2 is sent as the text "2".
void AddLeagueSlot(auto& request) {
  int slot = Upward<LeagueState>::Get().GetSelectedSlot();
  if (slot < 0) return;
  LogInfo("League slot: {0}", slot);
  request.raceMap = std::to_string(slot);
}

// Returns the search's number.
int BeginSearch() {
  // Counting up before use makes the first number 1, which keeps 0 free to mean that nothing is
  // awaited.
  Search().awaited = ++Search().begun;
  Search().matchingTicketId.clear();
  LogInfo("{0}", PingsText(Upward<RaceServers>::Get().Pings()));
  return Search().awaited;
}

// False when the search had been cancelled before, whether or not another one has begun since.
bool EndWaitingFor(int search) {
  // Say search 1 is cancelled and search 2 begins, so awaited is 2. The reply to 1 finds 2 != 1
  // and is late, and awaited stays 2 for the search that still runs.
  if (Search().awaited != search) return false;
  Search().awaited = 0;
  return true;
}

ServerCall<schema::TStopRaceSearchResponse> StopOnServer(const std::string& ticket) {
  LogInfo("Try cancel matching by ticket id: {0}", ticket);
  return NetworkServiceManager::Send<TRpcMethod::stop_race_search>({.ticketId = ticket});
}

// Of a search that was cancelled before the server had answered: only now can the server be told.
[[noreturn]] void DropLateSearch(const std::string& ticket) {
  // An empty ticket leaves nothing to stop on the server. CallDropped is thrown either way, so the
  // rest of the caller's handler doesn't run for a late reply.
  if (!ticket.empty()) StopOnServer(ticket);
  throw CallDropped();
}

// Shared by the online search and both offline starts. Only an online request carries pings.
ServerCall<TStartLeagueRaceResponse> StartLeagueRaceInternal(TStartLeaguePriority priority) {
  // Cleared before sending, so that the flag of an earlier race doesn't last through this request
  // or its failure.
  Search().offlineStartLeague = false;
  schema::TStartLeagueRaceRequest request{.priority = priority,
                                          .gameServerVersion = std::string(raceServerVersion),
                                          .configuration = configuration};
  if (priority == TStartLeaguePriority::online) request.latencyInMs = Upward<RaceServers>::Get().Pings();
  AddLeagueSlot(request);
  return NetworkServiceManager::Send<TRpcMethod::start_league_race>(request).OnResult(
      [priority] { Search().offlineStartLeague = priority != TStartLeaguePriority::online; });
}

}  // namespace

// Each entry ends with a comma and a space, the last one too: a region "eu" with 30 gives "AWS
// pings: eu: 30 ms, ".
std::string PingsText(const schema::Map<std::string, int32_t>& pings) {
  std::string text = "AWS pings: ";
  for (const auto& [region, milliseconds] : pings) text += Format("{0}: {1} ms, ", region, milliseconds);
  return text;
}

bool IsWaitingMatch() { return Search().awaited != 0; }
bool OfflineStartLeague() { return Search().offlineStartLeague; }

// A race in another mode ends the validity of the flag; a league race keeps it.
void OnRaceStart(schema::TRaceMode mode) {
  if (mode != schema::TRaceMode::League) Search().offlineStartLeague = false;
}

// Doesn't go through BeginSearch, so IsWaitingMatch doesn't report this search and CancelMatching
// has no ticket from it.
ServerCall<TStartRaceSearchResponse> StartRaceSearch() {
  schema::TStartRaceSearchRequest request;
  if (Upward<FriendParty>::Get().IsCreated()) request.teamMode = schema::TTeamGroupMode::same_team;
  return NetworkServiceManager::Send<TRpcMethod::start_race_search>(request);
}

// An error ends the waiting too, but only for this search's own number, so it can't disturb a
// newer one.
ServerCall<TStartLeagueRaceResponse> StartLeagueMatching() {
  const int search = BeginSearch();
  return StartLeagueRaceInternal(TStartLeaguePriority::online)
      .OnResult([search](const TStartLeagueRaceResponse& reply) {
        // Must come first: a late reply may not touch the ticket or the flag, which may already
        // belong to a newer search.
        if (!EndWaitingFor(search)) DropLateSearch(reply.ticketId);
        // The reply's race type decides here, not the priority asked for, since an online request
        // can be answered with an offline race.
        Search().offlineStartLeague = reply.raceType != schema::TStartLeagueRaceType::online;
        if (Search().offlineStartLeague) {
          Search().matchingTicketId.clear();
          Upward<LeagueState>::Get().StartOfflineRaceEx(reply.raceId);
          // No race server is involved, so a completed result is made up and raised directly.
          // HandleRaceSearchResult would try to read a server address from it.
          TStartRaceSearchResponse found{.searchResult = schema::TRaceSearchResult::completed};
          NetworkServiceManager::onRaceSearchResult.SafetyInvoke(found);
        } else {
          Search().matchingTicketId = reply.ticketId;
          LogInfo("Set matching ticket id: {0}", Search().matchingTicketId);
        }
      })
      .OnError([search] { EndWaitingFor(search); });
}

ServerCall<schema::TStartMatchingResponse> StartMatching(schema::TTeamGroupMode mode) {
  const int search = BeginSearch();
  schema::TStartRaceSearchRequest request{
      .gameServerVersion = std::string(raceServerVersion), .configuration = configuration, .teamMode = mode};
  // Pings are sent only if there are some; otherwise the field stays unset.
  if (auto pings = Upward<RaceServers>::Get().Pings(); !pings.empty()) request.latencyInMs = pings;
  AddLeagueSlot(request);
  return NetworkServiceManager::Send<TRpcMethod::start_matching>(request)
      .OnResult([search](const schema::TStartMatchingResponse& reply) {
        if (!EndWaitingFor(search)) DropLateSearch(reply.ticketId);
        Search().matchingTicketId = reply.ticketId;
        LogInfo("Set matching ticket id: {0} for slot: {1}", Search().matchingTicketId,
                Upward<LeagueState>::Get().GetSelectedSlot());
      })
      .OnError([search] { EndWaitingFor(search); });
}

ServerCall<schema::TStopRaceSearchResponse> CancelMatching() {
  // Makes a reply that is still under way count as late; its handler then stops the search on the
  // server with the ticket it brings.
  Search().awaited = 0;
  ServerCall<schema::TStopRaceSearchResponse> cancelled;
  // With a ticket the server can be told now. The exchange empties the stored ticket, so a second
  // cancel doesn't send it again.
  if (!Search().matchingTicketId.empty())
    StopOnServer(std::exchange(Search().matchingTicketId, ""))
        .OnError([cancelled](const std::exception& error) { cancelled.Fail(error); });
  // Reports success without waiting for the server's answer.
  cancelled.Succeed({.isCancelled = true});
  return cancelled;
}

ServerCall<TStartLeagueRaceResponse> OfflineLeagueRaceStart() {
  return StartLeagueRaceInternal(TStartLeaguePriority::offline_tutorial);
}
ServerCall<TStartLeagueRaceResponse> OfflineLeagueRaceStartEx() {
  return StartLeagueRaceInternal(TStartLeaguePriority::offline);
}

void HandleRaceSearchResult(TStartRaceSearchResponse& result) {
  // Asks RaceServers and not Search().awaited, which covers only the time until the first reply.
  const bool isAwaited = Upward<RaceServers>::Get().IsSearching();
  if (result.searchResult == schema::TRaceSearchResult::completed && isAwaited) {
    std::string address = result.url;
    if (address.starts_with("http://")) address.erase(0, 7);
    // The parts are views into address, which must outlive them. "host:7777" gives two parts and
    // passes; "host" alone or a second colon is rejected.
    std::vector<std::string_view> parts = Split(address, ":");
    std::optional<int32_t> port = parts.size() == 2 ? ParseInt(parts[1]) : std::nullopt;
    // The port must lie between 1 and 65535 and the host must not be empty.
    if (port && *port > 0 && *port <= 65535 && !parts[0].empty()) {
      Upward<RaceServers>::Get().JoinToServer(std::string(parts[0]), *port, result.playerSessionId,
                                              result.playerId);
    } else {
      LogError("The race server's address can't be read: {0}", *result.url);
      // Changes the caller's result, so that listeners hear of a failure and not of a completed
      // search.
      result.searchResult = schema::TRaceSearchResult::failed;
    }
  } else {
    // A completed result also comes here when nobody is searching; it is passed on unchanged.
    LogInfo("Matching faild: {0}, matchId: {1}!", *result.searchResult, Search().matchingTicketId);
  }
  NetworkServiceManager::onRaceSearchResult.SafetyInvoke(result);
}

}  // namespace zr::server
