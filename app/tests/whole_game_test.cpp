#include "foundation/upward.h"
#include "testing/local_race.h"
#include "testing/name_list.h"
#include "testing/world_test.h"

namespace zr {
namespace {

using WholeGame = WorldTest;

TEST_F(WholeGame, AnswersEveryUpwardInterfaceThatIsNotListed) {
  StartMidGame();  // Some services start only for an account with an age.
  StartLocalRace();
  ASSERT_TRUE(FramesUntil([this] { return world.ActiveScene().Name() == "NY_BIG"; }));
  Frames(500);

  ExpectListed(UnansweredInterfaces(), "app/tests/unanswered_interfaces.txt");
}

}  // namespace
}  // namespace zr
