/*
 * Holds the screens of the manifest to common rules. It checks that rows have examples, that
 * layout files load with German texts, and that the inspection itself reports the faults it is
 * meant to. Then each example is opened, inspected on several display shapes, interrupted and left
 * by the back key. A few examples are opened once more in German, where words may outgrow their
 * places.
 */
#include <algorithm>
#include <filesystem>

#include "foundation/localization/label_localizator.h"
#include "foundation/text/text.h"
#include "platform/canvas/text/label.h"
#include "platform/content/content_tree.h"
#include "platform/scene/object_tree.h"
#include "testing/name_list.h"
#include "ui/framework/templates/layout_builder.h"
#include "ui/framework/templates/screen_manifest.h"
#include "ui/tests/interrupted_page.h"
#include "ui/tests/screen_inspection.h"

namespace zr {

// It stands outside the unnamed namespace, beside the example's type, where GoogleTest looks it
// up. The printed name also becomes part of the test's name, so it has to be unique and made of
// letters, digits and underscores.
void PrintTo(const ScreenExample& example, std::ostream* out) { *out << example.Name(); }

namespace {

using Manifest = ScreenTest;

TEST_F(Manifest, HasAnExampleOrAnEntryInTheListForEveryRow) {
  std::vector<std::string> unbuilt;
  for (const ScreenManifest::Row& row : ScreenManifest::Instance().Rows()) {
    // A row without a screen goes to the list of unbuilt ones; any other row needs at least one
    // example that names it.
    if (!row.Screen())
      unbuilt.push_back(row.type);
    else
      EXPECT_GT(std::ranges::count(ScreenExamples(), row.name, &ScreenExample::screen), 0)
          << row.name << " has no example";
  }
  ExpectListed(unbuilt, "ui/tests/unbuilt_screens.txt");
}

TEST_F(Manifest, EveryLayoutFileIsReadWithoutAnErrorAndHasGermanTexts) {
  constexpr const char* lettersOfWords = "abcdefghjklmnopqrsuwyz";  // "III" and "T5" have none of these
  const Json german = Json::Parse(Resources::ReadFile("localization/GER.json").value());
  const auto load = [&](const std::string& path) {
    // The text in the layout is itself the key into the German file. A localizer without a label
    // counts as empty and passes.
    for (const Ref<LabelLocalizator>& localizer :
         Resources::LoadTemplate(path)->GetAllInChildren<LabelLocalizator>(true)) {
      const std::string text = localizer->TextLabel() ? localizer->TextLabel()->text : "";
      const bool hasWords = ToLower(text).find_first_of(lettersOfWords) != std::string::npos;
      EXPECT_TRUE(!hasWords || german.Has(text)) << path << ": " << text;
    }
  };
  load("ui/screens/HUD_VantorRuner_V6");  // made by hand
  // Templates are named relative to "content" and without an extension: content/ui/a/b.layout is
  // loaded as ui/a/b.
  for (const auto& file : std::filesystem::recursive_directory_iterator("content/ui"))
    if (std::filesystem::path path = file.path().lexically_relative("content"); path.extension() == ".layout")
      load(path.replace_extension().string());
}

TEST_F(Manifest, TheInspectionFindsEachKindOfFault) {
  // The second string is a part of the one fault expected, and empty where none may be found.
  // "Championship" has height to spare but little width, so it tests a break inside a word, while
  // the text with nowrap tests one that runs out of its place.
  const std::pair<const char*, const char*> cases[] = {
      {R"(text "Win 3 races. Then rest...")", ""},
      {"scroll size=400\n    button \"Race\" x20", ""},
      {R"(text "Win {0} races")", "raw text"},
      {R"(text "task.login")", "raw text"},
      {R"(text "Open small_box_1")", "raw text"},
      {R"(text name=_priceLabel "Price")", "raw text"},
      {R"(text "<sprite name=\"nothing\"> 5")", "without a picture"},
      {R"(text "Far too long for its place" size=80,40 nowrap)", "cut off"},
      {R"(text "Championship" size=60,400)", "cut off"},
      {"image size=50", "white box"},
      {R"(text "Outside" at=right move=60,0)", "leaves the display"},
      {"text \"One\"\n  text \"Two\"", "overlaps"},
      {"button \"Race\"\n  box card", "is covered"}};
  for (const auto& [lines, expected] : cases) {
    // The lines go below a "plain" root, indented by two spaces. Further lines in a case bring
    // their own indentation: two spaces make a sibling, four a child of the first line.
    const Ref<SceneObject> screen =
        ReadTemplate("ui/sample", BuildLayout("ui/sample", std::string("plain\n  ") + lines));
    ObjectTree::Current().Enter(*screen, nullptr, world.ActiveScene());
    Frames(2);
    const std::vector<std::string> faults = InspectScreen(*screen);
    ASSERT_EQ(faults.size(), *expected ? 1u : 0u) << lines << testing::PrintToString(faults);
    for (const std::string& fault : faults) EXPECT_NE(fault.find(expected), std::string::npos) << fault;
    // The sample goes at once, so that it can't cover the controls of the next case.
    DestroyNow(screen);
  }
}

struct EveryScreen : InterruptedPageTest, testing::WithParamInterface<ScreenExample> {
  // A function and not a constant, because the display changes its shape during a test.
  static Rect Display() { return {0, 0, float(Screen::Width()), float(Screen::Height())}; }

