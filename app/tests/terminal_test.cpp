/*
 * Some tests here start the built program through the shell and compare its exit status and what
 * it printed, while others call Options and PlayerFolder directly. The two meet in the server's
 * address: Options brings it into one form, and the folder of that server's accounts is named
 * after it. A test that needs a lock or an account writes it into a temporary folder before the
 * game or PlayerFolder looks there.
 */
#include <gtest/gtest.h>
#include <sys/file.h>

#include <cstdlib>

#include "app/options.h"
#include "app/player_folder.h"
#include "app/tests/game_process.h"
#include "platform/core/format.h"
#include "testing/server_process.h"

namespace zr {
namespace {

std::string PrintedByAShortRace(std::string_view option) {
  const TemporaryFolder folder;
  const std::string file = folder.Path() / "printed";
  // The output is sent to the file first, and 2>&1 then lets the errors follow it; in the other
  // order they would still reach the terminal.
  const std::string command = Format("'{0}' --race NY_Park_race_cup --undrawn --frames 300 {1} >'{2}' 2>&1",
                                     GameProcess::Program(), option, file);
  EXPECT_EQ(std::system(command.c_str()), 0);
  return TextOfFile(file);
}

TEST(Terminal, StaysEmptyUnlessTheGameIsAskedToBeVerbose) {
  EXPECT_EQ(PrintedByAShortRace(""), "");
  EXPECT_TRUE(PrintedByAShortRace("--verbose").find("WARNING new instance of") != std::string::npos);
}

TEST(Terminal, TellsThatAnotherGameUsesTheFolder) {
  const TemporaryFolder folder;
  folder.Write("lock", "");
  // The test stands in for the other game by holding the lock itself. The file must exist by now,
  // as open gets no O_CREAT, and the lock has to last until the game has ended.
  const int lock = open((folder.Path() / "lock").c_str(), O_RDWR);
  ASSERT_EQ(flock(lock, LOCK_EX), 0);
  const std::string file = folder.Path() / "printed";
  const std::string command = Format("'{0}' --undrawn --data '{1}' >'{2}' 2>&1", GameProcess::Program(),
                                     folder.Path().string(), file);
  EXPECT_NE(std::system(command.c_str()), 0);
  EXPECT_EQ(TextOfFile(file), "Already running; for a second player use --data FOLDER\n");
  close(lock);
}

TEST(Options, KeepTheAccountsOfEachGameServerApart) {
  const auto folder = [](const std::string& server) {
    return Options::Parse({"--data", "/player", "--server", server})->DataFolder();
  };
  // The default server uses the data folder itself. The others here get a folder below servers/,
  // named by host and port with colons turned into underscores, so fd00::5:8080 gives
  // fd00__5_8080.
  EXPECT_EQ(folder("127.0.0.1:8080"), "/player");  // as without --server
  EXPECT_EQ(folder("http://127.0.0.1:8080/"), "/player");
  for (const char* typed :
       {"192.168.1.20", "192.168.1.20:8080", "192.168.1.20:8080/", "http://192.168.1.20:8080/"})
    EXPECT_EQ(folder(typed), "/player/servers/192.168.1.20_8080");
  EXPECT_EQ(folder("fd00::5:8080"), "/player/servers/fd00__5_8080");
  EXPECT_EQ(folder("wss://races.example/api"), "/player/servers/races.example");
  EXPECT_EQ(Options::Parse({"--race", "X"})->DataFolder(), "");
}

TEST(Options, KnowWhereTheGameServerAnswers) {
  const auto server = [](const std::string& text) { return Options::Parse({"--server", text})->server; };
  for (const char* typed : {"192.168.1.20", "192.168.1.20/", "192.168.1.20:", "192.168.1.20:8080",
                            "192.168.1.20:8080/api", "192.168.1.20:8080/", "ws://192.168.1.20:8080/",
                            "http://192.168.1.20:8080", "HTTP://192.168.1.20:8080", " 192.168.1.20:8080 "})
    EXPECT_EQ(server(typed), "ws://192.168.1.20:8080/api");
  for (const char* typed : {"fd00::5", "[fd00::5]", "[fd00::5]:8080", "fd00::5/"})
    EXPECT_EQ(server(typed), "ws://[fd00::5]:8080/api");
  // A last group right after a double colon belongs to the address, so fd00::8080 gets brackets
  // and the usual port.
  for (const std::string typed : {"fd00::8080", "fe80::5%eth0", "::ffff:192.168.1.20"})
    EXPECT_EQ(server(typed), "ws://[" + typed + "]:8080/api");
  // Here the last number is the port, and no brackets are added: 18080 has too many digits for a
  // group, and 9000 follows eight groups, which already fill an address.
  for (const std::string typed : {"fd00::5:8080", "fd00::5:18080", "fd00:1:2:3:4:5:6:7:9000"})
    EXPECT_EQ(server(typed), "ws://" + typed + "/api");
  EXPECT_EQ(server("https://races.example/"), "wss://races.example/api");
  EXPECT_EQ(server("wss://203.0.113.5:8080"), "wss://203.0.113.5:8080/api");
  EXPECT_EQ(server("wss://races.example/of/others"), "wss://races.example/of/others");
  // Ports end at 65535.
  EXPECT_THROW(server("192.168.1.20:80800"), std::invalid_argument);
}

// A router has given the host another address: his friend's account comes along, and is lost by no mistake on the way.
TEST(PlayerFolder, AnAccountComesAlongToANewAddressAndStaysAtTheOldOne) {
  using Servers = std::vector<std::string>;
  const TemporaryFolder usual;
  const std::string old = "servers/192.168.1.20_8080/", now = "servers/192.168.1.77_8080/";
  usual.Write(old + "secrets.json.copy", "his account");  // is all that a damaged disk has left
  usual.Write(old + "lock", "");
  const auto arrive = [&](const std::string& server) {
    return PlayerFolder(*Options::Parse({"--data", usual.Path(), "--server", server}));
  };
  EXPECT_EQ(PlayerFolder::AddressOf("192.168.1.20_8080"), "192.168.1.20:8080");
  {
    // The scope ends this folder without a call of Keep, so what it took over must not count as
    // its own account afterwards.
    PlayerFolder mistyped = arrive("192.168.1.7:8080");
    // A flock belongs to the opened file, not to the process, so this second opening keeps
    // TakeOver out just as another game would. Closing it frees the lock for the next attempt.
    const int otherGame = open((usual.Path() / (old + "lock")).c_str(), O_RDWR);
    ASSERT_EQ(flock(otherGame, LOCK_EX), 0);
    EXPECT_FALSE(mistyped.TakeOver("192.168.1.20_8080"));
    close(otherGame);
    EXPECT_TRUE(mistyped.TakeOver("192.168.1.20_8080"));
  }
  EXPECT_EQ(arrive("192.168.1.7:8080").KnownServers(), Servers{"192.168.1.20_8080"})
      << "no server let him in";
  EXPECT_EQ(arrive("192.168.1.20:8080").KnownServers(), Servers());

  PlayerFolder folder = arrive("192.168.1.77:8080");
  EXPECT_EQ(folder.KnownServers(), Servers{"192.168.1.20_8080"});
  EXPECT_TRUE(folder.TakeOver("192.168.1.20_8080"));
  // Only the copy at the new address goes; the old folder still has the account, which is why it
  // can be taken over a second time.
  folder.StartAnew();
  EXPECT_FALSE(std::filesystem::exists(usual.Path() / (now + "secrets.json.copy")));
  EXPECT_TRUE(folder.TakeOver("192.168.1.20_8080"));
  // Keep settles the choice, and from then on this folder offers no other server's account.
  folder.Keep();
  EXPECT_EQ(TextOfFile(usual.Path() / (now + "secrets.json.copy")), "his account");
  EXPECT_EQ(folder.KnownServers(), Servers());
  // The old and the new folder both hold the account now, yet a third address sees a single entry.
  EXPECT_EQ(arrive("192.168.1.99:8080").KnownServers().size(), 1u) << "one account is offered once";
}

TEST(PlayerFolder, AServerThatRefusesTheChosenAccountLetsHisPlayerChooseAgain) {
  const TemporaryFolder folder;
  const std::string secrets = R"({ "ProfileIdv2": "o756fYK4Work4/JBOLv3Rw==", "ProfileSecretv2": "jFtm" })";
  folder.Write("player/servers/friend/secrets.json", secrets);
  // The word is printed only if startAnewBtn can be found after the tap on the known server, so it
  // proves that the player may choose again.
  folder.Write("script", R"(
    await KnownServersPopup.serverBtns
    tap KnownServersPopup.serverBtns
    wait 0.5
    await KnownServersPopup.startAnewBtn
    say again
    quit
  )");
  const ServerProcess server(folder.Path() / "accounts", 0);
  // Errors go to a file of their own, so that "printed" can be compared with exactly what the
  // script says.
  const std::string command = Format(
      "'{0}' --undrawn --server 127.0.0.1:{1} --data '{2}/player' --script '{2}/script' >'{2}/printed' 2>'{2}/errors'",
      GameProcess::Program(), server.port, folder.Path().string());
  EXPECT_EQ(std::system(command.c_str()), 0);
  EXPECT_EQ(TextOfFile(folder.Path() / "printed"), "again\n");
  EXPECT_EQ(TextOfFile(folder.Path() / "player/servers/friend/secrets.json"), secrets);
}

}  // namespace
}  // namespace zr
