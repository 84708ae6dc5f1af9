#include "ui/framework/popups/restart_request.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "meta/modes/start_request.h"
#include "platform/core/time.h"
#include "server/facade/network_service_manager.h"
#include "ui/framework/popups/message_box.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

namespace {

// Ends with the routine, also when that is stopped because the player has left.
struct RestartWait {
  Ref<BaseScreen> screen;

  explicit RestartWait(const Ref<BaseScreen>& screen) : screen(screen) { screen->SetAcceptInput(false); }
  ~RestartWait() {
    StartRequest::Current().GiveUp();
    if (screen && !StartRequest::Current().IsGranted()) screen->SetAcceptInput(true);
  }
};

}  // namespace

Routine AwaitRestart(Ref<BaseScreen> screen) {
  {
    const RestartWait wait(screen);
    co_await NextFrame();
    // A lost connection is being made again, because the request waits for it.
    constexpr double longestReconnect = 3;  // seconds
    double lastConnected = Time::RealNow();
    co_await While([&] {
      if (!NetworkServiceManager::Instance()->IsDisconnected()) lastConnected = Time::RealNow();
      return StartRequest::Current().IsAwaited() && Time::RealNow() < lastConnected + longestReconnect;
    });
  }
  if (LoadingSceneManager::IsLoading()) co_return;  // he has left, say to a friend who has invited him
  MessageBox::Open(StartRequest::Current().IsRefused()
                       ? "This race can't be started again today."
                       : "The game can't reach its server. Check your connection and try again.");
}

}  // namespace zr
