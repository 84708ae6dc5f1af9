/*
 * Turns short layout texts into templates and checks the objects that come of them, and the
 * messages that mistakes leave in the log. A good text goes through BuildLayout and ReadTemplate
 * to an object that enters the scene and is measured there. Faulty texts are only built, since the
 * message is all that counts. The two component types exist to give the builders fields to bind
 * and a hint to reject.
 */
#include "platform/canvas/layout.h"
#include "platform/canvas/text/label.h"
#include "platform/content/content_tree.h"
#include "platform/controls/button.h"
#include "platform/scene/object_tree.h"
#include "testing/world_test.h"
#include "ui/framework/templates/layout_builder.h"
#include "ui/framework/templates/template_builder.h"

namespace zr {

// The hint "none" lets `buy` stay unset, while `caption` has no hint and so must get an object or
// an explicit none; the cases of mistakes rely on this.
struct LayoutSample : Component {
  static void Describe(FieldTable& table) {
    table.Field("caption", &LayoutSample::caption).Field("buy", &LayoutSample::buy, "none");
    table.Field("pictures", &LayoutSample::pictures).Field("count", &LayoutSample::count);
  }
  Ref<Label> caption;
  Ref<Button> buy;
  std::vector<Ref<Image>> pictures;
  int count = 0;
};
template struct Registered<LayoutSample>;

namespace {

struct MisspeltHint : Component {
  static void Describe(FieldTable& table) { table.Field("price", &MisspeltHint::price, "numbr"); }
  Ref<Label> price;
};

using LayoutFile = WorldTest;

TEST_F(LayoutFile, BindsFieldsAndPlacesObjects) {
  const std::string text = R"(// A card.
column card size=400,300 pad=20 gap=10 align=top +LayoutSample count=7
  row h=50 gap=0
    image @pictures x3 size=50
  button @buy go "Buy" wide h=80
    part label @caption
  ui/toast name=corner at=topRight move=-5,-5 size=30
)";
  const std::string path = "ui/sample";
  SceneObject& card = *ReadTemplate(path, BuildLayout(path, text));
  ObjectTree::Current().Enter(card, nullptr, world.ActiveScene());
  // Sizes are known only once the card is in a scene and its layout has been calculated.
  LayoutGroup::Rebuild(*card.Get<AnchoredRect>());

  const LayoutSample& sample = *card.Get<LayoutSample>();
  EXPECT_EQ(sample.count, 7);
  ASSERT_EQ(sample.pictures.size(), 3u);
  EXPECT_EQ(sample.pictures[2]->Area().Size(), (Vec2{50, 50}));
  // "wide" takes what the padding leaves: 400 - 2 * 20 = 360. The height is the 80 that the text
  // asks for.
  EXPECT_EQ(sample.buy->Get<AnchoredRect>()->Size(), (Vec2{360, 80}));
  EXPECT_EQ(sample.caption->text, "Buy");
  const AnchoredRect& corner = *card.Find("corner")->Get<AnchoredRect>();
  EXPECT_EQ(corner.anchorMin, (Vec2{1, 1}));
  EXPECT_EQ(corner.anchoredPosition, (Vec2{-5, -5}));
  // The text gives the corner no label; it comes with the copied template.
  EXPECT_TRUE(card.Find("corner/label"));
}

TEST_F(LayoutFile, NamesFileAndLineOfEveryMistake) {
  const std::pair<const char*, const char*> cases[] = {
      {"  txet", "2: there is no kind of object or piece 'txet'"},
      {"  text titel", "2: there is no word 'titel'"},
      {"\n  text @captoin", "3: no component here or above has a free reference 'captoin'"},
      {"  +LayoutSampel", "2: there is no component 'LayoutSampel'"},
      {"  +LayoutSample caption=none cuont=1", "2: LayoutSample has no field 'cuont'"},
      {"  +LayoutSample caption=none count=many", "2: LayoutSample.count: a whole number"},
      {"  +LayoutSample", "2: LayoutSample needs an object marked '@caption'"},
      {"  box at=middle", "2: there is no place \"middle\""},
      {"  box size=1,2,3", "2: 'size' can't be [1,2,3]"},
      {"  box gap=3", "2: 'gap' needs a row, a column or a grid"},
      {"  part nothing", "2: 'part' needs the name of an object"},
      {"     box", "2: a line stands two blanks further in"},
      {"  text \"open", "2: a quote or a bracket is not closed"}};
  for (const auto& [lines, error] : cases) {
    BuildLayout("ui/sample", std::string("box\n") + lines);
    EXPECT_TRUE(log.Take(std::string("content/ui/sample.layout:") + error)) << lines;
  }
}

// A field table has no lines to point to, so the message names the class and the field.
TEST_F(LayoutFile, ReportsAMisspeltHintOfADerivedTemplate) {
  TemplateBuilder::BuildView(TypeOf<MisspeltHint>());
  EXPECT_TRUE(log.Take("MisspeltHint.price: there is no hint 'numbr'"));
}

}  // namespace
}  // namespace zr
