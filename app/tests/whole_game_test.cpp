#include <fstream>

#include "foundation/upward.h"
#include "platform/input/input.h"
#include "testing/world_test.h"

namespace zr {
namespace {

using WholeGame = WorldTest;

// The lines of a list in this folder, sorted and without the comments.
std::vector<std::string> ReadNameList(const std::string& file) {
  std::vector<std::string> names;
  std::ifstream in("app/tests/" + file);
  for (std::string line; std::getline(in, line);)
    if (!line.empty() && !line.starts_with('#')) names.push_back(line);
  std::ranges::sort(names);
  return names;
}

TEST_F(WholeGame, AnswersEveryUpwardInterfaceThatIsNotListed) {
  StartGame();
  Input::PushKey(Key::Enter, true);
  Frames(1);
  Input::PushKey(Key::Enter, false);
  ASSERT_TRUE(FramesUntil([this] { return world.ActiveScene().Name() == "NY_BIG"; }));
  Frames(500);

  const std::vector<std::string> listed = ReadNameList("unanswered_interfaces.txt");
  const std::vector<std::string> unanswered = UnansweredInterfaces();
  for (const std::string& name : unanswered)
    EXPECT_TRUE(std::ranges::binary_search(listed, name)) << "Nobody answers " << name;
  for (const std::string& name : listed)
    EXPECT_TRUE(std::ranges::binary_search(unanswered, name)) << name << " can be taken off the list";
}

}  // namespace
}  // namespace zr
