#pragma once

#include <functional>

#include "platform/core/life.h"

namespace zr {

namespace schema {
struct TLeagueStatusResponse;
struct TUnreadMailResponse;
}  // namespace schema

// The way from the result of a league race to its reward screen, behind the wait popup:
//
// 1. An offline race is reported to the game server, unless that was done when the player's car came to rest.
// 2. The league's status is asked for; the league's manager repeats that until it comes. A report that was lost
//    meanwhile is sent again.
// 3. The unread race rewards are fetched, and the last of them goes to the reward screen, which hides the popup.
class LeagueRaceReport : public Living {
 public:
  std::function<void()> onFailed;  // the wait popup is gone, and the report may be sent again

  // If set, the player's first league race calls this in place of step 3.
  std::function<void()> showTutorialReward;

  void Send();
  void Cancel();

 private:
  void OnUpdateLeagueStatus(const schema::TLeagueStatusResponse&);
  static void OnMailReceived(const schema::TUnreadMailResponse& response);
  void OnMailReceiveError(const std::exception& error) const;

  bool _areReportsAnswered = false;  // those that were sent again
};

}  // namespace zr
