/*
 * Turns the time a friend was last seen into a coloured text and an online flag, and keeps the
 * friend list fresh. Setup measures the age and picks the wording, then ends in SetOnline or
 * SetOffline, which set label and flag together so that they cannot disagree. The flag holds until
 * the next Setup, and the friend rows read it for their colour and menu.
 */
#include "ui/screens/social/community/friend_status.h"

#include "foundation/localization/localization.h"
#include "foundation/time/unbiased_time.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/screens/social/friends/friend_list.h"

namespace zr {

void CommunityScreenFriendStatus::Describe(FieldTable& table) {
  table.Field("label", &CommunityScreenFriendStatus::label);
  table.Field("onlineText", &CommunityScreenFriendStatus::onlineText);
  table.Field("offlineText", &CommunityScreenFriendStatus::offlineText);
  table.Field("inTeamText", &CommunityScreenFriendStatus::inTeamText);
  table.Field("minText", &CommunityScreenFriendStatus::minText);
  table.Field("hourText", &CommunityScreenFriendStatus::hourText);
  table.Field("hoursText", &CommunityScreenFriendStatus::hoursText);
  table.Field("dayText", &CommunityScreenFriendStatus::dayText);
  table.Field("daysText", &CommunityScreenFriendStatus::daysText);
  table.Field("longTimeText", &CommunityScreenFriendStatus::longTimeText);
}
template struct Registered<CommunityScreenFriendStatus>;

void CommunityScreenFriendStatus::Setup(int64_t lastSeenUnixSeconds, bool inTeam) {
  constexpr int longTimeDays = 90;
  const TimeSpan age = UnbiasedTime::Now() - FromUnixTimeStampSeconds(lastSeenUnixSeconds);
  // Everything is rounded down: 59 seconds give 0 minutes and count as online, 90 minutes give 1
  // hour, and 47 hours give 1 day. A time slightly in the future gives negative minutes and so
  // counts as online too.
  const int64_t minutes = std::chrono::floor<std::chrono::minutes>(age).count(), hours = minutes / 60,
                days = hours / 24;
  if (minutes < 1)
    SetOnline(inTeam);
  else if (hours < 1)
    SetOffline(Format(Localize(minText), minutes));
  else if (days < 1)
    SetOffline(Format(Localize(hours == 1 ? hourText : hoursText), hours));
  else if (days < longTimeDays)
    SetOffline(Format(Localize(days == 1 ? dayText : daysText), days));
  else
    SetOffline(Localize(longTimeText));
}

void CommunityScreenFriendStatus::SetOnline(bool inTeam) {
  label->text = UIColor::GetColoredString(Localize(inTeam ? inTeamText : onlineText),
                                          inTeam ? UIColor::Pink : UIColor::Orange);
  isOnline = true;
}

void CommunityScreenFriendStatus::SetOffline(const std::string& text) {
  label->text = UIColor::GetColoredString(text, UIColor::Gray);
  isOnline = false;
}

Routine KeepFriendsUpToDate() {
  constexpr float interval = 30;  // seconds; whoever was seen a minute ago counts as offline
  for (;;) {
    // The wait comes first, so the first update follows one interval after the start. The loop has
    // no end of its own; whoever runs it must stop it.
    co_await RealSeconds(interval);
    FriendList::Update();
  }
}

}  // namespace zr
