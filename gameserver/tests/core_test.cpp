/*
 * Runs a game server within the test's process and speaks to it as clients do: by the typed calls
 * of a TestPlayer, by single requests on its wire, or by plain bytes through a PlainSocket. Many
 * tests log in again with a player's account and set nextSequence back, so that their calls look
 * like those of a client whose connection broke before the replies came. Others stop the server,
 * change its database and start it again on the same folder. Some only examine the configuration
 * in the catalogue, and the last one runs the server as a program of its own.
 */
#include <arpa/inet.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <regex>
#include <thread>

#include "foundation/text/reward_entries.h"
#include "gameserver/tests/server_test.h"
#include "platform/core/application.h"
#include "platform/network/web_server.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/achievements.h"
#include "schema/types/campaign.h"
#include "schema/types/challenges.h"
#include "schema/types/events.h"
#include "schema/types/friends_calls.h"
#include "schema/types/offers.h"
#include "schema/types/seasons.h"
#include "schema/types/shop.h"
#include "schema/types/tasks.h"
#include "server/rpc/rpc_frames.h"
#include "server/rules/generated_name.h"
#include "testing/server_process.h"

// The server's core against clients that misbehave, older databases and faulty configurations.

namespace zr {
namespace {

using schema::TRpcMethod;
using CoreTest = ServerTest;
namespace fs = std::filesystem;

// A connection below the WebSocket, for what no sound client does.
class PlainSocket {
 public:
  // A failed connection is only noted here, as a constructor can't end the test. The calls on the
  // socket then fail as well, and Read returns an empty string.
  explicit PlainSocket(uint16_t port) : _socket(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    EXPECT_EQ(connect(_socket, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
  }
  ~PlainSocket() { close(_socket); }

  // Without MSG_NOSIGNAL, writing to a connection that the server has closed would raise SIGPIPE
  // and end the whole test program. The socket blocks, so a long text waits here until the system
  // has taken it.
  void Write(const std::string& bytes) { send(_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL); }
  std::string Read() {  // empty once the server has closed the connection
    char bytes[4096];
    // Takes what is there, at most 4096 bytes, which may be only part of a reply. An error counts
    // as -1 and becomes an empty string too.
    return {bytes, size_t(std::max<ssize_t>(recv(_socket, bytes, sizeof bytes, 0), 0))};
  }
  // Each additional header must bring its own line end, because the empty line that ends the
  // request follows at once. Returns the first piece of the server's answer, or nothing if it
  // hangs up.
  std::string Upgrade(const std::string& moreHeaders = {}) {
    Write(
        "GET /api HTTP/1.1\r\nHost: here\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Version: 13\r\n"
        "Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n" +
        moreHeaders + "\r\n");
    return Read();
  }
  // As a short binary WebSocket frame with a mask of zeros.
  static std::string Framed(TRpcMethod method, const std::string& body) {
    std::string request = RequestFrame{1, method, body}.Write(false);
    // 0x82 is a whole binary message. The next byte holds the mask bit and the length, so 20 bytes
    // give 0x94. This form ends at 125 bytes, since 126 and 127 announce a longer length field.
    // Clients have to mask what they send, and a mask of four zeros leaves the request as it is.
    return std::string{'\x82', char(0x80 | request.size()), 0, 0, 0, 0} + request;
  }

 private:
  int _socket;
};

TEST_F(CoreTest, EveryCallWithRecordsIsAnswered) {
  std::ifstream schema("schema/records/rpc.thrift");
  // Matches the lines of the schema that give a method a number and a request, and takes the
  // method's name from them. The path is relative, so the test has to run in the folder that holds
  // the schema.
  const std::regex call(R"(\s*(\w+) = \d+ \(request.*)");
  int calls = 0;
  for (std::string line; std::getline(schema, line);) {
    std::smatch name;
    if (!std::regex_match(line, name, call)) continue;
    calls++;
    // A single zero byte ends a record before its first field, so this is a request with nothing
    // set. Every call gets a new player, or one that erases the account would spoil those after
    // it.
    Wire::Reply reply =
        Join()->wire.Exchange(ParseEnum<TRpcMethod>(name.str(1)).value(), std::string(1, '\0'));
    // Refusing an empty request is an answer as well. Only the message for a method that nobody
    // handles counts as a failure.
    if (!reply.failed) continue;
    EXPECT_EQ(reply.body.find("doesn't answer"), std::string::npos) << name[1];
  }
  // If the schema could not be opened or its lines looked different, the loop would check nothing
  // and still pass.
  EXPECT_GT(calls, 150);
}

TEST_F(CoreTest, WhoeverHasTheOlderVersionIsToldToUpdate) {
  // Registers over a new connection each time, so that one refusal can't influence the next.
  auto enrol = [&](std::string version) {
    return Wire(server->Port())
        .Exchange(TRpcMethod::registration, schema::Encode(schema::TRegistrationRequest{
                                                .clientInfo = schema::TClientInfo{.version = version}}));
  };
  EXPECT_FALSE(enrol(std::string(Application::version)).failed);
  for (const auto& [version, message] : {std::pair{"1.20.9", "This version of the game is too old"},
                                         {"99.0.0", "This game server is too old"}}) {
    const Wire::Reply reply = enrol(version);
    // Ends the test here if the call went through, since the body would then be no exception to
    // decode.
    ASSERT_TRUE(reply.failed);
    const auto refusal = schema::Decode<schema::TRpcException>(reply.body);
    // The code is the same in both directions. Only the message tells whether the game or the
    // server has to be updated.
    EXPECT_EQ(refusal.errorCode, schema::TRpcErrorCode::UNSUPPORTED_CLIENT_VERSION);
    EXPECT_EQ(*refusal.errorMessage, message);
  }
}

TEST_F(CoreTest, OversizedClientHalvesAreRefused) {
  auto halfWith = [](size_t emptyRecords) {
    schema::ClientProfile half;
    // All rows point to one empty record, which keeps the list small in the test's memory.
    // Encoded, each row is written out on its own.
    half.achievements.Edit().achievementStates =
        Rows<schema::AchievementState>(emptyRecords, std::make_shared<schema::AchievementState>());
    return schema::TSaveRequest{.clientProfile = half};
  };
  player->Refused<TRpcMethod::save>(halfWith(900'000), "failed");
  player->Do<TRpcMethod::save>(halfWith(400'000));
  // Shows that the half with 400,000 rows was stored whole, and that the refused one left nothing
  // behind.
  EXPECT_EQ(player->Do<TRpcMethod::sync>().profile->clientPart->achievements->achievementStates.size(),
            400'000u);
}

TEST_F(CoreTest, NamesMustBeText) {
  // In turn: bytes that UTF-8 never uses, a character cut off after its first byte, half of a
  // surrogate pair, a line break, and a slash written in two bytes where one is enough.
  for (std::string name : {"\xff\xfe", "cut \xc3", "\xed\xa0\x80", "line\nbreak", "\xc0\xaf"})
    player->Refused<TRpcMethod::set_name>({.name = name}, "false");
  EXPECT_EQ(player->Do<TRpcMethod::set_name>({.name = "Zoë 🏁"}).serverProfile->name, "Zoë 🏁");
  // A request without a name takes the chosen one away, and the player is called by the generated
  // name again.
  auto half = player->Do<TRpcMethod::set_name>().serverProfile;
  EXPECT_EQ(half->name, NameText(half->generatedName));
}

TEST_F(CoreTest, ResentCallsRunOnceWhateverTheyChanged) {
  auto other = Join();
  // The number of the next call. Whoever starts from it again sends the same calls under the same
  // numbers as the first time.
  uint16_t first = player->wire.nextSequence;
  std::string token = player->Do<TRpcMethod::gen_auth_token>().token;
  player->Do<TRpcMethod::add_to_friends>({.targetProfileId = other->id});

  auto again = std::make_unique<TestPlayer>(server->Port(), folder.Path(), player.get());
  again->wire.nextSequence = first;
  again->wire.Send(TRpcMethod::gen_auth_token, schema::Encode(schema::TGenerateAuthenticationTokenRequest()));
  again->wire.Send(TRpcMethod::add_to_friends,
                   schema::Encode(schema::TAddToFriendsRequest{.targetProfileId = other->id}));
  // Calls that may have been sent before wait after a login, and this question, which the first
  // connection never asked, ends the wait. CallsWaitOnlyForTheLatestLogin leaves it out, and there
  // they never get their replies.
  again->wire.Send(TRpcMethod::get_time, schema::Encode(schema::TTimeRequest()));
  // Had the call run twice, it would have made another token. The replies come in the order of the
  // calls.
  EXPECT_EQ(schema::Decode<schema::TGenerateAuthenticationTokenResponse>(again->wire.Receive().body).token,
            token);
  EXPECT_EQ(schema::Decode<schema::TAddToFriendsResponse>(again->wire.Receive().body).result,
            schema::TAddFriendResult::success);
  // One push means that the other player was asked only once, though the request arrived twice.
  EXPECT_EQ(other->Pushes<schema::TEventType::friend_>().size(), 1u);
}

TEST_F(CoreTest, APurchaseIsPaidOnceThoughTheLineBreaksTwice) {
  const auto add = [](const char* coins) {
    return schema::Encode(schema::TCheatAddRequest{.itemId = coins, .doublingOnFirstBuy = false});
  };
  const uint16_t first = player->wire.nextSequence;
  // The player has 100 coins, so this fails and changes nothing. A failed call isn't done, and
  // when it comes again it is tried anew.
  EXPECT_TRUE(player->wire.Exchange(TRpcMethod::cheat_add, add("Coin#-500")).failed);  // too poor
  EXPECT_FALSE(player->wire.Exchange(TRpcMethod::cheat_add, add("Coin#1000")).failed);

  // Both replies got lost, then only the second one.
  for (const int received : {0, 1}) {
    auto again = std::make_unique<TestPlayer>(server->Port(), folder.Path(), player.get());
    // The sum is an int, and the cast lets it wrap around as the 16-bit numbers do.
    again->wire.nextSequence = uint16_t(first + received);
    // Now there are 1100 coins, so the purchase that failed before goes through and leaves 600.
    // The 1000 coins after it were already given, and only their reply is repeated.
    if (received == 0) again->wire.Send(TRpcMethod::cheat_add, add("Coin#-500"));
    again->wire.Send(TRpcMethod::cheat_add, add("Coin#1000"));
    again->wire.Send(TRpcMethod::get_time, schema::Encode(schema::TTimeRequest()));
    // The first round sent three calls and the second one two, so the count starts at what had
    // been received.
    for (int reply = received; reply < 3; reply++) EXPECT_FALSE(again->wire.Receive().failed);
  }
  player = Join(player.get());
  player->Sync();
  // That is 600. Paying twice would leave 100, and giving the coins twice 1600.
  EXPECT_EQ(player->Has(schema::TCashType::Coin), 100 - 500 + 1000);
}

TEST_F(CoreTest, ACallThatOnlyLooksResentIsCarriedOut) {
  uint16_t first = player->wire.nextSequence;
  player->Do<TRpcMethod::set_name>({.name = "A"});
  player->Do<TRpcMethod::set_name>({.name = "B"});

  // Another start of the game, whose numbers begin anew.
  auto again = std::make_unique<TestPlayer>(server->Port(), folder.Path(), player.get());
  again->wire.nextSequence = first;
  // Number and content are those of the first renaming. But get_time follows where a client that
  // sends its calls again would have the renaming to B.
  again->wire.Send(TRpcMethod::set_name, schema::Encode(schema::TSetPlayerNameRequest{.name = "A"}));
  again->wire.Send(TRpcMethod::get_time, schema::Encode(schema::TTimeRequest()));
  // Takes both replies, because the second is received only if the first has not failed.
  EXPECT_FALSE(again->wire.Receive().failed || again->wire.Receive().failed);
  again->Sync();
  // If the call had been taken for an old one, its reply would have been repeated and the name
  // would still be B.
  EXPECT_EQ(again->half.name, "A");
}

TEST_F(CoreTest, AFullDiskRefusesCallsAndKeepsTheConnection) {
  player->Do<TRpcMethod::save>(
      {.clientProfile =
           schema::ClientProfile{}});  // whose reply the question for the time after the next login forgets
  auto again = std::make_unique<TestPlayer>(server->Port(), folder.Path(), player.get());
  rlimit usual{};
  getrlimit(RLIMIT_FSIZE, &usual);
  // The server runs in this process, so its writes fall under the limit as well. Unless the signal
  // is ignored, the first of them would end the test program.
  std::signal(SIGXFSZ, SIG_IGN);
  // With 0 no file can be written at all. Sockets have no such limit, so the connection goes on.
  const rlimit full{0, usual.rlim_max};
  setrlimit(RLIMIT_FSIZE, &full);
  // Needs an answer though the server fails to forget the old reply. That failure is only logged,
  // as the server's own work.
  again->Do<TRpcMethod::get_time>();
  // The result is kept and checked after the limit is lifted, or a message about a failure could
  // not be written to a file either.
  const bool isRenamed = again->Try<TRpcMethod::set_name>({.name = "A"}).has_value();
  setrlimit(RLIMIT_FSIZE, &usual);
  EXPECT_FALSE(isRenamed);
  // The same connection works again as soon as there is room, without a new login.
  again->Do<TRpcMethod::set_name>({.name = "A"});
  EXPECT_GT(log.Take("set_name failed"), 0);
  EXPECT_GT(log.Take("The server's own work failed"), 0);
  log.Take("Checkpoints fail");  // if one was due in that moment
}

TEST_F(CoreTest, AConnectionThatDoesNotReadIsNotRead) {
  PlainSocket deaf(server->Port());
  deaf.Upgrade();
  std::string requests = PlainSocket::Framed(
      TRpcMethod::auth,
      schema::Encode(schema::TAuthRequest{.profileId = player->id, .profileSecret = player->secret}));
  requests += PlainSocket::Framed(TRpcMethod::get_time, schema::Encode(schema::TTimeRequest()));
  constexpr int configRequests = 1000;  // their replies are far more than the system's buffers hold
  for (int i = 0; i < configRequests; i++)
    requests += PlainSocket::Framed(TRpcMethod::get_config, std::string(1, '\0'));
  // Everything goes out at once, with the renaming last. The server gets to it only after it has
  // dealt with all the requests for the configuration, whose replies nobody takes.
  deaf.Write(requests + PlainSocket::Framed(TRpcMethod::set_name,
                                            schema::Encode(schema::TSetPlayerNameRequest{.name = "Late"})));

  // Connections take turns, so the deaf one could have had all its calls by the end of these.
  auto other = Join();
  auto name = [&] {
    return *other->Do<TRpcMethod::get_profile_preview>({.targetProfileId = player->id}).preview->name;
  };
  // Twice as many calls as the deaf connection has waiting, so it had its turns. If it was still
  // not renamed, the server had stopped reading its calls.
  for (int i = 0; i < 2 * configRequests; i++) other->Do<TRpcMethod::get_time>();
  EXPECT_NE(name(), "Late");

  // Once someone takes the replies, the server goes on with the waiting calls until it comes to
  // the name.
  std::thread reader([&] {
    while (!deaf.Read().empty()) {
    }
  });
  while (name() != "Late") {
  }
  // The reader stops only when the connection is closed, and that is the server's part. Joining
  // the thread first would wait forever.
  server = nullptr;
  reader.join();
}

TEST_F(CoreTest, StrangersGetNeitherTimeNorRoom) {
  PlainSocket page(server->Port());
  // Browsers add an Origin when a web page opens a WebSocket. The server hangs up on it without an
  // answer.
  EXPECT_EQ(page.Upgrade("Origin: https://example.com\r\n"), "");

  Wire talkative(server->Port());
  // Far more than a registration needs. Before the login the server closes the connection instead
  // of taking so much in.
  talkative.Send(TRpcMethod::registration, std::string(100'000, '?'));
  EXPECT_TRUE(talkative.WaitUntilClosed());

  Start({.loginTime = std::chrono::milliseconds(50)});
  // Neither a connection that says nothing nor a WebSocket without a login may stay beyond the 50
  // milliseconds. Both lines wait for the server to hang up.
  EXPECT_EQ(PlainSocket(server->Port()).Read(), "");
  EXPECT_TRUE(Wire(server->Port()).WaitUntilClosed());
}

// Writes a certificate signed with its own key and valid for an hour from now, and the key without
// a password. It names nobody, so it suits only clients that don't check whom they talk to.
void WriteCertificate(const std::string& certificateFile, const std::string& keyFile) {
  EVP_PKEY* key = EVP_EC_gen("P-256");
  X509* certificate = X509_new();
  X509_gmtime_adj(X509_getm_notBefore(certificate), 0);
  X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
  X509_set_pubkey(certificate, key);
  // The signature covers the times and the public key, so it has to come after them.
  X509_sign(certificate, key, EVP_sha256());
  FILE* file = std::fopen(certificateFile.c_str(), "w");
  PEM_write_X509(file, certificate);
  std::fclose(file);
  file = std::fopen(keyFile.c_str(), "w");
  PEM_write_PrivateKey(file, key, nullptr, nullptr, 0, nullptr, nullptr);
  std::fclose(file);
  // The certificate holds its own reference to the key, so both have to be freed.
  X509_free(certificate);
  EVP_PKEY_free(key);
}

TEST_F(CoreTest, OnePortTakesPlainAndEncryptedConnections) {
  const std::string certificate = folder.Path() / "certificate.pem", key = folder.Path() / "key.pem";
  WriteCertificate(certificate, key);
  Start({.certificateFile = certificate, .keyFile = key});
  // A player without encryption still gets in on the same port after it has a certificate.
  Join();

  // A client context checks no certificate unless told to, so the one made above is accepted.
  SSL_CTX* context = SSL_CTX_new(TLS_client_method());
  BIO* connection = BIO_new_ssl_connect(context);
  BIO_set_conn_hostname(connection, Format("127.0.0.1:{0}", server->Port()).c_str());
  // The first write also connects and shakes hands, so a failure of either shows up as an empty
  // answer below.
  BIO_puts(connection, "GET /status HTTP/1.1\r\nHost: here\r\n\r\n");
  char answer[4096] = {};
  // One byte less than the array has, so that the zero at the end stays and the answer can be read
  // as text.
  BIO_read(connection, answer, sizeof answer - 1);
  EXPECT_TRUE(std::string_view(answer).starts_with("HTTP/1.1 200")) << answer;
  BIO_free_all(connection);
  SSL_CTX_free(context);
  // A key is no certificate. The server has to refuse to start rather than go on without
  // encryption.
  EXPECT_THROW(Start({.certificateFile = key, .keyFile = key}), std::runtime_error);
}

TEST_F(CoreTest, OneStrangerCannotFillTheDisk) {
  isForDevelopers = false;
  Start();
  player = Join();
  // Packed into a few hundred bytes.
  schema::ClientProfile half;
  half.achievements.Edit().achievementStates =
      Rows<schema::AchievementState>(400'000, std::make_shared<schema::AchievementState>());
  // OversizedClientHalvesAreRefused saves as many rows on a developers' server. Here the limit is
  // lower, and it counts the unpacked size.
  player->Refused<TRpcMethod::save>({.clientProfile = half}, "failed");
  player->Refused<TRpcMethod::registration>({}, "failed");  // one for each connection
  int accounts = 0;
  // Each round registers over a new connection, all from the same address, until the server
  // refuses. The assertion ends the loop if it never does.
  while (!Wire(server->Port()).Exchange(TRpcMethod::registration, std::string(1, '\0')).failed)
    ASSERT_LT(++accounts, 1000);
  // The limit must not be too tight either, as many players can share one address.
  EXPECT_GT(accounts, 100);
  Join(player.get());  // those who have an account still get in
}

TEST_F(CoreTest, CallsThatWaitTakeLittleMemory) {
  const uint16_t first = player->wire.nextSequence;
  const std::string tokens[] = {player->Do<TRpcMethod::gen_auth_token>().token,
                                player->Do<TRpcMethod::gen_auth_token>().token};

  // Between the two comes too much to be kept.
  auto again = std::make_unique<TestPlayer>(server->Port(), folder.Path(), player.get());
  const auto askAgain = [&](int call) {
    // Gives the call the number it had the first time: 0 stands for the first token, 1 for the
    // second.
    again->wire.nextSequence = uint16_t(first + call);
    again->wire.Send(TRpcMethod::gen_auth_token,
                     schema::Encode(schema::TGenerateAuthenticationTokenRequest()));
  };
  const auto receivedToken = [&] {
    return *schema::Decode<schema::TGenerateAuthenticationTokenResponse>(again->wire.Receive().body).token;
  };
  askAgain(0);
  // Leaves a gap, so that none of the following calls has a number that was used before.
  again->wire.nextSequence += 10;
  // Together 1.5 million bytes, sent without a get_time that would end the wait. The server has to
  // stop waiting by itself and answer what it has.
  for (int i = 0; i < 5; i++) again->wire.Send(TRpcMethod::save, std::string(300'000, '\0'));
  EXPECT_EQ(receivedToken(), tokens[0]);
  for (int i = 0; i < 5; i++) again->wire.Receive();
  askAgain(1);
  again->wire.Send(TRpcMethod::get_time, schema::Encode(schema::TTimeRequest()));
  // The second token's reply must still be known after all those other calls, or a third token
  // would come.
  EXPECT_EQ(receivedToken(), tokens[1]);
}

// Or one account could have as many calls wait as it has connections.
TEST_F(CoreTest, CallsWaitOnlyForTheLatestLogin) {
  uint16_t first = player->wire.nextSequence;
  player->Do<TRpcMethod::gen_auth_token>();
  player->Do<TRpcMethod::set_name>({.name = "A"});

  auto again = std::make_unique<TestPlayer>(server->Port(), folder.Path(), player.get());
  again->wire.nextSequence = first;
  again->wire.Send(TRpcMethod::gen_auth_token, schema::Encode(schema::TGenerateAuthenticationTokenRequest()));
  // No get_time follows, so both calls are still waiting when the next login comes. It ends their
  // wait, and both fail instead of staying in memory.
  again->wire.Send(TRpcMethod::save, std::string(1, '\0'));
  const auto latest = Join(player.get());
  EXPECT_TRUE(again->wire.Receive().failed && again->wire.Receive().failed);
}

TEST_F(CoreTest, SocialAccountsLeadBackToTheirPlayer) {
  schema::TSocialNetwork identity{.type = schema::TSocialNetworkType::Facebook, .id = "1234"};
  player->Do<TRpcMethod::bind_socnet>(identity);
  auto other = Join();
  // Binding an identity that belongs to someone else doesn't move it. The reply shows whose it is,
  // so that the player can choose between the accounts.
  EXPECT_EQ(*other->Try<TRpcMethod::bind_socnet>(identity)->otherAccount->generatedName,
            *player->half.generatedName);
  other->Refused<TRpcMethod::unbind_socnet>(identity, "false");
  // Only "1234" is bound to a player, and the unknown "5" is left out without an error.
  EXPECT_EQ(other->Do<TRpcMethod::get_friendlist>({.facebookIds = {"1234", "5"}}).facebookFriendList.size(),
            1u);
  EXPECT_EQ(other->Do<TRpcMethod::auth_by_social_network>({.socialNetwork = identity}).profileId, player->id);
  // The other player's own account has no binding. That one is found shows that the connection now
  // speaks for the account it was led to.
  EXPECT_EQ(other->Do<TRpcMethod::get_bindings>().bindings.size(), 1u);

  // Therefore this erases the first player's account, and the binding goes with it.
  other->Do<TRpcMethod::forget_me>();
  EXPECT_FALSE(other->Do<TRpcMethod::auth_by_social_network>({.socialNetwork = identity}).profileId.IsSet());
}

TEST_F(CoreTest, AccountsOfTheFirstServersSurvive) {
  // The server has to let go of the database before its file is removed.
  server = nullptr;
  fs::remove(folder.Path() / "accounts.sqlite");
  schema::ServerProfile half{
      .name = "Veteran", .fund = schema::TFund{.values = {{schema::TCashType::Coin, 2000}}}, .level = 1};
  AddRow(half.cars, {.baseId = schema::CarBaseId::Slugward_V02, .carModel = schema::CarModel::Slugward});
  {
    Database old(folder.Path() / "accounts.sqlite");
    // These tables have no version number, which SQLite then gives as 0, so the update has to go
    // through all its steps.
    old.Execute(
        "CREATE TABLE accounts (id BLOB PRIMARY KEY, profile BLOB NOT NULL, name TEXT);"
        "CREATE TABLE secrets (account BLOB NOT NULL REFERENCES accounts ON DELETE CASCADE, hash BLOB NOT NULL)");
    for (std::string id : {AccountId(player->id), std::string("twin")})  // tags were not unique
      old.Run("INSERT INTO accounts (id, profile) VALUES (?, ?)", id,
              schema::Encode(schema::Profile{.id = ToBytes(id),
                                             .clientPart = schema::ClientProfile{.lastSaveTimestamp = 7},
                                             .serverPart = half,
                                             .playerTag = "SAMETAG2"}));
    // Only the hash of the secret is stored. With it the player can log in to the old account
    // below.
    old.Run("INSERT INTO secrets VALUES (?, ?)", AccountId(player->id), Sha256(AccountId(player->secret)));
  }
  Start();
  auto veteran = Join(player.get());
  schema::Profile profile = *veteran->Do<TRpcMethod::sync>().profile;
  EXPECT_EQ(profile.clientPart->lastSaveTimestamp, 7);
  EXPECT_EQ(profile.serverPart->fund->values[schema::TCashType::Coin], 2000);
  // The old profile had no boxes and no daily tasks. Both must be filled in, while the coins and
  // the time of the last save stay as they were.
  EXPECT_EQ(profile.serverPart->lootboxInventory->slots.size(), 5u);
  EXPECT_FALSE(profile.serverPart->dailyTasksState->currentProgresses.empty());
  // Two accounts came with the same tag. The one that the veteran has after the update must lead
  // to him alone.
  EXPECT_EQ(
      veteran->Do<TRpcMethod::get_profile_preview>({.targetPlayerTag = profile.playerTag}).preview->profileId,
      player->id);

  server = nullptr;
  // A database from a later server may hold what this one doesn't understand, so it must not start
  // on it.
  Database(folder.Path() / "accounts.sqlite").Execute("PRAGMA user_version = 1000");
  EXPECT_THROW(Start(), std::runtime_error);
}

TEST_F(CoreTest, TheConfigurationMovesOnlyWithItsRounds) {
  // Builds the catalogue anew from the same files, as it would be so many days after the test's
  // beginning.
  auto fingerprintAfter = [&](int days) {
    return Catalogue("content", FromUnixTimeStampSeconds(timestamp) + std::chrono::days(days)).fingerprint;
  };
  EXPECT_EQ(fingerprintAfter(6), catalogue.fingerprint);
  EXPECT_NE(fingerprintAfter(7), catalogue.fingerprint);
  Pass(std::chrono::days(7));
  // The client names the configuration it has. As that is now a week old, the reply brings the new
  // one.
  EXPECT_TRUE(player->Do<TRpcMethod::sync>({.configLastPersisted = catalogue.fingerprint}).clientConfig);
}

TEST_F(CoreTest, ANewDaysConfigurationHoldsAlsoWhereNothingCanBeWritten) {
  // Only the table of the seasons goes missing, under the running server. Keeping the new
  // configuration's seasons then fails, while accounts can still be read and written.
  Database(folder.Path() / "accounts.sqlite").Execute("ALTER TABLE seasons RENAME TO gone");
  PassDays(7);
  EXPECT_TRUE(player->Do<TRpcMethod::sync>({.configLastPersisted = catalogue.fingerprint}).clientConfig);
  // The failure is logged once, and players get the new configuration all the same.
  EXPECT_EQ(log.Take("The seasons' rewards can't be kept"), 1);
}

TEST_F(CoreTest, AServerWithoutThePortLeavesEverythingToTheOneThatHasIt) {
  const TemporaryFolder empty;
  // The port has to be taken before anything is created in the data folder, or a second server
  // started by mistake would touch the data of the first.
  EXPECT_THROW(
      GameServer({.port = server->Port(), .dataFolder = empty.Path(), .contentFolder = empty.Path()}),
      PortTaken);
  EXPECT_TRUE(fs::is_empty(empty.Path()));

  // And it writes nothing where its own configuration has not changed.
  server = nullptr;
  // Opened after the server has closed its own connection, so that its last writes don't count.
  Database database(folder.Path() / "accounts.sqlite");
  // This number changes when another connection has written, and it can be compared only within
  // one connection. That is why the same one asks before and after the start.
  const int64_t before = database.Run("PRAGMA data_version").Integer(0);
  Start();
  EXPECT_EQ(database.Run("PRAGMA data_version").Integer(0), before);
}

// A second one would be worth only a few parts.
TEST_F(CoreTest, WhatPlayersMeetEarlyGivesDifferentCars) {
  constexpr int earlyTrophies = 500;
  const schema::Prefabs& config = catalogue.prefabs;
  // Which source was the first to give a car. The same source may give it again, but a second one
  // is reported with both names.
  std::map<schema::CarBaseId, std::string> sources;
  const auto add = [&](const std::string& source, const Items& rewards) {
    for (const std::string& reward : rewards)
      if (const Item item = catalogue.ItemOf(reward); item.type == DropType::Car) {
        // An existing entry stays as it is, so the first source is the one compared with.
        const auto [other, isNew] = sources.emplace(item.As<schema::CarBaseId>(), source);
        EXPECT_TRUE(isNew || other->second == source) << reward << ": " << source << " and " << other->second;
      }
  };
  for (const auto& pack : config.carPacks)
    for (const schema::CarBaseId car : pack->cars) add("start", {ToText(car)});
  for (const auto& lesson : config.oneTimeRewards) add(lesson->id, lesson->rewardPool);
  for (const auto& chapter : config.campaignChapters) add(chapter->id, chapter->chapterCompletedReward);
  for (const auto& reward : config.newUserTasksRewards) add("rookie week", {reward->reward});
  for (const auto& step : config.trophyRoad)
    if (step->trophy < earlyTrophies) add("trophy road", step->awardItemIds);
  for (const auto& offer : config.offers) add(offer->name, offer->rewards);
  add("login calendar", config.firstDayLogin->rewards);
  for (const auto& level : config.seasonPass)
    if (level->level == 1) add("race pass", level->premiumReward);
}

// Or a player pays for a skin that he is given a little later. The skin selection says of all others that they come from
// the campaign.
TEST_F(CoreTest, ASkinIsEitherForSaleOrGivenByTheCampaign) {
  const schema::Prefabs& config = catalogue.prefabs;
  Items given;
  for (const auto& chapter : config.campaignChapters) {
    given.insert(given.end(), chapter->chapterCompletedReward->begin(),
                 chapter->chapterCompletedReward->end());
    for (const std::string& text : chapter->normalRewards)
      given.push_back(TryToParseStarsItem(text).value().item);
  }
  for (const auto& skin : config.carSkinList) {
    const std::string id = ToText(skin->carBaseId);
    const bool isForSale = FindRecord(config.shopItems, &schema::ShopItem::id, id + "_skin") != nullptr;
    // Exactly one of the two must hold. A skin that is both sold and given fails, and so does one
    // that can't be had at all.
    EXPECT_NE(isForSale, Contains(given, id)) << id;
  }
}

// Or whoever buys tickets would earn more in a minute than others in an hour of driving.
TEST_F(CoreTest, AutoRacesPayNoMoreThanTheirTicketsCost) {
  const schema::Prefabs& config = catalogue.prefabs;
  std::map<std::string, double> prices;  // in coins, where the shop is cheapest
  // An item without a price counts as nothing and is entered with 0, which no later sale raises.
  // So whatever prices are paid in has to be sold before worth is asked about it.
  const auto worth = [&](const Items& items) {
    double coins = 0;
    for (const std::string& text : items) {
      const Item item = catalogue.ItemOf(text);
      coins += prices[item.id] * double(item.count);
    }
    return coins;
  };
  const auto sell = [&](const std::string& text, double coins) {
    const Item item = catalogue.ItemOf(text);
    double& price = prices.try_emplace(item.id, coins).first->second;
    // Keeps the lowest price of a single piece. Ten for 500 start at 500 and come to 50, and five
    // for 200 then lower it to 40.
    price = std::min(price, coins / double(item.count));
  };
  sell("Coin#1", 1);
  for (const auto& pack : config.gearPacks) sell(pack->dropItemsIds->front(), pack->priceGold);
  for (const auto& deal : catalogue.rules.dailyDeals)
    if (!deal->price.empty()) sell(deal->item, worth(deal->price));
  // The price of an offer with several items can't be divided among them, so only single items
  // count.
  for (const auto& item : config.shopItems)
    if (item->dropItemsIds->size() == 1) sell(item->dropItemsIds->front(), item->priceGold);

  // Fails the test if the shop sells no tickets, where a price of 0 would make every race look too
  // generous.
  const double ticket = prices.at("AutoraceTicket");
  // A short break doubles what any campaign race pays; only three daily challenges a day have one.
  constexpr int shortBreak = 2;
  // At 40 coins for a ticket, a race that costs two tickets may pay 40 coins, because the short
  // break makes 80 of them.
  for (const auto& race : config.campaignRacesPrefab)
    EXPECT_LE(shortBreak * worth(race->oneStarRepeatableRewards), ticket * race->costInAutoTickets)
        << *race->id;
  // A daily challenge leads to its event, and the event to the goal that has the rewards. They are
  // compared as they are, without the break's doubling.
  for (const auto& step : config.dailyChallenge) {
    const auto race = FindRecord(config.gameEventPrefabs, &schema::TGameEventPrefab::id, step->gameEventId);
    const auto goal =
        FindRecord(config.dailyChallengeGoals, &schema::TDailyChallengeGoal::id, race->dcGoalId);
    EXPECT_LE(worth(goal->rewards), ticket * race->costInAutoTickets) << *race->id;
  }
}

TEST(Configuration, AReferenceThatLeadsNowhereNamesFileAndEntry) {
  // Each case is the text of an additional file and a part of the message it must cause. Positions
  // such as trophyRoad[1] count within that file. Some cases are wrong only together with the
  // game's own content, such as a second league_1 or another trophy 30.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"trophyRoad": [{"trophy": 1, "awardItemIds": ["Gear"]}, {"trophy": 2, "awardItemIds": ["Gold#5"]}]})",
       R"(added.json: trophyRoad[1].awardItemIds: "Gold#5")"},
      {R"({"carPacks": [{"id": "pack", "cars": ["Towgrip_V01"]}]})",
       R"(added.json: carPacks[0].cars: "Towgrip_V01")"},
      {R"({"campaignChapters": [{"id": "new", "normalRaces": ["race_9_9"]}]})", R"(normalRaces: "race_9_9")"},
      {R"({"campaignChapters": [{"id": "new", "normalRaces": ["race_1_1", "race_1_1", "race_1_1", "race_1_1",
                                                              "race_1_1", "race_1_1", "race_1_1", "race_1_1",
                                                              "race_1_1"]}]})",
       R"("new" has more races than the campaign's map)"},
      {R"({"leagueRewardGroups": [{"id": "pool", "rewardPool": ["Gear%5"]}]})", R"("Gear%5" is no box)"},
      {R"({"offers": [{"startDate": "2027-01-04"}]})", R"("2027-01-04" is no date)"},
      {R"({"leagues": [{"id": "league_1"}]})", R"(leagues has "league_1" twice)"},
      {R"({"mailTemplates": [{"key": "Late", "creationTime": "9 o'clock"}]})",
       R"(added.json: mailTemplates[0].creationTime: "9 o'clock" is no time of day)"},
      {R"({"mailTemplates": [{"key": "DailyTickets"}]})", R"("DailyTickets" has no creationTime)"},
      {R"({"globalEvents": [{"showStartAt": "7.12.2026-00:00", "startsAt": "07.12.2026 00:00",
                             "shopOnlyStartAt": "14.12.2026-00:00"}]})",
       R"(globalEvents[0].startsAt: "07.12.2026 00:00" is no event time)"},
      {R"({"globalEvents": [{"startsAt": "07.12.2026-00:00"}]})", "globalEvents[0].endsAt is missing"},
      {R"({"gameEventPrefabs": [{"id": "new", "durationHours": 24, "customStartDay": 31, "customStartMonth": 2,
                                 "customStartYear": 2027}]})",
       R"("new" has no real date)"},
      {R"({"trophyRoad": [{"trophy": 1, "awardItemIds": ["UVP#5"]}]})", R"("UVP#5" is no road reward)"},
      {R"({"trophyRoad": [{"trophy": 1, "awardItemIds": ["vehicle_box_city"]}]})", "is no road reward"},
      {R"({"trophyRoad": [{"trophy": 1}]})", "trophyRoad[0].awardItemIds is missing"},
      {R"({"trophyRoad": [{"trophy": 30, "awardItemIds": ["Gear#5"]}]})", "trophyRoad has trophy 30 twice"},
      {R"({"playerLevels": [{"number": 32}]})", "added.json: playerLevels has no number 31 before 32"},
      {R"({"offers": [{"id": "sold", "rewards": ["Gear#5"]}]})", R"(added.json: "sold" can't be had)"},
      {R"({"offers": [{"id": "short", "free": true, "startDate": "04.01.2027", "endDate": "03.01.2027"}]})",
       R"("short" ends before it starts)"},
      {R"({"offers": [{"id": "open", "free": true, "startDate": "04.01.2027"}]})", R"("open" needs both)"},
      {R"({"offers": [{"id": "single", "free": true, "type": "super_offer", "startDate": "04.01.2027",
                       "endDate": "04.01.2027"}]})",
       R"("single" isn't one of three super offers)"},
      {R"({"seasonsConfig": [{"seasonId": "new", "startTime": "04.01.2027 00:00:00", "endTime": "04.01.2026 00:00:00"}]})",
       "added.json: seasonsConfig[0] ends before it starts"},
      {R"({"globalEvents": [{"id": "new", "startsAt": "07.12.2026-00:00", "endsAt": "07.12.2026-00:00"}]})",
       R"("new" ends before it starts)"},
      {R"({"firstDayLogin": {"days": 14, "rewards": ["Gear#1", "Gear#2", "Gear#3", "Gear#4", "Gear#5", "Gear#6",
                                                     "Gear#7", "Barkburner_V01"]}})",
       "added.json: firstDayLogin: the page has seven days"},
      {R"({"dailyLoginRewards": [{"date": "01.01.2027", "rewards": ["Barkburner_V01"]}]})",
       R"("Barkburner_V01" is no card reward)"},
      {R"({"seasonPass": [{"seasonId": "new", "level": 1, "freeReward": ["Gear#5", "Gear#5"]}]})",
       "seasonPass[0] has one reward twice"},
      {R"({"newUserTasks": [{"day": 8, "taskId": "open_box_1"}]})", "newUserTasks[0] isn't for one of"},
      {R"({"shopItems": [{"id": "shop_vehicle_box_city", "dropItemsIds": ["vehicle_box_city", "Gear#5"]}]})",
       R"("shop_vehicle_box_city" is opened where it is bought)"},
      {R"({"leagues": [)", "added.json"},
  };
  TemporaryFolder content;
  // Works on a copy, so that the faulty file never gets into the real content.
  fs::copy("content/prefabs", content.Path() / "prefabs", fs::copy_options::recursive);
  for (auto [text, expected] : cases) {
    // Replaces the file of the case before, so each fault stands alone beside the real content.
    content.Write("prefabs/added.json", text);
    try {
      // Checks at one fixed time, so that the result doesn't depend on the day of the test.
      Catalogue(content.Path(), DateTime());
      // Reached only if the catalogue accepted the fault.
      ADD_FAILURE() << text;
    } catch (const std::runtime_error& error) {
      EXPECT_NE(std::string(error.what()).find(expected), std::string::npos) << error.what();
    }
  }
}

