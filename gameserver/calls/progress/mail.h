#pragma once

#include "gameserver/core/player.h"
#include "gameserver/store/mailbox.h"
#include "schema/types/settings.h"

namespace zr {

inline Mailbox MailboxOf(Player& player) { return {player.call.database, player.id, player.timestamp}; }

struct Letter {
  schema::MailType type;
  Items items;                         // given when it is read
  Items alreadyGiven;                  // only shown, in front of the others
  std::string templateKey;             // empty for the template that is named after the type
  std::string content;                 // for the template's text, such as the id of a season
  std::shared_ptr<schema::Link> link;  // may be null
};
// Stores the mail, tells the player of it, and gives its id.
std::string SendMail(Player& player, const Letter& letter);
// Removes the player's oldest mail, and gives what nobody has taken out of it.
void ClearOldMail(Player& player);

}  // namespace zr
