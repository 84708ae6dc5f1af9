#include "ui/matchmaking/network_game.h"

#include <cmath>

#include "foundation/localization/localization.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/upward/current_race.h"
#include "meta/leagues/league_manager.h"
#include "meta/upward/matching_wait_screen.h"
#include "platform/multiplayer/internet.h"
#include "platform/scene/world.h"
#include "race/net/codec/network_utils.h"
#include "race/net/transport/network_log.h"
#include "race/net/transport/u_network_manager.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_stats.h"
#include "schema/types/matchmaking.h"
#include "schema/types/prefabs.h"
#include "schema/types/rpc.h"
#include "schema/types/settings.h"
#include "server/calls/matchmaking_calls.h"
#include "server/cars/rating_manager.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "services/events/race/connection_events.h"
#include "services/events/race/race_events.h"
#include "services/upward/online_race_facts.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/popups/message_box.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/hud/screen/hud_screen.h"
#include "ui/matchmaking/garage_news.h"
#include "ui/screens/leagues/home/league_screen.h"
#include "ui/screens/leagues/party/league_group_play.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/screens/startup/reconnect_window.h"

namespace zr {

namespace {

using MatchStatus = AnalyticEventMatchMakingStatus;

constexpr const char* leagueScreenName = "LeagueScreenV4";
constexpr const char* noRaceNow = "There is no race for you right now. Try again in a moment.";
constexpr const char* noOnlineRaces =
    "This game server has no online races for you, so your party can't race. Alone you can.";
constexpr const char* partyNotReady = "Somebody has just joined or is no longer ready.";

// The seasons have garages of their own.
bool IsGarageScene(SceneName scene) { return GetName(scene).starts_with(GetName(SceneName::Garage_new)); }

schema::TRpcException AsRefusal(const std::exception& error) {
  const schema::TRpcException* refusal = RefusalOf(error);
  return refusal ? *refusal : schema::TRpcException{.errorMessage = error.what()};
}

bool IsPartyReady() {
  const FriendGroup& party = *FriendGroup::Instance();
  return party.ReadyToStartMatch() || party.ReadyToRestartMatch();
}

void AddGroupPlayerToTeam(const FriendGroup::Slot& slot) {
  const schema::TGroupPlayerInfo& member = *slot.playerInfo;
  const CarInfo::DataPtr car = CarInfo::GetDataById(*member.car);
  if (!car) return;
  const bool isLocal = *member.playerId == FriendList::PlayerId();
  int rank = RatingManager::GetRating(car->model, member.carLevel, member.carStars), rankGain = 0;
  if (const auto own = isLocal ? OwnedCar::CreateServerCar(Profile::Server(), car->baseId) : nullptr) {
    rank = own->Rank();
    rankGain = TeamCompetitionManager::GetBonusesRankGain(car->model);
  } else if (!isLocal && slot.friendItem && slot.friendItem->profile) {
    rankGain = ToInteger<int>(std::ceil(slot.friendItem->profile->carsRankGain[car->model]));
  }
  TeamCompetitionManager::Instance()->AddPlayerForMatchingScreen(
      FriendGroup::GetNameForList(member), car->baseId, member.trophies,
      isLocal ? PlayerContext::SharedPlayer() : nullptr, rank, rankGain);
}

// A load would take the window away again.
Routine ShowReconnectWindowAsync(bool isLeavingForGarage) {
  while (!LoadingSceneManager::IsLoaded() ||
         (isLeavingForGarage && !IsGarageScene(LoadingSceneManager::LoadingScene())))
    co_await NextFrame();
  co_await RealSeconds(0.5f);  // the garage opens its own screens first
  NetworkReconnectWindow::ShowGameServerDissconnect();
}

}  // namespace

NetworkGame::NetworkGame() {
  UNetwork::onConnectToServer.Add(this, &NetworkGame::OnConnect);
  UNetwork::onDisconnectFromServer.Add(this, &NetworkGame::OnDisconnect);
  UNetwork::onStopClient.Add(this, &NetworkGame::OnStopClient);
  NetworkServiceManager::onRaceSearchResult.Add(this, &NetworkGame::OnMatchingResult);
  FriendGroup::onChanged.Add(this, &NetworkGame::OnPartyChanged);
  // A race that was left for the start page must not report its end over the garage.
  World::Current().onSceneLoaded.Add(this, [this](Scene& scene, LoadMode) {
    if (scene.Name() != GetName(SceneName::Start)) return;
    UNetwork::Shutdown();
    // A search outlives a lost connection, but it isn't for another device, on which the player goes on.
    if (!NetworkServiceManager::Instance()->DisableReconnect()) return;
    StopSearching();
    TeamCompetitionManager::Instance()->ClearTeams();
  });
}

// --- regions ---

void NetworkGame::PingGameServers() {
  _pingsAWS.clear();
  LogInfo("Start ping aws servers...");
  server::GetGameliftEndpoints().OnResult(this, [this](const schema::TGameLiftEndPointResponse& reply) {
    for (const auto& endpoint : reply.endpoints)
      CoroutineStarter::StartCoroutine(PingServer(endpoint->region, endpoint->url));
  });
}

Routine NetworkGame::PingServer(std::string region, std::string url) {
  const std::shared_ptr<HostLookup> lookup = HostLookup::Start(url);
  co_await For(lookup);
  if (lookup->Address().empty()) co_return LogInfo("Can't find ip for region: {0}, url: {1}", region, url);
  const std::shared_ptr<Ping> ping = Ping::Start(lookup->Address());
  co_await For(ping);
  if (ping->Milliseconds() > 0) _pingsAWS[region] = ping->Milliseconds();
  LogInfo("Region: {0}, url: {1}, ip: {2}, ping: {3}", region, url, lookup->Address(), ping->Milliseconds());
}

std::string NetworkGame::GetAWSPingsInfo() const { return server::PingsText(_pingsAWS); }

// --- the search ---

// The page of the search comes at once, and the friends' ranks on it once their profiles are there.
void NetworkGame::StartMatching() {
  DestroyNow(Ref<Component>(Race::Instance()));
  RaceStats::ResetStatsForAllParticipants();
  Upward<CurrentRace>::Get().ForgetCars();
  RaceEndController::SetMode(schema::TRaceMode::League);
  ShowSearch();
  StopSearching();
  _nextStep =
      FriendList::LoadProfilesForFriends([this, wasInParty = LeagueGroupPlay::HaveEnoughPlayersForGame()] {
        ShowSearch();
        AskForRace(wasInParty);
      });
}

void NetworkGame::ShowSearch() {
  TeamCompetitionManager::Instance()->ClearTeams();
  for (const FriendGroup::Slot& slot : FriendGroup::Instance()->GetSlots())
    if (slot.type == FriendGroup::Slot::Type::PlayerInfo) AddGroupPlayerToTeam(slot);
  Upward<MatchingWaitScreen>::Get().Show();
}

void NetworkGame::AskForRace(bool wasInParty) {
  const auto onError = [this](const std::exception& error) { OnMatchingFailed(error); };
  const bool isPartyReady = IsPartyReady();
  if (_earlyResult || (isPartyReady && !FriendGroup::Instance()->ThisPlayerIsOwner()))
    return AwaitResult(Search::ByLeader);
  if (isPartyReady) {
    server::StartMatching(schema::TTeamGroupMode::same_team)
        .OnResult(this, [this] { OnMatchingAccepted(Search::ForParty); })
        .OnError(this, onError);
    return;
  }
  // The party was ready a moment ago. Nobody drives off alone because a friend has just gone or lost his connection.
  if (wasInParty || LeagueGroupPlay::HaveEnoughPlayersForGame()) return LeaveWithoutRace(partyNotReady);
  server::StartLeagueMatching()
      .OnResult(this,
                [this](const schema::TStartLeagueRaceResponse& reply) {
                  if (reply.raceType != schema::TStartLeagueRaceType::online)
                    return OnlineRaceFacts::onMatchmakingStart.SafetyInvoke();
                  if (reply.result != schema::TStartLeagueResult::success) return LeaveWithoutRace(noRaceNow);
                  _nextStep = CoroutineStarter::StartCoroutine(StartFakeLeagueAsync());
                  OnMatchingAccepted(Search::Alone);
                })
      .OnError(this, onError);
}

void NetworkGame::OnMatchingAccepted(Search search) {
  OnlineRaceFacts::onMatchmakingStart.SafetyInvoke();
  MatchStatus::Fire(MatchStatus::Stage::MM_Start, true);
  NetworkLog::Add("Start matching!");
  AwaitResult(search);
}

// What happened on the way here counts: a friend's quicker game may have had the race found, or somebody isn't ready any more.
void NetworkGame::AwaitResult(Search search) {
  _search = search;
  if (const auto result = std::exchange(_earlyResult, nullptr))
    server::HandleRaceSearchResult(*result);
  else
    OnPartyChanged();
}

void NetworkGame::OnMatchingFailed(const std::exception& error) {
  const schema::TRpcException refusal = AsRefusal(error);
  MatchStatus::Fire(MatchStatus::Stage::MM_Start, false, *refusal.errorMessage);
  OnlineRaceFacts::onMatchmakingError.SafetyInvoke(refusal);
  LeaveWithoutRace(noRaceNow);
  NetworkLog::Add("Matching failed. Error: {0}", refusal.errorMessage);
}

void NetworkGame::OnMatchingResult(schema::TStartRaceSearchResponse& result) {
  if (!IsSearching()) {
    if (IsPartyReady()) _earlyResult = std::make_shared<schema::TStartRaceSearchResponse>(result);
    return;
  }
  StopSearching();
  if (result.searchResult != schema::TRaceSearchResult::completed) {
    MatchStatus::Fire(MatchStatus::Stage::MM_End, false, ToText(result.searchResult));
    NetworkLog::Add("Faild matching!");
    // Whoever is alone gets offline races where there are no online ones, but a party doesn't.
    return LeaveWithoutRace(LeagueScreenV4::IsOnlineLeaguesEnabled() ? noRaceNow : noOnlineRaces);
  }
  MatchStatus::Fire(MatchStatus::Stage::MM_End, true);
  MatchStatus::SetSessionId(result.playerSessionId);
  AnalyticEventRaceStart::GameSessionId() = gameSessionId = result.gameSessionId;
  serverRegion = NetworkUtils::GetRegionFromSessionId(gameSessionId);
  NetworkLog::Add("Finish matching!");
}

// An owner whose search was refused is no longer ready, and one who has gone leaves the party to another. Whoever has lost
// the connection isn't ready either. In each case no result will come, and the wait screen of a party can't be left.
void NetworkGame::OnPartyChanged() {
  FriendGroup& party = *FriendGroup::Instance();
  const FriendGroup::Member me = party.GetMyInfo();
  if (!me || !FriendGroup::IsReady(me->state)) _earlyResult.reset();

  const bool isOwner = party.ThisPlayerIsOwner();
  if (_search == Search::Alone) {
    // Whoever accepts an invitation meanwhile is with his friends from then on.
    if (LeagueGroupPlay::HaveEnoughPlayersForGame() && !isOwner) CancelMatching({});
    return;
  }
  if (!IsSearching() || (IsPartyReady() && !(_search == Search::ByLeader && isOwner))) return;
  MatchStatus::Fire(MatchStatus::Stage::MM_End, false, "party_not_ready");
  LeaveWithoutRace(partyNotReady);
}

Routine NetworkGame::StartFakeLeagueAsync() {
  const int timeout =
      RemotePrefabsManager::Prefabs().settingsGameplay->matchingTimeoutBeforeOfflineRaceSeconds;
  co_await Seconds(static_cast<float>(timeout));
  _search = Search::None;
  LeagueManager::Instance()->StartOfflineRaceEx("");
}

void NetworkGame::StopSearching() {
  _nextStep.Stop();
  _search = Search::None;
}

void NetworkGame::CancelMatching(std::function<void(bool)> onResult) {
  const bool isTooLate = LoadingSceneManager::IsLoading() && LoadingSceneManager::loadingRace;
  NetworkLog::Add(isTooLate ? "Can't cancel matching!" : "Cancel matching!");
  if (!isTooLate) {
    LeagueManager::Instance()->CancelOfflineRace();
    // If the game server refuses later, the player has moved on already.
    server::CancelMatching().OnError(this, [](const std::exception& error) {
      OnlineRaceFacts::onMatchmakingError.SafetyInvoke(AsRefusal(error));
      NetworkLog::Add("Faild cancel matching: {0}", AsRefusal(error).errorMessage);
    });
    _tryConnecting = false;
    UNetwork::Shutdown();  // the race may have been found in the meantime
    CancelMatchingInternal();
  }
  if (onResult) onResult(!isTooLate);
}

void NetworkGame::CancelMatchingInternal() {
  StopSearching();
  if (LeagueManager::Instance()->OfflineRaces().IsStartingFakeLeague()) return;
  // The wait screen's rows have no racers, and the next race, of whatever mode, would take them for its line-up.
  if (!Race::Instance()) TeamCompetitionManager::Instance()->ClearTeams();
  if (!IsGarageScene(LoadingSceneManager::LoadingScene()))
    return CommonScreensManager::Instance()->GotoGarage(leagueScreenName);
  if (ScreensByName::IsActive("MatchingScreen")) Upward<MatchingWaitScreen>::Get().Hide();
  if (!ScreensByName::IsTop(leagueScreenName)) ScreensByName::Push(leagueScreenName);
}

// --- the connection ---

void NetworkGame::JoinToServer(const std::string& ip, int port, const std::string& playerSessionId,
                               const std::string& playerId) {
  if (_tryConnecting) return;
  UNetwork::Shutdown();  // the end of an earlier client must not count against this one
  _tryConnecting = true;
  _reconnectCounter = 0;
  gameServerIP = ip;
  UNetwork::JoinServer(ip, port, playerSessionId, playerId);
}

void NetworkGame::OnConnect(int, bool isServer) {
  if (isServer) return;
  MatchStatus::Fire(MatchStatus::Stage::JoinToServer, true);
  lostRace.IgnoreEarlierReports();
  _wasConnected = true;
  _tryConnecting = false;
}

// A stop that the game has asked for ends a join, and is no loss.
void NetworkGame::OnStopClient() {
  _tryConnecting = false;
  if (UNetwork::Instance().IsClientShutdownNormal())
    _wasConnected = false;
  else
    OnDisconnect(0, false);
}

void NetworkGame::OnDisconnect(int, bool isServer) {
  if (isServer) return;
  if (_tryConnecting && ++_reconnectCounter <= countReconnect) {
    NetworkLog::Add("Try reconnect {0}", _reconnectCounter);
    UNetwork::ReStartClient();
    _tryConnecting = true;
    return;
  }
  const bool wasConnected = std::exchange(_wasConnected, false);
  if (!std::exchange(_tryConnecting, false) && !wasConnected) return;
  if (!Race::Instance() || !PlayerContext::Player().isRaceEnded) {
    MatchStatus::OnServerDisconnect();
    if (!wasConnected)
      return LeaveWithoutRace(
          "Your connection doesn't reach the race server. Your network or a firewall seems to block UDP, which online "
          "races need. Try another network.");
    ShowReconnectWindow(true);
    CancelMatchingInternal();
  } else if (RaceEndController::IsRaceActive()) {
    MatchStatus::OnServerDisconnect();
    ShowReconnectWindow(false);
  }
}

void NetworkGame::ShowReconnectWindow(bool isLeavingForGarage) {
  lostRace.Await();
  HUDScreen::HideOffFocusScreen(true);
  _lossNotice = CoroutineStarter::StartCoroutine(ShowReconnectWindowAsync(isLeavingForGarage));
}

void NetworkGame::LeaveWithoutRace(const std::string& reason) {
  CancelMatchingInternal();
  CoroutineStarter::StartCoroutine(TellInGarage([=] {
    MessageBox::Open({"No race this time", reason}, {});
  }));
}

}  // namespace zr
