#include <utility>

#include "foundation/upward/current_race.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/economy.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/campaign.h"
#include "schema/types/campaign_calls.h"
#include "schema/types/cars_calls.h"
#include "schema/types/challenges_calls.h"
#include "schema/types/economy_calls.h"
#include "schema/types/matchmaking.h"
#include "schema/types/progress_calls.h"
#include "server/calls/account_calls.h"
#include "server/calls/car_calls.h"
#include "server/calls/lootbox_calls.h"
#include "server/calls/matchmaking_calls.h"
#include "server/calls/race_calls.h"
#include "server/calls/shop_calls.h"
#include "server/profile/owned_car.h"
#include "server/tests/game_fixture.h"
#include "server/upward/campaign_state.h"
#include "server/upward/race_servers.h"
#include "server/upward/social_login.h"

namespace zr {
namespace {

using schema::TRpcErrorCode;
using schema::TRpcMethod;

class FacadeTest : public GameFixture {};

TEST_F(FacadeTest, CallersLearnOfResultsAndOfTheirOwnErrors) {
  Login();
  std::string calls;
  // Owns the last callback and is destroyed before the answer arrives, so "never " must not turn
  // up in the text.
  auto owner = std::make_unique<Living>();
  // The text is captured by value because the parameter is gone by the time the callback runs;
  // calls is shared by reference and outlives the request.
  auto note = [&](const char* what) { return [&calls, what] { calls += what; }; };
  server::LevelUpCar({.carId = schema::CarBaseId::Slugward_V02})
      .OnResult(&Player(),
                [&](const schema::TCarLevelUpResponse&) {
                  calls += "result ";
                  // An exception from the caller's own result callback becomes the error of the
                  // call: OnError runs after OnResult, and OnComplete still comes last.
                  throw std::runtime_error("of the caller");
                })
      .OnError(note("error "))
      .OnComplete(note("end "))
      .OnResult(owner.get(), note("never "));
  auto request = Next();
  owner = nullptr;
  EXPECT_EQ(schema::Decode<schema::TCarLevelUpRequest>(request.frame.body).carId,
            schema::CarBaseId::Slugward_V02);
  // Names another car than the request did, so finding Finsnap_V01 in the player's list shows that
  // the profile came from this reply.
  request.Answer(schema::TCarLevelUpResponse{.serverProfile = Half({schema::CarBaseId::Finsnap_V01})});
  EXPECT_TRUE(FramesUntil([&] { return calls.ends_with("end "); }));
  EXPECT_EQ(calls, "result error end ");
  EXPECT_EQ(Player().CarList().front()->id, "Finsnap_V01");  // applied before the caller was told
  EXPECT_EQ(log.TakeAll().back(),
            R"(Server(issue) "<color=red>level_up_car</color>" call failed: of the caller)");

  NetworkSettings::Instance().network = false;  // only read at the start: calls still go out
}

TEST_F(FacadeTest, ASecondTapSendsNothingWhileThePlayerWaits) {
  Login();
  // Counts results and errors alike, so a tap that was dropped but still reported something would
  // show up in the total.
  int answers = 0;
  const auto tap = [&] {
    server::StarUpCar({.carId = schema::CarBaseId::Slugward_V02}).OnResult([&] { ++answers; }).OnError([&] {
      ++answers;
    });
  };
  tap();
  // Dropped while the first is unanswered. It sends no request and calls neither callback.
  tap();
  Next().Answer(schema::TCarStarUpResponse{.serverProfile = Half({})});
  ASSERT_TRUE(FramesUntil([&] { return answers > 0; }));
  EXPECT_FALSE(Take());

  tap();
  // A refusal ends the wait just as a result does, so the next tap is sent again.
  Next().Refuse(TRpcErrorCode::TECHNICAL_ERROR);
  ASSERT_TRUE(FramesUntil([&] { return answers > 1; }));
  EXPECT_GT(log.Take("star_up_car"), 0);
  tap();
  Next();
  // Four taps, two answers: the second was dropped and the fourth is still waiting for its reply.
  EXPECT_EQ(answers, 2);
}

TEST_F(FacadeTest, RefusedRepliesChangeNothing) {
  Login();
  std::string outcome;
  server::BuyFunds("box", schema::TCashType::Coin)
      .OnResult([&] { outcome = "bought"; })
      .OnError([&](const std::exception& error) { outcome = RefusalOf(error) ? "server" : "refused"; });
  Next().Answer(
      schema::TBuyFundsResponse{.code = schema::TBuyResult::not_enough_funds, .serverProfile = Half({})});
  EXPECT_TRUE(FramesUntil([&] { return !outcome.empty(); }));
  EXPECT_EQ(outcome, "refused");
  EXPECT_EQ(log.TakeAll(), std::vector<std::string>{"Cannot buy item by id: box code: not_enough_funds"});
  // The reply's profile lists no cars. The one from the login is still there, so that profile was
  // not applied.
  EXPECT_EQ(Player().CarList().size(), 1u);

  int fails = 0;
  server::BuyLootbox(
      "box", 2, &Player(), [](auto&&...) {}, [&] { fails++; });
  // No frame has run and no reply was given, so the failure was reported within the call itself.
  EXPECT_EQ(fails, 1);

  std::vector<std::string> tokens;
  // The second call goes out while the first is unanswered, and carries a token of its own. A
  // token kept between calls would make the two equal.
  for (int i = 0; i < 2; i++) {
    server::RestoreTickets();
    tokens.push_back(schema::Decode<schema::TRestoreTicketsRequest>(Next().frame.body).token);
    EXPECT_EQ(tokens.back().size(), 36u);
  }
  EXPECT_NE(tokens[0], tokens[1]);
}

TEST_F(FacadeTest, PartsOfTheServerHalfAreCompletedForTheCaller) {
  Login();
  std::shared_ptr<schema::ServerProfile> whole;
  // The reply holds a level and nothing else. The callback must still get a complete profile:
  // level 9 from the reply, and the one car from the profile that the game already had.
  server::DailyChallengeStartRace({.eventId = "e", .carId = schema::CarBaseId::Slugward_V02})
      .OnResult(
          [&](const schema::TDailyChallengeStartRaceResponse& reply) { whole = reply.partialServerProfile; });
  Next().Answer(
      schema::TDailyChallengeStartRaceResponse{.partialServerProfile = schema::ServerProfile{.level = 9}});
  EXPECT_TRUE(FramesUntil([&] { return whole != nullptr; }));
  EXPECT_EQ(whole->level, 9);
  EXPECT_EQ(whole->cars.size(), 1u);
  EXPECT_EQ(Profile::Server().level, 0);  // the caller applies it
}

TEST_F(FacadeTest, ConcurrentAccessBlocksReconnecting) {
  Login();
  server::GetTime();
  Next().Refuse(TRpcErrorCode::CONCURRENT_ACCESS);
  EXPECT_TRUE(FramesUntil([&] { return Network().DisableReconnect() && !Network().IsClientConnected(); }));
  Player().SaveProfileOnlyLocal();
  // A further call neither goes out nor starts a login, however long it waits here. Only the
  // explicit Connect below lifts the block, and it begins with auth.
  server::GetTime();
  Frames(15);
  EXPECT_FALSE(Take());
  Network().Connect();
  EXPECT_EQ(Next().frame.method, TRpcMethod::auth);
  EXPECT_EQ(log.Take("Concurrent access error"), 1);
  log.Allow("call failed");
}

// A lost connection is asked for again and again before anything is shown.
TEST_F(FacadeTest, LostConnectionsComeBack) {
  Login();
  Profile::Server().accountType = schema::TAccountType::Adult;
  server::GetTime();
  // Closed without an answer, so the time call stays pending and has to be sent again after the
  // next login.
  Next().from->Close();
  EXPECT_TRUE(FramesUntil([&] { return Network().IsDisconnected(); }));
  // Saving to the server is switched off as long as the line is down.
  EXPECT_FALSE(ProfileSaveLoad::savingToServerAllowed);
  Frames(11);
  auto login = Next();
  EXPECT_EQ(login.frame.method, TRpcMethod::auth);
  login.Answer(schema::TAuthResponse{});
  EXPECT_EQ(Next().frame.sequence, 3);  // the unanswered call first, under its old number
  EXPECT_TRUE(FramesUntil([&] { return !Network().IsDisconnected(); }));
}

// On a line that stands still the pings fail first. The server may have raised the level by then.
TEST_F(FacadeTest, AFailedPingLosesNoCall) {
  Login();
  std::string outcome;
  server::LevelUpCar({.carId = schema::CarBaseId::Slugward_V02})
      .OnResult([&] { outcome = "paid once"; })
      .OnError([&](const std::exception& error) { outcome = error.what(); });
  // Kept to check that the call is repeated under the same number, not sent as a new one that
  // could level the car up twice.
  const uint16_t sequence = Next().frame.sequence;
  std::string& address = NetworkSettings::Instance().servers[0].url;  // where the next pings go
  // Points the pings at a port where no server is expected, and keeps the real address for the way
  // back. The open connection to the stub server isn't touched by this.
  const std::string stubAddress = std::exchange(address, "ws://127.0.0.1:1/api");
  Network().OnFocusRegained(60);
  Next().Answer(schema::TTimeResponse{.epochMilli = 1});
  // A second ping may have failed before the line is back, which then breaks again.
  EXPECT_TRUE(FramesUntil([&] {
    if (std::optional<StubServer::Request> request = Take()) {
      if (request->frame.method == TRpcMethod::auth) {
        // From the login on, pings may succeed again. Put back any earlier, the address would let
        // the first ping through, and the connection would not break.
        address = stubAddress;
        request->Answer(schema::TAuthResponse{});
      } else if (request->frame.method == TRpcMethod::level_up_car) {
        EXPECT_EQ(request->frame.sequence, sequence);
        request->Answer(
            schema::TCarLevelUpResponse{.serverProfile = Half({schema::CarBaseId::Slugward_V02})});
      }
    }
    // An error ends the wait too, and its text then appears in the failed comparison below.
    return !outcome.empty();
  }));
  EXPECT_EQ(outcome, "paid once");
}

// "api" can stand elsewhere in the address, too, as in "rapidracing.example".
TEST_F(FacadeTest, PingsFindTheStatusInPlaceOfTheApi) {
  Login();
  // The web server's handler writes the address while the test reads it, so both lock the mutex.
  // These two are declared before the server and therefore outlive it.
  std::mutex mutex;
  std::string asked;
  const WebServer server({}, {.onRequest = [&](const HttpRequest& request) {
                           std::lock_guard lock(mutex);
                           asked = request.url;
                           return HttpResponse{.status = 200};
                         }});
  // The path holds "api" twice, as "rapid" contains it. Replacing the first match would ask for
  // "/rstatusd/api"; only the last part of the path may change, which gives "/rapid/status".
  NetworkSettings::Instance().servers[0].url = Format("ws://127.0.0.1:{0}/rapid/api", server.Port());
  Network().OnFocusRegained(60);
  Next().Answer(schema::TTimeResponse{.epochMilli = 1});
  EXPECT_TRUE(FramesUntil([&] {
    std::lock_guard lock(mutex);
    return !asked.empty();
  }));
  EXPECT_EQ(asked, "/rapid/status");
}

TEST_F(FacadeTest, ComingBackAfterAWhileChecksTheConnection) {
  Login();
  Frames(1);
  // Clears away what the login itself has caused, so that an empty Take below means that no check
  // was made.
  while (Take()) {
  }
  Network().OnFocusChanged(true);  // a new window's first focus: none was lost before
  // Just short of the 60 that start a check further down.
  Network().OnFocusRegained(59);
  Frames(0.5);
  EXPECT_FALSE(Take());
  {
    // A race that is under way for the length of this block. During it, an absence of 60 causes no
    // request, while one of 600 still leads to a new login.
    struct : Living, CurrentRace::Absent {
      bool IsRaceActive() const override { return true; }
    } pausedRace;
    Upward<CurrentRace>::Offer(&pausedRace);
    Network().OnFocusRegained(60);
    Frames(0.5);
    EXPECT_FALSE(Take());
    // Waits until the profile is saved and may be saved again, and discards the requests that this
    // takes, so that the next one seen belongs to the restart.
    EXPECT_TRUE(FramesUntil([&] { return !Take() && Player().Saved() && Player().SavingAllowed(); }));
    Network().OnFocusRegained(600);  // nothing else asks for the connection that a restart needs
    Next().Answer(schema::TAuthResponse{});
    Next().Answer(schema::TTimeResponse{.epochMilli = 1});
    Next();
  }
  Network().OnFocusRegained(60);
  auto alive = Next();
  EXPECT_EQ(alive.frame.method, TRpcMethod::get_time);
  alive.Answer(schema::TTimeResponse{.epochMilli = 1});
  int frames = 0;  // the reply comes within a second of the game
  // Used as a counter: the condition turns true at the 151st check, which leaves the answered ping
  // ample time to do harm. The connection must still stand afterwards.
  FramesUntil([&] { return ++frames > 150; });
  EXPECT_TRUE(Network().IsClientConnected());
  // After an absence this long the connection is given up at once, without asking first whether it
  // still works.
  Network().OnFocusRegained(600);
  EXPECT_TRUE(FramesUntil([&] { return !Network().IsClientConnected(); }));
}

// Signs in at once, without a player: the promise comes back already resolved with the type asked
// for and the id "me", or already rejected if works is false.
struct SocialAccounts : Living, SocialLogin {
  Promise<schema::TSocialNetwork> Login(schema::TSocialNetworkType type) override {
    if (!works) return Promise<schema::TSocialNetwork>::Rejected(std::runtime_error("Nobody is signed in"));
    return Promise<schema::TSocialNetwork>::Resolved(schema::TSocialNetwork{.type = type, .id = "me"});
  }
  bool works = true;
};

TEST_F(FacadeTest, LoginFollowsWhatTheDeviceKnows) {
  using Network = schema::TSocialNetworkType;
  SocialAccounts social;
  Upward<SocialLogin>::Offer(&social);
  // Each case lists the keys stored on the device, the remembered links and the first call
  // expected. Either pair of id and secret is enough for auth, but an id without its secret leads
  // to registration. A link to AppleSignIn doesn't change the login, whereas those to GooglePlay
  // and Facebook replace it.
  struct {
    std::vector<std::string> keys;
    std::vector<Network> links;
    TRpcMethod expected;
  } cases[] = {
      {{}, {}, TRpcMethod::registration},
      {{"ProfileIdv2", "ProfileSecretv2"}, {}, TRpcMethod::auth},
      {{"ProfileId2v2", "ProfileSecret2v2"}, {}, TRpcMethod::auth},
      {{"ProfileId2v2"}, {}, TRpcMethod::registration},
      {{"ProfileIdv2", "ProfileSecretv2"}, {Network::AppleSignIn}, TRpcMethod::auth},
      {{"ProfileIdv2", "ProfileSecretv2"},
       {Network::GooglePlay, Network::Facebook},
       TRpcMethod::auth_by_social_network},
  };
  Authenticator& account = GameFixture::Network().Account();
  for (auto& test : cases) {
    Authenticator::ForgetCredentials();
    // The second pair of keys is removed by name from both stores, since a leftover from the case
    // before would decide this login.
    for (const char* key : {"ProfileId2v2", "ProfileSecret2v2"})
      Preferences::Remove(key), SecretStore::Remove(key);
    for (const std::string& key : test.keys) Preferences::Set(key, "AAECAwQFBgcICQoLDA0ODw==");
    account.Reset();
    for (Network link : test.links) account.RememberLink(link, "x");
    GameFixture::Network().Connect();
    auto request = Next();
    EXPECT_EQ(request.frame.method, test.expected);
    if (test.expected == TRpcMethod::auth) {
      EXPECT_EQ(schema::Decode<schema::TAuthRequest>(request.frame.body).profileSecret.size(), 16u);
      EXPECT_FALSE(Preferences::Has("ProfileSecretv2"));  // moved to the secret store
    }
    if (test.expected == TRpcMethod::auth_by_social_network) {
      // Both networks are linked, and Facebook is taken although GooglePlay was remembered first.
      EXPECT_EQ(schema::Decode<schema::TAuthBySocialNetworkRequest>(request.frame.body).socialNetwork->type,
                Network::Facebook);
    }
    GameFixture::Network().Disconnect(false);
    Frames(25);
  }
  log.Allow("Close");  // each case hangs up on its login
}

// A sign-in that the player finishes after its connection has gone changes nothing for the next one.
TEST_F(FacadeTest, SlowSignInsEndWithTheirConnection) {
  // Leaves the sign-ins open and keeps their promises in the order of asking, so that the test can
  // finish any of them later, whichever connection it belonged to.
  struct SlowAccounts : Living, SocialLogin {
    Promise<schema::TSocialNetwork> Login(schema::TSocialNetworkType) override {
      return asked.emplace_back();
    }
    std::vector<Promise<schema::TSocialNetwork>> asked;
  } social;
  Upward<SocialLogin>::Offer(&social);
  schema::TSocialNetwork me{.type = schema::TSocialNetworkType::GooglePlay, .id = "me"};
  Network().Account().RememberLink(me.type, me.id);
  Network().Account().Reset();  // as after a start of the game: the link is read from the device
  // Connects and waits until the sign-in has been asked for that many times in total. A connection
  // that reused an earlier, unfinished sign-in would never reach the count.
  auto ask = [&](size_t times) {
    Network().Connect();
    EXPECT_TRUE(FramesUntil([&] { return social.asked.size() == times && Network().AuthInProgress(); }));
  };
  ask(1);
  Network().Disconnect(false);
  Frames(11);
  social.asked[0].Resolve(me);  // while there is no connection
  ask(2);
  Network().Disconnect(false);
  Frames(11);
  ask(3);
  // Belongs to the second connection but fails while the third waits for its own. It must neither
  // remove the remembered link nor send a login.
  social.asked[1].Reject(std::runtime_error("given up"));
  EXPECT_EQ(Network().Account().LinkedTo().size(), 1u);
  EXPECT_FALSE(Take());
  // Only the sign-in of the present connection leads to a request.
  social.asked[2].Resolve(me);
  EXPECT_EQ(Next().frame.method, TRpcMethod::auth_by_social_network);
}

TEST_F(FacadeTest, UnlocksWithoutProgressLeaveTheCampaignAsItIs) {
  struct Campaign : Living, CampaignState {
    void GetProgressFromServer() override {}
    void SetProgress(std::shared_ptr<schema::TCampaignProgress> progress) override {
      told.push_back(progress);
    }
    std::vector<std::shared_ptr<schema::TCampaignProgress>> told;
  } campaign;
  Upward<CampaignState>::Offer(&campaign);
  Login();
  // Made only for its request, whose from is the connection over which the pushes are sent.
  server::GetTime();
  auto request = Next();
  // The event without progress goes first. Once the second has reached the campaign, the first has
  // had its turn as well, so a count of 1 shows that it was passed over.
  for (const schema::TChapterUnlockedEvent& event :
       {schema::TChapterUnlockedEvent{.unlocks = {std::make_shared<schema::TCampaignUnlock>()}},
        schema::TChapterUnlockedEvent{.campaignProgress =
                                          schema::TCampaignProgress{.racesProgress = nullptr}}})
    request.from->Send(ServerFrame{
        ServerFrame::Push, 0, uint16_t(schema::TEventType::campaign_chapter_unlocked), schema::Encode(event)}
                           .Write());
  EXPECT_TRUE(FramesUntil([&] { return !campaign.told.empty(); }));
  EXPECT_EQ(campaign.told.size(), 1u);
}

// Notes the address of the last race server joined instead of connecting to it. The test sets
// isSearching to say whether the player still waits for a race.
struct JoinedRaces : Living, RaceServers::Absent {
  bool IsSearching() const override { return isSearching; }
  void JoinToServer(const std::string& host, int port, const std::string&, const std::string&) override {
    joined = Format("{0}:{1}", host, port);
  }
  std::string joined;
  bool isSearching = true;
};

TEST_F(FacadeTest, RaceSearchesCanBeCancelledAtAnyMoment) {
  JoinedRaces races;
  Upward<RaceServers>::Offer(&races);
  Login();
  std::vector<std::string> told;
  // The notification is static and outlasts the test, so the listener is tied to races, which ends
  // with it.
  NetworkServiceManager::onRaceSearchResult.Add(&races, [&](schema::TStartRaceSearchResponse& result) {
    told.push_back(ToText(*result.searchResult));
  });

  // Cancelled before the server has answered: its ticket is given back, and the caller hears nothing more.
  bool started = false, cancelled = false, ended = false;
  server::StartMatching(schema::TTeamGroupMode::random).OnResult([&] { started = true; });
  auto search = Next();
  EXPECT_FALSE(schema::Decode<schema::TStartRaceSearchRequest>(search.frame.body).latencyInMs.IsSet());
  server::CancelMatching()
      .OnResult([&](const schema::TStopRaceSearchResponse& reply) { cancelled = reply.isCancelled; })
      .OnComplete([&] { ended = true; });
  // Both callbacks have run before any frame: with no ticket known yet, the cancelling doesn't
  // wait for the server.
  EXPECT_TRUE(cancelled && ended);
  search.Answer(schema::TStartMatchingResponse{.ticketId = "t1"});
  EXPECT_EQ(schema::Decode<schema::TStopRaceSearchRequest>(Next().frame.body).ticketId, "t1");
  EXPECT_FALSE(started);

  // The same with another search begun in the meantime, which goes on.
  server::StartMatching(schema::TTeamGroupMode::random).OnResult([&] { started = true; });
  // Holds on to the cancelled search's request, so that it can be answered after the new search
  // has gone out. The stop must then name t2 and leave the new search alone.
  auto late = Next();
  server::CancelMatching();
  bool isNewOneStarted = false;
  server::StartMatching(schema::TTeamGroupMode::random).OnResult([&] { isNewOneStarted = true; });
  search = Next();
  late.Answer(schema::TStartMatchingResponse{.ticketId = "t2"});
  EXPECT_EQ(schema::Decode<schema::TStopRaceSearchRequest>(Next().frame.body).ticketId, "t2");
  EXPECT_FALSE(started);
  search.Answer(schema::TStartMatchingResponse{.ticketId = "t3"});
  EXPECT_TRUE(FramesUntil([&] { return isNewOneStarted; }));
  // Sends a search result as the server would and returns what the listener heard. It waits for
  // the number of entries to grow, not for a text, because two pushes in a row can give the same
  // word.
  auto push = [&](const char* url) {
    std::string record = schema::Encode(
        schema::TStartRaceSearchResponse{.searchResult = schema::TRaceSearchResult::completed, .url = url});
    search.from->Send(
        ServerFrame{ServerFrame::Push, 0, uint16_t(schema::TEventType::race_search_result), record}.Write());
    size_t before = told.size();
    EXPECT_TRUE(FramesUntil([&] { return told.size() > before; }));
    return told.back();
  };
  EXPECT_EQ(push("http://1.2.3.4:7777"), "completed");
  EXPECT_EQ(races.joined, "1.2.3.4:7777");
  // The listeners still hear of the result, but no server is joined: the address stays at port
  // 7777 although the push names 8888.
  races.isSearching = false;  // the player has gone elsewhere
  EXPECT_EQ(push("http://1.2.3.4:8888"), "completed");
  EXPECT_EQ(races.joined, "1.2.3.4:7777");
  races.isSearching = true;
  // The server says completed, but "port" is no number, so the listeners are told failed.
  EXPECT_EQ(push("http://1.2.3.4:port"), "failed");
  EXPECT_EQ(log.Take("The race server's address can't be read"), 1);

  server::OfflineLeagueRaceStart();  // needs no race server, so it tells nothing of their distance
  EXPECT_FALSE(schema::Decode<schema::TStartLeagueRaceRequest>(Next().frame.body).latencyInMs.IsSet());
}

}  // namespace
}  // namespace zr