TEST(ServerProgram, LeavesAnExistingFolderAsItIsAndMovesItsClock) {
  TemporaryFolder folder;
  constexpr fs::perms shared = fs::perms::owner_all | fs::perms::group_read | fs::perms::group_exec;
  fs::permissions(folder.Path(), shared);
  GTEST_FLAG_SET(brief,
                 false);  // with it, the server's log is held back; every test begins with it as it was
  testing::internal::CaptureStderr();  // which the server inherits
  // Port 0 lets the system choose a free one, which process.port then tells.
  ServerProcess process(folder.Path(), 0, {"--days-ahead", "30"});
  // The folder keeps the group's rights that it had, but the database created in it gives the
  // group none.
  EXPECT_EQ(fs::status(folder.Path()).permissions(), shared);
  EXPECT_EQ(fs::status(folder.Path() / "accounts.sqlite").permissions() & fs::perms::group_all,
            fs::perms::none);

  TestPlayer player(process.port, folder.Path());
  DateTime time = FromUnixTimeStampMilliseconds(player.Do<TRpcMethod::get_time>().epochMilli);
  // The server's time was taken a moment before this one, so the difference is just under 30 days.
  // Rounding gives 30, where cutting off would give 29.
  EXPECT_EQ(std::chrono::round<std::chrono::days>(time - std::chrono::system_clock::now()).count(), 30);
  // The program was started without being told that it is for developers, so it hands out no
  // coins.
  player.Refused<TRpcMethod::cheat_add>({.itemId = "Coin#5"}, "failed");
  schema::TSocialNetwork identity{.type = schema::TSocialNetworkType::Facebook, .id = "1234"};
  player.Do<TRpcMethod::bind_socnet>(identity);
  player.Refused<TRpcMethod::auth_by_social_network>({.socialNetwork = identity}, "failed");
  // Compares the whole output, so the server may log nothing but the two refusals: neither its
  // start nor the calls that succeeded.
  EXPECT_EQ(
      testing::internal::GetCapturedStderr(),
      "WARNING cheat_add refused: INVALID_REQUEST, Only developers' servers answer this call\n"
      "WARNING auth_by_social_network refused: INVALID_REQUEST, Only developers' servers answer this call\n");
}

}  // namespace
}  // namespace zr
