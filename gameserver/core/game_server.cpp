#include "gameserver/core/game_server.h"

#include <filesystem>
#include <fstream>
#include <random>
#include <unordered_map>

#include "gameserver/calls/login.h"
#include "gameserver/calls/new_day.h"
#include "gameserver/core/handlers.h"
#include "gameserver/online/matchmaking.h"
#include "gameserver/store/checkpointer.h"
#include "gameserver/store/migrations.h"
#include "gameserver/store/replies.h"
#include "gameserver/store/season_archive.h"
#include "platform/core/log.h"
#include "platform/network/web_server.h"
#include "schema/enumerations/rpc.h"
#include "server/config/config_text.h"
#include "server/rpc/rpc_frames.h"

namespace zr {
namespace {

using schema::TRpcErrorCode;
using schema::TRpcMethod;

// Sizes in bytes.
constexpr size_t longestLogin = 16 << 10;
constexpr size_t longestRequest = 512 << 10;
constexpr size_t longestFrame = 1 << 20;  // a longer one ends the connection; below it the client is told
constexpr size_t longestUnpackedFrame = 4 << 20;
constexpr size_t shortestCompressedReply = 1024;
constexpr int mostNewAccounts = 200;    // from one address in an hour
constexpr size_t mostHeld = 256 << 10;  // of one account's calls

// Numbers begin anew with every start of the game, so only the whole request tells that it is the same call.
std::string IdentityOf(const RequestFrame& request) {
  return Format("{0} {1} ", uint16_t(request.method), request.sequence) + request.body;
}

std::string ReplyFrame(const RequestFrame& request, uint8_t flags, const std::string& body) {
  if (body.size() >= shortestCompressedReply) flags |= ServerFrame::Compressed;
  return ServerFrame{flags, request.sequence, uint16_t(request.method), body}.Write();
}

std::string FailureFrame(const RequestFrame& request, const schema::TRpcException& failure) {
  return ReplyFrame(request, ServerFrame::Failure, schema::Encode(failure));
}

}  // namespace

class GameServer::State {
 public:
  // A server that can't have the port touches neither the accounts nor the configuration: both are another one's.
  explicit State(Settings settings)
      : _settings(std::move(settings)),
        _server(
            WebServer::Settings{.address = _settings.address,
                                .port = _settings.port,
                                .socketPath = "/api",
                                .longestMessage = longestFrame,
                                .admission = {{.time = _settings.loginTime, .longestMessage = longestLogin}},
                                .tickInterval = _settings.tickInterval,
                                .certificateFile = _settings.certificateFile,
                                .keyFile = _settings.keyFile}),
        _services{Database(DatabaseFile()), Random(_settings.seed.value_or(std::random_device()()))} {
    Migrate(_services.database);
    _services.raceHosting.settings = _settings.raceHosting;
    _services.isForDevelopers = _settings.developer;
    LoadCatalogue(Now());
    KeepSeasons(Now());
    _server->Start(
        {.onRequest = [this](const HttpRequest& request) { return AnswerWeb(request); },
         .onMessage = [this](const Connection& from, std::string message, bool) { Receive(from, message); },
         .onClose = [this](const Connection& from) { Disconnect(from); },
         .onTick = [this] { Tick(); }});
  }
  ~State() {
    _server.reset();  // first, because its thread uses the rest
    // Race servers may have reported results since the last tick.
    RunByItself([&] { return Run(Now(), BookOnlineResults); });
  }

  uint16_t Port() const { return _server->Port(); }

  bool EndRaces() {
    _services.raceHosting.isEnding = true;
    return !_services.raceHosting.isInUse;
  }

 private:
  using Connection = WebServer::ConnectionPtr;
  using Pushes = std::vector<Call::PendingPush>;

  // One connection of a game.
  struct Session {
    Connection connection;
    std::string account;     // empty until it has logged in
    std::string device;      // as the replies know it
    int32_t day = 0;         // up to which the account has been rolled over
    bool replaced = false;   // another device has logged in to the account since
    bool resending = false;  // between a login and its get_time, where calls come again whose reply got lost
    std::vector<RequestFrame> held;  // see Receive
    size_t heldBytes = 0;            // since the login, answered or not
  };

