#include "race/gameplay/dev/ability_show.h"
#include "testing/world_test.h"

namespace zr {

namespace {

using AbilityShowTest = WorldTest;

// Loads every ability's content, and fails on anything that it logs.
TEST_F(AbilityShowTest, PlaysAllItsActs) {
  log.Allow("isn't baked in this scene");
  world.LoadScene("Tracks_tests");
  ASSERT_TRUE(FramesUntil([&] { return static_cast<bool>(world.FindAny<AbilityShow>()); }));
  const AbilityShow& show = *world.FindAny<AbilityShow>();
  EXPECT_TRUE(FramesUntil([&] { return show.ActsShown() > static_cast<int>(show.acts.size()); }, 300));
}

}  // namespace

}  // namespace zr
