/*
 * Drives a Client against a StubServer and checks what becomes of its calls. The client's time
 * moves through Frame, so a test can let 30 seconds pass in one step. Next takes a request that
 * the stub has received, Login plays the server's half of the login that opens each connection,
 * and Outcome turns a promise into text to compare. The last test leaves the client out and
 * measures how ScratchBuffer grows.
 */
#include "server/rpc/client.h"

#include <gtest/gtest.h>

#include "schema/types/account.h"
#include "schema/types/mail.h"
#include "schema/types/sync.h"
#include "server/tests/stub_server.h"

namespace zr {
namespace {

using schema::TEventType;
using schema::TRpcMethod;
using Code = ClientException::Code;

class LoginAuthenticator : public IAuthenticator {
 public:
  Promise<> Authenticate(IAuthenticatingClient& client) override {
    return client.Authenticate<TRpcMethod::auth>({}).Then([](const schema::TAuthResponse&) {});
  }
};

// What became of a call: "ok 5", "Timeout" or the server's refusal.
template <class T>
std::shared_ptr<std::string> Outcome(const Promise<T>& promise) {
  // Both handlers share the text, so it outlives this function. Empty means that the call hasn't
  // settled, or that it succeeded with a reply other than TTimeResponse.
  auto outcome = std::make_shared<std::string>();
  promise
      .Then([outcome](const T& value) {
        if constexpr (std::same_as<T, schema::TTimeResponse>) *outcome = Format("ok {0}", *value.epochMilli);
      })
      .Catch([outcome](const std::exception& error) { *outcome = error.what(); });
  return outcome;
}

class ClientTest : public testing::Test {
 protected:
  void Frame(float seconds = 0.016f) { client.Update(seconds); }
  std::optional<StubServer::Request> Next() {
    std::optional<StubServer::Request> request;
    EXPECT_TRUE(Until([&] { Frame(); }, [&] { return (request = server->Take()).has_value(); }));
    return request;
  }
  void Login() {
    auto login = Next();
    ASSERT_EQ(login->frame.method, TRpcMethod::auth);
    // The login has number 0, which leaves 1 for the first ordinary call.
    EXPECT_EQ(login->frame.sequence, 0);
    login->Answer(schema::TAuthResponse{});
    EXPECT_TRUE(Until([&] { Frame(); }, [&] { return client.IsConnected(); }));
  }
  bool Becomes(const std::shared_ptr<std::string>& outcome, std::string_view expected) {
    Until([&] { Frame(); }, [&] { return !outcome->empty(); });
    EXPECT_EQ(*outcome, expected);
    return *outcome == expected;
  }

