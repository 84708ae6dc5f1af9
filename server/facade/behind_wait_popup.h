#pragma once

#include <functional>

#include "server/facade/server_call.h"
#include "server/upward/wait_popup.h"

namespace zr {

// Shows the wait popup once the player has waited for half a second. The result hides it.
inline std::function<void()> ShowWaitPopupIfSlow() {
  constexpr float patienceSeconds = 0.5f;
  return Upward<WaitPopup>::Get().TimeoutAware(patienceSeconds);
}

// The same until the call has ended. The popup is gone before any later handler of the call runs.
template <class Reply>
ServerCall<Reply> BehindWaitPopup(ServerCall<Reply> call) {
  const std::function<void()> done = ShowWaitPopupIfSlow();
  return call.OnResult(done).OnError(done);
}

}  // namespace zr
