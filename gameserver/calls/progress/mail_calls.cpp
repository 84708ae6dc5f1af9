/*
 * Makes, lists, grants and clears the letters of a player's inbox. A letter is stored in two
 * halves: `mail`, which the game shows, and `grants`, which is what reading it gives. Two of the
 * list calls first make the letters that have fallen due, and then look into the mailbox. SendMail
 * also clears what is overdue, so sending one letter can grant the contents of older ones on the
 * spot, and a caller's state must be ready for that before it sends.
 */
#include "schema/types/mail_calls.h"
#include "gameserver/calls/progress/mail.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/boxes.h"
#include "gameserver/goods/wallet.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/tasks.h"

// The inbox. A mail's attachment is granted when it is marked as read, and only then.

namespace zr {
namespace {

using schema::TRpcMethod;

constexpr int mostMailsAtOnce = 500;
constexpr int defaultMailDays = 30;  // the lifetime of mail whose template names none

// Items may leave the configuration before their letter is read. The game can't show them, nor the server give them.
Items StillKnown(const Player& player, Items items) {
  // `grants` is stored unfiltered and passes through here only when it is given, so the
  // configuration of that moment decides.
  std::erase_if(items, [&](const std::string& text) { return !player.catalogue.FindItem(text); });
  return items;
}

Rows<schema::Mail> WithKnownItems(const Player& player, Rows<schema::Mail> mails) {
  for (const auto& mail : mails)
    mail->attachment.Edit().itemIds = StillKnown(player, *mail->attachment->itemIds);
  return mails;
}

// Every day has a mail with tickets from its template's time of day on. It is made when the inbox next looks.
void MailDailyTickets(Player& player) {
  constexpr auto type = schema::MailType::DailyTickets;
  auto text = FindRecord(player.prefabs.mailTemplates, &schema::TMailMessageTemplate::key, ToText(type));
  if (!text) return;
  // Today's date with the template's time of day. If that is noon, a player who registered at
  // 13:00 gets the first tickets tomorrow, and one who last got them yesterday at 15:00 gets the
  // next from noon today. Days without a look at the inbox are not made up for: three of them
  // still bring one letter.
  int32_t due = ToUnixTimestamp(ParseDateTime(ToDateText(player.now) + " " + *text->creationTime).value());
  if (player.timestamp < due ||
      std::max(*player.Server().dailyTickets->lastPickedUp, *player.Server().registered) >= due)
    return;
  player.Server().dailyTickets.Edit().lastPickedUp = player.timestamp;
  SendMail(player, {type, text->itemIds});
}

void MailLevelLetters(Player& player) {
  for (const auto& letter : player.rules.levelLetters) {
    auto text =
        FindRecord(player.prefabs.mailTemplates, &schema::TMailMessageTemplate::key, letter->templateKey);
    // TakeOnce stands last because it uses the letter up. Asked earlier, it would spend a letter
    // whose level is not reached or whose template is missing. Its key is the template's, so two
    // letters with one template count as the same.
    if (!text || player.Server().level < letter->level || !player.TakeOnce("letter_" + *text->key)) continue;
    schema::Link link{.linkPrefabId = letter->linkId, .paramPrefabId = letter->linkParam};
    SendMail(player, {.type = schema::MailType::AdminResourcePack,
                      .items = text->itemIds,
                      .templateKey = text->key,
                      .link = letter->linkId.empty() ? nullptr : std::make_shared<schema::Link>(link)});
  }
}

void GetMail(Player& player, const schema::TGetMailRequest& request, schema::TGetMailResponse& reply) {
  MailDailyTickets(player);
  MailLevelLetters(player);
  // Computed in 64 bits, because 30000 days are already 2,592,000,000 seconds, more than an
  // int32_t holds.
  int64_t oldest = player.timestamp - int64_t(request.daysAgo) * secondsPerDay;
  // The age limit is applied after the count, so the reply may hold fewer than `maxCount`. A
  // negative count gives an empty list.
  reply.mails =
      WithKnownItems(player, MailboxOf(player).Latest(std::clamp(*request.maxCount, 0, mostMailsAtOnce)));
  std::erase_if(reply.mails.Edit(), [&](const auto& mail) { return mail->createdAt < oldest; });
}

void GetUnreadMail(Player& player, const schema::TUnreadMailRequest& request,
                   schema::TUnreadMailResponse& reply) {
  // Makes no due letters first, unlike the other two lists.
  reply.mails = WithKnownItems(player, MailboxOf(player).Unread({request.type}));
}

void GetUnreadMailByTypes(Player& player, const schema::TUnreadMailByTypesRequest& request,
                          schema::TUnreadMailResponse& reply) {
  MailDailyTickets(player);
  MailLevelLetters(player);
  reply.mails = WithKnownItems(player, MailboxOf(player).Unread(request.types));
}

bool MarkMailRead(Player& player, const schema::TMarkMailReadRequest& request,
                  schema::TMarkMailReadResponse& reply) {
  // Gives from `grants` and not from the attachment, which may also show items that the player
  // already has. Without a stored letter nothing is granted and the answer is false.
  std::optional<schema::StoredMail> stored = MailboxOf(player).Read(request.mailId);
  reply.attachmentReceived =
      Grant(player, stored ? StillKnown(player, *stored->grants) : Items(), request.carForUVP).Received();
  return stored.has_value();
}

[[maybe_unused]] const bool mailCalls[] = {
    Answer<TRpcMethod::get_mail, GetMail>(),
    Answer<TRpcMethod::get_unread_mail, GetUnreadMail>(),
    Answer<TRpcMethod::get_unread_mail_by_types, GetUnreadMailByTypes>(),
    Answer<TRpcMethod::mark_mail_read, MarkMailRead>(),
};

}  // namespace

std::string SendMail(Player& player, const Letter& letter) {
  std::string key = letter.templateKey.empty() ? ToText(letter.type) : letter.templateKey;
  auto text = FindRecord(player.prefabs.mailTemplates, &schema::TMailMessageTemplate::key, key);
  // The template counts in minutes: 1440 make 86400 seconds. Zero counts as naming none.
  int32_t lifetime = text && text->lifeTimeMin > 0 ? text->lifeTimeMin * 60 : defaultMailDays * secondsPerDay;
  Items shown = letter.alreadyGiven;
  shown.insert(shown.end(), letter.items.begin(), letter.items.end());

  schema::StoredMail stored{
      .mail = schema::Mail{.type = letter.type,
                           .attachment = schema::Attachment{.itemIds = StillKnown(player, shown)},
                           .templateKey = key,
                           .content = ToBytes(letter.content),
                           .createdAt = player.timestamp,
                           .expiresAt = player.timestamp + lifetime},
      .grants = letter.items};
  if (letter.link) stored.mail.Edit().link = letter.link;
  // The letter has no id until here, so the push and the returned id must come after this.
  MailboxOf(player).Add(stored);
  player.Push(schema::TEventType::mail_new, *stored.mail);
  ClearOldMail(player);
  return stored.mail->id;
}

// Boxes are given opened, since there may be no slots for them.
void ClearOldMail(Player& player) {
  for (const schema::StoredMail& stored : MailboxOf(player).RemoveOverdue())
    for (const std::string& text : StillKnown(player, *stored.grants)) {
      // Other items are granted with their whole count at once, but a text for three boxes is
      // rolled and granted three times.
      const Item item = player.catalogue.ItemOf(text);
      if (item.type != DropType::Lootbox) Grant(player, {text});
      for (int64_t i = 0; item.type == DropType::Lootbox && i < item.count; i++)
        Grant(player, ItemsOf(RollBox(player, item.id)));
    }
}

}  // namespace zr