  // Members are built in this order: the client needs the server's address and the authenticator.
  // The pointer lets a test destroy the server and start another on the same port.
  std::unique_ptr<StubServer> server = std::make_unique<StubServer>();
  LoginAuthenticator authenticator;
  Client client{{.host = server->Address(), .lz4TrafficCompression = true}, &authenticator};
};

TEST_F(ClientTest, LogsInBeforeAnyCallAndMatchesReplies) {
  auto first = Outcome(client.Send<TRpcMethod::get_time>({}));  // a waiting call makes the connection
  auto second = Outcome(client.Send<TRpcMethod::get_time>({}));
  auto refused = Outcome(client.Send<TRpcMethod::sync>({.profileLastPersisted = 7}));
  Login();
  auto one = Next(), two = Next(), three = Next();
  EXPECT_EQ(one->frame.sequence, 1);
  EXPECT_EQ(two->frame.sequence, 2);
  EXPECT_EQ(schema::Decode<schema::TSyncRequest>(three->frame.body).profileLastPersisted, 7);

  std::vector<std::string> mails;
  client.RegisterEvent<TEventType::mail_new>([&](schema::Mail& mail) { mails.push_back(mail.id); });
  std::string mail = schema::Encode(schema::Mail{.id = "m1"});
  // A push is never compressed, whatever its flags say; those without a listener are passed over.
  one->from->Send(ServerFrame{ServerFrame::Push, 0, uint16_t(TEventType::test_event), "?"}.Write());
  // The explicit length keeps the zero byte, at which the literal would otherwise end.
  one->from->Send(std::string("\x11\x0f\x00", 3) + mail);
  one->from->Send("\x04\x09\x09");  // cut short
  // The second call is answered before the first, so the values come out right only if replies are
  // matched by number.
  two->Answer(schema::TTimeResponse{.epochMilli = 2}, ServerFrame::Success | ServerFrame::Compressed);
  one->Answer(schema::TTimeResponse{.epochMilli = 1});
  one->Answer(schema::TTimeResponse{.epochMilli = 9});  // nobody waits for it any more
  three->Refuse(schema::TRpcErrorCode::MAINTENANCE);
  // The refusal was sent last, so once it has arrived the earlier frames have been handled and the
  // checks below needn't wait.
  Becomes(refused, "TRpcException(ErrorCode: MAINTENANCE, ErrorMessage: no)");
  EXPECT_EQ(*first, "ok 1");
  EXPECT_EQ(*second, "ok 2");
  EXPECT_EQ(mails, std::vector<std::string>{"m1"});
}

TEST_F(ClientTest, DamagedRepliesFailOnlyTheirCall) {
  client.Connect();
  Login();
  auto damaged = Outcome(client.Send<TRpcMethod::get_time>({}));
  auto request = Next();
  // The number matches the call but the body can't be decoded as a time, so the error belongs to
  // this call and not to the connection.
  request->from->Send(ServerFrame{ServerFrame::Success, 1, uint16_t(TRpcMethod::get_time), "\x1c"}.Write());
  Becomes(damaged, "ReceiveFailed");
  EXPECT_TRUE(client.IsConnected());
}

TEST_F(ClientTest, CallsTimeOutAfter30Seconds) {
  client.Connect();
  Login();
  auto late = Outcome(client.Send<TRpcMethod::get_time>({}));
  auto request = Next();
  client.AbortAllCalls();
  EXPECT_EQ(*late, "ConnectionFailed");
  late = Outcome(client.Send<TRpcMethod::get_time>({}));
  Frame(0);
  // Exactly 30 seconds are still in time; the 0.1 after them brings the timeout.
  Frame(30);
  EXPECT_EQ(*late, "");
  Frame(0.1f);
  EXPECT_EQ(*late, "Timeout");
}

TEST_F(ClientTest, ResendsWaitingCallsUnderTheirNumberFiveTimesInAll) {
  int disconnects = 0;
  client.onDisconnect = [&] { disconnects++; };
  auto call = Outcome(client.Send<TRpcMethod::get_time>({}));
  for (int i = 0; i < 5; i++) {
    Login();
    auto request = Next();
    ASSERT_TRUE(request);
    EXPECT_EQ(request->frame.sequence, 1);
    EXPECT_EQ(*call, "");
    uint16_t port = server->Port();
    server = nullptr;
    server = std::make_unique<StubServer>(port);
    Until([&] { Frame(); }, [&] { return client.GetState() == Client::State::Closed; });
    Frame(4.9f);  // 5 to 10 seconds pass before the next connection
    EXPECT_EQ(client.GetState(), Client::State::Closed);
    // 4.9 and 5.2 make 10.1 seconds, past the longest wait, so the next round gets its connection.
    Frame(5.2f);
  }
  // Five sends have been lost by now, and the call fails without a sixth login.
  Becomes(call, "TooManyRetries");
  EXPECT_GE(disconnects, 5);
}

// Whoever is told that an upgrade has failed pays for it again.
TEST_F(ClientTest, KeepsCallsThatTheServerMayHaveCarriedOutWhileItIsAway) {
  auto sent = Outcome(client.Send<TRpcMethod::get_time>({}));
  Login();
  Next();
  const uint16_t port = server->Port();
  server = nullptr;
  Until([&] { Frame(); }, [&] { return client.GetState() == Client::State::Closed; });
  // Six failures are more than the five sends that a call is allowed, yet the sent call survives
  // them, while each unsent one fails with its connection.
  for (int failedConnections = 0; failedConnections < 6; failedConnections++) {
    auto unsent = Outcome(client.Send<TRpcMethod::sync>({}));
    Frame(10.1f);
    Becomes(unsent, "ConnectionFailed: Connection refused");
  }
  EXPECT_EQ(*sent, "");
  server = std::make_unique<StubServer>(port);
  Frame(10.1f);
  Login();
  Next()->Answer(schema::TTimeResponse{.epochMilli = 4});
  Becomes(sent, "ok 4");
}

TEST_F(ClientTest, SendsLostCallsAgainAheadOfNewOnesAndQuestionsForTheTimeBehindThem) {
  client.Send<TRpcMethod::get_time>({});
  client.Send<TRpcMethod::sync>({});
  Login();
  Next();
  Next()->from->Close();
  Until([&] { Frame(); }, [&] { return client.GetState() == Client::State::Closed; });
  client.Send<TRpcMethod::save>({});
  Frame(10.1f);
  Login();
  // The lost sync (2) goes first, then the lost get_time (1), then the new save (3).
  for (uint16_t expected : {2, 1, 3}) EXPECT_EQ(Next()->frame.sequence, expected);
}

TEST_F(ClientTest, ClosesOnRequestAndReconnectsOnlyWhenAllowed) {
  client.Connect();
  Login();
  auto waiting = Outcome(client.Send<TRpcMethod::get_time>({}));
  Next();
  client.disableReconnect = true;
  client.Close();
  Becomes(waiting, "Close");
  auto queued = Outcome(client.Send<TRpcMethod::get_time>({}));
  // 20 seconds exceed the longest wait for a new connection but not the 30 that a call may take.
  for (int i = 0; i < 20; i++) Frame(1);
  EXPECT_EQ(client.GetState(), Client::State::Closed);
  client.Connect();
  Login();
  Next()->Answer(schema::TTimeResponse{.epochMilli = 3});
  Becomes(queued, "ok 3");
}

TEST_F(ClientTest, RefusedLoginFailsQueuedCalls) {
  auto call = Outcome(client.Send<TRpcMethod::get_time>({}));
  Next()->Refuse(schema::TRpcErrorCode::INVALID_REQUEST);
  Becomes(call, "AuthenticationFailed");
  EXPECT_EQ(client.GetState(), Client::State::Closed);
}

TEST(ScratchBufferTest, GrowsByHalfUpToItsLimit) {
  ScratchBuffer buffer;
  auto unpack = [&](size_t size) {
    std::string frame =
        ServerFrame{ServerFrame::Success | ServerFrame::Compressed, 0, 0, std::string(size, 'a')}.Write();
    return buffer.Decompress(ServerFrame::Read(frame).body).size();
  };
  // One buffer serves the cases in order, so each starts from the size that the last one left.
  // Below the limit it grows until it is larger than the body: 10'616'832 takes it from 7'077'888
  // to 10'616'832, which isn't enough, and on to 15'925'248. The next step stops at 20'971'520,
  // and the small body at the end doesn't shrink it.
  const std::pair<size_t, size_t> cases[] = {
      {2'097'151, 2'097'152},   {2'097'152, 3'145'728},   {3'145'728, 4'718'592},   {7'000'000, 7'077'888},
      {10'616'832, 15'925'248}, {15'925'248, 20'971'520}, {20'971'520, 20'971'520}, {3'000'000, 20'971'520}};
  for (auto [size, grown] : cases) {
    EXPECT_EQ(unpack(size), size);
    EXPECT_EQ(buffer.Size(), grown);
  }
  ScratchBuffer fresh;
  // The lambda holds buffer by reference, so from here it unpacks into the new one.
  std::swap(buffer, fresh);
  EXPECT_THROW(unpack(20'971'521), FrameError);
  EXPECT_EQ(buffer.Size(), ScratchBuffer::DefaultBufferSize);
  EXPECT_EQ(unpack(3'000'000), 3'000'000u);
}

}  // namespace
}  // namespace zr
