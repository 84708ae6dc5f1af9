/*
 * Checks the label localisers against small tables of its own, and also reward descriptions, the
 * curve search and the shipped settings. LabelTest starts each of its tests in German with one
 * label and no localiser, so a test decides when the localiser appears. Changes of language take
 * effect at once through notifications, whereas text assigned to a label needs a frame, which is
 * why some tests call Frames and others don't. The last test reads the real files instead.
 */
#include "foundation/localization/label_localizator.h"

#include "foundation/maths/curve_extensions.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/settings/race_settings.h"
#include "foundation/settings/score_settings.h"
#include "platform/canvas/text/label.h"
#include "platform/content/resources.h"
#include "schema/enumerations/events.h"
#include "schema/enumerations/tasks.h"
#include "testing/world_test.h"

namespace zr {
namespace {

struct LabelTest : OwnContentTest {
  LabelTest() {
    Write("localization/GER.json", R"({ "Cars": "Autos", "{0} of {1}": "{0} von {1}" })");
    // With an empty English table every key is shown as itself in English.
    Write("localization/ENG.json", "{}");
    LocaleContainer::SelectLang(Lang::GER);
  }
  SceneObject& object = SceneObject::Create("label");
  Label& label = object.Add<Label>();
};

TEST_F(LabelTest, FollowsTextAndLanguage) {
  label.text = "Cars";
  LabelLocalizator& localizator = object.Add<LabelLocalizator>();
  // No frame has passed: adding the component to an active object enables it, and that already
  // translates.
  EXPECT_EQ(label.text, "Autos");
  LocaleContainer::SelectLang(Lang::ENG);
  // This works only because the key "Cars" was kept; "Autos" is no key in any table.
  EXPECT_EQ(label.text, "Cars");
  LocaleContainer::SelectLang(Lang::GER);
  label.text = "{0} of {1}";
  // A plain assignment is noticed in the late frame, not before.
  Frames(1);
  EXPECT_EQ(label.text, "{0} von {1}");
  label.text = "Cars";
  // Without this call the next frame would turn the text into "Autos" again.
  localizator.SetAsLocalizated();
  Frames(1);
  EXPECT_EQ(label.text, "Cars");
}

TEST_F(LabelTest, KeepsATextThatWasNeverAKey) {
  // While the object is inactive, the text can be marked before OnEnabled would take it for a key.
  object.SetActive(false);
  label.text = "8 km";
  object.Add<LabelLocalizator>().SetAsLocalizated();
  object.SetActive(true);
  LocaleContainer::SelectLang(Lang::ENG);
  EXPECT_EQ(label.text, "8 km");
}

// A screen that listens for longer than the label exists writes its text last all the same.
TEST_F(LabelTest, KeepsWhatAScreenWritesInTheNewLanguage) {
  Living screen;
  LabelLocalizator* localizator = nullptr;
  // Added before the localiser exists, yet it runs after it, because labels listen to
  // onTranslateLabels, which SelectLang invokes first. The pointer is filled in before the first
  // language change.
  LocaleContainer::onChangeLanguage.Add(&screen, [&](Lang) {
    label.text = Localize("Cars") + ": 5";
    localizator->SetAsLocalizated();
  });
  label.text = "Cars";
  localizator = &object.Add<LabelLocalizator>();
  LocaleContainer::SelectLang(Lang::ENG);
  EXPECT_EQ(label.text, "Cars: 5");
}

TEST_F(LabelTest, TellsOfALabelWithoutLocaliser) {
  EXPECT_FALSE(GetTextLocalizator({}));
  // A null label is no error, so the log must still be empty here.
  EXPECT_TRUE(log.TakeAll().empty());
  EXPECT_FALSE(GetTextLocalizator(&label));
  EXPECT_EQ(log.TakeAll(), std::vector<std::string>{"Can't find LabelLocalizator!"});
  Ref<LabelLocalizator> localizator = &object.Add<LabelLocalizator>();
  EXPECT_EQ(GetTextLocalizator(&label), localizator);
}

TEST(Localization, SpellsLineBreaksOutForTables) {
  EXPECT_EQ(LocaleContainer::FixStrToCsv("a\r\nb"), "a\\r\\nb");
  EXPECT_EQ(LocaleContainer::FixStrFromCsv("a\\r\\nb"), "a\r\nb");
}

TEST_F(LabelTest, FormatsValuesAsTheOnlyLocaliser) {
  object.Add<LabelLocalizator>();
  FormatLabel& format = object.Add<FormatLabel>();
  // FormatLabel removes the localiser that was added before it.
  EXPECT_EQ(object.GetAll<LabelLocalizator>().size(), 1);
  format.format = "{0} of {1}";
  format.SetText(2, std::string("5"));
  EXPECT_EQ(label.text, "2 von 5");
  // The frame gives the localiser a chance to mistake "2 von 5" for a new key; the language change
  // then has to format the stored values anew.
  Frames(1);
  LocaleContainer::SelectLang(Lang::ENG);
  EXPECT_EQ(label.text, "2 of 5");
  // The float must keep its type: widened to double it would carry the rounding error of 0.1f into
  // the text.
  format.SetText(0.1f, 100000.0);
  EXPECT_EQ(label.text, "0.1 of 100000");
  format.SetText();
  EXPECT_EQ(label.text, "{0} of {1}");
}

struct Registry : Living, DropItemFacts::Absent {
  using DropItemFacts::Absent::GetName;
  ExplicitDropType GetExplicitDropType(std::string_view item) const override {
    // Stands for a lookup that fails; the description must then be absent and the message logged.
    if (item == "broken") throw std::runtime_error("no handler");
    return item.starts_with("gold")  ? ExplicitDropType::Glintgold
           : item.starts_with("box") ? ExplicitDropType::Lootbox
                                     : ExplicitDropType::ClassMaterials;
  }
  std::string GetName(schema::ClassMaterial material) const override { return ToText(material); }
  LevelRange FindResourceLevelsRange(std::string_view id) const override {
    // Only the id "Basic" yields 2 as the lower level, so the "2-7" expected below proves that
    // "SportBasic" was split correctly.
    return {id == "Basic" ? 2 : 0, 7};
  }
};

TEST_F(LabelTest, DescribesRewardItems) {
  AdditionalLocalizedIds texts;
  // No facts have been offered yet, so there is nothing to describe the item with.
  EXPECT_FALSE(texts.GetDropItemNameWithDescription("gold#3"));
  Registry registry;
  Upward<DropItemFacts>::Offer(&registry);
  EXPECT_EQ(texts.GetDropItemNameWithDescription("gold#3")->description, "Glintgold 3 Description");
  EXPECT_FALSE(texts.GetDropItemNameWithDescription("box"));
  texts.locStrings.push_back({ExplicitDropType::Lootbox});
  texts.locStrings.push_back({ExplicitDropType::ClassMaterials});
  EXPECT_FALSE(texts.GetDropItemNameWithDescription("box"));
  // Being the first entry, it also shows that the earlier calls, which found nothing, logged
  // nothing.
  EXPECT_EQ(log.TakeAll().at(0), "Unsupported drop type::box");
  texts.materialsDesc = "{0} {1} {2}-{3}";
  EXPECT_EQ(texts.GetDropItemNameWithDescription("SportBasic")->description, "SportBasic Sport 2-7");
  EXPECT_FALSE(texts.GetDropItemNameWithDescription("broken"));
  EXPECT_EQ(texts.GetPositionText(0), "1");
  EXPECT_GT(log.Take("no handler"), 0);
}

TEST(Curves, AreSearchedForAValue) {
  Curve line = Curve::Linear(0, 0, 1, 10);
  EXPECT_EQ(FindTimeByValue(line, 10, 0.01f), 1);
  // The first midpoint, 0.5, evaluates to exactly 5, so an exact comparison holds.
  EXPECT_EQ(FindTimeByValue(line, 5, 0.01f), 0.5f);
  EXPECT_NEAR(*FindTimeByValue(line, 2.5f, 0.01f), 0.25f, 1e-3f);
  // Both keys lie below 20, so no pair encloses it.
  EXPECT_EQ(FindTimeByValue(line, 20, 0.01f), std::nullopt);
  EXPECT_NEAR(GetTimeByValue(line, 2.5f), 0.25f, 1e-3f);
  EXPECT_EQ(ToCustomString(line), "{duration=1 [time=0.00,value=0.00];[time=1.00,value=10.00];}");
}

// The shipped files: every field must be known, every list have what readers expect.
TEST(ShippedSettings, AreReadWithoutErrors) {
  World world;
  LogWatcher log;
  for (const std::string& file : Resources::List("settings/gameplay"))
    EXPECT_TRUE(Resources::Load<Asset>("settings/gameplay/" + file)) << file;
  EXPECT_FALSE(GameplaySettings::LaunchMinigameSettings().launchData.empty());
  // Walks the goals by number, from 0 up to StartPerfect, so a goal without data in between fails
  // too.
  for (int goal = 0; goal <= static_cast<int>(schema::TRaceGoalType::StartPerfect); goal++)
    EXPECT_NE(GameplaySettings::RaceGoal().GetGoalData(static_cast<schema::TRaceGoalType>(goal)).name, "")
        << goal;
  for (const char* name :
       {"coin", "gear", "ticket", "steel_token", "tarnel_token", "season_exp", "autoraceticket"})
    EXPECT_FALSE(GameplaySettings::CurrencySettings().GetRequiredAmountIcon(name).empty()) << name;
  // SelectLang refuses the current language, so the order matters: English, then German, which
  // stays selected for the check below.
  for (Lang lang : {Lang::ENG, Lang::GER}) EXPECT_TRUE(LocaleContainer::SelectLang(lang));
  EXPECT_EQ(GameplaySettings::DailyTaskForOneDescriptions().GetLocalize(schema::TDailyTaskType::open_box),
            "Eine Box öffnen");
}

}  // namespace
}  // namespace zr
