/*
 * Plays the game server for the matching bots and reads from their logs what they counted.
 * StartBot brings a bot through login and the age question; after that a test takes the bot's
 * calls in the order they arrive and answers, refuses or ignores them. The bots run in real time,
 * so the tests set short times.
 */
#include "server/devbots/matching_bots.h"

#include <chrono>
#include <thread>

#include "schema/enumerations/common.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/account.h"
#include "schema/types/matchmaking.h"
#include "server/profile/profile.h"
#include "server/tests/game_fixture.h"

namespace zr {
namespace {

class MatchingBotsTest : public GameFixture {
 protected:
  template <class T>
  T& StartBot() {
    SceneObject& object = SceneObject::Create("bot");
    // The fields are set while the object is inactive, so that the bot begins its work with them
    // and not with the defaults.
    object.SetActive(false);
    T& bot = object.Add<T>();
    bot.serverType = NetworkSettings::ServerType::Dev;
    bot.timeoutWaitMatching = 2;
    bot.timeoutBetweenMatching = 1;
    object.SetActive(true);
    Login();
    // This call comes before the first search and has to be taken off first, or the tests would
    // find it where they expect start_matching.
    auto age = Next();
    EXPECT_EQ(age.frame.method, schema::TRpcMethod::set_account_type);
    age.Answer(schema::TSetAccountTypeResponse{
        .serverProfile = schema::ServerProfile{.accountType = schema::TAccountType::Adult}});
    EXPECT_TRUE(FramesUntil([] { return *Profile::Client().acceptedAccount; }));  // the age gate stays away
    return bot;
  }
};

// Three searches, one for each way to end: refused, completed and unanswered.
TEST_F(MatchingBotsTest, CountWhatComesOfTheirSearches) {
  auto& bot = StartBot<ClientBotTestMatching>();
  bot.countMatchingTest = 3;

  auto search = Next();
  EXPECT_EQ(search.frame.method, schema::TRpcMethod::start_matching);
  search.Refuse(schema::TRpcErrorCode::TECHNICAL_ERROR);

  search = Next();
  // The ticket alone leaves the bot waiting; the push below, sent over the connection the call
  // came from, completes the search.
  search.Answer(schema::TStartMatchingResponse{.ticketId = "t"});
  std::string found = schema::Encode(schema::TStartRaceSearchResponse{
      .searchResult = schema::TRaceSearchResult::completed, .url = "http://1.2.3.4:5"});
  search.from->Send(
      ServerFrame{ServerFrame::Push, 0, uint16_t(schema::TEventType::race_search_result), found}.Write());

  EXPECT_EQ(Next().frame.method, schema::TRpcMethod::start_matching);  // never answered
  // The unanswered search is given up after 2 sec and brings the total to 3, which ends the bot's
  // loop.
  EXPECT_TRUE(FramesUntil([&] { return bot.Logs().find("Finish test success 1/3.") != std::string::npos; }));
  EXPECT_NE(bot.Logs().find("(success 1, failed: 1, not response: 1, total: 3)"), std::string::npos)
      << bot.Logs();
  EXPECT_GT(log.Take("TECHNICAL_ERROR"), 0);
  EXPECT_GT(log.Take("Technical error"), 0);
}

TEST_F(MatchingBotsTest, WatchOverTheSearchesOfAnHour) {
  using namespace std::chrono;
  // The bot begins its count anew with each hour of the clock.
  const auto nextHour = ceil<hours>(system_clock::now());
  // An hour that turns during the test would split the two failures between two counts, and "0/2"
  // would not appear. At 14:59:57 this sleeps 3 sec; exactly on the hour the time has already
  // passed and it returns at once.
  if (nextHour - system_clock::now() < 5s) std::this_thread::sleep_until(nextHour);
  auto& bot = StartBot<ClientBotOverwatchMatching>();
  // Both are refused, so the second search starts about 1 sec after the first, and the second
  // failure in a row makes the bot report.
  for (int search = 0; search < 2; ++search) {
    auto call = Next();
    EXPECT_EQ(call.frame.method, schema::TRpcMethod::start_matching);
    call.Refuse(schema::TRpcErrorCode::TECHNICAL_ERROR);
  }
  EXPECT_TRUE(FramesUntil([&] {
    // Without a success the average time is 0.
    return bot.Logs().find("Result matching 0/2 time: 0 sec (success 0, failed: 2,") != std::string::npos;
  })) << bot.Logs();
  EXPECT_GT(log.Take("TECHNICAL_ERROR"), 0);
  EXPECT_GT(log.Take("Technical error"), 0);
}

}  // namespace
}  // namespace zr
