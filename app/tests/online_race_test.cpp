/*
 * Plays whole online races in which this process's world is one client, while race servers and,
 * where needed, a second game run as processes of their own. OnlineGame holds them together with
 * RunUntil, the wait that keeps the world and the servers moving. OnlineLeague enters the same
 * races by tapping named controls, and OnlineParty adds a mate who makes his calls straight to the
 * game server. Impostor and the hand-made servers of the last tests speak the packet format
 * themselves, to send what the game would not. A race usually goes from the garage through the
 * search to authentication and the start, and only then are places, trophies or windows compared.
 */
#include <regex>
#include <set>

#include "app/race_server_program.h"
#include "app/tests/fast_race_servers.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/settings/network_settings.h"
#include "foundation/text/text.h"
#include "gameserver/tests/device.h"
#include "meta/leagues/league_manager.h"
#include "platform/core/time.h"
#include "platform/input/input.h"
#include "race/net/session/u_network_players.h"
#include "race/net/transport/network_log.h"
#include "race/net/transport/u_network_manager.h"
#include "race/net/u_network.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_starter.h"
#include "race/session/standings/standings_text.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/matchmaking.h"
#include "schema/types/packets.h"
#include "schema/types/prefabs.h"
#include "server/calls/social_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "server/rules/race_assignment.h"
#include "server/upward/race_servers.h"
#include "testing/world_test.h"
#include "ui/framework/popups/message_box.h"
#include "ui/framework/screens/named_controls.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/matchmaking/network_game.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/screens/social/tests/other_player.h"
#include "ui/screens/startup/reconnect_window.h"

// Online races with real processes over real UDP. This test's world is one of the games.
namespace zr {
namespace {

class OnlineGame : public WorldTest {
 protected:
  // One factor for the race servers, the other game and the network timeouts, so that they all
  // agree on how fast a race runs.
  static constexpr int speed = FastRaceServers::speed;
  static constexpr const char* route = "NY_Sprint";

  // By the wall clock, as the other processes run. The limit only ends a test that has failed.
  bool RunUntil(const std::function<bool()>& condition) {
    const auto limit = std::chrono::steady_clock::now() + std::chrono::minutes(10);
    while (!condition() && std::chrono::steady_clock::now() < limit) {
      // Ties the world's steps of frameSeconds to the wall clock. As a client of a race server the
      // world gets its frames without this sleep.
      if (!UNetwork::IsClient()) std::this_thread::sleep_for(std::chrono::duration<double>(frameSeconds));
      raceServers.Frame(world, frameSeconds);
    }
    // Asks once more, so a condition that came true in the last frame still counts. A successful
    // wait therefore calls its condition at least twice, and it must go on holding when asked
    // again.
    return condition();
  }

  // Has to come before any search: it starts the game with the given search time, and the
  // autopilot then drives the car to the finish without any input.
  void EnterGarage(int searchSeconds) {
    ASSERT_NO_FATAL_FAILURE(StartGame(raceServers.GameServerOptions(searchSeconds)));
    StretchNetworkTimeouts(speed);
    // The race servers are started with the same route, and both sides have to drive on one track.
    RaceListAsset::AllRaces().UseRouteForAll(route);
    RaceStarter::SetAutopilot(true);
  }

  // Goes straight to the search without the menus, and returns when this player is admitted and
  // the race has started.
  void Search() {
    LoadingSceneManager::StartGame(LoadingSceneManager::TypeHandle::ClientGameLift, SceneName::NY_BIG);
    ASSERT_TRUE(RunUntil([] { return UNetworkPlayers::IsAuth() && RaceEndController::IsGameStarted(); }));
  }

  // Both search at the moment at which the other game says so.
  void StartRaceWithAnotherGame() {
    // The search may not be over at once, because this game begins its own only after it has read
    // the other's word.
    ASSERT_NO_FATAL_FAILURE(EnterGarage(4));
    // What follows "say" turns up in the other's output, where WaitForOther looks for it. The
    // standings come last and are compared once that process has ended.
    folder.Write("script", "wait CoppaScreen_V4\nsay searching\nmatch\nrace-time 1\nsay racing\nstandings\n");
    other.emplace(std::vector<std::string>{"--undrawn", "--autopilot", "--speed", std::to_string(speed),
                                           "--route", route, "--server",
                                           NetworkSettings::Instance().ServerUrl(), "--data",
                                           folder.Path() / "data", "--script", folder.Path() / "script"});
    ASSERT_NO_FATAL_FAILURE(WaitForOther("searching"));
    ASSERT_NO_FATAL_FAILURE(Search());
    ASSERT_NO_FATAL_FAILURE(WaitForOther("racing"));
    // That this player is admitted does not mean that the other has arrived too. The AI fills the
    // remaining places up to eight.
    ASSERT_TRUE(RunUntil([] { return Humans() == 2; }));
    ASSERT_EQ(TeamCompetitionManager::Instance()->Players().size(), 8u);
  }

