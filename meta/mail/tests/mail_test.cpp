/*
 * Checks the mail code from three sides: the inbox as letters arrive, are read and expire; the
 * lists made from an attachment; and the bodies made from templates. The inbox test sends its
 * letters through the network service's new-mail event after Init, while the other two build
 * records and call the code directly.
 */
#include "schema/enumerations/mail.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "meta/mail/mail_service.h"
#include "meta/registry/services_manager.h"
#include "meta/tests/economy_fixture.h"
#include "platform/content/storage.h"
#include "schema/types/leagues.h"
#include "schema/types/settings.h"

namespace zr {

namespace {

using schema::Mail;
using schema::MailType;
using MailTest = EconomyTest;

TEST_F(MailTest, TheInboxKeepsLettersOfItsKindsUntilTheyExpire) {
  StartOffline();
  // The lower-case key still matches DailyTickets, and 1440 minutes give the letter one day from
  // createdAt.
  Config().mailTemplates = Rows<schema::TMailMessageTemplate>({{.key = "dailytickets", .lifeTimeMin = 1440}});
  // A read mark under a key of its own, which Init is expected to move into the joined
  // ReadMailIds.
  Preferences::Set("MailRead_3", "old");
  MailService& inbox = *ServicesManager::GetMailService();
  inbox.Init();
  EXPECT_FALSE(Preferences::Has("MailRead_3"));
  EXPECT_EQ(Preferences::GetText("ReadMailIds"), "old");
  auto push = [](Mail mail) { NetworkServiceManager::onNewMail.SafetyInvoke(mail); };
  const Mail tickets{.id = "tickets",
                     .type = MailType::DailyTickets,
                     .attachment = schema::Attachment{.itemIds = {"Ticket#3"}},
                     .createdAt = UnbiasedTime::ToUnixSeconds()};
  // Of five pushes three letters stay: the repeated tickets and the online race reward are
  // dropped.
  for (const Mail& mail : {tickets, tickets, Mail{.id = "race", .type = MailType::OnlineRaceReward},
                           Mail{.id = "old", .type = MailType::AdminResourcePack},
                           Mail{.id = "news", .type = MailType::AdminResourcePack}})
    push(mail);
  ASSERT_EQ(inbox.Letters().size(), 3u);
  // Tickets and news are unread; old is covered by the mark that Init moved.
  EXPECT_EQ(inbox.GetUnreadMailCount(), 2);
  inbox.SetRead(inbox.Letters()[0]);
  inbox.SetRead(inbox.Letters()[2]);
  EXPECT_EQ(inbox.GetUnreadMailCount(), 1) << "an attachment waits";
  EXPECT_EQ(Preferences::GetText("ReadMailIds"), "tickets;old;news");

  SetTime("06.03.2021 12:00:00");
  EXPECT_FALSE(inbox.HasNewLetters());
  EXPECT_FALSE(inbox.HasEmailsWithAttachment());
  // Neither push adds a letter: the first has outlived its day, and the second repeats an id under
  // another type.
  push(tickets);
  push({.id = "tickets", .type = MailType::AdminResourcePack});
  EXPECT_EQ(inbox.Letters().size(), 2u);
}

TEST_F(MailTest, ListsAnAttachment) {
  schema::Attachment attachment{.itemIds = {"box", "coin#5"}};
  attachment.fund.Edit().values.Edit()[schema::TCashType::Coin] = 100;
  attachment.upgradeModelParts.Edit()["Slugward"] = 2;
  attachment.collectionCards.Edit()["card"] = 1;
  const auto mail = std::make_shared<Mail>(Mail{.attachment = attachment});
  // The wrapper lists coin#5 and the fund's 100 coins apart and includes the card. The rewards add
  // the coins up to 105 and leave the card out.
  EXPECT_EQ(MailWrapper(mail).CombineItemIds(),
            (ItemList{"box", "coin#5", "Slugward#2", "card#1", "Coin#100"}));
  EXPECT_EQ(GetRewardsFromMail(*mail), (ItemList{"box", "Slugward#2", "Coin#105"}));
}

TEST_F(MailTest, WritesBodiesFromTemplates) {
  StartOffline();
  // With two leagues, b at index 1 is the top one and a at index 0 is not.
  Config().leagues = Rows<schema::League>({{.id = "a", .leagueName = "Rookies"}, {.id = "b"}});
  Config().mailTemplates =
      Rows<schema::TMailMessageTemplate>({{.key = "DailyVehiclePack", .bodyKey = "{0} days {1"},
                                          {.key = "EndSeasonReward", .bodyKey = "You won League Name"},
                                          {.key = "Plain", .bodyKey = "Hello {0}"}});
  // The unclosed {1 has to survive, so the days go in by plain replacement and not through a
  // formatter. The template key "missing" falls through to the type's template. The last mail
  // finds no template and gets an empty body.
  for (const auto& [mail, body] : std::vector<std::pair<Mail, std::string>>{
           {{.templateKey = "DailyVehiclePack", .content = schema::Bytes{9, 0, 0, 1, 2}}, "258 days {1"},
           {{.templateKey = "DailyVehiclePack", .content = schema::Bytes{5}},
            GameplaySettings::MailSettings().weeklyResourcePackZeroDaysLeftText},
           {{.type = MailType::EndSeasonReward, .templateKey = "missing", .content = schema::Bytes{'a'}},
            "You won Rookies"},
           {{.type = MailType::EndSeasonReward, .content = schema::Bytes{'b'}},
            GameplaySettings::MailSettings().seasonEndMaxLeagueText},
           {{.templateKey = "Plain"}, "Hello {0}"},
           {{.templateKey = "Plain", .customText = schema::CustomText{.body = "Mine"}}, "Mine"},
           {{}, ""}})
    EXPECT_EQ(MailTexts::GetMailBody(mail), body);
}

}  // namespace

}  // namespace zr
