/*
 * Opens the inbox on a chosen tab, keeps the badge on its button up to date and asks the server
 * for new letters. The updater and the badge do not know each other: one makes the mail service
 * update its letters, and the other repaints when that service raises an event.
 */
#include "ui/screens/inbox/inbox_popup.h"

#include <algorithm>

#include "foundation/objects/object_extensions.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "meta/mail/mail_service.h"
#include "meta/registry/services_manager.h"
#include "server/facade/network_service_manager.h"
#include "ui/framework/lists/toggles.h"

namespace zr {

template struct Registered<InboxPopup>;
template struct Registered<InboxButtonNotification>;
template struct Registered<MailUpdater>;

// The tab comes as a pointer to a member, because the popup that holds it is only found here. It
// is selected before Open, so the popup appears on the right page; without a popup the result is
// null.
Ref<InboxPopup> InboxPopup::ShowTab(Ref<UITab> InboxPopup::*tab) {
  const Ref<InboxPopup> popup = ScreenController::Instance().GetScreen<InboxPopup>();
  if (!popup) return {};
  popup->_tabs->SelectTab((*popup).*tab);
  return Open();
}

std::string InboxPopup::CurrentTabName() const {
  const Ref<UITab> current = _tabs ? _tabs->Current() : nullptr;
  if (!current) return {};
  return current == _tabNews ? "news" : current == _tabMail ? "inbox" : current->Name();
}

void InboxPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("tabs", &InboxPopup::_tabs);
  table.Field("tabNews", &InboxPopup::_tabNews).Field("tabMail", &InboxPopup::_tabMail);
}

void InboxButtonNotification::OnEnabled() {
  const Ref<MailService> mail = ServicesManager::GetMailService();
  if (!mail) return;
  // The three subscriptions hang on this object, so dropping it in OnDisabled ends them together
  // and enabling again starts with a fresh one.
  _subscriptions = std::make_unique<Living>();
  // Takes any arguments, so one handler fits events with different signatures.
  const auto repaint = [this](const auto&...) { Repaint(); };
  mail->onNewLetters.Add(_subscriptions.get(), repaint);
  mail->onReadMark.Add(_subscriptions.get(), repaint);
  mail->onNoNewLetters.Add(_subscriptions.get(), repaint);
  Repaint();
}

void InboxButtonNotification::OnDisabled() { _subscriptions = nullptr; }

void InboxButtonNotification::Repaint() {
  // The service is used without a check, as Repaint runs only after OnEnabled has found it or from
  // its own events.
  SetActiveSafe(_notification, ServicesManager::GetMailService()->HasNewLetters());
}

void InboxButtonNotification::Describe(FieldTable& table) {
  table.Field("notification", &InboxButtonNotification::_notification);
}

// Without a connection the requests would only pile up; the next login loads all mail anyway.
Routine MailUpdater::Poll() {
  constexpr float shortestPause = 1;  // seconds
  for (;;) {
    if (const Ref<MailService> mail = ServicesManager::GetMailService();
        mail && NetworkServiceManager::Instance()->IsAuth())
      mail->UpdateLetters();
    // The setting is read on each round, so a new value counts from the next pause on. The lower
    // bound keeps a zero from polling on each frame: 0 gives 1 second, 30 stays 30.
    co_await Seconds(std::max(shortestPause, GameplaySettings::MailSettings().updateMailTimeout));
  }
}

}  // namespace zr