  void WaitForOther(const std::string& word) {
    // Also stops when the process has ended, as its word would then never come. While it still
    // runs it has no status, which the next line counts as 0.
    ASSERT_TRUE(RunUntil([&] { return other->Output().find(word) != std::string::npos || other->Status(); }));
    ASSERT_EQ(other->Status().value_or(0), 0);
  }

  static long Humans() {
    return std::ranges::count_if(UNetworkPlayers::Players(),
                                 [](const auto& player) { return player->participant->IsHuman(); });
  }
  static bool HaveAllFinished() {
    // Holds for an empty list too, so a race that was lost can end a wait for this. Ask it after
    // the players have arrived, and check that the race still exists.
    return std::ranges::all_of(TeamCompetitionManager::Instance()->Players(),
                               [](const auto& row) { return row->participant->isRaceEnded; });
  }

  // "1. Name", without what differs from one side to the other.
  static std::vector<std::string> Places(const std::string& standings) {
    std::vector<std::string> places;
    // From "3. Ann Lee, 61.2" this takes "3. Ann": one digit for the place, then the name up to
    // its first space or comma. Other lines do not match, so the whole output of a process can be
    // passed in.
    const std::regex place(R"(^\d\. [^ ,]+)");
    for (const std::string_view line : Split(standings, "\n"))
      if (std::cmatch found; std::regex_search(line.data(), line.data() + line.size(), found, place))
        places.push_back(found.str());
    return places;
  }

