#pragma once

#include <cstdint>
#include <string>

#include "platform/scene/object.h"

namespace zr {

class Label;

// Says whether a friend is online, or how long ago the friend was last seen. Its layout is ui/social/friend_status.
class CommunityScreenFriendStatus : public Component {
 public:
  void Setup(int64_t lastSeenUnixSeconds, bool inTeam);
  void SetOnline(bool inTeam);
  void SetOffline(const std::string& text);
  bool IsOnline() const { return isOnline; }

  static void Describe(FieldTable& table);

 private:
  Ref<Label> label;
  // Localisation keys.
  std::string onlineText = "online", offlineText = "offline", inTeamText = "in team";
  std::string minText = "{0} min ago", hourText = "{0} hour ago", hoursText = "{0} hours ago";
  std::string dayText = "{0} day ago", daysText = "{0} days ago", longTimeText = ">3 mounths ago";

  bool isOnline = false;
};

// Asks for the friend list again and again, so that who is online stays true. A screen runs it while it is shown.
Routine KeepFriendsUpToDate();

}  // namespace zr
