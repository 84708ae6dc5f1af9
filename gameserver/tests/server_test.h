#pragma once

#include <gtest/gtest.h>

#include <atomic>
#include <source_location>

#include "gameserver/core/game_server.h"
#include "gameserver/core/handlers.h"
#include "gameserver/tests/wire.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/events.h"
#include "schema/types/account.h"
#include "schema/types/cheats.h"
#include "schema/types/sync.h"
#include "testing/log_watcher.h"
#include "testing/temporary_folder.h"

namespace zr {

template <schema::TRpcMethod method>
using RequestOf = typename schema::RecordsOf<method>::Request;
template <schema::TRpcMethod method>
using ReplyOf = typename schema::RecordsOf<method>::Response;

// Whether the reply's result, if it has one, is the good one.
template <class Reply>
bool HasSucceeded(Reply& reply) {
  if constexpr (
      requires { reply.code; } || requires { reply.result; } || requires { reply.rez; } ||
      requires { reply.ok; } || requires { *reply.state == schema::TGameEventStartRaceState::ok; })
    return detail::IsSuccess(*detail::OutcomeOf(reply));
  else
    return true;
}

// A player who is logged in over a real socket, and keeps the server half as a client does.
class TestPlayer {
 public:
  using Place = std::source_location;

  // Registers a new account, or logs in to that of `earlier`, where calls may then come again until it asks for the time.
  // `dataFolder` is the server's.
  TestPlayer(uint16_t port, std::string dataFolder, const TestPlayer* earlier = nullptr);

  // The reply, or none for a call that failed as a whole.
  template <schema::TRpcMethod method>
  std::optional<ReplyOf<method>> Try(const RequestOf<method>& request = {}) {
    Wire::Reply received = wire.Exchange(method, schema::Encode(request));
    if (received.failed) return std::nullopt;
    auto reply = schema::Decode<ReplyOf<method>>(received.body);
    if constexpr (requires { reply.serverProfile; }) {
      if (reply.serverProfile) half = *reply.serverProfile;
    } else if constexpr (requires { reply.partialServerProfile; }) {
      schema::Merge(*reply.partialServerProfile, half);
    }
    return reply;
  }

  // A call that must succeed.
  template <schema::TRpcMethod method>
  ReplyOf<method> Do(const RequestOf<method>& request = {}, Place place = Place::current()) {
    std::optional<ReplyOf<method>> reply = Try<method>(request);
    if (!reply || !HasSucceeded(*reply))
      ADD_FAILURE_AT(place.file_name(), int(place.line()))
          << ToText(method) << " was refused: " << (reply ? schema::ToText(*reply).substr(0, 80) : "");
    return reply.value_or(ReplyOf<method>());
  }

  // A call that must be refused and change nothing. `outcome` is the name of its result, or "failed" for a call that
  // fails as a whole.
  template <schema::TRpcMethod method>
  void Refused(const RequestOf<method>& request, std::string_view outcome, Place place = Place::current()) {
    testing::ScopedTrace trace(place.file_name(), int(place.line()), ToText(method));
    std::string before = StoredState();
    std::optional<ReplyOf<method>> reply = Try<method>(request);
    std::string received = reply ? "accepted" : "failed";
    if (reply && !HasSucceeded(*reply)) received = ResultName(*reply);
    EXPECT_EQ(received, outcome);
    EXPECT_TRUE(StoredState() == before) << "The refused call changed the database";
  }

  // Waits for what the server has sent so far, then takes the pushes of one type.
  template <schema::TEventType type>
  auto Pushes() {
    Do<schema::TRpcMethod::get_time>();
    return wire.TakePushes<typename schema::RecordsOf<type>::Record>(type);
  }

  void Sync();
  void Cheat(const Items& items);  // a negative count takes
  int64_t Has(schema::TCashType cash) const { return half.fund->values[cash]; }
  int Tickets() const { return ToInt(half.tickets->value); }  // at the moment of their last change
  bool Owns(schema::CarBaseId car) const {
    return bool(FindRecord(half.cars, &schema::TPlayerCar::baseId, car));
  }

  Wire wire;
  schema::Bytes id, secret;
  std::string tag;
  schema::ServerProfile half;

 private:
  static std::string ResultName(auto& reply) {
    if constexpr (
        requires { reply.code; } || requires { reply.result; } || requires { reply.rez; } ||
        requires { reply.ok; } || requires { reply.state; }) {
      if constexpr (std::is_enum_v<std::remove_cvref_t<decltype(*detail::OutcomeOf(reply))>>)
        return ToText(detail::OutcomeOf(reply));
    }
    return "false";
  }
  std::string StoredState() const;  // of all players

  std::string _dataFolder;
};

// A developers' game server with the shipped configuration, a fixed seed and a clock that the test moves, and one new
// player. The clock starts at noon on a Monday on which a season begins. What a developers' server allows is refused
// after `isForDevelopers = false` and another Start.
class ServerTest : public testing::Test {
 protected:
  ServerTest();

  void Start(GameServer::Settings settings = {});  // anew, with the same accounts
  // Likewise, after a text in that file of `content/prefabs/` was replaced.
  void StartChanged(const std::string& file, const std::string& text, const std::string& replacement);
  std::unique_ptr<TestPlayer> Join(const TestPlayer* earlier = nullptr);
  void Pass(TimeSpan time) { timestamp += int32_t(time / std::chrono::seconds(1)); }
  void PassDays(int days);  // and lets the player's roll-over happen

  LogWatcher log;
  TemporaryFolder folder;
  TemporaryFolder content;  // of StartChanged
  std::atomic<int32_t> timestamp;
  bool isForDevelopers = true;
  const Catalogue catalogue;  // of the first day
  const schema::Prefabs& prefabs = catalogue.prefabs;
  std::unique_ptr<GameServer> server;
  std::unique_ptr<TestPlayer> player;
};

}  // namespace zr