  std::multiset<int64_t> TrophiesInLeague() {
    // The result screen asks too, and the answer to an earlier request must not be taken for ours.
    EXPECT_TRUE(RunUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
    // Has to be read before the request goes out, because the answer is recognised only by a
    // status that differs from this one.
    const auto before = LeagueManager::Instance()->LeagueStatus();
    LeagueManager::Instance()->UpdateStatus();
    EXPECT_TRUE(RunUntil([&] { return LeagueManager::Instance()->LeagueStatus() != before; }));
    std::multiset<int64_t> trophies;
    // A multiset, since two players may have earned the same and the order of the rows does not
    // matter. Rows without a gain are left out, and whoever compares has to leave them out as
    // well.
    for (const auto& row : LeagueManager::Instance()->LeagueStatus()->standings)
      if (row->trophies > 0) trophies.insert(row->trophies);
    return trophies;
  }

  // Members are destroyed from the last to the first: the other game goes before the race servers,
  // and the folder with its script and data goes after both.
  TemporaryFolder folder;
  FastRaceServers raceServers{Format("--route {0}", route)};
  std::optional<GameProcess> other;
};

// Compares three accounts of one race: the standings in this world, those that the other game
// prints, and those in the race servers' reports.
TEST_F(OnlineGame, TwoGamesMeetAndGetTheRaceServersOrderAndTheirTrophies) {
  ASSERT_NO_FATAL_FAILURE(StartRaceWithAnotherGame());
  ASSERT_TRUE(RunUntil(HaveAllFinished));
  const auto& events = NetworkLog::Lines();
  ASSERT_TRUE(Race::Instance()) << "The race was lost: "
                                << testing::PrintToString(std::vector(events.rbegin(), events.rend()));
  // Taken while the race still stands in this world, before the shutdown below.
  const std::vector<std::string> places = Places(StandingsText());
  // The other game has to be gone before this one shuts down, or this player would not be the last
  // to leave.
  ASSERT_TRUE(RunUntil([&] { return other->Status().has_value(); }));
  EXPECT_EQ(other->Status(), 0);
  EXPECT_EQ(places.size(), 8u);
  EXPECT_EQ(Places(other->Output()), places);

  UNetwork::Shutdown();  // the race server prints its standings when the last player has left
  ASSERT_TRUE(RunUntil([&] { return Places(raceServers.Reports()).size() == 8; }));
  EXPECT_EQ(Places(raceServers.Reports()), places);

  int results = 0;
  std::multiset<int64_t> earned;
  const std::string lines = raceServers.Reports();
  for (const std::string_view line : Split(lines, "\n")) {
    const auto report = RaceServerReport::Read(line);
    // The reports mix standings with other lines. Only those that carry a player's result count,
    // and there should be two, one for each human and none for the AI.
    if (!report || !report->result) continue;
    ++results;
    const auto& table = *RemotePrefabsManager::Prefabs().leagueTrophyRewardSoloSettings;
    const auto row = std::ranges::find_if(
        table, [&](const auto& row) { return row->positionInRace == report->result->position; });
    // A reward of zero is skipped because TrophiesInLeague skips it too. With rewards of 30 and 0,
    // both sides hold just {30}.
    if ((*row)->trophyReward > 0) earned.insert((*row)->trophyReward);
  }
  EXPECT_EQ(results, 2);
  EXPECT_EQ(TrophiesInLeague(), earned);
}

TEST_F(OnlineGame, TheAITakesOverFromAKilledGameAndTheRaceEndsForTheOthers) {
  ASSERT_NO_FATAL_FAILURE(StartRaceWithAnotherGame());
  // Takes the other game away in the middle of the race, after both were seen as humans.
  other.reset();
  // Both must hold at once: the lost player no longer counts as human, and his car reaches the
  // finish all the same.
  EXPECT_TRUE(RunUntil([] { return Humans() == 1 && HaveAllFinished(); }));
  // The AI may take only the abandoned car. This player stays himself, although the autopilot
  // steers for him.
  EXPECT_FALSE(PlayerContext::Player().isBot);
  UNetwork::Shutdown();
}

TEST_F(OnlineGame, AKilledRaceServerSendsThePlayerToTheGarageWithAMessageAndCostsNothing) {
  ASSERT_NO_FATAL_FAILURE(EnterGarage(0));
  ASSERT_NO_FATAL_FAILURE(Search());
  // A process cannot handle SIGKILL, so the server neither takes leave of its clients nor reports
  // a result.
  kill(raceServers.Process(), SIGKILL);
  ASSERT_TRUE(RunUntil([] { return NetworkReconnectWindow::IsActive(); }));
  EXPECT_TRUE(world.ActiveScene().Name().starts_with("Garage_new"));
  EXPECT_FALSE(UNetwork::IsClient());
  // The set holds only gains above zero, so when it is empty nobody in the league was paid for the
  // broken race.
  EXPECT_TRUE(TrophiesInLeague().empty());
}

TEST_F(OnlineGame, WhoseLineBreaksWhileHeSearchesStillGetsHisRace) {
  ASSERT_NO_FATAL_FAILURE(EnterGarage(2));
  LoadingSceneManager::StartGame(LoadingSceneManager::TypeHandle::ClientGameLift, SceneName::NY_BIG);
  ASSERT_TRUE(RunUntil([] { return NetworkGame::Instance().IsSearching(); }));
  // Breaks the line to the game server while the search of two seconds is still on. The player
  // must be admitted to a race nevertheless.
  NetworkServiceManager::Instance()->Disconnect(false);
  EXPECT_TRUE(RunUntil([] { return UNetworkPlayers::IsAuth(); }));
  UNetwork::Shutdown();
}

TEST_F(OnlineGame, WhoGoesOnOnAnotherDeviceEndsHisSearch) {
  // Without its first letter the text fits both "Concurrent" and "concurrent".
  log.Allow("oncurrent access");
  log.Allow("CONCURRENT_ACCESS");
  // Long enough that the search is still on when the second device makes its call.
  ASSERT_NO_FATAL_FAILURE(EnterGarage(10));
  LoadingSceneManager::StartGame(LoadingSceneManager::TypeHandle::ClientGameLift, SceneName::NY_BIG);
  ASSERT_TRUE(RunUntil([] { return NetworkGame::Instance().IsSearching(); }));
  const std::string address = NetworkSettings::Instance().ServerUrl();
  // The port is what follows the last colon: "host:8080" gives 8080.
  ClientDevice device(uint16_t(std::stoi(address.substr(address.rfind(':') + 1))));
  // With the id and secret of this game's account, the device appears to the game server as the
  // same player. A single call, here for the time, is then enough to displace this game.
  device.id = NetworkServiceManager::Instance()->Account().ProfileId();
  device.secret = NetworkServiceManager::Instance()->Account().ProfileSecret();
  device.Call<schema::TRpcMethod::get_time>();
  ASSERT_TRUE(RunUntil([&] { return world.ActiveScene().Name() == GetName(SceneName::Start); }));
  EXPECT_FALSE(NetworkGame::Instance().IsSearching());
  EXPECT_TRUE(TeamCompetitionManager::Instance()->Players().empty());
}

TEST_F(OnlineGame, ACancelComesTooLateOnceTheRaceLoads) {
  ASSERT_NO_FATAL_FAILURE(EnterGarage(0));
  LoadingSceneManager::StartGame(LoadingSceneManager::TypeHandle::ClientGameLift, SceneName::NY_BIG);
  ASSERT_TRUE(RunUntil([] { return LoadingSceneManager::IsLoading(); }));
  // Starts as true, so the check below fails if the callback is not called before CancelMatching
  // returns.
  bool isCancelled = true;
  NetworkGame::Instance().CancelMatching([&](bool isSo) { isCancelled = isSo; });
  EXPECT_FALSE(isCancelled);
  // Also ends when the connection is gone, so that a failure shows at once. The next line tells
  // the two outcomes apart.
  EXPECT_TRUE(RunUntil([] { return UNetworkPlayers::IsAuth() || !UNetwork::IsClient(); }));
  EXPECT_TRUE(UNetworkPlayers::IsAuth());
  UNetwork::Shutdown();
}

// The same races, entered through the menus.
class OnlineLeague : public OnlineGame {
 protected:
  // Waits until a control whose name ends so has stood for a while, as its screen may still be moving in.
  void Tap(std::string_view control) {
    constexpr double settleSeconds = 1.5, longestWait = 60;
    const double start = Time::RealNow();
    double lastMissed = start;
    std::optional<Vec2> point;
    // The settling time counts from the last frame in which the control was missing. If it appears
    // 2 seconds after the start, the tap comes after 3.5, and if it vanishes in between, the count
    // begins anew. An awaited server answer holds the tap back but does not restart the count.
    RunUntil([&] {
      const std::vector<std::string> names = NamedControls::Tappable();
      // Comparing only the end lets a test write ".btnCancel" without naming the screen.
      const auto name =
          std::ranges::find_if(names, [&](const auto& name) { return name.ends_with(control); });
      if (name == names.end())
        lastMissed = Time::RealNow();
      else if (Time::RealNow() > lastMissed + settleSeconds && !NetworkServiceManager::IsAwaitingServer())
        point = NamedControls::TapPoint(*name);
      return point || Time::RealNow() > start + longestWait;
    });
    ASSERT_TRUE(point) << control << " is not among " << testing::PrintToString(NamedControls::Tappable());
    // Press and release lie two frames apart, so that the game sees them as separate events.
    for (const Touch::Phase phase : {Touch::Phase::Began, Touch::Phase::Ended}) {
      Input::PushTouch(0, phase, *point);
      Frames(2);
    }
  }

