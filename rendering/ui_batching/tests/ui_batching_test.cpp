/*
 * Builds small world-space canvases whose graphics are merged into the mesh of one shared
 * renderer, then checks that mesh and the drawn colours. Each test adds groups, changes or
 * disables them, and runs frames so that the renderer can catch up.
 */
#include "platform/canvas/canvas.h"
#include "platform/canvas/text/label.h"
#include "rendering/ui_batching/ui_batch_renderer.h"
#include "testing/drawn_test.h"

namespace zr {
namespace {

class UIBatching : public DrawnTest {
 protected:
  // A plate of two by two metres.
  static UIBatch& AddPlate(float x, const Color& color) {
    SceneObject& plate = SceneObject::Create("plate");
    plate.Add<AnchoredRect>();
    plate.Add<Canvas>().space = Canvas::Space::World;
    plate.SetPosition({x, 0, 8});
    plate.SetLocalScale(Vec3::One() * 0.02f);
    SceneObject& back = SceneObject::Create("back", plate);
    back.Add<AnchoredRect>();
    back.Add<Image>().color = color;
    // Added last, so that the image is already there when the group joins the renderer.
    return plate.Add<UIBatch>();
  }

  const MeshRenderer& renderer = *Copy(Resources::LoadTemplate<MeshRenderer>("rendering/ui_batch_renderer"));
};

TEST_F(UIBatching, GroupsKeepTheirPlaceAndLookWhileOthersGo) {
  UIBatch &left = AddPlate(-4, colors::red), &right = AddPlate(4, colors::white);
  right.color = colors::green;
  Frames(1);
  // Both plates fit into one section although their tints differ.
  EXPECT_EQ(renderer.mesh->sections.size(), 1u);
  EXPECT_TRUE(Resembles(ShownAt({-4, 0, 8}), colors::red));
  EXPECT_TRUE(Resembles(ShownAt({4, 0, 8}), colors::green));

  left.SetEnabled(false);
  right.Object().SetPosition({0, 0, 8});
  right.color = {};
  right.Object().GetInChildren<Image>()->color = colors::blue;
  Frames(2);
  EXPECT_TRUE(Resembles(ShownAt({-4, 0, 8}), colors::black));
  EXPECT_TRUE(Resembles(Shown(), colors::blue));
}

TEST_F(UIBatching, TextsAreRebuiltWhenTheyChange) {
  UIBatch& group = AddPlate(0, colors::red);
  SceneObject& name = SceneObject::Create("name", group.Object());
  name.Add<AnchoredRect>();
  Label& label = name.Add<Label>();
  label.text = "1";
  // The label was created after the group, so the children have to be gathered again for it to be
  // included.
  group.InitializeChildren();
  Frames(5);
  const size_t before = renderer.mesh->vertices.size();
  label.text = "123";
  Frames(2);
  // Two more characters at four vertices each make 8.
  EXPECT_EQ(renderer.mesh->vertices.size(), before + 8);
}

TEST_F(UIBatching, RefusesASeventeenthGroup) {
  // The <= adds one group more than fit.
  for (size_t i = 0; i <= UIBatchRenderer::batchSize; ++i) AddPlate(0, colors::red);
  Frames(1);
  EXPECT_EQ(log.Take("has room for 16 groups"), 1);
}

TEST_F(UIBatching, FadesBetweenStates) {
  UIBatch& group = AddPlate(0, colors::red);
  UIBatchStateAnimation& animation = group.Object().Add<UIBatchStateAnimation>();
  animation.disabledColor.a = 0;
  animation.enablingDuration = 0.5f;
  animation.SetState(false);
  Frames(1);
  EXPECT_EQ(group.color.a, 0);
  animation.SetState(true);
  Frames(10);
  // Ten frames of 0.02 seconds are 0.2, which is 0.4 of the half second.
  EXPECT_NEAR(group.color.a, 0.4f, 1e-3f);
}

}  // namespace
}  // namespace zr
