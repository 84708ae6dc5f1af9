/*
 * Keeps the list of inbox letters and the ids of those the player has opened. Init must run first:
 * it reads the stored ids and subscribes to profile updates, pushes and logins. Full loads, polls
 * and pushes all pass through AddNewLetters, where ProcessReceivedNewLetter decides on each mail
 * and the listeners are then told once for the whole batch. A claim changes the letter in place,
 * so the list needs no reload.
 */
#include "meta/mail/mail_service.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/text/text.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/content/storage.h"
#include "platform/core/log.h"
#include "schema/enumerations/mail.h"
#include "schema/types/mail_calls.h"
#include "server/calls/social_calls.h"
#include "server/facade/behind_wait_popup.h"
#include "server/profile/profile.h"
#include "services/events/menus/menu_events.h"

namespace zr {

using schema::MailType;

namespace {

// One text holds the ids, joined by semicolons.
constexpr std::string_view readMailPreference = "ReadMailIds";

// Serves both as the request of a poll and as the filter for whatever arrives, so a type that is
// absent here is dropped even when a full load brings it.
const std::vector<MailType> inboxMailTypes = {MailType::AdminResourcePack,
                                              MailType::EndSeasonReward,
                                              MailType::TrophyRoadReward,
                                              MailType::EventChampReward,
                                              MailType::UnhandledItems,
                                              MailType::WeeklyResourcePack,
                                              MailType::DailyTickets,
                                              MailType::OfferDailyReward,
                                              MailType::UnclaimedSeasonPassRewards,
                                              MailType::WeeklyChallengeRewards,
                                              MailType::NewUserTasksUnclaimedRewards,
                                              MailType::SubscriptionDailyReward,
                                              MailType::CampaignProgressRewards,
                                              MailType::TapjoyRewards};

bool IsLoggedInForMail() {
  const Ref<NetworkServiceManager> network = NetworkServiceManager::Instance();
  return network && network->IsAuth();
}

}  // namespace

void MailService::Init() {
  if (std::exchange(_inited, true)) return;
  Profile::onProfileUpdate.Add(this, &MailService::OnProfileUpdate);
  LoadReadLetterIds();
  // The mail is copied because the letter made from it outlives the notification.
  NetworkServiceManager::onNewMail.Add(
      this, [this](schema::Mail& mail) { AddNewLetters({std::make_shared<schema::Mail>(mail)}); });
  // Forgetting the profile makes the next update load the mail again, even for the same player.
  NetworkServiceManager::Instance()->onAuthenticatedSuccess.Add(this, [this] { _lastProfileId.reset(); });
}

// --- getting mail ---

void MailService::OnProfileUpdate() {
  const schema::Bytes& profileId = Profile::Instance()->profile.id;
  // The login is tested first, so an update that comes before it leaves the remembered id alone.
  // An unset id differs from any profile, which starts the first load.
  if (IsLoggedInForMail() && std::exchange(_lastProfileId, profileId) != profileId) LoadAllMail();
}

void MailService::LoadAllMail() {
  constexpr int mostLetters = 500, mostDaysBack = 500;
  constexpr float secondsUntilRetry = 5;
  // A load from another cause replaces the waiting retry, or the mail would be fetched twice.
  _loadAgain.Stop();
  server::GetAllMail({.maxCount = mostLetters, .daysAgo = mostDaysBack})
      .OnResult(this,
                [this](const schema::TGetMailResponse& reply) {
                  // Cleared only once the reply is here, so the old letters stay visible during a
                  // load and after a failed one. Afterwards the listeners get the whole inbox as
                  // new.
                  _letters.clear();
                  _outdatedLetterIds.clear();
                  AddNewLetters(reply.mails);
                })
      .OnError(this, [this] {
        // Without a connection the next login loads it.
        _loadAgain = CoroutineStarter::InvokeAfterDelay(this, secondsUntilRetry, [this] {
          // LoadAllMail stops whatever this member holds, which would be the very routine that is
          // running now.
          _loadAgain = {};
          if (IsLoggedInForMail()) LoadAllMail();
        });
      });
}

// Letters already in the list are kept as they are, so a state that changed on the server shows up
// only after a full load.
void MailService::UpdateLetters() {
  server::GetUnreadMailByTypes({.types = inboxMailTypes})
      .OnResult(this, [this](const schema::TUnreadMailResponse& reply) { AddNewLetters(reply.mails); });
}

void MailService::AddNewLetters(const std::vector<std::shared_ptr<schema::Mail>>& mails) {
  std::vector<Letter> accepted;
  for (const auto& mail : mails)
    if (Letter letter = ProcessReceivedNewLetter(mail)) accepted.push_back(letter);
  if (accepted.empty())
    onNoNewLetters.SafetyInvoke();
  else
    onNewLetters.SafetyInvoke(accepted);
}

Letter MailService::ProcessReceivedNewLetter(const std::shared_ptr<schema::Mail>& mail) {
  if (!Contains(inboxMailTypes, *mail->type) || _outdatedLetterIds.contains(mail->id)) return nullptr;
  const Letter letter = std::make_shared<MailWrapper>(mail);
  const auto known = std::ranges::find(_letters, letter->Id(), &MailWrapper::Id);
  // An expired mail also removes the copy that was accepted earlier. Remembering its id spares the
  // next polls the same work, and its read mark has no more use.
  if (letter->IsExpired()) {
    if (known != _letters.end()) _letters.erase(known);
    _outdatedLetterIds.insert(letter->Id());
    _readLetterIds.erase(letter->Id());
    return nullptr;
  }
  return known == _letters.end() ? _letters.emplace_back(letter) : nullptr;
}

// --- what waits for the player ---

bool MailService::IsLetterNewAndUnread(const Letter& letter) const {
  // The server's state and this device's marks must both say that it is unopened.
  return letter->Mail().state == schema::TMailState::New && !_readLetterIds.contains(letter->Id());
}

int MailService::GetUnreadMailCount() const {
  return int(std::ranges::count_if(_letters, [&](const Letter& letter) {
    // A letter stays in the count after it was opened as long as its attachment waits. Expiry is
    // asked again here because a letter can run out while it sits in the list.
    return (!letter->AttachmentIsTaken() || IsLetterNewAndUnread(letter)) && !letter->IsExpired();
  }));
}

bool MailService::HasEmailsWithAttachment() const {
  return std::ranges::any_of(
      _letters, [](const Letter& letter) { return !letter->AttachmentIsTaken() && !letter->IsExpired(); });
}

// --- reading and claiming ---

void MailService::SetRead(const Letter& letter) {
  // The insertion fails for a letter that was opened before, so saving, notification and analytics
  // happen once.
  if (!_readLetterIds.insert(letter->Id()).second) return;
  SaveReadLetterIds();
  onReadMark.SafetyInvoke(letter);
  if (letter->CombineItemIds().empty())
    AnalyticEventInbox::OnReadMailZeroRewards(letter->Mail(), letter->CombineItemIds());
}

// The callbacks hold the letter itself, so a full load that clears the list in the meantime does
// no harm to them.
void MailService::AttachmentApply(const Letter& letter, schema::CarModel carModel,
                                  std::function<void(const schema::TMarkMailReadResponse&)> onResult,
                                  std::function<void()> onFail) {
  BehindWaitPopup(server::MarkMailAsRead(letter->Id(), carModel))
      .OnResult(this,
                [this, letter, onResult](const schema::TMarkMailReadResponse& reply) {
                  if (!reply.ok) {
                    LogError("MarkMailAsRead Error!");
                    // Sends a refusal down the same path as a failed call, so that `onFail` runs
                    // and the letter stays claimable.
                    throw ReplyRefused();
                  }
                  // The state and the profile are brought up to date before anyone is told, so
                  // `onResult` and the listeners that count letters already see the claim.
                  letter->Mail().state = schema::TMailState::AttachmentApplied;
                  server::UseServerHalfIfSet::Handle(reply);
                  if (onResult) onResult(reply);
                  onNewLetters.SafetyInvoke({});
                  AnalyticEventInbox::OnReadMailWithRewards(letter->Mail(), letter->CombineItemIds());
                  onAttachmentClaim.SafetyInvoke(letter);
                })
      .OnError(this, [onFail] {
        if (onFail) onFail();
      });
}

void MailService::LoadReadLetterIds() {
  const std::string stored = Preferences::GetText(readMailPreference);
  for (std::string_view id : Split(stored, ";"))
    if (!id.empty()) _readLetterIds.emplace(id);

  // Earlier versions kept one id in each of these keys. They move at once, because the next letter may only be opened
  // after a restart.
  constexpr int oldKeysCount = 500;
  bool hasOldKeys = false;
  for (int i = 1; i <= oldKeysCount; i++) {
    const std::string key = Format("MailRead_{0}", i);
    // Gaps are skipped rather than taken as the end, since the numbers need not be continuous.
    if (!Preferences::Has(key)) continue;
    _readLetterIds.insert(Preferences::GetText(key));
    Preferences::Remove(key);
    hasOldKeys = true;
  }
  // This can't go through SaveReadLetterIds, which keeps the ids of letters in the list: during
  // Init the list is still empty and every mark would be lost.
  if (hasOldKeys)
    Preferences::Set(readMailPreference,
                     Join(std::vector<std::string>(_readLetterIds.begin(), _readLetterIds.end()), ";"));
}

void MailService::SaveReadLetterIds() const {
  std::vector<std::string> ids;
  // Drops the ids of letters that have left the inbox, which keeps the stored text from growing
  // without end. With a, b and c read and only b and c in the list, "b;c" is stored. It must
  // therefore not run before the letters are loaded.
  for (const Letter& letter : _letters)
    if (_readLetterIds.contains(letter->Id())) ids.push_back(letter->Id());
  Preferences::Set(readMailPreference, Join(ids, ";"));
  Preferences::Save();
}

}  // namespace zr