  void OpenLeague(int searchSeconds) {
    ASSERT_NO_FATAL_FAILURE(EnterGarage(searchSeconds));
    ASSERT_NO_FATAL_FAILURE(Tap("LeaguesButtonUnlockedView.button"));
    ASSERT_NO_FATAL_FAILURE(
        Tap("LeagueModeView.button"));  // the first tap only collects the gift of a new mode
    ASSERT_NO_FATAL_FAILURE(Tap("LeagueModeView.button"));
  }

  // Unlike Search, this also asks that the player's race has not ended. When one race follows
  // another, the finished one could otherwise be taken for the next.
  bool Races() {
    return RunUntil([] {
      return UNetworkPlayers::IsAuth() && !PlayerContext::Player().isRaceEnded &&
             RaceEndController::IsGameStarted();
    });
  }
};

TEST_F(OnlineLeague, ASearchIsCancelledARaceIsPaidAndTheNextStartsFromItsReward) {
  // The search has to outlast the tap on the cancel button, which alone holds back for 1.5
  // seconds.
  ASSERT_NO_FATAL_FAILURE(OpenLeague(4));
  ASSERT_NO_FATAL_FAILURE(Tap("LeagueScreenV4.playBtn"));
  ASSERT_NO_FATAL_FAILURE(Tap(".btnCancel"));
  ASSERT_TRUE(RunUntil([] { return !NetworkGame::Instance().IsSearching(); }));
  EXPECT_FALSE(UNetwork::IsClient());

  ASSERT_NO_FATAL_FAILURE(Tap("LeagueScreenV4.playBtn"));
  ASSERT_TRUE(Races());
  const std::string firstRace = NetworkGame::Instance().gameSessionId;
  ASSERT_TRUE(RunUntil([] { return PlayerContext::Player().isRaceEnded; }));
  ASSERT_NO_FATAL_FAILURE(Tap("BottomView.nextButton"));
  // Read before the tap that leaves the reward screen, so that the gain can be measured once the
  // next race has started.
  const int gears = Profile::Gears();
  ASSERT_NO_FATAL_FAILURE(Tap("LeaguesRewardScreen_V2.btnPlayAgain"));

  ASSERT_TRUE(Races());
  EXPECT_NE(NetworkGame::Instance().gameSessionId, firstRace);
  EXPECT_GT(Profile::Gears(), gears);
  EXPECT_EQ(UNetworkPlayers::Players().size(), 8u);
  UNetwork::Shutdown();
}

TEST_F(OnlineLeague, AGameThatStoodStillUntilItsRaceWasOverIsToldHowItEnded) {
  ASSERT_NO_FATAL_FAILURE(EnterGarage(0));
  ASSERT_NO_FATAL_FAILURE(Search());
  // Looks only at the race servers' reports. The loop below sleeps instead of calling RunUntil, so
  // the world gets no frames, and this is what makes the game stand still.
  const auto isOver = [&] {
    const std::string lines = raceServers.Reports();
    return std::ranges::any_of(Split(lines, "\n"), [](std::string_view line) {
      const auto report = RaceServerReport::Read(line);
      return report && report->result;
    });
  };
  while (!isOver()) std::this_thread::sleep_for(std::chrono::milliseconds(100));
  std::this_thread::sleep_for(std::chrono::seconds(10));
  // Tap runs frames again, and only now can the game notice that its connection is lost.
  ASSERT_NO_FATAL_FAILURE(Tap("NetworkReconnectWindow.buttonExitToGarage"));
  EXPECT_TRUE(RunUntil([] { return ScreensByName::IsTop("MessageBox"); }));
}

// With a friend who only talks to the game server, so that the AI drives that car.
class OnlineParty : public OnlineLeague {
 protected:
  // Befriends, invites and accepts, and waits at each step until the side that acts next has the
  // news. The invite needs the friend's entry in this game's list, and the mate can accept only
  // with the group id that the invitation brings him.
  void FormParty(int searchSeconds) {
    ASSERT_NO_FATAL_FAILURE(OpenLeague(searchSeconds));
    const std::string address = NetworkSettings::Instance().ServerUrl();
    mate.emplace(uint16_t(std::stoi(address.substr(address.rfind(':') + 1))));
    mate->Call<TRpcMethod::add_to_friends>({.targetProfileId = FriendList::PlayerId()});
    FriendList::AnswerInvite(mate->id, true);
    ASSERT_TRUE(RunUntil([&] { return FriendList::GetFriendByProfileId(mate->id) != nullptr; }));
    const FriendList::ItemPtr item = FriendList::GetFriendByProfileId(mate->id);
    FriendGroup& party = *FriendGroup::Instance();
    party.SendInvite(item);
    ASSERT_TRUE(RunUntil([&] { return party.InviteFor(*item).has_value(); }));
    ASSERT_TRUE(mate->Sees([&] { return mate->invitation.groupId.IsSet(); }));
    mate->Call<TRpcMethod::group_accept_invite>(
        {.groupId = mate->invitation.groupId, .gameServerVersion = "1.240"});
    mate->Call<TRpcMethod::group_set_ready>(  // on the reward of his last race
        {.gameServerVersion = "1.240", .state = FriendGroup::ReadyState::result_screen_ready});
    ASSERT_TRUE(RunUntil([&] { return party.PlayerInTeam(mate->id); }));
  }

