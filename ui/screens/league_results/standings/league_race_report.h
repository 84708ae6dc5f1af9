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
// 1. The league's status is asked for; the league's manager repeats that until it comes. If the report of an offline
//    race was lost, it is sent again.
// 2. The unread race rewards are fetched, and the last of them goes to the reward screen, which hides the popup.
class LeagueRaceReport : public Living {
 public:
  std::function<void()> onFailed;  // the wait popup is gone, and the report may be sent again

  // If set, the player's first league race calls this in place of step 2.
  std::function<void()> showTutorialReward;

  void Send();
  void Cancel();

 private:
  void OnUpdateLeagueStatus(const schema::TLeagueStatusResponse&);
  static void OnMailReceived(const schema::TUnreadMailResponse& response);
  void OnMailReceiveError(const std::exception& error) const;
};

}  // namespace zr