  DateTime Now() const {
    return _settings.clock ? _settings.clock()
                           : std::chrono::time_point_cast<TimeSpan>(std::chrono::system_clock::now());
  }

  std::string DatabaseFile() const { return _settings.dataFolder + "/accounts.sqlite"; }
  std::string MaintenanceFile() const { return _settings.dataFolder + "/maintenance"; }
  bool IsUnderMaintenance() const { return std::filesystem::exists(MaintenanceFile()); }

  // Of the maintenance that has just refused a call and may be over by now.
  void TellTimes(schema::TRpcException& failure) const {
    std::error_code isOver;
    const auto start = std::filesystem::last_write_time(MaintenanceFile(), isOver);
    if (isOver) return;
    const auto passed = std::filesystem::file_time_type::clock::now() - start;
    failure.maintenanceStarted = int32_t(passed / std::chrono::seconds(1));
    if (int32_t minutes = 0; std::ifstream(MaintenanceFile()) >> minutes)
      failure.maintenanceEnds = failure.maintenanceStarted - minutes * 60;
  }

  HttpResponse AnswerWeb(const HttpRequest& request) const {
    if (!request.url.starts_with("/status")) return {.status = 404};
    return {.status = IsUnderMaintenance() ? 503 : 200, .body = "Zoomrails"};
  }

  // After a login, calls come again whose replies got lost, and a question for the time follows them. Replies are lost from the
  // end, so the latest remembered one is among them. If it isn't, a call that equals a remembered one is a new one of another
  // run of the game, which numbers its calls anew. All are therefore held until the question has come, however slow the line
  // is. Then they are answered together: the order in which replies are remembered stays the one in which they go out.
  void Receive(const Connection& from, const std::string& message) {
    RequestFrame request;
    try {
      request = RequestFrame::Read(message, _sessions.contains(from) ? longestUnpackedFrame : longestLogin);
    } catch (const std::exception& error) {  // without a number there is no call to answer
      return LogWarning("Frame dropped: {0}", error.what());
    }
    auto found = _sessions.find(from);
    if (found == _sessions.end()) {
      Session stranger{from};
      Reply(stranger, request);
      if (!stranger.account.empty()) _sessions.emplace(from, std::move(stranger));
      return;
    }
    Session& session = found->second;
    if (session.resending && request.method != TRpcMethod::get_time) {
      session.heldBytes += sizeof request + request.body.size();
      session.held.push_back(std::move(request));
      // No game sends more than this again. Whoever does gets the remembered replies.
      if (session.heldBytes > mostHeld) AnswerHeld(session);
      return;
    }
    if (session.resending) EndResending(session);
    Reply(session, request);
  }

  void EndResending(Session& session) {
    const int64_t latest = _replies.LatestOrder(session.device);
    session.resending =
        session.heldBytes > mostHeld || std::ranges::any_of(session.held, [&](const RequestFrame& held) {
          const auto known = _replies.Find(session.device, IdentityOf(held));
          return known && known->order == latest;
        });
    if (!session.resending) RunByItself([&] { return _replies.Forget(session.device, latest), Pushes(); });
    AnswerHeld(session);
    session.resending = false;
  }

  void AnswerHeld(Session& session) {
    for (const RequestFrame& held : std::exchange(session.held, {})) Reply(session, held);
  }

  void Reply(Session& session, const RequestFrame& request) {
    Pushes pushes;
    try {
      session.connection->Send(Answer(session, request, pushes));
    } catch (const Refusal& refusal) {
      LogWarning("{0} refused: {1}, {2}", request.method, refusal.code, refusal.what());
      schema::TRpcException failure{.errorCode = refusal.code, .errorMessage = refusal.what()};
      if (refusal.code == TRpcErrorCode::MAINTENANCE) TellTimes(failure);
      session.connection->Send(FailureFrame(request, failure));
    } catch (const std::exception& error) {
      TellFailure(session, request, error);
    }
    Send(pushes);
  }

  // Of the server itself, such as a full disk.
  static void TellFailure(const Session& session, const RequestFrame& request, const std::exception& error) {
    LogError("{0} failed: {1}", request.method, error.what());
    session.connection->Send(
        FailureFrame(request, {.errorCode = TRpcErrorCode::TECHNICAL_ERROR, .errorMessage = error.what()}));
  }