  void SearchTogether(int searchSeconds) {
    ASSERT_NO_FATAL_FAILURE(FormParty(searchSeconds));
    // The mate declared himself ready in FormParty, so this tap supplies the last consent and sets
    // off the search.
    ASSERT_NO_FATAL_FAILURE(Tap("LeagueGroupPlay.readyBtn"));
    ASSERT_TRUE(RunUntil([] { return NetworkGame::Instance().IsSearching(); }));
  }

  using TRpcMethod = schema::TRpcMethod;
  // Created only in FormParty, because the game server's port is not known before the game has
  // started.
  std::optional<OtherPlayer> mate;
};

TEST_F(OnlineParty, ThatIsReadyRacesTogether) {
  ASSERT_NO_FATAL_FAILURE(SearchTogether(1));
  // Slot 1 holds the mate. In the race he is recognised by this name, which must occur exactly
  // once in the player's own team.
  const std::string name = FriendGroup::GetPlayerName(*FriendGroup::Instance()->GetSlots()[1].playerInfo);
  ASSERT_TRUE(Races());
  const auto team = TeamCompetitionManager::Instance()->GetTeam(PlayerContext::Player().team);
  EXPECT_EQ(std::ranges::count(team, name, [](const auto& row) { return row->participant->name; }), 1);
  UNetwork::Shutdown();
}

TEST_F(OnlineParty, TakesAMemberAlongWhoseGameIsSlowerThanItsSearch) {
  ASSERT_NO_FATAL_FAILURE(FormParty(0));
  FriendGroup& party = *FriendGroup::Instance();
  // Makes the mate the owner, so that he can start the search by a call of his own while this game
  // does nothing.
  FriendGroup::ChangeOwner(*party.GetSlots()[1].playerInfo);
  ASSERT_TRUE(RunUntil([&] { return !party.ThisPlayerIsOwner(); }));
  party.SetReady(FriendGroup::ReadyState::league_screen_ready);
  // One frame for this world after it has declared itself ready. From here the waits are on the
  // mate's side, until Races turns back to RunUntil with the result already found.
  Frames(1);
  bool isFound = false;
  // Registered before the search begins: with a search time of zero the result may come right
  // after the call.
  mate->client.RegisterEvent<schema::TEventType::race_search_result>([&](auto&) { isFound = true; });
  // The mate may start only when his own copy of the party shows its first member as ready.
  ASSERT_TRUE(mate->Sees([&] { return party.IsReady(*mate->group.players->front()->state); }));
  mate->Call<TRpcMethod::start_matching>({.raceMap = "1", .gameServerVersion = "1.240"});
  ASSERT_TRUE(mate->Sees([&] { return isFound; }));
  EXPECT_TRUE(Races());
  UNetwork::Shutdown();
}

TEST_F(OnlineParty, LeavesARaceToTheOthersThatAMemberIsNoLongerReadyFor) {
  ASSERT_NO_FATAL_FAILURE(FormParty(0));
  FriendGroup& party = *FriendGroup::Instance();
  FriendGroup::ChangeOwner(*party.GetSlots()[1].playerInfo);
  ASSERT_TRUE(RunUntil([&] { return !party.ThisPlayerIsOwner(); }));
  bool isFound = false;
  mate->client.RegisterEvent<schema::TEventType::race_search_result>([&](auto&) { isFound = true; });
  party.SetReady(FriendGroup::ReadyState::league_screen_ready);
  Frames(1);
  ASSERT_TRUE(mate->Sees([&] { return party.IsReady(*mate->group.players->front()->state); }));
  mate->Call<TRpcMethod::start_matching>({.raceMap = "1", .gameServerVersion = "1.240"});
  ASSERT_TRUE(mate->Sees([&] { return isFound; }));
  // Leaves after the mate has the result but before this game has waited for it, so the race
  // concerns a player who is no longer in the party.
  party.LeaveGroup();
  // Waits for either outcome, so that wrongly joining the race ends the wait too. The next line
  // then decides.
  EXPECT_TRUE(RunUntil([] { return MessageBox::IsActive() || UNetwork::IsClient(); }));
  EXPECT_FALSE(UNetwork::IsClient());
}

TEST_F(OnlineParty, LosesItsSearchWithTheLeadersConnectionAndHeIsTold) {
  ASSERT_NO_FATAL_FAILURE(SearchTogether(10));
  // This player sent the invite and so leads the party. His line breaks well within the ten
  // seconds of the search.
  NetworkServiceManager::Instance()->Disconnect(false);
  EXPECT_TRUE(RunUntil([] { return MessageBox::IsActive(); }));
  EXPECT_FALSE(NetworkGame::Instance().IsSearching());
}

TEST_F(OnlineParty, EndsTheSearchThatANewMemberHadBegunAlone) {
  ASSERT_NO_FATAL_FAILURE(FormParty(10));
  FriendGroup& party = *FriendGroup::Instance();
  // Leaves the party just formed, as the game can search alone only without one. The mate keeps
  // his group and invites from it again.
  party.LeaveGroup();
  ASSERT_TRUE(RunUntil([&] { return !party.IsCreated(); }));
  ASSERT_NO_FATAL_FAILURE(Tap("LeagueScreenV4.playBtn"));
  ASSERT_TRUE(RunUntil([] { return NetworkGame::Instance().IsSearching(); }));
  mate->Call<TRpcMethod::group_invite>({.player = FriendList::PlayerId()});
  server::GroupAcceptInvite(
      {.groupId = *mate->group.id});  // on a slow line he was asked before his search began
  // Joining the group has to end the search. That no race server was joined, as checked below,
  // tells this from a search that ended by finding a race.
  EXPECT_TRUE(RunUntil([] { return !NetworkGame::Instance().IsSearching(); }));
  EXPECT_TRUE(party.PlayerInTeam(mate->id));
  EXPECT_FALSE(UNetwork::IsClient());
}

// A client that says whatever the test wants.
class Impostor {
 public:
  explicit Impostor(int port)
      : _host(UdpHost::Connect("127.0.0.1", port, UNetwork::Instance().connectionConfig)) {}

