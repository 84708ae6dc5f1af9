#include "meta/events/game_events_manager.h"
#include "meta/mail/mail_service.h"
#include "meta/registry/services_manager.h"
#include "schema/records.h"
#include "schema/types/events.h"
#include "schema/types/leagues.h"
#include "ui/examples/screen_examples.h"
#include "ui/screens/inbox/inbox_popup.h"
#include "ui/screens/inbox/mailing_screen.h"

namespace zr {
namespace {

Routine ShowLetters() {
  InboxPopup::ShowMail();
  while (ServicesManager::GetMailService()->Letters().empty()) co_await NextFrame();
}

Routine ShowChampionshipReward() {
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
  co_return;
}

const bool inboxExamplesAdded = AddScreenExamples({
    {"InboxPopUp", "letters", ShowLetters},
    {"InboxPopUp", "news", []() -> Routine { co_return void(InboxPopup::ShowNews()); }},
    {"MailingScreen", "championship", ShowChampionshipReward},
    {"MailingScreen", "promo",
     []() -> Routine {
       co_return void(
           MailingScreen::OpenAndroidPreRegistrationPromo({"Coin#100", "Swiftena_V01", "Slugward_V03"}));
     }},
});

}  // namespace
}  // namespace zr
