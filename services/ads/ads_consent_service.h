#pragma once

#include <functional>
#include <string_view>

#include "platform/core/notification.h"
#include "schema/enumerations/common.h"
#include "services/ads/ad_network.h"

namespace zr {

// Derives the privacy flags of the outside services from the profile: the player's choice, the age and the country. An
// adult in the US is asked at the first start, any other adult before the first video
// that uses data, and a child never.
class AdsConsentService {
 public:
  using Callback = std::function<void()>;  // may be empty

  // Raised around the system's window that asks about ad tracking, on platforms that have one. This one has none.
  static inline Notification<> onOpenSystemAdTrackConsentWindow, onCloseSystemAdTrackConsentWindow;

  static schema::TBoolWithNone GDPRConsent();
  static bool IsGDPRConsentDefined() { return GDPRConsent() != schema::TBoolWithNone::None; }
  static bool HasGDPRConsent() { return GDPRConsent() == schema::TBoolWithNone::True; }
  static bool IsAllConsentDefined() { return IsGDPRConsentDefined(); }
  static bool HasQuestion();  // for adults: in the US always, elsewhere only while ads use the player's data
  static bool IsCCPADoNotSell();
  static std::string_view USPrivacyString();
  static bool IsAgeRestrictedUserDefined();
  static bool IsAgeRestrictedUser();
  static bool IsAdTrackConsentDefined() { return true; }
  static bool HasAdTrackConsent() { return !IsAgeRestrictedUser(); }
  static bool IsAdTrackDenied() { return IsAgeRestrictedUser(); }
  static std::string_view AdTrackStatus() { return IsAdTrackDenied() ? "DENIED" : "AUTHORIZED"; }

  static void TrySetPrivacy(IAdNetwork& network);  // passes on the flags that are known
  static void TryRequestAllConsentOnAppStart(Ref<IAdNetwork> network, Callback onComplete);
  static void TryRequestGdprRelatedConsent(Ref<IAdNetwork> network, Callback onSuccess, Callback onFail);
  static void OpenGdprRelatedConsentPopup(Ref<IAdNetwork> network, Callback onSuccess, Callback onFail);

 private:
  static void TrySetGdprRelatedConsent(IAdNetwork& network);
};

}  // namespace zr
