/*
 * Sets up the world that a server test runs in: a game server on a temporary folder, a clock that
 * the test moves, and players connected over sockets. The fixture starts the server before it
 * joins the first player, since a player needs the server's port. A restart keeps the folder and
 * so the accounts, but a player made before it is still wired to the old server, so the test must
 * join again.
 */
#include "gameserver/tests/server_test.h"

#include <filesystem>
#include <fstream>

#include "foundation/text/text.h"

namespace zr {

using schema::TRpcMethod;

TestPlayer::TestPlayer(uint16_t port, std::string dataFolder, const TestPlayer* earlier)
    : wire(port), _dataFolder(std::move(dataFolder)) {
  if (earlier) {
    id = earlier->id;
    secret = earlier->secret;
    // The credentials alone pick the account. The tag stays empty on this path until Sync is
    // called.
    Do<TRpcMethod::auth>({.profileId = id, .profileSecret = secret});
    return;
  }
  schema::TRegistrationResponse account = Do<TRpcMethod::registration>();
  id = account.profileId;
  secret = account.profileSecret;
  Do<TRpcMethod::get_time>();
  Sync();
}

void TestPlayer::Sync() {
  schema::TSyncResponse reply = Do<TRpcMethod::sync>();
  half = *reply.profile->serverPart;
  tag = reply.profile->playerTag;
}

void TestPlayer::Cheat(const Items& items) {
  for (const std::string& item : items)
    Do<TRpcMethod::cheat_add>({.itemId = item, .doublingOnFirstBuy = false});
}

std::string TestPlayer::StoredState() const {
  // Reads the server's file directly, so that Refused can compare the rows before and after a call
  // without trusting any reply.
  Database database(_dataFolder + "/accounts.sqlite");
  std::string state;
  for (const char* query : {"SELECT profile || ledger FROM accounts", "SELECT half FROM client_halves",
                            "SELECT id || unread FROM mail", "SELECT score FROM scores",
                            "SELECT confirmed FROM friendships", "SELECT identity FROM bindings"})
    for (auto rows = database.Run(query); rows; rows.Next()) state += rows.Bytes(0) + "\n";
  return state;
}

ServerTest::ServerTest()
    : timestamp(ToUnixTimestamp(ParseDateTime("04.01.2027 12:00:00").value())),
      catalogue("content", FromUnixTimeStampSeconds(timestamp)) {
  log.Allow(" refused: ");  // the server warns of every call that it refuses, which many tests provoke
  Start();
  player = Join();
}

void ServerTest::Start(GameServer::Settings settings) {
  settings.port = 0;
  settings.dataFolder = folder.Path();
  // The server asks this each time it needs the time, so a change of `timestamp` reaches a running
  // server without a restart.
  settings.clock = [this] { return FromUnixTimeStampSeconds(timestamp); };
  settings.developer = isForDevelopers;
  settings.seed = 1;
  // The old server must be gone before the new one opens the same folder; the assignment below
  // alone would build the new one first.
  server = nullptr;
  server = std::make_unique<GameServer>(settings);
}

void ServerTest::StartChanged(const std::string& file, const std::string& text,
                              const std::string& replacement) {
  constexpr auto anew =
      std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing;
  // Copying everything again undoes the replacement of an earlier call, so changes don't add up.
  std::filesystem::copy("content/prefabs", content.Path() / "prefabs", anew);
  std::ifstream stream("content/prefabs/" + file);
  const std::string before(std::istreambuf_iterator<char>(stream), {});
  const std::string after = ReplaceAll(before, text, replacement);
  // Stops before the restart if the text wasn't found, as the test would otherwise run on
  // unchanged prefabs.
  ASSERT_NE(before, after);
  content.Write("prefabs/" + file, after);
  Start({.contentFolder = content.Path()});
}

std::unique_ptr<TestPlayer> ServerTest::Join(const TestPlayer* earlier) {
  auto joined = std::make_unique<TestPlayer>(server->Port(), folder.Path(), earlier);
  if (earlier) joined->Do<TRpcMethod::get_time>();
  return joined;
}

void ServerTest::PassDays(int days) {
  Pass(std::chrono::days(days));
  player->Sync();
}

}  // namespace zr
