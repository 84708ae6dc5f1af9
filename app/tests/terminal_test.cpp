#include <gtest/gtest.h>
#include <sys/file.h>

#include <cstdlib>

#include "app/options.h"
#include "app/player_folder.h"
#include "app/tests/game_process.h"
#include "platform/core/format.h"

namespace zr {
namespace {

std::string PrintedByAShortRace(std::string_view option) {
  const TemporaryFolder folder;
  const std::string file = folder.Path() / "printed";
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
  EXPECT_EQ(folder("127.0.0.1:8080"), "/player");  // as without --server
  EXPECT_EQ(folder("192.168.1.20:8080"), "/player/servers/192.168.1.20_8080");
  EXPECT_EQ(folder("wss://races.example/api"), "/player/servers/races.example");
  EXPECT_EQ(Options::Parse({"--race", "X"})->DataFolder(), "");
}

TEST(Options, KnowWhereTheGameServerAnswers) {
  const auto server = [](const std::string& text) { return Options::Parse({"--server", text})->server; };
  EXPECT_EQ(server("192.168.1.20:8080"), "ws://192.168.1.20:8080/api");
  EXPECT_EQ(server("192.168.1.20:8080/api"), "ws://192.168.1.20:8080/api");
  EXPECT_EQ(server("wss://203.0.113.5:8080"), "wss://203.0.113.5:8080/api");
  EXPECT_EQ(server("wss://races.example/of/others"), "wss://races.example/of/others");
}

// A router has given the host another address: his friend's account goes there with him.
TEST(PlayerFolder, GoesWithItsServerToANewAddress) {
  const TemporaryFolder usual;
  const std::string old = "servers/192.168.1.20_8080/", now = "servers/192.168.1.77_8080/";
  usual.Write(old + "secrets.json", "{}");
  usual.Write(old + "lock", "");
  PlayerFolder folder(*Options::Parse({"--data", usual.Path(), "--server", "192.168.1.77:8080"}));
  ASSERT_EQ(folder.KnownServers(), std::vector<std::string>{"192.168.1.20_8080"});
  EXPECT_EQ(PlayerFolder::AddressOf("192.168.1.20_8080"), "192.168.1.20:8080");

  const int otherGame = open((usual.Path() / (old + "lock")).c_str(), O_RDWR);
  ASSERT_EQ(flock(otherGame, LOCK_EX), 0);
  EXPECT_FALSE(folder.TakeOver("192.168.1.20_8080"));
  close(otherGame);
  EXPECT_TRUE(folder.TakeOver("192.168.1.20_8080"));
  EXPECT_TRUE(std::filesystem::exists(usual.Path() / (now + "secrets.json")));
  EXPECT_FALSE(std::filesystem::exists(usual.Path() / old));
  EXPECT_TRUE(folder.KnownServers().empty());
}

}  // namespace
}  // namespace zr
