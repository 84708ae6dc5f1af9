/*
 * Tests chunks and exception volumes through the controller, with real objects in a test world.
 * Each test sets up its scene, runs one frame so that the chunks start and collect their
 * renderers, and then looks at the outcome or the log. The chunks are points at the origin, so the
 * camera's x is its distance from them.
 */
#include "rendering/visibility/chunk_visibility.h"

#include "platform/drawing/renderer.h"
#include "platform/physics/physics.h"
#include "rendering/visibility/camera_visibility_controller.h"
#include "testing/world_test.h"

namespace zr {
namespace {

class Chunks : public WorldTest {
 protected:
  // With one renderer without size at the origin.
  static ChunkVisibility& AddChunk(const char* name, const char* follows = "") {
    SceneObject& object = SceneObject::Create(name);
    object.Add<MeshRenderer>();
    ChunkVisibility& chunk = object.Add<ChunkVisibility>();
    // Set after the component was added but before the first frame, which is early enough because
    // the chunk reads it when it starts.
    chunk.controllingParent = follows;
    return chunk;
  }
  static VisibilityExceptionVolume& AddVolume(float x, float size) {
    SceneObject& object = SceneObject::Create("volume");
    object.SetPosition({x, 0, 0});
    object.SetLocalScale(Vec3::One() * size);
    return object.Add<VisibilityExceptionVolume>();
  }
  bool ShowsFrom(float x, const ChunkVisibility& chunk) const {
    controller.UpdateVisibility({x, 0, 0});
    return chunk.Get<MeshRenderer>()->IsEnabled();
  }

  CameraVisibilityController controller;
  ChunkVisibility& block = AddChunk("block");
};

TEST_F(Chunks, ShowByDistanceAndTakeTheirFollowersAlong) {
  block.distanceMult = 2;
  const ChunkVisibility& details = AddChunk("details", "block");
  SceneObject& barrier = SceneObject::Create("barrier", block.Object());
  barrier.layer = Layers::Find("Wall");
  const MeshRenderer& collision = barrier.Add<MeshRenderer>();
  Frames(1);
  EXPECT_FALSE(ShowsFrom(600, block) || ShowsFrom(600, details));
  // The reach is 300 times 2. The details' own factor is 1, so showing at 599 proves that they go
  // by the block.
  EXPECT_TRUE(ShowsFrom(599, block) && ShowsFrom(599, details));
  EXPECT_FALSE(collision.IsEnabled());

  CameraVisibilityController::SetForceHide(true);
  EXPECT_FALSE(ShowsFrom(0, block));
  CameraVisibilityController::Reset();
  EXPECT_TRUE(block.IsVisible());
}

TEST_F(Chunks, AVoteToShowBeatsOneToHideWhichBeatsDistance) {
  // This volume spans -8 to 8 on the x axis and the window 3 to 5, so 0 lies in the first alone
  // and 4 in both.
  AddVolume(0, 16).invisible = {block};
  VisibilityExceptionVolume& window = AddVolume(4, 2);
  window.visible = {block};
  Frames(1);
  EXPECT_FALSE(ShowsFrom(0, block));
  EXPECT_TRUE(ShowsFrom(8, block));  // on the face
  EXPECT_TRUE(ShowsFrom(4, block));
  // The window takes its vote to show along, so the other volume's vote to hide decides again.
  DestroyNow(Ref(window));
  EXPECT_FALSE(ShowsFrom(4, block));
}

TEST_F(Chunks, MistakesInTheSceneAreReported) {
  AddChunk("block");
  AddChunk("orphan", "nobody");
  AddChunk("first", "block");
  // A chunk leads only one follower, so whichever of these two starts later raises the error.
  AddChunk("second", "block");
  Frames(1);
  EXPECT_EQ(log.Take("There are chunks with the same name block"), 1);
  EXPECT_EQ(log.Take("orphan can't find controlling chunk"), 1);
  EXPECT_EQ(log.Take("controlled chunk setup error"), 1);
}

}  // namespace
}  // namespace zr
