/*
 * Fills the batch to its limit, then reuses it after clearing to check slot order and leftovers.
 */
#include "foundation/maths/raycast_batcher.h"

#include "testing/world_test.h"

namespace zr {
namespace {

using RaycastBatcherTest = WorldTest;

TEST_F(RaycastBatcherTest, AnswersEachRayInItsSlot) {
  SceneObject::Create("box").Add<BoxCollider>();
  Frames(1);
  RaycastBatcher& batcher = RaycastBatcher::Instance();
  for (float x : {0.f, 5.f, 0.2f, 9.f}) batcher.AddRaycast({x, 3, 0}, -Vec3::Up(), 10, ~0u);
  EXPECT_THROW(batcher.AddRaycast({}, Vec3::Up(), 1, ~0u), std::out_of_range);
  // The ray starts at 3 and meets the top of the box at 0.5.
  EXPECT_FLOAT_EQ(batcher.Batch()[2].distance, 2.5f);
  EXPECT_FALSE(batcher.Batch()[1].collider);

  batcher.ClearBatch();
  batcher.AddRaycast({5, 3, 0}, -Vec3::Up(), 10, ~0u);
  // Slot 0 held a hit before, so this catches stale results.
  EXPECT_FALSE(batcher.Batch()[0].collider);
}

}  // namespace
}  // namespace zr
