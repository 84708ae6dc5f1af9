/*
 * Checks online league races from outside: test players call the game server, and a shell script
 * takes the place of the race server. Host writes that script, starts the game server with it and
 * joins the first player. From then on the two sides talk through files in the test's folder: the
 * script puts down the assignment that it was given and the ids of lost players, and passes on to
 * the game server each line that Say appends. A test therefore runs in the order of a real race:
 * search, wait for the assignment, answer with its secret, and wait for the push or the booking
 * that follows. As ticks and processes run beside the test, it polls for nearly all of this.
 */
#include <sys/socket.h>
#include <unistd.h>

#include <fstream>
#include <thread>

#include "gameserver/tests/device.h"
#include "gameserver/tests/server_test.h"
#include "schema/types/friends_calls.h"
#include "schema/types/groups.h"
#include "schema/types/groups_calls.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/mail.h"
#include "schema/types/matchmaking.h"
#include "schema/types/tasks.h"
#include "server/rules/race_assignment.h"
#include "testing/server_process.h"

namespace zr {
namespace {

// The race server is a script that keeps its assignment and the ids of lost players, and says what the test has written down for it.
class Matchmaking : public ServerTest {
 protected:
  using Method = schema::TRpcMethod;
  using RaceType = schema::TStartLeagueRaceType;

  // The script's folder is a member of this class and would be removed before the members of the
  // base class, with the server still able to start races from it.
  ~Matchmaking() override {  // The server ends before its script goes.
    player = nullptr;
    server = nullptr;
  }

  // With one race server by default, a second match can't open while the first exists, and many
  // tests use this to see whether a place was freed. A search time of zero closes a match on the
  // next tick, with whoever is in it. Ten minutes leave a full match as the only way to a start.
  void Host(std::chrono::seconds searchTime, std::string_view script = standIn, int mostRaceServers = 1,
            std::chrono::milliseconds tickInterval = std::chrono::milliseconds(10),
            const std::string& contentFolder = GameServer::Settings().contentFolder) {
    // The script changes to the test's folder first, since its file names are relative and the
    // helpers look for them there.
    scripts.Write("race", Format("#!/bin/bash\ncd {0}\n{1}", folder.Path().string(), script));
    // The game server spawns the path directly, without a shell, so the file needs the right to be
    // executed as well as its first line.
    std::filesystem::permissions(scripts.Path() / "race", std::filesystem::perms::owner_all);
    Start({.contentFolder = contentFolder,
           .tickInterval = tickInterval,
           .raceHosting = {.mostRaceServers = mostRaceServers,
                           .program = scripts.Path() / "race",
                           .publicAddress = "203.0.113.5",  // which players on this machine don't get
                           .searchTime = searchTime}});
    player = Join();
  }

  // The slot picks the track, and two searches meet in one match only if their tracks are equal.
  // Of the version, the first two numbers have to match those of the race servers.
  static schema::TStartLeagueRaceResponse Search(TestPlayer& who, const char* slot = "1",
                                                 const char* version = "1.240") {
    return who.Do<Method::start_league_race>(
        {.priority = schema::TStartLeaguePriority::online, .raceMap = slot, .gameServerVersion = version});
  }

