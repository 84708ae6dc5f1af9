/*
 * Holds back a callback, checking once per frame until the garage can show it, and drops it if a
 * race exists meanwhile.
 */
#include "ui/matchmaking/garage_news.h"

#include "meta/tutorial/tutorial_manager.h"
#include "race/session/scene/race.h"
#include "ui/matchmaking/network_game.h"
#include "ui/screens/social/friends/friend_group.h"

namespace zr {

// The callback is taken by value because the coroutine keeps its own copy across frames, after the
// caller's has gone.
Routine TellInGarage(std::function<void()> tell) {
  while (!FriendGroup::CanShowPopupFromFriend() || TutorialManager::IsRunning() ||
         NetworkGame::Instance().IsLossUntold()) {
    if (Race::Instance()) co_return;
    co_await NextFrame();
  }
  tell();
}

}  // namespace zr