  // Writes the length of the body, then the packet's id, each in two bytes, then the body. The
  // length does not count this header: a body of 5 bytes makes a message of 9. The body has to be
  // serialized first, because its length goes in front.
  template <class Record>
  void Send(const Record& record) {
    MessageWriter body, message;
    const UPacket& packet = UNetworkPacket::CallThrift(record);
    packet.Serialize(body);
    message.WriteUInt16(static_cast<uint16_t>(body.Position()));
    message.WriteUInt16(packet.PacketID());
    message.WriteBytes(body.Bytes());
    _host->Send(1, 0, message.Bytes());
  }

  // Gives the latest packet of this type, or nothing if none has come. The packet is kept, so
  // asking again gives the same one, even after the connection has closed.
  template <class Record>
  std::optional<Record> Received() {
    Poll();
    UPacketThrift<Record>& packet = UNetworkPacket::CallThrift<Record>();
    const auto found = _bodies.find(packet.PacketID());
    if (found == _bodies.end()) return {};
    MessageReader reader(found->second);
    packet.Deserialize(reader);
    return packet.data;
  }

  // Polls first, as the flag changes only when events are taken from the host.
  bool IsConnected() { return Poll(), _isConnected; }

 private:
  // Empties the queue, so the flag follows the last event: a disconnection behind some data leaves
  // it false, but the data is still stored.
  void Poll() {
    while (const std::optional<UdpHost::Event> event = _host->Poll()) {
      _isConnected = event->kind != UdpHost::Event::Kind::Disconnected;
      if (event->kind != UdpHost::Event::Kind::Data) continue;
      // Skips the two bytes of the length and reads the packet's id, under which the body without
      // its header replaces any earlier one.
      MessageReader header(std::span(event->data).subspan(2));
      _bodies[header.ReadUInt16()].assign(event->data.begin() + NetworkManager::headerSize,
                                          event->data.end());
    }
  }

