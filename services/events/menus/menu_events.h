#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/time/unbiased_time.h"
#include "schema/enumerations/common.h"
#include "services/analytics/base_analytic_event.h"

// The small events that report what the player does in the menus.

namespace zr::schema {
struct Mail;
}

namespace zr {

// Sends "element_interaction" for a tap on a control, with the time since the player entered the screen.
class AnalyticEventElementInteraction : public BaseAnalyticEvent<AnalyticEventElementInteraction> {
 public:
  static void Log(std::string_view elementName);  // on the top screen
  static void Log(std::string_view screenName, std::string_view elementName);

  // The navigation event starts this clock with every change of the screen.
  static void RestartScreenTime();
  static double SecondsOnScreen();
};

// Sends "inbox" for a mail that was read. `items` are the mail's combined reward item strings.
class AnalyticEventInbox : public BaseAnalyticEvent<AnalyticEventInbox> {
 public:
  static void OnReadMailZeroRewards(const schema::Mail& mail, const std::vector<std::string>& items);
  static void OnReadMailWithRewards(const schema::Mail& mail, const std::vector<std::string>& items);

 private:
  static void Send(const schema::Mail& mail, const std::vector<std::string>& items);
};

// Sends "social" for every sign-in to and sign-out from a social network.
class AnalyticEventSocial : public BaseAnalyticEvent<AnalyticEventSocial> {
 public:
  void OnCreated() override;
};

// Sends "rate_us" when the player has answered the window that asks for a rating.
class AnalyticEventRate : public BaseAnalyticEvent<AnalyticEventRate> {
 public:
  enum class ShowReason { None, Unpack, Offer, Race };
  enum class ShowResult { None, Rate, NotNow, Cancel };

  static void CompleteBefore(ShowReason reason);
  static void Complete(ShowReason reason, ShowResult result);
};

// Sends "notifications" for a notification that was delivered while the game ran, or that the player opened.
class AnalyticEventNotifications : public BaseAnalyticEvent<AnalyticEventNotifications> {
 public:
  enum class NotificationType { Push, Retention, Offer, Base };

  static void Notification(NotificationType type, int id, bool accepted, std::string_view name);
};

// Sends "ccpa_setting" with the player's choice in the popup that asks for the consent to tailored ads.
class AnalyticEventCCPA : public BaseAnalyticEvent<AnalyticEventCCPA> {
 public:
  static void OnBeforeSelectGdpr();
  static void OnSelectGdprConsent(schema::TBoolWithNone consent);
};

// Sends "progression_reset" with all that the player is about to lose.
class AnalyticEventProgressionReset : public BaseAnalyticEvent<AnalyticEventProgressionReset> {
 public:
  // SettingsWarningPopup raises this when the player confirms the erase of the account, before it asks the server.
  static inline zr::Notification<> onProgressReset;

  void OnCreated() override;
};

// Reports that the offer wall has opened, and that a mail with its rewards was claimed.
class AnalyticEventOfferWall : public BaseAnalyticEvent<AnalyticEventOfferWall> {
 public:
  static void OfferWallOpen();
  static void OnAttachmentClaim(const schema::Mail& mail);
};

}  // namespace zr