  void Send(const Pushes& pushes) {
    for (const Call::PendingPush& push : pushes)
      if (auto online = _connections.find(push.account); online != _connections.end())
        online->second->Send(ServerFrame{ServerFrame::Push, 0, uint16_t(push.type), push.body}.Write());
  }

  // Returns the reply's frame.
  std::string Answer(Session& session, const RequestFrame& request, Pushes& pushes) {
    if (IsUnderMaintenance()) throw Refusal("The server is being looked after", TRpcErrorCode::MAINTENANCE);
    if (request.body.size() > longestRequest) throw Refusal("The request is too long");
    DateTime now = Now();
    RenewCatalogue(now);
    if (IsLoginCall(request.method)) return AnswerLogin(session, request, now, pushes);

    if (session.account.empty()) throw Refusal("Not logged in", TRpcErrorCode::NON_AUTHENTICATED);
    if (session.replaced)
      throw Refusal("The account is in use on another device", TRpcErrorCode::CONCURRENT_ACCESS);
    const Handler* handler = FindHandler(request.method);
    if (!handler) throw Refusal("This server doesn't answer " + ToText(request.method));
    if (handler->isForDevelopers) RequireDeveloperServer();

    const bool asksForTime = request.method == TRpcMethod::get_time;
    if (session.resending)
      if (auto known = _replies.Find(session.device, IdentityOf(request))) {
        // Now it is the latest one. Where that can't be written, the player gets it all the same.
        RunByItself([&] {
          _replies.Remember(session.account, session.device, IdentityOf(request), known->reply);
          return Pushes();
        });
        return known->reply;
      }

    pushes = RollOver(session, now);
    Call call(_services, now);
    call.device = session.device;
    Player& player = call.PlayerOf(session.account);
    CorrectMoments(player);
    std::string reply = ReplyFrame(request, ServerFrame::Success, handler->answer(player, request.body));
    for (auto hook : AllHooks().answered) hook(player);
    // The question for the time never comes again.
    if (call.Store() && !asksForTime)
      _replies.Remember(session.account, session.device, IdentityOf(request), reply);
    std::ranges::move(call.Commit(), std::back_inserter(pushes));
    return reply;
  }

  void RequireDeveloperServer() const {
    if (!_settings.developer) throw Refusal("Only developers' servers answer this call");
  }

  std::string AnswerLogin(Session& session, const RequestFrame& request, DateTime now, Pushes& pushes) {
    // The request has no field for a proof from the social network, so whoever knew an identity would get its account.
    if (request.method == TRpcMethod::auth_by_social_network) RequireDeveloperServer();
    Call call(_services, now);
    auto [account, device, reply, isNew] = LogIn(call, request.method, request.body);
    if (account.empty()) return ReplyFrame(request, ServerFrame::Success, reply);
    if (isNew) CountNewAccount(session);
    if (!session.account.empty() && !session.replaced) Leave(call, session.account);
    if (call.IsOnline(account)) Leave(call, account);
    Player& player = call.PlayerOf(account);
    player.ContinueOrStartSession();
    StartNewDay(player);
    call.SetOnline(account, true);
    for (auto hook : AllHooks().login) hook(call, account);
    _replies.ForgetOldDevices(account);
    call.Store();
    pushes = call.Commit();
    // The client is about to ask for its whole state.
    std::erase_if(pushes, [&](const auto& push) { return push.account == account; });

    if (!session.replaced) _connections.erase(session.account);
    if (auto other = _connections.find(account); other != _connections.end()) {
      Session& earlier = _sessions.at(other->second);
      earlier.replaced = true;
      earlier.resending = false;
      AnswerHeld(earlier);
    }
    _connections[account] = session.connection;
    _services.raceHosting.reachedHosts[account] = session.connection->Host();
    session = {.connection = session.connection,
               .account = account,
               .device = device,
               .day = DayOf(now),
               .resending = _replies.LatestOrder(device) > 0};
    session.connection->Admit();
    return ReplyFrame(request, ServerFrame::Success, reply);
  }