  std::unique_ptr<UdpHost> _host;
  std::map<uint16_t, std::vector<uint8_t>> _bodies;  // the latest of each type
  bool _isConnected = false;
};

TEST_F(OnlineGame, TheRaceServerAdmitsOnlyAPlayersOwnReservationKeyAndIdAndEndsWellOnRequest) {
  RaceAssignment assignment{std::string(RaceListAsset::multiplayerRaceCodeName), "secret"};
  // Bob has a reservation of his own, so that one case below can pair Ann's ticket with the id of
  // another expected player.
  for (const std::string name : {"ann", "bob"})
    assignment.reservations.push_back({.playerSessionId = name + "'s ticket",
                                       .playerId = name,
                                       .name = name,
                                       .car = Profile::defaultCarBaseId});
  // With port 0 the system picks a free one, which the server then reports. The wait below is for
  // the line break, so that half a line is not read.
  GameProcess server({"--race-server", "--port", "0", "--route", route}, assignment.Write());
  ASSERT_TRUE(RunUntil([&] { return server.Output().ends_with("\n") || server.Status(); }));
  const int port = RaceServerReport::Read(server.Output()).value().readyOnPort;
  StretchNetworkTimeouts(speed);

  struct Case {
    const char *ticket, *remoteId;
    int keyError, leagueIndex;
    bool isAdmitted;
  };
  // Each refused case differs from the last one in a single point: the ticket twice, then the key,
  // the id and the league index. The correct one comes at the end, which also shows that the
  // failed attempts have not used up Ann's reservation.
  for (const Case& attempt :
       {Case{"a guess", "ann", 0, 0, false}, Case{"", "ann", 0, 0, false},
        Case{"ann's ticket", "ann", 1, 0, false}, Case{"ann's ticket", "bob", 0, 0, false},
        Case{"ann's ticket", "ann", 0, 999, false}, Case{"ann's ticket", "ann", 0, 0, true}}) {
    SCOPED_TRACE(Format("{0} as {1}, {2}, {3}", attempt.ticket, attempt.remoteId, attempt.keyError,
                        attempt.leagueIndex));
    Impostor client(port);
    ASSERT_TRUE(RunUntil([&] { return client.IsConnected(); }));
    client.Send(schema::UPacketAcceptConnection{.gameLiftId = attempt.ticket});
    client.Send(schema::UPacketLoadingComplete{});
    // A server that dislikes the ticket may hang up without asking for anything, so a lost
    // connection ends the wait as well.
    ASSERT_TRUE(
        RunUntil([&] { return client.Received<schema::UPacketRequestAuth>() || !client.IsConnected(); }));
    // XOR with 0 returns the key as it was asked for, and XOR with 1 flips its lowest bit: 6
    // becomes 7.
    if (const auto request = client.Received<schema::UPacketRequestAuth>())
      client.Send(schema::UPacketResponseAuth{.key = request->key ^ attempt.keyError,
                                              .remoteId = attempt.remoteId,
                                              .leagueIndex = attempt.leagueIndex});
    ASSERT_TRUE(
        RunUntil([&] { return client.Received<schema::UPacketAuthSuccess>() || !client.IsConnected(); }));
    EXPECT_EQ(client.IsConnected(), attempt.isAdmitted);
    EXPECT_EQ(client.Received<schema::UPacketAuthSuccess>().has_value(), attempt.isAdmitted);
  }

  // Unlike SIGKILL, this signal can be handled, and the server must then end by itself with status
  // 0.
  server.Signal(SIGTERM);
  ASSERT_TRUE(RunUntil([&] { return server.Status().has_value(); }));
  EXPECT_EQ(server.Status(), 0);
}

TEST_F(OnlineGame, AGameLeavesARaceServerOfAnotherVersionAndTellsThePlayer) {
  ASSERT_NO_FATAL_FAILURE(StartGame());
  // The test plays the race server itself, inside this process. No other process has to keep pace,
  // so FramesUntil does for the wait.
  const auto server = UdpHost::Listen(0, UNetwork::Instance().connectionConfig);
  const auto send = [&](uint16_t type, const MessageWriter& body) {
    MessageWriter message;
    message.WriteUInt16(static_cast<uint16_t>(body.Position()));
    message.WriteUInt16(type);
    message.WriteBytes(body.Bytes());
    server->Send(1, 0, message.Bytes());
  };
  Upward<RaceServers>::Get().JoinToServer("127.0.0.1", server->Port(), "ticket", "ann");
  int requests = 0;
  // The condition also serves the connection: each message from the game is counted and answered
  // with a scene and then a version other than the 1.240 that the party tests use.
  ASSERT_TRUE(FramesUntil([&] {
    while (const std::optional<UdpHost::Event> event = server->Poll()) {
      if (event->kind != UdpHost::Event::Kind::Data) continue;
      ++requests;
      MessageWriter scene, version;
      scene.WriteString("NY_BIG");
      send(NetworkManager::MessageType::scene, scene);
      const UPacket& answer = UNetworkPacket::CallThrift(schema::UPacketServerVersion{.version = "1.241"});
      answer.Serialize(version);
      send(answer.PacketID(), version);
    }
    return NetworkReconnectWindow::IsActive();
  }));
  EXPECT_EQ(requests, 1);  // it has not presented its reservation
  EXPECT_FALSE(UNetwork::IsClient());
}

TEST_F(OnlineGame, AGameTriesARaceServerThreeTimesAndCanJoinAnotherAfterwards) {
  ASSERT_NO_FATAL_FAILURE(StartGame());
  // Listens but is never polled, so no message gets an answer.
  const auto deafServer = UdpHost::Listen(0, UNetwork::Instance().connectionConfig);
  Upward<RaceServers>::Get().JoinToServer("127.0.0.1", deafServer->Port(), "ticket", "ann");
  ASSERT_TRUE(FramesUntil([] { return MessageBox::IsActive(); }));
  // Two retries after the first attempt make three in all.
  EXPECT_EQ(log.Count("Try reconnect"), 2);
  EXPECT_FALSE(UNetwork::IsClient());
  // A failed join must leave nothing behind that blocks the next. The check follows without a
  // frame in between, so the game has to count as a client as soon as the call returns.
  Upward<RaceServers>::Get().JoinToServer("127.0.0.1", deafServer->Port(), "ticket", "ann");
  EXPECT_TRUE(UNetwork::IsClient());
}

}  // namespace
}  // namespace zr
