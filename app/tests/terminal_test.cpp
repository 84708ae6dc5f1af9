#include <gtest/gtest.h>

#include <cstdlib>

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

}  // namespace
}  // namespace zr
