/*
 * Plays through the inbox as a player would: letters are opened and claimed, links are followed,
 * and the tests check coins, selected rows, log entries and the screen on top of the stack. Most
 * steps start in the garage, so a test that has reached another screen goes back there before it
 * opens the inbox again. Other tests walk through the shipped links, and the last one checks the
 * parsers of addresses and pages without starting the game.
 */
#include <filesystem>
#include <set>

#include "foundation/localization/localization.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/mail/mail_service.h"
#include "meta/registry/services_manager.h"
#include "platform/canvas/text/label.h"
#include "platform/content/resources.h"
#include "platform/controls/button.h"
#include "platform/controls/scroll_view.h"
#include "platform/core/json.h"
#include "schema/find_record.h"
#include "schema/types/events.h"
#include "schema/types/leagues.h"
#include "schema/types/mail.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"
#include "ui/screens/challenges/hub/event_hub_screen.h"
#include "ui/screens/events/list/events_screen.h"
#include "ui/screens/garage/car_views/car_select_screen.h"
#include "ui/screens/garage/tests/garage_fixture.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/inbox/deep_linking.h"
#include "ui/screens/inbox/inbox_popup.h"
#include "ui/screens/inbox/letter_content.h"
#include "ui/screens/inbox/letter_list.h"
#include "ui/screens/inbox/mailing_screen.h"
#include "ui/screens/inbox/news/news_frame.h"
#include "ui/screens/inbox/news/web_page.h"
#include "ui/screens/race_entry/conversion_popup.h"
#include "ui/screens/race_pass/seasons_screen.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"

namespace zr {
namespace {

struct Inbox : Garage {
  static int Coins() { return Profile::GetCashByType(schema::TCashType::Coin); }

  // Needs the inbox button within reach, so the garage must be on top. It finds the row by the
  // template key of its mail and keeps that letter for the checks that follow; without a match the
  // member keeps its former value.
  void OpenLetter(std::string_view templateKey) {
    Click("InboxButtonView.button");
    Await<InboxPopup>();
    for (const Ref<UILetterTitle>& row : Stack().Top()->Object().GetAllInChildren<UILetterTitle>())
      if (*row->GetLetter()->Mail().templateKey == templateKey) {
        letter = row->GetLetter();
        Tap(row->Get<AnchoredRect>()->ScreenRect().Center());
      }
    Frames(2);
  }
  void OpenNews() {
    InboxPopup::ShowNews();
    Await<InboxPopup>();
  }
  // Hands an address straight to the news frame, so a test can follow links that the shown page
  // doesn't contain. The popup with the news must be on top of the stack.
  static void Follow(std::string_view address) {
    Stack().Top()->Object().GetInChildren<NewsFrame>()->OnMessage(WebAddress::Parse(address));
  }
  // Proves that the screen came up, then returns to the garage, where the next OpenLetter or
  // OpenNews can begin.
  template <class TScreen>
  void AwaitAndLeave() {
    Await<TScreen>();
    Stack().PopScreenTo<GarageScreen>();
    Await<GarageScreen>();
  }

