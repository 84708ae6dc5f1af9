/*
 * Plays the first start in a running game: the age gate, the account that follows from the age,
 * the consent popup for adverts and the parents' sum. The tests of the age gate share a path:
 * StartUntilTheAgeGate loads the first scene and returns the age list, Answer picks an age and
 * accepts, and ReachesTheGarage waits for the menu's scene. The test of the sum starts the game
 * with StartGame and opens its popup directly.
 */
#include <algorithm>
#include "foundation/scenes/loading_scene_manager.h"

#include "platform/controls/dropdown.h"
#include "platform/controls/text_input.h"
#include "schema/types/common.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/ads/ads_manager.h"
#include "ui/framework/popups/message_box.h"
#include "ui/framework/popups/web_view_screen.h"
#include "ui/screens/first_start/ads_data_popup.h"
#include "ui/screens/first_start/age_gate_screen.h"
#include "ui/screens/first_start/parents_gate_popup.h"
#include "ui/tests/screen_driver.h"

namespace zr {
namespace {

using schema::TAccountType;

struct FirstStartTest : ScreenTest {
  Dropdown& StartUntilTheAgeGate() {
    StartServer();
    world.LoadScene("Init");
    EXPECT_TRUE(FramesUntil(&CoppaScreenV4::IsActive));
    Pass(1);
    return *Find("CoppaScreenV4.ageDropdown")->Get<Dropdown>();
  }

  void Answer(Dropdown& ages, const std::string& age) {
    // The list takes an index, so the age is looked up by its text. It must be one of the options,
    // or the index would lie past the last one.
    ages.SetValue(int(std::ranges::find(ages.options, age, &Dropdown::Option::text) - ages.options.begin()));
    Click("CoppaScreenV4.acceptAgeAndPrivacyBtn");
  }

  bool ReachesTheGarage() {
    // Only the beginning of the name is compared, so variants of the garage scene count as well.
    return FramesUntil([this] { return world.ActiveScene().Name().starts_with("Garage_new"); });
  }
};

TEST_F(FirstStartTest, AsksForTheAgeAndMakesAChildsAccount) {
  Dropdown& ages = StartUntilTheAgeGate();
  EXPECT_EQ(ages.options.size(), 100u);
  // The prompt is itself an option and stands right after "18", so the list starts out there and
  // not at its top.
  EXPECT_EQ(ages.options[ages.Value()].text, "Choose");
  EXPECT_EQ(ages.options[ages.Value() - 1].text, "18");
  ages.Open();
  EXPECT_FALSE(ages.item->Parent()->Find("Item 18")->IsActive());  // it is no answer
  ages.Close();
  EXPECT_FALSE(Find("CoppaScreenV4.acceptAgeAndPrivacyBtn")->Get<Button>()->IsInteractable());
  EXPECT_FALSE(Find("CoppaScreenV4.closeBtn")->IsActive());  // only whoever has answered before can go back

  Click("CoppaScreenV4.descriptionPrivacyLabel");  // the link to the privacy policy is in its middle
  Pass(0.2f);
  EXPECT_GT(Find("WebViewScreen.pageLabel")->Get<Label>()->text.size(), 100u);
  PressBackKey();
  EXPECT_FALSE(WebViewScreen::InStack());
  Pass(1);

  Answer(ages, "15");
  ASSERT_TRUE(ReachesTheGarage());
  EXPECT_TRUE(Profile::IsChild());
  EXPECT_EQ(Profile::Instance()->profile.playerAge, 15);
  EXPECT_TRUE(Profile::Client().acceptedAccount);

  Pass(1);
  LoadingSceneManager::StartLoading(SceneName::Auth);  // as the next start does: it asks nothing
  ASSERT_TRUE(FramesUntil([] {
    return !LoadingSceneManager::IsLoading() &&
           GetName(LoadingSceneManager::LoadingScene()).starts_with("Garage_new");
  }));
}

TEST_F(FirstStartTest, NeverTakesAChildForAnAdultWhenSomethingIsUnknown) {
  Dropdown& ages = StartUntilTheAgeGate();
  auto& settings = const_cast<schema::Prefabs&>(RemotePrefabsManager::Prefabs()).settingsGameplay;
  // Empties the settings in place, as if they had not arrived, and keeps the old ones for the
  // second half of the test.
  const auto kept = std::exchange(settings, {});
  Answer(ages, "9");
  EXPECT_EQ(log.Take("Remote prefabs are not initialized!"), 1);
  // The answer was not accepted, so the gate is still open and the same list can be used again
  // below.
  EXPECT_FALSE(Profile::Client().acceptedAccount);

  settings = kept;
  // Now the settings are there but the country is unknown. The age of 9 must still lead to a
  // child's account.
  Profile::Client().country.Edit().isoCode = "";
  Answer(ages, "9");
  ASSERT_TRUE(ReachesTheGarage());
  EXPECT_GT(log.Take("Profile country is not set"), 0);
  EXPECT_TRUE(Profile::IsChild());
}

TEST_F(FirstStartTest, AsksAnAdultInTheUnitedStatesForConsent) {
  // Set before the game starts, so that the locale is in place when the country matters.
  setenv("LC_ALL", "en_US.UTF-8", 1);
  Dropdown& ages = StartUntilTheAgeGate();
  // Here 13 makes an adult, while 15 made a child in the first test, which sets no locale.
  Answer(ages, "13");
  ASSERT_TRUE(FramesUntil(&AdsDataPopup::IsActive));
  EXPECT_EQ(Profile::Server().accountType, TAccountType::Adult);

  Pass(1);
  // Going back from the consent popup counts as a refusal, and a message box has to be confirmed
  // before the garage loads.
  Stack().Top()->HandleBackPressed({});
  EXPECT_EQ(Profile::Client().gdprConsent, schema::TBoolWithNone::False);
  Pass(1);
  Click("MessageBox.okBtn_pink");
  EXPECT_TRUE(ReachesTheGarage());
}

TEST_F(FirstStartTest, LetsAChildOutOnlyWithTheRightSum) {
  StartGame();
  int passed = 0;
  ParentsGatePopup::Open([&] { passed++; });
  Pass(1);
  // Reads the random addends from the label and types their sum plus the error: for "3 + 4", an
  // error of 1 gives 8. The label's text must have that form.
  const auto answer = [&](int error) {
    int a = 0, b = 0;
    std::sscanf(Find("ParentsGatePopup.mathLabel")->Get<Label>()->text.c_str(), "%d + %d", &a, &b);
    Find("ParentsGatePopup.inputField")->Get<TextInput>()->SetText(std::to_string(a + b + error));
    Click("ParentsGatePopup.button");
  };
  answer(1);
  EXPECT_EQ(passed, 0);
  EXPECT_TRUE(Find("ParentsGatePopup.wrongLabel"));
  // The wrong answer has changed the sum, so this call reads the label again.
  answer(0);
  EXPECT_EQ(passed, 1);

  Profile::Server().accountType = TAccountType::Adult;
  ParentsGatePopup::Open([&] { passed++; });
  // No frame passes in between: an adult's callback runs inside Open.
  EXPECT_EQ(passed, 2);
}

}  // namespace
}  // namespace zr
