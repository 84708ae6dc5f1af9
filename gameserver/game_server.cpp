/*
 * Answers games over a web socket and status requests over HTTP. Receive reads a message into a
 * frame, Answer handles it inside one database transaction, and the reply goes back under the
 * request's number, as a failure if something was thrown. Registration and login tie a
 * connection's session to an account; other calls need that session, load the profile, run a
 * handler on it and save it if it changed. Replies of changing calls are remembered, so that a
 * game which lost one can ask again without the change happening twice.
 */
#include "gameserver/game_server.h"

#include <openssl/sha.h>

#include <filesystem>
#include <unordered_map>

#include "gameserver/accounts.h"
#include "gameserver/handlers.h"
#include "platform/core/log.h"
#include "platform/maths/random.h"
#include "platform/network/web_server.h"
#include "schema/types/account.h"
#include "schema/types/settings.h"
#include "server/config/config_text.h"
#include "server/rpc/rpc_frames.h"

namespace zr {
namespace {

using schema::TRpcErrorCode;
using schema::TRpcMethod;

// 4,194,304, the bound for a message on the socket and again for the frame read from it.
constexpr size_t longestRequest = 4 << 20;  // bytes

std::string Text(const schema::Bytes& bytes) { return {bytes.begin(), bytes.end()}; }
schema::Bytes Bytes(const std::string& text) { return {text.begin(), text.end()}; }

// Only compared, never read as a moment: another text gives another number.
int64_t Fingerprint(const schema::Prefabs& prefabs) {
  std::string bytes = schema::Encode(prefabs);
  unsigned char hash[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), hash);
  int64_t number;
  std::memcpy(&number, hash, sizeof number);
  // Clearing the sign bit and setting the lowest one makes the number positive and never 0: a hash
  // that begins with eight zero bytes gives 1.
  return (number & INT64_MAX) | 1;
}

}  // namespace

struct GameServer::State {
  // One connection of a game.
  struct Session {
    std::string account;  // empty until it has logged in
    DateTime loginTime;
    bool resending = false;   // between a login and its get_time, where calls come again whose reply got lost
    bool isFirstCall = true;  // since the login
    bool replaced = false;    // another device has logged in to the account since
  };

  explicit State(Settings given)
      : settings(std::move(given)),
        database(settings.dataFolder + "/accounts.sqlite"),
        prefabs(ReadPrefabs(settings.contentFolder, Now())),
        configLastPersisted(Fingerprint(prefabs)),
        server({.port = settings.port, .socketPath = "/api", .longestMessage = longestRequest},
               {.onRequest = [this](const HttpRequest& request) { return AnswerWeb(request); },
                .onMessage = [this](const WebServer::ConnectionPtr& from, std::string message,
                                    bool) { Receive(from, message); },
                .onClose = [this](const WebServer::ConnectionPtr& from) { sessions.erase(from); }}) {}

  DateTime Now() const {
    return settings.clock ? settings.clock()
                          : std::chrono::time_point_cast<TimeSpan>(std::chrono::system_clock::now());
  }

  // Looked up at each call, so creating or deleting the file takes effect without a restart.
  bool IsUnderMaintenance() const { return std::filesystem::exists(settings.dataFolder + "/maintenance"); }

  HttpResponse AnswerWeb(const HttpRequest& request) const {
    // A prefix is enough, so a query after the path is accepted too.
    if (!request.url.starts_with("/status")) return {.status = 404};
    return {.status = IsUnderMaintenance() ? 503 : 200};
  }

  void Receive(const WebServer::ConnectionPtr& from, const std::string& message) {
    RequestFrame request;
    try {
      request = RequestFrame::Read(message, longestRequest);
    } catch (const std::exception& error) {  // nobody can be told without a number
      return LogWarning("Frame dropped: {0}", error.what());
    }
    std::string reply;
    uint8_t flags = ServerFrame::Success;
    try {
      reply = Answer(sessions[from], request);
    } catch (const Refusal& refusal) {
      LogWarning("{0} refused: {1}, {2}", request.method, refusal.code, refusal.what());
      flags = ServerFrame::Failure;
      reply =
          schema::Encode(schema::TRpcException{.errorCode = refusal.code, .errorMessage = refusal.what()});
    } catch (const std::exception& error) {
      LogError("{0} failed: {1}", request.method, error.what());
      flags = ServerFrame::Failure;
      reply = schema::Encode(
          schema::TRpcException{.errorCode = TRpcErrorCode::TECHNICAL_ERROR, .errorMessage = error.what()});
    }
    // A reply of 1024 bytes goes without the flag, one of 1025 with it; failures are held to the
    // same limit.
    if (reply.size() > 1024) flags |= ServerFrame::Compressed;
    from->Send(ServerFrame{flags, request.sequence, uint16_t(request.method), reply}.Write());
  }

  std::string Answer(Session& session, const RequestFrame& request) {
    if (IsUnderMaintenance()) throw Refusal(TRpcErrorCode::MAINTENANCE, "The server is being looked after");
    // Opened before an account is read or written, so that what the call stores is committed
    // together; an exception passes by Commit.
    Database::Transaction transaction(database);
    std::string reply;
    if (request.method == TRpcMethod::registration)
      reply = Register(session, schema::Decode<schema::TRegistrationRequest>(request.body));
    else if (request.method == TRpcMethod::auth)
      reply = Login(session, schema::Decode<schema::TAuthRequest>(request.body));
    else
      reply = AnswerPlayer(session, request);
    transaction.Commit();
    return reply;
  }

