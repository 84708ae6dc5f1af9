/*
 * Checks that a control lowered and lifted again within one frame ends up with a fresh canvas and
 * raycaster at its exact layer.
 */
#include "foundation/time/coroutine_starter.h"
#include "platform/canvas/canvas.h"
#include "testing/world_test.h"
#include "ui/tutorial/popup/tutorial_layer_controller.h"

namespace zr {
namespace {

using TutorialLayerController = WorldTest;

TEST_F(TutorialLayerController, ALiftRightAfterALoweringGetsNewComponents) {
  SceneObject& control = SceneObject::Create("control");
  control.Add<AnchoredRect>();
  DynamicTutorialUILayerController layer(control, false, 7);
  layer.SetActive(true);
  const Ref<Canvas> first = control.Get<Canvas>();
  ASSERT_TRUE(first && first->overrideSorting);

  CoroutineStarter::InvokeAfterFrames(1, [&] {
    // The lowering runs at once, while the lift waits another frame; three frames leave room for
    // both.
    layer.SetActive(false);
    layer.SetActive(true);
  });
  Frames(3);
  EXPECT_FALSE(first);
  ASSERT_TRUE(control.Get<Canvas>() && control.Get<Raycaster>());
  EXPECT_EQ(control.Get<Canvas>()->sortingOrder, 7);
}

}  // namespace
}  // namespace zr
