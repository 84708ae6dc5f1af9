/*
 * Measures what single calls cost as the stored data grows. Each benchmark builds a Crowd, which
 * fills a database in a temporary folder; some then add rows of their own and commit them. Measure
 * runs the timed loop, giving each iteration a new Call, so loading the player, storing and
 * committing are part of the result.
 */
#include <benchmark/benchmark.h>

#include "gameserver/calls/progress/mail.h"
#include "gameserver/core/handlers.h"
#include "gameserver/store/friendships.h"
#include "gameserver/store/migrations.h"
#include "schema/types/friends_calls.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/mail_calls.h"
#include "testing/temporary_folder.h"

namespace zr {
namespace {

using schema::TRpcMethod;

// One player among as many others as the argument says. What a call costs must not depend on them.
class Crowd {
 public:
  explicit Crowd(benchmark::State& state) : _state(state), others(state.range(0)) {
    Migrate(services.database);
    Call call(services, now);
    account = call.accounts.Create();
    call.PlayerOf(account);
    // Stored before the loop, because each of the others receives a copy of this account's profile
    // row.
    call.Store();
    for (int64_t i = 0; i < others; i++) {
      const std::string other = Format("player {0}", i);
      services.database.Run(
          "INSERT INTO accounts (id, profile, name) SELECT ?, profile, ? FROM accounts WHERE id = ?", other,
          other, account);
      // The remainder makes values repeat: among 3'000 others each of the 200 values occurs 15
      // times.
      services.database.Run("INSERT INTO standings VALUES (?, ?, ?, 1, ?)", other, "league_1", i % 200, i);
    }
    call.Commit();
  }

  void Measure(const auto& work) {
    for (auto _ : _state) {
      Call call(services, now);
      work(call.PlayerOf(account));
      call.Store();
      call.Commit();
    }
  }
  template <TRpcMethod method>
  void Measure(const typename schema::RecordsOf<method>::Request& request = {}) {
    // Encoded once outside the timed loop, so that building a large request does not count.
    const std::string body = schema::Encode(request);
    Measure([&](Player& player) { FindHandler(method)->answer(player, body); });
  }

 private:
  benchmark::State& _state;
  TemporaryFolder _folder;

 public:
  const DateTime now = FromUnixTimeStampSeconds(1'800'000'000);
  // Members are initialised in the order of their declaration, so `_folder` and `now` have to
  // stand above this one, which uses them. The folder is also destroyed after the database that
  // lies in it.
  Services services{Database(_folder.Path() / "accounts.sqlite"), Random(1),
                    std::make_shared<Catalogue>("content", now)};
  const int64_t others;
  std::string account;
};

void LeagueStatus(benchmark::State& state) { Crowd(state).Measure<TRpcMethod::league_status>(); }
BENCHMARK(LeagueStatus)->Arg(3'000)->Arg(30'000)->Arg(300'000)->Unit(benchmark::kMicrosecond);

void ChampionshipPlace(benchmark::State& state) {
  // Up to this many players all have different times; with 300'000, each time is shared by four or
  // five.
  constexpr int64_t differentTimes = 67'000;  // milliseconds
  Crowd crowd(state);
  Call call(crowd.services, crowd.now);
  for (int64_t i = 0; i < crowd.others; i++)
    call.leaderboards.SetScore("cup", Format("player {0}", i), -60'000 - i % differentTimes);
  call.Commit();
  crowd.Measure([](Player& player) { player.call.leaderboards.PlaceOn("cup", "player 30000"); });
}
BENCHMARK(ChampionshipPlace)->Arg(3'000)->Arg(300'000)->Unit(benchmark::kMicrosecond);

void UnreadMail(benchmark::State& state) {
  Crowd crowd(state);
  // Here the argument also sets how many letters the measured player has, not just how many others
  // exist.
  Call call(crowd.services, crowd.now);
  for (int64_t i = 0; i < crowd.others; i++)
    SendMail(call.PlayerOf(crowd.account), {schema::MailType::OnlineRaceReward, {"Gear#1"}});
  call.Store();
  call.Commit();
  schema::TUnreadMailByTypesRequest request;
  // None of the letters sent above has this type, and the request repeats it 50'000 times, so a
  // handler that compared each letter with each entry would show up clearly.
  for (int type = 0; type < 50'000; type++) request.types.Edit().push_back(schema::MailType::DailyTickets);
  crowd.Measure<TRpcMethod::get_unread_mail_by_types>(request);
}
// Iterations(3) fixes the number of timed runs, which the library would otherwise choose by
// itself.
BENCHMARK(UnreadMail)->Arg(200)->Arg(2'000)->Arg(20'000)->Unit(benchmark::kMicrosecond)->Iterations(3);

void FriendRequests(benchmark::State& state) {
  Crowd crowd(state);
  Call call(crowd.services, crowd.now);
  for (int64_t i = 0; i < crowd.others; i++)
    Friendships(crowd.services.database).Save({Format("player {0}", i), crowd.account, false, i});
  call.Commit();
  crowd.Measure<TRpcMethod::get_friendlist>();
}
BENCHMARK(FriendRequests)->Arg(100)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMicrosecond)->Iterations(3);

}  // namespace
}  // namespace zr