  // Gives up after 6000 tries of 10 ms, about a minute. A failed ASSERT leaves only this function,
  // so the caller goes on with whatever it has by then.
  static void WaitUntil(const std::function<bool()>& condition) {
    for (int tries = 0; !condition(); ++tries) {
      ASSERT_LT(tries, 6000);
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
  }

  // The file stays after it is read. A test that waits for a second race server has to remove it
  // first, or it gets the old secret and the old player ids.
  RaceAssignment Assignment() {
    WaitUntil([&] { return std::filesystem::exists(folder.Path() / "assignment"); });
    std::string line;
    std::getline(std::ifstream(folder.Path() / "assignment"), line);
    return RaceAssignment::Read(line);
  }

  // Appends, so the reports of earlier races stay in the file and are repeated to each later race
  // server's reader. They do no harm there, because their secret is that of another race. The line
  // break matters: the game server takes in whole lines only.
  void Say(const RaceServerReport& report) {
    std::ofstream(folder.Path() / "reports", std::ios::app) << report.Write() << std::endl;
  }

  // Pushes hands over what has come and forgets it, so a later call waits for a new result. After
  // a timeout, at() throws instead of reading from an empty list.
  static schema::TStartRaceSearchResponse SearchResult(TestPlayer& who) {
    std::vector<schema::TStartRaceSearchResponse> results;
    WaitUntil([&] { return !(results = who.Pushes<schema::TEventType::race_search_result>()).empty(); });
    return results.at(0);
  }

  // The player opens the group and is its leader, so he is the one who starts the search. Both
  // have to be ready, or the party's search would end at once.
  void FormPartyWith(TestPlayer& mate) {
    player->Do<Method::add_to_friends>({.targetProfileId = mate.id});
    mate.Do<Method::confirm_friend_request>({.initiatorProfileId = player->id});
    player->Do<Method::group_create>({.gameServerVersion = "1.240"});
    mate.Do<Method::group_request>({.player = player->id, .gameServerVersion = "1.240"});
    player->Do<Method::group_accept_request>({.player = mate.id});
    for (TestPlayer* each : {&*player, &mate}) BeReady(*each);
  }

  static void BeReady(TestPlayer& who, bool isReady = true) {
    using enum schema::TGroupPlayerReadyState;
    who.Do<Method::group_set_ready>(
        {.gameServerVersion = "1.240", .state = isReady ? league_screen_ready : league_screen});
  }

  const TemporaryFolder scripts = TemporaryFolder::ForScripts();
  // The explicit <&0 is needed because a background command in a script otherwise reads from
  // /dev/null, and "lost" would stay empty. The rename lets the assignment appear only when it is
  // complete. tail begins at the first line, so a report written before it runs isn't missed, and
  // it ends with the process that has started the script.
  static constexpr std::string_view standIn =
      "read -r line; cat <&0 >lost & touch reports; echo \"$line\" >next; mv next assignment\n"
      "exec tail --pid=$PPID -s 0.01 -n +1 -f reports\n";
};

TEST_F(Matchmaking, AFullMatchStartsAtOnceWithItsPartyInOneTeam) {
  Host(std::chrono::minutes(10));
  std::vector<std::unique_ptr<TestPlayer>> others;
  for (int i = 0; i < 7; ++i) others.push_back(Join());
  TestPlayer& mate = *others.back();
  FormPartyWith(mate);

  Search(*others[0]);
  player->Do<Method::start_matching>({.raceMap = "1", .gameServerVersion = "1.240"});
  // The first search took team 1 and the party team 2, which leaves 3 and 2 places. Each of these
  // five goes to the team with more places, or to team 1 when they are equal: 1, 1, 2, 1, 2. That
  // fills both teams with four.
  for (int i = 1; i < 6; ++i) Search(*others[i]);
  const RaceAssignment assignment = Assignment();
  EXPECT_EQ(std::ranges::count(assignment.reservations, 1, &RaceAssignment::Reservation::team), 4);
  EXPECT_EQ(assignment.reservations.size(), 8u);

  Say({.secret = assignment.secret, .readyOnPort = 4321});
  const schema::TStartRaceSearchResponse own = SearchResult(*player), mates = SearchResult(mate);
  // The player has come over the loopback address, which counts as local, so he is given that one
  // and not the public address.
  EXPECT_EQ(*own.url, "http://127.0.0.1:4321");
  EXPECT_EQ(*own.team, *mates.team);
  // Seats keep the order of the searches: the single player has 0, the leader 1 and his mate 2.
  EXPECT_EQ(*own.playerSessionId, assignment.reservations[1].playerSessionId);
  EXPECT_NE(*own.playerSessionId, *mates.playerSessionId);
}

TEST_F(Matchmaking, APartySearchesOnlyWithAllItsMembers) {
  Host(std::chrono::minutes(10));
  auto mate = Join();
  FormPartyWith(*mate);
  for (int search = 0; search < 2; ++search) {  // the second begins while he is away
    player->Do<Method::start_matching>({.raceMap = "1", .gameServerVersion = "1.240"});
    // The broken connection ends the search for the whole ticket, and the player who is left is
    // told. In the second round there is nothing left to reset.
    mate.reset();
    EXPECT_EQ(SearchResult(*player).searchResult, schema::TRaceSearchResult::failed);
  }
  // The seats went while the match was still gathering, so no race server was ever started for it.
  EXPECT_FALSE(std::filesystem::exists(folder.Path() / "assignment"));
}

// The leader's game may not have heard of it, so it goes on to search.
TEST_F(Matchmaking, APartysSearchEndsOnceSomebodyIsNotReadyAndEachTimeAllHaveToSayThatTheyAre) {
  Host(std::chrono::minutes(10));
  auto mate = Join(), guest = Join();
  FormPartyWith(*mate);
  const auto search = [&] {
    // True when the search goes on: a party that isn't ready is told of the failure within the
    // same call.
    player->Do<Method::start_matching>({.raceMap = "1", .gameServerVersion = "1.240"});
    return player->Pushes<schema::TEventType::race_search_result>().empty();
  };
  // Exactly one push each: nobody is left out, and nobody is told twice.
  const auto hasEnded = [&] {
    return mate->Pushes<schema::TEventType::race_search_result>().size() == 1 &&
           player->Pushes<schema::TEventType::race_search_result>().size() == 1;
  };
  EXPECT_TRUE(search());
  BeReady(*mate, false);
  EXPECT_TRUE(hasEnded());
  // The search that ended has also taken back the leader's readiness, so he can't go on alone.
  // When only the mate is ready again, it fails once more.
  EXPECT_FALSE(search());
  BeReady(*mate);
  EXPECT_FALSE(*mate->Pushes<schema::TEventType::group_changed>().back().players->front()->ready);
  EXPECT_FALSE(search());
  BeReady(*player, false);
  BeReady(*player);
  EXPECT_TRUE(search());
  // Throws away what the failed searches have pushed to the mate, since hasEnded wants exactly one
  // result.
  mate->Pushes<schema::TEventType::race_search_result>();
  player->Do<Method::add_to_friends>({.targetProfileId = guest->id});
  guest->Do<Method::confirm_friend_request>({.initiatorProfileId = player->id});
  guest->Do<Method::group_request>({.player = player->id, .gameServerVersion = "1.240"});
  // The guest has not said that he is ready, so his coming ends the search that is under way.
  player->Do<Method::group_accept_request>({.player = guest->id});
  EXPECT_TRUE(hasEnded());
}

TEST_F(Matchmaking, FriendsDoNotWaitForOneWhoHasChangedHisMindButForOneWhoseLineBreaks) {
  Host({});
  auto mate = Join();
  FormPartyWith(*mate);
  player->Do<Method::start_matching>({.raceMap = "1", .gameServerVersion = "1.240"});
  const RaceAssignment assignment = Assignment();
  Say({.secret = assignment.secret, .readyOnPort = 4321});
  const auto found = SearchResult(*mate);
  // The same account on a new connection. Its race still waits for it, so the next group update
  // repeats the result word for word, with the same reservation.
  mate = Join(mate.get());
  mate->Do<Method::group_send_update>();
  EXPECT_EQ(schema::ToText(SearchResult(*mate)), schema::ToText(found));

  BeReady(*mate);
  BeReady(*mate, false);
  const std::string& id = assignment.reservations.at(1).playerId;
  // The race server hears of the mate twice: when his line broke, and when he took back his
  // readiness. The ids hold no zero byte, so reading up to one gives the whole file.
  WaitUntil([&] {
    std::string lost;
    std::getline(std::ifstream(folder.Path() / "lost"), lost, '\0');
    return lost == id + "\n" + id + "\n";
  });
  // He has declined, so the race no longer counts as waiting for him, though it still runs.
  mate->Do<Method::group_send_update>();
  EXPECT_TRUE(mate->Pushes<schema::TEventType::race_search_result>().empty());
}

TEST_F(Matchmaking, RacesAreOfflineOnlyAboveTheCapAndAStoppedSearchFreesItsServer) {
  const schema::TStartLeagueRaceRequest offline{.priority = schema::TStartLeaguePriority::offline};
  // Before Host the server runs with its default settings, which allow no race servers.
  EXPECT_FALSE(player->Do<Method::online_races_enabled>().onlineRacesEnabled);
  EXPECT_EQ(Search(*player).raceType, RaceType::offline);

  Host(std::chrono::minutes(10));
  const auto other = Join();
  player->Refused<Method::start_league_race>({.raceMap = "1", .gameServerVersion = "1.239"}, "failed");
  player->Refused<Method::start_league_race>(offline, "offline_not_available");
  const schema::TStartLeagueRaceResponse search = Search(*player);
  EXPECT_EQ(search.raceType, RaceType::online);
  // The refusal undoes the whole call, including the end of his search. His match therefore still
  // holds the only race server, which is why the other player may race offline in the next line.
  player->Refused<Method::start_league_race>(offline,
                                             "offline_not_available");  // nor while it takes the last one
  other->Do<Method::start_league_race>(offline);
  other->Do<Method::stop_race_search>({.ticketId = search.ticketId});  // not its own
  // Slot 2 asks for another track, so the other player can't join the gathering match, and with 1
  // of 1 race servers taken he can't open one. That he stays offline also shows that stopping a
  // search with a foreign ticket did nothing.
  EXPECT_EQ(Search(*other, "2").raceType, RaceType::offline);
  player->Do<Method::stop_race_search>({.ticketId = search.ticketId});
  EXPECT_EQ(Search(*other, "2").raceType, RaceType::online);
}

TEST_F(Matchmaking, WhoeverDoesNotComeToHisRaceIsSentThereAgain) {
  const schema::TStartLeagueRaceRequest offline{.priority = schema::TStartLeaguePriority::offline};
  for (const int raceServers : {1, 3}) {  // also when his own race takes the last one
    Host({}, standIn, raceServers);
    // Both rounds share one folder, so the first round's assignment has to go before the second
    // search.
    std::filesystem::remove(folder.Path() / "assignment");
    const auto ticket = Search(*player).ticketId;
    const RaceAssignment assignment = Assignment();
    Say({.secret = assignment.secret, .readyOnPort = 4321});
    const auto found = SearchResult(*player);
    player->Refused<Method::start_league_race>(offline, "offline_not_available");
    // Another track doesn't lead back to the waiting race, and an account to whose race nobody has
    // come gets no further race server. Offline is refused too, or he could leave race after race
    // running.
    player->Refused<Method::start_league_race>({.raceMap = "2", .gameServerVersion = "1.240"},
                                               "offline_not_available");
    EXPECT_EQ(*Search(*player).ticketId, *ticket);
    EXPECT_EQ(schema::ToText(SearchResult(*player)), schema::ToText(found));
    Say({.secret = assignment.secret, .arrived = assignment.reservations.at(0).playerId});
    // Once he has arrived, he isn't sent there again. With one race server the search then ends in
    // an offline race, and with three it opens a new match with a ticket of its own.
    WaitUntil([&] { return *Search(*player).ticketId != *ticket; });
  }
}

TEST_F(Matchmaking, WhoeverCancelsJustAsHisRaceIsFoundCanSearchAnotherAtOnce) {
  Host({});
  const auto ticket = Search(*player).ticketId;
  Say({.secret = Assignment().secret, .readyOnPort = 4321});
  SearchResult(*player);
  // The match is already racing, where an ordinary end of search leaves the seat alone. StopSearch
  // removes it nevertheless, because he hasn't arrived, and the empty match gives back its place.
  player->Do<Method::stop_race_search>({.ticketId = ticket});
  EXPECT_EQ(Search(*player, "2").raceType, RaceType::online);  // on the only race server
}

TEST_F(Matchmaking, TheRaceServerHearsWhoseGameIsLostFromItsStartOn) {
  // Two seconds let all three join the same match before it closes. Their reservations follow the
  // order of the searches: 0, 1 and 2.
  Host(std::chrono::seconds(2));
  auto early = Join(), late = Join();
  for (TestPlayer* each : {&*player, &*early, &*late}) Search(*each);
  const RaceAssignment assignment = Assignment();
  const auto isLost = [&](size_t count) {
    std::string expected, lost;
    for (size_t i = 1; i <= count; ++i) expected += assignment.reservations.at(i).playerId + "\n";
    std::getline(std::ifstream(folder.Path() / "lost"), lost, '\0');
    return lost == expected;
  };
  // Lost while the race server is starting, he gives up his seat. The one who is lost after the
  // result was pushed keeps his, since his race may still count. The race server is told of both.
  early.reset();
  WaitUntil([&] { return isLost(1); });
  Say({.secret = assignment.secret, .readyOnPort = 4321});
  SearchResult(*player);
  late.reset();
  WaitUntil([&] { return isLost(2); });
}

TEST_F(Matchmaking, AResultIsBookedOnceAndOnlyWithTheSecret) {
  Host({});
  PassDays(3);  // until a new player's tasks ask for perfect drifts too
  const auto other = Join();
  Search(*player);
  const RaceAssignment assignment = Assignment();
  const std::string& id = assignment.reservations.at(0).playerId;
  Say({.secret = assignment.secret, .readyOnPort = 4321});
  const std::string raceId = SearchResult(*player).gameSessionId;
  // The game can't report the result of an online race itself; only the race server's report books
  // it.
  player->Refused<Method::offline_end_race>({.raceId = raceId, .positionInTeam = 1}, "failed");
  WaitUntil([&] { return !server->EndRaces(); });

  const RaceServerReport third{
      .secret = assignment.secret,
      .result = {{.playerId = id, .position = 3, .tasks = {.performPerfectDrifts = 2}}}};
  const RaceServerReport forged{.secret = "a guess", .result = {{.playerId = id, .position = 1}}};
  // The forged first place comes before the real result: if it were booked, the seat would be used
  // up and the trophies would be those of position 1. The real one is sent twice to show that the
  // second is dropped.
  std::ofstream(folder.Path() / "reports", std::ios::app)
      << forged.Write() + "\n" + third.Write() + "\n" + third.Write() + "\n"
      << std::flush;
  WaitUntil([&] { return player->Do<Method::league_status>().trophies > 0; });
  const auto row = FindRecord(prefabs.leagueTrophyRewardSoloSettings,
                              &schema::TLeagueTrophyRewardSettings::positionInRace, 3);
  EXPECT_EQ(*player->Do<Method::league_status>().trophies, *row->trophyReward);
  player->Sync();
  const auto task =
      FindRecord(player->half.newUserTasksState->dailyTasksProgress[4], &schema::TDailyTaskProgress::type,
                 schema::TDailyTaskType::perform_perfect_drifts);
  // Two drifts and not four, so the repeated report has not counted for the tasks either.
  EXPECT_EQ(*task->value, 2);
  // The other player is still online but has no seat in a match, so he doesn't keep the race
  // servers in use.
  player.reset();
  WaitUntil([&] { return server->EndRaces(); });
  EXPECT_EQ(Search(*other).raceType, RaceType::offline);
}

TEST_F(Matchmaking, AnAccountThatIsGoneOrDamagedHoldsUpNobodysRace) {
  Host(std::chrono::seconds(2));
  const auto erased = Join(), missing = Join(), damaged = Join();
  Search(*erased, "2");
  // Erasing the account has to end its search as well, or its match for slot 2 would keep the only
  // race server from the next player.
  erased->Do<Method::forget_me>();
  EXPECT_EQ(Search(*missing).raceType, RaceType::online);  // on the only race server
  Database accounts(folder.Path() / "accounts.sqlite");
  // Deleted behind the server's back, so the seat stays until the match closes. Only then is the
  // account found missing and its seat dropped, which leaves two of three.
  accounts.Run("DELETE FROM accounts WHERE id = ?", AccountId(missing->id));
  Search(*damaged);
  Search(*player);
  const RaceAssignment assignment = Assignment();
  EXPECT_EQ(assignment.reservations.size(), 2u);

  // Makes each mail to the damaged account fail, and with it the call that books his result.
  accounts.Run(
      Format("CREATE TRIGGER damage BEFORE INSERT ON mail BEGIN SELECT RAISE(ABORT, 'damaged') "
             "FROM accounts WHERE id = NEW.account AND CAST(tag AS TEXT) = '{0}'; END",
             damaged->tag));
  Say({.secret = assignment.secret, .readyOnPort = 4321});
  SearchResult(*player);
  // The damaged account has searched first, so its result comes first. Its booking fails and is
  // forgotten, and a later call books the player's. Were it kept, every tick would fail at the
  // same place.
  for (const RaceAssignment::Reservation& each : assignment.reservations)
    Say({.secret = assignment.secret, .result = {{.playerId = each.playerId, .position = 1}}});
  WaitUntil([&] { return !player->Pushes<schema::TEventType::mail_new>().empty(); });
  EXPECT_GE(log.Take("damaged"), 1);
  damaged->Sync();
  EXPECT_EQ(*damaged->half.totalCompletedRaces, 0);
}

// Ticks are a second apart here, so the result normally still lies unread in the socket when the
// server is told to end. It has to be taken in and booked on the way out.
TEST_F(Matchmaking, AResultThatComesJustBeforeTheServerEndsIsBooked) {
  Host({},
       "read -r line; echo \"$line\" >next; mv next assignment; until [ -s reports ]; do sleep 0.01; done\n"
       "cat reports; until [ -s result ]; do sleep 0.01; done; cat result; touch told; exec sleep infinity\n",
       1, std::chrono::seconds(1));
  Search(*player);
  const RaceAssignment assignment = Assignment();
  Say({.secret = assignment.secret, .readyOnPort = 4321});
  SearchResult(*player);
  const std::string& id = assignment.reservations.at(0).playerId;
  // The closing line break is needed, as an unfinished line would wait for its rest and never be
  // booked.
  folder.Write(
      "result",
      RaceServerReport{.secret = assignment.secret, .result = {{.playerId = id, .position = 1}}}.Write() +
          "\n");
  WaitUntil([&] { return std::filesystem::exists(folder.Path() / "told"); });
  Start();
  player = Join(player.get());
  EXPECT_GT(*player->Do<Method::league_status>().trophies, 0);
}

// Two race servers are allowed because the first player's race goes on while the second is tried.
TEST_F(Matchmaking, OnceARaceServerIsRefusedForItsVersionWhoeverIsAloneRacesOffline) {
  Host({}, standIn, 2);
  const auto searchOn = [&](TestPlayer& who, const std::string& version) {
    std::filesystem::remove(folder.Path() / "assignment");
    Search(who);
    Say({.secret = Assignment().secret, .readyOnPort = 4321, .version = version});
    return *SearchResult(who).searchResult;
  };
  const auto other = Join();
  EXPECT_EQ(searchOn(*player, std::string(Application::version) + ".1"),  // on the same roads
            schema::TRaceSearchResult::completed);
  EXPECT_EQ(searchOn(*other, "1.20.0"), schema::TRaceSearchResult::failed);
  EXPECT_GE(log.Take("has version 1.20.0") + log.Take("did not start"), 2);
  // A single failed start would not be enough to send him offline. The foreign version is, because
  // it ends online races until the game server starts anew.
  EXPECT_EQ(Search(*other).raceType, RaceType::offline);
}

TEST_F(Matchmaking, WhileRaceServersFailWhoeverIsAloneRacesOfflineUntilAPartysRaceStarts) {
  // Until the file "repaired" exists, the script ends before it has read its assignment, as a
  // broken program would.
  Host({}, Format("[ -e repaired ] || exit 1\n{0}", standIn), 2);
  for (int search = 0; search < 2; ++search) {  // one failure may be bad luck
    EXPECT_EQ(Search(*player).raceType, RaceType::online);
    EXPECT_EQ(SearchResult(*player).searchResult, schema::TRaceSearchResult::failed);
  }
  EXPECT_GE(log.Take("did not start"), 2);
  // Two failures within ten minutes are enough for whoever searches alone. The party below isn't
  // held back by them, and its started race sets the count to zero, so the other player gets an
  // online race again.
  EXPECT_EQ(Search(*player).raceType, RaceType::offline);

  folder.Write("repaired", "");
  const auto mate = Join(), other = Join();
  FormPartyWith(*mate);
  player->Do<Method::start_matching>({.raceMap = "1", .gameServerVersion = "1.240"});
  Say({.secret = Assignment().secret, .readyOnPort = 4321});
  EXPECT_EQ(SearchResult(*mate).searchResult, schema::TRaceSearchResult::completed);
  EXPECT_EQ(Search(*other).raceType, RaceType::online);
}

TEST_F(Matchmaking, ARaceServerThatHangsCountsAsFailedOnceItsPlayersHaveGivenUp) {
  // With a patience of 0 in place of 15 seconds, a search is late at once. Host starts the server
  // anew and therefore needs the changed content's folder.
  StartChanged("start.json", "BeforeOfflineRaceSeconds\": 15", "BeforeOfflineRaceSeconds\": 0");
  Host({}, "touch assignment; exec sleep infinity\n", 2, std::chrono::milliseconds(10), content.Path());
  for (int search = 0; search < 2; ++search) {
    EXPECT_EQ(Search(*player).raceType, RaceType::online);
    // Removing the file succeeds only once the script has made it, so the match is known to be
    // starting, and the next round waits for its own race server.
    WaitUntil([&] { return std::filesystem::remove(folder.Path() / "assignment"); });
    // He is alone in a match that is starting and late, so giving up counts as a failed start,
    // without the 30 seconds that a start may take.
    player->Do<Method::start_league_race>({.priority = schema::TStartLeaguePriority::offline});
  }
  EXPECT_EQ(log.Take("did not start"), 2);
  EXPECT_EQ(Search(*player).raceType, RaceType::offline);
}

TEST(RaceHosting, WithAllInterfacesWhoeverComesByIPv4RacesOnlineAndByIPv6Offline) {
  // Only tries whether the system can make such a socket at all.
  const int socket = ::socket(AF_INET6, SOCK_STREAM, 0);
  if (socket < 0) GTEST_SKIP() << "this system has no IPv6";
  close(socket);
  const TemporaryFolder folder = TemporaryFolder::ForScripts();
  const std::filesystem::path program = folder.Path() / "race", arguments = folder.Path() / "arguments";
  folder.Write("race", Format("#!/bin/sh\necho \"$*\" >{0}.new; mv {0}.new {0}\n", arguments.string()));
  std::filesystem::permissions(program, std::filesystem::perms::owner_all);
  const ServerProcess process(
      folder.Path() / "accounts", 0,
      {"--listen", "::", "--race-servers", "2", "--search-time", "0", "--race-program", program});
  const auto search = [](ClientDevice& player) {
    return *player
                .Call<schema::TRpcMethod::start_league_race>(
                    {.priority = schema::TStartLeaguePriority::online,
                     .raceMap = "1",
                     .gameServerVersion = "1.240"})
                .raceType;
  };
  // The second device reaches the same machine, but by a host in brackets. That alone marks it as
  // an IPv6 player, to whom no race server's address can be given.
  ClientDevice byIPv4(process.port), byIPv6(process.port, {}, "[::ffff:127.0.0.1]");
  EXPECT_EQ(search(byIPv4), schema::TStartLeagueRaceType::online);
  EXPECT_EQ(search(byIPv6), schema::TStartLeagueRaceType::offline);
  EXPECT_TRUE(Until([] {}, [&] { return std::filesystem::exists(arguments); }));
  std::string line;
  std::getline(std::ifstream(arguments), line);
  // The game server listens on all interfaces of both kinds, while its race servers get the IPv4
  // form of that address.
  EXPECT_TRUE(line.ends_with("--listen 0.0.0.0")) << line;
}

// It reaches the whole group to which the game server belongs.
TEST_F(Matchmaking, CtrlCInTheHostsTerminalDoesNotReachTheRaces) {
  Host({}, "echo $$ >process; mv process assignment; exec sleep infinity\n");
  Search(*player);
  WaitUntil([&] { return std::filesystem::exists(folder.Path() / "assignment"); });
  pid_t process = 0;
  std::ifstream(folder.Path() / "assignment") >> process;
  // exec keeps the process id that the shell has written down. A process whose group has its own
  // id leads that group, so it isn't in the game server's.
  EXPECT_EQ(getpgid(process), process);
}

TEST_F(Matchmaking, PlayersAreToldOfARaceServerThatNeverStartsAndCanSearchAgain) {
  Host({}, "exit 1\n");
  Search(*player);
  EXPECT_EQ(SearchResult(*player).searchResult, schema::TRaceSearchResult::failed);
  // One failure still lets him search online, and the failed match has already given back the only
  // place.
  EXPECT_EQ(Search(*player).raceType, RaceType::online);
  player->Sync();
  EXPECT_EQ(*player->half.totalCompletedRaces, 0);
  EXPECT_GE(log.Take("did not start"), 1);  // The second may have ended, too.
}

}  // namespace
}  // namespace zr