  Letter letter;
};

TEST_F(Inbox, AnAttachmentIsCollectedOnce) {
  StartInMenu();
  const int coins = Coins();
  OpenLetter("Welcome");
  // The point is worked out once, before the first tap, so the second tap lands on the same spot
  // whatever has become of the button.
  const Vec2 claim = NamedControls::TapPoint("UILetterContent.claimBtn");
  Tap(claim);
  Tap(claim);
  Await<InboxPopup>();
  EXPECT_TRUE(Find("ToastNotification.label"));
  // One gift is 10 coins; a second payment for the double tap would make it 20.
  EXPECT_EQ(Coins(), coins + 10);
  EXPECT_TRUE(letter->AttachmentIsTaken());

  // The server refuses it on the reward mail's screen too, which then doesn't count it as collected.
  for (int attempt = 0; attempt < 2; attempt++) {
    // The screen gets its own copy of the mail. Both rounds must end back in the inbox with the
    // balance unchanged.
    ASSERT_TRUE(MailingScreen::Open(std::make_shared<schema::Mail>(letter->Mail())));
    Await<MailingScreen>();
    Click("MailingScreen.collectBtn");
    Await<InboxPopup>();
  }
  EXPECT_EQ(Coins(), coins + 10);
}

TEST_F(Inbox, AnOpenedGiftLiesAboveWhatHasNothingToClaim) {
  StartInMenu();
  const Ref<MailService> mail = ServicesManager::GetMailService();
  for (const Letter& known : mail->Letters()) {
    mail->SetRead(known);
    // Letters with nothing left to claim get a createdAt one higher than before, yet one of them
    // must still end up in the last row and an unclaimed one in the first.
    if (known->AttachmentIsTaken()) known->Mail().createdAt.Edit()++;
  }
  OpenLetter("Welcome");
  const auto rows = Stack().Top()->Object().GetAllInChildren<UILetterTitle>();
  EXPECT_FALSE(rows.front()->GetLetter()->AttachmentIsTaken());
  EXPECT_TRUE(rows.back()->GetLetter()->AttachmentIsTaken());

  // Selects the last row, leaves and comes back: the selection must have moved to the first row.
  // The check uses the rows fetched before leaving, so the reopened popup has to keep the same row
  // objects.
  rows.back()->SetSelected(true);
  Stack().PopScreenTo<GarageScreen>();
  Await<GarageScreen>();
  Click("InboxButtonView.button");
  Await<InboxPopup>();
  EXPECT_TRUE(rows.front()->Selected()) << "the chosen letter would be out of sight";
}

TEST_F(Inbox, ALongTextHidesNothingOfTheGift) {
  StartInMenu();
  LocaleContainer::SelectLang(Lang::GER);
  OpenLetter("Workshop");
  const auto& page = Stack().Top()->Object().GetInChildren<UILetterContent>();
  // The test takes a scroll view that doesn't scroll vertically as the sign that the German text
  // and the gift fit on the page together.
  EXPECT_FALSE(page->Object().GetInChildren<ScrollView>()->vertical);
}

TEST_F(Inbox, PartsForAnyCarAskForOneAndARefusedClaimFreesItsButton) {
  StartInMenu();
  OpenLetter("Workshop");
  Click("UILetterContent.claimBtn");
  Await<CarSelectScreen>();
  // Closing the choice of a car must leave the gift unclaimed, so that the second attempt below
  // can still go through.
  Click("CarSelectScreen.buttonClose");
  Await<InboxPopup>();
  EXPECT_FALSE(letter->AttachmentIsTaken());
  Click("UILetterContent.claimBtn");
  Await<CarSelectScreen>();
  Click("CarListCardView.button");
  Await<ConversionPopup>();
  Click("ConversionPopup.btnConvert");
  Await<InboxPopup>();
  EXPECT_TRUE(Find("ToastNotification.label"));
  EXPECT_TRUE(letter->AttachmentIsTaken());

  InboxPopup::Hide();
  Await<GarageScreen>();
  OpenLetter("Welcome");
  // With an id that belongs to no letter the claim is refused. That must be logged once, and the
  // button must be usable again rather than stay blocked.
  letter->Mail().id = "unknown";
  Click("UILetterContent.claimBtn");
  Await<InboxPopup>();
  EXPECT_EQ(log.Take("MarkMailAsRead Error!"), 1);
  EXPECT_TRUE(Find("UILetterContent.claimBtn")->Get<Button>()->interactable);
}

TEST_F(Inbox, TheOpenLetterStaysOpenWhenALoginBringsAllMailAgain) {
  StartInMenu();
  OpenLetter("Welcome");
  const Ref<MailService> mail = ServicesManager::GetMailService();
  // Builds new wrappers around copied mails, so no pointer matches the old ones. Only the id can
  // tell which row was open, and exactly the rows with that id may be selected.
  std::vector<Letter> again;
  for (const Letter& old : mail->Letters())
    again.push_back(std::make_shared<MailWrapper>(std::make_shared<schema::Mail>(old->Mail())));
  mail->onNewLetters.SafetyInvoke(again);
  for (const Ref<UILetterTitle>& row : Stack().Top()->Object().GetAllInChildren<UILetterTitle>())
    EXPECT_EQ(row->Selected(), row->GetLetter()->Id() == letter->Id());
}

TEST_F(Inbox, EachLinkOfALetterOpensItsScreen) {
  StartInMenu();
  OpenLetter("Welcome");
  Click("UILetterContent.navigationBtn");
  AwaitAndLeave<ShopScreenWithTabs>();
  OpenLetter("Workshop");
  Click("UILetterContent.navigationBtn");
  // The link of this letter names no other car, so the screen has to show the current one.
  EXPECT_EQ(UpgradeScreen::CurrentCarId(), CurrentCar()->BaseId());
  AwaitAndLeave<UpgradeScreen>();
  OpenLetter("Challenges");
  Click("UILetterContent.navigationBtn");
  AwaitAndLeave<EventHUBScreen>();

  const auto link = [](const char* id, const char* param) {
    return DeepLinking::GetDeepLink(
        std::make_shared<schema::Link>(schema::Link{.linkPrefabId = id, .paramPrefabId = param}));
  };
  // The id is matched with its case: "shopscreen" gives no link at all, while "ShopScreen" further
  // down opens the shop.
  EXPECT_FALSE(link("shopscreen", ""));
  const auto unlocked = *Profile::Client().featureLocks;
  // Clearing the two bits locks the features. The link then still exists, unlike the one with the
  // unknown id, but reports itself as not valid. The old value is put back for the steps that
  // follow.
  Profile::Client().featureLocks.Edit() &= ~(int(Feature::Events) | int(Feature::WeeklyChallenges));
  EXPECT_FALSE(link("EventHub", "")->IsValid());
  Profile::Client().featureLocks = unlocked;
  link("UpgradeScreen", "gillrider_v01")->Use();
  EXPECT_EQ(UpgradeScreen::CurrentCarId(), schema::CarBaseId::Gillrider_V01);
  AwaitAndLeave<UpgradeScreen>();
  link("ShopScreen", "7")->Use();
  // A tab that doesn't exist is logged once and the shop opens all the same.
  EXPECT_EQ(log.Take("Wrong tab = 7"), 1);
  Await<ShopScreenWithTabs>();
}

TEST_F(Inbox, TheNewsOpenScreensAndGiveTheirGiftOnce) {
  StartInMenu();
  // Opening the news is what ends the time of news, so this has to be asked both before and after.
  EXPECT_TRUE(NewsFrame::IsTimeOfNews());
  OpenNews();
  EXPECT_FALSE(NewsFrame::IsTimeOfNews());
  Click("WebArticleView.link[1]");
  AwaitAndLeave<EventHUBScreen>();
  OpenNews();
  Click("WebArticleView.link[0]");
  AwaitAndLeave<SeasonsScreen>();
  OpenNews();
  Click("WebArticleView.link[2]");
  AwaitAndLeave<EventsScreen>();

  OpenNews();
  // The address carries the screen in its path and the car in its argument, which must win over
  // the car chosen in the garage.
  Follow("open-screen://UpgradeScreen_V4?baseId=gillrider_v01");
  EXPECT_EQ(UpgradeScreen::CurrentCarId(), schema::CarBaseId::Gillrider_V01);
  AwaitAndLeave<UpgradeScreen>();
  OpenNews();
  Follow("open-screen://ShopScreen_V4?centerOn=materiallootbox");
  AwaitAndLeave<ShopScreenWithTabs>();

  const int coins = Coins();
  OpenNews();
  // The path names the gift, worth 15 coins. The "://" inside the argument doesn't disturb the
  // scheme, since the address is split at the first one.
  Follow("reward://news_gift_1?url=https://example.org");
  Await<GarageScreen>();
  EXPECT_TRUE(Find("ToastNotification.label"));
  EXPECT_EQ(Coins(), coins + 15);

  OpenNews();
  Follow("reward://news_gift_1?url=https://example.org");
  // Follows at once, without waiting for a frame, so the news frame is still on top. The path
  // names no screen, which must give one log entry and nothing else.
  Follow("open-screen://../hud/countdown");
  EXPECT_EQ(log.Take("Can't find screen with name"), 1);
  Await<GarageScreen>();
  EXPECT_EQ(Coins(), coins + 15);
}

TEST_F(Inbox, ANewsLinkToALockedScreenSaysWhatOpensIt) {
  StartInMenu();
  Profile::Client().featureLocks.Edit() &= ~(int(Feature::Events) | int(Feature::Seasons));
  // The level appears in the second message below, which shows that the text is made from the
  // current setting.
  DailyChallengeManager::Instance()->carLevelToUnlockMode = 99;
  OpenNews();
  Click("WebArticleView.link[0]");
  Click("WebArticleView.link[1]");
  // Both links were tapped without a pause, so the messages must come one after the other in the
  // order of the taps.
  for (const char* answer :
       {"Races left until the Race Pass opens: 1", "Bring a car to level 99 to enter the challenges"})
    EXPECT_TRUE(FramesUntil(
        [&] {
          const auto toast = Find("ToastNotification.label");
          return toast && toast->Get<Label>()->PlainText() == answer;
        },
        5))
        << answer;
  // A refused link must leave the player in the inbox.
  EXPECT_TRUE(Stack().IsTop<InboxPopup>());
}

TEST_F(Inbox, EveryLinkOfTheShippedNewsAndLettersLeadsSomewhere) {
  StartInMenu();
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  for (const auto& link : prefabs.mailLinks)
    EXPECT_TRUE(
        DeepLinking::GetDeepLink(std::make_shared<schema::Link>(schema::Link{.linkPrefabId = link->id})))
        << "mailLinks names a screen that letters can't open: " << *link->id;
  const Json rules = Json::Parse(Resources::ReadFile("prefabs/server/rules.json").value());
  for (const Json& letter : rules["levelLetters"].Items()) {
    const auto link = std::make_shared<schema::Link>(schema::Link{
        .linkPrefabId = letter["linkId"].AsText(), .paramPrefabId = letter["linkParam"].AsText()});
    DeepLinking::GetDeepLink(link)->Use();  // logs a parameter that means nothing
    // Any screen other than the garage will do here, since the letters lead to different ones.
    EXPECT_TRUE(FramesUntil([] { return !Stack().IsTop<GarageScreen>(); }, 5)) << letter.Write();
    Stack().PopScreenTo<GarageScreen>();
    Await<GarageScreen>();
  }

  using Frame = NewsFrame;
  const std::set<std::string_view> schemes = {"",  // of an article without a link
                                              Frame::schemaReward,
                                              Frame::schemaOpenScreen,
                                              Frame::schemaAgeGate,
                                              Frame::schemaHttp,
                                              Frame::schemaHttps};
  for (const auto& file : std::filesystem::recursive_directory_iterator("content/news")) {
    if (file.path().extension() != ".html") continue;
    // ReadFile takes paths below the content folder, so "content/news/a.html" is read as
    // "news/a.html".
    const auto page = Resources::ReadFile(file.path().lexically_relative("content").string());
    for (const WebArticle& article : WebArticle::ParsePage(page.value())) {
      const WebAddress address = WebAddress::Parse(article.linkAddress);
      SCOPED_TRACE(file.path().string() + ": " + address.raw);
      const bool isReward = address.scheme == NewsFrame::schemaReward;
      // The path of a reward link must be the id of a one-time reward. Links of other schemes pass
      // this check unread.
      EXPECT_TRUE(!isReward ||
                  FindRecord(prefabs.oneTimeRewards, &schema::TLeagueRewardGroup::id, address.path));
      EXPECT_TRUE(schemes.contains(address.scheme)) << "A tap on this link does nothing.";
      // Only links to screens are followed for real; for the others the checks on their address
      // have to do.
      if (address.scheme != NewsFrame::schemaOpenScreen) continue;
      const auto event = address.args.find("centerOn");
      // The hub may be opened without an event, but an event that is named must exist.
      EXPECT_TRUE(address.path != "EventHub_V2" || event == address.args.end() ||
                  FindRecord(prefabs.gameEventPrefabs, &schema::TGameEventPrefab::id, event->second));
      OpenNews();
      Follow(address.raw);
      // The inbox is a popup itself, so a link that does nothing would leave a popup on top and
      // fail here.
      EXPECT_TRUE(FramesUntil([] { return !Stack().IsTop<GarageScreen>() && !Stack().Top()->IsPopUp(); }, 5));
      Stack().PopScreenTo<GarageScreen>();
      Await<GarageScreen>();
    }
  }
}

TEST(News, ReadsAddressesAndPages) {
  // The value of "url" keeps its own "?" and "=", because only the first of each is a separator.
  // Its "%41" turns into "A", and the lone "%" at the end stays.
  const WebAddress address = WebAddress::Parse("Reward://gift?a=1&url=https://x.org/%41?b=2%");
  EXPECT_EQ(address.scheme, "reward");
  EXPECT_EQ(address.path, "gift");
  EXPECT_EQ(address.args.at("url"), "https://x.org/A?b=2%");

  for (const auto& [link, mended] :
       {std::pair("HTTP//x.org", "HTTP://x.org"), {"https://x.org", "https://x.org"}, {"x.org", "x.org"}})
    EXPECT_EQ(NewsFrame::FixLink(link), mended);

  // The first paragraph lies outside an article and is dropped. The line break within the second
  // counts as a blank, the third starts a new line, and the cut-off tag at the end is ignored.
  const auto page = WebArticle::ParsePage(
      "<p>lost</p><article><p>One <b>&amp;</b>\n two</p><p>Three</p><a href=\"a://b\">Go</a><");
  ASSERT_EQ(page.size(), 1u);
  EXPECT_EQ(page[0].text, "One & two\nThree");
  EXPECT_EQ(page[0].linkAddress, "a://b");
}

}  // namespace
}  // namespace zr
