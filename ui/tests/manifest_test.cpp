#include "foundation/objects/object_extensions.h"
#include "platform/canvas/label.h"
#include "platform/controls/button.h"
#include "testing/name_list.h"
#include "ui/examples/example_test.h"
#include "ui/framework/templates/screen_manifest.h"

namespace zr {

void PrintTo(const ScreenExample& example, std::ostream* out) { *out << example.Name(); }

namespace {

using Manifest = ScreenTest;

TEST_F(Manifest, HasAnExampleOrAnEntryInTheListForEveryRow) {
  std::vector<std::string> unbuilt;
  for (const ScreenManifest::Row& row : ScreenManifest::Instance().Rows()) {
    if (!row.Screen())
      unbuilt.push_back(row.type);
    else
      EXPECT_GT(std::ranges::count(ScreenExamples(), row.name, &ScreenExample::screen), 0)
          << row.name << " has no example";
  }
  ExpectListed(unbuilt, "ui/tests/unbuilt_screens.txt");
}

struct EveryScreen : ExampleTest, testing::WithParamInterface<ScreenExample> {
  static Rect Display() { return {0, 0, float(Screen::Width()), float(Screen::Height())}; }

  static void ExpectFieldsSet(const TypeInfo& type, const void* object) {
    for (const FieldInfo& field : type.fields) {
      const void* place = static_cast<const char*>(object) + field.offset;
      if (field.hint.find("none") != std::string_view::npos) continue;
      if (field.type->kind == ValueKind::Record) ExpectFieldsSet(field.type->record(), place);
      if (field.type->kind != ValueKind::Reference) continue;
      EXPECT_TRUE(NamedControls::ObjectOf(*field.type, place))
          << type.name << "." << field.name << " is unset";
    }
  }

  static bool ShowsText(const BaseScreen& screen) {
    return std::ranges::any_of(screen.Object().GetAllInChildren<Label>(), [](const Ref<Label>& label) {
      return !label->text.empty() && Display().Contains(label->Area().ScreenRect().Center());
    });
  }

  static void ExpectButtonsReachable(const BaseScreen& screen) {
    for (const Ref<Button>& button : screen.Object().GetAllInChildren<Button>()) {
      const Rect area = button->Get<AnchoredRect>()->ScreenRect();
      // What fills the display lies behind the others.
      if (!button->IsInteractable() || area.width >= Display().width || area.width <= 0) continue;
      Ref<Graphic> hit = Pointers::HitTest(area.Center());
      EXPECT_TRUE(hit && hit->Object().IsChildOf(button->Object()))
          << GetFullPath(button->Object()) << " is covered";
    }
  }
};

TEST_P(EveryScreen, CanBeReadUsedAndLeft) {
  ASSERT_NO_FATAL_FAILURE(Open(GetParam()));
  const Ref<BaseScreen> screen = Stack().Top();
  ASSERT_TRUE(screen);
  ASSERT_EQ(screen->Name(), GetParam().screen);
  ExpectFieldsSet(screen->Type(), screen.Get());

  for (const DisplayShape& shape : displayShapes) {
    SCOPED_TRACE(shape.name);
    shape.Apply();
    Frames(2);
    EXPECT_TRUE(ShowsText(*screen) || screen->Name() == "WaitPopupScreen");
    ExpectButtonsReachable(*screen);
  }

  screen->HandleBackPressed({});
  Pass(0.2f);
  EXPECT_FALSE(screen && Stack().ActiveScreenCount() > 1 && Stack().Top() == screen);
}

// The examples are asked for when the tests are set up, after every source file has added its own.
INSTANTIATE_TEST_SUITE_P(, EveryScreen, testing::ValuesIn(ScreenExamples()),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace zr
