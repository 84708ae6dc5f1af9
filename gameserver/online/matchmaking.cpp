#include "gameserver/online/matchmaking.h"

#include <algorithm>
#include <functional>
#include <ranges>

#include "foundation/text/text.h"
#include "gameserver/calls/races/races.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/garage.h"
#include "gameserver/goods/wallet.h"
#include "gameserver/online/race_server_process.h"
#include "platform/core/log.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/collections.h"
#include "schema/types/matchmaking.h"
#include "schema/types/tasks.h"
#include "server/facade/server_method.h"
#include "server/rules/generated_name.h"

namespace zr {

namespace {

constexpr int placesInTeam = 4;
constexpr int secretLetters = 32;
// A race server that takes longer is killed.
constexpr std::chrono::seconds longestRaceServerStart{30}, longestRaceServerLife{15 * 60};

struct Match {
  enum class Stage { Gathering, Starting, Racing };
  struct Seat {
    std::string account, ticket;
    int team;
    std::chrono::steady_clock::time_point since;  // when the search began
    RaceAssignment::Reservation reservation;      // from the start of the race server on
    bool hasDeclined = false;                     // the race that was found
    bool isBooked = false;
  };

  std::string id;
  std::string track;
  std::chrono::steady_clock::time_point gatheringEnds;
  Stage stage = Stage::Gathering;
  std::vector<Seat> seats;