  // Throws a Refusal for more than one person can want. Those of a household or a school share an address.
  void CountNewAccount(const Session& session) {
    if (_settings.developer) return;
    if (!session.account.empty()) throw Refusal("This connection has an account");
    const auto hour = std::chrono::floor<std::chrono::hours>(std::chrono::steady_clock::now());
    if (std::exchange(_newAccountsHour, hour) != hour) _newAccounts.clear();
    if (++_newAccounts[session.connection->Origin()] > mostNewAccounts)
      throw Refusal("Too many new accounts from this address");
  }

  void Leave(Call& call, const std::string& account) {
    call.SetOnline(account, false);
    for (auto hook : AllHooks().disconnect) hook(call, account);
  }

  void Disconnect(const Connection& connection) {
    auto ended = _sessions.extract(connection);
    if (!ended || ended.mapped().replaced) return;
    _connections.erase(ended.mapped().account);
    _services.raceHosting.reachedHosts.erase(ended.mapped().account);
    RunByItself([&] { return Run(Now(), [&](Call& call) { Leave(call, ended.mapped().account); }); });
  }

  void Tick() {
    DateTime now = Now();
    RenewCatalogue(now);
    for (auto& [connection, session] : _sessions) {
      RunByItself([&] { return session.replaced ? Pushes() : RollOver(session, now); });
    }
    for (auto hook : AllHooks().tick) RunByItself([&] { return Run(now, hook); });
  }

  // The roll-over is a call of its own, so that it stays when the player's call is refused.
  Pushes RollOver(Session& session, DateTime now) {
    if (session.day == DayOf(now)) return {};
    Pushes pushes = Run(now, [&](Call& call) {
      if (Player* player = call.FindPlayer(session.account)) StartNewDay(*player);
    });
    session.day = DayOf(now);
    return pushes;
  }

  Pushes Run(DateTime now, const std::function<void(Call&)>& work) {
    Call call(_services, now);
    work(call);
    call.Store();
    return call.Commit();
  }

  // For work that no client waits for.
  void RunByItself(const std::function<Pushes()>& work) {
    try {
      Send(work());
    } catch (const std::exception& error) {
      LogError("The server's own work failed: {0}", error.what());
    }
  }

  void LoadCatalogue(DateTime now) {
    _services.catalogue =
        std::make_shared<const Catalogue>(_settings.contentFolder, now, _settings.hasLimitedTimeEvents);
    _catalogueDay = DayOf(now);
  }

  void KeepSeasons(DateTime now) {
    SeasonArchive seasons(_services.database);
    // The seasons before this server's first start are known only as the configuration has them today.
    constexpr int weeksBack = 26;
    if (seasons.LacksPast())
      for (int weeks = weeksBack; weeks > 0; weeks--)
        seasons.Keep(ReadPrefabs(_settings.contentFolder, now - std::chrono::weeks(weeks)));
    seasons.Keep(_services.catalogue->prefabs);
  }

  // Files that repeat move on to their next round at the start of a day.
  void RenewCatalogue(DateTime now) {
    if (std::exchange(_catalogueDay, DayOf(now)) == DayOf(now)) return;
    try {
      LoadCatalogue(now);
    } catch (const std::exception& error) {
      return LogError("The configuration stays as it was: {0}", error.what());
    }
    try {
      KeepSeasons(now);
    } catch (const std::exception& error) {  // of a full disk, as a rule; each day tries again
      LogError("The seasons' rewards can't be kept: {0}", error.what());
    }
  }

  const Settings _settings;
  std::optional<WebServer> _server;
  Services _services;
  Checkpointer _checkpointer{DatabaseFile()};
  Replies _replies{_services.database};
  int32_t _catalogueDay = 0;
  std::chrono::time_point<std::chrono::steady_clock, std::chrono::hours> _newAccountsHour;
  std::unordered_map<std::string, int> _newAccounts;         // of this hour, by where they came from
  std::unordered_map<Connection, Session> _sessions;         // those that have logged in
  std::unordered_map<std::string, Connection> _connections;  // the latest one of each account that is online
};

GameServer::GameServer(Settings settings) : _state(std::make_unique<State>(std::move(settings))) {}
GameServer::~GameServer() = default;
uint16_t GameServer::Port() const { return _state->Port(); }
bool GameServer::EndRaces() { return _state->EndRaces(); }

}  // namespace zr
