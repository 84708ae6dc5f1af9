#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "meta/mail/mail_texts.h"
#include "meta/mail/mail_wrapper.h"
#include "platform/core/notification.h"
#include "platform/scene/routine.h"
#include "schema/enumerations/common.h"

namespace zr::schema {
struct TMarkMailReadResponse;
}

namespace zr {

// The player's inbox. It loads all mail after every login, adds what polls and pushes bring, drops letters that are
// found expired, and claims attachments. Which letters the player has opened is remembered on this device. Race rewards
// and login rewards come as mail too, but not into the inbox. ServicesManager owns it.
class MailService : public Living, public MailTexts {
 public:
  Notification<const std::vector<Letter>&> onNewLetters;  // also, with none, after an attachment was claimed
  Notification<> onNoNewLetters;                          // a load, poll or push has brought nothing new
  Notification<const Letter&> onReadMark, onAttachmentClaim;

  void Init();
  void UpdateLetters();  // asks for unread mail

  const std::vector<Letter>& Letters() const { return _letters; }  // in the order of their arrival
  const std::set<std::string>& ReadLetterIds() const { return _readLetterIds; }
  bool IsLetterNewAndUnread(const Letter& letter) const;
  int GetUnreadMailCount() const;  // unopened or with something to claim, and not expired
  bool HasNewLetters() const { return GetUnreadMailCount() > 0; }
  bool HasEmailsWithAttachment() const;  // to claim

  void SetRead(const Letter& letter);
  // Parts that fit every car go to the model. The profile has the rewards when `onResult` runs; a refusal or a failure runs
  // `onFail` instead. Both may be empty.
  void AttachmentApply(const Letter& letter, schema::CarModel carModel,
                       std::function<void(const schema::TMarkMailReadResponse&)> onResult,
                       std::function<void()> onFail = {});

 private:
  void OnProfileUpdate();
  void LoadAllMail();
  void AddNewLetters(const std::vector<std::shared_ptr<schema::Mail>>& mails);
  Letter ProcessReceivedNewLetter(const std::shared_ptr<schema::Mail>& mail);  // null unless it is accepted
  void LoadReadLetterIds();
  void SaveReadLetterIds() const;

  std::vector<Letter> _letters;
  std::set<std::string> _outdatedLetterIds;  // not accepted again until the next full load
  std::set<std::string> _readLetterIds;
  std::optional<schema::Bytes> _lastProfileId;  // whose mail was loaded since the last login
  Routine _loadAgain;
  bool _inited = false;
};

}  // namespace zr
