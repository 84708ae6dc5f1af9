// Weak stand-ins that let the program link until the garage and the league screens bring the real bodies.
#include "ui/screens/leagues/party/league_group_popups.h"

namespace zr {

[[gnu::weak]] void LeagueGroupInvitePopup::Open(const schema::TInviteEvent&, DateTime) {}
[[gnu::weak]] void LeagueGroupRequestPopup::Open(const schema::TJoinRequestEvent&, DateTime) {}

}  // namespace zr
