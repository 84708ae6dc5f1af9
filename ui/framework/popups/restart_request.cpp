#include "ui/framework/popups/restart_request.h"

#include "server/facade/network_service_manager.h"
#include "ui/framework/popups/message_box.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

Routine AwaitRestart(Ref<BaseScreen> screen) {
  screen->SetAcceptInput(false);
  co_await NextFrame();
  co_await While(NetworkServiceManager::IsAwaitingServer);
  screen->SetAcceptInput(true);
  if (!NetworkServiceManager::Instance()->IsDisconnected())
    MessageBox::Open("This race can't be started again today.");
}

}  // namespace zr
