/*
 * Drives the settings popup in a running game against a test server, by tapping controls by name
 * and then checking the profile, the stored settings and the labels. Every test starts in the
 * middle of a game and shares helpers that open a tab, wait for the server, answer the age gate or
 * redeem a code. The later tests leave the garage scene or lose the connection, so they wait for
 * scenes and popups in place of the usual pause.
 */
#include "foundation/localization/localization.h"
#include "foundation/saves/local_saves.h"
#include "meta/collections/collections_manager.h"
#include "platform/controls/button.h"
#include "platform/controls/dropdown.h"
#include "platform/controls/text_input.h"
#include "platform/drawing/device.h"
#include "race/car/input/car_input.h"
#include "race/car/processor/car_network_processor.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "rendering/quality/quality_profile.h"
#include "schema/types/cars.h"
#include "server/calls/account_calls.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "sound/sound_manager.h"
#include "testing/fake_social_provider.h"
#include "ui/framework/popups/message_box.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/popups/warning_popup.h"
#include "ui/screens/first_start/age_gate_screen.h"
#include "ui/screens/leagues/home/league_screen.h"
#include "ui/screens/leagues/standings/leaderboards_screen.h"
#include "ui/screens/profile/profile_screen.h"
#include "ui/screens/settings/settings_popup.h"
#include "ui/screens/startup/reconnect_window.h"
#include "ui/screens/unpack/screen/unpack_screen.h"
#include "ui/tests/screen_driver.h"

namespace zr {
namespace {

struct SettingsTest : ScreenTest {
  enum Tab { General, Quality, Account };
  using Stored = ZRQualitySettings::Profile;

  SettingsTest() { StartMidGame(); }

  // The tab's number is its index in UITabs.tabs, so the order of the Tab enumeration has to match
  // the order of the popup's tabs.
  void OpenSettings(Tab tab) {
    SettingsPopup::Show();
    Pass(0.5f);
    Use(Format("UITabs.tabs[{0}]", int(tab)));
  }

  // Taps, and waits for whatever that opens or asks.
  void Use(std::string_view control) {
    Click(control);
    Pass(0.5f);
    // The half second before this gives the tap time to send its call. Without it the wait could
    // end before anything was asked.
    ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
  }

  // A failed ASSERT leaves only this helper, so the tests call it inside ASSERT_NO_FATAL_FAILURE
  // to stop as well. It returns once the garage is the active scene.
  void AnswerAgeGate(int years) {
    ASSERT_TRUE(FramesUntil(&CoppaScreenV4::IsActive));
    Pass(1);
    Find("CoppaScreenV4.ageDropdown")->Get<Dropdown>()->SetValue(years);
    Click("CoppaScreenV4.acceptAgeAndPrivacyBtn");
    ASSERT_TRUE(FramesUntil([this] { return world.ActiveScene().Name().starts_with("Garage_new"); }));
  }

