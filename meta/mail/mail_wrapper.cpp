/*
 * Turns a mail record into what an inbox needs. MailWrapper fixes the end of life and a flat item
 * list in its constructor, so later changes to the configuration or the attachment don't reach
 * them, while its queries look at the record's state and the clock anew. GetRewardsFromMail and
 * GetChampionshipResult read a record directly, without a wrapper.
 */
#include "meta/mail/mail_wrapper.h"

#include <algorithm>

#include "foundation/text/reward_strings.h"
#include "foundation/text/text.h"
#include "meta/mail/mail_service.h"
#include "meta/registry/services_manager.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/mail.h"
#include "schema/records.h"
#include "schema/types/economy.h"
#include "schema/types/leagues.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

namespace {

// The lifetime comes from the template that is named after the mail's type, whichever one gives its texts.
DateTime FindMailEndOfLife(const schema::Mail& mail) {
  if (mail.expiresAt != 0) return FromUnixTimeStampSeconds(mail.expiresAt);
  // Case is ignored, so the key dailytickets serves DailyTickets. The first match decides: 1440
  // minutes end the mail a day after createdAt, zero minutes never.
  for (const auto& kind : RemotePrefabsManager::Prefabs().mailTemplates)
    if (ToLower(kind->key) == ToLower(ToText(mail.type)))
      return kind->lifeTimeMin != 0
                 ? FromUnixTimeStampSeconds(mail.createdAt) + std::chrono::minutes(*kind->lifeTimeMin)
                 : DateTime::max();
  return DateTime::max();
}

void AppendCounts(ItemList& items, const schema::Map<std::string, int32_t>& counts) {
  for (const auto& [id, count] : counts) items.push_back(ComposeIdCountString(id, count));
}

void AppendFund(ItemList& items, const schema::Map<schema::TCashType, int64_t>& fund) {
  for (const auto& [type, amount] : fund)
    items.push_back(ComposeIdCountString(ToText(type), CapAmount(amount)));
}

}  // namespace

// The parameter is moved from first, so the other two initialisers read _mail. They depend on
// _mail being declared before them, and on a mail that isn't null.
MailWrapper::MailWrapper(std::shared_ptr<schema::Mail> mail)
    : _mail(std::move(mail)),
      _endLifeDate(FindMailEndOfLife(*_mail)),
      _combineItemIds(*_mail->attachment->itemIds) {
  const schema::Attachment& attachment = *_mail->attachment;
  AppendCounts(_combineItemIds, attachment.upgradeModelParts);
  AppendCounts(_combineItemIds, attachment.upgradeClassParts);
  AppendCounts(_combineItemIds, attachment.collectionCards);
  AppendFund(_combineItemIds, attachment.fund->values);
}

// The read marks matter while the record still says New; without a mail service the state alone
// decides.
bool MailWrapper::WasShowed() const {
  const Ref<MailService> inbox = ServicesManager::GetMailService();
  return _mail->state != schema::TMailState::New || (inbox && inbox->ReadLetterIds().contains(Id()));
}

TimeSpan MailWrapper::TimeLeft() const { return std::max(_endLifeDate - UnbiasedTime::Now(), TimeSpan(0)); }

// Comparing with zero is enough because TimeLeft clamps a date in the past to zero.
bool MailWrapper::IsExpired() const {
  return TimeLeft() == TimeSpan(0) || _mail->state == schema::TMailState::Expired;
}

bool MailWrapper::AttachmentIsTaken() const {
  return _mail->state == schema::TMailState::AttachmentApplied || _mail->state == schema::TMailState::Read ||
         _combineItemIds.empty();
}

ItemList GetRewardsFromMail(const schema::Mail& mail) {
  ItemList items;
  // A copy, so that adding the currency items leaves the mail's own fund as it was. With 100 coins
  // in the fund, coin#5 makes 105, and a currency the fund lacks starts from zero.
  schema::Map<schema::TCashType, int64_t> fund = mail.attachment->fund->values;
  for (const std::string& item : mail.attachment->itemIds) {
    if (const std::optional<CashAmount> cash = Currencies::ParseItem(item, false))
      fund[cash->type] += cash->amount;
    else
      items.push_back(item);
  }
  AppendCounts(items, mail.attachment->upgradeModelParts);
  AppendFund(items, fund);
  return items;
}

std::optional<schema::ChampionshipRewardInfo> GetChampionshipResult(const schema::Mail& mail) {
  if (mail.type != schema::MailType::EventChampReward || mail.content.empty()) return std::nullopt;
  // Content that can't be decoded counts as no result instead of reaching the caller as an
  // exception.
  try {
    return schema::Decode<schema::ChampionshipRewardInfo>(
        std::string(mail.content.begin(), mail.content.end()));
  } catch (const std::exception&) {
    return std::nullopt;
  }
}

}  // namespace zr
