#include "foundation/objects/object_extensions.h"
#include "platform/canvas/label.h"
#include "platform/controls/button.h"
#include "testing/name_list.h"
#include "ui/framework/templates/screen_manifest.h"
#include "ui/tests/screen_driver.h"

namespace zr {
namespace {

// Every screen whose component exists, opened as the player does.
struct EveryScreen : ScreenTest {
  void ExpectFieldsSet(const TypeInfo& type, const void* object, const std::string& owner) {
    for (const FieldInfo& field : type.fields) {
      const void* place = static_cast<const char*>(object) + field.offset;
      if (field.hint.find("none") != std::string_view::npos) continue;
      if (field.type->kind == ValueKind::Record) ExpectFieldsSet(field.type->record(), place, owner);
      if (field.type->kind != ValueKind::Reference) continue;
      EXPECT_TRUE(NamedControls::ObjectOf(*field.type, place)) << owner << "." << field.name << " is unset";
    }
  }
};

TEST_F(EveryScreen, CanBeReadUsedAndLeft) {
  std::vector<std::string> unbuilt;
  for (const ScreenManifest::Row& row : ScreenManifest::Instance().Rows()) {
    const TypeInfo* type = row.Screen();
    if (!type) {
      unbuilt.push_back(row.type);
      continue;
    }
    SCOPED_TRACE(row.name);
    Ref<BaseScreen> screen = ScreenController::PushScreenAsync(*type);
    ASSERT_TRUE(screen);
    Pass(0.2f);
    ASSERT_EQ(Stack().Top(), screen);
    ExpectFieldsSet(*type, screen.Get(), row.type);

    int texts = 0;
    const Rect display{0, 0, 1280, 720};
    for (const Ref<Label>& label : screen->Object().GetAllInChildren<Label>())
      texts += !label->text.empty() && display.Contains(label->Area().ScreenRect().Center()) ? 1 : 0;
    EXPECT_TRUE(texts > 0 || row.type == "WaitPopupScreen");

    for (const Ref<Button>& button : screen->Object().GetAllInChildren<Button>()) {
      const Rect area = button->Get<AnchoredRect>()->ScreenRect();
      // What fills the display lies behind the others.
      if (!button->IsInteractable() || area.width >= display.width || area.width <= 0) continue;
      Ref<Graphic> hit = Pointers::HitTest(area.Center());
      EXPECT_TRUE(hit && hit->Object().IsChildOf(button->Object()))
          << GetFullPath(button->Object()) << " is covered";
    }
    screen->HandleBackPressed({});
    Pass(0.2f);
    EXPECT_FALSE(screen && Stack().ActiveScreenCount() > 1 && Stack().Top() == screen);
    Stack().UnloadAllScreens();
    world.Frame();
  }
  ExpectListed(unbuilt, "ui/tests/unbuilt_screens.txt");
}

}  // namespace
}  // namespace zr
