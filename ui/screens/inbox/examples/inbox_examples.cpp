/*
 * Adds sample states of the inbox popup and the mailing screen to the screen examples. Some show
 * the player's real mailbox or news, others build a letter in place with the id "example" and hand
 * it straight to the widget or screen, past the mail service. The longest letter builds on the
 * plain letters example and replaces what that one shows.
 */
#include "meta/events/game_events_manager.h"
#include "meta/mail/mail_service.h"
#include "meta/registry/services_manager.h"
#include "platform/scene/world.h"
#include "schema/enumerations/mail.h"
#include "schema/records.h"
#include "schema/types/events.h"
#include "schema/types/leagues.h"
#include "ui/examples/screen_examples.h"
#include "ui/screens/inbox/inbox_popup.h"
#include "ui/screens/inbox/letter_content.h"
#include "ui/screens/inbox/mailing_screen.h"

namespace zr {
namespace {

// Ends once the mail service holds at least one letter, looking again on each frame.
// ShowLongestLetter therefore needs a mailbox that is not empty.
Routine ShowLetters() {
  InboxPopup::ShowMail();
  while (ServicesManager::GetMailService()->Letters().empty()) co_await NextFrame();
}

// A season's end brings whatever was left on the race pass.
Routine ShowLongestLetter() {
  constexpr std::string_view season = "Season 1";
  co_await ShowLetters();
  // Without this pause the list's own choice could come after the Setup below and replace the
  // example.
  co_await Seconds(1);  // the list opens its first letter
  // Setup is called on the widget directly, so the list knows nothing of this letter. Its 22 items
  // make a tall page, and Setup turns vertical scrolling on when the page exceeds the viewport.
  World::Current().FindAny<UILetterContent>()->Setup(
      std::make_shared<MailWrapper>(std::make_shared<schema::Mail>(schema::Mail{
          .id = "example",
          .type = schema::MailType::UnclaimedSeasonPassRewards,
          .attachment =
              schema::Attachment{.itemIds = ItemList{"Gear#1000",        "Coin#40",         "Ticket#5",
                                                     "AutoraceTicket#5", "SteelToken#5",    "TarnelToken#5",
                                                     "Swiftena#20",      "Slugward#10",     "Gillrider#10",
                                                     "Paceblade#15",     "ToolCommon#3",    "ToolImproved#3",
                                                     "MuscleBasic#4",    "SportSpecial#15", "SportLimited#10",
                                                     "RacingBasic#4",    "TruckSpecial#6",  "Tier1Factory#6",
                                                     "Tier2Factory#8",   "Tier3Factory#6",  "supply_box",
                                                     "big_supply_box"}},
          .templateKey = "SeasonEnd",
          .content = schema::Bytes(season.begin(), season.end())})));
}

Routine ShowChampionshipReward() {
  // The result travels as the letter's content, encoded into bytes. The event's id comes from the
  // running game, so a championship with a prefab must exist when the example is opened.
  const std::string result = schema::Encode(schema::ChampionshipRewardInfo{
      .eventPrefabId = GameEventsManager::Instance()->GetChampionshipEvent()->EventPrefab()->id,
      .placePercentage = 10,
      .place = 12});
  MailingScreen::Open(std::make_shared<schema::Mail>(schema::Mail{
      .id = "example",
      .type = schema::MailType::EventChampReward,
      .attachment =
          schema::Attachment{.itemIds = ItemList{"Gear#1500", "Swiftena#10", "ToolCommon#4", "large_box_3"}},
      .content = schema::Bytes(result.begin(), result.end())}));
  // Nothing is awaited here; this statement is what makes the function a coroutine and gives it a
  // Routine to return.
  co_return;
}

// The constant exists for its initializer, which adds the examples while the program's globals are
// set up.
const bool inboxExamplesAdded = AddScreenExamples({
    {"InboxPopUp", "letters", ShowLetters},
    {"InboxPopUp", "longestLetter", ShowLongestLetter},
    {"InboxPopUp", "news", []() -> Routine { co_return void(InboxPopup::ShowNews()); }},
    {"MailingScreen", "championship", ShowChampionshipReward},
    {"MailingScreen", "promo",
     []() -> Routine {
       // The cast drops the call's result, as the routine returns no value. The lambda has to
       // spell out its Routine type, because a coroutine's return type cannot be deduced.
       co_return void(
           MailingScreen::OpenAndroidPreRegistrationPromo({"Coin#100", "Swiftena_V01", "Slugward_V03"}));
     }},
});

}  // namespace
}  // namespace zr