  // Walks the described fields by their offsets and goes down into records. The hint "none" marks
  // a field that may be empty; on a record it skips everything inside.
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

  // One label with text is enough, provided its centre lies on the display.
  static bool ShowsText(const BaseScreen& screen) {
    return std::ranges::any_of(screen.Object().GetAllInChildren<Label>(), [](const Ref<Label>& label) {
      return !label->text.empty() && Display().Contains(label->Area().ScreenRect().Center());
    });
  }
};

TEST_P(EveryScreen, CanBeReadUsedAndLeft) {
  ASSERT_NO_FATAL_FAILURE(Open(GetParam()));
  const Ref<BaseScreen> screen = Stack().Top();
  ASSERT_TRUE(screen);
  ASSERT_EQ(screen->Name(), GetParam().screen);
  ExpectFieldsSet(screen->Type(), screen.Get());

  // The last shape stays in force for the interruptions and the back key below.
  for (const DisplayShape& shape : displayShapes) {
    SCOPED_TRACE(shape.name);
    shape.Apply();
    Frames(2);
    EXPECT_TRUE(ShowsText(*screen) || screen->Name() == "WaitPopupScreen");
    for (const std::string& fault : InspectScreen(screen->Object())) ADD_FAILURE() << fault;
  }

  ExpectSameAfterInterruptions(GetParam());
  // An interruption may have closed or covered the page, and then the back key would act on
  // another one.
  if (!screen || Stack().Top() != screen) return;

  screen->HandleBackPressed({});
  Pass(0.2f);
  // The page counts as ignoring the key only if it is still on top with another screen active. A
  // page that is alone gives false even when it stays, so its example must not be marked as
  // ignoring the key.
  EXPECT_EQ(screen && Stack().ActiveScreenCount() > 1 && Stack().Top() == screen, GetParam().ignoresBackKey);
  if (GetParam().ignoresBackKey) ExpectWayOn(GetParam());
}

// The examples are asked for when the tests are set up, after every source file has added its own.
INSTANTIATE_TEST_SUITE_P(, EveryScreen, testing::ValuesIn(ScreenExamples()),
                         testing::PrintToStringParamName());

// Screens with many texts that code writes, and with words that are longer in German.
struct InGerman : ExampleTest, testing::WithParamInterface<const char*> {};

TEST_P(InGerman, IsTranslatedAndFits) {
  // The language is chosen before the page opens, so that its texts are German from the start.
  ASSERT_TRUE(LocaleContainer::SelectLang(Lang::GER));
  const auto example = std::ranges::find(ScreenExamples(), GetParam(), &ScreenExample::Name);
  // A name in the list below that fits no example fails here instead of going untested.
  ASSERT_NE(example, ScreenExamples().end());
  ASSERT_NO_FATAL_FAILURE(Open(*example));
  for (const std::string& fault : InspectScreen(Stack().Top()->Object())) ADD_FAILURE() << fault;
}

INSTANTIATE_TEST_SUITE_P(, InGerman,
                         testing::Values("ShopScreen_V4_skins", "ResultScreenLastStanding",
                                         "BonusDetailsScreen", "ResultScreenV3"));

}  // namespace
}  // namespace zr