  void Redeem(const std::string& code) {
    OpenSettings(General);
    Use("SettingsPopup_General.usePromoBtn");
    Find("PromocodePopup.inputField")->Get<TextInput>()->SetText(code);
    Use("PromocodePopup.redeemBtn");
    Pass(0.5f);
  }
};

TEST_F(SettingsTest, CloseWithTheBackKey) {
  Pass(2);  // until the garage's bar has come in
  // Every tab gets its own round, since the back key has to close the popup whichever page is
  // open. The popup is opened by the garage's own button here, not by Show.
  for (const Tab tab : {General, Quality, Account}) {
    Use("WidgetsTopInfoController.btnSettings");
    Use(Format("UITabs.tabs[{0}]", int(tab)));
    PressBackKey();
    Pass(0.5f);
    EXPECT_FALSE(SettingsPopup::InStack()) << tab;
  }
}

TEST_F(SettingsTest, AppliesGeneralSettingsAtOnce) {
  OpenSettings(General);
  const float music = SoundManager::SavedMusicVolume();
  Use("SettingsPopup_General.soundSlider");  // a tap lands in the middle
  EXPECT_NEAR(SoundManager::SavedSoundVolume(), 0.5f, 0.01f);
  EXPECT_NEAR(SoundManager::GetVolume(SoundManager::SoundType::CarEngine), 0.5f, 0.01f);
  // Guards against the two volumes being mixed up: moving the sound slider must leave the music as
  // it was.
  EXPECT_EQ(SoundManager::SavedMusicVolume(), music);

  // Each tap moves on by one scheme, so the order of this list is the order in which the button
  // offers them.
  for (const InputType next : {InputType::InputF, InputType::InputD}) {
    Use("SettingsPopup_General.schemeBtn");
    EXPECT_EQ(InputManager::CurrentInputType(), next);
  }

  // The slider's whole way makes a difference: from 100 on a car steers fully.
  const Rect track = Find("SettingsPopup_General.controlSlider")->Get<AnchoredRect>()->ScreenRect();
  // Starting at 0 with a strict comparison means that a tap at a tenth of the track must already
  // steer a little, and that each later tap must steer more, without passing 100.
  int before = 0;
  for (const float share : {0.1f, 0.5f, 0.9f}) {
    Tap({track.x + share * track.width, track.Center().y});
    const int steering = CarNetworkProcessor::GetStrafeBySensivity(1);
    EXPECT_GT(steering, before);
    EXPECT_LE(steering, 100);
    before = steering;
  }

  Find("SettingsPopup_General.languages")->Get<Dropdown>()->SetValue(1);
  EXPECT_EQ(LocalizationManager::CurrentLang(), Lang::GER);
}

TEST_F(SettingsTest, AppliesAndStoresTheQualityWhenItsTabIsLeft) {
  OpenSettings(Quality);
  // A copy, so that the comparison below can tell whether the taps have changed the current
  // profile. The label shows 40% by then, but the profile must stay the same until the page is
  // left.
  const Stored before = Stored::Current();
  Use("SettingsPopup_Quality.minSettingsBtn");
  Use("SettingsPopup_Quality.vfx");
  EXPECT_EQ(Find("SettingsPopup_Quality.resolutionPercentLabel")->Get<Label>()->text, "40%");
  EXPECT_EQ(Stored::Current(), before);

  Use("SettingsPopup.closeBtn");
  // Loading replaces what is in memory with what was stored, so the check below proves that
  // closing has saved the choice. The 0.4 in it is the 40% that the label showed.
  Stored::Load();
  EXPECT_EQ(Stored::Current(), (Stored{ZRQualitySettings::TargetFPS::_30, 2, 0.4f, false, true, false}));
}

TEST_F(SettingsTest, TheOpenQualityPageFollowsTheWindow) {
  Device::Open({.width = 1280, .height = 720, .window = false, .title = ""});
  Device::SetPaused(true);
  if (!Device::Info().IsSoftware()) GTEST_SKIP() << "a graphics card draws";
  Stored::FitSoftwareResolution(8);
  Stored::Current().UseAutomaticResolution();
  OpenSettings(Quality);
  const auto shown = [] { return Find("SettingsPopup_Quality.resolutionPercentLabel")->Get<Label>()->text; };
  // The percentage shrinks as the window grows, so that about the same number of pixels is drawn:
  // 63% of 1280 x 720 and 42% of 1920 x 1080 both come to about 806 x 454.
  EXPECT_EQ(shown(), "63%");
  Screen::Set(1920, 1080);
  // The page stays open and gets a few frames to notice the new size. Nothing is tapped, so the
  // label has to follow by itself.
  Frames(2);
  EXPECT_EQ(shown(), "42%");
  EXPECT_TRUE(Stored::Current().fitsResolution);
  Device::Close();
}

TEST_F(SettingsTest, PaysAPromoCodeOnce) {
  // Adds both currencies, so the test checks the gift's total and not how it is split between
  // coins and gears.
  const auto wealth = [] { return Profile::Coins() + Profile::Gears(); };
  const int before = wealth();
  Redeem("WELCOME");
  Pass(2);
  const int after = wealth();
  EXPECT_EQ(after, before + 1050);
  EXPECT_FALSE(SettingsPopup::InStack());

  // This is a different code for a gift that the account already has. The refusal has to come from
  // the gift, not from the code being used twice, and must pay nothing.
  Redeem("GREENLIGHT");
  EXPECT_TRUE(WarningPopup::IsActive());
  EXPECT_EQ(Find("WarningPopup.messageLabel")->Get<Label>()->text,
            "You have already had this gift with another code.");
  EXPECT_EQ(wealth(), after);
}

TEST_F(SettingsTest, BuildsANameOrTakesItFromANetwork) {
  OpenSettings(Account);
  const std::string before = Profile::GeneratedName();
  Use("GeneratedNameConstructor.randomizeBtn");
  Use("GeneratedNameConstructor.applyNameBtn");
  EXPECT_NE(Profile::GeneratedName(), before);
  // Clearing the context makes the next read build the player again, so the new name has to come
  // from the profile and not from a leftover copy.
  PlayerContext::Clear();  // as every race does when it ends
  EXPECT_EQ(PlayerContext::Player().name, Profile::GeneratedName());

  // The shipped game has no provider, and then no button.
  EXPECT_FALSE(Find("SettingsPopup_Account.googlePlayBtn")->IsActiveInHierarchy());
  // The popup is closed and opened again around the installation, so that the page is built with
  // the provider present.
  Use("SettingsPopup.closeBtn");
  FakeSocialProvider::Install(schema::TSocialNetworkType::GooglePlay);
  OpenSettings(Account);
  Use("SettingsPopup_Account.googlePlayBtn");
  EXPECT_TRUE(Find("SettingsPopup_Account.googlePlayConnectedState"));
  Use("SettingsPopup_Account.changeSocnetForNameBtn");
  Use("SettingsPopup_Account.socnetNameApplyBtn");
  EXPECT_EQ(*Profile::Server().name, "Sam");
}

TEST_F(SettingsTest, ANewNameShowsAtOnceOnThePageBelow) {
  using Page = std::pair<void (*)(), const char*>;
  // Each label's path also serves as the new name. Every round therefore sets a different name,
  // and one left from the round before can't pass the check.
  for (const auto& [open, label] :
       {Page{[] { ProfileScreen::Show(); }, "ProfileInfoPanel.playerNameLabel"},
        {[] { LeagueScreenV4::Show(); }, "LeagueScreenV4.playerName"},
        {[] { LeaderboardsScreen::Show(); }, "LeaderboardsScreenItem.playerNameLabel"}}) {
    open();
    Pass(2);
    OpenSettings(Account);
    // Sent straight to the server, without the page's controls, while the settings cover the page.
    // The page below must learn of the change from the profile.
    server::SetName({.name = label});
    ASSERT_TRUE(FramesUntil([&] { return *Profile::Server().name == label; }));
    Frames(2);
    EXPECT_EQ(Find(label)->Get<Label>()->PlainText(), label);
    Use("SettingsPopup.closeBtn");
  }
}

TEST_F(SettingsTest, KeepsAProfileThatIsNewerThanAPromoCodes) {
  Redeem("WELCOME");
  server::SetName({.name = "Newer"});
  Pass(2);
  ASSERT_TRUE(FramesUntil([] { return *Profile::Server().name == "Newer"; }));
  // The name has arrived by now. The further wait gives the profile that came with the promo code
  // time to overwrite it, if anything still applied that older one.
  Pass(2);
  EXPECT_EQ(*Profile::Server().name, "Newer");
}

TEST_F(SettingsTest, ShowsAWordThatIsNoLongerOfferedAsEmptyAndDoesNotApplyIt) {
  // Changed only in the local profile and before the page opens, because the page has to cope with
  // the word while it fills its lists.
  Profile::Server().generatedName.Edit().first = "Retired";
  OpenSettings(Account);
  const Dropdown& words = *Find("GeneratedNameConstructor.accountName1")->Get<Dropdown>();
  EXPECT_EQ(words.options.at(words.Value()).text, "");
  EXPECT_FALSE(Find("GeneratedNameConstructor.applyNameBtn")->Get<Button>()->interactable);
}

TEST_F(SettingsTest, DoesNotStoreTheSourceOfARefusedName) {
  FakeSocialProvider& network = FakeSocialProvider::Install(schema::TSocialNetworkType::Facebook);
  network.isSignedIn = true;
  // The network offers a name of 300 characters, which is refused. The profile must then not
  // record Facebook as the name's source, and the apply button must stay for another try.
  network.answer.data = Json::Object{{"name", std::string(300, 'x')}};
  OpenSettings(Account);
  Use("SettingsPopup_Account.changeSocnetForNameBtn");
  Use("SettingsPopup_Account.socnetNameApplyBtn");
  EXPECT_NE(*Profile::Client().playerChoices->userNameTakenFrom, schema::TSocialNetworkType::Facebook);
  EXPECT_TRUE(Find("SettingsPopup_Account.socnetNameApplyBtn")->IsActive());
}

TEST_F(SettingsTest, SigningOutOfFacebookForgetsTheLinkAndKeepsTheAccount) {
  const FakeSocialProvider& network = FakeSocialProvider::Install(schema::TSocialNetworkType::Facebook);
  const schema::Bytes account = Profile::Instance()->profile.id;
  OpenSettings(Account);
  const SceneObject& tick = *Find("UIFacebookButton.facebookConnectedState");
  Use("SettingsPopup_Account.facebookButton");
  EXPECT_TRUE(tick.IsActive());

  // The same button signs out once the link exists, and asks first in a warning popup.
  Use("SettingsPopup_Account.facebookButton");
  Click("WarningPopup.okBtn");
  // Waits first for the garage to go and then for it to return. With the second wait alone, the
  // garage that is still on screen would satisfy it at once.
  ASSERT_TRUE(FramesUntil([this] { return !world.ActiveScene().Name().starts_with("Garage_new"); }));
  ASSERT_TRUE(FramesUntil([this] { return world.ActiveScene().Name().starts_with("Garage_new"); }));
  EXPECT_FALSE(network.isSignedIn);
  EXPECT_TRUE(NetworkServiceManager::Instance()->Account().LinkedTo().empty());
  EXPECT_EQ(*Profile::Instance()->profile.id, account);
}

TEST_F(SettingsTest, ChangingTheAgeAsksForItAnewAndKeepsTheAccount) {
  const schema::Bytes account = Profile::Instance()->profile.id;
  OpenSettings(Account);
  // The first round leaves the age gate with the back key and the second with its close button.
  // Both must lead back to the garage with the account still accepted and not turned into a
  // child's.
  for (const bool byTouch : {false, true}) {
    Click("SettingsPopup_Account.changeAccountTypeBtn");
    ASSERT_TRUE(FramesUntil(&CoppaScreenV4::IsActive));
    Pass(1);
    byTouch ? Click("CoppaScreenV4.closeBtn") : PressBackKey();  // it was a mistake
    ASSERT_TRUE(FramesUntil([this] { return world.ActiveScene().Name().starts_with("Garage_new"); }));
    EXPECT_TRUE(Profile::Client().acceptedAccount);
    EXPECT_FALSE(Profile::IsChild());
    Pass(1);
    OpenSettings(Account);
  }
  Click("SettingsPopup_Account.changeAccountTypeBtn");
  ASSERT_NO_FATAL_FAILURE(AnswerAgeGate(9));
  EXPECT_TRUE(Profile::IsChild());
  // The answer of 9 years changes the kind of account, but the id must be the one from the start.
  EXPECT_EQ(*Profile::Instance()->profile.id, account);
}

TEST_F(SettingsTest, AnEraseWithoutAnAnswerClosesTheWaitPopupAndIsRemembered) {
  OpenSettings(Account);
  Use("SettingsPopup_Account.eraseBtn");
  // Presses the button directly and not through the driver, so that the connection can be cut
  // below while the erase is still unanswered.
  Find("SettingsWarningPopup.okBtn")->Get<Button>()->Click();
  ASSERT_TRUE(WaitPopupScreen::IsActive());
  NetworkServiceManager::Instance()->Disconnect(true);  // before a frame has delivered the answer
  EXPECT_TRUE(FramesUntil([] { return !WaitPopupScreen::IsActive(); }));
  // The request is on record in the profile although no answer came, which is what lets a later
  // start finish the erase.
  EXPECT_TRUE(Profile::Client().eraseWasRequested);
  log.TakeAll();
}

TEST_F(SettingsTest, ErasingTheAccountStartsAnew) {
  // The id and the number of cars are taken before the erase, since the profile afterwards belongs
  // to the new account.
  const schema::Bytes erased = Profile::Instance()->profile.id;
  const int cars = Profile::Instance()->CarsCount();
  OpenSettings(Account);
  Use("SettingsPopup_Account.eraseBtn");
  Click("SettingsWarningPopup.okBtn");
  ASSERT_NO_FATAL_FAILURE(AnswerAgeGate(30));
  EXPECT_NE(*Profile::Instance()->profile.id, erased);
  EXPECT_LT(Profile::Instance()->CarsCount(), cars);
}

TEST_F(SettingsTest, AnAccountThatTheServerHasLostLeavesNothingToTheNext) {
  // Plants two traces of the old account, a friend count and a car waiting to be unpacked. Both
  // must be gone once the new account has started.
  LocalSaves::Saves().maxFriendsCount = 7;
  UnpackScreen::AddNewCar({schema::CarBaseId::Finsnap_V01});
  for (const char* noise : {"call failed", "DISCONNECT", "Failed to find player"}) log.Allow(noise);
  const TemporaryFolder accounts;
  StopServer();
  // The server comes back with an empty data folder and so knows no accounts, while the game still
  // tries to use its old one.
  StartServer({"--data", accounts.Path()});
  const auto window = [this] { return world.FindAny<NetworkReconnectWindow>(); };
  // The window is checked first, because its button can only be looked up once the window exists.
  // The lambda searches anew every time, so no pointer is kept across frames.
  ASSERT_TRUE(FramesUntil(
      [&] { return window() && Find("NetworkReconnectWindow.buttonStartAnew")->IsActiveInHierarchy(); }));
  Find("NetworkReconnectWindow.buttonStartAnew")->Get<Button>()->Click();
  ASSERT_NO_FATAL_FAILURE(AnswerAgeGate(30));
  // A count of 7 here would mean that the old account's saves had reached the new one.
  EXPECT_EQ(CollectionsManager::Instance().Achievements().GetAchievementById("friends")->Count(), 0);
  EXPECT_FALSE(UnpackScreen::HasUnpackingCars() || UnpackScreen::InStack());
}

}  // namespace
}  // namespace zr
