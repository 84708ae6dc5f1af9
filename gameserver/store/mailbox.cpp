/*
 * Works on one account's rows, as of the timestamp given at construction. Columns hold the id,
 * read state and expiry that the queries need, and MailOfRow lays the first two over the decoded
 * body. Mail is gone from the moment in `expires` on: RemoveOverdue deletes with <=, the reading
 * queries select with >.
 */
#include "gameserver/store/mailbox.h"

#include <set>

#include "platform/core/format.h"
#include "schema/enumerations/mail.h"
#include "schema/records.h"

namespace zr {
namespace {

// Of a row with the columns id, unread and body.
schema::StoredMail MailOfRow(const Database::Rows& row) {
  // Add encodes the body before the row has an id, and Read changes the column alone, so both
  // fields come from the row.
  auto stored = schema::Decode<schema::StoredMail>(row.Bytes(2));
  stored.mail.Edit().id = std::to_string(row.Integer(0));
  stored.mail.Edit().state = row.Integer(1) ? schema::TMailState::New : schema::TMailState::AttachmentApplied;
  return stored;
}

}  // namespace

void Mailbox::Add(schema::StoredMail& stored) {
  auto rows = _database.Run(
      "INSERT INTO mail (account, type, unread, expires, body) VALUES (?, ?, 1, ?, ?) RETURNING id, unread, body",
      _account, int64_t(*stored.mail->type), *stored.mail->expiresAt, schema::Encode(stored));
  stored = MailOfRow(rows);
  // Ends the statement here, where Next throws on an error; the destructor of Rows ignores one.
  rows.Next();
}

std::vector<schema::StoredMail> Mailbox::RemoveOverdue() {
  std::vector<schema::StoredMail> unread;
  // The subquery finds the 501st newest id, read and expired mail included. With ids 1 to 503 that
  // is 3, so 1 to 3 go; with 500 or fewer mails it is NULL, and only expired ones go.
  auto rows = _database.Run(R"(DELETE FROM mail WHERE account = ?1 AND (expires <= ?2 OR id <=
                                 (SELECT id FROM mail WHERE account = ?1 ORDER BY id DESC LIMIT 1 OFFSET ?3))
                               RETURNING id, unread, body)",
                            _account, _timestamp, capacity);
  for (; rows; rows.Next())
    if (rows.Integer(1)) unread.push_back(MailOfRow(rows));
  return unread;
}

Mailbox::Mails Mailbox::Unread(const std::vector<schema::MailType>& types) {
  Mails mails;
  const std::set wanted(types.begin(), types.end());  // a request may name any number of them
  auto rows = _database.Run(
      "SELECT id, unread, body, type FROM mail WHERE account = ? AND unread = 1 AND expires > ? ORDER BY id",
      _account, _timestamp);
  for (; rows; rows.Next())
    if (wanted.contains(schema::MailType(rows.Integer(3)))) mails.push_back(MailOfRow(rows).mail);
  return mails;
}

Mailbox::Mails Mailbox::Latest(int count) {
  Mails mails;
  auto rows = _database.Run(
      "SELECT id, unread, body FROM mail WHERE account = ? AND expires > ? ORDER BY id DESC LIMIT ?",
      _account, _timestamp, count);
  for (; rows; rows.Next()) mails.push_back(MailOfRow(rows).mail);
  return mails;
}

// An id that is no number becomes 0, which AUTOINCREMENT never assigns. Requiring unread = 1 makes
// a second Read of the same mail return none.
std::optional<schema::StoredMail> Mailbox::Read(const std::string& id) {
  auto rows = _database.Run(
      "UPDATE mail SET unread = 0 WHERE id = ? AND account = ? AND unread = 1 AND expires > ? "
      "RETURNING id, unread, body",
      ParseInteger(id).value_or(0), _account, _timestamp);
  if (!rows) return std::nullopt;
  schema::StoredMail stored = MailOfRow(rows);
  rows.Next();
  return stored;
}

}  // namespace zr
