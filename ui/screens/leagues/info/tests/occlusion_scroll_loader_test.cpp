/*
 * Runs the loader in a small vertical sample list and checks which places have an active content
 * after scrolling, adding and clearing. The contents merely record the index given to Init, so the
 * tests can read the shown places as numbers.
 */
#include "ui/screens/leagues/info/occlusion_scroll_loader.h"

#include "platform/content/content_tree.h"
#include "platform/scene/object_tree.h"
#include "ui/framework/templates/layout_builder.h"
#include "ui/tests/screen_driver.h"

namespace zr {

struct NumberedScrollContent : OcclusionScrollContentAbstract {
  int index = -1;
  void Init(int scrollIndex) override { index = scrollIndex; }
};
template struct Registered<NumberedScrollContent>;

namespace {

// The view holds one and a half places.
struct OcclusionScroll : ScreenTest {
  Ref<SceneObject> list = Enter(ReadTemplate("ui/sample", BuildLayout("ui/sample", R"(plain
  scroll gap=0 pad=0 size=400,300 +UI_ScrollRectOcclusion +OcclusionScrollLoader
    part content @contentHolder
    box @containerPrototype size=400,200 hidden
    box @contentPrototype size=400,200 hidden +NumberedScrollContent)")));
  // Looked up in the list, so it must stay declared after it.
  OcclusionScrollLoader& loader = *list->GetInChildren<OcclusionScrollLoader>();

  Ref<SceneObject> Enter(SceneObject* root) {
    ObjectTree::Current().Enter(*root, nullptr, world.ActiveScene());
    return *root;
  }

  std::vector<int> Shown() {
    // The loader repaints a frame after it is asked to, so the contents are read only once that
    // has passed.
    Frames(3);
    std::vector<int> indices;
    for (const auto& content : list->GetAllInChildren<NumberedScrollContent>())
      indices.push_back(content->index);
    return indices;
  }
};

TEST_F(OcclusionScroll, CountsFromTheFarEndAndReusesContents) {
  Frames(1);
  loader.Init(50, 0);
  EXPECT_EQ(Shown(), (std::vector{48, 49}));
  loader.ScrollTo(49);
  EXPECT_EQ(Shown(), (std::vector{0, 1}));
  // Init fills places 47 to 49, and scrolling to the top reuses those contents: three and the
  // hidden template make four.
  EXPECT_LE(list->GetAllInChildren<NumberedScrollContent>(true).size(), 4u);  // with the template
}

TEST_F(OcclusionScroll, FillsAddedPlacesThatAreInView) {
  Frames(1);
  loader.Init(1);
  EXPECT_EQ(Shown(), std::vector{0});
  loader.Add(4);
  // Place 1 is switched on when added and never enters the view, so it gets its content only from
  // the fill after the repaint.
  EXPECT_EQ(Shown(), (std::vector{0, 1}));
  loader.Clear();
  EXPECT_TRUE(Shown().empty());
}

}  // namespace
}  // namespace zr