  std::string AnswerPlayer(Session& session, const RequestFrame& request) {
    if (session.account.empty()) throw Refusal(TRpcErrorCode::NON_AUTHENTICATED, "Not logged in");
    if (session.replaced)
      throw Refusal(TRpcErrorCode::CONCURRENT_ACCESS, "The account is in use on another device");
    Handler handler = FindHandler(request.method);
    if (!handler)
      throw Refusal(TRpcErrorCode::INVALID_REQUEST, "This server doesn't answer " + ToText(request.method));

    // Numbers begin anew with every start of the game, so only the whole request tells that it is the same call.
    std::string call = Format("{0} {1} ", uint16_t(request.method), request.sequence) + request.body;
    // Read and cleared in one step, and only once a handler is found, so the first such call after
    // a login is the one that sees true.
    bool isFirstCall = std::exchange(session.isFirstCall, false);
    if (request.method == TRpcMethod::get_time) {
      // From here on calls are taken as new and run without a look at the remembered replies.
      session.resending = false;
      // Nothing came again, so no reply is missing; the next game's calls must not be taken for these.
      if (isFirstCall) accounts.ForgetReplies(session.account);
    }
    // A known reply goes back without running the handler, so a purchase whose answer got lost is
    // not paid twice.
    if (session.resending)
      if (std::optional<std::string> known = accounts.FindReply(session.account, call)) return *known;

    schema::Profile profile = accounts.Load(session.account);
    // Handlers don't report changes; the encoded profile before and after shows them. A call that
    // changed nothing is neither saved nor remembered, as it can simply run again.
    std::string before = schema::Encode(profile);
    Player player{session.account, profile, accounts, prefabs, configLastPersisted, Now(), session.loginTime};
    std::string reply = handler(player, request.body);
    if (schema::Encode(profile) != before) {
      accounts.Save(session.account, profile);
      accounts.Remember(session.account, call, reply);
    }
    return reply;
  }

  // With a token from another device, the account moves to this one.
  std::string Register(Session& session, const schema::TRegistrationRequest& request) {
    Accounts::Credentials credentials;
    if (!request.authenticationToken.empty()) {
      auto account = accounts.UseToken(request.authenticationToken, ToUnixTimestamp(Now()));
      if (!account)
        throw Refusal(TRpcErrorCode::INVALID_AUTHENTICATION_TOKEN, "The token is unknown or has expired");
      credentials = {*account, accounts.AddSecret(*account)};
    } else {
      schema::Profile profile = NewProfile(prefabs, Now());
      credentials = accounts.Create(profile);
      // Needs the account to exist already, as it loads and saves the profile by its id.
      NameByChance(credentials.id);
    }
    // Registering also logs the connection in, so the game needs no auth call after it.
    Enter(session, credentials.id);
    return schema::Encode(schema::TRegistrationResponse{.profileId = Bytes(credentials.id),
                                                        .profileSecret = Bytes(credentials.secret),
                                                        .country = schema::TCountry{}});
  }

  std::string Login(Session& session, const schema::TAuthRequest& request) {
    std::string account = Text(request.profileId);
    if (!accounts.IsSecret(account, Text(request.profileSecret)))
      throw Refusal(TRpcErrorCode::TECHNICAL_ERROR, "Failed to find player");
    Enter(session, account);
    return schema::Encode(schema::TAuthResponse{});
  }

  // Gives the account to this connection. The marking must come before the assignment: a
  // connection that logs in again to the same account marks itself as well, and the fresh session
  // clears that. The new session also has `isFirstCall` true again and stays in `resending` until
  // get_time.
  void Enter(Session& session, const std::string& account) {
    for (auto& [connection, other] : sessions)
      if (other.account == account) other.replaced = true;
    session = {.account = account, .loginTime = Now(), .resending = true};
  }

  void NameByChance(const std::string& account) {
    const auto& words = *prefabs.namePrefabs;
    if (words.empty()) return;
    // Draws of "Red", "Fox" and 7 give "RedFox7". Numbers run from 1 to 99, and both words may be
    // the same. If 100 names in a row are taken, the profile stays as NewProfile made it.
    for (int attempt = 0; attempt < 100; attempt++) {
      auto word = [&] { return words[size_t(random.Range(0, int(words.size())))]->id; };
      schema::GeneratedName name{.first = word(), .second = word(), .number = random.Range(1, 100)};
      std::string text = Format("{0}{1}{2}", *name.first, *name.second, *name.number);
      if (accounts.IsNameTaken(text, account)) continue;
      schema::Profile profile = accounts.Load(account);
      profile.serverPart.Edit().generatedName = name;
      profile.serverPart.Edit().name = text;
      accounts.Save(account, profile);
      accounts.SetName(account, text);
      return;
    }
  }

  // Members are built in this order, whatever the constructor's list says: Now needs `settings`,
  // `accounts` needs `database`, and the fingerprint needs `prefabs`.
  const Settings settings;
  Database database;
  Accounts accounts{database};
  const schema::Prefabs prefabs;
  const int64_t configLastPersisted;
  Random random{uint64_t(Now().time_since_epoch().count())};
  std::unordered_map<WebServer::ConnectionPtr, Session> sessions;
  WebServer server;  // last: its thread uses the rest
};

GameServer::GameServer(Settings settings) : _state(std::make_unique<State>(std::move(settings))) {}
// Defined here, where State is complete, as the unique_ptr must be able to delete it.
GameServer::~GameServer() = default;
uint16_t GameServer::Port() const { return _state->server.Port(); }

}  // namespace zr