  int FreePlaces(int team) const { return placesInTeam - int(std::ranges::count(seats, team, &Seat::team)); }
  int EmptierTeam() const { return FreePlaces(1) >= FreePlaces(2) ? 1 : 2; }
};
using Matches = std::vector<Match>;

// Once a player has been sent to a race server, its result counts. Those who race with him don't wait for a game that is gone.
void LeaveSearches(Call& call, const std::function<bool(const Match::Seat&)>& isLeaving) {
  if (call.Memory<Matches>().empty()) return;
  Matches& matches = call.EditMemory<Matches>();
  for (Match& match : matches) {
    if (match.stage != Match::Stage::Gathering)
      for (const Match::Seat& seat : match.seats | std::views::filter(isLeaving))
        call.services.raceHosting.processes.at(match.id)->TellOfLostGame(seat.reservation.playerId);
    if (match.stage != Match::Stage::Racing) std::erase_if(match.seats, isLeaving);
  }
  std::erase_if(matches, [](const Match& match) { return match.seats.empty(); });
}

void LeaveSearchOf(Call& call, const std::string& account) {
  LeaveSearches(call, [&](const Match::Seat& seat) { return seat.account == account; });
}

// Friends race together or not at all, so all who wait for the ticket are told that its search has ended.
void EndSearch(Call& call, const std::string& account, const std::string& ticket) {
  std::vector<std::string> accounts;
  for (const Match& match : call.Memory<Matches>())
    for (const Match::Seat& seat : match.seats)
      if (seat.ticket == ticket && match.stage != Match::Stage::Racing) accounts.push_back(seat.account);
  if (std::ranges::count(accounts, account) == 0) return;
  LeaveSearches(call, [&](const Match::Seat& seat) { return seat.ticket == ticket; });
  for (const std::string& waiting : accounts)
    call.Push(waiting, schema::TEventType::race_search_result,
              schema::TStartRaceSearchResponse{.searchResult = schema::TRaceSearchResult::failed,
                                               .ticketId = ticket});
}

bool IsInLocalNetwork(std::string_view host) {
  const std::vector<std::string_view> parts = Split(host, ".");
  const int second = parts.size() == 4 ? ParseInt(parts[1]).value_or(0) : 0;
  return host == "localhost" || parts[0] == "127" || parts[0] == "10" ||
         (parts[0] == "192" && second == 168) || (parts[0] == "172" && second >= 16 && second < 32);
}

// A race server that still runs for an account.
struct RunningRace {
  const Match& match;
  const Match::Seat& seat;
  const RaceServerProcess& process;
  bool IsAwaitingPlayer() const {
    return !seat.hasDeclined && !process.HasArrived(seat.reservation.playerId);
  }
  bool HasNobodyCome() const {  // of those who have searched together
    return std::ranges::none_of(match.seats, [this](const Match::Seat& other) {
      return other.ticket == seat.ticket && process.HasArrived(other.reservation.playerId);
    });
  }
};

std::vector<RunningRace> RunningRacesOf(Call& call, const std::string& account) {
  std::vector<RunningRace> races;
  for (const Match& match : call.Memory<Matches>()) {
    if (match.stage != Match::Stage::Racing) continue;
    const RaceServerProcess& process = *call.services.raceHosting.processes.at(match.id);
    for (const Match::Seat& seat : match.seats)
      if (seat.account == account && !seat.isBooked && !process.HasEnded())
        races.push_back({match, seat, process});
  }
  return races;
}

// One account must not take the race servers from all others by not coming to its races, or by leaving each for the next.
bool KeepsRaceServersBusy(Call& call, const std::string& account) {
  constexpr int mostRacesAtOnce = 2;  // one that goes on without the player, and the next
  const auto races = RunningRacesOf(call, account);
  return std::ssize(races) >= mostRacesAtOnce || std::ranges::any_of(races, &RunningRace::HasNobodyCome);
}

// The race program is missing, half built, hangs or crashes. A single failure may be bad luck, such as a busy machine. Parties
// still try, since they can't race offline, and whoever is alone tries again after a while: one race server that starts ends
// this.
bool DoRaceServersFail(const Call& call) {
  constexpr int enoughFailures = 2;
  constexpr std::chrono::minutes pause{10};
  const RaceHosting& hosting = call.services.raceHosting;
  return hosting.failedStarts >= enoughFailures &&
         std::chrono::steady_clock::now() - hosting.lastFailedStart < pause;
}

void CountFailedStart(RaceHosting& hosting, const Match& match) {
  LogWarning("The race server of {0} did not start", match.id);
  ++hosting.failedStarts;
  hosting.lastFailedStart = std::chrono::steady_clock::now();
}

// A match that gathers players has its race server for certain.
Match* FindOrOpenMatch(Call& call, const std::string& track, int players) {
  const RaceHostingSettings& settings = call.services.raceHosting.settings;
  Matches& matches = call.EditMemory<Matches>();
  for (Match& match : matches)
    if (match.stage == Match::Stage::Gathering && match.track == track &&
        match.FreePlaces(match.EmptierTeam()) >= players)
      return &match;
  if (std::ssize(matches) >= settings.mostRaceServers) return nullptr;
  return &matches.emplace_back(
      Match{.id = "gamelift:local:" + RandomText(secretLetters / 2),
            .track = track,
            .gatheringEnds = std::chrono::steady_clock::now() + settings.searchTime});
}

RaceAssignment::Reservation ReservationFor(Player& player, int team) {
  const schema::ServerProfile& profile = player.Server();
  const schema::TPlayerCar& car = CurrentCarOf(player);
  const schema::TPlayerModelUpgradeInfo& upgrades = UpgradesOf(player, car.carModel);
  const auto bonuses = ClaimedBonusesFor(player.prefabs, *profile.collectionProgress, car.carModel);
  return {.playerSessionId = RandomText(secretLetters),
          .playerId = RandomText(secretLetters / 2),
          .name = profile.name.empty() ? NameText(profile.generatedName) : *profile.name,
          .iconId = profile.iconId,
          .team = team,
          .car = car.baseId,
          .level = upgrades.level,
          .stars = upgrades.stars,
          .cups = int(Held(player, schema::TCashType::LeagueTrophies)),
          .bonuses = bonuses,
          .bonusesRankGain = BonusRankGain(player.prefabs, bonuses)};
}

void StartRaceServer(Call& call, Match& match) {
  RaceHosting& hosting = call.services.raceHosting;
  RaceAssignment assignment{.raceCodeName = match.track, .secret = RandomText(secretLetters)};
  for (Match::Seat& seat : match.seats)
    assignment.reservations.push_back(seat.reservation =
                                          ReservationFor(call.PlayerOf(seat.account), seat.team));
  const RaceHostingSettings& settings = hosting.settings;
  hosting.processes[match.id] = std::make_shared<RaceServerProcess>(
      std::vector<std::string>{settings.program, "--race-server", "--port",
                               std::to_string(settings.firstPort), "--ports",
                               std::to_string(settings.firstPort == 0 ? 1 : settings.mostRaceServers),
                               "--listen", settings.listenAddress},
      assignment);
  match.stage = Match::Stage::Starting;
}

// Port 0 tells that there will be no race.
void TellSearchResult(Call& call, const Match& match, const Match::Seat& seat, int port) {
  schema::TStartRaceSearchResponse result{
      .searchResult = schema::TRaceSearchResult::failed, .ticketId = seat.ticket, .gameSessionId = match.id};
  if (port != 0) {
    result.searchResult = schema::TRaceSearchResult::completed;
    result.url = Format("http://{0}:{1}", RaceHostFor(call, seat.account), port);
    result.playerSessionId = seat.reservation.playerSessionId;
    result.playerId = seat.reservation.playerId;
    result.team = std::to_string(seat.team);
  }
  call.Push(seat.account, schema::TEventType::race_search_result, result);
}

// For a game that has not heard of its race, because its line broke. Gives the ticket of that search.
std::optional<std::string> SendToWaitingRace(Call& call, const std::string& account,
                                             const std::string& track) {
  for (const RunningRace& race : RunningRacesOf(call, account)) {
    if (race.match.track != track || !race.IsAwaitingPlayer()) continue;
    TellSearchResult(call, race.match, race.seat, race.process.Port());
    return race.seat.ticket;
  }
  return {};
}

// A result that can't be booked fails this call, but not the next one, or it would hold up all matches.
void BookResults(Call& call, Match& match, RaceServerProcess& process) {
  for (const RaceServerReport::Result& result : process.Results()) {
    const auto seat = std::ranges::find(match.seats, result.playerId,
                                        [](const Match::Seat& seat) { return seat.reservation.playerId; });
    if (seat == match.seats.end() || result.position < 1 || result.position > 2 * placesInTeam ||
        std::exchange(seat->isBooked, true))
      continue;
    try {
      Player* player = call.FindPlayer(seat->account);
      if (!player) continue;
      BookOnlineLeagueRace(*player, {.raceId = match.id,
                                     .positionInTeam = result.position,
                                     .winnerTeam = result.isWinner,
                                     .mvp = result.isMvp,
                                     .score = result.score,
                                     .tasksResult = result.tasks});
      call.accounts.SaveStanding(seat->account, player->Server());  // this call may go on to list the league
    } catch (...) {
      process.ForgetResult(result.playerId);
      throw;
    }
  }
}

// False when the match is over.
bool AdvanceMatch(Call& call, Match& match) {
  if (match.stage == Match::Stage::Gathering) {
    if (match.FreePlaces(match.EmptierTeam()) > 0 && std::chrono::steady_clock::now() < match.gatheringEnds)
      return true;
    // An account that is gone must not hold up all matches.
    std::erase_if(match.seats, [&](const Match::Seat& seat) { return !call.FindPlayer(seat.account); });
    if (match.seats.empty()) return false;
    StartRaceServer(call, match);
    return true;
  }
  RaceServerProcess& process = *call.services.raceHosting.processes.at(match.id);
  process.Listen();
  if (match.stage == Match::Stage::Racing) {
    BookResults(call, match, process);
    return !process.HasEnded() && process.Age() < longestRaceServerLife;
  }
  if (process.HasEnded() || process.Age() > longestRaceServerStart) {
    CountFailedStart(call.services.raceHosting, match);
    // Nor would the next one be of this version. Until this server starts anew, whoever is alone races offline.
    if (process.IsOfOtherVersion()) call.services.raceHosting.isEnding = true;
    for (const Match::Seat& seat : match.seats) TellSearchResult(call, match, seat, 0);
    return false;
  }
  if (process.Port() != 0) {
    call.services.raceHosting.failedStarts = 0;
    for (const Match::Seat& seat : match.seats) TellSearchResult(call, match, seat, process.Port());
    match.stage = Match::Stage::Racing;
  }
  return true;
}

void AdvanceMatches(Call& call) {
  // A process goes only after the call that has ended its match is committed.
  std::erase_if(call.services.raceHosting.processes, [&](const auto& entry) {
    return std::ranges::count(call.Memory<Matches>(), entry.first, &Match::id) == 0;
  });
  if (call.Memory<Matches>().empty()) return;
  for (Match& match : std::exchange(call.EditMemory<Matches>(), {}))
    if (AdvanceMatch(call, match)) call.EditMemory<Matches>().push_back(std::move(match));
}

void AdvanceAllMatches(Call& call) {
  AdvanceMatches(call);
  call.services.raceHosting.isInUse = std::ranges::any_of(call.Memory<Matches>(), [&](const Match& match) {
    return std::ranges::any_of(match.seats,
                               [&](const Match::Seat& seat) { return call.IsOnline(seat.account); });
  });
}

void OnLostGame(Call& call, const std::string& account) {
  StopSearches(call, account);
  LeaveSearchOf(call, account);  // tells the race server that he has been sent to
}

[[maybe_unused]] const bool matchmakingHooks[] = {OnTick(AdvanceAllMatches), OnDisconnect(OnLostGame)};

}  // namespace

bool AreOnlineRacesEnabled(const Call& call, const std::string& account) {
  const RaceHosting& hosting = call.services.raceHosting;
  const bool isOnlyReachedByIPv6 = RaceHostFor(call, account).starts_with('[');
  return hosting.settings.mostRaceServers > 0 && !hosting.isEnding && !isOnlyReachedByIPv6;
}

// Behind a router the public address leads nowhere, so players on this side of it get the one that they have used.
std::string RaceHostFor(const Call& call, const std::string& account) {
  const RaceHosting& hosting = call.services.raceHosting;
  const std::string& given = hosting.settings.publicAddress;
  const auto reached = hosting.reachedHosts.find(account);
  if (reached == hosting.reachedHosts.end() || reached->second.empty())
    return given.empty() ? hosting.settings.listenAddress : given;
  return given.empty() || IsInLocalNetwork(reached->second) ? reached->second : given;
}

int SearchSeconds(const Call& call) {
  constexpr int startSeconds = 2;
  return int(call.services.raceHosting.settings.searchTime.count()) + startSeconds;
}

std::optional<std::string> StartSearch(Player& player, const std::vector<std::string>& accounts,
                                       const std::string& raceMap, const std::string& version) {
  constexpr int comparedNumbers = 2;
  Call& call = player.call;
  if (!std::ranges::all_of(accounts, std::bind_front(AreOnlineRacesEnabled, std::cref(call)))) return {};
  if (CompareVersion(version, server::raceServerVersion, comparedNumbers) != 0)
    throw Refusal("The race servers have another version", schema::TRpcErrorCode::UNSUPPORTED_CLIENT_VERSION);
  for (const std::string& account : accounts) LeaveSearchOf(call, account);
  const std::string track = LeagueTrackOf(player, ParseInt(raceMap).value_or(1));
  if (accounts.size() == 1) {
    if (auto ticket = SendToWaitingRace(call, player.id, track)) return ticket;
    if (DoRaceServersFail(call)) return {};
  }
  if (std::ranges::any_of(accounts, std::bind_front(KeepsRaceServersBusy, std::ref(call)))) return {};
  Match* match = FindOrOpenMatch(call, track, int(accounts.size()));
  if (!match) return {};
  const std::string ticket = RandomText(secretLetters / 2);
  const int team = match->EmptierTeam();
  const auto left =
      std::chrono::ceil<std::chrono::seconds>(match->gatheringEnds - std::chrono::steady_clock::now());
  for (const std::string& account : accounts) {
    match->seats.push_back({account, ticket, team, std::chrono::steady_clock::now()});
    call.Push(account, schema::TEventType::race_search_timer,
              schema::TRaceSearchTimerEvent{.estimatedWaitTime = int32_t(left.count())});
  }
  return ticket;
}

bool EndSearchForOfflineRace(Player& player) {
  // The game counts from the reply on.
  const std::chrono::seconds patience(
      *player.prefabs.settingsGameplay->matchingTimeoutBeforeOfflineRaceSeconds);
  const auto isLate = [&](const Match::Seat& seat) {
    return seat.account == player.id && std::chrono::steady_clock::now() - seat.since >= patience;
  };
  const Matches& matches = player.call.Memory<Matches>();
  const auto late = std::ranges::find_if(matches, [&](const Match& match) {
    return match.stage != Match::Stage::Racing && std::ranges::any_of(match.seats, isLate);
  });
  const bool isSearchLate = late != matches.end();
  // Its race server hangs, and will be killed as nobody waits for it any more.
  if (isSearchLate && late->stage == Match::Stage::Starting && late->seats.size() == 1)
    CountFailedStart(player.call.services.raceHosting, *late);
  LeaveSearchOf(player.call, player.id);  // it may hold the last race server
  const bool isNoneFree =
      std::ssize(player.call.Memory<Matches>()) >= player.call.services.raceHosting.settings.mostRaceServers;
  return !AreOnlineRacesEnabled(player.call, player.id) ||
         ((isSearchLate || isNoneFree || DoRaceServersFail(player.call)) &&
          !KeepsRaceServersBusy(player.call, player.id));
}

// The race may just have been found. Whoever hasn't come to it and no longer wants to may search for another one at once.
void StopSearch(Player& player, const std::string& ticket) {
  Call& call = player.call;
  EndSearch(call, player.id, ticket);
  for (Match& match : call.EditMemory<Matches>())
    std::erase_if(match.seats, [&](const Match::Seat& seat) {
      if (seat.account != player.id || seat.ticket != ticket) return false;
      const RaceServerProcess& process = *call.services.raceHosting.processes.at(match.id);
      if (process.HasArrived(seat.reservation.playerId)) return false;
      process.TellOfLostGame(seat.reservation.playerId);
      return true;
    });
  std::erase_if(call.EditMemory<Matches>(), [](const Match& match) { return match.seats.empty(); });
}

void TellOfWaitingRaces(Call& call, const std::string& account) {
  for (const RunningRace& race : RunningRacesOf(call, account))
    if (race.IsAwaitingPlayer()) TellSearchResult(call, race.match, race.seat, race.process.Port());
}

void StopSearches(Call& call, const std::string& account) {
  std::vector<std::string> tickets;
  for (const Match& match : call.Memory<Matches>())
    for (const Match::Seat& seat : match.seats)
      if (seat.account == account) tickets.push_back(seat.ticket);
  for (const std::string& ticket : tickets) EndSearch(call, account, ticket);
}

void GiveUpRace(Call& call, const std::string& account) {
  OnLostGame(call, account);
  for (Match& match : call.EditMemory<Matches>())
    for (Match::Seat& seat : match.seats) seat.hasDeclined |= seat.account == account;
}

bool IsRacingOnline(Call& call, const std::string& account) { return !RunningRacesOf(call, account).empty(); }

void BookOnlineResults(Call& call) {
  if (std::ranges::count(call.Memory<Matches>(), Match::Stage::Racing, &Match::stage) == 0) return;
  for (Match& match : call.EditMemory<Matches>())
    if (match.stage == Match::Stage::Racing) AdvanceMatch(call, match);
}

}  // namespace zr
