#pragma once

#include <memory>
#include <optional>
#include <string>

#include "foundation/time/unbiased_time.h"
#include "schema/types/mail.h"
#include "server/rules/currencies.h"

namespace zr::schema {
struct ChampionshipRewardInfo;
}

namespace zr {

// One letter as the inbox sees it. Its end of life and its items are worked out once; the rest follows the record's
// state, the read marks and the server's clock.
class MailWrapper {
 public:
  explicit MailWrapper(std::shared_ptr<schema::Mail> mail);

  schema::Mail& Mail() const { return *_mail; }
  const std::string& Id() const { return _mail->id; }
  bool WasShowed() const;

  DateTime EndLifeDate() const { return _endLifeDate; }  // DateTime::max() for one that never expires
  TimeSpan TimeLeft() const;                             // never negative
  bool IsExpired() const;

  const ItemList& CombineItemIds() const { return _combineItemIds; }  // the whole attachment
  bool AttachmentIsTaken() const;                                     // also true for an empty one

 private:
  std::shared_ptr<schema::Mail> _mail;
  DateTime _endLifeDate;
  ItemList _combineItemIds;
};

using Letter = std::shared_ptr<MailWrapper>;

// The rewards that are shown for a mail: its items, its car parts, then each currency added up. Class parts and
// collection cards are not shown.
ItemList GetRewardsFromMail(const schema::Mail& mail);

// What a championship's reward mail tells of its result; none for other mail.
std::optional<schema::ChampionshipRewardInfo> GetChampionshipResult(const schema::Mail& mail);

}  // namespace zr
